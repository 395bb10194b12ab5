#pragma once
// Opponents whom nobody plays: invented players for the arena, when too few others are there.

#include <string>
#include <vector>

#include "data/records/team.h"

namespace game {

class ContentFakePlayerProfileData;
class ContentFakePlayerPvPData;

class FakePlayerSystem {
public:
    // Up to `count` of those whose trophies are nearest.
    static std::vector<const ContentFakePlayerPvPData*> GetFakePlayers(int trophies, int count);
    static std::vector<const ContentFakePlayerPvPData*> FindEligibleFakePlayers(int trophies);
    static const ContentFakePlayerPvPData* GetFakePlayer(int trophies);  // one of them; null without any

    // Up to n different numbers, both ends included.
    static std::vector<int> GenerateUniqueRandomNumber(int minValue, int maxValue, int n);

    // ---- Who he says he is ----

    static std::vector<const ContentFakePlayerProfileData*> GetFakeProfilesData(int count);
    static const ContentFakePlayerProfileData* GetFakeProfileData();  // null without any
    static std::string GetFakeName();                                 // "Alwin 47"
    static std::string GetFakeRegion();
    static std::string GetFakeAvatar();

    // ---- Whom he sends ----

    // One for each round, about as strong as the player's team for it.
    static std::vector<Team> GetFakeTeams(const ContentFakePlayerPvPData& fakePlayer,
                                          const std::vector<int>& playerTeamLevels, int rounds);
    static Team CreateTeam(const std::string& teamInString, int levelAverage);
    // A line for each: "Rare,Fire,12". The level counts when there is no average.
    static std::vector<std::shared_ptr<MonsterInitData>> GetMonstersInTeam(const std::string& team, int levelAverage);
    static bool CanMonsterFightInArena(unsigned pid);
    static std::vector<Team> GetTutorialFakeTeams();
    static std::vector<std::shared_ptr<MonsterInitData>> GetTutorialMonsters();
};

}  // namespace game
