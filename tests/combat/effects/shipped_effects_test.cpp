// Whatever the content lets creatures, runes and consumables do really does something in a fight.

#include "board/system/drop_collection_system.h"
#include "combat/combat_test.h"
#include "combat/effects/sparring.h"
#include "content/catalogue/creatures.h"
#include "content/catalogue/items.h"

namespace game {

class ShippedEffectsTest : public CombatTest {
protected:
    using Phase = ModifierLifetimePhase;

    void SetUp() override {
        CombatTest::SetUp();
        fight.emplace();
        board = engine::Object::Create("Board")->Add<DropCollectionSystem>();
    }

    // Adds it, and lets a few turns pass.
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

TEST_F(ShippedEffectsTest, EveryCreatureHasASpecialAndAnAbility) {
    for (const auto& [pid, creature] : ContentLayer::GetTableContents<ContentMonsterData>())
        for (const std::string& name : {creature->SpecialID, creature->AbilityID})
            for (const int grade : {0, 9})
                EXPECT_TRUE(Acts(engine::ParseEnum(name, EffectType::Invalid), grade))
                    << creature->MonsterID << ": " << name;
}

TEST_F(ShippedEffectsTest, RunesActForTheirWearer) {
    for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>()) {
        // That kind acts inside of the specials.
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

// "The team sees more clearly."
TEST_F(ShippedEffectsTest, WhoSeesClearlyIsntBlind) {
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

TEST_F(ShippedEffectsTest, ConsumablesActAtOnce) {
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
