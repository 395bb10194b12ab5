/*
 * Taps through the game at random, then checks that going back leads home and that certain buttons
 * in pop-ups lie wholly on the screen. Walk opens the content and has StartAndWalk start the game
 * once; the walks are then divided among Walkers, each with a seed of its own. A Walker alternates
 * random steps forward with steps back, and waits after each tap or key press until the game has
 * settled. Faults travel up as plain text, one unindented line each with an indented line below,
 * and Walk counts them by that indentation.
 */
#include "walks.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "combat/system/combat_system_base.h"
#include "content/config/build_settings.h"
#include "copies.h"
#include "core/base/dispatcher.h"
#include "devtools/background_work.h"
#include "devtools/test_player.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/ui/clear_of.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "engine/ui/popup.h"
#include "engine/ui/scroll_view.h"
#include "navigation/state_manager.h"
#include "running.h"
#include "series.h"

using engine::Object;
using game::StateManager;
namespace State = game::State;

namespace trial {
namespace {

constexpr int kMinScreens = 4, kMaxScreens = 12;  // in a walk
// Steps back before a walk is reported as not leading home.
constexpr int kStepsHome = 16;
constexpr int kTapsOnScreen = 40;   // if these don't lead to another screen, the next step begins
constexpr int kWalksTogether = 20;  // walks of one player

// Waits until everything that a tap leads to is there.
void Settle() {
    // A tap may not have started its change yet. Without this pause, the condition below could
    // already hold and end the wait too early.
    Pause(0.35);
    Run([] { return !StateManager::IsChangingState() && !game::Dispatcher::Instance()->IsServerBusy(); });
    Pause(0.35);
}

bool IsFighting() {
    return StateManager::IsState<State::Battle>() || StateManager::IsState<State::BattlePvP>();
}
std::string Place() {
    std::string place(StateManager::CurrentState().Name());
    for (const std::string& sheet : OpenSheets()) place += "/" + sheet;
    return place;
}
// Looks only at the state, so an open sheet over the map or the hub still counts as home.
bool IsHome() {
    return StateManager::IsState<State::Map>() || StateManager::IsState<State::Hub>();
}

void Tap(const Object* button) {
    if (engine::Finger::Tap(button)) engine::Input::TrustNextPress();
    Settle();
}

void PressEscape() {
    engine::Input::KeyDown(engine::Input::Key::Escape);
    Settle();
}
const Object* FindArrow() {
    for (const Object* button : engine::Finger::Choices())
        if (button->Name() == "Back") return button;
    return nullptr;
}

// Returns the path of a button that buys something or agrees to a question, if it is partly off the screen; empty if
// none is. Pop-ups open higher or lower depending on where the player tapped, so this could happen.
std::string FindBeyondEdge() {
    const engine::Vec2 screen = engine::Device().screen_size;
    for (const auto* thing : Object::FindAll<engine::ClearOfFinger>()) {
        const Object* object = thing->GetObject();
        const auto* popup = object->GetInParents<engine::Popup>();
        // Skips pop-ups that haven't arrived, as they may still be moving, and whatever is in a
        // scroll view, where content may lie beyond the edge until it is scrolled.
        if (!object->ActiveInHierarchy() || !popup || !popup->HasArrived() ||
            object->GetInParents<engine::ScrollView>())
            continue;
        const engine::Rect area = thing->GetRect()->Area();
        const engine::Vec2 low = thing->GetRect()->ScreenPoint({area.x, area.y}),
                           high = thing->GetRect()->ScreenPoint({area.Right(), area.Top()});
        // Touching the edge is allowed: on a screen 1000 wide, a right side at 1000 passes and one
        // at 1001 is reported.
        if (low.x < 0 || low.y < 0 || high.x > screen.x || high.y > screen.y) return object->Path();
    }
    return "";
}

// Does the walks of one seed in a row. The way is begun anew for each walk, while the faults and
// the set of those already reported last for all of them.
class Walker {
public:
    Walker(int seed, bool tells) : seed_(seed), tells_(tells) { engine::SeedSharedRandom(seed); }

    // Returns each fault, with the way that led to it.
    std::string Walk(int walks) {
        for (int walk = 1; walk <= walks; ++walk) {
            way_ = Place();
            // The upper bound is exclusive, hence the + 1: a walk has 4 to 12 steps forward.
            for (int screens = engine::RandomInt(kMinScreens, kMaxScreens + 1); screens > 0; --screens) GoOn();
            way_ += "; and back";
            for (int step = 0; step < kStepsHome && !IsHome(); ++step) GoBack();
            if (tells_) std::printf("--seed %d, walk %d: %s\n", seed_, walk, way_.c_str());
            if (IsHome()) continue;
            Report("Going back doesn't lead home: " + Place());
            // The next walk must begin at home even after a fault, or it would be blamed for this
            // one. The report comes first because it names the place where the walk got stuck.
            StateManager::ChangeState<State::Map>();
            Settle();
        }
        return faults_;
    }

private:
    // Taps at random until another screen opens, or for a limited number of taps. Fights are ended at once.
    void GoOn() {
        // Only a change of state ends the step early. A sheet that opens within the same state
        // doesn't, so the taps go on inside it.
        const State::Type before = StateManager::CurrentState();
        for (int taps = 0; taps < kTapsOnScreen && StateManager::CurrentState() == before; ++taps) {
            const std::vector<Object*> choice = engine::Finger::Choices();
            if (choice.empty()) {
                PressEscape();
            } else {
                const Object* chosen = choice[size_t(engine::RandomInt(0, int(choice.size())))];
                // Noted before the tap, so that a fault found right after it is reported with this
                // button at the end of the way.
                way_ += " " + chosen->Name();
                Tap(chosen);
            }
            if (const std::string button = FindBeyondEdge(); !button.empty()) Report("Off the screen: " + button);
            if (!IsFighting()) continue;
            game::CombatSystemBase::Instance()->EndBattle();
            // If the step began on the map, the state is now the same as before and the remaining
            // taps go on; otherwise this ends the step.
            StateManager::ChangeState<State::Map>();
            Settle();
        }
        way_ += ", " + Place();
    }

    void GoBack() {
        // Tries the arrow about half of the time, so both ways back are tested. Without an arrow,
        // Escape is pressed instead.
        const Object* arrow = engine::RandomInt(0, 2) == 0 ? FindArrow() : nullptr;
        if (arrow)
            Tap(arrow);
        else
            PressEscape();
        way_ += ", " + Place();
    }

    void Report(const std::string& fault) {
        // The same fault is kept once per Walker, with the way that led to it first. Another seed
        // may report it again.
        if (reported_.insert(fault).second)
            faults_ += fault + "\n    --seed " + std::to_string(seed_) + ": " + way_ + "\n";
    }

    const int seed_;
    const bool tells_;
    std::string way_, faults_;
    std::set<std::string> reported_;
};

std::string StartAndWalk(const game::TestPlayer& player, int first, int walks, bool tells) {
    game::SetClockByFrames();
    const engine::Async<bool> start = player.StartGame();
    if (!Run([&] { return start.IsDone(); }) || !start.Result()) return "The game doesn't start\n";
    Settle();
    std::vector<std::function<std::string()>> all;
    // Each function holds its own copy of the seed and of the walks left at that moment. With
    // first = 7 and walks = 50, seeds 7, 8 and 9 do 20, 20 and 10 walks.
    for (int seed = first; walks > 0; ++seed, walks -= kWalksTogether)
        all.push_back([=] { return Walker(seed, tells).Walk(std::min(walks, kWalksTogether)); });
    return engine::Join(InCopies(all, tells), "");
}

}  // namespace

int Walk(int first, int walks, bool tells) {
    engine::SetLogLevel(engine::LogLevel::Error);
    engine::Input::double_tap_time = 0.4;  // as in the window
    if (!engine::OpenPackage(ASSETS_FOLDER) || !game::OpenContent(CONTENT_FOLDER)) {
        std::puts("There is no content here: build it first, with ./play or ./test");
        return 1;
    }
    engine::SeedSharedRandom(0);  // all walkers begin in the same game, and then have seeds of their own
    const std::string faults =
        Copy([&] { return StartAndWalk(game::TestPlayer::Experienced(), first, walks, tells); }).End();
    std::fputs(faults.c_str(), stdout);
    // The line with the seed and the way is indented and so isn't counted: a fault of two lines
    // counts as one, and so does the single line about a game that doesn't start.
    return int(std::ranges::count_if(engine::Split(faults, '\n', engine::Empty::Drop),
                                     [](const auto& line) { return !line.starts_with(' '); }));
}

}  // namespace trial
