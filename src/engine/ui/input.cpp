#include "engine/ui/input.h"

#include <array>
#include <deque>

#include "engine/core/clock.h"
#include "engine/core/event.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/event_system.h"
#include "engine/ui/gesture.h"
#include "engine/ui/hit_test.h"

namespace engine::Input {
namespace {

struct Happening {
    enum class Kind { Move, Press, Release, Wheel, Key, Text, Wait } kind;
    Vec2 position{}, steps{};
    Key key{};
    std::string text{};
};
using Kind = Happening::Kind;

struct State {
    std::deque<Happening> waiting;
    std::array<bool, size_t(Key::Count)> keys{};
    Vec2 position;
    bool down = false;

    struct {
        Vec2 position;
        double at = 0;
        bool hit = false;  // a button, which may be gone by now
        Ref<Object> button;
    } last_tap;

    // Quick ones at the same place, also those that didn't count.
    struct {
        Vec2 position;
        double at = 0;  // the last one
        bool hit = false;
        Ref<Object> button;   // the first that was hit
        bool strays = false;  // another one has been hit since
    } series;
};

State& The() {
    static auto* state = new State;
    return *state;
}

// Whether a tap follows another one so soon and so near that nobody has looked what is there now.
bool Follows(Vec2 position, Vec2 previous, double at) {
    constexpr float near = 0.25f;  // inches
    return Clock::RealNow() - at < double_tap_time && Length(position - previous) < near * Device().pixels_per_inch;
}

// Whether the finger has been tapping here since there was another button.
bool HasStrayed(Vec2 position, Object* button) {
    auto& series = The().series;
    if (!Follows(position, series.position, series.at)) series = {};
    if (button) {
        if (!series.hit) series.button = button;
        series.hit = true;
        series.strays |= !series.button || series.button != button;
    }
    series.position = position;
    series.at = Clock::RealNow();
    return series.strays;
}

// Whether a press is the second half of a double tap whose first half has changed what is there. What costs something
// isn't for the third or the tenth tap either.
bool IsLeftOver(Vec2 position) {
    Object* button = FindHandler<IClickHandler>(TopElementAt(position));
    const bool strays = HasStrayed(position, button);
    auto& last = The().last_tap;
    if (last.hit && Follows(position, last.position, last.at) && (!last.button || last.button != button)) return true;
    if (strays && button && button->Get<Deliberate>()) return true;
    last = {position, Clock::RealNow(), button != nullptr, button};
    return false;
}

void TakePointer(const Happening& now) {
    State& state = The();
    const bool was_down = state.down;
    state.position = now.position;
    if (now.kind == Kind::Press && !was_down && double_tap_time > 0 && IsLeftOver(now.position)) return;
    if (now.kind == Kind::Press) state.down = true;
    if (now.kind == Kind::Release) state.down = false;
    if (state.down == was_down && (now.kind == Kind::Press || now.kind == Kind::Release)) return;

    EventSystem* events = EventSystem::Current();
    switch (now.kind) {
        case Kind::Press:
            if (events) events->Press(now.position);
            Gestures::TouchDown(now.position);
            break;
        case Kind::Release:
            if (events) events->Release(now.position);
            Gestures::TouchUp(now.position);
            break;
        case Kind::Wheel:
            if (events) events->Wheel(now.position, now.steps);
            break;
        default:
            if (events) events->Move(now.position);
            Gestures::TouchMoved(now.position);
    }
}

void Take(const Happening& now) {
    EventSystem* events = EventSystem::Current();
    if (now.kind == Kind::Key) {
        The().keys[size_t(now.key)] = true;
        if (events) events->KeyDown(now.key);
    } else if (now.kind == Kind::Text) {
        if (events) events->Text(now.text);
    } else {
        TakePointer(now);
    }
}

void RunFrame() {
    State& state = The();
    state.keys.fill(false);
    while (!state.waiting.empty()) {
        const Happening now = std::move(state.waiting.front());
        state.waiting.pop_front();
        if (now.kind == Kind::Wait) break;
        try {
            Take(now);
        } catch (...) {
            event::LogFailure();
        }
        task::RunReady();
    }
    Gestures::Update();
}

const bool hooked = (Loop::On(Phase::Input, RunFrame), true);
const bool reset = Loop::OnReload([] {
    The() = {};
    Gestures::Reset();
});

}  // namespace

void Move(Vec2 position) {
    std::deque<Happening>& waiting = The().waiting;
    if (!waiting.empty() && waiting.back().kind == Kind::Move)
        waiting.back().position = position;  // a mouse reports far more often than we look
    else
        waiting.push_back({Kind::Move, position});
}
void Press(Vec2 position) {
    The().waiting.push_back({Kind::Press, position});
}
void Release(Vec2 position) {
    The().waiting.push_back({Kind::Release, position});
}
void Wheel(Vec2 position, Vec2 steps) {
    The().waiting.push_back({Kind::Wheel, position, steps});
}
void KeyDown(Key key) {
    The().waiting.push_back({.kind = Kind::Key, .key = key});
}
void Text(std::string text) {
    The().waiting.push_back({.kind = Kind::Text, .text = std::move(text)});
}
void WaitFrame() {
    The().waiting.push_back({Kind::Wait});
}

bool WentDown(Key key) {
    return The().keys[size_t(key)];
}
Vec2 PointerPosition() {
    return The().position;
}
bool IsPointerDown() {
    return The().down;
}
bool IsQuiet() {
    return The().waiting.empty();
}

}  // namespace engine::Input
