/*
 * Checks the arena profile that the server sends: how it is created, and how a stored one is
 * brought into line with the content and the season. Most tests store a profile as JSON, log in so
 * that the server has to read it, and look at the profile in the reply. The content is small and
 * made by hand, with three leagues that follow each other without gaps and three milestones. The
 * player's level comes from the client's data, which the fixture shares with the data layer.
 */
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "data/layer/data_layer.h"
#include "data/records/user_pvp_data.h"
#include "server/server_test.h"
#include "services/backend.h"

namespace game {

class ArenaProfileTest : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        // client and the data layer share one object, so a test can change the level later and the
        // next request sees it.
        client = DataLayer::Instance()->UserGameData = std::make_shared<UserData>();
        client->lvl = 6;
        ContentLayer::Instance()->IsInitialised = true;
        auto& leagues = ContentLayer::Instance()->AddTable<ContentLeagueData>();
        AddLeague(leagues.Add(11), "Training", 0, 99);
        AddLeague(leagues.Add(12), "GoldI", 100, 999);
        AddLeague(leagues.Add(13), "Champion", 1000, 9999);
        auto& road = ContentLayer::Instance()->AddTable<ContentTrophyRoadData>();
        // Each milestone uses its number of trophies as its id, so "50Claim" in the results of
        // Road means the milestone at 50 trophies.
        for (const int trophies : {50, 150, 250}) road.Add(unsigned(trophies)).TrophiesRequired = trophies;
        services::backend::Serve("getRegion", [](std::string, engine::Json) { return engine::CompletedAsync(region); });
    }
    static void AddLeague(ContentLeagueData& league, const char* category, int from, int to) {
        league.LeagueCategory = category;
        league.MinTrophies = from;
        league.MaxTrophies = to;
    }
    // Stores a profile, and returns it as the server then sends it.
    std::shared_ptr<UserPvPData> Fetch(const engine::Json& stored) {
        Wait(Records().Set("user_pvp_data/" + user, stored));
        LogIn();
        return RecordFromJson<UserPvPData>(Ask<MUserPvPData>({}).Data);
    }
    static std::string Road(const UserPvPData& profile) {
        std::string road;
        for (const auto& status : *profile.RewardStatus) road += std::to_string(status.PID) + status.Status + " ";
        return road;
    }

    std::shared_ptr<UserData> client;
    // Static, so that the handler for the region can read it without capturing the fixture.
    static inline engine::Json region = "DE";
};

TEST_F(ArenaProfileTest, TheFirstRequestCreatesTheProfile) {
    auto reply = Ask<MUserPvPData>({});
    const auto profile = RecordFromJson<UserPvPData>(reply.Data);
    EXPECT_TRUE(profile->Name->starts_with("Player"));
    EXPECT_EQ(profile->CurrentLeaugePID, 11u);
    EXPECT_EQ(profile->CountryCode, "DE");
    EXPECT_EQ(profile->Continent, "NorthAmerica")
        << "countries that aren't in the content must count as North American";
    EXPECT_FALSE(reply.IsArenaTutorialComplete);
    EXPECT_EQ(Stored("user_pvp_data")["_name"], *profile->Name);

    // One trophy is enough at level 6, while the new profile above had the level but no trophies.
    // At level 5 the tutorial counts as incomplete again, even without another login.
    Store("user_pvp_data", "_trophies", 1);
    LogIn();
    EXPECT_TRUE(Ask<MUserPvPData>({}).IsArenaTutorialComplete);
    client->lvl = 5;
    EXPECT_FALSE(Ask<MUserPvPData>({}).IsArenaTutorialComplete);
}

TEST_F(ArenaProfileTest, TheProfileGetsALeagueThatExists) {
    const auto fetch = [&](int trophies, int league) {
        const auto profile = Fetch({{"_trophies", trophies}, {"_currentLeaguePID", league}});
        return std::pair(*profile->CurrentLeaugePID, *profile->Trophies);
    };
    // 300 trophies lie between 100 and 999, so a missing or unknown league is replaced by league
    // 12.
    EXPECT_EQ(fetch(300, 0), std::pair(12u, 300));
    EXPECT_EQ(fetch(300, 777), std::pair(12u, 300)) << "league 777 isn't in the content";
    // 1200 trophies are enough for league 13, but a player who comes from league 12 starts there
    // with 1000. A player who is already in it keeps all 1200.
    EXPECT_EQ(fetch(1200, 12), std::pair(13u, 1000)) << "players enter the top league with its minimum";
    EXPECT_EQ(fetch(1200, 13), std::pair(13u, 1200));
    // No league covers -5, so the profile ends up without one and the trophies stay as they are.
    EXPECT_EQ(fetch(-5, 0), std::pair(0u, -5));
}

TEST_F(ArenaProfileTest, EachMilestoneHasExactlyOneStatus) {
    const auto status = [](int pid, const char* state) { return engine::Json{{"_PID", pid}, {"_status", state}}; };
    const auto profile =
        Fetch({{"_trophies", 200},
               {"_currentLeaguePID", 12},
               {"_rewardStatus", engine::Json::array({status(250, "Complete"), status(50, "Incomplete"),
                                                      status(50, "Complete"), status(7, "Claim")})}});
    // With 200 trophies, 250 stays complete, the first entry for 50 becomes claimable and its
    // duplicate is dropped, 7 goes because there is no such milestone, and the missing 150 is
    // added at the end.
    EXPECT_EQ(Road(*profile), "250Complete 50Claim 150Claim ");
    // The player has fallen to 0 trophies. The stored entry keeps its place and state, and the
    // missing milestones follow in the order of the content.
    EXPECT_EQ(Road(*Fetch({{"_trophies", 0},
                           {"_currentLeaguePID", 11},
                           {"_rewardStatus", engine::Json::array({status(150, "Claim")})}})),
              "150Claim 50Incomplete 250Incomplete ")
        << "a claimable milestone stays claimable";
}

TEST_F(ArenaProfileTest, DailyRewardsStartTodayIfThePlayerHasNotFoughtThisSeason) {
    auto season = DataLayer::Instance()->GlobalSeasonLeaderboardData = std::make_shared<GlobalSeasonLeaderboardData>();
    season->SeasonIndex = 3;
    season->Day = 9;
    const auto fetch = [&](int index, bool fought) {
        return Fetch({{"_trophies", 1},
                      {"_currentLeaguePID", 11},
                      {"_seasonData",
                       {{"_season", {{"SeasonIndex", index}}},
                        {"_playFightInSeason", fought},
                        {"_lastDailyReceiveDay", 2}}}})
            ->SeasonData.LastDailyReceiveDay;
    };
    // Only an unfought profile of the current season 3 moves on to day 9. Having fought, or a
    // profile from season 2, leaves the stored day 2 alone.
    EXPECT_EQ(fetch(3, false), 9);
    EXPECT_EQ(fetch(3, true), 2);
    EXPECT_EQ(fetch(2, false), 2);
}

}  // namespace game
