#pragma once
// Skins and sounds of creatures. The skin changes with the grade; variants sound like the creature they derive from.

#include <memory>
#include <string>
#include <vector>

#include "content/types/vocabulary.h"

namespace engine {
class Object;
}

namespace game {

class ContentMonsterData;

namespace UtilityMethods {

// Sets the skin for the grade, or the best one below it that the model has.
void SetMonsterSkinByGrade(const engine::Object* monsterObject, MonsterGrade newGrade,
                           const ContentMonsterData& baseData);
bool HasSkinForGrade(const engine::Object* monsterObject, MonsterGrade newGrade, const ContentMonsterData& baseData);

// Returns what the names of a creature's sounds begin with: "sfx_ember_cat". Empty if `contentData` is null.
std::string GetMonsterSFXRoot(const ContentMonsterData* contentData);

}  // namespace UtilityMethods
}  // namespace game
