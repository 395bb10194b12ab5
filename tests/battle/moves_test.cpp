// The player's move in story battles: damage, hints, and specials.

#include "battle/story_battle_test.h"
#include "board/ai/drop_opponent_collector.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/consumables.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_currency_data.h"
#include "engine/anim/animated.h"

namespace game {
namespace {

class MovesTest : public StoryBattleTest {};

// The move puts a third fire block on two others, and a third water block on top. When the fire blocks are gone,
// the water block falls onto the two water blocks below them: two matches in one move.
TEST_F(MovesTest, CascadeAddsTheDamageThatIsShown) {
    Enter(1);
    {
        const CombatEffectResolver::EffectsOf ours(&Ours());
        CombatEffectResolver::Instance()->AddCombatEffect(EffectType::LeaderAbilityIncreaseFireBlockBoost, 9, 1, -1);
    }
    Lay({"F..F.W.", "FLDELDE", "WDELDEL", "WELDELD"});
    const DropGameBoard& board = *DropCollectionSystem::TypedInstance()->GameBoardInstance;
    const CombatantBase& combatant = *Ours().CurrentCombatant;
    Ours().CurrentCombatant->Ability = 0;  // so that no critical hit can add to the attack
    const float before = combatant.CalculateFinalAttack();
    Move({5, 3, 0});
    std::string said;
    ASSERT_TRUE(RunUntil([&] {
        if (board.DamagePercentageText->Content().starts_with("+")) said = board.DamagePercentageText->Content();
        return bool(Ours().AttackRoutine);
    }));
    EXPECT_EQ(board.CascadeMultiplierText->Content(), "Blocks count 150%");
    const float more = combatant.CalculateFinalAttack() - before;
    EXPECT_GT(more, 0);
    EXPECT_NEAR(std::stof(said), 100 * more / float(combatant.Attack), 3) << said;
}

// Hints and auto play weigh blocks as the enemy does, and the weakest enemies hardly care for other elements.
TEST_F(MovesTest, HintsAndAutoPlayFindMatchesAgainstTheWeakestOpponents) {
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

TEST_F(MovesTest, HintShowsTheBestMove) {
    Enter(1);
    DropCollectionSystem& board = *DropCollectionSystem::TypedInstance();
    Lay({".....FF", "F....EW", "F....DL", "LWLWLWL"});
    board.OpponentCollector->HighlightBestMove();
    EXPECT_EQ(board.OpponentCollector->BestMove, board.OpponentCollector->MoveList.BestFirst().front().Move);
    EXPECT_FALSE(board.HintTiles.empty());
}

TEST_F(MovesTest, HintDisappearsWhenAnItemChangesTheBoard) {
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
TEST_F(MovesTest, HintDisappearsWithAutoPlay) {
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

// A stunned creature that tried to use its special would only lose its turn.
TEST_F(MovesTest, SpecialIsOfferedOnlyToACreatureThatCanUseIt) {
    Enter(1);
    for (const auto& combatant : Theirs().Combatants) combatant->Attack = 0;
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

// The player picks up a block while a teammate is still being tagged in, and puts it back before the tag is over, or
// later.
TEST_F(MovesTest, SpecialIsDisabledWhileABlockIsHeld) {
    StartGame();
    for (const int frames : {8, 60}) {
        SCOPED_TRACE(frames);
        EnterBattle();
        ASSERT_TRUE(RunUntil(IsPlayersMove));
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
        for (const auto& combatant : Ours().Combatants) combatant->SetCurrentSpecial(combatant->SpecialRequired);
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
        RunUntilCalm();
        EXPECT_TRUE(Fight().Specials->CanActivateSpecial());
        Open<State::Map>();
    }
}

}  // namespace
}  // namespace game
