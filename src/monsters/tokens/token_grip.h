#pragma once
// By this a creature is picked up: held for a moment, or drawn aside, it comes along and lands where the finger lets
// go. Any other movement is left to the list that it stands in. It sits above the button: who drags doesn't tap.

#include "engine/ui/pointer_events.h"
#include "monsters/tokens/token.h"

namespace game {

class TokenGrip final : public engine::Component, public engine::IDragHandler {
public:
    engine::Ref<ITokenSlot> Slot;  // what stands here

    void OnPrepareDrag(const engine::PointerEventData& event) override;
    void OnBeginDrag(const engine::PointerEventData& event) override;
    void OnDrag(const engine::PointerEventData& event) override;
    void OnEndDrag(const engine::PointerEventData& event) override;

    void Update() override;
    void OnDisable() override;

    DESCRIBE(TokenGrip, base(engine::Component), fields(Slot))

private:
    bool CanLift() const;
    bool IsMeant(const engine::PointerEventData& event) const;  // rather than the list
    void Lift(bool lifted);
    void Drop();

    double held_since_ = 0;                       // 0: no finger is on it
    bool is_lifted_ = false, is_others_ = false;  // is_others_: the drag belongs to the list, which scrolls
    engine::Ref<ITokenBase> token_;               // on its way
    engine::Vec2 finger_;
};

}  // namespace game
