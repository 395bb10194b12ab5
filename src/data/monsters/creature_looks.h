#pragma once
// How a creature looks and sounds: it wears another skin when it has grown, and variants have the voice of the
// creature that they come from.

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

// The skin for the grade, or the best one below it that the model has.
void SetMonsterSkinByGrade(const engine::Object* monsterObject, MonsterGrade newGrade,
                           const ContentMonsterData& baseData);
bool HasSkinForGrade(const engine::Object* monsterObject, MonsterGrade newGrade, const ContentMonsterData& baseData);

// How the names of its sounds begin: "sfx_ember_cat". Empty for no creature.
std::string GetMonsterSFXRoot(const ContentMonsterData* contentData);

}  // namespace UtilityMethods
}  // namespace game
