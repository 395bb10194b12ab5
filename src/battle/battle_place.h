#pragma once
// The land on which a battle is fought, and before which it is chosen: each part of a chapter has its own.

#include <string>

#include "engine/core/task.h"
#include "engine/scene/reference.h"

namespace game {

struct SubchapterData;

const SubchapterData* FindPartOfChapter(int act, int chapter, int part);  // parts from 1 on; null: there is none

// Puts that land on the stage, in place of what stands there. What can't be loaded leaves it as it is.
engine::Routine ShowPlace(engine::Ref<engine::Object> stage, std::string asset, std::string bundle);

}  // namespace game
