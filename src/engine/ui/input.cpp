#include "engine/ui/input.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>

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
    enum class Kind { Move, Press, Release, Wheel, Key, Text, WindowReturn, Wait } kind;
    Vec2 position{}, steps{};
    Key key{};
    std::string text{};
};
using Kind = Happening::Kind;

constexpr double kLongAgo = -1e9;

// The taps of a finger that stays at one place.
struct Series {
    Vec2 place;
    double at = kLongAgo;     // time of the last tap
    double known = kLongAgo;  // the player has seen everything that was there before this time
    std::string taken_by;     // path of the button that took the last tap that counted
    int taken = 0;            // taps in a row that this button took
    Ref<Object> below;  // the button that lies there now, and since when; kLongAgo if it was there before the finger
    double below_since = kLongAgo;
};

struct State {
    std::deque<Happening> waiting;
    std::array<bool, size_t(Key::Count)> keys{};
    Vec2 position;
    bool down = false;

    Series series;
    double tapped_at = kLongAgo;   // time of the last press
    double handled_at = kLongAgo;  // when something last reacted to a tap, or a key was pressed
    double back_at = kLongAgo;     // when the player last came back to the window
    Vec2 pressed_at;
    int quick_presses = 0;  // quick presses in a row at one place, with the current one
    bool is_meant = false;  // the next press comes from a program, and counts
    bool counts = true;     // the current press may tap something
    Ref<Object> pressed;    // the button under the current press
    Ref<Object> last;       // the last button that a press was meant for, and when
    double last_at = kLongAgo;
    int in_a_row = 0;        // quick presses in a row, all on that button
    bool is_double = false;  // the current press isn't the first of those
};

State& InputState() {
    static auto* state = new State;
    return *state;
}

// ---- Which taps count: see deliberate.h ----

constexpr double kReactionTime = 0.2;  // seconds before anybody can react to a button that has just appeared
constexpr double kStoppingTime = 0.8;  // until a player who keeps tapping has seen the new button, and stopped
constexpr double kMinPause = 0.6;      // after a pause of this length, the player has stopped tapping
constexpr double kHabitTimeout = 1.5;  // after a pause of this length, the player is no longer used to tapping there
constexpr double kAnswerTime = 0.5;    // whatever opens within this time is the answer to a tap
constexpr float kSamePlaceRadius = 0.25f, kMinDrag = 0.1f, kEdge = 0.1f;  // inches

float Inches(Vec2 way) {
    return Length(way) / Device().pixels_per_inch;
}

const Deliberate* MarkOf(const Object* button) {
    return button ? button->Get<Deliberate>() : nullptr;
}

// Returns the button at a place. An object that hears taps as a gesture is one, too, if it has a Deliberate, such as a
// column of the board. Null: there is none, or something without a button covers it.
Object* ButtonAt(Vec2 position) {
    Object* top = EventSystem::Current() ? TopElementAt(position) : nullptr;
    Object* button = FindHandler<IClickHandler>(top);
    Object* bound = button ? nullptr : Gestures::FindBound(top);
    return MarkOf(bound) ? bound : button;
}

bool MayCost(const Object* button) {
    const Deliberate* mark = MarkOf(button);
    return mark && mark->guards == Deliberate::Guard::Owned;
}

std::string PathOf(const Object* button) {
    return button ? button->Path() : "";
}

// Notes a tap, and returns the seconds since the last tap at this place.
double NoteTap(Vec2 position, Object* button) {
    Series& series = InputState().series;
    const bool is_near = Inches(position - series.place) < kSamePlaceRadius;
    if (!is_near) series = {};
    // The finger has moved to this button, maybe from the one beside it. So the button was there before the finger.
    if (!is_near || ButtonAt(series.place) != button) {
        series.below = button;
        series.below_since = kLongAgo;
    }
    series.place = position;
    return Clock::RealNow() - std::exchange(series.at, Clock::RealNow());
}

// Returns whether the player can have meant this button: see deliberate.h.
bool CanBeMeant(Vec2 position, Object* button) {
    const double now = Clock::RealNow(), pause = NoteTap(position, button);
    if (!EventSystem::Current()) return false;  // no element gets taps now
    Series& series = InputState().series;
    if (pause >= kHabitTimeout) series.taken = 0;
    const bool taps_by_habit = series.taken > 1 && MayCost(button);
    if (pause >= kMinPause && !taps_by_habit) series.known = now;

    double there_since = series.below_since;
    if (const Deliberate* mark = MarkOf(button))
        there_since = std::max(there_since, mark->SeenSince());
    else if (PathOf(button) == series.taken_by)
        there_since = kLongAgo;  // not new: the last tap hit this button, too, such as an arrow that turns pages
    const double seen = now - there_since;
    const bool has_noticed = taps_by_habit ? std::min(seen, pause) >= kMinPause : seen >= kStoppingTime;
    return seen >= kReactionTime && (there_since < series.known || has_noticed);
}

// Returns whether this is the second half of a double click on a button that may cost something. A third quick tap
// counts again: the player wants more.
bool IsOtherHalf(Object* button) {
    State& state = InputState();
    const double before = std::exchange(state.last_at, Clock::RealNow());
    state.is_double = std::exchange(state.last, button) == button && state.last_at - before < double_tap_time;
    state.in_a_row = state.is_double ? state.in_a_row + 1 : 1;
    return state.in_a_row == 2 && MayCost(button);
}

// Returns whether this click, or the first half of the same double click, only brings the player back to the window.
// Buttons that cost nothing take it even so. If the window gets the focus from the mouse pointer alone, the player is
// back before the click, and the click counts.
bool OnlyComesBack(const Object* button) {
    const double reach = InputState().quick_presses > 1 ? double_tap_time : kReactionTime;
    return Clock::RealNow() - InputState().back_at < reach && MayCost(button);
}

// Notes that a tap counted: from now on the player knows this button, and what else is there.
void NoteCountedTap(const Object* button) {
    Series& series = InputState().series;
    const std::string path = PathOf(button);
    series.known = series.at;
    series.taken = path == series.taken_by ? series.taken + 1 : 1;
    series.taken_by = path;
}

// Returns whether a place is just beside the edge of a button. When a button pulses or nods, its edge leaves the finger
// for a moment; it mustn't count as new when it comes back.
bool IsAtEdgeOf(const Object* button, Vec2 place) {
    const RectTransform* rect = RectTransform::Of(button);
    if (!rect) return false;
    const Rect area = rect->Area();
    const Vec2 point = rect->LocalPoint(place), margin = area.Size() * 0.02f;
    const Vec2 inside = rect->ScreenPoint({std::clamp(point.x, area.x + margin.x, area.Right() - margin.x),
                                           std::clamp(point.y, area.y + margin.y, area.Top() - margin.y)});
    return Inches(inside - place) < kEdge && ButtonAt(inside) == button;
}

// Notes when another button appears below the finger. It may have existed for long, but covered by something else.
void LookBelowFinger() {
    Series& series = InputState().series;
    if (double_tap_time <= 0 || !EventSystem::Current()) return;
    const Ref<Object> button = ButtonAt(series.place);
    if (button.GetLife() == series.below.GetLife() || IsAtEdgeOf(series.below, series.place)) return;
    series.below = button;
    series.below_since = Clock::RealNow();
}

// Refuses a tap visibly, also while the game is paused: the button stretches down twice. Its upper edge stays in place.
void ShowRefusal(const Ref<Object>& button) {
    static const std::string kind = "nod";
    const RectTransform* rect = RectTransform::Of(button.Get());
    const Rect area = rect->Area();
    // In pixels, because units differ: on the board, one is a whole tile.
    const float height = area.height * Length(rect->OnScreen().up);
    const float deep = Device().screen_size.y * 0.008f / std::max(height, 1.0f);
    Motion::Tween(button, kind, Motion::Timing(0.4f, Ease::Linear).InRealTime(), [=](float way) {
        const float dip = way < 1 ? deep * std::abs(std::sin(way * 2 * kPi)) * (1 - way / 2) : 0;
        if (button) button->SetPose(&kind, {.scale = {1, 1 + dip}, .pivot = {area.Center().x, area.Top()}});
    });
}

void JudgePress(Vec2 position) {
    State& state = InputState();
    const bool is_quick =
        Clock::RealNow() - state.tapped_at < double_tap_time && Inches(position - state.pressed_at) < kSamePlaceRadius;
    state.quick_presses = is_quick ? state.quick_presses + 1 : 1;
    state.tapped_at = Clock::RealNow();
    state.pressed_at = position;
    state.counts = true;
    state.pressed = nullptr;
    if (std::exchange(state.is_meant, false) || double_tap_time <= 0) return;
    Object* button = ButtonAt(position);
    state.pressed = button;
    state.counts = CanBeMeant(position, button) && !OnlyComesBack(button) && !IsOtherHalf(button);
    if (state.counts) NoteCountedTap(button);
}

void JudgeRelease(Vec2 position) {
    State& state = InputState();
    const Ref<Object> pressed = std::exchange(state.pressed, nullptr);
    if (const auto* mark = MarkOf(pressed.Get()); mark && mark->SeenSince() >= state.series.at)
        state.counts = false;  // the button has changed since the press, which was meant for what was there before
    // The press itself has brought the player back, but the window reported that only afterwards.
    if (state.back_at >= state.tapped_at && MayCost(pressed.Get())) state.counts = false;
    if (Inches(position - state.pressed_at) >= kMinDrag)
        state.series = {};  // a drag ends the series of taps
    else if (!state.counts && pressed && (pressed->Get<Control>() || MarkOf(pressed.Get())))
        ShowRefusal(pressed);
}

void TakePointer(const Happening& happening) {
    State& state = InputState();
    const bool was_down = state.down;
    state.position = happening.position;
    if (happening.kind == Kind::Press) state.down = true;
    if (happening.kind == Kind::Release) state.down = false;
    if (state.down == was_down && (happening.kind == Kind::Press || happening.kind == Kind::Release)) return;

    EventSystem* events = EventSystem::Current();
    switch (happening.kind) {
        case Kind::Press:
            JudgePress(happening.position);
            if (events) events->Press(happening.position);
            Gestures::TouchDown(happening.position);
            break;
        case Kind::Release:
            JudgeRelease(happening.position);
            if (events) events->Release(happening.position);
            Gestures::TouchUp(happening.position);
            InputState().is_double = false;
            break;
        case Kind::Wheel:
            if (events) events->Wheel(happening.position, happening.steps);
            break;
        default:
            if (events) events->Move(happening.position);
            Gestures::TouchMoved(happening.position);
    }
}

void Take(const Happening& happening) {
    EventSystem* events = EventSystem::Current();
    if (happening.kind == Kind::Key) {
        InputState().quick_presses = 0;  // a key press ends a series of quick taps
        InputState().keys[size_t(happening.key)] = !events || !events->Focus();
        NoteTapHandled();
        if (events) events->KeyDown(happening.key);
    } else if (happening.kind == Kind::Text) {
        if (events) events->Text(happening.text);
    } else if (happening.kind == Kind::WindowReturn) {
        InputState().back_at = Clock::RealNow();
    } else {
        TakePointer(happening);
    }
}

void RunFrame() {
    State& state = InputState();
    state.keys.fill(false);
    LookBelowFinger();
    while (!state.waiting.empty()) {
        const Happening happening = std::move(state.waiting.front());
        state.waiting.pop_front();
        if (happening.kind == Kind::Wait) break;
        try {
            Take(happening);
        } catch (...) {
            event::LogFailure();
        }
        task::RunReady();
    }
    Gestures::Update();
}

const bool hooked = (Loop::On(Phase::Input, RunFrame), true);
const bool reset = Loop::OnReload([] {
    InputState() = {};
    Gestures::Reset();
});

}  // namespace

void Move(Vec2 position) {
    std::deque<Happening>& waiting = InputState().waiting;
    if (!waiting.empty() && waiting.back().kind == Kind::Move)
        waiting.back().position = position;  // a mouse reports far more often than once per frame
    else
        waiting.push_back({Kind::Move, position});
}
void Press(Vec2 position) {
    InputState().waiting.push_back({Kind::Press, position});
}
void Release(Vec2 position) {
    InputState().waiting.push_back({Kind::Release, position});
}
void Wheel(Vec2 position, Vec2 steps) {
    InputState().waiting.push_back({Kind::Wheel, position, steps});
}
void KeyDown(Key key) {
    InputState().waiting.push_back({.kind = Kind::Key, .key = key});
}
void Text(std::string text) {
    InputState().waiting.push_back({.kind = Kind::Text, .text = std::move(text)});
}
void NoteWindowReturn() {
    InputState().waiting.push_back({Kind::WindowReturn});
}
void WaitFrame() {
    InputState().waiting.push_back({Kind::Wait});
}

bool PressCounts() {
    return InputState().counts;
}
bool IsDoubleTap() {
    return InputState().is_double;
}
bool MayEndDoubleClick() {
    return InputState().quick_presses == 2;
}
bool HasPlayerJustActed() {
    return Clock::RealNow() - InputState().handled_at < kAnswerTime;
}
double PressedAt() {
    return InputState().tapped_at;
}
bool HasStoppedTapping(double pause) {
    return double_tap_time <= 0 || Clock::RealNow() - InputState().tapped_at >= pause;
}
void NoteTapHandled() {
    InputState().handled_at = Clock::RealNow();
}
void TrustNextPress() {
    InputState().is_meant = true;
}

bool WentDown(Key key) {
    return InputState().keys[size_t(key)];
}
bool WasConfirmPressed() {
    return WentDown(Key::Return) || WentDown(Key::Space);
}
Vec2 PointerPosition() {
    return InputState().position;
}
bool IsPointerDown() {
    return InputState().down;
}
bool HasPendingInput() {
    return !InputState().waiting.empty();
}

}  // namespace engine::Input
