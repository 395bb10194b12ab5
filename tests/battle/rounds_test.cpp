// The rounds of story battles, and the speed at which they run.

#include "battle/story_battle_test.h"
#include "board/ai/drop_opponent_collector.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/round_banner.h"
#include "content/types/states.h"
#include "engine/anim/animated.h"
#include "engine/ui/finger.h"

namespace game {
namespace {

// Plays story battles frame by frame and checks which side opens a new round, when a round is
// passed over, and how long rounds, moves and tags take. Several tests enter a battle, knock out
// the enemy team, end the move and then run until HasBegun reports the wanted round. Round indices
// count from zero, so HasBegun(1) stands for the second round. Tests that measure durations first
// set the animation hurry to Nothing and then compare readings of the engine's clock. The last
// tests follow the clock's scale through the speed button, a pause and the ways out of a battle.
class RoundsTest : public StoryBattleTest {
protected:
    // The first turn of the round with this index has begun.
    static bool HasBegun(int round) {
        // The index alone isn't enough: it can already be 1 while a defeated creature still waits
        // for its replacement, and no turn runs then.
        return Fight().CurrentRoundIndex == round && Fight().TypedCombatFlow->BattleSequenceCoroutine;
    }
};

TEST_F(RoundsTest, EnemiesBeginTheNextRoundAfterThePlayersMove) {
    Enter(2);
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil([] { return HasBegun(1); }));
    EXPECT_EQ(Fight().TypedCombatFlow->CurrentTurn, eTurn::Enemy);
}

TEST_F(RoundsTest, PlayerBeginsTheNextRoundIfPoisonKillsTheLastEnemyAtTheEndOfItsTurn) {
    Enter(2);
    CombatEffectResolver::Instance()->AddCombatEffect(EffectType::SpecialDamageOneDoTOne, 0, 1, -1);
    EndMove();
    // The enemies are weakened only once their own turn is running, so that the damage over time
    // finishes them in that turn and not during the player's.
    ASSERT_TRUE(RunUntil([] { return Fight().TypedCombatFlow->ActiveTeamIndex == 1; }));
    for (const auto& combatant : Theirs().Combatants) {
        // Without attack, the enemies can't decide the fight themselves. InBattle serves as the
        // health: a fighter for which it is true keeps 1 point, the others get 0, so the next tick
        // of poison ends the round.
        combatant->Attack = 0;
        combatant->SetCurrentHealth(combatant->InBattle);
    }
    ASSERT_TRUE(RunUntil([] { return HasBegun(1); }));
    EXPECT_EQ(Fight().TypedCombatFlow->CurrentTurn, eTurn::Player);
}

TEST_F(RoundsTest, DefeatedCreatureIsReplacedBeforeTheEnemiesBeginTheNextRound) {
    Enter(2);
    Fight().BattleData->Rounds[1].DoEnemyCollection = false;
    Lay({".....FF", "F.F..EW", "LFEWLDL"});
    Move({5, 6, 1});
    // Our fighter falls together with the enemies, after the move was made, so the round is won
    // while the player still owes a replacement.
    Ours().CurrentCombatant->SetCurrentHealth(0);
    KnockOut(Theirs());
    ASSERT_TRUE(RunUntil([] { return Fight().CurrentRoundIndex == 1 && Ours().FullScreenTagTabObject->ActiveSelf(); }));
    // The index has only just become 1, so an immediate check would prove little. The hundred
    // frames give the round time to start too early.
    engine::Loop::RunFrames(100);
    EXPECT_FALSE(HasBegun(1));
    Press("LeftTabButton0");
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    ASSERT_TRUE(RunUntil([] { return HasBegun(1); }));
    EXPECT_EQ(Fight().TypedCombatFlow->CurrentTurn, eTurn::Enemy);
    EXPECT_FALSE(Ours().CurrentCombatant->IsKnockedOut());
    EXPECT_FALSE(engine::Finger::CanTap(engine::Object::Find("LeftTabButton1"))) << "no tags in the enemy's turn";
    EXPECT_TRUE(RunUntil([] { return Ours().CurrentCombatant->CurrentHealthPercentage() < 1; }))
        << "the enemy has attacked before the new creature was there";
}

TEST_F(RoundsTest, RoundWithoutEnemiesIsSkipped) {
    Enter(3);
    // Taken by reference, because the change has to reach the battle's own data before the round
    // is set up. With the middle round empty, the index must go from 0 to 2.
    auto& round = Fight().BattleData->Rounds[1];
    for (auto& monsters : round.MonstersInternal)
        for (auto& monster : monsters) monster.PID = 999999;
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil([] { return HasBegun(2); }));
}

// Players can do nothing in this time, so it has to be short.
TEST_F(RoundsTest, NextRoundBeginsWithinFiveSeconds) {
    Enter(2);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    KnockOut(Theirs());
    EndMove();
    // The time counts from the end of the knock-out, so that animation isn't part of the five
    // seconds.
    ASSERT_TRUE(RunUntil([] { return !Theirs().CurrentCombatant->IsGoingKO; }));
    const double begun = engine::Clock::Now();
    ASSERT_TRUE(RunUntil([] { return HasBegun(1); }));
    EXPECT_LT(engine::Clock::Now() - begun, 5);
    const auto& banner = dynamic_cast<const RoundsBanner&>(*Fight().RoundBanner);
    EXPECT_EQ(banner.RoundNumber->Sprite(), banner.RoundNumberSprites[1]) << "the banner shows the second round";
}

TEST_F(RoundsTest, LeaderAbilityWeakensNewEnemiesBeforeTheFirstMove) {
    // The first number is the leader's place, so the creature with index 1 leads the team.
    player.user->UserTeamData.Teams = {{{1, 0, 2}}};
    Enter(2);
    // Compares only how many modifiers each enemy has, because the next round brings other
    // combatants.
    const auto count_modifiers = [] {
        std::vector<size_t> counts;
        for (const auto& combatant : Theirs().Combatants)
            counts.push_back(CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(combatant.Get()).size());
        return counts;
    };
    const std::vector<size_t> before = count_modifiers();
    // If the leader had no effect at all, both lists would hold zeros and the comparison below
    // would pass without proving anything.
    ASSERT_GT(before.at(0), 0u);
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil([] { return HasBegun(1); }));
    EXPECT_EQ(count_modifiers(), before);
}

// Players shouldn't wait for the enemies longer than they need for their own move.
TEST_F(RoundsTest, EnemyMovesAndTagsAreQuick) {
    Enter(1);
    DropCollectionSystem::TypedInstance()->ForceOpponentCollect = true;
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    // Nobody may be knocked out while the moves are timed, so both teams get far more health than
    // a hit takes away.
    for (const auto& team : {Fight().LeftTeam(), Fight().RightTeam()})
        for (const auto& combatant : team->Combatants)
            combatant->SetHealthMax(100'000), combatant->SetCurrentHealth(100'000);
    // Waits for the state to begin, then measures until it ends. It uses EXPECT_TRUE because
    // ASSERT_TRUE can't be used in a function that returns a value.
    const auto time = [](const std::function<bool()>& is_running) {
        EXPECT_TRUE(RunUntil(is_running));
        const double begun = engine::Clock::Now();
        EXPECT_TRUE(RunUntil([&] { return !is_running(); }));
        return engine::Clock::Now() - begun;
    };
    Lay({".....FF", "F.F..EW", "LFEWLDL"});
    Move({5, 6, 1});
    EXPECT_LT(time([] { return DropCollectionSystem::TypedInstance()->OpponentCollector->IsMoving; }), 1.8);
    ASSERT_TRUE(RunUntil(IsPlayersMove));
    Ours().TagMember(1, false);
    EXPECT_LT(time([] { return Ours().IsSwitching(); }), 1.4);
}

TEST_F(RoundsTest, SpeedCanBeSwitchedOnBeforeTheFirstMove) {
    // The tap is requested before the battle is entered, so the steps that other tests leave to
    // Enter are written out here.
    StartGame();
    engine::Finger::TapWhenPossible("Speed");
    EnterBattle();
    ASSERT_TRUE(RunUntil(IsPlayersMove));
    EXPECT_TRUE(Fight().SpeedUpToggle->IsOn() && Fight().SpeedUpEnable());
    EXPECT_EQ(engine::Clock::Scale(), 2);
}

TEST_F(RoundsTest, PauseKeepsTheSpeed) {
    Enter(1);
    Press("Speed");
    EXPECT_EQ(engine::Clock::Scale(), 2);
    Fight().Pause();
    // A paused battle has scale 0, so the 2 must be remembered elsewhere and restored, instead of
    // falling back to 1.
    EXPECT_EQ(engine::Clock::Scale(), 0);
    Fight().Unpause();
    EXPECT_EQ(engine::Clock::Scale(), 2);
}

TEST_F(RoundsTest, GameSpeedIsNormalAfterABattle) {
    Enter(1);
    // Read before the speed is raised, as the value that must return with the normal scale.
    const float step = engine::Clock::PhysicsStep();
    Fight().ToggleBattleSpeed(true);
    StateManager::ChangeState<State::Map>();
    ASSERT_TRUE(RunUntil(&IsOnMap));
    EXPECT_EQ(engine::Clock::Scale(), 1);
    EXPECT_EQ(engine::Clock::PhysicsStep(), step);

    // The second way out starts from scale 0 instead of 2, and must also end at 1.
    EnterBattle();
    Fight().Pause();
    StateManager::ChangeState<State::Shop>();  // the market opens over the battle
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Shop>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(engine::Clock::Scale(), 1);
}

}  // namespace
}  // namespace game
