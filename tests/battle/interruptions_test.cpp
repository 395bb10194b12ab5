// Pauses in story battles, and leaving them at any moment.

#include "battle/select/battle_select_view.h"
#include "battle/story_battle_test.h"
#include "content/types/object_type.h"
#include "core/curtain.h"
#include "data/messages/battles.h"
#include "data/records/user_currency_data.h"
#include "engine/core/call_each.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"

namespace game {
namespace {

class InterruptionsTest : public StoryBattleTest {};

// Otherwise a battle on auto play could be over when the player comes back.
TEST_F(InterruptionsTest, LosingFocusBeforeTheFirstMovePausesTheBattle) {
    StartGame();
    // Sets the state that code can ask for and also tells every component, since either way may be
    // used to learn of the change.
    const auto set_focus = [](bool has_focus) {
        engine::Device().has_focus = has_focus;
        engine::objects::CallEach([has_focus](engine::Component& component) { component.OnFocus(has_focus); });
    };
    // Focus is lost either while the battle is still loading or just after the curtain has opened.
    // In the first case there may be no fight yet that could be paused, so the loss must be
    // remembered.
    for (const bool while_it_loads : {false, true}) {
        SCOPED_TRACE(while_it_loads);
        Open<State::Map>();
        BattleSelectView::Instance()->QuickBattleSelect(BattlesDataTable::Instance()->Entries.begin()->second->PID);
        if (while_it_loads) set_focus(false);
        ASSERT_TRUE(RunUntil([] {
            return StateManager::IsState<State::Battle>() && !CombatSystemBase::IsNull() && !Curtain::IsAnyDown();
        }));
        if (!while_it_loads) set_focus(false);
        EXPECT_TRUE(RunUntil([] { return Fight().Paused; }));
        // Focus has to be back before the next pass, which would otherwise begin without it.
        set_focus(true);
        Fight().EndBattle();
        ASSERT_TRUE(RunUntil(IsOnMap));
    }
}

TEST_F(InterruptionsTest, BattleIsNotWonDuringAPause) {
    Enter(1);
    KnockOut(Theirs());
    EndMove();
    // The fall has to be over first. After that, only the pause can hold back the victory.
    ASSERT_TRUE(RunUntil([] { return !Theirs().CurrentCombatant->IsGoingKO; }));
    Fight().Pause();
    ASSERT_TRUE(Fight().Paused);
    engine::Loop::RunFrames(100);
    EXPECT_FALSE(Fight().TypedCombatFlow->IsOver);
    Fight().Unpause();
    EXPECT_TRUE(RunUntil(&IsWon));
}

// One creature is still falling, and the player has already tagged the next one.
TEST_F(InterruptionsTest, BattleCanBeLeftWhileACreatureFalls) {
    Enter(1);
    // No frame runs between these steps, so the fall, the switch and the pause overlap. The
    // assertion makes sure that they really do.
    Ours().CurrentCombatant->SetCurrentHealth(0);
    Ours().TagMember(1, false);
    Fight().Pause();
    ASSERT_TRUE(Fight().Paused && Ours().IsSwitching() && Ours().CurrentCombatant->IsGoingKO);
    Fight().EndBattle();
    EXPECT_TRUE(RunUntil(&IsOnMap));
}

// The battle is left at various moments, also during an attack or just before the victory.
TEST_F(InterruptionsTest, BattleStopsWhenThePlayerLeavesIt) {
    auto& results = ReplyWith(MBattleResult::SMsg());
    Enter(1);
    // With 100 the enemies may live on and fight, with 0 a victory is near. Each is tried at eight
    // moments, from 0 to 105 frames after the move.
    for (const int health : {100, 0}) {
        for (int frames = 0; frames < 120; frames += 15) {
            SCOPED_TRACE(frames);
            // False only in the first pass, where the sum is 0 + 100 - 100 = 0, because Enter has
            // already started that battle. Later passes come from the map and have to enter again.
            if (frames + 100 - health > 0) EnterBattle();
            ASSERT_TRUE(RunUntil(IsPlayersMove));
            for (const auto& combatant : Theirs().Combatants) combatant->SetCurrentHealth(health);
            EndMove();
            engine::Loop::RunFrames(frames);
            // A victory may rightly have been reported before the player leaves, so the count is
            // taken only now. From here on, it must not grow.
            const size_t victories = results.Requests.size();
            StateManager::ChangeState<State::Map>();
            ASSERT_TRUE(RunUntil(&IsOnMap));
            engine::Loop::RunFrames(100);
            EXPECT_EQ(results.Requests.size(), victories);
        }
    }
}

TEST_F(InterruptionsTest, AVictoryPaysEvenIfThePlayerLeavesBeforeTheServerReplies) {
    Enter(1);
    const auto coins = [] {
        return DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::SoftCurrency, 0);
    };
    const int before = coins();
    // The connection is cut before the victory, so the server can't have replied when the player
    // leaves.
    engine::SetNetworkReachable(false);
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil(&IsWon));
    StateManager::ChangeState<State::Map>();
    // The fight must be gone before the connection returns. This proves that the payment doesn't
    // need it any more.
    ASSERT_TRUE(RunUntil([] { return CombatSystemBase::IsNull(); }));
    engine::SetNetworkReachable(true);
    ASSERT_TRUE(RunUntil(&IsOnMap));
    engine::Loop::RunFrames(300);
    EXPECT_GT(coins(), before);
    ExpectServerInSync();
}

}  // namespace
}  // namespace game
