/*
 * Checks the numbers and texts that tell the player how much damage a move will do. Modifiers of
 * the blocks and the attack of the creature add up to CombatEffectSum, and the board turns its
 * state into texts for combo, cascade and damage. Sparring provides the creatures, while the
 * fixture supplies the localised strings and attaches the text objects, which the tests with texts
 * have to do before a move starts.
 */
#include "board/match/cascade_multiplier_fx.h"
#include "board/text_board.h"
#include "combat/effects/sparring.h"
#include "content/localisation/localisation_manager.h"
#include "engine/core/engine_test.h"

namespace game {

// A board with texts that show the progress of a move.
class FeedbackTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        // The combo text is put behind the number, giving "2x combo", whereas the attack text has
        // a place for its number, giving "200% attack".
        LocalisationManager::Instance()->CachedData["COMBAT_COMBO"] = {.ENGLISH = "x combo", .ID = "COMBAT_COMBO"};
        LocalisationManager::Instance()->CachedData["COMBAT_ATTACK"] = {.ENGLISH = "{0}% attack",
                                                                        .ID = "COMBAT_ATTACK"};
    }
    // Creates the texts as children of the board. The combo text must come first, because its
    // object also carries the cascade animator and the cascade effect, which in turn needs both
    // texts.
    static void AddTexts(DropGameBoard& board) {
        const auto text = [&](const char* name) {
            return engine::Object::Create(name, board.GetObject())->Add<engine::Text>();
        };
        board.ComboCounterText = text("Combo");
        board.CascadeMultiplierText = text("Cascade");
        board.DamagePercentageText = text("Damage");
        board.CascadeMultiplierAnimator = board.ComboCounterText->GetObject()->Add<engine::Animator>();
        board.DamagePercentageAnimator = board.DamagePercentageText->GetObject()->Add<engine::Animator>();
        board.CascadeFX = board.ComboCounterText->GetObject()->Add<CascadeMultiplierFX>();
        board.CascadeFX->ComboCounterText = board.ComboCounterText;
        board.CascadeFX->CascadeMultiplierText = board.CascadeMultiplierText;
    }
};

TEST_F(FeedbackTest, MatchedBlocksAddUpToTheDamage) {
    const Sparring fight;
    Sparring::Effects(R"({"EffectTypeName":"Orb_Fire","Modifiers":[
        {"Type":"OrbAttack","Scope":"self","Levels":[{"Value":5}]},
        {"Type":"OrbAttack","Scope":"self","Levels":[{"Value":10}],"Matches":[{"ModiferMatchType":"Element"}]},
        {"Type":"Heal","Scope":"self","Levels":[{"Value":90}]}]})");
    fight.friends[0]->CombatantElement = ElementType::Fire;
    fight.friends[0]->Attack = 130;
    TextBoard board("F F F F");
    const std::vector<DropBlock*> blocks = {board.At(0, 0), board.At(1, 0), board.At(2, 0), board.At(3, 0)};
    board.board->CalculateCombatModifierValues(blocks);
    // The 15 % are 5 % for any creature plus 10 % for one of the same element; the healing doesn't
    // count as damage. Each block is rounded before adding, so the sum is 116 and not 4 * 29.25 =
    // 117.
    EXPECT_EQ(board.board->CombatEffectSum, 4 * 29);  // each gives 15 % of 130, times 1.5: 29.25
    board.board->CombatEffectSum = 0;
    board.board->ResetSimulatedBoard(false);
    fight.friends[0]->CombatantElement = ElementType::Water;
    board.board->CalculateCombatModifierValues(blocks);
    // Without the matching element 5 % of 130 remain, times 1.5: 9.75. Rounded for each block this
    // gives 10, and 40 in all.
    EXPECT_EQ(board.board->CombatEffectSum, 4 * 10);
}

TEST_F(FeedbackTest, TheAnnouncedDamageEqualsTheNumberOverTheEnemy) {
    const Sparring fight;
    fight.friends[0]->Attack = 100;
    TextBoard board("F");
    AddTexts(*board.board);
    board.board->CombatEffectSum = 1;
    const auto announced = [&] {
        board.board->UpdateDamageMultiplierWithAttack();
        // Reads the number at the start of the text and ignores the words after it. A text without
        // a leading number would throw.
        return std::stoi(board.board->DamagePercentageText->Content());
    };
    EXPECT_EQ(announced(), 100);
    fight.friends[0]->BlockModifiersCollected = 10;
    // 100 split into three blows gives 33 each, and the text must show their sum of 99 rather than
    // the unsplit 100.
    EXPECT_EQ(announced(), 99) << "a big hit is three blows of 33";
}

TEST_F(FeedbackTest, TheTextsOfACascadeAppearAndDisappear) {
    const Sparring fight;
    Sparring::Effects(R"({"EffectTypeName":"Orb_Earth","Modifiers":[
        {"Type":"OrbAttack","Scope":"self","Levels":[{"Value":10}]}]})");
    fight.friends[0]->Attack = 130;
    TextBoard board(R"(
        . F .
        . W .
        . E .
        . E .
        W E W
        F L F
        E L E)");
    AddTexts(*board.board);
    // The three earth blocks in the middle column go first. The water block above them then drops
    // three rows to between the two others and completes a row, which is the second step of the
    // cascade. At last the fire block falls into the gap.
    board.board->ProcessMatches({board.At(1, 2)});
    board.board->Start(board.board->Collect());
    std::string more;
    // The text that begins with "+" is replaced later on, so its latest value is kept while the
    // conditions below are polled. The comma operator calls this in each poll before the real
    // condition is tested.
    const auto see_more = [&] {
        if (const std::string& text = board.board->DamagePercentageText->Content(); text.starts_with("+"))
            more = text.substr(0, 5);
    };
    ASSERT_TRUE(engine::Loop::RunUntil([&] { return see_more(), board.system->BoardComboCount == 2; }, 300));
    EXPECT_TRUE(
        engine::Loop::RunUntil([&] { return see_more(), board.board->ComboCounterText->Content() == "2x combo"; }, 60));
    EXPECT_EQ(board.board->CascadeMultiplierText->Content(), "200% attack");
    EXPECT_EQ(more, "+60% ");  // three blocks of 10 %, doubled by the cascade
    ASSERT_TRUE(engine::Loop::RunUntil([&] { return !board.board->IsCollecting; }, 300));
    EXPECT_EQ(board.Text(), "...\n...\n...\n...\n.F.\nFLF\nELE\n");
    // The texts outlast the collecting, so they get some time to disappear.
    engine::Loop::RunFrames(120);
    EXPECT_EQ(board.board->ComboCounterText->Content(), "");
    EXPECT_FALSE(board.board->DamagePercentageText->GetObject()->ActiveSelf());
}

}  // namespace game
