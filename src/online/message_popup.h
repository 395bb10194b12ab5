#pragma once
// Shows and hides the messages of a template. Null messages, as in runs without scenes, are ignored.

#include "engine/scene/reference.h"

namespace game {

bool IsShown(const engine::Ref<engine::Object>& message);  // false while it is closing
void ShowMessage(const engine::Ref<engine::Object>& message, bool show = true);

}  // namespace game
