/*
 * Creatures are built from stored records through MonsterFactory, and their ratings, combat
 * numbers and filter bits are compared with expected values. The fixture adds one species with tid
 * 7 and a record that refers to it. Tests change the species, the record, the upgrade data or the
 * user's teams in place and then generate again, so each result reflects the state at the moment
 * of the call. The last test needs no record: it asks the factory for pictures by enum value, with
 * the asset package opened first.
 */
#include "data/monsters/monster_factory.h"

#include "content/types/effect_type.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/filter_bits.h"
#include "data/rules/rules_test.h"
#include "engine/data/enums.h"
#include "engine/platform/files.h"
#include "engine/scene/bundle.h"

using namespace game;

namespace {

class MonsterFactoryTest : public RulesTest {
protected:
    MonsterFactoryTest() {
        MakeUpgrades();
        species.SpecialID = "SpecialHealAll";
        species.AtkSplit = 0.3f;
        species.HealthSplit = 0.5f;
        species.AbilitySplit = 0.2f;
        record->mid = 5;
        record->tid = 7;
        record->lvl = 5;
        record->grd = int(MonsterGrade::D);
    }
    // This has to stay a reference to the entry in the content: tests set RatingTweak or
    // IsConsumable through it, and the factory reads them there. The tid in the record must match
    // the 7 given here.
    ContentMonsterData& species = AddSpecies(7, ContentRarity::Rare, ElementType::Water);
    std::shared_ptr<MonsterInitData> record = std::make_shared<MonsterInitData>();
};

}  // namespace

// A rating that is passed in replaces the calculated one. The splits share it out: 101 * 0.3 =
// 30.3 ends as 151 attack and 101 * 0.5 = 50.5 as 757 health, about 5 and 15 times the share.
TEST_F(MonsterFactoryTest, StrengthFollowsFromRatingAndBoosts) {
    auto monster = MonsterFactory::Instance()->GenerateMonsterData(record, 101);
    EXPECT_EQ(monster->Rating, 101);
    EXPECT_EQ(monster->Attack, 151);
    EXPECT_EQ(monster->Health, 757);
    EXPECT_EQ(monster->SpecialCombatEffect, EffectType::SpecialHealAll);
    // The fixture names a special but no ability, so this effect stays Invalid.
    EXPECT_EQ(monster->AbilityCombatEffect, EffectType::Invalid);

    // Boosts are fractions: attack gains about 5 percent and health about 10, and the rating rises
    // from 101 to 111 although the same 101 is passed in.
    record->BoostAttack = 0.05f;
    record->BoostHealth = 0.1f;
    record->BoostAbility = 0.15f;
    monster = MonsterFactory::Instance()->GenerateMonsterData(record, 101);
    EXPECT_EQ(monster->Rating, 111);
    EXPECT_EQ(monster->Attack, 159);
    EXPECT_EQ(monster->Health, 832);
}

TEST_F(MonsterFactoryTest, RatingGrowsWithTheLevel) {
    MonsterRarityData& rare = MonsterUpgradeDataTable::Instance()->ConfigData.MonsterUpgradeData[ContentRarity::Rare];
    rare.LogOffest = 0;
    rare.BaseValues[MonsterGrade::D] = 20;
    rare.TotalValues[MonsterGrade::D] = 40;
    // The ratings fit 20 + 40 * log10(level), cut to a whole number: 20 + 0 at level 1, 47.96 at
    // level 5 and 20 + 40 at level 10.
    for (const auto& [level, rating] : {std::pair(1, 20), {5, 47}, {10, 60}}) {
        record->lvl = level;
        EXPECT_EQ(MonsterFactory::Instance()->GenerateMonsterData(record)->Rating, rating) << level;
    }
    // The loop has left the record at level 10, so the tweak gives 60 - 70 = -10. The overload for
    // a record returns that as it is, while the one for a species stops at 1.
    species.RatingTweak = -70;
    EXPECT_EQ(MonsterFactory::CalculateMonsterRating(*record), -10);
    EXPECT_EQ(MonsterFactory::CalculateMonsterRating(species, 10, MonsterGrade::D, false), 1);

    // No species has tid 8, so callers have to expect a null result.
    record->tid = 8;
    EXPECT_EQ(MonsterFactory::Instance()->GenerateMonsterData(record), nullptr);
}

TEST_F(MonsterFactoryTest, FilterBitsIncludeTheTeams) {
    using namespace UtilityMethods;
    species.IsConsumable = true;
    // The team holds the mid of the record, 5, and -1 marks an empty slot. The PvP data exists but
    // doesn't name this creature, so its bit must stay clear.
    user().UserTeamData.Teams = {{{5, -1, -1}}};
    data.PvPData = std::make_shared<UserPvPData>();
    auto monster = MonsterFactory::Instance()->GenerateMonsterData(record);
    EXPECT_TRUE(IsFilterElement(monster->FilterBits, ElementType::Water) && IsFilterTeam(monster->FilterBits));
    EXPECT_FALSE(IsFilterNonConsumable(monster->FilterBits) || (monster->FilterBits & GetPvPTeamBitAsFilter()));
    // With mid 0 the creature counts as non-consumable, even though its species is still marked as
    // consumable.
    record->mid = 0;
    EXPECT_TRUE(IsFilterNonConsumable(MonsterFactory::Instance()->GenerateMonsterData(record)->FilterBits));
}

// The names of these pictures are composed from the properties of a creature.
TEST_F(MonsterFactoryTest, EveryElementClassGradeAndRarityHasItsIcons) {
    ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
    const auto pictures = engine::Bundle::Open(ASSETS_FOLDER "/content/bundles/monster_thumbnails_atlas");
    MonsterFactory& factory = *MonsterFactory::Instance();
    // Checks the enum values from 0 up to last. Negative values and those above last are skipped,
    // and a failure prints the name of the value whose picture wasn't found.
    const auto up_to = [](auto last, const auto& check) {
        for (const auto kind : engine::EnumValues<decltype(last)>())
            if (int(kind) >= 0 && kind <= last) EXPECT_TRUE(check(kind)) << engine::EnumName(kind);
    };
    up_to(ElementType::Inert, [&](ElementType element) {
        return factory.GetMonsterElementIcon(element) && factory.GetMonsterCollectionItemElementSprite(element);
    });
    // Backgrounds are asked for up to Water, a different limit from the icons above, which go up
    // to Inert.
    up_to(ElementType::Water, [&](ElementType element) { return factory.GetMonsterElementBackground(element); });
    up_to(MonsterCategory::Spirit, [&](MonsterCategory category) {
        return factory.GetMonsterCategoryIcon(category, false) && factory.GetMonsterCategoryIcon(category, true);
    });
    up_to(MonsterClass::Boss, [&](MonsterClass kind) {
        return factory.GetMonsterClassIcon(kind) && factory.GetMonsterClassStatIcon(kind);
    });
    up_to(MonsterGrade::S_Plus, [&](MonsterGrade grade) {
        return factory.GetGradeIcon(grade) && factory.GetMonsterCardDefaultGradeBG(grade, false) &&
               factory.GetMonsterCardDefaultGradeBG(grade, true) && factory.GetGradeFrame(grade, false) &&
               factory.GetGradeFrame(grade, true);
    });
    up_to(ContentRarity::Mythical, [&](ContentRarity rarity) {
        // Picture names count from 1 while the enum starts at 0, so the rarity with value 0 uses
        // "rarity_1".
        const std::string number = std::to_string(int(rarity) + 1);
        return factory.GetTokenFrameByRarity(rarity) && factory.GetTokenBGByRarity(rarity) &&
               factory.GetMonsterCombatRarirtyIcon(rarity) && factory.GetAtlasSprite("rarity_" + number) &&
               factory.GetAtlasSprite("collection_frame_rarity_" + number) &&
               factory.GetAtlasSprite("collection_frame_item_rarity_" + number);
    });
    EXPECT_TRUE(factory.GetRarityIcon() && factory.GetRarityBGIcon());
}
