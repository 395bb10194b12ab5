#pragma once
// What keeps clear of something else.
//
// On a title in the middle of a window whose corner has a button: "ClearOf": "Close". Whatever language it is in, it ends
// before that button. While the button is hidden the title has all the room there is.

#include "engine/ui/ui_component.h"

namespace engine {

class ClearOf final : public UiComponent {
public:
    void SetOther(Object* other);  // beside it, in the same parent

    bool Arranges() const override { return true; }
    void ArrangeSelf(Axis axis) override;

private:
    Ref<Object> other_;

    DESCRIBE(ClearOf, base(UiComponent), stored(other_, "other"))
};

// On the "yes" of a question, and on all that can be bought. Where that would lie under the finger that asked, its pop-up
// opens higher or lower: whoever taps on and on at one place agrees to nothing, however slowly he taps.
class ClearOfFinger final : public UiComponent {
public:
    void OnDisable() override;
    void AfterLayout() override;

private:
    bool has_asked_ = false;  // the pop-up to make way

    DESCRIBE(ClearOfFinger, base(UiComponent))
};

}  // namespace engine
