#pragma once
// The teams of a player: three rows of creatures, by their instance ids. The story has one such set, the arena another.
//
// Records hold them as one text: "0,-1,-1|12,7,-1|-1,-1,-1". An empty place is -1; 0 is the first creature.

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/describe.h"

namespace game {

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

class TeamData {
public:
    std::vector<UserTeamData> Teams;
    int CurrentTeamIndex = 0;
    ISerializedTeam* SerializedTeamData = nullptr;  // told of every change by the player

    UserTeamData* GetTeamData(int index);  // null beyond the last one
    const UserTeamData* GetTeamData(int index) const { return const_cast<TeamData*>(this)->GetTeamData(index); }
    const UserTeamData* GetCurrentTeamData() const { return GetTeamData(CurrentTeamIndex); }
    int GetCurrentTeamRating() const;  // the mean of all places; an empty one counts 0
    bool MonsterInAnyTeam(int muid) const;

    std::string ToText() const;
    void AddTeams(std::string_view text);  // behind those that are there; what is no number is no member
    // Cuts the list back to three teams or fills it up with empty ones. Without any, the first one is `first`. False
    // when there were three.
    bool MakeThree(const std::vector<int>& first);
};

}  // namespace game
