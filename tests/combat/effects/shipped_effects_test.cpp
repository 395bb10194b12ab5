// The effects of creatures, runes and consumables in the content: each does something in a fight, and runes do what
// their descriptions say.

#include "board/system/drop_collection_system.h"
#include "combat/combat_test.h"
#include "combat/effects/sparring.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/rune_effect.h"
#include "data/rules/battle_rules.h"

namespace game {

// Each test gets a fresh fight and board, but the checks inside one test share them. Acts
// therefore wipes what earlier effects left behind before it tries the next one. It looks for
// signs of action in two places: the text that each combatant has heard, and the block chances and
// multipliers of the board.
class ShippedEffectsTest : public CombatTest {
protected:
    using Phase = ModifierLifetimePhase;

    void SetUp() override {
        CombatTest::SetUp();
        fight.emplace();
        board = engine::Object::Create("Board")->Add<DropCollectionSystem>();
    }

    // Adds the effect, and returns whether it acts within 200 turns.
    bool Acts(EffectType effect, int level) {
        auto& resolver = *CombatEffectResolver::Instance();
        std::vector<SparringPartner*> all;
        for (const Sparring::Team& team : {fight->friends, fight->enemies})
            all.insert(all.end(), team.begin(), team.end());
        // Both teams are wiped, since an effect can land on either side. Text left in heard by an
        // earlier call would make the search below succeed for an effect that does nothing.
        for (SparringPartner* combatant : all) {
            resolver.ClearLifetimeModifiers(combatant, Phase::Invalid, true, false);
            combatant->heard.clear();
        }
        // The board holds modifiers of its own, so it needs the same clearing as the combatants.
        // Chances and multipliers are reset as well because the checks below compare them with
        // zero, and a leftover would count as action.
        resolver.ClearLifetimeModifiers(board, Phase::Invalid, true, false);
        board->ResetBlockModifiers();
        board->ResetBlockChances();

        Sparring::Add(effect, level);
        // The loop ends at the first sign of action, so only an effect that stays silent runs
        // through all 200 turns. The signs are checked after the phases, which means that even an
        // effect that acts when added goes through one turn.
        for (int turn = 0; turn < 200; ++turn) {
            for (SparringPartner* combatant : all)
                for (Phase phase : {Phase::TurnStart, Phase::OnHit, Phase::TurnEnd}) Sparring::Turn(combatant, phase);
            // The board is no combatant, so the turns above do not reach its modifiers. Its two
            // phases have to be run separately for effects that change block boosts or block
            // chances.
            for (Phase phase : {Phase::CollectionProcess, Phase::CollectionSpawn})
                resolver.ExecuteLifetimePhaseReapplication(board, phase);
            for (SparringPartner* combatant : all)
                if (combatant->heard.find("at once") != std::string::npos ||
                    combatant->heard.find("again") != std::string::npos)
                    return true;
            for (float chance : board->BlockChanceModifiers)
                if (chance > 0) return true;
            // One sum covers all five elements. This relies on the multipliers adding up to no
            // more than zero after the reset; otherwise every effect would seem to act.
            if (board->FireBlockEffectMultiplier + board->WaterBlockEffectMultiplier +
                    board->EarthBlockEffectMultiplier + board->LightBlockEffectMultiplier +
                    board->DarkBlockEffectMultiplier >
                0)
                return true;
        }
        return false;
    }

    // Optional, so that the fight can be built in SetUp after the base class has finished its own,
    // and not together with the fixture.
    std::optional<Sparring> fight;
    DropCollectionSystem* board;
};

TEST_F(ShippedEffectsTest, SpecialAndAbilityOfEveryCreatureHaveAnEffect) {
    // Each name is tried at both grades, 0 and 9, so an effect whose strength comes to nothing at
    // the low end fails here even if it works at the high end.
    for (const auto& [pid, monster] : ContentLayer::GetTableContents<ContentMonsterData>())
        for (const std::string& name : {monster->SpecialID, monster->AbilityID})
            for (const int grade : {0, 9})
                EXPECT_TRUE(Acts(engine::ParseEnum(name, EffectType::Invalid), grade))
                    << monster->MonsterID << " gets no effect from " << name;
}

TEST_F(ShippedEffectsTest, RunesHaveAnEffectOnlyWhenTheyAreWorn) {
    for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>()) {
        // Runes without AddEffectAtCombatStart act as part of a special.
        const EffectType effect = rune->AddEffectAtCombatStart ? rune->_EffectType : EffectType::SpecialDamageOne;
        // A zero in rune_1 means that no rune is worn. It must be set for each rune, because the
        // previous round of the loop leaves its own pid there.
        fight->friends[0]->MonsterData->InitData->rune_1 = 0u;
        fight->enemies[0]->damages.clear();
        const bool acts = Acts(effect, int(rune->Rarity));
        // A rune that adds its effect at combat start must do nothing while it is not worn. For
        // the others the effect tried is SpecialDamageOne, which acts without any rune, so true is
        // expected.
        EXPECT_EQ(acts, !rune->AddEffectAtCombatStart) << rune->EffectName;
        const size_t without = fight->enemies[0]->damages.size();
        fight->friends[0]->MonsterData->InitData->rune_1 = pid;
        // Acts does not clear damages. Without this the second count would include the hits of the
        // first run and always look larger.
        fight->enemies[0]->damages.clear();
        EXPECT_TRUE(Acts(effect, int(rune->Rarity))) << rune->EffectName;
        // Since the special acts with or without the rune, acting proves nothing here. The rune
        // has to add at least one more entry to the damages of the enemy in front; a larger amount
        // in the same entry would not do.
        if (!rune->AddEffectAtCombatStart) EXPECT_GT(fight->enemies[0]->damages.size(), without) << rune->EffectName;
    }
}

// Measures in per cent what a rune adds for a creature on the field that wears it.
class RunePromisesTest : public ShippedEffectsTest {
protected:
    void SetUp() override {
        ShippedEffectsTest::SetUp();
        MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
        rules.Start(rules.LoadData());
        // Make and Strike read maximum levels and special strengths from this table, so loading
        // has to finish first. A fatal failure in SetUp keeps the test body from running.
        ASSERT_TRUE(RunUntil([&] { return rules.IsLoaded; }));
    }

    // The creature is given the highest level its grade allows, and its record starts without a
    // rune chosen here. The measuring methods set rune_1 later.
    std::shared_ptr<MonsterData> Make(const ContentMonsterData& species, MonsterGrade grade) {
        auto record = std::make_shared<MonsterInitData>();
        record->tid = species.PID;
        record->grd = int(grade);
        record->lvl = MonsterUpgradeDataTable::Instance()->GetMaxLevelForGrade(grade);
        return MonsterFactory::Instance()->GenerateMonsterData(record);
    }

    // Fields are copied from the data to the combatant, because changing MonsterData alone would
    // leave the old category, element and special cost in place. The large attack keeps rounding
    // out of the percentages: one point in 100000 is 0.001 per cent.
    void PutInFront(const std::shared_ptr<MonsterData>& monster) {
        SparringPartner& combatant = *fight->friends[0];
        combatant.MonsterData = monster;
        combatant.CombatantCategory = monster->Category;
        combatant.CombatantElement = monster->Element;
        combatant.SpecialRequired = monster->SpecialRequired;
        combatant.Attack = 100000;
        combatant.SetHealthMax(1000000);
    }

    // Uses the special, and returns the sum of damage and healing.
    double Strike() {
        SparringPartner &combatant = *fight->friends[0], &enemy = *fight->enemies[0];
        enemy.damages.clear();
        // Starting from 1 of 1000000 health leaves room for healing to show in full. The 1 is
        // taken off again when the sum is made.
        combatant.SetCurrentHealth(1);
        const MonsterData& monster = *combatant.MonsterData;
        Sparring::Add(monster.SpecialCombatEffect, MonsterUpgradeDataTable::Instance()->GetSpecialStrength(monster));
        double sum = combatant.CurrentHealth() - 1;
        for (const SparringPartner::Damage& damage : enemy.damages) sum += damage.amount;
        return sum;
    }

    // Compares two strikes of the same creature: 50000 without the rune and 60000 with it give
    // (60000 / 50000 - 1) * 100 = 20. The strike without the rune must not be zero. The rune stays
    // on afterwards, so the wearer still has it when the test asks for the promised value.
    double AddedToSpecial(unsigned rune) {
        const auto& record = fight->friends[0]->MonsterData->InitData;
        record->rune_1 = 0u;
        const double without = Strike();
        record->rune_1 = rune;
        return (Strike() / without - 1) * 100;
    }

    double AddedEachTurn(const ContentRuneData& rune) {
        SparringPartner& combatant = *fight->friends[0];
        auto& resolver = *CombatEffectResolver::Instance();
        // Modifiers of the rune measured before would add to this one, so combatant and board are
        // cleared and the special meter starts from zero.
        resolver.ClearLifetimeModifiers(&combatant, Phase::Invalid, true, false);
        resolver.ClearLifetimeModifiers(board, Phase::Invalid, true, false);
        board->ResetBlockChances();
        combatant.SetCurrentSpecial(0);
        combatant.MonsterData->InitData->rune_1 = rune.PID;
        Sparring::Add(rune._EffectType, int(rune.Rarity));
        Sparring::Turn(&combatant);
        resolver.ExecuteLifetimePhaseReapplication(board, Phase::CollectionSpawn);
        // Healing spawn runes are read from the chance of healing blocks, all others from the
        // chance of blocks in the wearer's own element.
        const BlockType block = rune._Type == RuneType::RuneHealingSpawn
                                    ? BlockType::Healing
                                    : UtilityMethods::GetBlockTypeFromElement(combatant.CombatantElement);
        // Charge and block chance are both fractions and are simply added, so one formula serves
        // both kinds of rune. A meter of 4 out of 40 gives 0.1, or 10 per cent. Without the cast,
        // a division of whole numbers would give 0.
        const double charge = double(combatant.CurrentSpecial()) / combatant.SpecialRequired;
        return (charge + board->BlockChanceModifiers[size_t(block)]) * 100;
    }
};

TEST_F(RunePromisesTest, RunesAddWhatTheirDescriptionsSay) {
    std::set<std::pair<RuneType, MonsterCategory>> tested;
    for (const auto& [species_pid, species] : ContentLayer::GetTableContents<ContentMonsterData>())
        for (const MonsterGrade grade : {MonsterGrade::D, MonsterGrade::B, MonsterGrade::A_Plus, MonsterGrade::S_Plus})
            for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>()) {
                const auto wearer = Make(*species, grade);
                PutInFront(wearer);
                const double added = rune->AddEffectAtCombatStart ? AddedEachTurn(*rune) : AddedToSpecial(pid);
                const RuneEffect promised = UtilityMethods::GetRuneEffect(*rune, wearer.get());
                const std::string label = species->MonsterID + ", " + std::string(engine::EnumName(grade)) + ", " +
                                          rune->Type + " " + std::to_string(int(rune->Rarity));
                // A promise rounded to a whole number can be off by 0.5, which this tolerance
                // admits.
                EXPECT_NEAR(promised.value, added, 0.51) << label;
                // No wearer gets more than the rune's description promises while no creature wears the rune.
                const RuneEffect alone = UtilityMethods::GetRuneEffect(*rune);
                // The affinity part counts only if the rune's affinity matches the creature's
                // category. With a value of 20 and an affinity of 5, the limit is 25.01 for a
                // match and 20.01 otherwise.
                EXPECT_LE(added, alone.value + (rune->_Affinty == species->Category ? alone.affinity : 0) + 0.01)
                    << label;
                tested.emplace(rune->_Type, species->Category);
            }
    // The set drops repeats from grades and rarities, leaving 4 * 4 = 16 pairs. It also catches
    // empty content tables, with which the loops would pass without testing anything.
    EXPECT_EQ(tested.size(), 16u) << "four kinds of runes, on four categories of creatures";
}

// The description of this special says: "The team sees more clearly."
TEST_F(ShippedEffectsTest, BetterAccuracyMakesUpForBlindness) {
    SparringPartner* combatant = fight->friends[0];
    // Whom an effect reaches depends on the active team, so Blind is added between two calls of
    // TakeTurns, and the better accuracy after the second.
    fight->TakeTurns();
    Sparring::Add(EffectType::Blind);
    fight->TakeTurns();
    const auto accuracy = [&] {
        // The reset makes each reading show the result of a single turn, not a sum over the turns
        // before.
        combatant->ResetModifiers();
        Sparring::Turn(combatant);
        return combatant->Accuracy;
    };
    EXPECT_EQ(accuracy(), 75);
    Sparring::Add(EffectType::SpecialDamageOneIncreaseAccuracyAll);
    EXPECT_EQ(accuracy(), 100);
}

TEST_F(ShippedEffectsTest, ConsumablesActImmediately) {
    for (const auto& [pid, consumable] : ContentLayer::GetTableContents<ContentConsumableData>()) {
        const CombatEffectData* effect = CombatEffectsDataTable::GetEffectData(consumable->CombatEffect);
        // Fatal, because the pointer is dereferenced on the next line.
        ASSERT_TRUE(effect) << consumable->AssociatedCombatEffect;
        if (effect->Modifiers.at(0).ScopeType == ModifierScope::DropCollection) continue;  // needs a real board
        fight->friends[0]->heard.clear();
        Sparring::Add(consumable->CombatEffect);
        // No turn is run after the effect is added, so only what happens on adding it can be
        // heard.
        EXPECT_NE(fight->friends[0]->heard.find("at once"), std::string::npos) << consumable->AssociatedCombatEffect;
    }
}

}  // namespace game
