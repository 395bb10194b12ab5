/*
 * Carries a token from one slot to another. GenerateToken makes the token and lets its source slot
 * listen for the outcome; DepositToken then looks for the slot under the finger and tries to hand
 * the token over. An attempt raises either the success or the failure event, and after it the
 * token leaves. Slots enter a shared list while they are enabled, and the search sees only those.
 * SelectedToken::Selected names the token being carried and is cleared before an outcome is
 * announced.
 */
#include "monsters/tokens/token.h"

#include <algorithm>

#include "engine/ui/canvas.h"
#include "monsters/tokens/slot_layout.h"

namespace game {

using engine::Object;
using engine::Rect;
using engine::RectTransform;
using engine::Vec2;

SYSTEM(TokenEventBroadcaster)

namespace {

std::vector<ITokenSlot*>& Slots() {
    // The list is never deleted, so slots that are disabled while the program shuts down can still
    // remove themselves from it.
    static auto* slots = new std::vector<ITokenSlot*>;
    return *slots;
}

Rect OnScreen(const RectTransform& rect) {
    const engine::Affine place = rect.OnScreen();
    const Rect area = rect.Area();
    // A mirrored object swaps its corners, so the smaller one becomes the origin: corners at x 80
    // and 20 give x 20 and width 60.
    const Vec2 low = place * Vec2{area.x, area.y}, high = place * Vec2{area.x + area.width, area.y + area.height};
    return {std::min(low.x, high.x), std::min(low.y, high.y), std::abs(high.x - low.x), std::abs(high.y - low.y)};
}

// Returns the part that is visible: tiles of a list also exist outside the list's window.
Rect InSight(const RectTransform& rect) {
    Rect seen = OnScreen(rect);
    for (const Object* above = rect.GetObject()->Parent(); above; above = above->Parent()) {
        const auto* window = above->Get<engine::Mask>() ? RectTransform::Of(above) : nullptr;
        if (!window) continue;
        // Each masked ancestor cuts the area down further. A tile from x 90 to 130 in a window
        // from 0 to 100 keeps a width of 10. A tile from 120 to 160 would get -20, which becomes 0
        // and marks it as out of sight.
        const Rect limit = OnScreen(*window);
        const Vec2 low{std::max(seen.x, limit.x), std::max(seen.y, limit.y)},
            high{std::min(seen.x + seen.width, limit.x + limit.width),
                 std::min(seen.y + seen.height, limit.y + limit.height)};
        seen = {low.x, low.y, std::max(high.x - low.x, 0.0f), std::max(high.y - low.y, 0.0f)};
    }
    return seen;
}

const RectTransform* AreaOf(const engine::Component& owner, const engine::Ref<RectTransform>& own) {
    // The area set for the purpose is preferred, then the owner's own. The result may be null, and
    // the callers check for that.
    return own ? own.Get() : owner.Get<RectTransform>();
}

}  // namespace

// ---- Tokens ----

ITokenSlot* ITokenBase::OriginatingSlot() const {
    return dynamic_cast<ITokenSlot*>(originating_slot_.Get());
}
void ITokenBase::SetOriginatingSlot(ITokenSlot* slot) {
    originating_slot_ = slot;
}

void ITokenBase::Initialise() {
    SelectedToken::Selected = this;
}

void ITokenBase::OnDestroy() {
    // A newer token may have been selected in the meantime, and its entry must stay.
    if (SelectedToken::Selected == this) SelectedToken::Selected = nullptr;
}

ITokenSlot* ITokenBase::DepositToken(Vec2 screenPosition) {
    ITokenSlot* slot = BoxcastForSlot(screenPosition);
    DepositTokenIntoSlot(slot);
    return slot;
}

// Returns the slot nearest to the finger, or null. The slot must touch an area around the finger that is half as wide
// and half as high as the token.
ITokenSlot* ITokenBase::BoxcastForSlot(Vec2 screenPosition) const {
    const RectTransform* own = AreaOf(*this, ReferenceCollider);
    // A quarter of the token's size reaches out on each side of the finger, which makes half the
    // size in all. For a token 80 wide that is 20, so a slot 100 wide with its centre at x 200 is
    // hit from 130 to 270.
    const Vec2 half = own ? OnScreen(*own).Size() * 0.25f : Vec2();
    ITokenSlot* nearest = nullptr;
    float least = 0;
    for (ITokenSlot* slot : Slots()) {
        const RectTransform* area = AreaOf(*slot, slot->Collider);
        if (!area) continue;
        const Rect room = InSight(*area);
        if (room.width <= 0 || room.height <= 0) continue;
        // The distance is measured to the centre of the part in sight, not of the whole slot.
        const Vec2 from = screenPosition - Vec2{room.x + room.width / 2, room.y + room.height / 2};
        if (std::abs(from.x) > room.width / 2 + half.x || std::abs(from.y) > room.height / 2 + half.y) continue;
        // At equal distance the slot that was enabled first stays the choice.
        if (nearest && Length(from) >= least) continue;
        nearest = slot;
        least = Length(from);
    }
    return nearest;
}

void ITokenBase::DepositTokenIntoSlot(ITokenSlot* slot) {
    // This comes before the events, so a slot that changes its look in response no longer finds a
    // carried token and does not bring its socket back.
    if (SelectedToken::Selected == this) SelectedToken::Selected = nullptr;
    // The handlers may destroy this token. The reference is then empty, and Leave is not called on
    // a dead object.
    const engine::Ref<ITokenBase> self = this;
    // The null test must come first, and CheckDepositInternal is asked only once all other tests
    // have passed. Dropping a token on the slot it came from counts as a failed deposit.
    const bool fits = slot && Valid && slot->Enabled && slot->CheckType(*this) && slot != OriginatingSlot() &&
                      CheckDepositInternal(*slot);
    if (fits) {
        // The order matters: the target's data is taken before the target is filled, and the event
        // lets the source slot become empty before PopulateSlot runs on the target.
        SuccessfulDepositEvent.Raise({slot, slot->GenerateTokenData()});
        slot->PopulateSlot(*this);
    } else {
        FailedDepositEvent.Raise({});
    }
    if (self) Leave(fits ? slot : nullptr);
}

void ITokenBase::CancelToken() {
    if (SelectedToken::Selected == this) SelectedToken::Selected = nullptr;
    const engine::Ref<ITokenBase> self = this;
    FailedDepositEvent.Raise({});
    if (self) Leave(nullptr);
}

// ---- Slots ----

void ITokenSlot::OnEnable() {
    Slots().push_back(this);
}
void ITokenSlot::OnDisable() {
    std::erase(Slots(), this);
}

void ITokenSlot::SetIsPopulated(bool populated) {
    // Listeners hear only real changes. The event is raised before the field is set, so a listener
    // that looks at the slot still finds the old value.
    if (populated == is_populated_) return;
    (populated ? SlotPopulatedEvent : SlotDepopulatedEvent).Raise(*this);
    is_populated_ = populated;
}

ITokenBase* ITokenSlot::GenerateToken(engine::Vec3 worldPosition, Object* parent) {
    ITokenBase* token = GenerateTokenInternal(worldPosition, parent);
    if (!token) return nullptr;
    // The source slot subscribes before Initialise makes the token the selected one, so it cannot
    // miss the outcome.
    token->FailedDepositEvent.Add(this, &ITokenSlot::HandleFailedTokenDeposit);
    token->SuccessfulDepositEvent.Add(this, &ITokenSlot::HandleSuccessfulTokenDeposit);
    token->Initialise();
    return token;
}

void ITokenSlot::InitialiseSlot(const std::shared_ptr<TokenData>& data) {
    if (Initialised) return;
    SetIsPopulated(true);
    InitialiseSlotInternal(data);
}

void ITokenSlot::PopulateSlot(ITokenBase& token) {
    SetIsPopulated(true);
    PopulateSlotInternal(token);
}

void ITokenSlot::HandleSuccessfulTokenDeposit(const TokenEventArgs& e) {
    // This runs on the slot that the token came from, which is now empty; the target is filled by
    // PopulateSlot.
    SetIsPopulated(false);
    HandleSuccessfulTokenDepositInternal(e);
}

}  // namespace game
