#include "engine/ui/popup.h"

#include "engine/anim/motion.h"
#include "engine/core/clock.h"
#include "engine/ui/deliberate.h"

namespace engine {
namespace {

// Also while the game is paused.
constexpr Motion::Entrance kVeil{.from = {}, .seconds = 0.2f, .real_time = true};
constexpr Motion::Entrance kPanel{.from = {}, .scale = 0.88f, .seconds = 0.34f, .real_time = true};

}  // namespace

void Popup::OnEnable() {
    UiComponent::OnEnable();
    Appear();
}

void Popup::Appear() {
    closing_ = false;
    opened_at_ = Clock::RealNow();
    Input::Opened();
    Motion::Arrive(this, kVeil);
    Motion::Arrive(panel_, kPanel);
}

void Popup::Open() {
    Input::Opened();  // one that is there already may ask something else now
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
    if (self && !self->IsActiveAndEnabled()) self->Closed.Raise();  // else it was opened again
}

bool Popup::HasArrived() const {
    return IsActiveAndEnabled() && !closing_ && Clock::RealNow() >= opened_at_ + kPanel.seconds;
}

}  // namespace engine
