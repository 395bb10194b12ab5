/*
 * Finds the object's rectangle on first use, adds a missing one, and remembers it.
 */
#include "engine/ui/ui_component.h"

namespace engine {

RectTransform* UiComponent::GetRect() const {
    if (!rect_) rect_ = RectTransform::Of(GetObject());
    if (!rect_) rect_ = GetObject()->Add<RectTransform>();
    return rect_;
}

}  // namespace engine
