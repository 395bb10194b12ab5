#pragma once
// Which skin a creature's model has at each grade, and what the names of its sounds begin with.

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

// Returns what the names of a creature's sounds begin with: "sfx_tindersnap". Empty if `contentData` is null.
std::string GetMonsterSFXRoot(const ContentMonsterData* contentData);

}  // namespace UtilityMethods
}  // namespace game
