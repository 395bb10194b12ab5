#pragma once
// Lets the player skip an animated presentation (see core/sequence.h) by tapping anywhere on this object, except on its
// buttons. For the background of a screen that shows something at length, such as an egg that hatches:
//
//   co_await Get<TapToHurry>()->Run(this, Show());

#include "engine/core/sequence.h"
#include "engine/ui/pointer_events.h"

namespace engine {

class TapToHurry final : public Component, public IClickHandler {
public:
    Sequence Run(Component* owner, Routine show) { return show_ = Sequence(owner, std::move(show)); }
    void OnClick(const PointerEventData&) override { show_.Hurry(); }

private:
    Sequence show_;

    DESCRIBE(TapToHurry, base(Component))
};

}  // namespace engine
