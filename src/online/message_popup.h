#pragma once
// Shows and hides messages and other pop-ups. Null, as in runs without scenes, is ignored.

#include "engine/scene/reference.h"

namespace game {

bool IsShown(const engine::Ref<engine::Object>& message);  // false while it is closing
void ShowMessage(const engine::Ref<engine::Object>& message, bool show = true);

}  // namespace game
