#pragma once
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

}  // namespace engine
