#include "engine/ui/input.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <vector>

#include "engine/anim/motion.h"
#include "engine/core/clock.h"
#include "engine/core/event.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/ui/control.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/event_system.h"
#include "engine/ui/gesture.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/text.h"

namespace engine::Input {
namespace {

struct Happening {
    enum class Kind { Move, Press, Release, Wheel, Key, Text, Wait } kind;
    Vec2 position{}, steps{};
    Key key{};
    std::string text{};
};
using Kind = Happening::Kind;

constexpr double kLongAgo = -1e9;

// A button that lay under the finger, and what stood on it.
struct Sight {
    Ref<Object> button;
    std::string path, words;
};

// Quick taps at one place, also those that didn't count.
struct Series {
    Vec2 position;
    double at = kLongAgo, counted_at = kLongAgo;  // the last one, and the last one that counted
    std::vector<Sight> known;                     // whom they may reach
    std::vector<Sight> around;                    // who lay close by when the last one counted
    Ref<Object> refuses;                          // whom they don't, and since when
    double refuses_since = 0;
};

struct State {
    std::deque<Happening> waiting;
    std::array<bool, size_t(Key::Count)> keys{};
    Vec2 position;
    bool down = false;

    Series series;
    double asked_at = kLongAgo, opened_at = kLongAgo, surprised_at = kLongAgo;
    bool hurries = false;  // something has just opened by itself, and the finger taps about without having rested since
    Vec2 pressed_at;
    bool is_meant = false;  // the next press
    bool counts = true;     // the present one
    Ref<Object> pressed;    // who is below it
    Ref<Object> last;       // who was below the last one that counted, and when
    double last_at = kLongAgo;
    bool is_double = false;  // the present one follows that at once
};

State& The() {
    static auto* state = new State;
    return *state;
}

// ---- One finger, one will ----

constexpr float kSamePlace = 0.25f, kMissed = 0.12f, kDragged = 0.1f;  // inches
constexpr double kRest = 1.75;   // double taps: so long a finger rests between two series, and an eye needs to see
constexpr double kSeen = 1.2;    // seconds until somebody who taps on has seen what is there
constexpr double kRead = 3;      // and until he has read what it costs
constexpr double kPause = 1.5;   // after which a finger isn't on its way from one tap to the next any more
constexpr double kAnswer = 0.5;  // seconds within which what was asked for opens

float Inches(Vec2 way) {
    return Length(way) / Device().pixels_per_inch;
}

bool IsDeliberate(const Object* button) {
    return button && button->Get<Deliberate>();
}

bool IsCostly(const Object* button) {
    return IsDeliberate(button) && button->Get<Deliberate>()->guards == Deliberate::Guard::Owned;
}

// What hears taps as gestures is one, too, if it says so: a column of the board.
Object* ButtonAt(Vec2 position) {
    Object* top = TopElementAt(position);
    Object* button = FindHandler<IClickHandler>(top);
    Object* bound = button ? nullptr : Gestures::FindBound(top);
    return IsDeliberate(bound) ? bound : button;
}

Sight See(Object* button) {
    const auto* control = button ? button->Get<Control>() : nullptr;
    const auto* words = control ? dynamic_cast<const engine::Text*>(control->Caption().Get()) : nullptr;
    return {button, button ? button->Path() : "", words ? words->Content() : ""};
}

std::vector<Sight> SeeAround(Vec2 position, float inches) {
    std::vector<Sight> all;
    for (int i = 0; i < 8; ++i) {
        const float angle = float(i) * kPi / 4;
        const Vec2 way = Vec2{std::cos(angle), std::sin(angle)} * (inches * Device().pixels_per_inch);
        if (Object* button = ButtonAt(position + way)) all.push_back(See(button));
    }
    return all;
}

Series Begin(Vec2 position, Object* button) {
    Series series{.known = {See(button)}};
    if (IsDeliberate(button)) return series;
    for (const Sight& near : SeeAround(position, kMissed))  // a button that was missed by a hair has been seen, too
        if (IsDeliberate(near.button.Get())) series.known.push_back(near);
    return series;
}

// To a small button beside the last one: it was there already, and the finger has moved.
bool HasGoneTo(const Series& series, Vec2 position, const Sight& sight) {
    return sight.button && Inches(position - series.position) >= kDragged &&
           std::ranges::any_of(series.around, [&](const Sight& near) {
               return near.button == sight.button && near.words == sight.words;
           });
}

// Where nothing is at stake, a copy will do: neighbouring pages have an arrow each.
bool Knows(const Series& series, const Sight& sight) {
    return std::ranges::any_of(series.known, [&](const Sight& known) {
        if (!IsDeliberate(sight.button.Get())) return known.path == sight.path;
        return known.button == sight.button && known.words == sight.words;
    });
}

// Whether a button takes taps that began elsewhere.
bool GivesIn(Series& series, Object* button, double now) {
    if (!button) return now - series.counted_at >= double_tap_time;
    const auto* mark = button->Get<Deliberate>();
    if (!mark) return now - std::max(series.counted_at, The().opened_at) >= kRest * double_tap_time;
    if (series.refuses != button) series.refuses_since = now;
    series.refuses = button;
    return mark->guards != Deliberate::Guard::Owned && now - series.refuses_since >= kSeen;
}

bool Counts(Vec2 position, Object* button) {
    const double now = Clock::RealNow(), rest = kRest * double_tap_time;
    Series& series = The().series;
    const Sight sight = See(button);
    const double surprised_at = The().surprised_at;  // a rest before that was for something else
    if (now - std::max(series.at, surprised_at) >= kPause || now - surprised_at >= kRead) The().hurries = false;
    if (now - series.at >= rest || Inches(position - series.position) >= kSamePlace ||
        HasGoneTo(series, position, sight))
        series = Begin(position, button);
    series.position = position;
    series.at = now;
    if (now - surprised_at < rest || (The().hurries && IsCostly(button))) return false;
    if (auto* mark = button ? button->Get<Deliberate>() : nullptr; mark && !mark->CanBeMeant()) {
        mark->Renew();  // nor does the second half of a double tap mean it
        return false;
    }
    if (!Knows(series, sight)) {
        if (!GivesIn(series, button, now)) return false;
        series.known.push_back(sight);
    }
    if (button) series.counted_at = now;  // one that nods isn't where it was for a moment
    series.around = SeeAround(position, kMissed);
    std::ranges::move(SeeAround(position, kSamePlace), std::back_inserter(series.around));
    return true;
}

// One moment, it says: with two little dips, also while the game is paused.
void Nod(const Ref<Object>& button) {
    static const std::string kind = "nod";
    const float unit = Length(RectTransform::Of(button.Get())->OnScreen().up);  // a board measures in tiles
    const float deep = Device().screen_size.y * 0.01f / std::max(unit, 0.01f);
    Motion::Tween(button, kind, Motion::Timing(0.4f, Ease::Linear).InRealTime(), [button, deep](float way) {
        const float dip = way < 1 ? deep * std::abs(std::sin(way * 2 * kPi)) * (1 - way / 2) : 0;
        if (button) button->SetPose(&kind, {.offset = {0, -dip}});
    });
}

void JudgePress(Vec2 position) {
    State& state = The();
    state.pressed_at = position;
    state.counts = true;
    state.pressed = nullptr;
    if (std::exchange(state.is_meant, false) || double_tap_time <= 0) return;
    Object* button = EventSystem::Current() ? ButtonAt(position) : nullptr;  // behind a curtain he sees none
    state.counts = Counts(position, button);
    state.pressed = button;
    if (!state.counts) return;
    const double before = std::exchange(state.last_at, Clock::RealNow());
    state.is_double = std::exchange(state.last, button) == button && state.last_at - before < double_tap_time;
}

void JudgeRelease(Vec2 position) {
    State& state = The();
    const Ref<Object> pressed = std::exchange(state.pressed, nullptr);
    if (Inches(position - state.pressed_at) >= kDragged)
        state.series = {};
    else if (!state.counts && pressed && (pressed->Get<Control>() || IsDeliberate(pressed.Get())))
        Nod(pressed);
}

void TakePointer(const Happening& now) {
    State& state = The();
    const bool was_down = state.down;
    state.position = now.position;
    if (now.kind == Kind::Press) state.down = true;
    if (now.kind == Kind::Release) state.down = false;
    if (state.down == was_down && (now.kind == Kind::Press || now.kind == Kind::Release)) return;

    EventSystem* events = EventSystem::Current();
    switch (now.kind) {
        case Kind::Press:
            JudgePress(now.position);
            if (events) events->Press(now.position);
            Gestures::TouchDown(now.position);
            break;
        case Kind::Release:
            JudgeRelease(now.position);
            if (events) events->Release(now.position);
            Gestures::TouchUp(now.position);
            The().is_double = false;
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
        The().keys[size_t(now.key)] = !events || !events->Focus();
        Answered();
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

bool PressCounts() {
    return The().counts;
}
bool IsDoubleTap() {
    return The().is_double;
}
bool IsAskedFor() {
    return Clock::RealNow() - The().asked_at < kAnswer;
}
bool IsSurprise() {
    return The().surprised_at == Clock::RealNow();
}
void Answered() {
    The().asked_at = Clock::RealNow();
}
void Mean() {
    The().is_meant = true;
}
void Opened(bool asked_for) {
    for (Sight& sight : The().series.known) sight.button = nullptr;
    The().series.around.clear();
    The().series.refuses = nullptr;
    The().opened_at = Clock::RealNow();
    if (IsDeliberate(The().pressed.Get())) The().counts = false;  // a finger on its way meant what was there before
    The().hurries = !asked_for;
    if (asked_for) return;
    The().surprised_at = The().opened_at;
    The().asked_at = kLongAgo;  // nor has he asked for what this leads to
}

bool WentDown(Key key) {
    return The().keys[size_t(key)];
}
bool IsToldToGoOn() {
    return WentDown(Key::Return) || WentDown(Key::Space);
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
