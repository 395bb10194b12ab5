#include "tapping.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <sstream>
#include <vector>

#include "arena/pvp_post_battle_screen.h"
#include "battle/results/defeat_screen.h"
#include "battle/results/post_battle_screen.h"
#include "content/config/build_settings.h"
#include "content/types/states.h"
#include "copies.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/messages/battles.h"
#include "devtools/background_work.h"
#include "devtools/beginner_bot.h"
#include "devtools/straight_to_battle.h"
#include "devtools/test_player.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/core/loop.h"
#include "engine/platform/files.h"
#include "engine/ui/control.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "fight_moments.h"
#include "map/hub/hub_controller.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "restless.h"
#include "running.h"
#include "series.h"

using engine::Object;
using game::StateManager;
namespace State = game::State;

namespace trial {
namespace {

constexpr double kPaces[] = {0.15, 0.25, 0.35, 0.5, 0.9};  // seconds between two taps
constexpr double kPacesElsewhere[] = {0.05, 0.15};         // seconds until a tap elsewhere, on something unseen
constexpr double kSecondsToLook = 7;                       // at a place, as something may open by itself
constexpr double kSecondsToTap = 4.5;                      // once a button is there
constexpr int kMaxAlikeButtons = 2;                        // such as those in the rows of a list

Tapping how;

bool IsFree() {
    return !StateManager::IsChangingState() && !game::Dispatcher::Instance()->IsServerBusy();
}

// ---- Where to tap ----

struct Place {
    std::string name;
    std::function<bool()> reach;
    // A moment that passes: all buttons there are tried, even if they are known from elsewhere.
    bool is_moment = false;
};

// A button that appears when another one is tapped.
struct Next {
    engine::Vec2 place;
    bool may_cost = false;
    std::string button;
};

// A button that is tapped repeatedly.
struct Spot {
    engine::Vec2 place;
    double comes = 0;  // seconds until the button appears
    std::string button;
    std::vector<Next> opens;
};

// Leads to a place, and perhaps further by a tap there.
struct Way {
    const Place* place;
    std::optional<Spot> tap;

    std::string Name() const { return tap ? place->name + ", " + tap->button : place->name; }
};

// What can be tapped at the end of a way.
struct View {
    Way way;
    std::string where;  // the screen and its open pop-ups; empty if the way leads nowhere
    std::vector<Spot> spots;
};

std::string Surroundings() {
    std::string all(StateManager::CurrentState().Name());
    for (const std::string& sheet : OpenSheets()) all += "/" + sheet;
    return all;
}

// Removes digits from a path, since rows of a list differ only in these.
std::string KindOf(std::string path) {
    std::erase_if(path, [](unsigned char letter) { return std::isdigit(letter); });
    return path;
}

// Returns where the player is, and a line for each button there, including those that appear by themselves.
std::string LookOn() {
    std::ostringstream lines;
    lines << Surroundings() << "\n";
    std::set<const Object*> seen;
    for (const double start = Now(); Now() < start + kSecondsToLook; Pause(0.2)) {
        std::vector<const Object*> buttons = ColumnsToTap();
        for (const auto* control : Object::FindAll<engine::Control>()) buttons.push_back(control->GetObject());
        for (const Object* button : buttons) {
            if (seen.contains(button)) continue;
            const std::optional<engine::Vec2> place = engine::Finger::FindPlace(button);
            if (!place) continue;
            seen.insert(button);
            lines << place->x << " " << place->y << " " << Now() - start << " " << engine::Join(OpenSheets(), "")
                  << KindOf(button->Path()) << "\n";
        }
    }
    return lines.str();
}

// Returns false if the player can't go there, or if the tap at the end has started a fight or a reload.
bool Follow(const Way& way) {
    if (!way.place->reach()) return false;
    if (!way.tap) return true;
    engine::Input::Press(way.tap->place);
    engine::Input::Release(way.tap->place);
    Pause(1);
    Run(IsFree);
    Pause(1);
    const bool fights = StateManager::IsState<State::Battle>() || StateManager::IsState<State::BattlePvP>();
    return !fights && game::DataLayer::UserDataInitialised;
}

// ---- What is tried there ----

// Taps twice, the second time where something is only about to open, or has just opened. If it opens by itself, the
// first tap isn't needed.
std::string TapTwice(const Spot& opener) {
    if (opener.comes > 0) return Copy([&] { return Pause(opener.comes), TapOnceSeen(opener.place); }).End();
    std::string faults;
    for (const Next& next : opener.opens) {
        faults += Copy([&] { return TapOnceSeen(opener.place, next.place, next.button); }).End();
        for (const double pace : kPacesElsewhere)
            if (next.may_cost) faults += Copy([&] { return TapAhead(opener.place, next.place, pace); }).End();
    }
    return faults;
}

// Adds to each fault the place where it was found and, after a tab, how it was found.
std::string With(const std::string& where, const std::string& faults, const std::string& how_found) {
    std::istringstream lines(faults);
    std::string all;
    for (std::string fault; std::getline(lines, fault);) all += where + ": " + fault + "\t" + how_found + "\n";
    return all;
}

std::string TryButtons(const View& view) {
    const Place& place = *view.way.place;
    Follow(view.way);
    const std::string where = (place.is_moment ? place.name + ": " : "") + view.where;  // also says which moment
    std::string faults = With(where, IsPlayersMove() ? TapOnce() : "", "once");
    faults += With(where, Copy(PressKeys).End(), "keys");
    for (const Spot& spot : view.spots) {
        if (how.tells) std::printf("%s:%s\n", where.c_str(), spot.button.c_str());
        for (const double pace : kPaces) {
            const Series series{spot.place, pace, spot.comes + kSecondsToTap};
            faults += With(where, Copy([&] { return TapOn(series, how.tells); }).End(), engine::ToText(pace));
        }
        faults += With(where, TapTwice(spot), "after " + spot.button);
    }
    return faults;
}

// ---- How to get there ----

bool GoTo(State::Type screen) {
    if (StateManager::CurrentState() != screen) StateManager::ChangeState(screen);
    if (!Run([&] { return IsFree() && StateManager::CurrentState() == screen; }, 20)) return false;
    Pause(1);
    return true;
}

bool GoThrough(game::BuildingType door) {
    if (!GoTo(State::Hub())) return false;
    game::HubController::Instance()->OnTapBuilding(door);
    Pause(1);
    return Run(IsFree);
}

// Plays until the result of the fight is shown.
bool Watch() {
    game::BeginnerBot fighter;
    return Run(
        [&] {
            fighter.Play();
            const auto* victory = Object::FindFirst<game::PostBattleScreen>();
            const auto* duel = Object::FindFirst<game::PvPPostBattleScreen>();
            return (victory && victory->IsPostBattleScreen) ||
                   (duel && duel->Root && duel->Root->ActiveInHierarchy()) || Object::FindFirst<game::DefeatScreen>();
        },
        900);
}

bool Enter(int battle, game::BattleTier tier) {
    const auto choice = game::ChooseBattle(battle, tier);
    if (!Run([&] { return choice.IsDone(); })) return false;
    StateManager::ChangeState<State::Battle>();
    game::Dispatcher::Send(
        game::MBattleEnter::CMsg{.UserID = game::OrvaneAccounts::UserID(), .BattleID = battle, .Difficulty = tier});
    return true;
}

bool Fight(int battle, game::BattleTier tier = game::BattleTier::Normal) {
    return Enter(battle, tier) && Watch();
}

bool FightInArena() {
    game::TestPlayer::Experienced().ChooseRival();
    StateManager::Instance()->TransitionType = game::ScreenTransitionType::Arena;
    StateManager::ChangeState<State::BattlePvP>();
    return Watch();
}

// Taps through everything that was won.
bool GoOnToMap() {
    const auto is_there = [] {
        if (StateManager::IsState<State::Map>() && !StateManager::IsChangingState()) return true;
        for (const char* onwards : {"Onwards", "OpenChestButton", "SkipAllButton", "SkipChestButton"})
            if (engine::Finger::Tap(onwards)) break;
        Pause(0.5);
        return false;
    };
    return Run(is_there);
}

// Starts a battle of two rounds. The experienced player has won it before, so no conversation interrupts it.
bool BeginFight() {
    constexpr int kBattle = 30;
    return Enter(kBattle, game::BattleTier::Normal) && Run(&IsPlayersMove) && (Pause(1), true);
}

std::vector<Place> PlacesOfExperienced() {
    std::vector<Place> places = {{"end of a duel", FightInArena, true}};
    for (const Moment& moment : MomentsOfFight())
        places.push_back({"fight, " + moment.name, [&] { return BeginFight() && (moment.reach(), true); }, true});
    for (const State::Type screen : State::Type::Tags()) {
        // Unload reloads the game, and TeamBuildingSelect shows a notice, which can only be opened from its board.
        const bool is_way = screen == State::Unload() || screen == State::TeamBuildingSelect();
        if (screen.NeedsDefinition() && !screen.IsDisallowedAsPrevious() && !is_way)
            places.push_back({std::string(screen.Name()), [screen] { return GoTo(screen); }});
    }
    for (const auto door : engine::EnumValues<game::BuildingType>())
        if (door != game::BuildingType::Invalid)
            places.push_back({"door " + std::string(engine::EnumName(door)), [door] { return GoThrough(door); }});
    return places;
}

constexpr int kBattlesWon = 8;
constexpr int kUnwinnableBattle = 84;

std::vector<Place> PlacesOnTheWay() {
    const auto is_shown = [] { return engine::Finger::CanTap(Object::Find("Onwards")); };
    return {{"victory", [] { return Fight(kBattlesWon); }, true},
            {"results", [=] { return Fight(kBattlesWon) && Run(is_shown) && (Pause(1), true); }},
            {"map after a victory", [] { return Fight(kBattlesWon) && GoOnToMap(); }, true},
            {"defeat", [] { return Fight(kUnwinnableBattle, game::BattleTier::Extreme); }, true}};
}

// ---- What is worth trying ----

using Known = std::map<std::string, int>;  // how many buttons of each kind were found so far

// Returns what can be seen at the end of these ways, without what is known already.
std::vector<View> LookAt(const std::vector<Way>& ways, Known& known) {
    std::vector<std::function<std::string()>> looks;
    for (const Way& way : ways) looks.push_back([&way] { return Follow(way) ? LookOn() : ""; });
    const std::vector<std::string> seen = InCopies(looks, how.tells);
    std::vector<View> views;
    for (size_t i = 0; i < ways.size(); ++i) {
        std::istringstream lines(seen[i]);
        View view{ways[i], {}, {}};
        std::getline(lines, view.where);
        for (Spot next; lines >> next.place.x >> next.place.y >> next.comes && std::getline(lines, next.button);)
            if (ways[i].place->is_moment || known[next.button]++ < kMaxAlikeButtons) view.spots.push_back(next);
        views.push_back(std::move(view));
    }
    return views;
}

// Taps on each button of the view, and returns a line for each other button that this opens. The line begins with the
// index of the tapped button.
std::string LookBehind(const View& view) {
    std::string all;
    if (view.spots.empty() || view.way.place->is_moment || !Follow(view.way)) return all;
    for (size_t i = 0; i < view.spots.size(); ++i) {
        if (view.spots[i].comes > 0) continue;
        std::istringstream lines(Copy([&] { return FindWhatOpens(view.spots[i].place); }).End());
        for (std::string line; std::getline(lines, line);) all += std::to_string(i) + " " + line + "\n";
    }
    return all;
}

void LookBehind(std::vector<View>& views, Known& known) {
    std::vector<std::function<std::string()>> looks;
    for (const View& view : views) looks.push_back([&view] { return LookBehind(view); });
    const std::vector<std::string> seen = InCopies(looks, how.tells);
    for (size_t i = 0; i < views.size(); ++i) {
        std::istringstream lines(seen[i]);
        size_t spot = 0;
        std::string path;
        for (Next next; lines >> spot >> next.place.x >> next.place.y >> next.may_cost &&
                        std::getline(lines >> std::ws, path, '\t') && std::getline(lines, next.button);)
            if (known["behind " + KindOf(path)]++ < kMaxAlikeButtons) views[i].spots[spot].opens.push_back(next);
    }
}

std::string TryPlaces(const game::TestPlayer& player, const std::vector<Place>& places) {
    const engine::Async<bool> start = player.StartGame();
    if (!Run([&] { return start.IsDone(); }) || !start.Result()) return "the game doesn't start\n";
    Pause(1);

    Known known;
    std::vector<Way> ways, further;
    for (const Place& place : places)
        if (engine::Contains(place.name, how.only)) ways.push_back({&place, {}});
    std::vector<View> views = LookAt(ways, known);
    for (const View& view : views)
        for (const Spot& spot : view.spots)
            if (!view.way.place->is_moment && spot.comes == 0) further.push_back({view.way.place, spot});
    std::ranges::move(LookAt(further, known), std::back_inserter(views));
    LookBehind(views, known);

    std::vector<std::function<std::string()>> tries;
    for (const View& view : views) tries.push_back([&view] { return view.spots.empty() ? "" : TryButtons(view); });
    const std::vector<std::string> found = InCopies(tries, how.tells);
    std::string faults;
    for (size_t i = 0; i < views.size(); ++i) {
        const View& view = views[i];
        if (view.where.empty() && !view.way.tap) faults += view.way.Name() + " can't be reached\n";
        if (view.where + "\n" == kBreaksDown || found[i] == kBreaksDown)
            faults += view.way.Name() + " " + kBreaksDown;
        else
            faults += found[i];
    }
    return faults;
}

}  // namespace

int TapOnEverywhere(const Tapping& tapping) {
    how = tapping;
    engine::SetLogLevel(engine::LogLevel::Error);
    engine::Input::double_tap_time = 0.4;
    if (!engine::OpenPackage(ASSETS_FOLDER) || !game::OpenContent(CONTENT_FOLDER)) {
        std::puts("There is no content here: build it first, with ./play or ./test");
        return 1;
    }
    const auto is_meant = [](const Place& place) { return engine::Contains(place.name, how.only); };
    if (std::ranges::none_of(PlacesOfExperienced(), is_meant) && std::ranges::none_of(PlacesOnTheWay(), is_meant)) {
        std::printf("No place has '%s' in its name\n", how.only.c_str());
        return 1;
    }
    engine::SeedSharedRandom(tapping.seed);
    game::SetClockByFrames();  // before the players are created, since their records contain times of this clock
    const game::TestPlayer experienced = game::TestPlayer::Experienced(), beginner = OnTheWay(kBattlesWon);
    const auto found = InCopies({[&] { return TryPlaces(experienced, PlacesOfExperienced()); },
                                 [&] { return TryPlaces(beginner, PlacesOnTheWay()); }},
                                how.tells);
    std::istringstream lines(engine::Join(found, ""));
    std::map<std::string, std::set<std::string>> faults;  // with how each was found, such as the seconds between taps
    for (std::string line; std::getline(lines, line);) {
        const size_t end = std::min(line.find('\t'), line.size());
        faults[line.substr(0, end)].insert(line.substr(std::min(end + 1, line.size())));
    }
    for (const auto& [fault, ways] : faults) std::printf("%s (%s)\n", fault.c_str(), engine::Join(ways, ", ").c_str());
    return int(faults.size());
}

}  // namespace trial
