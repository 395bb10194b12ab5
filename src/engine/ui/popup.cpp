#include "engine/ui/popup.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "engine/anim/motion.h"
#include "engine/core/clock.h"
#include "engine/ui/clear_of.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/input.h"

namespace engine {
namespace {

// In real time, because pop-ups also open while the game is paused.
constexpr Motion::Entrance kVeil{.from = {}, .seconds = 0.2f, .real_time = true};
constexpr Motion::Entrance kPanel{.from = {}, .scale = 0.88f, .seconds = 0.34f, .real_time = true};

// Returns where the panel's `ClearOfFinger` things lie in the pop-up once it has opened, enlarged by `distance` on all
// sides. Leaves out those that the panel can't bring under the finger by moving up or down.
std::vector<Rect> PlacesInLine(Vec2 finger, const Popup& popup, const Object& panel, float distance) {
    std::vector<Rect> places;
    for (const ClearOfFinger* thing : panel.GetAllInChildren<ClearOfFinger>()) {
        const Rect own = thing->GetRect()->Area();
        Rect place{own.x - distance, own.y - distance, own.width + 2 * distance, own.height + 2 * distance};
        for (const Object* part = thing->GetObject(); part != popup.GetObject(); part = part->Parent()) {
            place.x += part->LocalPosition().x;
            place.y += part->LocalPosition().y;
        }
        if (place.x < finger.x && finger.x < place.Right()) places.push_back(place);
    }
    return places;
}

// Returns the shortest way up or down that leaves none of the places under the finger, or nothing if there is no room.
std::optional<float> FindWay(const std::vector<Rect>& places, float finger, float most_down, float most_up) {
    constexpr float kClearance = 1;
    std::vector<float> ways = {0};
    for (const Rect& place : places)
        for (const float way : {finger - place.y + kClearance, finger - place.Top() - kClearance})
            if (way >= most_down && way <= most_up) ways.push_back(way);
    std::ranges::stable_sort(ways, {}, [](float way) { return std::abs(way); });
    const auto found = std::ranges::find_if(ways, [&](float way) {
        return std::ranges::none_of(
            places, [&](const Rect& place) { return place.y + way < finger && finger < place.Top() + way; });
    });
    return found == ways.end() ? std::nullopt : std::optional(*found);
}

}  // namespace

void Popup::OnEnable() {
    UiComponent::OnEnable();
    Appear();
}

void Popup::OnDisable() {
    UiComponent::OnDisable();
    closing_ = false;
    Raise(0);
}

void Popup::Appear() {
    closing_ = false;
    opened_at_ = Clock::RealNow();
    Motion::Arrive(this, kVeil);
    Motion::Arrive(panel_, kPanel);
}

void Popup::Open() {
    Deliberate::RenewAll(GetObject());  // an open pop-up may ask something else now, so its buttons count as new
    if (closing_)
        Appear();
    else
        GetObject()->SetActive(true);
}

Async<void> Popup::Close() {
    if (closing_ || !IsActiveAndEnabled()) co_return;
    closing_ = true;
    const Ref<Popup> self = this;
    Motion::Leave(panel_, kPanel);
    co_await Motion::Leave(this, kVeil);
    if (self && !self->IsActiveAndEnabled()) self->Closed.Raise();  // otherwise the pop-up was opened again
}

// ---- Clear of the finger ----

void Popup::AvoidFinger() {
    if (!panel_ || Input::double_tap_time <= 0 || !Input::HasPlayerJustActed()) return;
    constexpr float kFarOff = 104;  // units; in a 9:16 window, just beyond the reach of a double tap (see input.cpp)
    constexpr float kBeside = 8;
    const Vec2 finger = GetRect()->LocalPoint(Input::PointerPosition());
    const Room room = FindRoom();
    for (const float distance : {kFarOff, kBeside})
        if (const auto way = FindWay(PlacesInLine(finger, *this, *panel_, distance), finger.y, room.down - raised_,
                                     room.up - raised_))
            return Raise(raised_ + *way);
}

Popup::Room Popup::FindRoom() const {
    constexpr float kEdge = 20;  // the panel's close button sticks out a little
    const Rect screen = GetRect()->Area(), panel = RectTransform::Of(panel_)->Area();
    const float rests_at = panel_->LocalPosition().y - raised_;
    return {std::min(screen.y + kEdge - rests_at - panel.y, 0.0f),
            std::max(screen.Top() - kEdge - rests_at - panel.Top(), 0.0f)};
}

void Popup::Raise(float height) {
    RectTransform* panel = RectTransform::Of(panel_);
    if (!panel || height == raised_) return;
    panel->SetAnchoredPosition(panel->AnchoredPosition() + Vec2{0, height - raised_});
    raised_ = height;
}

// The panel may have grown since it was moved, and must still fit on the screen.
void Popup::AfterLayout() {
    if (raised_ == 0 || !panel_) return;
    const Room room = FindRoom();
    Raise(std::clamp(raised_, room.down, room.up));
}

bool Popup::HasArrived() const {
    return IsActiveAndEnabled() && !closing_ && Clock::RealNow() >= opened_at_ + kPanel.seconds;
}

}  // namespace engine
