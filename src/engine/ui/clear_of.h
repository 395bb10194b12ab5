#pragma once
// Components that keep an element clear of something else.
//
// ClearOf is for a title in the middle of a window that has a button in its corner: with "ClearOf": "Close" the title
// ends before that button in every language. While the button is hidden, the title may use the whole width.

#include "engine/ui/ui_component.h"

namespace engine {

class ClearOf final : public UiComponent {
public:
    void SetOther(Object* other);  // a sibling of this object

    bool Arranges() const override { return true; }
    void ArrangeSelf(Axis axis) override;

private:
    Ref<Object> other_;

    DESCRIBE(ClearOf, base(UiComponent), stored(other_, "other"))
};

// For buttons of pop-ups that confirm a question or buy something. If the button would lie under the finger that has
// opened the pop-up, the panel moves higher or lower, if there is room. Otherwise a player who keeps tapping at one
// place, however slowly, could agree to something unseen.
class ClearOfFinger final : public UiComponent {
public:
    void OnDisable() override;
    void AfterLayout() override;

private:
    bool has_asked_ = false;  // AvoidFinger() was called since this was enabled

    DESCRIBE(ClearOfFinger, base(UiComponent))
};

}  // namespace engine
