/*
 * Maps a grade to one of the named skins in a model's skeleton, and a species to the beginning of
 * its sound names. Setting a skin and testing for one share the same numbering, but only setting
 * accepts a lower skin.
 */
#include "data/monsters/monster_looks.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "engine/anim/skeleton.h"
#include "engine/base/text.h"
#include "engine/core/object.h"

namespace game::UtilityMethods {
namespace {

// Returns the number of the skin. Numbers below 1 stand for the look that the creature hatched with.
int SkinNumber(MonsterGrade grade, const ContentMonsterData& species) {
    // With a base grade of 2, index 3 gives skin 1, and index 2 gives 0, the first look.
    return MonsterUpgradeDataTable::Instance()->GetSkinIndexForGrade(grade, species.Rarity) - int(species.BaseGrade);
}

std::string SkinName(int number) {
    return "SKIN" + engine::ToText(number);
}
constexpr const char* kFirstSkin = "BASE";

}  // namespace

void SetMonsterSkinByGrade(const engine::Object* monsterObject, MonsterGrade newGrade,
                           const ContentMonsterData& baseData) {
    engine::Skeleton* skeleton = monsterObject ? monsterObject->Get<engine::Skeleton>() : nullptr;
    if (!skeleton) return;
    // If the model lacks SKIN3, the loop below tries SKIN2 next, and so on downwards.
    int number = SkinNumber(newGrade, baseData);
    if (number < 1) {
        skeleton->SetSkin(kFirstSkin);
        return;
    }
    while (number >= 0 && !skeleton->SetSkin(SkinName(number))) --number;
}

// Tests for exactly this skin, and also finds a skeleton in the object's children.
bool HasSkinForGrade(const engine::Object* monsterObject, MonsterGrade newGrade, const ContentMonsterData& baseData) {
    const engine::Skeleton* skeleton = monsterObject ? monsterObject->GetInChildren<engine::Skeleton>(true) : nullptr;
    const int number = SkinNumber(newGrade, baseData);
    return skeleton && skeleton->HasSkin(number < 1 ? kFirstSkin : SkinName(number));
}

std::string GetMonsterSFXRoot(const ContentMonsterData* contentData) {
    if (!contentData) return {};
    if (!contentData->SFXRootOverride.empty()) return contentData->SFXRootOverride;
    // -1 marks a species that isn't a variant. A variant shares its parent's sounds, or uses its
    // own id if the parent can't be found.
    const auto* parent = contentData->VariantParentPID == -1
                             ? nullptr
                             : ContentLayer::GetDataObject<ContentMonsterData>(unsigned(contentData->VariantParentPID));
    return "sfx_" + (parent ? parent : contentData)->MonsterID;
}

}  // namespace game::UtilityMethods
