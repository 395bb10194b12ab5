#pragma once
// Lets the player pick up a creature, by holding it or by dragging it sideways. Other drags scroll the list around it.
// Belongs on a parent of the button: otherwise a drag would also count as a tap.

#include "engine/ui/pointer_events.h"
#include "monsters/tokens/token.h"

namespace game {

class TokenGrip final : public engine::Component, public engine::IDragHandler {
public:
    engine::Ref<ITokenSlot> Slot;  // holds the creature

    void OnPrepareDrag(const engine::PointerEventData& event) override;
    void OnBeginDrag(const engine::PointerEventData& event) override;
    void OnDrag(const engine::PointerEventData& event) override;
    void OnEndDrag(const engine::PointerEventData& event) override;

    void Update() override;
    void OnDisable() override;

    DESCRIBE(TokenGrip, base(engine::Component), fields(Slot))

private:
    bool CanLift() const;
    bool IsMeant(const engine::PointerEventData& event) const;  // false: the drag scrolls the list
    void Lift(bool lifted);
    void Drop();

    double held_since_ = 0;                       // 0: no finger is on it, or the drag has begun
    bool is_lifted_ = false, is_others_ = false;  // is_others_: the drag belongs to the list, which scrolls
    engine::Ref<ITokenBase> token_;               // null unless it is being carried
    engine::Vec2 finger_;
};

}  // namespace game
