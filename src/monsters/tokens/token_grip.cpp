/*
 * Tells a pick-up from a scroll, and carries the token from one slot to another. OnPrepareDrag
 * starts a timer, Update lifts the creature once the timer has run long enough, and OnBeginDrag
 * decides for the whole gesture: either a token is generated and follows the finger, or the drag
 * goes to the ancestors. OnDrag and OnEndDrag rely on that decision, which is kept in
 * scrolls_list_ and token_.
 */
#include "monsters/tokens/token_grip.h"

#include "core/input_gate.h"
#include "engine/core/clock.h"
#include "engine/core/pose.h"
#include "engine/ui/input.h"
#include "engine/ui/scroll_view.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::IDragHandler;
using engine::PointerEventData;

REGISTER(TokenGrip)

namespace {

constexpr float kSecondsToLift = 0.24f;  // that a creature is held

}  // namespace

bool TokenGrip::CanLift() const {
    return Slot && Slot->CanGive();
}

void TokenGrip::Update() {
    if (held_since_ <= 0) return;
    // Polls the pointer, so that a press released without a drag also lets the creature down.
    if (!engine::Input::IsPointerDown()) {
        held_since_ = 0;
        Lift(false);
    } else if (!is_lifted_ && engine::Clock::RealNow() - held_since_ > kSecondsToLift && CanLift() &&
               EventSystemSingleton::PermitDrag()) {
        Lift(true);
    }
}

void TokenGrip::Lift(bool lifted) {
    // Stores the new state even when it returns. A repeated call changes nothing, so the sound
    // plays once per lift.
    if (lifted == std::exchange(is_lifted_, lifted)) return;
    GetObject()->SetPose(this, lifted ? engine::Pose{.scale = {1.08f, 1.08f}} : engine::Pose{});
    if (lifted) ZXAudioManager::PlayOneShot(SoundEvent::IconUp);
}

// A vertical list has no use for a drag to the side, nor, at its top, for one downwards. Both pick up the creature.
bool TokenGrip::IsPickUp(const PointerEventData& event) const {
    if (is_lifted_) return true;
    const engine::Vec2 way = event.position - event.press_position;
    if (std::abs(way.x) > std::abs(way.y)) return true;
    const engine::Object* list = GetObject()->Parent();
    while (list && !list->Get<engine::ScrollView>()) list = list->Parent();
    const auto* scroll = list ? list->Get<engine::ScrollView>() : nullptr;
    return !scroll || (way.y < 0 && scroll->NormalizedPosition().y > 0.999f);
}

void TokenGrip::OnPrepareDrag(const PointerEventData& event) {
    held_since_ = engine::Clock::RealNow();
    engine::PassToAncestors(this, &IDragHandler::OnPrepareDrag, event);
}

void TokenGrip::OnBeginDrag(const PointerEventData& event) {
    held_since_ = 0;
    if (CanLift() && IsPickUp(event)) {
        // Undone again below, but needed for the sound if the finger hasn't been held long enough
        // for Update to lift the creature.
        Lift(true);
        token_ = Slot->GenerateToken(GetObject()->Position(), nullptr);
    }
    Lift(false);
    scrolls_list_ = !token_;
    if (scrolls_list_) return engine::PassToAncestors(this, &IDragHandler::OnBeginDrag, event);
    TokenEventBroadcaster::Instance()->OnTokenGenerated({token_.Get(), Slot.Get()});
    token_->GrabbedBy(event.press_position);
    // Sets finger_ at once, so a release without further movement doesn't use the place where the
    // last drag ended.
    OnDrag(event);
}

void TokenGrip::OnDrag(const PointerEventData& event) {
    finger_ = event.position;
    if (scrolls_list_) return engine::PassToAncestors(this, &IDragHandler::OnDrag, event);
    if (token_) token_->Follow(event.position);
}

void TokenGrip::OnEndDrag(const PointerEventData& event) {
    if (scrolls_list_) return engine::PassToAncestors(this, &IDragHandler::OnEndDrag, event);
    Drop();
}

void TokenGrip::Drop() {
    const engine::Ref<ITokenBase> token = std::exchange(token_, nullptr);
    // A token that is no longer the selected one has been dealt with elsewhere and must not be
    // deposited again.
    if (!token || SelectedToken::Selected != token) return;
    ITokenSlot* slot = token->DepositToken(finger_);
    TokenEventBroadcaster::Instance()->OnTokenDeposited({token.Get(), slot});
    ZXAudioManager::PlayOneShot(SoundEvent::IconDown);
}

void TokenGrip::OnDisable() {
    held_since_ = 0;
    Lift(false);
}

}  // namespace game
