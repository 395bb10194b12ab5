// Tests of the arena's rules and opponents, with the shipped content.
#include "content/catalogue/arena.h"
#include "arena/pvp_arena_system.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "data/layer/pvp_battle_data.h"
#include "data/messages/arena.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/leaderboard_top_players.h"
#include "data/records/user_message.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "data/rules/battle_rules.h"
#include "data/storage/remote_data_saver.h"
#include "devtools/arena_opponent.h"
#include "engine/base/random.h"
#include "engine/data/formats.h"
#include "engine/platform/http.h"
#include "online/orvane_accounts.h"
#include "server/arena/dev_server_pvp.h"
#include "server/arena/fake_player_system.h"
#include "server/asking_test.h"
#include "server/cloud/rivals.h"

namespace game {

// Plays arena fights and seasons against the server by sending requests, and compares the replies
// with the stored profile. SetUp gives each test an experienced player without trophies. Profile
// loads the stored record, while Season and Ranks decode the JSON text inside a reply. Fight sets
// the opponent's trophies, enters the battle and then reports the result, in this order. Tests
// that fight for season trophies first move the clock, then fetch the season and assign it to the
// player.
class ArenaServerTest : public AskingTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        // Set before StartGame, so the game begins with it. The expected totals, such as 90 after
        // two victories, count from zero.
        player.trophies = 0;
        StartGame();
    }

    static std::shared_ptr<UserPvPData> Profile() {
        auto loading = RemoteDataSaver::Instance()->LoadData<UserPvPData>();
        EXPECT_TRUE(RunUntil([&] { return loading.IsDone(); }));
        return loading.Result();
    }
    // Returns null if the server sends an empty text, as it does before the first season, so that
    // no empty text is parsed.
    static std::shared_ptr<GlobalSeasonLeaderboardData> Season() {
        const std::string season = Ask<MGlobalSeasonLeaderboardData>().Data;
        return season.empty() ? nullptr : std::shared_ptr(engine::FromJson<GlobalSeasonLeaderboardData>(season));
    }
    static std::shared_ptr<UserSeasonLeaderboardRankData> Ranks() {
        return engine::FromJson<UserSeasonLeaderboardRankData>(Ask<MUserSeasonLeaderboardRankData>().Data);
    }
    // The opponent is given by trophies alone. A victory is sent as 1:0 in rounds and a defeat as
    // 0:1. Tests that don't look at the season pass day 0.
    static MPvPBattleResult::SMsg Fight(bool wins, int opponent, int day) {
        // The result request below doesn't name the opponent's trophies, so they are given
        // beforehand, here and in the request to enter.
        PvPBattleData::Instance()->Trophies = opponent;
        Ask<MPvPBattleEnter>({.OpponentTrophies = opponent});
        return Ask<MPvPBattleResult>(
            {.GlobalSeasonDay = day, .BattleResult = {.PlayerWinRounds = wins, .OpponentWinRounds = !wins}});
    }
};

TEST_F(ArenaServerTest, AMilestoneCanBeAddedToTheTrophyRoad) {
    const size_t before = Profile()->RewardStatus->size();
    // Ask would wait for a reply, so this request goes straight to the dispatcher. The user's ID
    // must then be filled in by hand, and the test waits until the server is idle.
    MPvPTrohpyRewardAdd::CMsg request = {.RewardStatus = {.PID = 4711, .Status = "Claim"}};
    request.UserID = OrvaneAccounts::UserID();
    Dispatcher::Send(std::move(request));
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    ASSERT_EQ(Profile()->RewardStatus->size(), before + 1);
    EXPECT_EQ(Profile()->RewardStatus->back().PID, 4711u);
    EXPECT_EQ(Profile()->RewardStatus->back().GetRewardStatus(), eMilestoneRewardState::Claim);
}

TEST_F(ArenaServerTest, ALetterArrivesWhenThePlayerHasEnoughTrophies) {
    const auto post = [] { return DataLayer::Instance()->Messages.Count(); };
    // Letters that were still loading would otherwise look like new ones.
    ASSERT_TRUE(RunUntil([] { return DataLayer::Instance()->DataLoadFinished<UserMessage>(); }));
    const int before = post();
    // At most 60 trophies a victory means at least ten fights to reach 600. The limit of 40 ends
    // the loop if no trophies arrive.
    for (int fight = 0; fight < 40 && Profile()->Trophies < 600; ++fight) {
        EXPECT_EQ(post(), before);
        Fight(true, 2000, 0);
    }
    EXPECT_EQ(post(), before + 1);
}

TEST_F(ArenaServerTest, RivalsNeverChangeAndTakeTurnsAsOpponents) {
    const auto found = Ask<MPvPPlayerRequest>({.FindRealOpponents = true});
    ASSERT_GE(found.Players.size(), 20u);
    // The set drops repeated names, so equal sizes below mean that no two opponents share a name.
    std::set<std::string> names;
    for (const PlayerRequestResponse& opponent : found.Players) {
        EXPECT_TRUE(opponent.IsRealPlayer);
        names.insert(opponent.PlayerName);
        for (const auto& member : opponent.Teams.at(0).MonsterDataList)
            EXPECT_TRUE(opponent.Trophies >= 600 || member->Content()->RarityString == "Common");
    }
    EXPECT_EQ(names.size(), found.Players.size());
    EXPECT_EQ(found.Players[0].PlayerName, "Hedwig");

    // Each request finds a different opponent, whose avatar differs from the player's. After twenty others, the first
    // one comes again.
    PvPArenaSystem& arena = *PvPArenaSystem::Instance();
    // The player takes Hedwig's face. When she returns, the server has to show her with another
    // one.
    const std::string own_face = found.Players[0].PlayerAvatar;
    MPvPNameRegionUpdate::CMsg profile = {.Name = "Anna", .Region = "None", .Avatar = own_face};
    profile.UserID = OrvaneAccounts::UserID();
    Dispatcher::Send(std::move(profile));
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    for (int day = 0; day < 50; ++day) {
        const PlayerRequestResponse next = Ask<MPvPPlayerRequest>({.FindRealOpponents = true}).Players.at(0);
        EXPECT_TRUE(next.IsRealPlayer) << day;
        // Twenty others lie between two of her turns, so she is expected on days 0, 21 and 42.
        EXPECT_EQ(next.PlayerName == "Hedwig", day % 21 == 0) << day;
        EXPECT_NE(next.PlayerAvatar, own_face);
        // Asking alone doesn't use up a turn: Hedwig was first in the list above and is first
        // again on day 0. The opponent changes because the name is remembered here.
        arena.RememberPlayer(next.PlayerName);
    }

    for (int number = 0; number < cloud::kRivals; ++number) {
        const RealPlayerPvPData rival = cloud::MakeRival(number);
        EXPECT_EQ(rival.ToString(), cloud::MakeRival(number).ToString());
        const auto teams = rival.GetTeams(3);
        ASSERT_TRUE(teams && teams->size() == 3) << rival.Name;
        // A set of sets ignores the order within a team, so the same three species in another
        // order count as the same team.
        std::set<std::set<unsigned>> rounds;
        for (const Team& team : *teams) {
            std::set<unsigned> species;
            for (const auto& member : team.MonsterDataList) species.insert(member->tid);
            EXPECT_EQ(species.size(), 3u) << rival.Name;
            rounds.insert(species);
        }
        EXPECT_EQ(rounds.size(), 3u) << rival.Name << " has the same team in two rounds";
    }
}

TEST_F(ArenaServerTest, WithManyTrophiesOpponentsOfEqualStrengthComeFirst) {
    while (Profile()->Trophies < 1500) Fight(true, 4000, 0);
    // With the same rating for all monsters, it doesn't matter which ones FillArenaTeams picks.
    for (const auto& monster : MonsterCollection::Instance()->GetMonstersList()) monster->Rating = 500;
    FillArenaTeams();
    UserPvPData& player = *DataLayer::Instance()->PvPData;
    player.SerializeTeams(true);
    const int own = player.PvPTeamData.GetTotalTeamRating();
    // The total stays at 500 for teams of several monsters, so it isn't their sum.
    ASSERT_EQ(own, 500) << "the test needs a player who is stronger than all rivals with so many trophies";
    int last = 0;
    const auto others = Ask<MPvPPlayerRequest>({.FindRealOpponents = true}).Players;
    for (const PlayerRequestResponse& other : others) {
        const int apart = std::abs(UtilityMethods::GetTeamRating(other.Teams) - own);
        // The exchange compares with the previous distance and stores the new one. Distances of
        // 10, 30, 30 pass, but 30 followed by 10 fails.
        EXPECT_GE(apart, std::exchange(last, apart)) << other.PlayerName;
    }
    // Distances never fall along the list, so the fifth opponent also covers the four before. A
    // tenth of 500 allows ratings from 451 to 549.
    EXPECT_LT(std::abs(UtilityMethods::GetTeamRating(others.at(4).Teams) - own), own / 10)
        << "the levels of the first five opponents are raised";
    EXPECT_GT(last, own / 10) << "the levels of the other opponents aren't raised";
}

TEST_F(ArenaServerTest, SeasonAndRanksArriveOnceTheConnectionIsBack) {
    AdvanceTo(engine::DateTime::From(2027, 1, 6, 9));
    auto& seasons =
        *engine::Object::Create("Client", *engine::Scene::Boot())->Add<Received<MGlobalSeasonLeaderboardData>>();
    auto& ranks =
        *engine::Object::Create("Client", *engine::Scene::Boot())->Add<Received<MUserSeasonLeaderboardRankData>>();
    // The connection breaks after 0 to 7 frames, so each round interrupts the requests at a
    // different moment.
    for (size_t frames = 0; frames < 8; ++frames) {
        Dispatcher::Send(MGlobalSeasonLeaderboardData::CMsg{.UserID = OrvaneAccounts::UserID()});
        Dispatcher::Send(MUserSeasonLeaderboardRankData::CMsg{.UserID = OrvaneAccounts::UserID()});
        engine::Loop::RunFrames(int(frames));
        engine::SetNetworkReachable(false);
        engine::Loop::RunFrames(100);
        engine::SetNetworkReachable(true);
        // Round 0 needs one reply of each kind, round 3 needs four. A reply lost in any round
        // would stop the test there.
        ASSERT_TRUE(RunUntil([&] { return seasons.Messages.size() > frames && ranks.Messages.size() > frames; }))
            << frames;
    }
}

TEST_F(ArenaServerTest, InventedOpponentsFillTheListAndARerollCostsCoins) {
    const auto found = Ask<MPvPPlayerRequest>({.ReduceRerollCost = true});
    ASSERT_FALSE(found.Players.empty());
    EXPECT_FALSE(found.Players[0].IsRealPlayer);
    ASSERT_TRUE(found.RerollReward);
    // A cost is a reward with a negative quantity.
    EXPECT_EQ(found.RerollReward->Quantity, -Profile()->RerollCost());
    EXPECT_EQ(Ask<MPVPGetTutorialPlayerRequest>().Player->Teams.at(0).MonsterDataList.size(), 3u);

    for (int count : {0, 1, 3, 5, 9}) {
        const auto drawn = FakePlayerSystem::GenerateUniqueRandomNumber(0, 4, count);
        // The range 0 to 4 has five values, so asking for nine can't give more than five different
        // ones.
        EXPECT_EQ(std::set(drawn.begin(), drawn.end()).size(), size_t(std::min(count, 5)));
        if (count == 1) EXPECT_NE(drawn[0], 4);
    }
}

TEST_F(ArenaServerTest, TrophiesForAFightDependOnTheOpponentsTrophies) {
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(Profile()->CurrentLeaugePID);
    ASSERT_TRUE(league);
    EXPECT_EQ(Fight(true, 0, 0).EarnedTrophies.Quantity, 30);
    // Together with the 30 trophies for the first victory, this makes the 90 expected below.
    EXPECT_EQ(Fight(true, 5000, 0).EarnedTrophies.Quantity, 60) << "a victory never gives more than 60";
    const int before = Profile()->Trophies;
    EXPECT_EQ(before, 90);
    // A quarter of 30 is 7.5, and the fraction is dropped.
    EXPECT_EQ(Fight(false, before, 0).EarnedTrophies.Quantity, -7) << "a defeat costs a quarter of 30";

    EXPECT_EQ(Ask<MPvPTrophiesLoseIfClose>().Trophies.Quantity, 0) << "the fight is over, so leaving costs nothing";

    // A player who leaves during a fight loses trophies on the next visit, and only once.
    EXPECT_EQ(Ask<MPvPBattleEnter>({.OpponentTrophies = Profile()->Trophies}).TrophyToLoseIfClose, -7);
    EXPECT_EQ(Ask<MPvPTrophiesLoseIfClose>().Trophies.Quantity, -7);
    EXPECT_EQ(Ask<MPvPTrophiesLoseIfClose>().Trophies.Quantity, 0);
    // One 7 is for the defeat and one for leaving: 90 - 7 - 7 = 76. The second question about
    // leaving took nothing.
    EXPECT_EQ(Profile()->Trophies, before - 7 - 7);
}

TEST_F(ArenaServerTest, SeasonTrophiesAreTheSumOfAllResults) {
    AdvanceTo(engine::DateTime::From(2027, 1, 6, 9));
    const auto season = Season();
    Ask<MAssignSeason>({.GlobalSeasonData = season});
    int sum = 0, free = 0;
    for (const bool wins : {true, true, true, true, false, false, false, false}) {
        const auto result = Fight(wins, Profile()->Trophies, season->Day);
        sum += result.EarnedTrophies.Quantity;
        // Counts the defeats that cost nothing. The four victories come first, so that there is
        // something to lose before the minimum is reached.
        free += !wins && result.EarnedTrophies.Quantity == 0;
        EXPECT_EQ(result.SeasonTrophies, sum);
    }
    EXPECT_GT(free, 0) << "with the minimum trophies of the league, a defeat costs nothing";
}

TEST_F(ArenaServerTest, LeavingAFightCostsAsMuchAsLosingIt) {
    for (int trophies = 0; trophies < 2400; trophies += 7) {
        // Above 2300 trophies the league found at 2300 is used.
        const ContentLeagueData* league = UtilityMethods::GetLeagueAt(std::min(trophies, 2300));
        ASSERT_TRUE(league) << trophies;
        std::vector<int> rivals;
        for (int number = 0; number < cloud::kRivals; ++number) rivals.push_back(cloud::RivalTrophies(number));
        // Nearest trophies come first. The sort is stable, so rivals at the same distance stay in
        // the order of their numbers.
        std::ranges::stable_sort(rivals, {}, [&](int theirs) { return std::abs(theirs - trophies); });
        for (const int theirs : std::span(rivals).first(21)) {  // the last twenty opponents aren't offered again
            // Both values are losses, so the maximum is the smaller loss. With a change of -30, a
            // league minimum of 100 and 110 trophies, the player loses only 10.
            const int lost = std::max(UtilityMethods::GetTrophyChange(*league, trophies, theirs, false),
                                      league->MinTrophies - trophies);
            EXPECT_EQ(DevServerPvP::GetTrophies(*league, trophies, theirs), lost) << trophies << " against " << theirs;
        }
    }
}

TEST_F(ArenaServerTest, LeavingAFightAgainstAWeakOpponentCostsTheMinimum) {
    constexpr int kTrophies = 2000;
    const ContentLeagueData* league = UtilityMethods::GetLeagueAt(kTrophies);
    // At the league's minimum nothing could be lost, and the smallest loss wouldn't show.
    ASSERT_TRUE(league && league->MinTrophies < kTrophies);
    EXPECT_EQ(DevServerPvP::GetTrophies(*league, kTrophies, 0), -Global::GConfig->MinTrophiesOnBattlePvP);
}

TEST_F(ArenaServerTest, ThereIsNoRankForDaysBeforeTheFirstFight) {
    const auto places = [](int day) {
        AdvanceTo(engine::DateTime::From(2027, 1, day, 9));
        Season();  // lets the cloud add the ranks of past days
        const auto ranks = Ranks();
        std::vector<bool> places;
        // Rank 0 stands for a day without a place.
        for (const DailyRank& each : ranks->DailyRanks) places.push_back(each.Rank > 0);
        return places;
    };
    AdvanceTo(engine::DateTime::From(2027, 1, 6, 9));
    const auto season = Season();
    Ask<MAssignSeason>({.GlobalSeasonData = season});
    Fight(true, 0, season->Day);
    EXPECT_EQ(places(6), (std::vector{false, false}));
    // The season began on January 4, so on the 6th the list holds the 4th and 5th, both without a
    // fight. A day later the 6th joins them with a rank.
    EXPECT_EQ(places(7), (std::vector{false, false, true}));
}

TEST_F(ArenaServerTest, AFightAcrossTheEndOfTheSeasonCountsForTheFinalRank) {
    const auto last_place = [] { return Ranks()->DailyRanks.back().Rank; };
    AdvanceTo(engine::DateTime::From(2027, 1, 17, 23));
    const auto season = Season();
    Ask<MAssignSeason>({.GlobalSeasonData = season});
    AdvanceTo(engine::DateTime::From(2027, 1, 18, 0));
    Season();
    EXPECT_EQ(last_place(), 0);
    // The day still comes from the season fetched before midnight, so the result belongs to the
    // season that has just ended.
    Fight(true, 0, season->Day);
    EXPECT_TRUE(RunUntil([&] { return last_place() > 0; }));
}

TEST_F(ArenaServerTest, EachDayAndEachMilestoneIsRewardedOnceInThreeMonths) {
    // The fixed seed repeats the same results in each run. A day without a victory would fail the
    // check for at least one key.
    engine::Random chance(7);
    std::set<unsigned> claimed;
    int seasons_paid = 0;
    for (int day = 0; day < 90; ++day) {
        AdvanceTo(engine::DateTime::From(2027, 1, 1, 9).AddDays(day));
        const auto season = Season();
        if (day < 3) {
            EXPECT_FALSE(season) << "the first season begins on January 4";
            continue;
        }
        ASSERT_TRUE(season);
        // Seasons last 14 days. Loop day 16 is day 14 of season 1, and loop day 17 is day 1 of
        // season 2.
        EXPECT_EQ(season->SeasonIndex, (day - 3) / 14 + 1);
        EXPECT_EQ(season->Day, (day - 3) % 14 + 1);
        if (Profile()->IsSeasonExist() && Profile()->SeasonIndex() != season->SeasonIndex) {
            // The ranks of the old season are fetched before it is finished, because the request
            // to finish it needs them.
            const auto ranks = Ranks();
            EXPECT_EQ(ranks->DailyRanks.size(), 14u);
            const auto end = Ask<MPvPSeasonFinish>({.RankData = ranks, .GlobalSeasonData = season});
            EXPECT_EQ(end.Rank, ranks->DailyRanks.back().Rank);
            EXPECT_FALSE(end.SeasonRewards.empty());
            EXPECT_EQ(end.NewSeasonData.Season.SeasonIndex, season->SeasonIndex);
            // The same request a second time must pay nothing.
            const auto again = Ask<MPvPSeasonFinish>({.RankData = ranks, .GlobalSeasonData = season});
            EXPECT_TRUE(again.SeasonRewards.empty() && again.PendingDailyRewards.empty());
            ++seasons_paid;
        }
        if (!Profile()->IsSeasonExist()) Ask<MAssignSeason>({.GlobalSeasonData = season});

        int keys = 0;
        for (int fight = 0; fight < 8; ++fight) {
            const auto result = Fight(chance.Next(10) < 7, Profile()->Trophies, season->Day);
            if (result.KeysReward) keys += result.KeysReward->Quantity;
            for (const unsigned milestone : result.ClaimMilestonePIDs) {
                // Inserting fails for a known milestone, so none may be offered twice in the three
                // months.
                EXPECT_TRUE(claimed.insert(milestone).second);
                EXPECT_TRUE(Ask<MPvPClaimMilestone>({.MilestonePID = milestone}).Success);
                EXPECT_FALSE(Ask<MPvPClaimMilestone>({.MilestonePID = milestone}).Success);
            }
        }
        EXPECT_LE(keys, 5) << "only five victories a day give a key";
        EXPECT_GT(keys, 0) << "the limit is reset every day";
        const auto paid = Ask<MCollectDailySeasonReward>({.RankData = Ranks(), .GlobalSeasonData = season});
        EXPECT_EQ(
            Ask<MCollectDailySeasonReward>({.RankData = Ranks(), .GlobalSeasonData = season}).collectedRewards.size(),
            0u);
        EXPECT_EQ(paid.LastDailyReceiveDay, season->Day);
    }
    // Seasons begin on loop days 3, 17, 31, 45, 59, 73 and 87. Seven seasons have six changes
    // between them.
    EXPECT_EQ(seasons_paid, 6);
    EXPECT_GT(claimed.size(), 5u);

    const auto board =
        engine::FromJson<std::vector<LeaderboardRealPlayerInfo>>(Ask<MPvPSeasonalLeaderboard>().SeasonTopPlayers);
    ASSERT_TRUE(board);
    // All rivals and the player are on the board.
    EXPECT_EQ(board->size(), size_t(cloud::kRivals + 1));
    EXPECT_TRUE(std::ranges::is_sorted(*board, std::greater(), &LeaderboardRealPlayerInfo::SeasonTrophies));
}

}  // namespace game
