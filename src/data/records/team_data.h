#pragma once
// The teams of a player: three rows of creatures, by their instance ids. The story has one such set, the arena another.
//
// Records hold them as one text: "0,-1,-1|12,7,-1|-1,-1,-1". An empty place is -1; 0 is the first creature. The leader
// stands first. What the player changes is written into the record at once, and the server told.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/describe.h"

namespace game {

class MonsterData;

inline constexpr int kTeamSize = 3;  // creatures in each

struct UserTeamData {
    std::vector<int> Members;
    DESCRIBE(UserTeamData, fields(Members))
};

// The record that a set of teams belongs to.
class ISerializedTeam {
public:
    virtual ~ISerializedTeam() = default;
    virtual void SerializeTeams(bool notify) = 0;  // into its text; notifying also tells the server
    virtual void DeserializeTeams() = 0;           // adds the teams of its text
};

// Teams and slots that don't exist change nothing, and have nobody in them.
class TeamData {
public:
    virtual ~TeamData() = default;

    std::vector<UserTeamData> Teams;
    int CurrentTeamIndex = 0;
    ISerializedTeam* SerializedTeamData = nullptr;  // told of every change by the player

    // ---- Changes ----

    // Who stood there goes; if the creature is in the team already, the two change places. A new leader can also take
    // the free first places of the other teams.
    void AddTeamMember(int muid, int team, int slot, bool populateEmptyTeamSlots);
    void AddTeamMemberToCurrentTeam(int muid, int slot, bool populateEmptyTeamSlots);
    void PopulateEmptyTeamSlots(int muid, int team, int slot);  // of the other teams
    void PopulateEmptyTeamSlot(int muid, int team, int slot);
    void RemoveTeamMember(int muid, int team, int slot);
    void SwapMonstersInCurrentTeam(int slotA, int slotB);
    // Empties one team, or all; silently, because new members follow.
    void ResetTeamData(int team);
    void ResetTeamData();

    // ---- Who stands where ----

    UserTeamData* GetTeamData(int index);  // null when there is none
    const UserTeamData* GetTeamData(int index) const { return const_cast<TeamData*>(this)->GetTeamData(index); }
    const UserTeamData* GetCurrentTeamData() const { return GetTeamData(CurrentTeamIndex); }
    int GetTeamMember(int team, int slot) const;      // -1: nobody, as below
    std::vector<int> GetTeamMembers(int team) const;  // without the empty places
    std::vector<int> GetAllTeamMembers() const;       // with them
    std::shared_ptr<MonsterData> GetTeamMemberData(int team, int slot) const;
    bool MonsterInAnyTeam(int muid) const;
    bool MonsterInAnyTeam(unsigned species) const;
    bool MonsterInTeam(int muid, int team) const { return MonsterIndexInTeam(muid, team) >= 0; }
    int MonsterIndexInTeam(int muid, int team) const;
    int NextMonsterInTeam(int muid, int team) const { return Neighbour(muid, team, 1); }  // round and round
    int PrevMonsterInTeam(int muid, int team) const { return Neighbour(muid, team, -1); }

    // ---- All in all. Only creatures that the player has count ----

    int GetCurrentTeamRating() const;  // the mean of all places; an empty one counts 0
    int GetTotalTeamRating() const;    // the mean of all members of all teams
    struct Count {
        int members = 0, slots = 0;
        bool operator==(const Count&) const = default;
    };
    Count GetTeamMembersCount() const;
    Count GetTeamMembersCount(int team) const;  // {-1, 0}: there is no such team

    // ---- As text ----

    std::string ToText() const;
    void AddTeams(std::string_view text);  // behind those that are there; what is no number is no member
    // Cuts the list back to three teams or fills it up with empty ones. Without any, the first one is `first`. False
    // when there were three.
    bool MakeThree(const std::vector<int>& first);

protected:
    // What the filter word of its members has: see data/rules/filter_bits.h.
    virtual std::uint64_t MemberBit() const;

private:
    int* Slot(int team, int slot);
    int Neighbour(int muid, int team, int step) const;
    void Mark(int muid, bool is_member) const;
    void WriteBack() const;
};

}  // namespace game
