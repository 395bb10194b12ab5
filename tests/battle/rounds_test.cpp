// Story battles with the content that ships: turns, rounds, items, auto play, and what follows a defeat.

#include <SDL.h>

#include <array>
#include <cstdlib>
#include <set>

#include "battle/battle_loader.h"
#include "battle/results/defeat_screen.h"
#include "battle/results/post_battle_screen.h"
#include "battle/select/battle_select_view.h"
#include "board/ai/drop_opponent_collector.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/consumables.h"
#include "combat/hud/round_banner.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/config/client_config.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/tables/battles_data_table.h"
#include "content/types/object_type.h"
#include "core/curtain.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_currency_data.h"
#include "engine/anim/animated.h"
#include "engine/base/number.h"
#include "engine/core/call_each.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "map/map_manager.h"
#include "rewards/gacha/gacha_system.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {
namespace {

class RoundsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        player.AddCreature(2, 6);
        player.AddCreature(9, 4);
        player.user->UserTeamData.Teams = {{{0, 1, 2}}};
    }

    static TagTeamCombatSystem& Fight() { return *TagTeamCombatSystem::TypedInstance(); }
    static PlayerTagTeam& Ours() { return *Fight().PlayerTeam; }
    static AITagTeam& Theirs() { return *Fight().OpponentTeam; }
    static int Gems() { return DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::HardCurrency, 0); }
    static bool IsOnMap() { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }
    static bool IsLost() { return engine::Object::Find("Defeat") != nullptr; }
    static bool IsWon() {
        const auto* screen = engine::Object::FindFirst<PostBattleScreen>();
        return screen && screen->Root && screen->Root->ActiveSelf();
    }
    static bool IsPlayersMove() {
        const auto* board = DropCollectionSystem::TypedInstance();
        return board && board->InputController && board->InputController->IsEnabled() &&
               Fight().TypedCombatFlow->WaitForPlayerCollectionProcess;
    }

    // Enters a battle with this many rounds, and waits for the player's first move.
    void Enter(size_t rounds) {
        StartGame();
        ASSERT_TRUE(RunUntil([] { return !BattlesDataTable::Instance()->Entries.Empty(); }));
        const auto battle = BattlesDataTable::Instance()->Entries.begin()->second;
        battle->Rounds.resize(rounds, battle->Rounds.front());
        EnterBattle();
        ASSERT_TRUE(RunUntil(IsPlayersMove));
        engine::Loop::RunFrames(10);
    }
    static void KnockOut(TagTeam& team) {
        for (const auto& creature : team.Combatants) creature->SetCurrentHealth(0);
    }
    static unsigned ItemWith(EffectType effect) {
        for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentConsumableData>())
            if (item->CombatEffect == effect) return pid;
        ADD_FAILURE() << "no item has this effect";
        return 0;
    }
    // Replaces all blocks on the board. The first row is the top one; board/text_board.h explains the letters.
    static void Lay(const std::vector<std::string>& rows) {
        DropGameBoard& board = *DropCollectionSystem::TypedInstance()->GameBoardInstance;
        for (DropColumnContainer* column : board.Columns) {
            for (GameBoardTile* tile : column->GetOccupiedTiles()) {
                DropBlock* block = tile->OccupyingItem();
                tile->SetOccupyingItem(nullptr);
                block->SetBlockType(BlockType::Inactive);
            }
            for (size_t row = 0; row < rows.size(); ++row) {
                const char letter = rows[row][size_t(column->ColumnIndex)];
                if (letter == '.') continue;
                board.Start(board.InitialBlockSpawn(1));
                DropBlock* block = board.RequestInactiveBlock();
                block->SetBlockType(BlockType(std::string_view(".FEWLDCR..H").find(letter)));
                (*column)[column->TotalRows - int(rows.size() - row) + 1]->SetOccupyingItem(block);
                block->GetObject()->SetLocalPosition({});
            }
        }
        engine::Loop::Step();
    }
    static void TapColumn(int column) {
        DropCollectionSystem::TypedInstance()->GameBoardInstance->Columns[size_t(column)]->InvokeTappedEvent();
        engine::Loop::RunFrames(30);
    }
    static void Move(const std::array<int, 3>& columns) { std::ranges::for_each(columns, &TapColumn); }
    // Ends the player's move without moving any block, as a special does.
    static void EndMove() { Fight().ForceProcess(); }
};

// Otherwise an item's question and the banner at the start of the battle would cover each other.
TEST_F(RoundsTest, ItemsAreDisabledUntilTheFirstTurn) {
    StartGame();
    Open<State::Map>();
    BattleSelectView::Instance()->QuickBattleSelect(BattlesDataTable::Instance()->Entries.begin()->second->PID);
    ASSERT_TRUE(RunUntil([] { return engine::Finger::Tap("Use"); }));
    EXPECT_TRUE(Fight().TypedCombatFlow->HasTurnBegun);
}

// Otherwise a battle on auto play could be over when the player comes back.
TEST_F(RoundsTest, LosingFocusBeforeTheFirstMovePausesTheBattle) {
    StartGame();
    const auto set_focus = [](bool has_focus) {
        engine::Device().has_focus = has_focus;
        engine::objects::CallEach([has_focus](engine::Component& component) { component.OnFocus(has_focus); });
    };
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
        set_focus(true);
        Fight().EndBattle();
        ASSERT_TRUE(RunUntil(IsOnMap));
    }
}

// One creature is still falling, and the player has already tagged the next one.
TEST_F(RoundsTest, BattleCanBeLeftWhileACreatureFalls) {
    Enter(1);
    Ours().CurrentCombatant->SetCurrentHealth(0);
    Ours().TagMember(1, false);
    Fight().Pause();
    ASSERT_TRUE(Fight().Paused && Ours().IsSwitching() && Ours().CurrentCombatant->IsGoingKO);
    Fight().EndBattle();
    EXPECT_TRUE(RunUntil(&IsOnMap));
}

TEST_F(RoundsTest, ReviveHidesTheDefeatBannerAndResetsTheSpeed) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    Press("Speed");
    EXPECT_EQ(engine::Clock::Scale(), 2);
    KnockOut(Ours());
    EXPECT_TRUE(Ours().KOBanner->Showing);
    EndMove();
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    ASSERT_TRUE(RunUntil([] { return !IsLost(); }));
    EXPECT_FALSE(Ours().KOBanner->Showing);
    EXPECT_TRUE(RunUntil([] { return Fight().CanPause(); }));
    EXPECT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_FALSE(Fight().SpeedUpToggle->IsOn() || Fight().SpeedUpEnable()) << "a revive resets the speed";
    EXPECT_EQ(engine::Clock::Scale(), 1);
}

TEST_F(RoundsTest, RevivedCreatureHasKeptItsSpecialCharge) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    const engine::Ref<CombatantBase> first = Ours().CurrentCombatant;
    first->SetCurrentSpecial(first->SpecialRequired);
    first->SetCurrentHealth(0);
    ASSERT_TRUE(RunUntil([&] { return !first->IsGoingKO; }));
    Ours().TagMember(1, false);
    ASSERT_TRUE(RunUntil([&] { return Ours().CurrentCombatant != first && !Ours().IsSwitching(); }));
    KnockOut(Ours());
    EndMove();
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    ASSERT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_EQ(first->TagTab->Special->Current(), first->SpecialRequired);
    EXPECT_TRUE(first->TagTab->SpecialReady->ActiveSelf());
    EXPECT_FALSE(first->TagTab->KnockedOut->ActiveSelf());
}

TEST_F(RoundsTest, DefeatOfBothTeamsInTheLastRoundIsAVictory) {
    Enter(1);
    KnockOut(Ours());
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil([] { return IsLost() || IsWon(); }));
    EXPECT_TRUE(IsWon());
    EXPECT_FALSE(IsLost());
}

TEST_F(RoundsTest, DefeatOfBothTeamsBeforeTheLastRoundIsADefeat) {
    Enter(2);
    const int gems = Gems();
    KnockOut(Ours());
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil(&IsLost));
    EXPECT_EQ(Fight().CurrentRoundIndex, 1);
    Press("Revive");
    ASSERT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_EQ(Gems(), gems - Global::GConfig->ReviveCost);
    EXPECT_EQ(Fight().RevivesUsed, 1);
    EXPECT_FALSE(Ours().FullScreenTagTabObject->ActiveSelf());
    KnockOut(Theirs());
    EndMove();
    EXPECT_TRUE(RunUntil(&IsWon));
}

TEST_F(RoundsTest, DefeatedCreatureMustBeReplaced) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    const engine::Ref<CombatantBase> fallen = Ours().CurrentCombatant;
    fallen->SetCurrentHealth(0);
    EndMove();
    const engine::Ref<engine::Object> request = Ours().FullScreenTagTabObject;
    ASSERT_TRUE(RunUntil([&] { return request->ActiveSelf(); }));
    Ours().TagMember(fallen, false);
    engine::Loop::RunFrames(100);
    EXPECT_TRUE(request->ActiveSelf());
    Fight().SpecialActivated();  // ignored, because it isn't the player's turn
    engine::Loop::RunFrames(100);
    EXPECT_TRUE(Ours().Combatants[1]->TagTab->Button->Interactable());
    Ours().TagMember(1, false);
    EXPECT_TRUE(RunUntil([&] { return IsPlayersMove() && !request->ActiveSelf(); }));
}

TEST_F(RoundsTest, CreatureDefeatedBeforeItsMoveIsReplacedFirst) {
    Enter(1);
    Ours().CurrentCombatant->SetCurrentHealth(0);
    EXPECT_TRUE(Ours().FullScreenTagTabObject->ActiveSelf());
    Ours().TagMember(1, false);
    EXPECT_TRUE(RunUntil([] { return IsPlayersMove() && !Ours().FullScreenTagTabObject->ActiveSelf(); }));
}

TEST_F(RoundsTest, HeldBlockGoesBackBeforeADefeatedCreatureIsReplaced) {
    Enter(1);
    TapColumn(0);
    Ours().CurrentCombatant->SetCurrentHealth(0);
    Press("LeftTabButton0");
    EXPECT_TRUE(RunUntil([] { return IsPlayersMove() && !Ours().CurrentCombatant->IsKnockedOut(); }));
}

// Poison also works on teammates that aren't on the field.
TEST_F(RoundsTest, TeamDefeatedWhileAReplacementIsChosenCanBeRevived) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    Ours().CurrentCombatant->SetCurrentHealth(0);
    EndMove();
    const engine::Ref<engine::Object> request = Ours().FullScreenTagTabObject;
    ASSERT_TRUE(RunUntil([&] { return request->ActiveSelf(); }));
    KnockOut(Ours());
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    EXPECT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_FALSE(request->ActiveSelf());

    const engine::Ref<CombatantBase> last = Ours().CurrentCombatant;
    for (const auto& creature : Ours().Combatants)
        if (creature != last) creature->SetCurrentHealth(0);
    last->SetCurrentHealth(0);
    EXPECT_FALSE(request->ActiveSelf()) << "nobody is left who could replace the last creature";
    EXPECT_TRUE(RunUntil(&IsLost));
}

TEST_F(RoundsTest, TeamDefeatedDuringItsOwnMoveHasLost) {
    Enter(1);
    KnockOut(Ours());
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    EXPECT_TRUE(RunUntil([] { return !IsLost() && IsPlayersMove(); }));
    EXPECT_FALSE(Ours().FullScreenTagTabObject->ActiveSelf()) << "after a revive, nobody has to be replaced";
}

TEST_F(RoundsTest, CreatureDefeatedWhileItIsTaggedOutNeedsNoReplacement) {
    Enter(1);
    const engine::Ref<CombatantBase> front = Ours().CurrentCombatant;
    Ours().TagMember(1, false);
    front->SetCurrentHealth(0);
    EXPECT_TRUE(Ours().KOBanner->Showing);
    ASSERT_TRUE(RunUntil([] { return !Ours().IsSwitching(); }));
    EXPECT_NE(Ours().CurrentCombatant, front);
    EXPECT_FALSE(Ours().KOBanner->Showing);
}

// Otherwise two creatures would share a tab, and one of them couldn't be tagged in any more.
TEST_F(RoundsTest, SecondTagIsIgnoredDuringATag) {
    Enter(1);
    Ours().TagMember(1, false);
    Ours().EnableTagging(true);  // the next turn begins
    Ours().TagMember(2, false);
    ASSERT_TRUE(RunUntil([] { return !Ours().IsSwitching(); }));
    std::set<const CombatTagTab*> tabs;
    for (const auto& creature : Ours().Combatants) tabs.insert(creature->TagTab.Get());
    EXPECT_EQ(tabs.size(), 3u);
    EXPECT_EQ(Ours().CurrentCombatant, Ours().Combatants[1]);
}

TEST_F(RoundsTest, AllTagTabsAreHiddenAndShownTogether) {
    Enter(1);
    const auto are_all = [](TagTabState state) {
        return std::ranges::all_of(Ours().Combatants, [&](const auto& creature) {
            return creature->TagTab->CurrentState == state && creature->TagTab->AnimState == TagTabState::Idle;
        });
    };
    Fight().TypedCombatFlow->HideAllTagTabs();
    EXPECT_TRUE(RunUntil([&] { return are_all(TagTabState::Out); }));
    Fight().TypedCombatFlow->ShowAllTagTabs();
    EXPECT_TRUE(RunUntil([&] { return are_all(TagTabState::In); }));
}

TEST_F(RoundsTest, TagWhileBlocksFallAllowsNoSecondMove) {
    Enter(1);
    const DropCollectionSystem& board = *DropCollectionSystem::TypedInstance();
    ASSERT_TRUE(RunUntil([&] { return board.IsAtRest(); }));
    for (const int column : {0, 1, 2}) board.GameBoardInstance->Columns[size_t(column)]->InvokeTappedEvent();
    ASSERT_TRUE(RunUntil([&] { return !board.IsMoveAwaited(); }));
    Ours().TagMember(1, false);
    ASSERT_TRUE(RunUntil([] { return !Ours().IsSwitching(); }));
    ASSERT_FALSE(board.IsMoveAwaited());
    EXPECT_FALSE(board.InputController->IsEnabled());
}

TEST_F(RoundsTest, RoundWithoutEnemiesIsSkipped) {
    Enter(3);
    auto& round = Fight().BattleData->Rounds[1];
    for (auto& monsters : round.MonstersInternal)
        for (auto& creature : monsters) creature.PID = 999999;
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil([] { return Fight().CurrentRoundIndex == 2 && IsPlayersMove(); }));
}

TEST_F(RoundsTest, SpecialAndItemsAreDisabledWhileAnItemWorks) {
    Enter(1);
    const auto& front = Ours().CurrentCombatant;
    front->SetCurrentSpecial(front->SpecialRequired);
    Fight().TypedCombatFlow->CheckForSpecialActivation(true);
    EXPECT_TRUE(Fight().Specials->CanActivateSpecial());
    Fight().TriggerConsumable(ContentLayer::GetTableContents<ContentConsumableData>().begin()->first);
    EXPECT_FALSE(Fight().Specials->CanActivateSpecial());
    EXPECT_FALSE(Fight().ConsumableActivationPanel->IsEnabled);
    ASSERT_TRUE(RunUntil([] { return Fight().Specials->CanActivateSpecial(); }));
    EXPECT_TRUE(Fight().ConsumableActivationPanel->IsEnabled);
}

// A stunned creature that tried to use its special would only lose its turn.
TEST_F(RoundsTest, SpecialIsOfferedOnlyToACreatureThatCanUseIt) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    const engine::Ref<CombatantBase> front = Ours().CurrentCombatant;
    for (int turn = 0; turn < 30 && !front->IsStunned; ++turn) {
        {
            const CombatEffectResolver::EffectsOf theirs(&Theirs());
            CombatEffectResolver::Instance()->AddCombatEffect(EffectType::Stun, 9, 1, -1);
        }
        EndMove();
        ASSERT_TRUE(RunUntil([] { return !IsPlayersMove(); }));
        front->SetCurrentSpecial(front->SpecialRequired);
        ASSERT_TRUE(RunUntil([] { return IsPlayersMove() && Fight().TypedCombatFlow->HasTurnBegun; }));
        EXPECT_EQ(Fight().Specials->CanActivateSpecial(), !front->IsStunned);
    }
    ASSERT_TRUE(front->IsStunned);
    Fight().SpecialActivated();
    EXPECT_TRUE(IsPlayersMove());

    const unsigned handkerchief = ItemWith(EffectType::ConsumableCure);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(handkerchief, 2);
    const int held = consumables::Held(handkerchief);
    consumables::Use(handkerchief);
    EXPECT_TRUE(RunUntil([] { return Fight().Specials->CanActivateSpecial(); }));
    ASSERT_TRUE(RunUntil([] { return Fight().ConsumableActivationPanel->IsEnabled; }));
    consumables::Use(handkerchief);
    EXPECT_EQ(consumables::Held(handkerchief), held - 1) << "the creature is cured already, so the item isn't used up";
}

// The player taps the item twice, and then tags a teammate at once.
TEST_F(RoundsTest, ItemIsUsedOnceAndForTheCreatureOnTheField) {
    Enter(1);
    const unsigned tea = ItemWith(EffectType::ConsumableHealLow);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(tea, 3);
    const int held = consumables::Held(tea);
    const engine::Ref<CombatantBase> wounded = Ours().CurrentCombatant;
    consumables::Use(tea);
    EXPECT_EQ(consumables::Held(tea), held) << "no creature is hurt yet";
    Ours().Combatants.back()->SetCurrentHealth(1);
    consumables::Use(tea);
    EXPECT_EQ(InformationPopUp::Instance()->GetObject()->Part<engine::Text>("Group/Root/Message").Content(),
              Localise("LOC_ITEM_FRONT_WELL"));
    EXPECT_EQ(consumables::Held(tea), held) << "the item doesn't reach teammates";
    wounded->SetCurrentHealth(1);
    consumables::Use(tea);
    consumables::Use(tea);
    Ours().TagMember(1, false);
    ASSERT_TRUE(RunUntil([&] { return Ours().CurrentCombatant != wounded && !Ours().IsSwitching(); }));
    EXPECT_GT(wounded->CurrentHealth(), 1);
    EXPECT_EQ(consumables::Held(tea), held - 1);
}

// The player taps the item while a teammate is still being tagged in.
TEST_F(RoundsTest, ItemUsedDuringATagIsForTheNewCreature) {
    Enter(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    const unsigned tea = ItemWith(EffectType::ConsumableHealLow);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(tea, 2);
    const int held = consumables::Held(tea);
    const engine::Ref<CombatantBase> wounded = Ours().Combatants.at(1);
    wounded->SetCurrentHealth(1);
    const auto use_during_tag = [tea](const CombatantBase& creature) {
        Press(creature.TagTab->Button->Name());
        ASSERT_TRUE(Ours().IsSwitching());
        consumables::Use(tea);
    };
    use_during_tag(*wounded);
    EXPECT_TRUE(RunUntil([&] { return wounded->CurrentHealth() > 1; }));
    EXPECT_EQ(consumables::Held(tea), held - 1);
    use_during_tag(*Ours().Combatants.at(2));
    EXPECT_EQ(consumables::Held(tea), held - 1) << "the creature that leaves is hurt, but not the new one";
}

// Items don't heal defeated creatures.
TEST_F(RoundsTest, HealingItemsSayWhenOnlyDefeatedCreaturesAreHurt) {
    Enter(1);
    const auto answer = [](EffectType effect) {
        const unsigned item = ItemWith(effect);
        DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(item, 1);
        const int held = consumables::Held(item);
        consumables::Use(item);
        EXPECT_EQ(consumables::Held(item), held);
        return InformationPopUp::Instance()->GetObject()->Part<engine::Text>("Group/Root/Message").Content();
    };
    EXPECT_EQ(answer(EffectType::ConsumableHealTeamHigh), Localise("LOC_ITEM_NOBODY_HURT"));
    Ours().Combatants.back()->SetCurrentHealth(0);
    ASSERT_TRUE(RunUntil([] { return Ours().Combatants.back()->IsKnockedOut(); }));
    for (const auto effect : {EffectType::ConsumableHealLow, EffectType::ConsumableHealTeamHigh})
        EXPECT_EQ(answer(effect), Localise("LOC_ITEM_OTHERS_WELL"));
}

TEST_F(RoundsTest, ItemsAreUsedOnlyWhereTheyHelp) {
    Enter(1);
    const unsigned tea = ItemWith(EffectType::ConsumableHealLow);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(tea, 3);
    ConsumableActivator& at_hand = *Fight().ConsumableActivationPanel->ConsumableSlots.at(0);
    at_hand.Initialise(tea);
    const int held = consumables::Held(tea);
    const auto tap = [&] {
        ASSERT_TRUE(RunUntil([] { return Fight().ConsumableActivationPanel->IsEnabled; }));
        EXPECT_TRUE(RunUntil([&] { return engine::Finger::Tap(at_hand.ActivationButton->GetObject()); }));
        engine::Loop::RunFrames(20);
    };
    tap();
    TakePicture("item_helps_nobody");
    EXPECT_EQ(InformationPopUp::Instance()->GetObject()->Part<engine::Text>("Group/Root/Message").Content(),
              Localise("LOC_ITEM_NOBODY_HURT"));
    EXPECT_EQ(consumables::Held(tea), held);
    Ours().CurrentCombatant->SetCurrentHealth(1);
    tap();
    EXPECT_EQ(consumables::Held(tea), held - 1);
}

TEST_F(RoundsTest, HoldingAnItemShowsItsTooltip) {
    Enter(1);
    ConsumableActivator& at_hand = *Fight().ConsumableActivationPanel->ConsumableSlots.at(0);
    const int held = consumables::Held(at_hand.ConsumablePID);
    const engine::Button& button = held > 0 ? *at_hand.ActivationButton : *at_hand.PurchaseButton;
    const engine::Vec2 place = button.Get<engine::RectTransform>()->OnScreen() * engine::Vec2{};
    engine::Input::Press(place);
    EXPECT_TRUE(RunUntil([] { return ToolTipManager::Instance()->IsShowing; }));
    engine::Input::Release(place);
    engine::Loop::RunFrames(30);
    EXPECT_TRUE(ToolTipManager::Instance()->IsShowing) << "the tooltip stays after the finger has left";
    EXPECT_FALSE(engine::Object::Find("Confirm"));
    EXPECT_EQ(consumables::Held(at_hand.ConsumablePID), held);
}

TEST_F(RoundsTest, BagIsHighlightedWhenTheCreatureOnTheFieldNeedsHelp) {
    Enter(1);
    CombatantBase& front = *Ours().CurrentCombatant;
    const auto is_highlighted = [] {
        engine::Loop::RunFrames(2);
        return Fight().ConsumableActivationPanel->LowHealthHint->ActiveSelf();
    };
    const auto hurt = [&] {
        front.TakeDamage(0.6f * float(front.HealthMax()), 1, FlyingNumberType::Basic, true, ElementType::None);
    };
    EXPECT_FALSE(is_highlighted());
    hurt();
    EXPECT_TRUE(is_highlighted());
    front.SetCurrentHealth(front.HealthMax());
    EXPECT_FALSE(is_highlighted());
    hurt();
    EXPECT_TRUE(is_highlighted());
    Fight().ConsumableActivationPanel->HideLowHealthNotification();
    EXPECT_FALSE(is_highlighted()) << "the player has looked into the bag";
    Ours().Combatants.at(1)->SetCurrentHealth(1);
    Ours().TagMember(1, false);
    ASSERT_TRUE(RunUntil([] { return !Ours().IsSwitching(); }));
    EXPECT_TRUE(is_highlighted()) << "the player hasn't looked into the bag for the new creature";
}

TEST_F(RoundsTest, ItemsThatCantHelpAreNotUsedUp) {
    Enter(1);
    const auto stays = [](EffectType effect) {
        const unsigned item = ItemWith(effect);
        DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(item, 1);
        const int held = consumables::Held(item);
        consumables::Use(item);
        return consumables::Held(item) == held;
    };
    Ours().CurrentCombatant->CombatantElement = ElementType::Inert;
    EXPECT_TRUE(stays(EffectType::ConsumableElementSwap)) << "there are no blocks of this element";
    Ours().CurrentCombatant->CombatantElement = ElementType::Fire;
    Lay({"FF.FF.F", "LLDLLDL"});
    EXPECT_TRUE(stays(EffectType::ConsumableElementSwap)) << "the board has no blocks to recolour";
    Fight().ProtagonistSpecial();
    EXPECT_TRUE(stays(EffectType::ConsumableBoardClear)) << "the player's special is ready already";
    Ours().CurrentCombatant->SetCurrentHealth(0);
    for (const EffectType effect : {EffectType::ConsumableHealFull, EffectType::ConsumableShield,
                                    EffectType::ConsumableStatBoost, EffectType::ConsumableSpecialCharge})
        EXPECT_TRUE(stays(effect)) << engine::EnumName(effect) << " can't help a defeated creature";
}

TEST_F(RoundsTest, HealingItemsCanHelpOnlyHurtCreatures) {
    Enter(1);
    ASSERT_GT(Ours().Combatants.size(), 1u);
    const struct {
        bool front_is_hurt, other_is_hurt, bowl_helps, pot_helps;
    } cases[] = {{false, false, false, false}, {true, false, true, true}, {false, true, false, true}};
    for (const auto& now : cases) {
        for (const auto& creature : Ours().Combatants) {
            const bool is_hurt = creature == Ours().CurrentCombatant ? now.front_is_hurt : now.other_is_hurt;
            creature->SetCurrentHealth(is_hurt ? 1 : creature->HealthMax());
        }
        EXPECT_EQ(consumables::CanHelp(ItemWith(EffectType::ConsumableHealLow)), now.bowl_helps);
        EXPECT_EQ(consumables::CanHelp(ItemWith(EffectType::ConsumableHealTeamHigh)), now.pot_helps);
    }
}

// Whether a stun acts is rolled again in each turn. In this test, it acts in both turns, or in neither.
TEST_F(RoundsTest, StunIsShownAndCanBeCuredUntilItsLastTurn) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    CombatEffectData& stun = *CombatEffectsDataTable::Instance()->CombatEffects.Find(EffectType::Stun);
    const auto& ours = dynamic_cast<const TagTeamCombatant&>(*Ours().CurrentCombatant);
    for (const int chance : {100, -1}) {
        for (CombatModifierLevelData& level : stun.Modifiers.at(0).Levels) level.ApplicationChance = chance;
        EndMove();
        ASSERT_TRUE(RunUntil([] { return Fight().TypedCombatFlow->CurrentTurn == eTurn::Enemy; }));
        CombatEffectResolver::Instance()->AddCombatEffect(EffectType::Stun, 0, 1, -1);
        EXPECT_TRUE(ours.Dazed->ActiveSelf());
        for (const int turns_left : {1, 0}) {
            ASSERT_TRUE(RunUntil([] { return IsPlayersMove() && Fight().TypedCombatFlow->HasTurnBegun; }));
            EXPECT_EQ(ours.IsStunned, chance == 100);
            EXPECT_EQ(ours.Dazed->ActiveSelf(), ours.IsStunned) << turns_left;
            if (turns_left == 0) break;
            EndMove();
            ASSERT_TRUE(RunUntil([] { return Fight().TypedCombatFlow->CurrentTurn == eTurn::Enemy; }));
        }
        const unsigned cure = ItemWith(EffectType::ConsumableCure);
        EXPECT_EQ(consumables::CanHelp(cure), ours.IsStunned);
        Fight().TriggerConsumable(cure);
        ASSERT_TRUE(RunUntil([&] { return !ours.IsStunned; }));
        EXPECT_FALSE(ours.Dazed->ActiveSelf());
    }
}

TEST_F(RoundsTest, AfterACureTheIconShowsOnlyTheEffectThatRemains) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    {
        const CombatEffectResolver::EffectsOf ours(&Ours());
        CombatEffectResolver::Instance()->AddCombatEffect(EffectType::LeaderAbilityIncreasePower, 0, 1, -1);
    }
    const CombatantBase& front = *Ours().CurrentCombatant;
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
    EXPECT_GT(turns(), 0);
    Fight().TriggerConsumable(ItemWith(EffectType::ConsumableCure));
    engine::Loop::RunFrames(100);
    EXPECT_TRUE(IsPlayersMove());
    EXPECT_EQ(turns(), -1);
}

TEST_F(RoundsTest, BattleCanBeRetriedRightAfterADefeat) {
    Enter(1);
    KnockOut(Ours());
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Again");
    EXPECT_TRUE(
        RunUntil([] { return StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState(); }));
}

// The pause can come in any frame, also while the game determines whose special is ready.
TEST_F(RoundsTest, AutoPlayContinuesAfterAPause) {
    Enter(1);
    for (const auto* team : {static_cast<TagTeam*>(&Ours()), static_cast<TagTeam*>(&Theirs())})
        for (const auto& creature : team->Combatants) creature->Attack = 0;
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

// The battle is left at various moments, also during an attack or just before the victory.
TEST_F(RoundsTest, BattleStopsWhenThePlayerLeavesIt) {
    auto& results = ReplyWith(MBattleResult::SMsg());
    Enter(1);
    for (const int health : {100, 0}) {
        for (int frames = 0; frames < 120; frames += 15) {
            SCOPED_TRACE(frames);
            if (frames + 100 - health > 0) EnterBattle();
            ASSERT_TRUE(RunUntil(IsPlayersMove));
            for (const auto& creature : Theirs().Combatants) creature->SetCurrentHealth(health);
            EndMove();
            engine::Loop::RunFrames(frames);
            const size_t victories = results.Requests.size();
            StateManager::ChangeState<State::Map>();
            ASSERT_TRUE(RunUntil(&IsOnMap));
            engine::Loop::RunFrames(100);
            EXPECT_EQ(results.Requests.size(), victories);
        }
    }
}

// The move puts a third fire block on two others, and a third water block on top. When the fire blocks are gone,
// the water block falls onto the two water blocks below them: two matches in one move.
TEST_F(RoundsTest, CascadeAddsTheDamageThatIsShown) {
    Enter(1);
    {
        const CombatEffectResolver::EffectsOf ours(&Ours());
        CombatEffectResolver::Instance()->AddCombatEffect(EffectType::LeaderAbilityIncreaseFireBlockBoost, 9, 1, -1);
    }
    Lay({"F..F.W.", "FLDELDE", "WDELDEL", "WELDELD"});
    const DropGameBoard& board = *DropCollectionSystem::TypedInstance()->GameBoardInstance;
    const CombatantBase& creature = *Ours().CurrentCombatant;
    Ours().CurrentCombatant->Ability = 0;  // so that no critical hit can add to the attack
    const float before = creature.CalculateFinalAttack();
    Move({5, 3, 0});
    std::string said;
    ASSERT_TRUE(RunUntil([&] {
        if (board.DamagePercentageText->Content().starts_with("+")) said = board.DamagePercentageText->Content();
        return bool(Ours().AttackRoutine);
    }));
    EXPECT_EQ(board.CascadeMultiplierText->Content(), "Blocks count 150%");
    const float more = creature.CalculateFinalAttack() - before;
    EXPECT_GT(more, 0);
    EXPECT_NEAR(std::stof(said), 100 * more / float(creature.Attack), 3) << said;
}

// The opponents of the lowest leagues only care for blocks of their own element.
TEST_F(RoundsTest, HintsAndAutoPlayFindMatchesAgainstTheWeakestOpponents) {
    Enter(1);
    Theirs().CurrentCombatant->MonsterData->AICollectionLevel = 0;
    Ours().CurrentCombatant->CombatantElement = ElementType::Earth;
    Lay({".....FF", "F....EW", "F....DL", "LWLWLWL"});
    DropCollectionSystem& board = *DropCollectionSystem::TypedInstance();
    board.OpponentCollector->HighlightBestMove();
    EXPECT_FALSE(board.HintTiles.empty());
    simulating = true;
    board.OpponentCollector->GetBestMatch();  // as auto-play does
    simulating = false;
    EXPECT_FALSE(board.OpponentCollector->MoveList.Empty());
}

// The blocks are highlighted even when the hint is no longer explained.
TEST_F(RoundsTest, BestMoveIsShownAtEveryHint) {
    Enter(1);
    DropCollectionSystem& board = *DropCollectionSystem::TypedInstance();
    for (int times = 0; times < 5; ++times) {
        Lay({".....FF", "F....EW", "F....DL", "LWLWLWL"});
        board.OpponentCollector->HighlightBestMove();
        EXPECT_EQ(board.OpponentCollector->BestMove, board.OpponentCollector->MoveList.BestFirst().front().Move);
        board.ClearHints();
        engine::Loop::RunFrames(200);  // until the text below the board has disappeared
    }
}

TEST_F(RoundsTest, HintDisappearsWhenAnItemChangesTheBoard) {
    Enter(1);
    DropCollectionSystem& board = *DropCollectionSystem::TypedInstance();
    for (const EffectType effect : {EffectType::ConsumableElementSwap, EffectType::ConsumableNewBoard}) {
        Lay({".....FF", "F....EW", "F....DL", "LWLWLWL"});  // a board with a match, which a random one may lack
        board.OpponentCollector->HighlightBestMove();
        ASSERT_FALSE(board.HintTiles.empty());
        Fight().TriggerConsumable(ItemWith(effect));
        ASSERT_TRUE(RunUntil([&] { return board.GameBoardInstance->IsInConsumable(); }));
        ASSERT_TRUE(RunUntil([&] { return !board.GameBoardInstance->IsInConsumable() && board.IsAtRest(); }));
        EXPECT_TRUE(board.HintTiles.empty());
        EXPECT_FALSE(board.ActiveHighlight && board.ActiveHighlight->ActiveSelf());
    }
}

// Here, auto play tags a teammate before it moves.
TEST_F(RoundsTest, HintDisappearsWithAutoPlay) {
    Enter(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    DropCollectionSystem& board = *DropCollectionSystem::TypedInstance();
    Lay({"F......", "EFFFWDL"});
    board.OpponentCollector->HighlightBestMove();
    ASSERT_FALSE(board.HintTiles.empty());
    Ours().CurrentCombatant->SetCurrentHealth(Ours().CurrentCombatant->HealthMax() / 5);
    Press("Auto");
    engine::Loop::RunFrames(10);
    ASSERT_TRUE(Ours().IsSwitching());
    EXPECT_TRUE(board.HintTiles.empty());
}

// ---- Taps that come too early ----

// The player picks up a block while a teammate is still being tagged in, and puts it back before the tag is over, or
// later.
TEST_F(RoundsTest, SpecialIsDisabledWhileABlockIsHeld) {
    StartGame();
    for (const int frames : {8, 60}) {
        SCOPED_TRACE(frames);
        EnterBattle();
        ASSERT_TRUE(RunUntil(IsPlayersMove));
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
        for (const auto& creature : Ours().Combatants) creature->SetCurrentSpecial(creature->SpecialRequired);
        Ours().CurrentCombatant->SetCurrentHealth(1);
        Theirs().CurrentCombatant->Attack = 1000;
        EndMove();
        ASSERT_TRUE(RunUntil([] { return Ours().CurrentCombatant->IsKnockedOut(); }));
        engine::Loop::RunFrames(120);
        Press("LeftTabButton0");
        ASSERT_TRUE(RunUntil(IsPlayersMove));
        Lay({"FWELDFW"});  // otherwise the third column may be empty
        Press("Column3");
        engine::Loop::RunFrames(frames);
        EXPECT_FALSE(Fight().Specials->CanActivateSpecial());
        Press("Cancel");
        engine::Loop::RunFrames(90);
        EXPECT_TRUE(Fight().Specials->CanActivateSpecial());
        Open<State::Map>();
    }
}

// The player puts back a block, tags a teammate and switches on auto play, all at once.
TEST_F(RoundsTest, AutoPlayMovesAfterATag) {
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

// The player switches auto play off again while it is tagging a teammate.
TEST_F(RoundsTest, SwitchingAutoPlayOffEnablesTheButtonsAgain) {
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

// Auto play wants to tag a teammate, but has to wait until the item has cleared and refilled the board.
TEST_F(RoundsTest, AutoPlayMovesAfterAnItemHasWorked) {
    Enter(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    const unsigned item = ItemWith(EffectType::ConsumableBoardClear);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentConsumableData>(item, 1);
    Ours().CurrentCombatant->SetCurrentHealth(Ours().CurrentCombatant->HealthMax() / 5);
    consumables::Use(item);
    Press("Auto");
    EXPECT_TRUE(RunUntil([] { return !Fight().TypedCombatFlow->WaitForPlayerCollectionProcess; }));
}

// Clearing the board charges the player's special, and auto play uses it in the same move.
TEST_F(RoundsTest, AutoPlayUsesTheSpecialThatAnItemHasCharged) {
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

// While new blocks are still coming, the player taps a column and then switches on auto play.
TEST_F(RoundsTest, AutoPlayMovesEvenIfATapIsPending) {
    Enter(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Lay({"FWELDFW"});
    Fight().InvokeRoundStartEvent(1);
    ASSERT_TRUE(DropCollectionSystem::TypedInstance()->IsFilling());
    DropCollectionSystem::TypedInstance()->GameBoardInstance->Columns[3]->InvokeTappedEvent();
    Press("Auto");
    EXPECT_TRUE(RunUntil([] { return !Fight().TypedCombatFlow->WaitForPlayerCollectionProcess; }));
}

// The special is tapped during a tag, and used after the tag. During the special, no teammate can be tagged.
TEST_F(RoundsTest, SwitchingAutoPlayOffDoesNotAllowTagsDuringASpecial) {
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

// During a tag, the player taps the special, uses an item and switches on auto play, all at once.
TEST_F(RoundsTest, AutoPlayDoesNotActDuringASpecial) {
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

// ---- Speed, the next round, and the end of the battle ----

TEST_F(RoundsTest, SpeedCanBeSwitchedOnBeforeTheFirstMove) {
    StartGame();
    engine::Finger::TapWhenPossible("Speed");
    EnterBattle();
    ASSERT_TRUE(RunUntil(IsPlayersMove));
    EXPECT_TRUE(Fight().SpeedUpToggle->IsOn() && Fight().SpeedUpEnable());
    EXPECT_EQ(engine::Clock::Scale(), 2);
}

// Players shouldn't wait for the enemies longer than they need for their own move.
TEST_F(RoundsTest, EnemyMovesAndTagsAreQuick) {
    Enter(1);
    DropCollectionSystem::TypedInstance()->ForceOpponentCollect = true;
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    for (const auto& team : {Fight().LeftTeam(), Fight().RightTeam()})
        for (const auto& creature : team->Combatants)
            creature->SetHealthMax(100'000), creature->SetCurrentHealth(100'000);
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

// Players can do nothing in this time, so it has to be short.
TEST_F(RoundsTest, NextRoundBeginsWithinFourSeconds) {
    Enter(2);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil([] { return !Theirs().CurrentCombatant->IsGoingKO; }));
    const double begun = engine::Clock::Now();
    ASSERT_TRUE(RunUntil([] { return Fight().CurrentRoundIndex == 1 && IsPlayersMove(); }));
    EXPECT_LT(engine::Clock::Now() - begun, 4);
    const auto& banner = dynamic_cast<const RoundsBanner&>(*Fight().RoundBanner);
    EXPECT_EQ(banner.RoundNumber->Sprite(), banner.RoundNumberSprites[1]) << "the banner shows the second round";
}

TEST_F(RoundsTest, LeaderAbilityWeakensNewEnemiesBeforeTheFirstMove) {
    player.user->UserTeamData.Teams = {{{1, 0, 2}}};
    Enter(2);
    const auto count_modifiers = [] {
        std::vector<size_t> counts;
        for (const auto& creature : Theirs().Combatants)
            counts.push_back(CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(creature.Get()).size());
        return counts;
    };
    const std::vector<size_t> before = count_modifiers();
    ASSERT_GT(before.at(0), 0u);
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil([] { return Fight().CurrentRoundIndex == 1 && IsPlayersMove(); }));
    EXPECT_EQ(count_modifiers(), before);
}

TEST_F(RoundsTest, AutoPlayStaysOnInTheNextBattle) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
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

TEST_F(RoundsTest, AutoPlayDisablesTheScreenSaverUntilTheBattleIsLeft) {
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

TEST_F(RoundsTest, AVictoryPaysEvenIfThePlayerLeavesBeforeTheServerReplies) {
    Enter(1);
    const auto coins = [] {
        return DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::SoftCurrency, 0);
    };
    const int before = coins();
    engine::SetNetworkReachable(false);
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil(&IsWon));
    StateManager::ChangeState<State::Map>();
    ASSERT_TRUE(RunUntil([] { return CombatSystemBase::IsNull(); }));
    engine::SetNetworkReachable(true);
    ASSERT_TRUE(RunUntil(&IsOnMap));
    engine::Loop::RunFrames(300);
    EXPECT_GT(coins(), before);
    ExpectServerInSync();
}

TEST_F(RoundsTest, BattleIsNotWonDuringAPause) {
    Enter(1);
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil([] { return !Theirs().CurrentCombatant->IsGoingKO; }));
    Fight().Pause();
    ASSERT_TRUE(Fight().Paused);
    engine::Loop::RunFrames(100);
    EXPECT_FALSE(Fight().TypedCombatFlow->IsOver);
    Fight().Unpause();
    EXPECT_TRUE(RunUntil(&IsWon));
}

TEST_F(RoundsTest, GameSpeedIsNormalAfterABattle) {
    Enter(1);
    const float step = engine::Clock::PhysicsStep();
    Fight().ToggleBattleSpeed(true);
    StateManager::ChangeState<State::Map>();
    ASSERT_TRUE(RunUntil(&IsOnMap));
    EXPECT_EQ(engine::Clock::Scale(), 1);
    EXPECT_EQ(engine::Clock::PhysicsStep(), step);

    EnterBattle();
    Fight().Pause();
    StateManager::ChangeState<State::Shop>();  // the market opens over the battle
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Shop>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(engine::Clock::Scale(), 1);
}

TEST_F(RoundsTest, PauseKeepsTheSpeed) {
    Enter(1);
    Press("Speed");
    EXPECT_EQ(engine::Clock::Scale(), 2);
    Fight().Pause();
    EXPECT_EQ(engine::Clock::Scale(), 0);
    Fight().Unpause();
    EXPECT_EQ(engine::Clock::Scale(), 2);
}

TEST_F(RoundsTest, ReviveIsNotPossibleWithoutGems) {
    Enter(1);
    DataLayer::Instance()->UserCurrencyData->HardCurrency = 0;
    KnockOut(Ours());
    EndMove();
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    engine::Loop::RunFrames(200);
    EXPECT_TRUE(IsLost());
    EXPECT_EQ(Fight().RevivesUsed, 0);
    Fight().LoseExitMap();
    EXPECT_TRUE(RunUntil(&IsOnMap));
}

TEST_F(RoundsTest, ReviveWithoutConnectionHappensWhenItIsBack) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    const int gems = Gems();
    KnockOut(Ours());
    EndMove();
    ASSERT_TRUE(RunUntil([] { return engine::Finger::CanTap(engine::Object::Find("Revive")); }));
    engine::SetNetworkReachable(false);
    Press("Revive");
    engine::Loop::RunFrames(3000);
    EXPECT_TRUE(IsLost());
    EXPECT_EQ(Gems(), gems);
    engine::SetNetworkReachable(true);
    EXPECT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_EQ(Gems(), gems - Global::GConfig->ReviveCost);
    EXPECT_EQ(Fight().RevivesUsed, 1);
}

TEST_F(RoundsTest, DefeatCanLeadToAnEarlierBattle) {
    StartGame();
    EnterBattle();
    ASSERT_TRUE(RunUntil(IsPlayersMove));
    BattlesDataTable& battles = *BattlesDataTable::Instance();
    const engine::TaskHandle loads = battles.LoadGroupForChapter(1);
    ASSERT_TRUE(RunUntil([&] { return !loads; }));
    Global::CConfig->LoseNodeRedirectCount = 4;
    for (const bool is_beginner : {true, false}) {
        DataLayer::Instance()->UserGameData->BattleProgressT1.SetBattleMedal(
            6, is_beginner ? MedalQuality::Incomplete : MedalQuality::Gold);
        for (const auto& [lost, beginners, others] : {std::tuple{4, 0, 4}, {9, 5, 7}, {14, 10, 10}}) {
            Fight().BattleData = battles.GetEntry(lost);
            ASSERT_TRUE(Fight().BattleData) << lost;
            EXPECT_EQ(Fight().EasierNode(), is_beginner ? beginners : others) << lost;
        }
    }
}

}  // namespace
}  // namespace game
