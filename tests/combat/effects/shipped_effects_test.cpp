// Every effect that creatures, runes and consumables have in the content does something in a fight.

#include "board/system/drop_collection_system.h"
#include "combat/combat_test.h"
#include "combat/effects/sparring.h"
#include "content/catalogue/creatures.h"
#include "content/catalogue/items.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/rune_effect.h"
#include "data/rules/battle_rules.h"

namespace game {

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
        for (SparringPartner* one : all) {
            resolver.ClearLifetimeModifiers(one, Phase::Invalid, true, false);
            one->heard.clear();
        }
        resolver.ClearLifetimeModifiers(board, Phase::Invalid, true, false);
        board->ResetBlockModifiers();
        board->ResetBlockChances();

        Sparring::Add(effect, level);
        for (int turn = 0; turn < 200; ++turn) {
            for (SparringPartner* one : all)
                for (Phase phase : {Phase::TurnStart, Phase::OnHit, Phase::TurnEnd}) Sparring::Turn(one, phase);
            for (Phase phase : {Phase::CollectionProcess, Phase::CollectionSpawn})
                resolver.ExecuteLifetimePhaseReapplication(board, phase);
            for (SparringPartner* one : all)
                if (one->heard.find("at once") != std::string::npos || one->heard.find("again") != std::string::npos)
                    return true;
            for (float chance : board->BlockChanceModifiers)
                if (chance > 0) return true;
            if (board->FireBlockEffectMultiplier + board->WaterBlockEffectMultiplier +
                    board->EarthBlockEffectMultiplier + board->LightBlockEffectMultiplier +
                    board->DarkBlockEffectMultiplier >
                0)
                return true;
        }
        return false;
    }

    std::optional<Sparring> fight;
    DropCollectionSystem* board;
};

TEST_F(ShippedEffectsTest, SpecialAndAbilityOfEveryCreatureAct) {
    for (const auto& [pid, creature] : ContentLayer::GetTableContents<ContentMonsterData>())
        for (const std::string& name : {creature->SpecialID, creature->AbilityID})
            for (const int grade : {0, 9})
                EXPECT_TRUE(Acts(engine::ParseEnum(name, EffectType::Invalid), grade))
                    << creature->MonsterID << ": " << name;
}

TEST_F(ShippedEffectsTest, RunesActOnlyForTheirWearer) {
    for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>()) {
        // Runes without AddEffectAtCombatStart act as part of a special.
        const EffectType effect = rune->AddEffectAtCombatStart ? rune->_EffectType : EffectType::SpecialDamageOne;
        fight->friends[0]->MonsterData->InitData->rune_1 = 0u;
        fight->enemies[0]->damages.clear();
        const bool acts = Acts(effect, int(rune->Rarity));
        EXPECT_EQ(acts, !rune->AddEffectAtCombatStart) << rune->EffectName;
        const size_t without = fight->enemies[0]->damages.size();
        fight->friends[0]->MonsterData->InitData->rune_1 = pid;
        fight->enemies[0]->damages.clear();
        EXPECT_TRUE(Acts(effect, int(rune->Rarity))) << rune->EffectName;
        if (!rune->AddEffectAtCombatStart) EXPECT_GT(fight->enemies[0]->damages.size(), without) << rune->EffectName;
    }
}

// Measures what a rune adds for a creature on the field that wears it, in per cent of the value without the rune.
class RunePromisesTest : public ShippedEffectsTest {
protected:
    void SetUp() override {
        ShippedEffectsTest::SetUp();
        MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
        rules.Start(rules.LoadData());
        ASSERT_TRUE(RunUntil([&] { return rules.IsLoaded; }));
    }

    std::shared_ptr<MonsterData> Make(const ContentMonsterData& species, MonsterGrade grade) {
        auto record = std::make_shared<MonsterInitData>();
        record->tid = species.PID;
        record->grd = int(grade);
        record->lvl = MonsterUpgradeDataTable::Instance()->GetMaxLevelForGrade(grade);
        return MonsterFactory::Instance()->GenerateMonsterData(record);
    }

    void PutInFront(const std::shared_ptr<MonsterData>& monster) {
        SparringPartner& one = *fight->friends[0];
        one.MonsterData = monster;
        one.CombatantCategory = monster->Category;
        one.CombatantElement = monster->Element;
        one.SpecialRequired = monster->SpecialRequired;
        one.Attack = 100000;
        one.SetHealthMax(1000000);
    }

    // Uses the special, and returns the sum of damage and healing.
    double Strike() {
        SparringPartner &one = *fight->friends[0], &enemy = *fight->enemies[0];
        enemy.damages.clear();
        one.SetCurrentHealth(1);
        const MonsterData& monster = *one.MonsterData;
        Sparring::Add(monster.SpecialCombatEffect, MonsterUpgradeDataTable::Instance()->GetSpecialStrength(monster));
        double sum = one.CurrentHealth() - 1;
        for (const SparringPartner::Damage& damage : enemy.damages) sum += damage.amount;
        return sum;
    }

    double AddedToSpecial(unsigned rune) {
        const auto& record = fight->friends[0]->MonsterData->InitData;
        record->rune_1 = 0u;
        const double without = Strike();
        record->rune_1 = rune;
        return (Strike() / without - 1) * 100;
    }

    double AddedEachTurn(const ContentRuneData& rune) {
        SparringPartner& one = *fight->friends[0];
        auto& resolver = *CombatEffectResolver::Instance();
        resolver.ClearLifetimeModifiers(&one, Phase::Invalid, true, false);
        resolver.ClearLifetimeModifiers(board, Phase::Invalid, true, false);
        board->ResetBlockChances();
        one.SetCurrentSpecial(0);
        one.MonsterData->InitData->rune_1 = rune.PID;
        Sparring::Add(rune._EffectType, int(rune.Rarity));
        Sparring::Turn(&one);
        resolver.ExecuteLifetimePhaseReapplication(board, Phase::CollectionSpawn);
        const BlockType block = rune._Type == RuneType::RuneHealingSpawn
                                    ? BlockType::Healing
                                    : UtilityMethods::GetBlockTypeFromElement(one.CombatantElement);
        return (double(one.CurrentSpecial()) / one.SpecialRequired + board->BlockChanceModifiers[size_t(block)]) * 100;
    }
};

TEST_F(RunePromisesTest, RunesAddWhatTheirDescriptionsSay) {
    std::set<std::pair<RuneType, MonsterCategory>> met;
    for (const auto& [species_pid, species] : ContentLayer::GetTableContents<ContentMonsterData>())
        for (const MonsterGrade grade : {MonsterGrade::D, MonsterGrade::B, MonsterGrade::A_Plus, MonsterGrade::S_Plus})
            for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>()) {
                const auto wearer = Make(*species, grade);
                PutInFront(wearer);
                const double added = rune->AddEffectAtCombatStart ? AddedEachTurn(*rune) : AddedToSpecial(pid);
                const RuneEffect said = UtilityMethods::GetRuneEffect(*rune, wearer.get());
                const std::string who = species->MonsterID + ", " + std::string(engine::EnumName(grade)) + ", " +
                                        rune->Type + " " + std::to_string(int(rune->Rarity));
                EXPECT_NEAR(said.value, added, 0.51) << who;
                // No creature gets more than the description of the rune alone says.
                const RuneEffect alone = UtilityMethods::GetRuneEffect(*rune);
                EXPECT_LE(added, alone.value + (rune->_Affinty == species->Category ? alone.affinity : 0) + 0.01)
                    << who;
                met.emplace(rune->_Type, species->Category);
            }
    EXPECT_EQ(met.size(), 16u) << "four kinds of runes, on four categories of creatures";
}

// The description of this special says: "The team sees more clearly."
TEST_F(ShippedEffectsTest, BetterAccuracyMakesUpForBlindness) {
    SparringPartner* one = fight->friends[0];
    fight->TakeTurns();
    Sparring::Add(EffectType::Blind);
    fight->TakeTurns();
    const auto accuracy = [&] {
        one->ResetModifiers();
        Sparring::Turn(one);
        return one->Accuracy;
    };
    EXPECT_EQ(accuracy(), 75);
    Sparring::Add(EffectType::SpecialDamageOneIncreaseAccuracyAll);
    EXPECT_EQ(accuracy(), 100);
}

TEST_F(ShippedEffectsTest, ConsumablesActImmediately) {
    for (const auto& [pid, thing] : ContentLayer::GetTableContents<ContentConsumableData>()) {
        const CombatEffectData* effect = CombatEffectsDataTable::GetEffectData(thing->CombatEffect);
        ASSERT_TRUE(effect) << thing->AssociatedCombatEffect;
        if (effect->Modifiers.at(0).ScopeType == ModifierScope::DropCollection) continue;  // needs a real board
        fight->friends[0]->heard.clear();
        Sparring::Add(thing->CombatEffect);
        EXPECT_NE(fight->friends[0]->heard.find("at once"), std::string::npos) << thing->AssociatedCombatEffect;
    }
}

}  // namespace game
