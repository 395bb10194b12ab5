/*
 * Checks the arena profile: its stored form, its defaults, its teams, the fall from the champion
 * league and the daily season rewards. The fixture fills the content tables that the profile looks
 * up by PID, so expected leagues, milestones and amounts follow from the numbers in SetUp. Teams
 * are held as text and parsed, as in the main user record, but here FromTeamString keeps the text
 * as well.
 */
#include "data/records/user_pvp_data.h"

#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "data/layer/data_layer.h"
#include "data/messages/arena.h"
#include "data/monsters/monster_data.h"
#include "data/records/record_test.h"
#include "online/clock/timer_manager.h"

using namespace game;

namespace {

// Keeps the teams of the latest MPvPTeamUpdate. While the text is empty, no teams have been sent.
struct ArenaServer final : ListenerHandlerComponent<IMessageHandler<MPvPTeamUpdate, MsgSender::Client>> {
    engine::Routine Handle(MPvPTeamUpdate::CMsg request) override {
        teams = request.Teams;
        co_return;
    }
    std::string teams;
};

// Three leagues, a road of four milestones, and one leaderboard.
class UserPvPDataTest : public RecordTest {
protected:
    // The base class must be set up before the tables are filled. The leagues cover 0 to 5000
    // trophies without gaps, and each falls back to the one named by its category. A milestone's
    // PID equals its trophies, so tests can name it by that number.
    void SetUp() override {
        RecordTest::SetUp();
        AddLeague(100, "Training", "Training", 0, 99);
        AddLeague(101, "GoldIII", "Training", 100, 999);
        AddLeague(102, "Champion", "GoldIII", 1000, 5000);
        for (int trophies : {50, 100, 600, 2000}) {
            auto& milestone = ContentLayer::Instance()->AddTable<ContentTrophyRoadData>().Add(unsigned(trophies));
            milestone.TrophiesRequired = trophies;
            milestone.Rewards.Reward = "SoftCurrency," + std::to_string(trophies);
        }
        // Training isn't listed, so league 100 has no leaderboard. The two rank ranges pay
        // different reward types, which lets a test tell from the type which range was used.
        auto& board = ContentLayer::Instance()->AddTable<ContentSeasonLeaderboardData>().Add(7);
        board.Categories = {LeagueCategory::GoldIII, LeagueCategory::Champion};
        board.RankRewards = {{.MinRank = 1, .MaxRank = 10, .DailyReward = 4, .DailyRewardAmount = 5},
                             {.MinRank = 11, .MaxRank = 100, .DailyReward = 3, .DailyRewardAmount = 10}};
    }

    static void AddLeague(unsigned pid, const char* category, const char* fallback, int min, int max) {
        auto& league = ContentLayer::Instance()->AddTable<ContentLeagueData>().Add(pid);
        league.LeagueCategory = category;
        league.FallbackLeagueCategory = fallback;
        league.MinTrophies = min;
        league.MaxTrophies = max;
        // The stored profile below has won 3 keys, exactly this limit, so it can't get more until
        // its next day begins.
        league.MaxDailyKeys = 3;
    }

    // Writes rewards as type:quantity in their order, so a wrong amount, a reward that wasn't
    // merged and a wrong order all show in one comparison.
    static std::string Rewards(const std::vector<RewardData>& rewards) {
        std::string text;
        for (const RewardData& reward : rewards)
            text += std::to_string(reward.RewardType) + ":" + std::to_string(reward.Quantity) + " ";
        return text;
    }
};

}  // namespace

TEST_F(UserPvPDataTest, StoredProfileIsWrittenAsItWasReadAndANewDayAllowsKeysAgain) {
    const std::string text =
        R"({"_name":"Mira","_trophies":420,"_avatar":"Kol","_region":"Lucky","_countryCode":"DE",)"
        R"("_continent":"Europe","_teams":"1,2,3","_currentLeaguePID":101,"_NextDailyRewardTime":63800000000.0,)"
        R"("_totalGoldWin":60,"_totalKeysWin":3,"_totalBattlePlayedToday":4,)"
        R"("_rewardStatus":[{"_PID":50,"_status":"Complete"}],"_trophyToLoseIfClose":-8,)"
        R"("_seasonData":{"_season":{"SeasonIndex":3,"TotalDaysInSeason":7},"_seasonTrophies":40,)"
        R"("_playFightInSeason":true,"_seasonLeaderboardPID":7,"_lastDailyReceiveDay":2}})";
    const auto pvp = RecordFromJson<UserPvPData>(text);
    EXPECT_EQ(engine::ToJson(*pvp), text);
    EXPECT_EQ(pvp->ToString(), "Mira , Lucky , 420");
    EXPECT_EQ(pvp->GetAvatar(), Avatar::Kol);
    EXPECT_EQ(pvp->GetRegion(), Region::Lucky);
    EXPECT_TRUE(pvp->IsSeasonExist());
    EXPECT_FALSE(pvp->CanGetKeys());
    // The stored time is still ahead. Once it is reached, the day's key count no longer applies,
    // although TotalKeysWin still holds 3.
    pvp->NextDailyRewardTime = TimerManager::GetNonCheatTime();
    EXPECT_TRUE(pvp->CanGetKeys()) << "yesterday's keys don't count on a new day";

    const std::string season = R"({"SeasonIndex":3,"EndTime":0.0,"DailyEndTime":1.0,"Day":2,"TotalDaysInSeason":7})";
    const auto global = RecordFromJson<GlobalSeasonLeaderboardData>(season);
    EXPECT_EQ(engine::ToJson(*global), season);
    // EndTime arrives in Unix time, so 0 becomes the Unix epoch on the engine's own scale. The
    // conversion is a separate step after loading.
    global->UpdateConvertedEndTimes();
    EXPECT_EQ(global->SeasonEndTimeUTC, engine::kUnixEpoch.TotalSeconds());

    const std::string ranks = R"({"SeasonIndex":3,"DailyRanks":[{"Day":1,"Rank":12}]})";
    EXPECT_EQ(engine::ToJson(*RecordFromJson<UserSeasonLeaderboardRankData>(ranks)), ranks);
}

TEST_F(UserPvPDataTest, NewProfileStartsInTheLowestLeague) {
    UserPvPData pvp;
    pvp.SeasonData.SeasonTrophies = 5;
    pvp.SetDefaultData();
    // The six letters of Player are skipped, and stoi throws if no number follows them.
    const int number = std::stoi(pvp.Name->substr(6));
    EXPECT_TRUE(pvp.Name->starts_with("Player") && number >= 1000 && number <= 9998);
    EXPECT_EQ(pvp.CurrentLeaugePID, 100u);
    // The 5 set before the call must be gone, so SetDefaultData also resets a profile that is
    // already in use.
    EXPECT_EQ(pvp.SeasonData.SeasonTrophies, 0);
    EXPECT_EQ(pvp.RewardStatus->size(), 4u);
    EXPECT_EQ(pvp.RewardStatus->front().GetRewardStatus(), eMilestoneRewardState::Incomplete);
    EXPECT_EQ(pvp.GetAvatar(), Avatar::Claudia);
    EXPECT_EQ(pvp.GetRegion(), Region::None);
    EXPECT_TRUE(pvp.CanGetKeys());

    // Reaching a milestone exactly is enough: with 100 trophies the second one can be claimed,
    // while the third needs 600.
    EXPECT_EQ(TrophyRoadRewardStatus::GetTrophyRewardStatus(100)[1].Status, "Claim");
    EXPECT_EQ(TrophyRoadRewardStatus::GetTrophyRewardStatus(100)[2].Status, "Incomplete");
}

TEST_F(UserPvPDataTest, TeamsAreStoredAndSentToTheServer) {
    UserPvPData pvp;
    auto* observer = Observe(pvp);
    auto* server = engine::Object::Create("Server")->Add<ArenaServer>();
    pvp.FromTeamString("1,2,3");
    auto& monsters = DataLayer::Instance()->PlayerMonsters;
    for (int muid : {1, 2}) monsters.Add(muid, std::make_shared<MonsterData>());
    EXPECT_FALSE(pvp.IsTeamReady(0));  // the player doesn't own creature 3
    monsters.Add(3, std::make_shared<MonsterData>());
    EXPECT_TRUE(pvp.IsTeamReady(0));
    // Indexes outside the list count as not ready. There is one team at this point, so 5 is past
    // the end.
    EXPECT_FALSE(pvp.IsTeamReady(-1));
    EXPECT_FALSE(pvp.IsTeamReady(5));
    // With the parsed list gone, DeserializeTeams has to work from the text that FromTeamString
    // kept. It fills the text up to three teams without telling observers or the server.
    pvp.PvPTeamData.Teams.clear();
    pvp.DeserializeTeams();
    EXPECT_EQ(*pvp.Teams, "1,2,3|-1,-1,-1|-1,-1,-1");
    EXPECT_EQ(observer->Heard() + server->teams, "");
    pvp.active_team = 1;
    pvp.SerializeTeams(true);
    EXPECT_EQ(pvp.PvPTeamData.CurrentTeamIndex, 1);
    EXPECT_EQ(observer->Heard(), "active_team Teams ");
    EXPECT_EQ(server->teams, *pvp.Teams);

    // With no text there are three empty teams, unlike the main record, whose first team starts
    // with creature 0.
    UserPvPData fresh;
    fresh.DeserializeTeams();
    EXPECT_EQ(*fresh.Teams, "-1,-1,-1|-1,-1,-1|-1,-1,-1");
}

TEST_F(UserPvPDataTest, ChampionsFallBackButKeepUnclaimedRewards) {
    UserPvPData pvp;
    pvp.SetDefaultData();
    // A league other than the champion league is left alone and gives no messages.
    EXPECT_TRUE(pvp.ResetChampionLeague().empty());
    EXPECT_EQ(pvp.CurrentLeaugePID, 100u);

    pvp.ResetLeague(2500, 102, {50, 9999});
    // This replaces whatever statuses ResetLeague worked out, so the result depends on these three
    // alone.
    pvp.RewardStatus = {{50, "Claim"}, {100, "Complete"}, {600, "Claim"}};
    // Champion falls back to GoldIII and 2500 trophies become 100, the least for that league. The
    // milestone at 600 is now out of reach, so its unclaimed reward moves into a message and its
    // status becomes Complete, or it could be paid twice. The one at 50 is still reached and stays
    // claimable.
    const auto stash = pvp.ResetChampionLeague();
    ASSERT_EQ(stash.size(), 1u);  // the first milestone is below the league that the player falls to
    EXPECT_EQ(stash[0]->PendingReward.Quantity, 600);
    EXPECT_EQ(stash[0]->PendingReward.TrackingSource, RewardSourceType::Arena);
    EXPECT_EQ(*stash[0]->Message, "LOC_ARENA_SEASON_CHAMP_OVER");
    EXPECT_EQ(stash[0]->PID->size(), 36u);
    EXPECT_EQ(pvp.RewardStatus->at(0).Status, "Claim");
    EXPECT_EQ(pvp.RewardStatus->at(1).Status, "Complete") << "claimed milestones stay claimed";
    EXPECT_EQ(pvp.RewardStatus->at(2).Status, "Complete");
    EXPECT_EQ(pvp.Trophies, 100);
    EXPECT_EQ(pvp.CurrentLeaugePID, 101u);
}

TEST_F(UserPvPDataTest, SeasonDaysArePaidOnceTheyAreOver) {
    UserPvPData pvp;
    pvp.CurrentLeaugePID = 101;
    GlobalSeasonLeaderboardData season;
    season.SeasonIndex = 2;
    season.Day = 3;
    season.TotalDaysInSeason = 7;
    // Payment starts from the day at which the player joins, here day 3. Board 7 follows from
    // league 101, which is GoldIII.
    pvp.SetSeason(season);
    EXPECT_EQ(pvp.SeasonLeaderboardPID(), 7u);

    UserSeasonLeaderboardRankData ranks;
    ranks.SeasonIndex = 2;
    ranks.DailyRanks = {{4, 1}};
    // On day 5, days 3 and 4 are over. Day 3 has no rank and pays the last range, 3:10, while rank
    // 1 on day 4 pays 4:5.
    EXPECT_EQ(Rewards(pvp.GetMissingDailyRewards(&ranks, false, 5)), "3:10 4:5 ");  // type:quantity, for days 3 and 4
    // With true the whole season is over, so the unranked days 3, 5, 6 and 7 add up to 4 * 10 =
    // 40.
    EXPECT_EQ(Rewards(pvp.GetMissingDailyRewards(&ranks, true, 5)), "3:40 4:5 ");   // for days 3 to 7
    // Without ranks, or with those of another season as below, both days pay the last range, 2 *
    // 10 = 20.
    EXPECT_EQ(Rewards(pvp.GetMissingDailyRewards(nullptr, false, 5)), "3:20 ");
    ranks.SeasonIndex = 1;
    EXPECT_EQ(Rewards(pvp.GetMissingDailyRewards(&ranks, false, 5)), "3:20 ");
    // Day 3 itself is still running, so nothing is due yet.
    EXPECT_EQ(Rewards(pvp.GetMissingDailyRewards(&ranks, false, 3)), "");
}
