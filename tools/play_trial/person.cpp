#include "person.h"

#include <csignal>
#include <thread>

#include "battle/battle_loader.h"
#include "board/system/drop_collection_system.h"
#include "content/tables/battle_table_entry.h"
#include "core/base/dispatcher.h"
#include "core/state/state_manager.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "data/util/object_type.h"
#include "devtools/beginner.h"
#include "devtools/record_check.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "engine/ui/control.h"
#include "engine/ui/finger.h"
#include "map/hub/building_type.h"
#include "map/hub/hub_controller.h"
#include "monsters/monster_collection.h"
#include "monsters/monster_data.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/upgrade/upgrade_system.h"
#include "shop/daily_store_item.h"
#include "shop/shop_user_interface.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"

using namespace game;
using engine::Object;

namespace trial {
namespace {

// What is in the way of the next thing that he wants to do.
constexpr const char* kOnwards[] = {"Onwards", "OpenChestButton", "SkipChestButton",
                                    "TapArea", "SystemMessageOK", "StatementButton",
                                    "Allow",   "Claim",           "Later"};

constexpr double kRest = 90;                 // seconds between two fights; who needs longer has lost his way
constexpr double kOpening = 2, kLook = 0.3;  // seconds for which he looks for what he wants to tap

double Now() {
    return engine::Clock::RealNow();
}

}  // namespace

engine::DateTime Evening(int day) {
    return engine::DateTime::From(2026, 12, 24, 19).AddDays(day);
}

// Where something can be done, how he gets there from the map or the town, and what he taps there, one after the other;
// what isn't there is left out. A star stands for any end of a name.
struct Person::Habit {
    State::Type screen;
    std::vector<const char*> way;               // from the map
    BuildingType door = BuildingType::Invalid;  // or in the town
    std::vector<const char*> taps;
    int every = 1;  // days; who isn't thorough takes three times as long
};

const std::vector<Person::Habit>& Person::Habits() {
    using enum BuildingType;
    static const std::vector<Habit> habits = {
        {State::LoginCalendar(), {"SheetIcon"}, Invalid, {"Open"}},
        {State::DailyLogin(), {"Shop", "Wheel"}, Invalid, {"2", "Spin", "Again"}},
        {State::Hub(), {}, GeneratorFuel, {"Confirm"}},
        {State::Hub(), {}, GeneratorRunes, {"Confirm"}},
        {State::Hub(), {}, Inbox, {"TakeAll", "Letter", "Take", "Close", "Letter", "Close", "Back"}},
        {State::Hub(), {}, Stash, {"All", "Action", "Back"}},
        {State::Incubation(),
         {},
         Hatchery,
         {"Look", "Look", "EggButton*", "Into", "EggButton*", "Into", "Buy", "Confirm", "EggButton*", "Into"}},
        {State::SeasonalEvent(), {"round_button"}, Invalid, {"Use", "Use", "Use", "Use", "Call", "Confirm"}},
        {State::ChallengeEvent(), {"round_button"}, Invalid, {"Fetch", "Fetch", "Fetch", "Call", "Confirm"}},
        {State::Crafting(),
         {},
         RuneCrafting,
         {"1", "Craft", "2", "Craft", "3", "Craft", "4", "Craft", "Rune4", "Craft", "Rune5", "Craft"},
         3},
        {State::TeamBuildingDrafts(),
         {},
         TeamDrafts,
         {"Answer", "Choose", "Suggest", "Agree", "Now", "Confirm", "Lose"},
         2},
        {State::Conversion(),
         {},
         Faction,
         {"Tile", "Tile", "Tile", "Go", "Confirm", "Lose", "Shelf", "ArmchairTickets", "Confirm", "OddStones",
          "Confirm"},
         3},
        {State::BoosterCollection(), {"BoosterButton"}, Invalid, {"Use", "Confirm"}, 4},
        {State::TrophyRoad(), {"ToArena", "ToRoad"}, Invalid, {"All"}, 3},
        {State::PvPArena(), {"ToArena"}, Invalid, {"Chest", "Take", "ToBoards", "WorldTab", "SeasonTab", "Back"}, 3},
        {State::MonsterCollection(),
         {"Creatures"},
         Invalid,
         {"Suggest", "Register", "Monster*", "Info", "Lock", "Lock", "Close"},
         5},
        {State::WorldMap(), {"World"}, Invalid, {"Late", "VeryLate"}, 6},
        {State::Quest(), {"Lists"}, Invalid, {"FetchAll", "Week", "FetchAll", "Deeds", "FetchAll"}},
    };
    return habits;
}

Person::Person(const Kind& kind, int seed, const std::string& folder, bool tells)
    : kind_(kind), diary_(folder), tells_(tells) {
    engine::SeedSharedRandom(seed);
}

// ---- Time ----

bool Person::Run(const std::function<bool()>& condition, double patience) {
    for (const double end = Now() + patience; Now() < end;) {
        if (condition()) return true;
        engine::Loop::Step();
        while (engine::HttpIsBusy()) std::this_thread::sleep_for(std::chrono::microseconds(20));
        diary_.Look();
        if (disturb_ && Now() >= disturbance_) std::exchange(disturb_, {})();
    }
    return false;
}

void Person::Pause(double seconds) {
    Run([end = Now() + seconds] { return Now() >= end; }, seconds + 1);
}

bool Person::IsFree() const {
    return !StateManager::IsChangingState() && !Dispatcher::Instance()->IsServerBusy();
}

// ---- Fingers ----

// The first control that is called so; a star stands for any end.
Object* Person::Find(std::string_view name) {
    const bool is_any = name.ends_with('*');
    if (is_any) name.remove_suffix(1);
    for (const auto* control : Object::FindAll<engine::Control>()) {
        const bool fits = is_any ? control->Name().starts_with(name) : control->Name() == name;
        if (fits && engine::Finger::CanTap(control->GetObject())) return control->GetObject();
    }
    return nullptr;
}

bool Person::Tap(std::string_view name, double patience) {
    Object* thing = nullptr;
    if (!Run([&] { return (thing = Find(name)) != nullptr; }, patience) || !engine::Finger::Tap(thing)) return false;
    Tell("taps " + std::string(name));
    Pause(kind_.pace);
    diary_.ReadTexts();
    return true;
}

void Person::Tell(const std::string& what) const {
    if (tells_) std::printf("[%s] %s\n", std::string(StateManager::CurrentState().Name()).c_str(), what.c_str());
}

void Person::GoOn() {
    Beginner listener(kind_.hand);
    for (int i = 0; i < 40; ++i) {
        Run([&] { return IsFree(); }, 60);
        if (!Beginner::Talk().empty() || !Beginner::Lesson().empty()) {
            Run([&] { return listener.Play(), Beginner::Talk().empty() && Beginner::Lesson().empty(); }, 120);
        } else if (std::ranges::none_of(kOnwards, [&](const char* button) { return Tap(button); })) {
            return;
        }
    }
}

void Person::TapSomething() {
    std::vector<Object*> choice;
    for (const auto* control : Object::FindAll<engine::Control>())
        if (engine::Finger::CanTap(control->GetObject())) choice.push_back(control->GetObject());
    if (!choice.empty()) engine::Finger::Tap(choice[size_t(engine::RandomInt(0, int(choice.size())))]);
    Pause(kind_.pace);
}

// ---- What he looks after ----

bool Person::GoTo(State::Type screen) {
    if (!Run([&] { return IsFree(); }, 60)) return false;
    if (StateManager::CurrentState() != screen) StateManager::ChangeState(screen);
    return Run([&] { return IsFree() && StateManager::CurrentState() == screen; }, 60);
}

void Person::TellWhatThereIs() const {
    if (!tells_) return;
    std::string all;
    for (const auto* control : Object::FindAll<engine::Control>())
        if (engine::Finger::CanTap(control->GetObject())) all += " " + control->Name();
    Tell("could tap:" + all);
}

// A tap can come while the screen still moves: then he tries again.
bool Person::Reach(const Habit& habit) {
    for (int attempt = 0; attempt < 3; ++attempt) {
        if (!GoTo(habit.door == BuildingType::Invalid ? State::Type(State::Map()) : State::Hub())) return false;
        GoOn();
        if (habit.door != BuildingType::Invalid) HubController::Instance()->OnTapBuilding(habit.door);
        for (const char* step : habit.way) {
            if (!Tap(step, kOpening)) break;
            GoOn();
        }
        Pause(kind_.pace);
        Run([&] { return IsFree(); }, 60);
        if (StateManager::CurrentState() == habit.screen) return true;
    }
    TellWhatThereIs();
    return false;
}

void Person::Follow(const Habit& habit) {
    if (!Reach(habit)) {
        Tell("finds no way to " + std::string(habit.screen.Name()));
        return;
    }
    diary_.Count("visit " + std::string(habit.screen.Name()));
    GoOn();
    for (double patience = kOpening; const char* name : habit.taps) {
        if (Tap(name, patience)) GoOn();
        patience = kLook;
        if (kind_.taps_everything && engine::RandomInt(0, 3) == 0) TapSomething();
    }
}

// Promotions and runes for those who go with him.
void Person::LookAfterTeam() {
    for (const int id : std::vector(DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData()->Members)) {
        const auto creature = id < 0 ? nullptr : MonsterCollection::Instance()->GetMonsterData(id);
        if (!creature || Now() > end_) continue;
        const bool can_rise =
            creature->IsAtMaxLevelForGrade() && UpgradeSystem::Instance()->IsUpgradable(creature.get());
        if (!can_rise && !creature->HasOpenRuneSlot()) continue;
        EnhanceSystem::Instance()->SetTargetMonster(creature, true);
        if (!Run([&] { return IsFree(); }, 60)) return;
        StateManager::ChangeState<State::Enhance>();
        Run([&] { return IsFree(); }, 60);
        GoOn();
        for (const char* place : {"1", "2", "3"})
            if (creature->HasOpenRuneSlot() && Tap(place)) {
                Tap("Wear");
                GoOn();
                Tap("Back");
            }
        if (!can_rise || !Tap("RiseNow")) continue;
        Run([&] { return IsFree(); }, 60);
        for (const char* name : {"Suggest", "Promote", "Confirm"}) Tap(name);
        Pause(4);
        GoOn();
    }
}

void Person::BuyPresents() {
    if (!Reach({State::Shop(), {"Shop"}})) return;
    GoOn();
    for (const engine::Ref<DailyStoreItem> item : Object::FindAll<DailyStoreItem>()) {
        const DailyStoreItemData& offer = ShopUserInterface::Instance()->DailyItemData.at(size_t(item->DailyIndex));
        if (offer.CostType != ZXObjectType::Free) continue;
        if (engine::Finger::Tap(item->GetObject()->Child("Price"))) Pause(kind_.pace);
        GoOn();
    }
    for (const char* name : {"Boxes", "Price", "Sign", "Confirm"}) Tap(name);
    GoOn();
}

void Person::LookAround() {
    const int slowness = kind_.is_thorough ? 1 : 3;
    const int day = int((engine::UtcNow() - Evening(0)).TotalSeconds() / 86400);
    for (const Habit& habit : Habits()) {
        if (Now() > end_) return;
        if (habit.every == 1 || day % (habit.every * slowness) == 0) Follow(habit);
    }
    BuyPresents();
    LookAfterTeam();
}

// ---- Fights ----

void Person::Fight(double until) {
    if (!StateManager::IsState<State::Battle>()) GoTo(State::Map());
    Beginner fighter(kind_.hand);
    bool is_fighting = false;
    long won = 0;
    int battle = 0;
    double last = Now();  // when a fight began or ended
    const auto play = [&] {
        fighter.Play();
        if (StateManager::IsState<State::Battle>() == is_fighting || StateManager::IsChangingState()) return;
        if (!is_fighting) {
            won = diary_.Total("deed DefeatBattle");
            battle = BattleLoader::Instance()->BattleEntry->PID;
            diary_.Count("fights");
        } else if (diary_.Total("deed DefeatBattle") == won) {
            diary_.Count("defeats");
        }
        if (is_fighting)
            Tell((diary_.Total("deed DefeatBattle") == won ? "lost battle " : "won battle ") + std::to_string(battle));
        is_fighting = !is_fighting;
        last = Now();
    };
    while (Now() < until) {
        Run([&] { return play(), Now() >= until || (!is_fighting && Now() - last > kRest); }, until - Now() + 1);
        if (is_fighting || Now() >= until) continue;
        Tell("goes back to the map");
        TellWhatThereIs();
        diary_.Count("lost his way in " + std::string(StateManager::CurrentState().Name()));
        GoTo(State::Map());
        last = Now();
    }
    Run([&] { return play(), !is_fighting; }, 600);  // nobody leaves in the middle
}

void Person::FightInArena(double until) {
    Beginner fighter(Hand::Auto);
    for (int fight = 0; fight < kind_.arena_fights && Now() < until; ++fight) {
        if (!Reach({State::PvPArena(), {"ToArena"}})) return;
        GoOn();
        if (Tap("Change")) {
            Run([&] { return IsFree(); }, 60);
            Tap("Suggest");
            Tap("Button");
            Run([&] { return IsFree(); }, 60);
        }
        if (!Tap("Search") || !Run([&] { return IsFree() && engine::Finger::CanTap(Object::Find("Go")); }, 60)) return;
        Tap("Go");
        Run([&] { return StateManager::IsState<State::BattlePvP>() && IsFree(); }, 60);
        const bool ends = Run([&] { return fighter.Play(), engine::Finger::CanTap(Object::Find("Home")); }, 900);
        if (!ends) diary_.Count("trouble: a fight in the arena didn't end");
        Tap("Home");
        GoOn();
    }
}

// ---- His evening ----

bool Person::Start(int day) {
    if (!GameBaseLoader::IsNull()) engine::Loop::Restart();
    engine::SetDeviceClock(
        [time = Evening(day), begin = Now()] { return time + engine::TimeSpan::FromSeconds(Now() - begin); });
    engine::Preferences::SetInt("TermsAccepted", 1);
    return Kernel::Boot() && Run([] { return !GameBaseLoader::IsNull() && GameBaseLoader::Instance()->Loaded; });
}

bool Person::Agrees() {
    if (!Run([&] { return IsFree(); }, 60) || StateManager::IsState<State::Battle>()) return true;
    const auto comparison = CompareRecords();
    if (!Run([&] { return comparison.IsDone(); })) return false;
    for (const std::string& difference : comparison.Result())
        diary_.Count("trouble: server and game differ: " + difference);
    return comparison.Result().empty();
}

void Person::Disturb(int day) {
    disturbance_ = Now() + engine::RandomFloat(30, float(kind_.minutes * 60));
    if (day % 9 == 4) {
        disturb_ = [this] {
            engine::SetNetworkReachable(false);
            disturbance_ = Now() + 25;
            disturb_ = [] { engine::SetNetworkReachable(true); };
        };
    } else if (day % 9 == 7) {
        disturb_ = [] { GameBaseLoader::Instance()->ReloadGame(); };
    } else if (const std::string once = "killed on day " + std::to_string(day + 1); day % 9 == 2 && !diary_.Has(once)) {
        disturb_ = [this, once] {
            diary_.Count(once);
            diary_.Save();
            std::raise(SIGKILL);
        };
    }
}

bool Person::SpendEvening(int day, bool is_last) {
    if (!Start(day)) return false;
    Disturb(day);
    end_ = Now() + kind_.minutes * 60;
    GoOn();
    if (Beginner::HasWon(9)) LookAround();
    if (kind_.arena_fights > 0) FightInArena(Now() + (end_ - Now()) / 3);
    Fight(end_ - 30);
    if (Beginner::HasWon(9)) Follow(Habits().back());
    engine::SetNetworkReachable(true);
    disturb_ = {};
    const bool agrees = Agrees();
    diary_.EndEvening(day, day % 7 == 6 || is_last);
    return agrees;
}

}  // namespace trial
