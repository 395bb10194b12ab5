/*
 * Checks the battle system apart from the blows themselves: clock speed, pausing, preferences, the
 * defeat screen, statistics, rounds and rewards. The first four tests build a Sparring and use the
 * battle that CombatSystemBase::Instance() then returns; the next two attach a bare
 * TagTeamCombatSystem to a new object. The reward test starts the game and exchanges messages with
 * the server, so it runs the loop until the replies arrive. There client and server both produce
 * the rewards of a battle, and their lists must agree.
 */
#include "battle/battle_loader.h"
#include "battle/results/defeat_screen.h"
#include "combat/effects/sparring.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/battles_data_table.h"
#include "content/types/object_type.h"
#include "data/records/user_currency_data.h"
#include "engine/platform/preferences.h"
#include "game_test.h"
#include "online/orvane_accounts.h"

namespace game {

using engine::Object;

class BattleSystemTest : public GameTest {};

// The physics step has to grow with the scale of the clock. At double speed twice as much game
// time passes per frame, and a step of unchanged length would have to run twice as often.
TEST_F(BattleSystemTest, BattleSpeedKeepsThePhysicsStepsPerFrame) {
    Sparring fight;
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    battle.Start(battle.Initialise(std::nullopt));
    const float step = engine::Clock::PhysicsStep();
    battle.ToggleBattleSpeed(true);
    EXPECT_EQ(engine::Clock::Scale(), 2);
    EXPECT_FLOAT_EQ(engine::Clock::PhysicsStep(), 2 * step);
    battle.SetBattleSpeed(1.25f);
    EXPECT_FLOAT_EQ(engine::Clock::PhysicsStep(), 1.25f * step);
    battle.ToggleBattleSpeed(false);
    EXPECT_EQ(engine::Clock::Scale(), 1);
    EXPECT_FLOAT_EQ(engine::Clock::PhysicsStep(), step);
}

TEST_F(BattleSystemTest, PausesOnlyWithAPauseScreen) {
    Sparring fight;
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    // Without a PauseScreen the request has no effect, so a battle can't stop with nothing on
    // display to resume it.
    battle.Pause();
    EXPECT_FALSE(battle.Paused);
    battle.PauseScreen = Object::CreateInactive("Pause");
    // Losing the focus pauses the battle as well, but regaining it doesn't resume: that takes
    // Unpause, which also hides the screen and sets the clock back to 1.
    battle.OnFocus(false);
    EXPECT_TRUE(battle.Paused && battle.PauseScreen->ActiveSelf());
    EXPECT_EQ(engine::Clock::Scale(), 0);
    battle.OnFocus(true);
    EXPECT_TRUE(battle.Paused);
    battle.Unpause();
    EXPECT_FALSE(battle.Paused || battle.PauseScreen->ActiveSelf());
    EXPECT_EQ(engine::Clock::Scale(), 1);
}

TEST_F(BattleSystemTest, AutoPlayAndSpeedUpFollowTheirPreferences) {
    Sparring fight;
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    EXPECT_FALSE(battle.AutoPlayEnable());
    engine::Preferences::SetInt("AutoPlayStatus", 2);
    EXPECT_FALSE(battle.AutoPlayEnable());
    battle.SetAutoPlayEnable(true);
    battle.SetSpeedUpEnable(true);
    EXPECT_TRUE(battle.AutoPlayEnable() && battle.SpeedUpEnable());
    // The toggles are attached after the preferences were set, and are switched on by hand.
    // DisableAutoPlay has to reset both, or the switches would contradict the stored state.
    battle.AutoPlayToggle = Object::Create("Auto")->Add<engine::Toggle>();
    battle.SpeedUpToggle = Object::Create("Speed")->Add<engine::Toggle>();
    battle.AutoPlayToggle->SetIsOn(true);
    battle.SpeedUpToggle->SetIsOn(true);
    battle.DisableAutoPlay();
    EXPECT_FALSE(battle.AutoPlayEnable() || battle.SpeedUpEnable());
    EXPECT_FALSE(battle.AutoPlayToggle->IsOn() || battle.SpeedUpToggle->IsOn()) << "the switches are off, too";
}

TEST_F(BattleSystemTest, DefeatScreenShowsAHintIfThereIsOne) {
    Sparring fight;
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    auto* screen = Object::CreateInactive("Defeat")->Add<DefeatScreen>();
    screen->HintText = Object::Create("Hint", screen->GetObject())->Add<engine::Text>();
    battle.DefeatScreenComponent = screen;
    battle.ShowDefeatScreen();
    EXPECT_FALSE(screen->HintText->GetObject()->ActiveSelf());  // there are no texts yet
    LocalisationManager::Instance()->CachedData["HINT_BATTLE_A"].ENGLISH = "Duck!";
    battle.ShowDefeatScreen();
    EXPECT_TRUE(screen->HintText->GetObject()->ActiveSelf());
    EXPECT_EQ(screen->HintText->Content(), "Duck!");
    battle.HideDefeatScreen();
    EXPECT_FALSE(screen->GetObject()->ActiveSelf());
}

TEST_F(BattleSystemTest, CountsBoardEventsAndDamage) {
    auto* battle = Object::Create("Battle")->Add<TagTeamCombatSystem>();
    battle->AddBoardEvent(BoardEvent::SquareStrike, 1);
    battle->AddBoardEvent(BoardEvent::CriticalHit, 1);
    // An event that is already listed raises the count of its entry instead of adding another, so
    // three calls leave two entries, in the order of their first occurrence.
    battle->AddBoardEvent(BoardEvent::SquareStrike, 1);
    ASSERT_EQ(battle->BoardEvents.size(), 2u);
    EXPECT_EQ(battle->BoardEvents[0].Type, BoardEvent::SquareStrike);
    EXPECT_EQ(battle->BoardEvents[0].Count, 2);

    // Entry 0 keeps the largest single value and entry 1 the sum: after 120, 300 and 80 they hold
    // 300 and 500.
    for (const int damage : {120, 300, 80}) battle->TrackDamageDealt(damage);
    ASSERT_EQ(battle->ScopedDamageTotals.size(), 2u);
    EXPECT_EQ(battle->ScopedDamageTotals[0].Value, 300);
    EXPECT_EQ(battle->ScopedDamageTotals[1].Value, 500);
}

TEST_F(BattleSystemTest, ThereIsNoNextRoundAfterTheLastOne) {
    auto* battle = Object::Create("Battle")->Add<TagTeamCombatSystem>();
    battle->BattleData = std::make_shared<BattleTableEntry>();
    battle->BattleData->Rounds.resize(3);
    battle->PlayerTeam = Object::Create("Team")->Add<PlayerTagTeam>();
    // The battle starts in the first of three rounds, so two calls can move on and the third has
    // nowhere to go.
    EXPECT_TRUE(battle->SetNextRound());
    EXPECT_TRUE(battle->SetNextRound());
    EXPECT_FALSE(battle->SetNextRound());
}

// The player sees the rewards during the battle, before the server grants them.
TEST_F(BattleSystemTest, ClientAndServerRollTheSameRewards) {
    player.monsters.clear();
    player.AddMonster(0);
    StartGame();
    BattlesDataTable& battles = *BattlesDataTable::Instance();
    for (const auto& [name, group] : battles.Groups) battles.LoadGroupAdditive(name);
    ASSERT_TRUE(RunUntil([&] { return battles.GetEntry(0) && battles.GetEntry(12); }));
    // Keeps the server's result. The reply stays empty until the message comes, so has_value() can
    // serve as the condition to wait for.
    class Listener final : public ListenerHandlerComponent<IMessageHandler<MBattleResult, MsgSender::Server>> {
    public:
        std::optional<MBattleResult::SMsg> reply;
        engine::Routine Handle(MBattleResult::SMsg message) override {
            reply = std::move(message);
            co_return;
        }
    };
    battles.GetEntry(5)->FirstTimeRewards.clear();
    // The second victory in battle 12 rolls another table than the first. Battle 5 has no table for a first victory, so
    // it rolls the one for later victories.
    for (const int pid : {0, 12, 12, 5}) {
        const auto entry = battles.GetEntry(pid);
        BattleLoader::Instance()->SetBattleParameters(BattleTier::Normal, 1, entry, {}, 10, true);
        entry->UserDisplayedRating = 10;
        auto* battle = Object::Create("Battle")->Add<TagTeamCombatSystem>();
        battle->BattleData = entry;
        for (int answer = 0; answer < 2; ++answer) {  // the first seed is for a battle that the player has left
            // The flag is cleared before each request, or the second wait would end at once
            // because of the first answer.
            battle->BattleRewardSeedReceived = false;
            Dispatcher::Send(MBattleRewardSeed::CMsg{.UserID = OrvaneAccounts::UserID()});
            ASSERT_TRUE(RunUntil([&] { return battle->BattleRewardSeedReceived; }));
        }
        // Two empty lists would also pass the comparisons below, so something must have been
        // rolled.
        EXPECT_FALSE(battle->RewardChest.empty());

        auto* listener = Object::Create("Listener")->Add<Listener>();
        MBattleResult::CMsg result = {
            .BattleID = pid, .MedalAchieved = MedalQuality::Gold, .UserDisplayedRating = 10, .Key = true};
        result.UserID = OrvaneAccounts::UserID();
        Dispatcher::Send(std::move(result));
        ASSERT_TRUE(RunUntil([&] { return listener->reply.has_value(); }));
        // Writes the chosen rewards as text, so that order, type and quantity are compared at once
        // and a failure shows both lists. Two of object 7 with type 3 become "3:7x2 ".
        const auto text = [](const std::vector<RewardData>& rewards, auto counts) {
            std::string all;
            for (const RewardData& reward : rewards)
                if (counts(reward))
                    all += std::to_string(reward.RewardType) + ":" + std::to_string(reward.ObjectId) + "x" +
                           std::to_string(reward.Quantity) + " ";
            return all;
        };
        // The server's list may also hold player XP and rewards from other sources than the
        // battle. They have no counterpart in the client's list, so they are left out.
        const auto from_chest = [](const RewardData& reward) {
            return reward.TrackingSource == RewardSourceType::Battle && reward.RewardType != ZXObjectType::PlayerXP;
        };
        const auto any = [](const RewardData& reward) { return reward.Quantity > 0; };
        EXPECT_EQ(text(battle->BattleRewards, any), text(listener->reply->BattleRewards, from_chest));
        EXPECT_EQ(text(battle->CommonRewards, any), text(listener->reply->CommonBattleRewards, any));
        // Records the victory on the client, so that the second pass through battle 12 counts as a
        // repeated one.
        DataLayer::Instance()->UserGameData->SetBattleProgressBit(pid, BattleTier::Normal, true, MedalQuality::Gold);
        battle->GetObject()->Destroy();
        listener->GetObject()->Destroy();
        engine::Loop::Step();
    }
}

}  // namespace game
