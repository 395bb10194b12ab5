/*
 * Skins and sound names of creatures are derived from their species here. For skins, a real object
 * gets a skeleton with a small clip set and a component whose text shows which skin was applied
 * last. The grade leads through the SkinLookup of the rarity to a skin number, and from there to a
 * skin of the clip set. Sound names need no object, just the species and its parent.
 */
#include "data/monsters/monster_looks.h"

#include "data/rules/rules_test.h"
#include "engine/anim/clip.h"
#include "engine/anim/skeleton.h"

using namespace game;
using namespace game::UtilityMethods;

namespace {

using CreatureLooks = RulesTest;

// Stands in for a visible part of the creature: applying a skin overwrites its sprite, which the
// test can read back as plain text.
class Model : public engine::Component {
public:
    std::string sprite = "a kitten";
    DESCRIBE(Model, fields(sprite))
};
REGISTER(Model)

}  // namespace

TEST_F(CreatureLooks, SkinFollowsTheGrade) {
    engine::ClipSet::Define("cat", R"({"skins": {"BASE": "a cat", "SKIN1": "a panther"}, "clips": {}})");
    ContentMonsterData& cat = AddSpecies(7, ContentRarity::Rare);
    auto& skins = MakeUpgrades().MonsterUpgradeData[ContentRarity::Rare].SkinLookup;
    skins[MonsterGrade::B] = 1;
    // The clip set defines no skin for number 3. Grade S therefore falls back to SKIN1, and
    // HasSkinForGrade reports false for it.
    skins[MonsterGrade::S] = 3;

    engine::Object* object = engine::Object::Create("Cat");
    object->Add<engine::Skeleton>()->SetClips("cat");
    Model* model = object->Add<Model>();
    const auto at = [&](MonsterGrade grade) {
        // Resetting the text first proves that the call below has written it, and that it isn't
        // left from the grade before.
        model->sprite = "a kitten";
        SetMonsterSkinByGrade(object, grade, cat);
        return model->sprite;
    };
    EXPECT_EQ(at(MonsterGrade::D), "a cat");
    EXPECT_EQ(at(MonsterGrade::B), "a panther");
    EXPECT_EQ(at(MonsterGrade::S), "a panther");  // the best skin that the model has
    EXPECT_TRUE(HasSkinForGrade(object, MonsterGrade::B, cat));
    EXPECT_FALSE(HasSkinForGrade(object, MonsterGrade::S, cat));
    cat.BaseGrade = MonsterGrade::D_Plus;  // skins count from the first grade of the species
    EXPECT_EQ(at(MonsterGrade::B), "a cat");

    // A null object must be accepted: nothing is applied.
    SetMonsterSkinByGrade(nullptr, MonsterGrade::B, cat);
    EXPECT_FALSE(HasSkinForGrade(nullptr, MonsterGrade::B, cat));
}

TEST_F(CreatureLooks, VariantsSoundLikeTheirParent) {
    ContentMonsterData& cat = AddSpecies(7);
    cat.MonsterID = "ember_cat";
    ContentMonsterData& variant = AddSpecies(8);
    variant.MonsterID = "frost_cat";
    // The name is "sfx_" plus the MonsterID of the parent, or the creature's own if the parent's
    // PID is 0 or unknown, like 99. An override wins over both and gets no prefix.
    EXPECT_EQ(GetMonsterSFXRoot(&variant), "sfx_frost_cat");
    variant.VariantParentPID = 7;
    EXPECT_EQ(GetMonsterSFXRoot(&variant), "sfx_ember_cat");
    variant.VariantParentPID = 99;
    EXPECT_EQ(GetMonsterSFXRoot(&variant), "sfx_frost_cat");
    variant.SFXRootOverride = "purr";
    EXPECT_EQ(GetMonsterSFXRoot(&variant), "purr");
    EXPECT_EQ(GetMonsterSFXRoot(nullptr), "");
}
