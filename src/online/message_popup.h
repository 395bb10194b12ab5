#pragma once
// Shows and hides the messages of a template. One that isn't there, as in a run without scenes, is never shown.

#include "engine/scene/reference.h"

namespace game {

bool IsShown(const engine::Ref<engine::Object>& message);  // and not about to go
void ShowMessage(const engine::Ref<engine::Object>& message, bool show = true);

}  // namespace game
