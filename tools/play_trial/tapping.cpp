#include "tapping.h"

#include <sys/mman.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <functional>
#include <list>
#include <map>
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
#include "devtools/beginner.h"
#include "devtools/made_up_player.h"
#include "devtools/outside_work.h"
#include "devtools/straight_to_battle.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/loop.h"
#include "engine/platform/files.h"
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
constexpr double kAhead[] = {0.05, 0.2};                   // until the next, elsewhere
constexpr double kLooksOn = 7;                             // seconds: something may open by itself
constexpr double kTapsOn = 4.5;                            // seconds, once a button is there
constexpr int kDepth = 2;                                  // taps from a screen to what lies over it
constexpr int kAlike = 2;                                  // rows of a list that he tries
constexpr size_t kAtOnce = 4;                              // copies of the game

Tapping how;

bool IsFree() {
    return !StateManager::IsChangingState() && !game::Dispatcher::Instance()->IsServerBusy();
}

// All copies of the game share what they have tried.
bool IsNew(const std::string& what) {
    using Counts = std::atomic<unsigned char>[1 << 20];
    static void* memory = mmap(nullptr, sizeof(Counts), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    return (*static_cast<Counts*>(memory))[std::hash<std::string>()(what) % sizeof(Counts)]++ < kAlike;
}

// ---- Where he taps ----

struct Spot {
    engine::Vec2 place;
    double comes = 0;  // so many seconds later a button is there
    std::string button;
};

std::string Surroundings() {
    std::string all(StateManager::CurrentState().Name());
    for (const std::string& sheet : OpenSheets()) all += "/" + sheet;
    return all;
}

// Rows of a list differ in their numbers only.
std::string KindOf(const Object* button) {
    std::string path = button->Path();
    std::erase_if(path, [](unsigned char letter) { return std::isdigit(letter); });
    return path;
}

std::vector<const Object*> Buttons() {
    std::vector<const Object*> all = ColumnsToTap();
    std::ranges::copy(engine::Finger::Choices(), std::back_inserter(all));
    std::erase_if(all, [](const Object* one) { return !engine::Finger::CanTap(one); });
    return all;
}

// Also those that nobody has asked for.
std::vector<Spot> FindSpots(bool is_moment) {
    const std::string found = Copy([] {
                                  std::ostringstream lines;
                                  std::set<const Object*> seen;
                                  for (const double start = Now(); Now() < start + kLooksOn; Pause(0.1))
                                      for (const Object* button : Buttons()) {
                                          if (!seen.insert(button).second) continue;
                                          const engine::Vec2 place = *engine::Finger::FindPlace(button);
                                          lines << place.x << " " << place.y << " " << Now() - start << " "
                                                << KindOf(button) << "\n";
                                      }
                                  return lines.str();
                              }).End();
    std::istringstream lines(found);
    std::vector<Spot> spots;
    for (Spot next; lines >> next.place.x >> next.place.y >> next.comes && std::getline(lines, next.button);)
        if (is_moment || IsNew(engine::Join(OpenSheets(), "") + next.button)) spots.push_back(next);
    return spots;
}

void Follow(engine::Vec2 place) {
    engine::Input::Press(place);
    engine::Input::Release(place);
    Pause(kLooksOn);
    Run(IsFree);
}

// Two taps, the second where something is only about to open, or has just done so.
std::string TapTwiceFrom(engine::Vec2 opener) {
    std::istringstream places(Copy([&] { return FindWhatOpens(opener); }).End());
    std::string faults, button;
    bool costs = false;
    for (engine::Vec2 next; places >> next.x >> next.y >> costs && std::getline(places >> std::ws, button);) {
        if (IsNew("once " + Surroundings() + button))
            faults += Copy([&] { return TapOnceSeen(opener, next, button); }).End();
        for (const double pace : kAhead)
            if (costs) faults += Copy([&] { return TapAhead(opener, next, pace); }).End();
    }
    return faults;
}

// All buttons first, then what opens behind each.
std::string Explore(int depth) {
    const std::string where = Surroundings();
    const std::vector<Spot> spots = FindSpots(depth == 0);
    std::string faults;
    std::istringstream by_keys(Copy(PressKeys).End());
    for (std::string fault; std::getline(by_keys, fault);) faults += where + ": " + fault + "\tkeys\n";
    for (const Spot& spot : spots) {
        if (how.tells) std::printf("%s:%s\n", where.c_str(), spot.button.c_str());
        for (const double pace : kPaces) {
            const Series series{spot.place, pace, spot.comes + kTapsOn};
            std::istringstream found(Copy([&] { return TapOn(series, how.tells); }).End());
            for (std::string fault; std::getline(found, fault);)
                faults += where + ": " + fault + "\t" + engine::ToText(pace) + "\n";
        }
        std::istringstream ahead(spot.comes > 0 ? Copy([&] { return Pause(spot.comes), TapOnceSeen(spot.place); }).End()
                                 : depth > 0    ? TapTwiceFrom(spot.place)
                                                : "");
        for (std::string fault; std::getline(ahead, fault);)
            faults += where + ": " + fault + "\tafter " + spot.button + "\n";
    }
    for (const Spot& spot : spots) {
        if (depth <= 1 || spot.comes > 0) continue;
        faults += Copy([&] {
                      Follow(spot.place);
                      const bool fights =
                          StateManager::IsState<State::Battle>() || StateManager::IsState<State::BattlePvP>();
                      return fights || !game::DataLayer::UserDataInitialised ? "" : Explore(depth - 1);
                  }).End();
    }
    return faults;
}

// ---- How he gets there ----

struct Place {
    std::string name;
    std::function<bool()> reach;
    int depth = kDepth;  // 0: all that is there has just come
};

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

// Up to the moment in which it is over; he has to look on until then.
bool Watch() {
    game::Beginner fighter;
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
    game::MadeUpPlayer::Experienced().ChooseRival();
    StateManager::Instance()->TransitionType = game::ScreenTransitionType::Arena;
    StateManager::ChangeState<State::BattlePvP>();
    return Watch();
}

// Past all that he has won.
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

// Of two rounds. Somebody with experience has won it, and nobody talks there any more.
bool BeginFight() {
    constexpr int kBattle = 30;
    return Enter(kBattle, game::BattleTier::Normal) && Run(&IsHisMove) && (Pause(1), true);
}

std::vector<Place> PlacesOfExperienced() {
    std::vector<Place> places = {{"end of a duel", FightInArena, 0}};
    for (const Moment& moment : MomentsOfFight())
        places.push_back({"fight, " + moment.name, [&] { return BeginFight() && (moment.reach(), true); }, 0});
    for (const State::Type screen : State::Type::Tags()) {
        // The first begins the game anew, and nobody comes to a notice without its board.
        const bool is_way = screen == State::Unload() || screen == State::TeamBuildingSelect();
        if (screen.NeedsDefinition() && !screen.IsDisallowedAsPrevious() && !is_way)
            places.push_back({std::string(screen.Name()), [screen] { return GoTo(screen); }});
    }
    for (const auto door : engine::EnumValues<game::BuildingType>())
        if (door != game::BuildingType::Invalid)
            places.push_back({"door " + std::string(engine::EnumName(door)), [door] { return GoThrough(door); }});
    return places;
}

constexpr int kWon = 8;    // battles, by whoever is on the way
constexpr int kLast = 84;  // nobody wins it so soon

std::vector<Place> PlacesOnTheWay() {
    const auto is_shown = [] { return engine::Finger::CanTap(Object::Find("Onwards")); };
    return {{"victory", [] { return Fight(kWon); }, 0},
            {"results", [=] { return Fight(kWon) && Run(is_shown) && (Pause(1), true); }},
            {"map after a victory", [] { return Fight(kWon) && GoOnToMap(); }, 0},
            {"defeat", [] { return Fight(kLast, game::BattleTier::Extreme); }, 0}};
}

// The screen says where, but not in which moment of a fight.
std::string WithName(const Place& place, const std::string& faults) {
    if (place.depth > 0) return faults;
    std::istringstream lines(faults);
    std::string all;
    for (std::string line; std::getline(lines, line);) all += place.name + ": " + line + "\n";
    return all;
}

std::string TryPlaces(const game::MadeUpPlayer& player, const std::vector<Place>& places) {
    game::SetClockByFrames();
    const engine::Async<bool> start = player.StartGame();
    if (!Run([&] { return start.IsDone(); }) || !start.Result()) return "the game doesn't start\n";
    Pause(1);
    std::string faults;
    std::list<Copy> copies;
    for (const Place& place : places) {
        if (!engine::Contains(place.name, how.only)) continue;
        if (copies.size() == kAtOnce) faults += copies.front().End(), copies.pop_front();
        copies.emplace_back([&] {
            if (!place.reach()) return place.name + " can't be reached\n";
            const std::string lost = IsHisMove() ? TapOnce() : "";
            return WithName(place, lost + Explore(place.depth));
        });
    }
    for (Copy& copy : copies) faults += copy.End();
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
    IsNew("");
    const game::MadeUpPlayer experienced = game::MadeUpPlayer::Experienced(), beginner = OnTheWay(kWon);
    std::istringstream found(Copy([&] { return TryPlaces(experienced, PlacesOfExperienced()); }).End() +
                             Copy([&] { return TryPlaces(beginner, PlacesOnTheWay()); }).End());
    std::map<std::string, std::set<std::string>> faults;  // and at which paces
    for (std::string line; std::getline(found, line);) {
        const size_t end = std::min(line.find('\t'), line.size());
        faults[line.substr(0, end)].insert(line.substr(std::min(end + 1, line.size())));
    }
    for (const auto& [fault, paces] : faults)
        std::printf("%s (%s)\n", fault.c_str(), engine::Join(paces, ", ").c_str());
    return int(faults.size());
}

}  // namespace trial
