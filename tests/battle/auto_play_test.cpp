// Auto play in story battles.

#include <SDL.h>

#include <cstdlib>

#include "battle/battle_loader.h"
#include "battle/story_battle_test.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/consumables.h"
#include "data/records/user_currency_data.h"
#include "engine/anim/animated.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/ui/finger.h"

namespace game {
namespace {

class AutoPlayTest : public StoryBattleTest {};

// The pause can come in any frame, also while the game determines whose special is ready.
TEST_F(AutoPlayTest, AutoPlayContinuesAfterAPause) {
    Enter(1);
    for (const auto* team : {static_cast<TagTeam*>(&Ours()), static_cast<TagTeam*>(&Theirs())})
        for (const auto& combatant : team->Combatants) combatant->Attack = 0;
    DropCollectionSystem::TypedInstance()->ToggleAutoPlay();
    TagTeamCombatFlow& flow = *Fight().TypedCombatFlow;
    for (const int frames : {0, 1, 2}) {
        SCOPED_TRACE(frames);
        ASSERT_TRUE(RunUntil([&] { return flow.CurrentTurn == eTurn::Enemy; }));
        ASSERT_TRUE(RunUntil([&] { return flow.CurrentTurn == eTurn::Player && flow.WaitForPlayerCollectionProcess; }));
        // As if the button still showed the enemy's special.
        Fight().Specials->SetSpecial(SpecialType::Opponent, Theirs().CurrentCombatant, true, true);
        engine::Loop::RunFrames(frames);
        Fight().Pause();
        ASSERT_TRUE(Fight().Paused);
        engine::Loop::RunFrames(60);
        Fight().Unpause();
    }
    EXPECT_TRUE(RunUntil([&] { return flow.CurrentTurn == eTurn::Enemy; }));
}

// The player puts back a block, tags a teammate and switches on auto play, all at once.
TEST_F(AutoPlayTest, AutoPlayMovesAfterATag) {
    Enter(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    CombatantBase& front = *Ours().CurrentCombatant;
    front.SetCurrentSpecial(front.SpecialRequired);  // the teammate's special isn't charged
    Fight().TypedCombatFlow->CheckForSpecialActivation(true);
    Lay({"FWELDFW"});
    TapColumn(3);
    for (const char* button : {"Cancel", "LeftTabButton0", "Auto"}) Press(button);
    EXPECT_TRUE(RunUntil([] { return !Fight().TypedCombatFlow->WaitForPlayerCollectionProcess; }));
}

// Auto play wants to tag a teammate, but has to wait until the item has cleared and refilled the board.
TEST_F(AutoPlayTest, AutoPlayMovesAfterAnItemHasWorked) {
    Enter(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    const unsigned item = ItemWith(EffectType::ConsumableBoardClear);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(item, 1);
    Ours().CurrentCombatant->SetCurrentHealth(Ours().CurrentCombatant->HealthMax() / 5);
    consumables::Use(item);
    Press("Auto");
    EXPECT_TRUE(RunUntil([] { return !Fight().TypedCombatFlow->WaitForPlayerCollectionProcess; }));
}

// While new blocks are still coming, the player taps a column and then switches on auto play.
TEST_F(AutoPlayTest, AutoPlayMovesEvenIfATapIsPending) {
    Enter(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Lay({"FWELDFW"});
    Fight().InvokeRoundStartEvent(1);
    ASSERT_TRUE(DropCollectionSystem::TypedInstance()->IsFilling());
    DropCollectionSystem::TypedInstance()->GameBoardInstance->Columns[3]->InvokeTappedEvent();
    Press("Auto");
    EXPECT_TRUE(RunUntil([] { return !Fight().TypedCombatFlow->WaitForPlayerCollectionProcess; }));
}

// Clearing the board charges the player's special, and auto play uses it in the same move.
TEST_F(AutoPlayTest, AutoPlayUsesTheSpecialThatAnItemHasCharged) {
    Enter(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    static bool strikes;
    strikes = false;
    Fight().PlayerSpecialUsedEvent.Add(&Fight(), [] { strikes = true; });
    const unsigned item = ItemWith(EffectType::ConsumableBoardClear);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(item, 1);
    consumables::Use(item);
    Press("Auto");
    ASSERT_TRUE(RunUntil([] { return !Fight().TypedCombatFlow->WaitForPlayerCollectionProcess; }));
    EXPECT_TRUE(strikes);
    EXPECT_TRUE(CombatVisualFXSystem::Instance()->SpecialFigure->Creature().starts_with("keeper_"))
        << "the player's Keeper must be seen";
}

// Right after a tag, the player taps the special, uses an item and switches on auto play, all at once.
TEST_F(AutoPlayTest, AutoPlayDoesNotActDuringASpecial) {
    Enter(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    static int strikes;
    strikes = 0;
    Fight().PlayerSpecialUsedEvent.Add(&Fight(), [] { ++strikes; });
    Fight().ProtagonistSpecial();
    for (const char* button : {"LeftTabButton0", "SpecialButton"}) Press(button);
    Fight().TriggerConsumable(ItemWith(EffectType::ConsumableShield));
    Press("Auto");
    ASSERT_TRUE(RunUntil([] { return Fight().TypedCombatFlow->CurrentTurn == eTurn::Enemy; }));
    EXPECT_EQ(strikes, 1);
}

// The player switches auto play off again while it is tagging a teammate.
TEST_F(AutoPlayTest, SwitchingAutoPlayOffEnablesTheButtonsAgain) {
    Enter(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    CombatantBase& front = *Ours().CurrentCombatant;
    front.SetCurrentHealth(front.HealthMax() / 5);
    Press("Auto");
    engine::Loop::RunFrames(10);
    ASSERT_TRUE(Ours().IsSwitching());
    Press("Auto");
    ASSERT_TRUE(RunUntil([] { return !Ours().IsSwitching() && IsPlayersMove(); }));
    engine::Loop::RunFrames(15);
    EXPECT_TRUE(Fight().ConsumableActivationPanel->IsEnabled);
    EXPECT_TRUE(front.TagTab->Button->IsInteractable());
}

// The special is used right after a tag. Until it is over, no other teammate can be tagged.
TEST_F(AutoPlayTest, SwitchingAutoPlayOffDoesNotAllowTagsDuringASpecial) {
    Enter(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Fight().ProtagonistSpecial();
    static bool strikes;
    strikes = false;
    Fight().PlayerSpecialUsedEvent.Add(&Fight(), [] { strikes = true; });
    for (const char* button : {"LeftTabButton0", "Auto", "SpecialButton", "Auto"}) Press(button);
    ASSERT_TRUE(RunUntil([] { return strikes; }));
    engine::Loop::RunFrames(15);
    EXPECT_FALSE(engine::Finger::CanTap(engine::Object::Find("LeftTabButton0")));
}

TEST_F(AutoPlayTest, AutoPlayStaysOnInTheNextBattle) {
    Enter(1);
    for (const auto& combatant : Theirs().Combatants) combatant->Attack = 0;
    Press("Auto");
    const auto is_automatic = [] {
        return DropCollectionSystem::TypedInstance()->AutoPlay && Fight().SpeedUpToggle->IsOn();
    };
    EXPECT_TRUE(is_automatic());
    KnockOut(Theirs());
    ASSERT_TRUE(RunUntil(&IsWon));
    StateManager::ChangeState<State::Map>();
    ASSERT_TRUE(RunUntil(&IsOnMap));
    bool are_toggles_on = true;  // at the moment when the next battle has loaded
    const engine::SubscriptionOwner subscription;
    BattleLoader::Instance()->BattleLoadedEvent.Add(&subscription, [&](const BattleLoader::BattleLoadedArgs&) {
        are_toggles_on = Fight().AutoPlayToggle->IsOn() && Fight().SpeedUpToggle->IsOn();
    });
    EnterBattle();
    EXPECT_TRUE(are_toggles_on);
    EXPECT_TRUE(is_automatic());
}

TEST_F(AutoPlayTest, AutoPlayDisablesTheScreenSaverUntilTheBattleIsLeft) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0);
    Enter(1);
    engine::Device().has_window = true;
    engine::Preferences::SetInt("PreventScreenTimeOut", 0);
    Press("Auto");
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
    Fight().TryEndBattle();
    Press("GiveUpNow");
    EXPECT_TRUE(RunUntil(&IsOnMap));
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
    engine::Device().has_window = false;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

}  // namespace
}  // namespace game
