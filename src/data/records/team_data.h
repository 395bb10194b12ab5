#pragma once
// The player's teams: three rows of creatures, by their instance ids. The story has one such set, the arena another.
//
// Records hold them as one text: "0,-1,-1|12,7,-1|-1,-1,-1". An empty slot is -1; 0 is the first creature. The leader
// stands first. Every change by the player is written into the record at once, and sent to the server.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/describe.h"

namespace game {

class MonsterData;

inline constexpr int kTeamSize = 3;

struct UserTeamData {
    std::vector<int> Members;
    DESCRIBE(UserTeamData, fields(Members))
};

// The record that a set of teams belongs to.
class ISerializedTeam {
public:
    virtual ~ISerializedTeam() = default;
    virtual void SerializeTeams(bool notify) = 0;  // stores the teams as text; `notify`: also on the server
    virtual void DeserializeTeams() = 0;           // adds the teams from that text, and makes the total exactly three
};

// A team or slot that doesn't exist counts as empty, and changes to it are ignored.
class TeamData {
public:
    virtual ~TeamData() = default;

    std::vector<UserTeamData> Teams;
    int CurrentTeamIndex = 0;
    ISerializedTeam* SerializedTeamData = nullptr;  // stores every change by the player; null on the server

    // ---- Changes ----

    // Replaces the creature in this slot. If the new one is in the team already, the two swap places. With
    // `populateEmptyTeamSlots`, a new leader also fills the first slots of the other teams, where these are empty.
    void AddTeamMember(int muid, int team, int slot, bool populateEmptyTeamSlots);
    void AddTeamMemberToCurrentTeam(int muid, int slot, bool populateEmptyTeamSlots);
    void PopulateEmptyTeamSlots(int muid, int team, int slot);  // fills this slot in other teams where it is empty
    void PopulateEmptyTeamSlot(int muid, int team, int slot);
    void RemoveTeamMember(int muid, int team, int slot);
    void SwapMonstersInCurrentTeam(int slotA, int slotB);
    // Empty one team, or all of them. These don't write the record: the caller must call SerializeTeams afterwards.
    void ResetTeamData(int team);
    void ResetTeamData();

    // ---- Members ----

    UserTeamData* GetTeamData(int index);  // null when there is none
    const UserTeamData* GetTeamData(int index) const { return const_cast<TeamData*>(this)->GetTeamData(index); }
    const UserTeamData* GetCurrentTeamData() const { return GetTeamData(CurrentTeamIndex); }
    int GetTeamMember(int team, int slot) const;      // -1: an empty slot
    std::vector<int> GetTeamMembers(int team) const;  // without empty slots
    std::vector<int> GetAllTeamMembers() const;       // with -1 for each empty slot
    std::shared_ptr<MonsterData> GetTeamMemberData(int team, int slot) const;
    bool MonsterInAnyTeam(int muid) const;
    bool MonsterInAnyTeam(unsigned species) const;
    bool MonsterInTeam(int muid, int team) const { return MonsterIndexInTeam(muid, team) >= 0; }
    int MonsterIndexInTeam(int muid, int team) const;
    // These two wrap around. They return -1 if the team has no other member, or if it doesn't contain `muid`.
    int NextMonsterInTeam(int muid, int team) const { return Neighbour(muid, team, 1); }
    int PrevMonsterInTeam(int muid, int team) const { return Neighbour(muid, team, -1); }

    // ---- Totals. Only creatures that the player owns count ----

    int GetCurrentTeamRating() const;  // mean over all slots; an empty one counts as 0
    int GetTotalTeamRating() const;    // mean over all members of all teams
    struct Count {
        int members = 0, slots = 0;
        bool operator==(const Count&) const = default;
    };
    Count GetTeamMembersCount() const;
    Count GetTeamMembersCount(int team) const;  // {-1, 0}: there is no such team

    // ---- As text ----

    std::string ToText() const;
    void AddTeams(std::string_view text);  // appends them; skips members that aren't numbers
    // Leaves exactly three teams: drops the surplus, or adds empty ones. If there were none, the first one is `first`.
    // Returns false if there were three already.
    bool MakeThree(const std::vector<int>& first);

protected:
    // The bit that marks members of these teams in MonsterData::FilterBits: see data/rules/filter_bits.h.
    virtual std::uint64_t MemberBit() const;

private:
    int* Slot(int team, int slot);
    int Neighbour(int muid, int team, int step) const;
    void Mark(int muid, bool is_member) const;
    void WriteBack() const;
};

}  // namespace game
