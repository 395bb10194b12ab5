#include "series.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <map>
#include <sstream>

#include "data/layer/data_layer.h"
#include "data/records/user_data.h"
#include "devtools/background_work.h"
#include "diary.h"
#include "engine/base/text.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/event_system.h"
#include "engine/ui/finger.h"
#include "engine/ui/gesture.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/image.h"
#include "engine/ui/popup.h"
#include "engine/ui/text.h"
#include "fight_moments.h"
#include "navigation/state_manager.h"
#include "running.h"
#include "ui/popups/tool_tip_manager.h"

using engine::Object;
using game::StateManager;
namespace State = game::State;

namespace trial {
namespace {

constexpr double kMinWatchfulPace = 0.55;  // seconds between taps; players who tap faster don't look meanwhile
// Seconds. If something has been visible for less than kMinSecondsSeen, a tap can't be meant for it; after
// kSecondsToReact, it must react. The first value is for a finger that keeps tapping, the second for one that has
// paused, or comes from elsewhere.
constexpr double kMinSecondsSeen[] = {0.45, 0.15}, kSecondsToReact[] = {0.9, 0.35};

constexpr double kOpeningTime = 2.5;  // seconds until whatever a tap opens is open

constexpr const char *kShut = "input is blocked", *kRefused = "the button refuses it";

Object* TakerAt(engine::Vec2 place) {
    Object* top = engine::TopElementAt(place);
    Object* button = engine::FindHandler<engine::IClickHandler>(top);
    return button ? button : engine::Gestures::FindBound(top);
}

// Returns the object's name and text, but without digits: a button whose price has changed is still the same.
std::string NameOf(const Object* object) {
    if (!object) return "";
    for (const engine::Text* text : object->GetAllInChildren<engine::Text>()) {
        std::string words = text->Content().substr(0, 40);
        std::erase_if(words, [](unsigned char letter) { return std::isdigit(letter) || letter == '\n'; });
        if (words.find_first_not_of(" .,:/x") != words.npos) return object->Name() + " \"" + words + "\"";
    }
    return object->Name();
}

std::map<std::string, int> Possessions() {
    if (!game::DataLayer::UserDataInitialised) return {};  // the game is reloading
    std::map<std::string, int> all = CountPossessions();
    all["creatures"] = game::DataLayer::Instance()->UserGameData->monster_count;
    all["letters"] = int(game::DataLayer::Instance()->Messages.Count());
    return all;
}

// Returns whether this is a button that can be seen, and not only the background of a screen.
bool IsButton(const Object* taker) {
    const auto* control = taker ? taker->Get<engine::Control>() : nullptr;
    return control && control->IsInteractable() && dynamic_cast<engine::Image*>(control->Target());
}

// Returns whether the screen is changing, or a tooltip is opening or closing: then a tap may have no effect.
bool IsChanging() {
    const auto* tips = game::ToolTipManager::Existing();
    return StateManager::IsChangingState() || (tips && tips->IsTransitioning());
}

// Returns true unless the button's Deliberate says that a tap costs nothing. Without one, the worst is assumed.
bool MayCostSomething(const Object* button) {
    const auto* mark = button->Get<engine::Deliberate>();
    return !mark || mark->guards == engine::Deliberate::Guard::Owned;
}

engine::Vec2 MiddleOf(const Object* button) {
    const engine::RectTransform* rect = engine::RectTransform::Of(button);
    return rect ? rect->ScreenPoint(rect->Area().Center()) : engine::Vec2{};
}

class Hand {
public:
    Hand(engine::Vec2 place, double pace) : place_(place), pace_(pace) { Look(); }

    std::string TapOn(double seconds, bool tells) {
        known_ = {under_};
        const double begins = begun_ = Now();
        for (int tap = 1; Now() < begins + seconds && !engine::Loop::IsQuitting(); ++tap)
            Tap(begins + tap * pace_, tells);
        std::string all;
        for (const std::string& fault : faults_) all += fault + "\n";
        return all;
    }

    std::string TapOnceSeen(const std::string& button) {
        const double end = Now() + kOpeningTime;
        const auto is_meant = [&] {
            return (under_ == button || button.empty()) && IsButton(TakerAt(place_)) && !IsChanging() &&
                   Now() - seen_since_ >= kSecondsToReact[1];
        };
        while (!is_meant() && Now() < end && !engine::Loop::IsQuitting()) LookOn(0);
        return is_meant() && Press() == kRefused ? under_ + " ignores a tap, although the player has seen it\n" : "";
    }

private:
    using Opened = std::map<std::string, double>;  // the screen and the pop-ups over it, with the time when each opened

    void LookOn(double until) {
        do {
            game::WaitForBackgroundWork();
            engine::Loop::Step();
            Look();
        } while (Now() < until && !engine::Loop::IsQuitting());
    }

    void Look() {
        std::set<std::string> open = OpenSheets();
        open.emplace(
            (StateManager::IsChangingState() ? StateManager::NextState() : StateManager::CurrentState()).Name());
        std::erase_if(open_, [&](const auto& entry) { return !open.contains(entry.first); });
        for (const std::string& name : open) open_.try_emplace(name, Now());
        const Object* taker = TakerAt(place_);
        under_ = NameOf(taker);
        if (IsChanging() || !engine::EventSystem::Current()) seen_.clear();  // what is under the finger counts as new
        LookAtBoard();
        const engine::Vec2 middle = MiddleOf(taker);
        const float drift = engine::Length(middle - middle_) / engine::Device().pixels_per_inch;
        const bool is_faint = taker && engine::Canvas::AlphaOf(taker) < 0.5f;
        if (under_ == seen_ && !is_faint && drift < 0.1f) return;
        seen_ = under_;
        middle_ = middle;
        seen_since_ = Now();
    }

    // Reports a block that is moved by a tap which came too early: when the board had just been uncovered, or the turn
    // had just begun.
    void LookAtBoard() {
        if (const bool is_players_move = IsPlayersMove(); is_players_move != is_players_move_) {
            is_players_move_ = is_players_move;
            turn_since_ = Now();
        }
        const int moves = CountMoves();
        if (is_players_move_ && moves > moves_ && !rash_on_.empty())
            faults_.insert(rash_on_ + " moves a block before the player can have meant it");
        moves_ = moves;
    }

    void Tap(double next, bool tells) {
        const bool rests = pace_ >= kMinWatchfulPace;
        const std::string target = under_;
        const double since = std::max(seen_since_, turn_since_), seen_for = Now() - since;
        const Opened open = open_;
        const auto owned = Possessions();
        const Object* taker = TakerAt(place_);
        const bool is_button = IsButton(taker);
        const bool is_unseen = since > begun_ && seen_for < kMinSecondsSeen[rests];
        // A button that may cost something can ignore a finger that keeps tapping until the finger pauses, and takes a
        // double click for one tap.
        const bool is_guarded = is_button && taker->Get<engine::Deliberate>() && MayCostSomething(taker);
        const bool may_wait = is_guarded && !rests && (since > begun_ || taps_ == 1);
        bool must_hear = is_button && !may_wait && !IsChanging() && seen_for >= kSecondsToReact[rests];

        const std::string refusal = Press();
        ++taps_;
        if (refusal.empty()) rash_on_ = is_unseen && !is_button ? target : "", answers_ = target;
        must_hear &= !IsChanging() && !(refusal == kShut && target == answers_);
        LookOn(next);
        if (tells)
            std::printf("  %.2f %s (%.2f): %s%s\n", Now(), target.c_str(), seen_for,
                        refusal.empty() ? "heard" : refusal.c_str(), must_hear && !refusal.empty() ? "!" : "");
        if (!refusal.empty()) {
            if (must_hear) faults_.insert(target + " ignores a tap: " + refusal);
        } else if (!target.empty() && known_.insert(target).second && is_unseen) {
            // Results are shown one after the other, and the player can't go back to them.
            const bool shows_results = (open.contains("Battle") || open.contains("BattlePvP")) && !IsFighting();
            if (is_button && shows_results) faults_.insert(target + " continues before the player can have seen it");
            LookForHarm(target, seen_for, open, owned);
        }
    }

    std::string Press() {
        engine::Input::Press(place_);
        LookOn(0);
        const auto* events = engine::EventSystem::Current();
        const bool counts = engine::Input::PressCounts(), is_permitted = events && events->IsPressPermitted();
        engine::Input::Release(place_);
        LookOn(0);
        return !counts ? kRefused : !is_permitted ? kShut : "";
    }

    void LookForHarm(const std::string& target, double seen_for, const Opened& before,
                     const std::map<std::string, int>& owned) {
        const auto owns = Possessions();
        for (const auto& [thing, amount] : owned)
            if (const auto left = owns.find(thing); left != owns.end() && left->second < amount)
                faults_.insert(target + " costs " + thing);
        for (const char* fight : {"Battle", "BattlePvP"}) {
            if (open_.contains(fight) && !before.contains(fight)) faults_.insert(target + " starts a fight");
            if (!open_.contains(fight) && before.contains(fight)) faults_.insert(target + " leaves a fight");
        }
        for (const auto& [name, since] : before)
            if (!open_.contains(name) &&
                std::min(seen_for, Now() - pace_ - since) < kMinSecondsSeen[pace_ >= kMinWatchfulPace])
                faults_.insert(target + " closes " + name);
    }

    const engine::Vec2 place_;
    const double pace_;
    Opened open_;
    std::string under_;  // what is under the finger
    std::string seen_;   // the thing to which `middle_` and `seen_since_` belong
    engine::Vec2 middle_;
    double seen_since_ = 0;
    bool is_players_move_ = false;
    double turn_since_ = 0;  // when is_players_move_ last changed
    double begun_ = 0;
    int moves_ = 0, taps_ = 0;
    std::string rash_on_;          // the column that has just reacted to a tap which can't have been meant for it
    std::string answers_;          // the last thing that reacted to a tap; while it does its work, input may be blocked
    std::set<std::string> known_;  // everything that has reacted to a tap, and what was under the finger at first
    std::set<std::string> faults_;
};

void TapAt(engine::Vec2 place) {
    engine::Input::Press(place);
    engine::Input::Release(place);
}

bool IsInFight() {
    return StateManager::IsState<State::Battle>() || StateManager::IsState<State::BattlePvP>();
}

// Returns what the player has lost since they `owned` this, and whether a fight has begun.
std::string HarmSince(const std::map<std::string, int>& owned) {
    std::string all = IsInFight() ? " starts a fight" : "";
    const auto owns = Possessions();
    for (const auto& [thing, amount] : owned)
        if (const auto left = owns.find(thing); left != owns.end() && left->second < amount) all += " costs " + thing;
    return all;
}

}  // namespace

std::string FindWhatOpens(engine::Vec2 opener) {
    const auto owned = Possessions();
    std::set<const Object*> known;  // includes what a pop-up covers at present
    for (const auto* control : Object::FindAll<engine::Control>()) known.insert(control->GetObject());
    TapAt(opener);
    Pause(kOpeningTime);
    std::ostringstream places;
    if (!HarmSince(owned).empty()) return "";
    for (const Object* button : engine::Finger::Choices())
        if (const auto place = engine::Finger::FindPlace(button); !known.contains(button))
            places << place->x << " " << place->y << " " << MayCostSomething(button) << " " << button->Path() << "\t"
                   << NameOf(TakerAt(*place)) << "\n";
    return places.str();
}

std::string TapAhead(engine::Vec2 opener, engine::Vec2 next, double pace) {
    const auto owned = Possessions();
    TapAt(opener);
    Pause(pace);
    const std::string target = NameOf(TakerAt(next));
    TapAt(next);
    Pause(kOpeningTime);
    const std::string harm = HarmSince(owned);
    return harm.empty() ? "" : target + harm + " before the player can have seen it\n";
}

std::string TapOnceSeen(engine::Vec2 opener, engine::Vec2 next, const std::string& button) {
    TapAt(opener);
    // If the finger stays in its place, it has to pause: otherwise the button would need longer until it reacts.
    Pause(engine::Length(next - opener) > 0.25f * engine::Device().pixels_per_inch ? 0 : kMinWatchfulPace);
    return Hand(next, kOpeningTime).TapOnceSeen(button);
}

std::string TapOnceSeen(engine::Vec2 place) {
    return Hand(place, kOpeningTime).TapOnceSeen("");
}

std::set<std::string> OpenSheets() {
    std::set<std::string> sheets;
    for (const auto* popup : Object::FindAll<engine::Popup>())
        if (popup->IsActiveAndEnabled() && !popup->IsClosing()) sheets.insert(popup->Name());
    return sheets;
}

std::string TapOn(const Series& series, bool tells) {
    return Hand(series.place, series.pace).TapOn(series.lasts, tells);
}

std::string PressKeys() {
    constexpr int kKeyPresses = 16;
    std::set<std::string> faults;
    for (int i = 0; i < kKeyPresses && !engine::Loop::IsQuitting(); ++i) {
        const auto owned = Possessions();
        const bool was_in_fight = IsInFight(), fought = IsFighting();
        engine::Input::KeyDown(i % 2 ? engine::Input::Key::Return : engine::Input::Key::Space);
        Pause(kSecondsToReact[0]);
        const auto owns = Possessions();
        for (const auto& [thing, amount] : owned)
            if (const auto left = owns.find(thing); thing != "letters" && left != owns.end() && left->second < amount)
                faults.insert("a key costs " + thing);
        if (!was_in_fight && IsInFight()) faults.insert("a key starts a fight");
        if (fought && !IsInFight()) faults.insert("a key leaves a fight");
    }
    return engine::Join(faults, "\n");
}

}  // namespace trial
