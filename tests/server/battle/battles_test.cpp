// Tests of the server's rules for battles, with the shipped content.
#include <random>

#include "battle/battle_loader.h"
#include "battle/results/post_battle_screen.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/config/server_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/challenges_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "content/util/extension_methods.h"
#include "data/layer/reward_receiver.h"
#include "data/messages/battles.h"
#include "data/messages/cheats.h"
#include "data/messages/rewards.h"
#include "data/messages/shop.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/player_levels.h"
#include "data/rules/shop_rules.h"
#include "data/rules/stats.h"
#include "game_test.h"
#include "loot/reward_rollables.h"
#include "loot/rollable_managers.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "server/core/dev_server_rewards.h"
#include "server/server_test.h"
#include "services/injected_fault.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"

using namespace game;

namespace {

using Kind = ZXObjectType;

// Sends victories, raids, ads and boosters to the server and checks the replies, the stored
// records and the client's state. A victory needs a reward seed first, so Win requests one and
// then sends what Victory has prepared. WinForBoth also lets a combat object on the client roll
// from the same seed, compares both rolls and hands the reply to the result screen. Give changes
// the records on both sides, while Server reads only the stored side, which is how the tests find
// differences between the two.
class BattlesTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player.user->lvl = 3;
        // Two tickets are just enough for the raid test, whose third valid raid must be refused.
        player.purse->RaidTicket = 2;
        // Several tests count on these 12 gems. The revival test fills them up to the exact price,
        // and the booster test adds 28 to pay 40.
        player.purse->HardCurrency = 12;
    }

    // Returns nothing if the server refuses the request. It therefore waits until the server is
    // idle and not for a reply, which might never come.
    template <class M>
    static std::optional<typename M::SMsg> Ask(typename M::CMsg request) {
        request.UserID = OrvaneAccounts::UserID();
        engine::Object* client = engine::Object::Create("Client");
        auto& received = *client->Add<Received<M>>();
        Dispatcher::Send(std::move(request));
        EXPECT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
        // The replies are moved out before the object that holds them is destroyed.
        const auto replies = std::move(received.Messages);
        client->Destroy();
        return replies.empty() ? std::nullopt : std::optional(replies.front());
    }

    static void LoadAllBattles() {
        BattlesDataTable& battles = *BattlesDataTable::Instance();
        // Loading goes on while the game runs, so the next line waits until three particular
        // battles have arrived.
        for (const auto& [name, group] : battles.Groups) battles.LoadGroupAdditive(name);
        ASSERT_TRUE(RunUntil([&] { return battles.GetEntry(1002) && battles.GetEntry(49) && battles.GetEntry(84); }));
    }
    // Returns the request for an ordinary victory. Request a seed before you send it.
    static MBattleResult::CMsg Victory(int battle, BattleTier tier = BattleTier::Normal) {
        // Unknown battles such as 4711 have no entry and get -1 as the next battle. The user's ID
        // is left open: Ask fills it in, but a test that uses the dispatcher directly must set it.
        const auto entry = BattlesDataTable::Instance()->GetEntry(battle);
        return {.BattleID = battle,
                .NextBattleID = entry ? entry->NextBattleID : -1,
                .DifficultyTier = tier,
                .MedalAchieved = MedalQuality::Silver,
                .UserDisplayedRating = 100,
                .Key = true};
    }
    // Use this only for victories that the server answers, because the reply is taken without a
    // check. Tests that expect a refusal call Ask.
    static MBattleResult::SMsg Win(MBattleResult::CMsg request) {
        Ask<MBattleRewardSeed>({});
        return *Ask<MBattleResult>(std::move(request));
    }
    // Wins a battle on server and client, but without the fight: the client rolls the rewards and applies the reply.
    static MBattleResult::SMsg WinForBoth(const MBattleResult::CMsg& victory,
                                          std::optional<engine::DateTime> end = {}) {
        engine::Object* scene = engine::Object::Create("Battle");
        auto& fight = *scene->Add<TagTeamCombatSystem>();
        // The combat object rolls its rewards when the seed arrives. Battle, tier, rating and path
        // must therefore be set before the seed is requested.
        fight.BattleData = BattlesDataTable::Instance()->GetEntry(victory.BattleID);
        fight.BattleData->SetUserSelectedTier(victory.DifficultyTier);
        fight.BattleData->UserDisplayedRating = victory.UserDisplayedRating;
        fight.DifficultyTier = BattleLoader::Instance()->DifficultyTier = victory.DifficultyTier;
        fight.IsMainPathBattle = ExtensionMethods::IsMainNode(fight.BattleData->BattleType);
        Dispatcher::Send(MBattleRewardSeed::CMsg{.UserID = OrvaneAccounts::UserID()});
        EXPECT_TRUE(RunUntil([&] { return fight.BattleRewardSeedReceived; }));
        // The clock moves after the client's roll and before the server's, so the two rolls can
        // fall on different days.
        if (end) AdvanceTo(*end);

        // Win would request a second seed here, and the server's roll would no longer match the
        // client's.
        const MBattleResult::SMsg reply = *Ask<MBattleResult>(victory);
        // The bonus item and boosters change quantities in the reply, so with them only types and
        // IDs are compared.
        const bool with_amounts = !victory.RewardBonus && victory.AppliedBoostersInBattle.empty();
        // A victory without a key has no chest to compare.
        if (victory.Key)
            EXPECT_EQ(Rolled(fight.BattleRewards, with_amounts), Rolled(reply.BattleRewards, with_amounts));
        EXPECT_EQ(Rolled(fight.CommonRewards, with_amounts), Rolled(reply.CommonBattleRewards, with_amounts));

        auto& screen = *scene->Add<PostBattleScreen>();
        screen.BattleData = fight.BattleData;
        screen.DifficultyTier = victory.DifficultyTier;
        // Ask has already received this reply, but the screen didn't exist then. It is sent once
        // more for the screen, which handles it before Send returns.
        Dispatcher::Send(reply);
        EXPECT_TRUE(screen.MBattleResultReceived);
        scene->Destroy();
        engine::Loop::Step();
        return reply;
    }
    // Turns rewards into a text that can be compared. Experience and rewards from other sources,
    // such as challenges, are left out. A reward with ID 3 and quantity 2 ends in "3x2" with
    // amounts and in "3" without.
    static std::string Rolled(const std::vector<RewardData>& rewards, bool with_amounts) {
        std::string list;
        for (const RewardData& reward : rewards)
            if (reward.TrackingSource == RewardSourceType::Battle && reward.RewardType != Kind::PlayerXP)
                list += engine::ToText(reward.RewardType) + ":" + engine::ToText(reward.ObjectId) +
                        (with_amounts ? "x" + engine::ToText(reward.Quantity) : "") + " ";
        return list;
    }

    template <class T>
    static T Wait(engine::Async<T> work) {
        // The game has to keep running while the work is going on, and the result may be read only
        // when it is done.
        EXPECT_TRUE(RunUntil([&] { return work.IsDone(); }));
        return work.Result();
    }
    // Gives the rewards to the player, on the server and on the client.
    static void Give(std::vector<RewardData> rewards) {
        // Negative quantities take something away: -4 keys leave one of five.
        const PlayerRecords server(OrvaneAccounts::UserID());
        rewards = Wait(DevServerRewards::ApplyRewards(server, std::move(rewards)));
        Wait(server.PushData());
        // The client gets the list that the server returned and not the one passed in, so both
        // sides apply the same rewards.
        RewardReceiver::ApplyRewards(rewards);
    }
    // Returns the server's current record.
    template <class T>
    static std::shared_ptr<Stored<T>> Server() {
        const PlayerRecords server(OrvaneAccounts::UserID());
        auto record = Wait(server.LoadData<T>());
        // The record was only read, so the access ends without storing anything.
        server.Rollback();
        return record;
    }
    // Adds up quantities, not entries. Costs are negative, so one spent key gives -1.
    static int Count(const std::vector<RewardData>& rewards, int kind) {
        int count = 0;
        for (const RewardData& reward : rewards) count += reward.RewardType == kind ? reward.Quantity : 0;
        return count;
    }
};

}  // namespace

TEST_F(BattlesTest, AVictoryGivesExperienceAndAChestForAKey) {
    StartGame();
    EXPECT_FALSE(Ask<MBattleResult>(Victory(1))->Success) << "no seed was requested";
    EXPECT_FALSE(Win(Victory(4711)).Success);
    // Neither the victory without a seed nor the one in an unknown battle may cost a key or give
    // experience.
    EXPECT_EQ(Server<UserKeyData>()->keys, 5);
    EXPECT_EQ(Server<UserData>()->xp, 0);

    MBattleResult::CMsg victory = Victory(1);
    victory.MedalAchieved = MedalQuality::Incomplete;
    const MBattleResult::SMsg first = Win(victory);
    EXPECT_TRUE(first.Success);
    EXPECT_EQ(first.MedalAchieved, MedalQuality::Bronze) << "every victory earns at least bronze";
    EXPECT_EQ(Server<UserData>()->GetBattleMedalEarned(1, BattleTier::Normal, true), MedalQuality::Bronze);
    EXPECT_EQ(first.CurrentStoryBattleIndex, victory.NextBattleID);
    EXPECT_EQ(Count(first.CurrencyDecrements, Kind::Key), -1);
    // One of the five keys is spent, and any from the chest are added again.
    EXPECT_EQ(Server<UserKeyData>()->keys, 4 + Count(first.BattleRewards, Kind::Key)) << "the chest may contain a key";
    EXPECT_EQ(Count(first.BattleRewards, Kind::PlayerXP), BattlesDataTable::Instance()->GetEntry(1)->XP);

    // Without a key there is no chest.
    victory.Key = false;
    const MBattleResult::SMsg second = Win(victory);
    EXPECT_TRUE(second.CurrencyDecrements.empty());
    // The coins show whether there was a chest. Experience doesn't depend on the key and is still
    // given.
    EXPECT_EQ(Count(second.BattleRewards, Kind::SoftCurrency), 0);
    EXPECT_GT(Count(second.BattleRewards, Kind::PlayerXP), 0);
}

// The key recharges after the victory has been stored, but the client is told of the key first.
TEST_F(BattlesTest, AKeyThatRechargesDuringAVictoryIsNotLost) {
    StartGame();
    // One of five keys is left, and the victory below spends it.
    Give({{.RewardType = Kind::Key, .Quantity = -4}});
    const PlayerRecords server(OrvaneAccounts::UserID());
    const int wait = UtilityMethods::GetKeyRechargeRate(*DataLayer::Instance()->UserGameData, false);
    // The last recharge is moved back by one second more than the waiting time, so a key is due.
    // Only the stored record changes, and the client isn't told.
    Wait(server.LoadData<UserKeyData>())->lkrt -= wait + 1;
    Wait(server.PushData());
    auto& screen = *engine::Object::Create("Battle")->Add<PostBattleScreen>();
    screen.BattleData = BattlesDataTable::Instance()->GetEntry(1);
    Ask<MBattleRewardSeed>({});

    MBattleResult::CMsg victory = Victory(1);
    victory.UserID = server.UserID();
    // Both requests are sent without waiting in between, because Ask would let the first one
    // finish before the second begins.
    Dispatcher::Send(victory);
    Dispatcher::Send(
        MKeyRecharge::CMsg{.UserID = server.UserID(), .LastRechargeTime = std::int64_t(TimerManager::GetTime())});
    ASSERT_TRUE(RunUntil([&] { return screen.MBattleResultReceived && !Dispatcher::Instance()->IsServerBusy(); }));
    // 1 - 1 + 1 leaves one key, and the chest may add more. The next check fails if the client
    // applies the two replies in a way that loses a key.
    EXPECT_GE(Server<UserKeyData>()->keys, 1) << "one key was spent, and another one recharged";
    EXPECT_EQ(DataLayer::Instance()->UserKeyData->keys, Server<UserKeyData>()->keys);
}

TEST_F(BattlesTest, AVictoryThatNeedsAKeyIsRefusedWithoutOne) {
    StartGame();
    Give({{.RewardType = Kind::Key, .Quantity = -5}});
    // The record is kept as text, so any change made by the refused victory would show.
    const std::string before = engine::ToJson(*Server<UserData>());
    // A refusal arrives as a message of its own and not as a battle result, so it needs its own
    // receiver.
    auto& refusals = *engine::Object::Create("Client")->Add<Received<MDBAccessError>>();
    // With a seed in place, the missing key is the only reason left for a refusal.
    Ask<MBattleRewardSeed>({});
    EXPECT_FALSE(Ask<MBattleResult>(Victory(0)));
    ASSERT_EQ(refusals.Messages.size(), 1u);
    EXPECT_EQ(refusals.Messages[0].Error, ErrorType::BattleInsufficientKeys);
    EXPECT_EQ(engine::ToJson(*Server<UserData>()), before);

    // If the booster for endless keys was active when the battle began, no key is needed.
    MBattleResult::CMsg victory = Victory(0);
    victory.AppliedBoostersInBattle = {UtilityMethods::GetBoosterPID(BoosterType::EndlessKeys)};
    // No new seed is requested: the refused victory hasn't used up the one from above.
    const MBattleResult::SMsg reply = *Ask<MBattleResult>(victory);
    EXPECT_TRUE(reply.Success && reply.CurrencyDecrements.empty());
    // Experience alone would be one reward, so more than one means that the chest was opened.
    EXPECT_GT(reply.BattleRewards.size(), 1u);
}

TEST_F(BattlesTest, AChestWithACreatureOpensWithoutAKey) {
    StartGame();
    Give({{.RewardType = Kind::Key, .Quantity = -5}});
    for (const int battle : {1, 2}) {
        const MBattleResult::SMsg reply = Win(Victory(battle));
        EXPECT_EQ(Count(reply.BattleRewards, Kind::Monster), 1)
            << "there is no creature in the chest of battle " << battle;
        // The request asked to use a key, but the player has none and isn't charged.
        EXPECT_TRUE(reply.CurrencyDecrements.empty());
    }
    MBattleResult::CMsg again = Victory(1);
    // With a key requested, this victory would be refused, as the player has none and this chest
    // is no longer free.
    again.Key = false;
    EXPECT_EQ(Count(Win(again).BattleRewards, Kind::SoftCurrency), 0) << "the next chest has no creature";
}

TEST_F(BattlesTest, AfterEndlessKeysHaveRunOutABattleUsesAKeyOnlyIfThereIsOne) {
    StartGame();
    Give({{.RewardType = Kind::Key, .Quantity = -5}});
    // Only the client's record gets the active booster. For the server it isn't active, as if it
    // had run out in the meantime.
    DataLayer::Instance()->UserBoosterData->AddActiveBooster(UtilityMethods::GetBoosterPID(BoosterType::EndlessKeys));
    BattleLoader& loader = *BattleLoader::Instance();
    // The first round adds nothing and leaves the player without a key, the second one adds a key.
    for (const int keys : {0, 1}) {
        Give({{.RewardType = Kind::Key, .Quantity = keys}});
        // Set again in each round, because the reply of the round before has cleared it.
        loader.Key = true;
        Dispatcher::Send(MBattleEnter::CMsg{.UserID = OrvaneAccounts::UserID(), .BattleID = 1});
        EXPECT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
        EXPECT_EQ(loader.Key, keys > 0);
    }
}

TEST_F(BattlesTest, ClientAndServerRollTheSameRewards) {
    StartGame();
    const int seed = Ask<MBattleRewardSeed>({})->RandomSeed;
    const auto battle = BattlesDataTable::Instance()->GetEntry(1);
    // Tier and rating must be the same as in the request from Victory, or the two rolls would
    // differ.
    battle->SetUserSelectedTier(BattleTier::Normal);
    battle->UserDisplayedRating = 100;
    // Both rolls below take their numbers from this one generator. The chest must come first and
    // the common rewards second, as on the server, or all later numbers would shift.
    engine::Random chance(seed);
    const RollArguments how = {.rewardSource = RewardSourceType::Battle,
                               .rewardSourceData = "1",
                               .rng = &chance,
                               .valueData = {battle},
                               .conditionData = {DataLayer::Instance()->UserGameData, battle}};
    const auto chest = UtilityMethods::GetRewardsFromBattleRollableTable(battle->FirstTimeRewards[0], how).Rewards;
    const auto common = UtilityMethods::GetRewardsFromBattleRollableTable(battle->CommonRewards[0], how).Rewards;
    // Empty lists would make the comparisons below pass without comparing anything.
    ASSERT_FALSE(chest.empty() || common.empty());

    const MBattleResult::SMsg reply = *Ask<MBattleResult>(Victory(1));
    // The reply has at least one reward more than the chest, so the index i + 1 below is always
    // valid.
    ASSERT_GT(reply.BattleRewards.size(), chest.size());
    for (size_t i = 0; i < chest.size(); ++i) {
        EXPECT_EQ(reply.BattleRewards[i + 1].RewardType, chest[i].RewardType)
            << "the experience comes before the chest";
        EXPECT_EQ(reply.BattleRewards[i + 1].Quantity, chest[i].Quantity);
        EXPECT_EQ(reply.BattleRewards[i + 1].ObjectId, chest[i].ObjectId);
    }
    EXPECT_EQ(engine::ToJson(reply.CommonBattleRewards), engine::ToJson(common));
}

// The battle begins on a Sunday, and the player was shown the rewards of Sundays. It ends on Monday.
TEST_F(BattlesTest, ABattleGivesTheRewardsOfTheDayOnWhichItBegan) {
    StartGame();
    // Rewards are random, and a single battle could match by chance even if the server used the
    // wrong day.
    for (int battle = 0; battle < 20; ++battle) {
        // The clock goes back to Sunday each time, because the battle before ended on Monday.
        AdvanceTo(engine::DateTime::From(2027, 1, 10, 23, 59));
        MBattleResult::CMsg victory = Victory(1);
        // Without a key only the common rewards are compared.
        victory.Key = false;
        WinForBoth(victory, engine::DateTime::From(2027, 1, 11, 0, 1));
    }
}

TEST_F(BattlesTest, EachBattleGivesALimitedNumberOfTokens) {
    StartGame();
    int with_token = 0, without = 0;
    for (int i = 0; i < 60; ++i) {
        MBattleResult::CMsg victory = Victory(1);
        victory.Key = false;
        const MBattleResult::SMsg reply = Win(victory);
        const int tokens = Count(reply.CommonBattleRewards, Kind::MonsterToken);
        // The separate field for the token is empty if there was none, and otherwise has to agree
        // with the list.
        EXPECT_EQ(tokens, reply.MonsterTokenOnNode ? reply.MonsterTokenOnNode->Quantity : 0);
        tokens ? ++with_token : ++without;
    }
    const int won = Server<UserData>()->MonsterTokensProgression->GetMonsterTokenCount(BattleTier::Normal, 1);
    EXPECT_GT(with_token, 0);
    // A battle that has reached its limit gives no more tokens, so most of the 60 victories must
    // come without one.
    EXPECT_GT(without, with_token) << won << " tokens in 60 battles";
    // Tokens are counted for each tier, so victories at normal difficulty leave the hard tier at
    // zero.
    EXPECT_EQ(Server<UserData>()->MonsterTokensProgression->GetMonsterTokenCount(BattleTier::Hard, 1), 0);
}

TEST_F(BattlesTest, EachChallengeIsRewardedOnce) {
    StartGame();
    // Only 7777 is added to the table. 8888 stays unknown and must not be recorded as complete.
    ChallengeTableEntry& challenge = ChallengesDataTable::Instance()->Add(7777);
    challenge.Rewards = "HardCurrency,3";
    MBattleResult::CMsg victory = Victory(1);
    victory.CompleteChallengeIDs = {7777, 8888};
    const MBattleResult::SMsg first = Win(victory), second = Win(victory);
    // The second victory shows what the battle gives without the challenge, so the difference is
    // the reward of the challenge.
    EXPECT_EQ(Count(first.BattleRewards, Kind::HardCurrency) - Count(second.BattleRewards, Kind::HardCurrency), 3);
    // The reply repeats the IDs as they were sent, even those that gave nothing. Only the stored
    // record tells which challenges count.
    EXPECT_EQ(second.CompleteChallengeIDs, victory.CompleteChallengeIDs);
    EXPECT_TRUE(Server<UserData>()->IsChallengeComplete(7777));
    EXPECT_FALSE(Server<UserData>()->IsChallengeComplete(8888));
}

TEST_F(BattlesTest, TheLastBattleOfTheMainPathClearsAPartOfTheChapter) {
    player.user->CurrentChapterIndex = 4;
    player.user->CurrentSubchapterIndex = 8;
    // The player stands at battle 48, so the two victories below continue the story from there.
    player.user->ccb = 48;
    StartGame();
    LoadAllBattles();
    std::vector<int> cleared;
    // Declared after the list, so it is destroyed first, and the callback can't reach a list that
    // is already gone.
    const engine::SubscriptionOwner guard;
    Stats::Instance()->StatLoggedBatchedEvent.Add(&guard, [&](const Stats::StatArgsBatched& battle) {
        for (const Stats::StatArgs& deed : battle.Stats)
            if (deed.Type == StatType::ClearCavern) cleared.push_back(int(deed.Params[0].Value));
    });
    for (const int battle : {48, 49}) Win(Victory(battle));  // without the battle on the side path
    // The part is reported once, after both victories, although a battle on the side path is still
    // open.
    EXPECT_EQ(cleared, std::vector{8});

    // At a higher difficulty the player starts from the beginning, far behind their progress in the story.
    const int earlier = NodesDataTable::Instance()->GetLastBattlePIDInSubChapter(1, 1);
    Win(Victory(earlier, BattleTier::Hard));
    // The list still holds the 8 from above, and the hard victory adds just one entry.
    EXPECT_EQ(cleared, (std::vector{8, SubchaptersDataTable::GetSubchapterPID(earlier)}));
}

TEST_F(BattlesTest, BoostersAndTheBonusItemIncreaseRewards) {
    StartGame();
    // Serves as the comparison: without boosters no coins may carry the mark of one.
    const MBattleResult::SMsg plain = Win(Victory(1));
    Ask<MBattleRewardSeed>({});
    MBattleResult::CMsg victory = Victory(2);
    victory.RewardBonus = true;
    victory.AppliedBoostersInBattle = {UtilityMethods::GetBoosterPID(BoosterType::GoldFromBattle),
                                       UtilityMethods::GetBoosterPID(BoosterType::DoubleManaStoneInBattle)};
    const MBattleResult::SMsg boosted = Win(victory);
    const auto marked = [](const std::vector<RewardData>& rewards, int kind, BoosterType booster) {
        return std::ranges::any_of(
            rewards, [&](const auto& r) { return r.RewardType == kind && r.AppliedBoosterType == booster; });
    };
    EXPECT_FALSE(marked(plain.BattleRewards, Kind::SoftCurrency, BoosterType::GoldFromBattle));
    EXPECT_TRUE(marked(boosted.BattleRewards, Kind::SoftCurrency, BoosterType::GoldFromBattle));
    EXPECT_TRUE(boosted.CanDoubleManaStoneFromBooster);
    // Checks both directions: each stone has the mark of the booster, and no other common reward
    // has it.
    for (const RewardData& reward : boosted.CommonBattleRewards)
        EXPECT_EQ(reward.AppliedBoosterType == BoosterType::DoubleManaStoneInBattle,
                  reward.RewardType == Kind::ManaStone)
            << "the booster applies to all stones";
    // Without bonus and boosters a victory gives exactly the experience of the battle, so anything
    // above that comes from them.
    EXPECT_GT(Count(boosted.BattleRewards, Kind::PlayerXP), BattlesDataTable::Instance()->GetEntry(2)->XP);
}

TEST_F(BattlesTest, ARaidCostsATicketAndAKeyForTheChest) {
    StartGame();
    // An unknown battle is answered and not refused, but it costs neither ticket nor key.
    const MBattleRaid::SMsg unknown_battle = *Ask<MBattleRaid>({.BattleID = 4711});
    EXPECT_TRUE(unknown_battle.CurrencyDecrements.empty());
    const MBattleRaid::SMsg raid = *Ask<MBattleRaid>({.BattleID = 1});
    ASSERT_EQ(raid.CurrencyDecrements.size(), 2u);
    EXPECT_EQ(raid.CurrencyDecrements[0].RewardType, Kind::RaidTicket);
    EXPECT_EQ(raid.CurrencyDecrements[1].RewardType, Kind::Key);
    EXPECT_TRUE(raid.UsedKey && !raid.ChestRewards.empty() && !raid.Chest.empty());
    EXPECT_EQ(raid.CommonRewards[0].RewardType, Kind::PlayerXP);
    EXPECT_FALSE(Server<UserData>()->GetBattleProgressBit(1, BattleTier::Normal, true)) << "a raid isn't a victory";

    const int keys = Server<UserKeyData>()->keys;  // the raid may have given some
    // Brings the keys to exactly zero, so that the next raid can pay only with its ticket.
    Give({{.RewardType = Kind::Key, .Quantity = -keys}});
    const MBattleRaid::SMsg without_key = *Ask<MBattleRaid>({.BattleID = 1});
    EXPECT_EQ(without_key.CurrencyDecrements.size(), 1u);
    EXPECT_TRUE(!without_key.UsedKey && without_key.ChestRewards.empty() && without_key.Chest.empty());
    // The two valid raids have used both tickets. The one in the unknown battle took none.
    EXPECT_FALSE(Ask<MBattleRaid>({.BattleID = 1})) << "the player has no ticket left";
}

TEST_F(BattlesTest, AnAdDoublesTheStonesOfABattleOnce) {
    StartGame();
    std::vector<RewardData> won = Win(Victory(1)).CommonBattleRewards;
    // The ad repeats only the stones, so everything else is removed before the lists are compared
    // as text.
    std::erase_if(won, [](const RewardData& reward) { return reward.RewardType != Kind::ManaStone; });
    const MBattleRewardAd::CMsg request = {.BattleID = 1, .UserDisplayedRating = 100};
    const MBattleRewardAd::SMsg ad = *Ask<MBattleRewardAd>(request);
    EXPECT_TRUE(ad.Success);
    EXPECT_EQ(engine::ToJson(ad.BattleAdRewards), engine::ToJson(won)) << "the ad gives the same stones again";
    // A second ad for the same victory is answered without success, while a raid without a ticket
    // gets no reply at all.
    EXPECT_FALSE(Ask<MBattleRewardAd>(request)->Success);
}

TEST_F(BattlesTest, AnAdGivesNoTokenIfTheBattleHasGivenAllOfThem) {
    StartGame();
    // Tokens are random, so twenty ads are tried. Each one follows a new victory, because a
    // victory allows only one ad.
    const auto ads_give_tokens = [] {
        bool any = false;
        for (int i = 0; i < 20; ++i) {
            MBattleResult::CMsg victory = Victory(1);
            victory.Key = false;
            Win(victory);
            const auto ad = Ask<MBattleRewardAd>({.BattleID = 1, .CanGetMonsterToken = true});
            any |= Count(ad->BattleAdRewards, Kind::MonsterToken) > 0;
        }
        return any;
    };
    // Shows that ads can give tokens at all. Without this, the last check would prove nothing.
    EXPECT_TRUE(ads_give_tokens());
    const PlayerRecords server(OrvaneAccounts::UserID());
    // 999 tokens are meant to be far beyond what the battle may give. They are stored on the
    // server, which decides about the ad.
    Wait(server.LoadData<UserData>())->MonsterTokensProgression->AddMonsterToken({.BattleId = 1, .Quantity = 999});
    Wait(server.PushData());
    EXPECT_FALSE(ads_give_tokens());
}

TEST_F(BattlesTest, ARevivalCostsGems) {
    StartGame();
    const int cost = Global::GConfig->ReviveCost;
    // The player has 12 gems already, so this brings them to the exact price. One revival leaves
    // zero, and the second is refused.
    Give({{.RewardType = Kind::HardCurrency, .Quantity = cost - 12}});
    EXPECT_EQ(Count(Ask<MReviveAttempt>({})->Results, Kind::HardCurrency), -cost);
    EXPECT_EQ(Server<UserCurrencyData>()->HardCurrency, 0);
    EXPECT_FALSE(Ask<MReviveAttempt>({}));
}

TEST_F(BattlesTest, ABoosterIsActiveUntilItExpires) {
    StartGame();
    const unsigned gold = UtilityMethods::GetBoosterPID(BoosterType::GoldFromBattle);
    EXPECT_FALSE(Ask<MUserActivateBooster>({.BoosterPID = gold})) << "the player has no booster";
    Give({{.RewardType = Kind::Booster, .Quantity = 3, .ObjectId = gold}});
    EXPECT_FALSE(Ask<MUserActivateBooster>({.BoosterPID = 4711}));
    EXPECT_TRUE(Ask<MUserActivateBooster>({.BoosterPID = gold})->Success);
    EXPECT_EQ(Ask<MBattleEnter>({.BattleID = 1})->AppliedBoostersInBattle, std::vector{gold});
    EXPECT_FALSE(Ask<MUserActivateBooster>({.BoosterPID = gold})) << "the booster is already active";
    // A booster can't be ended before its time. The request is answered, but without success.
    EXPECT_FALSE(Ask<MUserDeactivateBooster>({.BoosterPID = gold})->Success);
    // One of three was used. The refused second activation must not take another.
    EXPECT_EQ(Server<UserBoosterData>()->GetBoosterCount(gold), 2);

    // One day later the booster has expired.
    TimerManager::InternalManager::Instance()->CurrentTime += 86'400;
    EXPECT_TRUE(Ask<MBattleEnter>({.BattleID = 1})->AppliedBoostersInBattle.empty());
    EXPECT_TRUE(Ask<MUserActivateBooster>({.BoosterPID = gold})->Success) << "the first booster has expired";
    // The cheat ends a booster that is still running, so the purchase below finds none active.
    EXPECT_TRUE(Ask<MUserDeactivateBoosterCheat>({.BoosterPID = gold})->Success);

    // A booster that is bought is activated immediately.
    EXPECT_FALSE(Ask<MUserBoosterPurchase>({.BoosterPID = gold})) << "the player has too few gems";
    Give({{.RewardType = Kind::HardCurrency, .Quantity = 28}});
    EXPECT_EQ(Ask<MUserBoosterPurchase>({.BoosterPID = gold})->RewardData.TrackingSourceData,
              "Booster " + engine::ToText(gold));
    EXPECT_EQ(Server<UserCurrencyData>()->HardCurrency, 0);
    // Two of the three boosters were activated, which leaves one. The bought one is used at once
    // and doesn't change the count.
    EXPECT_EQ(Server<UserBoosterData>()->GetBoosterCount(gold), 1);
    TimerManager::InternalManager::Instance()->CurrentTime += 86'400;
    // After its time is over, the booster can be deactivated in the ordinary way.
    EXPECT_TRUE(Ask<MUserDeactivateBooster>({.BoosterPID = gold})->Success);
}

// ---- Client and server ----

TEST_F(BattlesTest, ClientAndServerHaveTheSameRecordsAfterAHundredBattles) {
    StartGame();
    // The IDs 0 to 4 are the ones picked at random below, so each victory names a challenge that
    // exists.
    for (int id = 0; id < 5; ++id) ChallengesDataTable::Instance()->Add(id).Rewards = "SoftCurrency,10|HardCurrency,1";
    // Enough keys and tickets are given for a long run, since a victory that needs a key is
    // refused without one.
    Give({{.RewardType = Kind::RaidTicket, .Quantity = 50}, {.RewardType = Kind::Key, .Quantity = 100}});
    LoadAllBattles();
    // Let some battles give a creature.
    const auto monster = std::make_shared<MonsterRollableObject>();
    monster->PID = 3;
    // The creature drops each time this table is rolled, so the run doesn't depend on luck to
    // produce some.
    monster->AlwaysDrop = true;
    BattleRewardsRollableManager::Instance()->GetTable("another_win")->AddRollable(monster);
    // At one half, the run should give both shiny and ordinary creatures, which is checked at the
    // end.
    Global::SConfig->MonsterRewardBattlePlusChance = 0.5f;
    // The fixed seed repeats the same choices, so a difference between client and server can be
    // reproduced.
    std::mt19937 chance(7);
    // Both ends are included: pick(0, 3) > 0 is true in three of four cases, and pick(0, 4) == 0
    // in one of five.
    const auto pick = [&](int from, int to) { return std::uniform_int_distribution(from, to)(chance); };
    const auto battles = BattlesDataTable::Instance()->LoadedEntries();
    std::vector<unsigned> boosters;
    for (const BoosterType type : {BoosterType::GoldFromBattle, BoosterType::DoubleManaStoneInBattle})
        boosters.push_back(UtilityMethods::GetBoosterPID(type));

    for (int i = 0; i < 100; ++i) {
        const int battle = battles[size_t(pick(0, int(battles.size()) - 1))]->PID;
        const BattleTier tier = BattleTier(pick(0, 2));
        MBattleResult::CMsg victory = Victory(battle, tier);
        victory.MedalAchieved = MedalQuality(pick(0, 3));
        victory.Key = pick(0, 3) > 0;
        victory.RewardBonus = pick(0, 4) == 0;
        victory.CompleteChallengeIDs = {pick(0, 4)};
        if (pick(0, 1)) victory.AppliedBoostersInBattle = boosters;
        const MBattleResult::SMsg reply = WinForBoth(victory);
        // After about every fourth battle an ad is watched. The test applies its rewards to the
        // client itself, or the client would fall behind the server.
        if (pick(0, 3) == 0)
            RewardReceiver::ApplyRewards(
                Ask<MBattleRewardAd>({.BattleID = battle,
                                      .DifficultyTier = tier,
                                      .CanGetMonsterToken = reply.CanGetMonsterTokenFromAd,
                                      .CanDoubleManaStone = reply.CanDoubleManaStoneFromBooster})
                    ->BattleAdRewards);
        // The reply to a raid isn't looked at here, because the records are compared at the end.
        if (pick(0, 3) == 0) {
            Dispatcher::Send(
                MBattleRaid::CMsg{.UserID = OrvaneAccounts::UserID(), .BattleID = battle, .DifficultyTier = tier});
            RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); });
        }
    }

    const DataLayer& client = *DataLayer::Instance();
    // The player began at level 3, so the comparison also covers the rewards of several new
    // levels.
    EXPECT_GT(client.UserGameData->lvl, 5);
    EXPECT_EQ(engine::ToJson(*client.UserGameData), engine::ToJson(*Server<UserData>()));
    EXPECT_EQ(engine::ToJson(*client.UserCurrencyData), engine::ToJson(*Server<UserCurrencyData>()));
    EXPECT_EQ(engine::ToJson(*client.UserKeyData), engine::ToJson(*Server<UserKeyData>()));
    EXPECT_EQ(engine::ToJson(*client.UserBoosterData), engine::ToJson(*Server<UserBoosterData>()));
    const auto monsters = Server<MonsterInitData>()->DataList;
    ASSERT_EQ(monsters.size(), size_t(client.PlayerMonsterInitData.Count()));
    const auto shiny = std::ranges::count_if(monsters, [](const auto& monster) { return *monster->IsShiny; });
    // Both kinds must occur, or the comparison below would miss one of them.
    EXPECT_TRUE(shiny > 0 && shiny < std::ssize(monsters));
    // Creatures are matched by their ID, so the order in which each side keeps them doesn't
    // matter.
    for (const auto& monster : monsters)
        EXPECT_EQ(engine::ToJson(*monster), engine::ToJson(*client.PlayerMonsterInitData[monster->mid]));
}

TEST_F(BattlesTest, AVictoryIsStoredCompletelyOrNotAtAllIfTheGameIsKilled) {
    StartGame();
    // In the first round the store fails and nothing may change. In the second the victory is
    // stored, but the game ends before the client can handle the reply.
    for (const bool arrives : {false, true}) {
        const DataLayer& before = *DataLayer::Instance();
        // The numbers are copied, because the restart replaces the records they come from.
        const int keys = before.UserKeyData->keys, xp = before.UserGameData->xp,
                  gold = before.UserCurrencyData->SoftCurrency;
        Ask<MBattleRewardSeed>({});
        MBattleResult::CMsg victory = Victory(1);
        victory.UserID = OrvaneAccounts::UserID();
        {
            const services::InjectedFault trouble(services::RecordStore::Of("DEV"),
                                                  {.failure = arrives ? "" : "The database is closed for the night"});
            Dispatcher::Send(victory);
            // Follows directly after the request, so no frame passes in which the reply could be
            // handled.
            engine::Loop::Restart();
        }
        // The fault ended with the block above, so the new start can load the records again.
        ASSERT_TRUE(Kernel::Boot());
        ASSERT_TRUE(RunUntil([] { return GameBaseLoader::Instance()->Loaded; }));

        const DataLayer& after = *DataLayer::Instance();
        EXPECT_EQ(after.UserGameData->GetBattleProgressBit(1, BattleTier::Normal, true), arrives);
        // The flag counts as 0 or 1: five keys stay five in the first round and become four in the
        // second.
        EXPECT_EQ(after.UserKeyData->keys, keys - arrives);
        EXPECT_EQ(after.UserGameData->xp > xp, arrives);
        // Progress, key, experience and coins must all follow the same flag. A mixture would mean
        // that the victory was stored in part.
        EXPECT_EQ(after.UserCurrencyData->SoftCurrency > gold, arrives);
    }
}
