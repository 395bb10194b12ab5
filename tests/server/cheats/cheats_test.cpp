// Tests of the developers' cheats, with the shipped content.
#include "data/messages/cheats.h"

#include <limits>

#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/object_type.h"
#include "data/messages/arena.h"
#include "data/monsters/monster_factory.h"
#include "data/records/leaderboard_top_players.h"
#include "data/records/user_key_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/lookup.h"
#include "devtools/developer_mode.h"
#include "engine/data/formats.h"
#include "game_test.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "server/cloud/cached_saves.h"
#include "server/core/player_records.h"
#include "server/server_test.h"

using namespace game;

namespace {

using Kind = ZXObjectType;

// Sends the cheats' messages to the server and compares the replies and the stored records with
// what the shipped content leads one to expect. Ask and AskAll send a request and run the game
// until the server is idle, so a Load that follows sees its effect. Load reads the server's
// record, whereas DataLayer holds what the game itself works with. Changes to the player are made
// before StartGame, and within a test the requests build on each other, so their order matters.
class CheatsTest : public GameTest {
protected:
    // Returns the replies in the order in which they were received, or an empty list if the server
    // stayed silent. The end is recognised by the server being idle, not by a reply, so requests
    // that are ignored don't make the test hang.
    template <class M>
    static std::vector<typename M::SMsg> AskAll(typename M::CMsg request) {
        // Only messages that have a UserID get one; for the others this line isn't compiled. Tests
        // can therefore leave the field out.
        if constexpr (requires { request.UserID; }) request.UserID = OrvaneAccounts::UserID();
        engine::Object* client = engine::Object::Create("Client");
        // The receiver must exist before the request is sent, or an early reply would be missed.
        auto& received = *client->Add<Received<M>>();
        Dispatcher::Send(std::move(request));
        EXPECT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
        // This is a copy, because the received messages belong to the component that is destroyed
        // with the client on the next line.
        const auto replies = received.Messages;
        client->Destroy();
        return replies;
    }
    template <class M>
    static typename M::SMsg Ask(typename M::CMsg request) {
        const auto replies = AskAll<M>(std::move(request));
        EXPECT_EQ(replies.size(), 1u) << M::Name();
        // A missing reply has already failed the test above. The default value avoids calling
        // front() on an empty vector.
        return replies.empty() ? typename M::SMsg() : replies.front();
    }
    // Returns the server's current record.
    template <class T>
    static std::shared_ptr<Stored<T>> Load() {
        const PlayerRecords player(OrvaneAccounts::UserID());
        const auto record = player.LoadData<T>();
        EXPECT_TRUE(RunUntil([&] { return record.IsDone(); }));
        // Nothing was changed, so the access ends without storing anything. The shared pointer
        // keeps the record alive after player is gone.
        player.Rollback();
        return record.Result();
    }
};

TEST_F(CheatsTest, CheatsDoNothingInTheGameThatPlayersGet) {
    DeveloperMode::IsOn = false;
    StartGame();
    const int coins = DataLayer::Instance()->UserCurrencyData->SoftCurrency;
    // A refused cheat gives no reply at all, which is why AskAll is used: Ask would fail without
    // exactly one.
    EXPECT_TRUE(AskAll<MCheatCurrency>({}).empty());
    EXPECT_TRUE(AskAll<MCheatTime>({.TimeToAdd = 3600}).empty());
    EXPECT_EQ(Load<UserCurrencyData>()->SoftCurrency, coins);
}

TEST_F(CheatsTest, CurrenciesAndRunesAreGivenAndTaken) {
    player.purse->SoftCurrency = 40;
    StartGame();
    // Without an Amount the cheat gives 99'999, so the 40 coins from the start become 100'039.
    EXPECT_EQ(Ask<MCheatCurrency>({.Currency = Kind::SoftCurrency}).Results.at(0).Quantity, 99'999);
    EXPECT_EQ(Load<UserCurrencyData>()->SoftCurrency, 100'039);
    // 100'039 plus the largest int would overflow, so the balance has to stop at that limit.
    Ask<MCheatCurrency>({.Currency = Kind::SoftCurrency, .Amount = std::numeric_limits<int>::max()});
    EXPECT_EQ(Load<UserCurrencyData>()->SoftCurrency, std::numeric_limits<int>::max()) << "the sum is clamped";
    Ask<MCheatCurrency>({.Reset = true});
    EXPECT_EQ(Load<UserCurrencyData>()->SoftCurrency, 0);
    // A negative Amount takes currency away, and the balance stops at 0.
    for (const int kind : {Kind::Key, Kind::HardCurrency}) Ask<MCheatCurrency>({.Currency = kind, .Amount = -40});
    EXPECT_EQ(Load<UserKeyData>()->keys, 0) << "the player can't have fewer than 0 keys";
    EXPECT_EQ(Load<UserCurrencyData>()->HardCurrency, 0);

    // Without a Currency the cheat fills several at once. Tokens and mana stones are kept per PID,
    // so they are looked up by kind and PID.
    Ask<MCheatCurrency>({});
    const auto purse = Load<UserCurrencyData>();
    EXPECT_EQ(purse->HardCurrency, 999'999);
    EXPECT_EQ(purse->GetCurrency(Kind::MonsterToken, UserCurrencyData::GetWCTokenPID(ContentRarity::Mythical)), 999);
    const unsigned stone = ContentManaStoneData::GetManaStonePID(ElementType::Fire);
    EXPECT_EQ(purse->GetCurrency(Kind::ManaStone, stone), 999'999);

    // An Amount of 1 ends up as 1'000 runes, so it isn't the number of runes itself. They are
    // found under the PID for the rare rarity.
    Ask<MCheatRune>({.Type = RuneType::RuneSpecialCharge, .Amount = 1});
    const unsigned rune = ContentRuneData::GetRunePID(RuneType::RuneSpecialCharge, ContentRarity::Rare);
    EXPECT_EQ(Load<UserCurrencyData>()->GetCurrency(Kind::Rune, rune), 1'000);
    Ask<MCheatRune>({.Reset = true});
    EXPECT_EQ(Load<UserCurrencyData>()->GetCurrency(Kind::Rune, rune), 0);
}

TEST_F(CheatsTest, CheatsForLevelsGiveTheExperienceNeeded) {
    player.user->lvl = 4;
    player.user->xp = 30;
    StartGame();
    // More than one result is needed, because the levels bring rewards of their own.
    EXPECT_GT(Ask<MCheatPlayerLevel>({.Levels = 2}).Results.size(), 1u) << "the rewards of the levels are missing";
    EXPECT_EQ(Load<UserData>()->lvl, 6);
    Ask<MCheatUserAlmostLevelUp>({});
    const auto user = Load<UserData>();
    EXPECT_EQ(user->lvl, 6);
    // One point short of the required experience: the next point gained would complete the level,
    // which is still 6 here.
    EXPECT_EQ(user->xp, user->rxp - 1);
}

TEST_F(CheatsTest, CreaturesAreGivenAndRaised) {
    StartGame();
    const auto batches = AskAll<MCheatAllMonsters>({});
    size_t all = 0;
    // Bosses aren't given away, so just the other species are counted.
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>()) all += !species->IsBoss;
    // Rounds up to whole batches of 20: 45 species make (45 + 19) / 20 = 3 batches, and the first
    // of them reports 45 - 20 = 25 as remaining.
    ASSERT_EQ(batches.size(), (all + 19) / 20);
    EXPECT_EQ(batches.front().Remaining, int(all) - 20);
    EXPECT_EQ(batches.back().Remaining, 0);
    EXPECT_EQ(Load<MonsterInitData>()->DataList.size(), all);

    const auto& species = *ContentLayer::GetDataObject<ContentMonsterData>(0);
    const auto* grades = MonsterUpgradeDataTable::Instance();
    // Both ends count: a rarity with grades from 2 to 5 has 5 - 2 + 1 = 4 of them.
    const int count = int(grades->GetMaximumGradeForRatity(species.Rarity)) -
                      int(grades->GetMinimumGradeForRarity(species.Rarity)) + 1;
    // MAX asks for every grade that the rarity allows, not for the highest one. With a Count of 2
    // and 4 grades the reply has 8 results.
    const MCheatGetMonsters::CMsg request{
        .Name = species.InterfaceName, .Rarity = species.Rarity, .Grade = MonsterGrade::MAX, .Count = 2};
    EXPECT_EQ(Ask<MCheatGetMonsters>(request).Results.size(), size_t(2 * count));
    EXPECT_TRUE(AskAll<MCheatGetMonsters>({.Name = "Nobody", .Count = 1}).empty()) << "an unknown name has no reply";

    Ask<MCheatMonstersMaxLevel>({});
    const std::vector<int> shiny = Ask<MCheatPlus>({}).MIDs;
    const auto monsters = Load<MonsterInitData>();
    for (const auto& monster : monsters->DataList) {
        EXPECT_GT(MonsterFactory::CalculateMonsterRating(*monster), 0);
        // Works in both directions: a monster in the reply must be shiny and listed exactly once,
        // and one that isn't in the reply must not be shiny.
        EXPECT_EQ(monster->IsShiny, std::ranges::count(shiny, *monster->mid) == 1);
    }
}

TEST_F(CheatsTest, StoryCheatsContinueWhereThePlayerIs) {
    StartGame();
    const NodesDataTable& nodes = *NodesDataTable::Instance();
    const NodeDataTableEntry& here = *nodes.GetNodeForBattle(0);
    const int last = nodes.GetLastBattlePIDInSubChapter(here.Chapter, here.Subsection);
    // Goes to the last battle of the subsection but leaves it unwon, so ccb points to it while its
    // progress bit is still clear.
    Ask<MCheatNextCavern>({.LeaveLastNodeLocked = true});
    auto user = Load<UserData>();
    EXPECT_EQ(user->ccb, last);
    EXPECT_FALSE(user->GetBattleProgressBit(last, BattleTier::Normal, true));
    Ask<MCheatNextCavern>({});
    const int next = Load<UserData>()->ccb;
    EXPECT_GT(next, last);
    // Repeats the request in the same session. It has to start from the progress that the previous
    // one stored, or ccb would stay at next.
    Ask<MCheatNextCavern>({});
    user = Load<UserData>();
    EXPECT_GT(user->ccb, next) << "the next cheat continues there without a restart";
    EXPECT_TRUE(user->GetBattleProgressBit(next, BattleTier::Normal, true));

    const int far = 60;
    // Unlocking a node wins the battles before it, and those first victories are what is rewarded.
    // Battle 60 must therefore lie beyond the progress made above, or the first reply would be
    // empty too.
    EXPECT_FALSE(Ask<MCheatUnlockNode>({.NodeIndex = far}).BattleRewards.empty());
    EXPECT_TRUE(Ask<MCheatUnlockNode>({.NodeIndex = far}).BattleRewards.empty()) << "first victories are rewarded once";
    user = Load<UserData>();
    EXPECT_EQ(user->ccb, far);
    EXPECT_EQ(user->CurrentChapterIndex, BattlesDataTable::Instance()->GetBattleChapter(far));
    // The node that was asked for is only reached, not won. The cheat for all caverns below wins
    // it as well.
    EXPECT_FALSE(user->GetBattleProgressBit(far, BattleTier::Normal, true));

    Ask<MCheatAllCaverns>({});
    EXPECT_TRUE(Load<UserData>()->GetBattleProgressBit(far, BattleTier::Normal, true));
}

TEST_F(CheatsTest, ASkippedBattleIsRewardedLikeAVictory) {
    StartGame();
    // The first battle is taken from the table, which has to be loaded before At(0) can be used.
    ASSERT_TRUE(RunUntil([] { return !BattlesDataTable::Instance()->Entries.Empty(); }));
    const int battle = BattlesDataTable::Instance()->Entries.At(0).second->PID;
    const int keys = Load<UserKeyData>()->keys;
    const auto reply = Ask<MCheatSkipBattle>({.BattleID = battle, .UserDisplayedRating = 10});
    EXPECT_EQ(reply.BattleRewards.at(0).RewardType, Kind::Key);
    EXPECT_EQ(reply.BattleRewards.at(1).RewardType, Kind::PlayerXP);
    // The reply may list keys more than once, so they are added up: entries of 3 and 2 must raise
    // the stored keys by 5.
    int gained = 0;
    for (const RewardData& reward : reply.BattleRewards)
        if (reward.RewardType == Kind::Key) gained += reward.Quantity;
    EXPECT_EQ(Load<UserKeyData>()->keys, keys + gained);
    EXPECT_EQ(Load<UserData>()->GetBattleMedalEarned(battle, BattleTier::Normal, true), MedalQuality::Gold);
    EXPECT_TRUE(AskAll<MCheatSkipBattle>({.BattleID = 77'777}).empty());
}

TEST_F(CheatsTest, TrophiesLeadToALeagueAndToMilestones) {
    StartGame();
    // Puts the player back to 0 trophies, as the end of this test checks, so the trophies added
    // next are the whole balance.
    Ask<MCheatPvP>({});
    const auto& silver = *UtilityMethods::FirstRecord<ContentLeagueData>(
        [](const auto& league) { return league.GetLeagueCategory() == LeagueCategory::SilverI; });
    // Exactly the minimum is enough to enter the league. The record supplies the number, so the
    // test doesn't depend on its value.
    auto reply = Ask<MCheatPvPTrophies>({.Trophies = silver.MinTrophies});
    EXPECT_EQ(reply.CurrentLeaugePID, silver.PID);
    EXPECT_FALSE(reply.ClaimMilestonePIDs.empty());
    // This leaves 100 fewer trophies than the league's minimum, yet the league is kept and no
    // milestone is claimed again.
    reply = Ask<MCheatPvPTrophies>({.Trophies = -100});
    EXPECT_EQ(reply.CurrentLeaugePID, silver.PID) << "the player doesn't drop to a lower league";
    EXPECT_TRUE(reply.ClaimMilestonePIDs.empty());
    EXPECT_EQ(Ask<MCheatAddSeasonTrophies>({.SeasonTrophies = 7}).SeasonTrophies, 7);
    // The leaderboard arrives as JSON text. Text that can't be parsed counts as 0 players, so it
    // shows up in the comparison below.
    const auto players = [] {
        const auto board =
            engine::FromJson<std::vector<LeaderboardRealPlayerInfo>>(Ask<MPvPGlobalLeaderboard>({}).GlobalTopPlayers);
        return board ? board->size() : 0;
    };
    const size_t before = players();
    EXPECT_EQ(AskAll<MCheatAddFakeSeasonPlayers>({}).size(), 1u);
    EXPECT_EQ(players(), before + 100);
    Ask<MCheatPvP>({});
    EXPECT_EQ(Load<UserPvPData>()->Trophies, 0);
    EXPECT_EQ(Load<UserPvPData>()->SeasonData.SeasonTrophies, 0);
}

TEST_F(CheatsTest, AStoredSaveCanBeLoadedAgain) {
    cloud::ServeCachedSaves();
    player.purse->SoftCurrency = 40;
    StartGame();
    // A name that contains a path is refused with a reply, unlike an unknown name or battle in the
    // tests above, which gets none.
    EXPECT_FALSE(Ask<MCheatCacheCurrentSave>({.SaveId = "../other"}).Success);
    EXPECT_TRUE(Ask<MCheatCacheCurrentSave>({.SaveId = "poor"}).Success);
    // Changes the purse after the save was made. The 40 coins at the end can then only come from
    // the save, not from the current record.
    Ask<MCheatCurrency>({.Currency = Kind::SoftCurrency, .Amount = 7});
    EXPECT_EQ(Ask<MCheatGetCachedSaveList>({.Filter = "x"}).SaveNameList, "poor");

    Dispatcher::Send(MCheatLoadCachedSave::CMsg{.UserID = OrvaneAccounts::UserID(), .SaveId = "rich"});
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    EXPECT_FALSE(OrvaneAccounts::ProhibitDataPersistance) << "there is no save with this name";
    // Loading takes several steps: the flag that forbids storing is raised, the game reloads, and
    // the flag is dropped again. Storing in between could overwrite the loaded save with the old
    // state.
    Dispatcher::Send(MCheatLoadCachedSave::CMsg{.UserID = OrvaneAccounts::UserID(), .SaveId = "poor"});
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    EXPECT_TRUE(OrvaneAccounts::ProhibitDataPersistance) << "nothing may be stored until the game has reloaded";
    ASSERT_TRUE(RunUntil([] { return !OrvaneAccounts::ProhibitDataPersistance; }));
    // The flag alone isn't enough: the game must also have arrived on the map, with no change of
    // state under way, before its data is read.
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->SoftCurrency, 40);

    EXPECT_TRUE(Ask<MCheatDeleteCachedSave>({.SaveId = "poor"}).Success);
    EXPECT_EQ(Ask<MCheatGetCachedSaveList>({}).SaveNameList, "");
}

TEST_F(CheatsTest, TheStashIsFilledAndTheFirstTutorialIsReset) {
    StartGame();
    Ask<MCheatPendingRewards>({});
    Ask<MCheatPendingRewards>({});
    const auto stash = Load<PendingRewardsData>();
    EXPECT_EQ(stash->DataList.size(), 10u);
    for (const auto& stashed : stash->DataList)
        if (const RewardData& reward = stashed->PendingReward; reward.RewardType == Kind::MonsterToken)
            EXPECT_TRUE(ContentLayer::GetDataObject<ContentMonsterData>(reward.ObjectId) ||
                        reward.ObjectId == UserCurrencyData::GetWCTokenPID(ContentRarity::Rare));
    Ask<MCheatCohort>({.Cohort = "Prices", .CohortGroup = "B"});
    // Nothing is checked for these four beyond what Ask demands: exactly one reply to each.
    Ask<MCheatResetLoginCalendars>({});
    Ask<MCheatResetSeasonalEvents>({});
    Ask<MCheatResetChallengeEvents>({});
    Ask<MCheatChallengeAlmostComplete>({});
    EXPECT_FALSE(Ask<MCheatFinishDailySubscription>({.DailySubscriptionPID = 5}).Success);
    Ask<MCheatResetUser>({});
    const auto user = Load<UserData>();
    // The cohort was set before the reset and must survive it, while the completed tutorial must
    // not.
    EXPECT_EQ(user->CohortData.back()->CohortValue, "B");
    EXPECT_FALSE(user->IsTutorialComplete(0));
}

}  // namespace
