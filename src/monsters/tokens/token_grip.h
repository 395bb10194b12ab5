#pragma once
// Lets the player drag a creature to another slot. A drag that could scroll the surrounding list scrolls it instead,
// unless the player has held the creature for a moment first.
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
    bool IsPickUp(const engine::PointerEventData& event) const;  // false: the drag scrolls the list
    void Lift(bool lifted);
    void Drop();

    double held_since_ = 0;  // real time; 0: no finger is on the creature, or the drag has begun
    bool is_lifted_ = false;
    bool scrolls_list_ = false;      // the current drag is passed on to the list
    engine::Ref<ITokenBase> token_;  // null unless the creature is being carried
    engine::Vec2 finger_;
};

}  // namespace game
