// Items in story battles: when they can be used, whom they help, and what the bag shows.

#include "battle/select/battle_select_view.h"
#include "battle/story_battle_test.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/consumables.h"
#include "content/localisation/localise.h"
#include "content/tables/combat_effects_data_table.h"
#include "data/records/user_currency_data.h"
#include "engine/anim/animated.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {
namespace {

class BattleItemsTest : public StoryBattleTest {};

// Otherwise an item's message and the banner at the start of the battle would cover each other.
TEST_F(BattleItemsTest, ItemsAreDisabledUntilTheFirstTurn) {
    StartGame();
    Open<State::Map>();
    BattleSelectView::Instance()->QuickBattleSelect(BattlesDataTable::Instance()->Entries.begin()->second->PID);
    // The tap is tried again until it succeeds. Its first success is thus the earliest moment an
    // item can be used, and the turn must have begun by then.
    ASSERT_TRUE(RunUntil([] { return engine::Finger::Tap("Use"); }));
    EXPECT_TRUE(Fight().TypedCombatFlow->HasTurnBegun);
}

TEST_F(BattleItemsTest, TapUsesAnItemOnlyWhereItHelps) {
    Enter(1);
    const unsigned tea = ItemWith(EffectType::ConsumableHealLow);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(tea, 3);
    ConsumableActivator& at_hand = *Fight().ConsumableActivationPanel->ConsumableSlots.at(0);
    // Puts the item into the first slot, so that the test knows which button to tap.
    at_hand.Initialise(tea);
    const int held = consumables::Held(tea);
    // Waits until items are enabled and the button can be reached. A failed assertion in here
    // leaves only this lambda, and the test goes on.
    const auto tap = [&] {
        ASSERT_TRUE(RunUntil([] { return Fight().ConsumableActivationPanel->IsEnabled; }));
        EXPECT_TRUE(RunUntil([&] { return engine::Finger::Tap(at_hand.ActivationButton->GetObject()); }));
        RunUntilCalm();
    };
    // The whole team is still healthy, so this tap has to explain itself and leave the number of
    // items unchanged. The same tap works once the creature in front is hurt.
    tap();
    TakePicture("item_helps_nobody");
    EXPECT_EQ(InformationPopUp::Instance()->GetObject()->Part<engine::Text>("Group/Root/Message").Content(),
              Localise("LOC_ITEM_NOBODY_HURT"));
    EXPECT_EQ(consumables::Held(tea), held);
    Ours().CurrentCombatant->SetCurrentHealth(1);
    tap();
    EXPECT_EQ(consumables::Held(tea), held - 1);
}

TEST_F(BattleItemsTest, ItemsThatCantHelpAreNotUsedUp) {
    Enter(1);
    // Adds one item first, so that there is one to lose. Otherwise the number would stay the same
    // for the wrong reason. It is compared right after the use, without running a frame.
    const auto stays = [](EffectType effect) {
        const unsigned item = ItemWith(effect);
        DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(item, 1);
        const int held = consumables::Held(item);
        consumables::Use(item);
        return consumables::Held(item) == held;
    };
    Ours().CurrentCombatant->CombatantElement = ElementType::Inert;
    EXPECT_TRUE(stays(EffectType::ConsumableElementSwap)) << "there are no blocks of this element";
    // With a normal element again, the next refusal can come only from the board and not from the
    // creature.
    Ours().CurrentCombatant->CombatantElement = ElementType::Fire;
    Lay({"FF.FF.F", "LLDLLDL"});
    EXPECT_TRUE(stays(EffectType::ConsumableElementSwap)) << "the board has no blocks to recolour";
    // Fills the special, after which this item has nothing left to add.
    Fight().ProtagonistSpecial();
    EXPECT_TRUE(stays(EffectType::ConsumableBoardClear)) << "the player's special is ready already";
    Ours().CurrentCombatant->SetCurrentHealth(0);
    for (const EffectType effect : {EffectType::ConsumableHealFull, EffectType::ConsumableShield,
                                    EffectType::ConsumableStatBoost, EffectType::ConsumableSpecialCharge})
        EXPECT_TRUE(stays(effect)) << engine::EnumName(effect) << " can't help a defeated creature";
}

TEST_F(BattleItemsTest, HealingItemsCanHelpOnlyHurtCreatures) {
    Enter(1);
    ASSERT_GT(Ours().Combatants.size(), 1u);
    const struct {
        // The first two tell who is hurt, the others which item can help. The bowl reaches only
        // the creature in front, the pot the whole team. If only a teammate is hurt, the pot alone
        // is of use.
        bool front_is_hurt, other_is_hurt, bowl_helps, pot_helps;
    } cases[] = {{false, false, false, false}, {true, false, true, true}, {false, true, false, true}};
    for (const auto& now : cases) {
        for (const auto& combatant : Ours().Combatants) {
            const bool is_hurt = combatant == Ours().CurrentCombatant ? now.front_is_hurt : now.other_is_hurt;
            // Healthy creatures are set to full health explicitly, because the one in front is
            // still hurt from the second case when the third begins.
            combatant->SetCurrentHealth(is_hurt ? 1 : combatant->HealthMax());
        }
        EXPECT_EQ(consumables::CanHelp(ItemWith(EffectType::ConsumableHealLow)), now.bowl_helps);
        EXPECT_EQ(consumables::CanHelp(ItemWith(EffectType::ConsumableHealTeamHigh)), now.pot_helps);
    }
}

// Items don't heal defeated creatures.
TEST_F(BattleItemsTest, HealingItemsSayWhenOnlyDefeatedCreaturesAreHurt) {
    Enter(1);
    // Uses the item, checks that it wasn't spent, and returns the message that the player gets to
    // see.
    const auto answer = [](EffectType effect) {
        const unsigned item = ItemWith(effect);
        DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(item, 1);
        const int held = consumables::Held(item);
        consumables::Use(item);
        EXPECT_EQ(consumables::Held(item), held);
        return InformationPopUp::Instance()->GetObject()->Part<engine::Text>("Group/Root/Message").Content();
    };
    // With everyone at full health the message is a different one, so the answers below must come
    // from the defeated creature.
    EXPECT_EQ(answer(EffectType::ConsumableHealTeamHigh), Localise("LOC_ITEM_NOBODY_HURT"));
    Ours().Combatants.back()->SetCurrentHealth(0);
    // The creature has to count as knocked out, and not merely have no health, before the items
    // are asked.
    ASSERT_TRUE(RunUntil([] { return Ours().Combatants.back()->IsKnockedOut(); }));
    for (const auto effect : {EffectType::ConsumableHealLow, EffectType::ConsumableHealTeamHigh})
        EXPECT_EQ(answer(effect), Localise("LOC_ITEM_OTHERS_WELL"));
}

// The player taps the item twice, and then tags a teammate at once.
TEST_F(BattleItemsTest, ItemIsUsedOnceAndForTheCreatureOnTheField) {
    Enter(1);
    const unsigned tea = ItemWith(EffectType::ConsumableHealLow);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(tea, 3);
    const int held = consumables::Held(tea);
    // Kept by reference, since a teammate will be in front when the result is checked.
    const engine::Ref<CombatantBase> wounded = Ours().CurrentCombatant;
    consumables::Use(tea);
    EXPECT_EQ(consumables::Held(tea), held) << "no creature is hurt yet";
    Ours().Combatants.back()->SetCurrentHealth(1);
    consumables::Use(tea);
    EXPECT_EQ(InformationPopUp::Instance()->GetObject()->Part<engine::Text>("Group/Root/Message").Content(),
              Localise("LOC_ITEM_FRONT_WELL"));
    EXPECT_EQ(consumables::Held(tea), held) << "the item doesn't reach teammates";
    wounded->SetCurrentHealth(1);
    // Both uses and the tag happen in the same frame. The second use must be refused although the
    // first may not have healed yet, and the healing must stay with the creature that was in front
    // at the time.
    consumables::Use(tea);
    consumables::Use(tea);
    Ours().TagMember(1, false);
    // Only after the switch is it certain that the healing didn't go to the new creature by
    // mistake.
    ASSERT_TRUE(RunUntil([&] { return Ours().CurrentCombatant != wounded && !Ours().IsSwitching(); }));
    EXPECT_GT(wounded->CurrentHealth(), 1);
    EXPECT_EQ(consumables::Held(tea), held - 1);
}

// The player taps the item while a teammate is still being tagged in.
TEST_F(BattleItemsTest, ItemUsedDuringATagIsForTheNewCreature) {
    Enter(1);
    // Animations aren't sped up here, so that the switch is still going on when the item is used.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    const unsigned tea = ItemWith(EffectType::ConsumableHealLow);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(tea, 2);
    const int held = consumables::Held(tea);
    // This creature waits on the bench and is the only one hurt. The item can help only if it is
    // meant for the one coming in.
    const engine::Ref<CombatantBase> wounded = Ours().Combatants.at(1);
    wounded->SetCurrentHealth(1);
    const auto use_during_tag = [tea](const CombatantBase& combatant) {
        Press(combatant.TagTab->Button->Name());
        ASSERT_TRUE(Ours().IsSwitching());
        consumables::Use(tea);
    };
    use_during_tag(*wounded);
    EXPECT_TRUE(RunUntil([&] { return wounded->CurrentHealth() > 1; }));
    EXPECT_EQ(consumables::Held(tea), held - 1);
    // Now the healed creature leaves and a healthy one comes in, so the item must be refused and
    // stay in the bag.
    use_during_tag(*Ours().Combatants.at(2));
    EXPECT_EQ(consumables::Held(tea), held - 1) << "the creature that leaves is hurt, but not the new one";
}

TEST_F(BattleItemsTest, SpecialAndItemsAreDisabledWhileAnItemWorks) {
    Enter(1);
    const auto& front = Ours().CurrentCombatant;
    // The special has to be ready first. Otherwise it would be disabled anyway, and the check
    // during the item's effect would prove nothing.
    front->SetCurrentSpecial(front->SpecialRequired);
    Fight().TypedCombatFlow->CheckForSpecialActivation(true);
    EXPECT_TRUE(Fight().Specials->CanActivateSpecial());
    // It doesn't matter which item works, so the first of the table is started directly.
    Fight().TriggerConsumable(ContentLayer::GetTableContents<ContentConsumableData>().begin()->first);
    // No frame has run yet: both have to be locked at once, or a quick second tap could still get
    // through.
    EXPECT_FALSE(Fight().Specials->CanActivateSpecial());
    EXPECT_FALSE(Fight().ConsumableActivationPanel->IsEnabled);
    // As soon as the special is available again, the items must be, too.
    ASSERT_TRUE(RunUntil([] { return Fight().Specials->CanActivateSpecial(); }));
    EXPECT_TRUE(Fight().ConsumableActivationPanel->IsEnabled);
}

TEST_F(BattleItemsTest, HoldingAnItemShowsItsTooltip) {
    Enter(1);
    ConsumableActivator& at_hand = *Fight().ConsumableActivationPanel->ConsumableSlots.at(0);
    const int held = consumables::Held(at_hand.ConsumablePID);
    // A slot has one button for using an item and another for buying it. Which one the player can
    // hold depends on whether any are left.
    const engine::Button& button = held > 0 ? *at_hand.ActivationButton : *at_hand.PurchaseButton;
    // The local origin of the button, converted to a position on the screen.
    const engine::Vec2 place = button.Get<engine::RectTransform>()->OnScreen() * engine::Vec2{};
    // The finger stays down until the tooltip appears. Letting go afterwards must neither use the
    // item nor ask for a purchase.
    engine::Input::Press(place);
    EXPECT_TRUE(RunUntil([] { return ToolTipManager::Instance()->IsShowing; }));
    engine::Input::Release(place);
    RunUntilCalm();
    EXPECT_TRUE(ToolTipManager::Instance()->IsShowing) << "the tooltip stays after the finger has left";
    EXPECT_FALSE(engine::Object::Find("Confirm"));
    EXPECT_EQ(consumables::Held(at_hand.ConsumablePID), held);
}

TEST_F(BattleItemsTest, BagIsHighlightedWhenTheCreatureOnTheFieldNeedsHelp) {
    Enter(1);
    CombatantBase& front = *Ours().CurrentCombatant;
    const auto is_highlighted = [] {
        // The hint is updated as frames run, so it can't be read right after a change.
        engine::Loop::RunFrames(2);
        return Fight().ConsumableActivationPanel->LowHealthHint->ActiveSelf();
    };
    // Takes 60 % of the full health. Starting from full health, 40 of 100 points would be left,
    // which is low enough for the hint.
    const auto hurt = [&] {
        front.TakeDamage(0.6f * float(front.HealthMax()), 1, FlyingNumberType::Basic, true, ElementType::None);
    };
    EXPECT_FALSE(is_highlighted());
    hurt();
    EXPECT_TRUE(is_highlighted());
    // Healing removes the hint, and it has to come back when the creature is hurt again.
    front.SetCurrentHealth(front.HealthMax());
    EXPECT_FALSE(is_highlighted());
    hurt();
    EXPECT_TRUE(is_highlighted());
    Fight().ConsumableActivationPanel->HideLowHealthNotification();
    EXPECT_FALSE(is_highlighted()) << "the player has looked into the bag";
    // Looking into the bag silences the hint for the creature that was in front then. A teammate
    // that comes in hurt has to raise it anew.
    Ours().Combatants.at(1)->SetCurrentHealth(1);
    Ours().TagMember(1, false);
    ASSERT_TRUE(RunUntil([] { return !Ours().IsSwitching(); }));
    EXPECT_TRUE(is_highlighted()) << "the player hasn't looked into the bag for the new creature";
}

// Whether a stun acts is rolled again in each turn. In this test, it acts in both turns, or in neither.
TEST_F(BattleItemsTest, StunIsShownAndCanBeCuredUntilItsLastTurn) {
    Enter(1);
    for (const auto& combatant : Theirs().Combatants) combatant->Attack = 0;
    CombatEffectData& stun = *CombatEffectsDataTable::Instance()->CombatEffects.Find(EffectType::Stun);
    // The marker and the stun are read through this type. The cast to a reference throws if the
    // creature is of another kind, so a wrong setup can't go unnoticed.
    const auto& ours = dynamic_cast<const TagTeamCombatant&>(*Ours().CurrentCombatant);
    // With 100 the stun acts in each turn, with -1 in none, which takes chance out of the test.
    for (const int chance : {100, -1}) {
        for (CombatModifierLevelData& level : stun.Modifiers.at(0).Levels) level.ApplicationChance = chance;
        EndMove();
        ASSERT_TRUE(RunUntil([] { return Fight().TypedCombatFlow->CurrentTurn == eTurn::Enemy; }));
        // Added during the enemies' turn, as if it came from their attack. The marker must appear
        // at once, even if the stun will turn out not to act.
        CombatEffectResolver::Instance()->AddCombatEffect(EffectType::Stun, 0, 1, -1);
        EXPECT_TRUE(ours.Dazed->ActiveSelf());
        for (const int turns_left : {1, 0}) {
            ASSERT_TRUE(RunUntil([] { return IsPlayersMove() && Fight().TypedCombatFlow->HasTurnBegun; }));
            EXPECT_EQ(ours.IsStunned, chance == 100);
            EXPECT_EQ(ours.Dazed->ActiveSelf(), ours.IsStunned) << turns_left;
            // The last turn isn't ended, because the cure has to be tried while the stun is still
            // there.
            if (turns_left == 0) break;
            EndMove();
            ASSERT_TRUE(RunUntil([] { return Fight().TypedCombatFlow->CurrentTurn == eTurn::Enemy; }));
        }
        const unsigned cure = ItemWith(EffectType::ConsumableCure);
        // A stun that doesn't act in this turn gives the cure nothing to do, so the item is of use
        // only in the first pass.
        EXPECT_EQ(consumables::CanHelp(cure), ours.IsStunned);
        Fight().TriggerConsumable(cure);
        ASSERT_TRUE(RunUntil([&] { return !ours.IsStunned; }));
        EXPECT_FALSE(ours.Dazed->ActiveSelf());
    }
}

TEST_F(BattleItemsTest, AfterACureTheIconShowsOnlyTheEffectThatRemains) {
    Enter(1);
    for (const auto& combatant : Theirs().Combatants) combatant->Attack = 0;
    {
        // The block limits this object to the one call below, so that it doesn't cover the effect
        // added later in the enemies' turn.
        const CombatEffectResolver::EffectsOf ours(&Ours());
        CombatEffectResolver::Instance()->AddCombatEffect(EffectType::LeaderAbilityIncreasePower, 0, 1, -1);
    }
    const CombatantBase& front = *Ours().CurrentCombatant;
    // Finds the active icon for attack and returns the turns it shows. The result is 0 if there is
    // no such icon, so a missing one can't be mistaken for the lasting effect, which shows -1.
    const auto turns = [&] {
        const auto& icons = front.TagTab->IconControl->Icons;
        const auto attack = std::ranges::find_if(icons, [](const auto& icon) {
            return icon->IsActive && std::ranges::count(icon->Modifiers, ModifierType::Attack) > 0;
        });
        return attack == icons.end() ? 0 : (*attack)->Lifetime();
    };
    EXPECT_EQ(turns(), -1);
    EndMove();
    ASSERT_TRUE(RunUntil([] { return Fight().TypedCombatFlow->CurrentTurn == eTurn::Enemy; }));
    CombatEffectResolver::Instance()->AddCombatEffect(EffectType::SpecialDamageOneDecreasePowerAll, 0, 1, -1);
    ASSERT_TRUE(RunUntil([] { return IsPlayersMove() && Fight().TypedCombatFlow->HasTurnBegun; }));
    // Both effects change the attack. While the temporary one lasts, the icon shows its remaining
    // turns.
    EXPECT_GT(turns(), 0);
    Fight().TriggerConsumable(ItemWith(EffectType::ConsumableCure));
    engine::Loop::RunFrames(100);
    EXPECT_TRUE(IsPlayersMove());
    // The cure has taken away only the temporary effect. A result of 0 would mean that the lasting
    // one had gone as well, or that its icon had been hidden.
    EXPECT_EQ(turns(), -1);
}

}  // namespace
}  // namespace game
