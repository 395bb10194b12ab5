#pragma once
// The landscape behind a battle and behind the page where it is chosen. Each part of a chapter has its own.

#include <string>

#include "engine/core/task.h"
#include "engine/scene/reference.h"

namespace game {

struct SubchapterData;

const SubchapterData* FindPartOfChapter(int act, int chapter, int part);  // part: from 1; null if there is none

// Replaces everything on the stage with the landscape `asset`. If it can't be loaded, the stage stays as it is.
engine::Routine ShowPlace(engine::Ref<engine::Object> stage, std::string asset, std::string bundle);

}  // namespace game
