#pragma once
// Invented opponents for the arena, for when there are too few other players.

#include <string>
#include <vector>

#include "data/records/team.h"

namespace game {

class ContentFakePlayerProfileData;
class ContentFakePlayerPvPData;

class FakePlayerSystem {
public:
    // Returns up to `count` players from those whose trophies are closest.
    static std::vector<const ContentFakePlayerPvPData*> GetFakePlayers(int trophies, int count);
    static std::vector<const ContentFakePlayerPvPData*> FindEligibleFakePlayers(int trophies);
    static const ContentFakePlayerPvPData* GetFakePlayer(int trophies);  // a random eligible one; null if there is none

    // Returns up to n different random numbers from minValue to maxValue. The first one is never maxValue, unless
    // minValue is the same.
    static std::vector<int> GenerateUniqueRandomNumber(int minValue, int maxValue, int n);

    // ---- Their profiles ----

    static std::vector<const ContentFakePlayerProfileData*> GetFakeProfilesData(int count);
    static const ContentFakePlayerProfileData* GetFakeProfileData();  // null if the content has none
    static std::string GetFakeName();                                 // such as "Alwin 47"
    static std::string GetFakeRegion();
    static std::string GetFakeAvatar();

    // ---- Their teams ----

    // Returns a team for each round. Levels depend on the average level of the player's own team for that round.
    static std::vector<Team> GetFakeTeams(const ContentFakePlayerPvPData& fakePlayer,
                                          const std::vector<int>& playerTeamLevels, int rounds);
    static Team CreateTeam(const std::string& teamInString, int levelAverage);
    // `team` has a line for each creature, such as "Rare,Fire,12". The level in it is used only if levelAverage is 0.
    static std::vector<std::shared_ptr<MonsterInitData>> GetMonstersInTeam(const std::string& team, int levelAverage);
    static bool CanMonsterFightInArena(unsigned pid);
    static std::vector<Team> GetTutorialFakeTeams();
    static std::vector<std::shared_ptr<MonsterInitData>> GetTutorialMonsters();
};

}  // namespace game
