#include "person.h"

#include <csignal>

#include "battle/battle_loader.h"
#include "board/system/drop_collection_system.h"
#include "combat/hud/consumables.h"
#include "combat/system/combat_system_base.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/tables/battle_table_entry.h"
#include "content/types/object_type.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/battle_rules.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"
#include "devtools/background_work.h"
#include "devtools/beginner_bot.h"
#include "devtools/record_check.h"
#include "devtools/team_care.h"
#include "engine/base/contains.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/core/loop.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "engine/ui/control.h"
#include "engine/ui/finger.h"
#include "map/chapter_map.h"
#include "map/hub/building_type.h"
#include "map/hub/hub_controller.h"
#include "map/map_manager.h"
#include "map/node.h"
#include "navigation/state_manager.h"
#include "shop/daily_store_item.h"
#include "shop/shop_user_interface.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"

using namespace game;
using engine::Object;

namespace trial {
namespace {

// Buttons that close whatever is in the way of the player's next step.
constexpr const char* kButtonsOnwards[] = {"Onwards",       "OpenChestButton", "SkipChestButton",
                                           "SkipAllButton", "SystemMessageOK", "StatementButton",
                                           "Allow",         "Claim",           "Later"};

constexpr int kLastBattle = 84;      // of the story
constexpr int kMinMonsters = 120;    // with fewer, players in a hurry hatch more
constexpr size_t kRaidChoices = 30;  // number of won battles from which one is chosen to be repeated with tickets
constexpr int kMinFreePlaces = 20;   // for new creatures; with fewer, the player gives some away
constexpr double kMinMinutesOfFirstEvening = 25;
constexpr double kFrame = 1.0 / 15, kSlowFrame = 1.0 / 8;  // seconds; the slow ones while the player reads or thinks
constexpr double kSecondsToRead = 30;                      // the results of a fight
constexpr double kSecondsBetweenFights = 90;               // a player who needs longer has lost the way

// Finds an object by its name, or by the end of its path.
const Object* FindThing(std::string_view name) {
    if (name.find('/') == name.npos) return Object::Find(name);
    for (const auto* control : Object::FindAll<engine::Control>())
        if (control->GetObject()->Path().ends_with(name)) return control->GetObject();
    return nullptr;
}

// Taps a random control whose name begins like this.
bool TapAny(std::string_view beginning) {
    std::vector<const Object*> choice;
    for (const auto* control : Object::FindAll<engine::Control>())
        if (control->Name().starts_with(beginning) && engine::Finger::CanTap(control->GetObject()))
            choice.push_back(control->GetObject());
    return !choice.empty() && engine::Finger::Tap(choice[size_t(engine::RandomInt(0, int(choice.size())))]);
}

double Now() {
    return engine::Clock::RealNow();
}

// Returns the item of which the player has most, among those that aren't packed.
unsigned FindPlenty() {
    const std::vector<unsigned>& carried = DataLayer::Instance()->UserGameData->EquippedConsumables;
    std::pair<int, unsigned> most;
    for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentConsumableData>())
        if (!engine::Contains(carried, unsigned(pid))) most = std::max(most, {consumables::Held(pid), unsigned(pid)});
    return most.second;
}

}  // namespace

engine::DateTime Evening(int day) {
    return kTestStartTime.AddDays(day);
}

Person::Person(const Kind& kind, int seed, const std::string& folder, bool tells)
    : kind_(kind), diary_(folder), tells_(tells) {
    engine::SeedSharedRandom(seed);
}

// ---- Time ----

bool Person::Run(const std::function<bool()>& condition, double patience) {
    for (const double end = Now() + patience; !condition();) {
        if (Now() >= end) return false;
        game::WaitForBackgroundWork();
        engine::Loop::Step(Now() < rests_until_ ? kSlowFrame : kFrame);
        diary_.Look();
        if (disturb_ && Now() >= disturbance_) std::exchange(disturb_, {})();
        if (engine::Loop::IsQuitting()) {  // after a fatal error; the player then starts the game again
            diary_.Count("trouble: the game has ended by itself");
            EndSuddenly();
        }
    }
    return true;
}

void Person::Pause(double seconds) {
    rests_until_ = Now() + seconds;
    Run([this] { return Now() >= rests_until_; }, seconds + 1);
}

bool Person::IsFree() const {
    return !StateManager::IsChangingState() && !Dispatcher::Instance()->IsServerBusy();
}

// ---- Fingers ----

// Taps an object by its name, or by the end of its path. A star stands for any end of a name.
bool Person::Tap(std::string_view name, double patience) {
    const auto tap = [&] {
        if (name.ends_with('*')) return TapAny(name.substr(0, name.size() - 1));
        return name.find('/') != name.npos ? engine::Finger::Tap(FindThing(name)) : engine::Finger::Tap(name);
    };
    if (!Run(tap, patience)) return false;
    Tell("taps " + std::string(name));
    Pause(kind_.pace);
    diary_.ReadTexts();
    return true;
}

void Person::Tell(const std::string& what) const {
    if (tells_)
        std::printf("%4.0f s [%s] %s\n", Now(), std::string(StateManager::CurrentState().Name()).c_str(), what.c_str());
}

void Person::GoOn() {
    BeginnerBot listener(kind_.hand);
    listener.Fetches = false;
    bool has_tapped = false;  // after a tap, another button may appear
    for (int i = 0; i < 40; ++i) {
        Run([&] { return IsFree(); }, 60);
        if (StateManager::IsState<State::Hatch>()) Run([&] { return engine::Finger::Tap("Onwards"); }, 30);
        if (!BeginnerBot::Dialogue().empty() || !BeginnerBot::Tutorial().empty()) {
            // This gives up after a while: a lesson may also wait for something that the player does later.
            const auto is_over = [&] { return BeginnerBot::Dialogue().empty() && BeginnerBot::Tutorial().empty(); };
            if (!Run([&] { return listener.Play(), is_over(); }, 15)) return;
        } else if (std::ranges::any_of(kButtonsOnwards, [&](const char* button) { return Tap(button); })) {
            has_tapped = true;
        } else {
            if (!std::exchange(has_tapped, false)) return;
            Pause(kLook);
        }
    }
}

void Person::TapSomething() {
    const std::vector<Object*> choice = engine::Finger::Choices();
    if (!choice.empty()) engine::Finger::Tap(choice[size_t(engine::RandomInt(0, int(choice.size())))]);
    Pause(kind_.pace);
}

// ---- What the player looks after ----

bool Person::GoTo(State::Type screen) {
    if (!Run([&] { return IsFree(); }, 60)) return false;
    if (StateManager::CurrentState() != screen) StateManager::ChangeState(screen);
    return Run([&] { return IsFree() && StateManager::CurrentState() == screen; }, 60);
}

// Returns the current screen, and what could be tapped there.
std::string Person::Surroundings() {
    std::string all(StateManager::CurrentState().Name());
    for (const Object* control : engine::Finger::Choices()) all += " " + control->Name();
    return all;
}

// Goes to the habit's screen. Tries several times, as a tap may be lost while the screen still moves.
bool Person::Reach(const Habit& habit) {
    for (int attempt = 0; attempt < 3; ++attempt) {
        if (!GoTo(habit.door == BuildingType::Invalid ? State::Type(State::Map()) : State::Hub())) return false;
        GoOn();
        auto* hub = HubController::Existing();  // null while the game reloads
        if (habit.door != BuildingType::Invalid && hub) hub->OnTapBuilding(habit.door);
        if (!habit.way.empty() && !FindThing(habit.way.front())) return false;  // it isn't there today
        const bool has_gone = std::ranges::all_of(habit.way, [&](const char* step) {
            if (!Tap(step, kOpening)) return false;
            GoOn();
            return true;
        });
        if (!has_gone && attempt > 0) return false;
        if (!has_gone) Tap("Close");  // something may cover the button
        Pause(kind_.pace);
        Run([&] { return IsFree(); }, 60);
        if (!BeginnerBot::Dialogue().empty()) GoOn();
        if (StateManager::CurrentState() == habit.screen) return true;
        if (StateManager::IsState<State::LoginCalendar>()) {  // opens by itself when a reward is due
            Tap("Open", kOpening);
            GoOn();
            continue;
        }
        if (StateManager::CurrentState() != State::Map() && StateManager::CurrentState() != State::Hub())
            return false;  // the way leads somewhere else today
    }
    return false;
}

void Person::Follow(const Habit& habit) {
    if (!Reach(habit)) {
        Tell("finds no way to " + std::string(habit.screen.Name()) + " from " + Surroundings());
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

// Takes what is free in the market. Then signs up to three times for a box or the newspaper, which cost nothing else.
void Person::TakePresents() {
    if (!Reach({.screen = State::Shop(), .door = BuildingType::Shop})) return;
    std::vector<engine::Ref<DailyStoreItem>> shelf;  // the market can close during the loop
    for (DailyStoreItem* item : Object::FindAll<DailyStoreItem>()) shelf.emplace_back(item);
    for (const engine::Ref<DailyStoreItem>& item : shelf) {
        const auto& offers = ShopUserInterface::Instance()->DailyItemData;
        if (!item || size_t(item->DailyIndex) >= offers.size()) continue;  // the market has closed
        if (offers[size_t(item->DailyIndex)].CostType != ZXObjectType::Free) continue;
        if (engine::Finger::Tap(item->GetObject()->Child("Card"))) Tell("takes a present");
        Pause(kind_.pace);
        GoOn();
    }
    for (int box = 0; box < 3 && Tap("Boxes") && Tap("Sign", kLook); ++box) {
        Tap("Confirm", kOpening);  // closes the notice that the newspaper brings up
        GoOn();
    }
}

// Looks after the nests again during the evening: common eggs hatch within minutes.
void Person::LookIntoIncubators() {
    if (kind_.hurries || !BeginnerBot::HasWon(9)) return;
    Follow(*std::ranges::find(Habits(), State::Type(State::Incubation()), &Habit::screen));
}

// Returns a battle that was won with three stars: one that gives stones which the team lacks, otherwise a random one of
// the later battles. -1 if there is none.
int Person::ChooseRaid() {
    if (const int stones = BeginnerBot::FindStones(MedalQuality::Gold); stones >= 0) return stones;
    const UserData& user = *DataLayer::Instance()->UserGameData;
    std::vector<int> battles;
    for (int battle = kLastBattle; battle >= 0 && battles.size() < kRaidChoices; --battle)
        if (user.GetBattleMedalEarned(battle, user.CurrentBattleTier(), true) >= MedalQuality::Gold)
            battles.push_back(battle);
    return battles.empty() ? -1 : battles[size_t(engine::RandomInt(0, int(battles.size())))];
}

// Wins an old battle again with raid tickets, without a fight.
void Person::Raid() {
    const int tickets = DataLayer::Instance()->UserCurrencyData->RaidTicket, battle = ChooseRaid();
    if (tickets < 2 || battle < 0 || !GoTo(State::Map())) return;
    GoOn();
    const auto find = [&] {  // looks in the current map each time, as the game can reload while this waits
        const ChapterMap* chapter = MapManager::Instance()->LoadedChapter();
        return chapter ? chapter->FindNode(battle) : nullptr;
    };
    if (!find()) MapManager::Instance()->TravelToNode(battle);
    if (!Run(find, 30)) return;
    Run([&] { return IsFree(); }, 20);
    if (Node* place = find()) place->TryShowBattleSelect(true);
    if (!Run([&] { return IsFree() && StateManager::IsState<State::BattleSelect>(); }, 20)) return;
    Pause(kind_.pace);
    if (Tap("First", kLook)) {  // packs the item of which there is most
        Tap("Consumable_" + std::to_string(FindPlenty()), kOpening);
        Tap("Close", kLook);
    }
    for (int left = std::clamp(tickets / 3, 1, kind_.hurries ? 5 : 10); left > 0 && Tap("Raid", kLook); --left) {
        GoOn();  // the contents of the chest come first
        Tap("TakeRaid", kPayOut);
        GoOn();
    }
    Tap("Back");
}

// Looks after the creatures, then does other things, beginning with the most overdue. Stops after the time that this
// player likes to spend on all that.
void Person::LookAround(int day) {
    const double until = Now() + kind_.minutes * 60 * kind_.walks;
    ChooseRoad();
    if (UtilityMethods::GetMonsterCollectionSpace() < kMinFreePlaces)
        Follow(*std::ranges::find(Habits(), State::Type(State::Conversion()), &Habit::screen));
    LookAfterFriends((Now() + until) / 2);  // before everything is spent on something else
    struct Errand {
        std::string name;
        int every;
        std::function<void()> run;
    };
    std::vector<Errand> errands = {{"presents", 2, [this] { TakePresents(); }},
                                   {"tokens", 7, [&] { CallMonsters(until); }}};
    const int crowd = DataLayer::Instance()->UserGameData->monster_count;
    for (const Habit& habit : Habits())
        if (habit.crowd <= crowd)
            errands.push_back({std::to_string(&habit - Habits().data()), habit.every, [&] { Follow(habit); }});
    const auto turns_missed = [&](const Errand& errand) {
        return double(day + 1 - diary_.Total("did " + errand.name)) / errand.every;
    };
    std::ranges::stable_sort(errands, std::greater(), turns_missed);
    for (const Errand& errand : errands) {
        if (Now() > until || turns_missed(errand) < 1) break;
        errand.run();
        diary_.Note("did " + errand.name, day + 1);
    }
    ChooseRoad();
}

// ---- Fights ----

// Changes to the next road once one is won: the same places later in the evening, with harder battles.
void Person::ChooseRoad() {
    const UserData& user = *DataLayer::Instance()->UserGameData;
    const auto has_won = [&](BattleTier tier) { return user.GetBattleProgressBit(kLastBattle, tier, true); };
    const char* road = has_won(BattleTier::Hard) ? "Extreme" : has_won(BattleTier::Normal) ? "Hard" : "Normal";
    const BattleTier tier = has_won(BattleTier::Hard)     ? BattleTier::Extreme
                            : has_won(BattleTier::Normal) ? BattleTier::Hard
                                                          : BattleTier::Normal;
    if (user.CurrentBattleTier() == tier || !Reach({.screen = State::WorldMap(), .way = {"World"}})) return;
    Tap(road, kOpening);
    GoOn();
}

FightRecord Person::BeginFight() {
    diary_.Count("fights");
    FightRecord fight = FightRecord::Begin();
    fight.evening = int(diary_.Total("evenings"));
    const bool is_main = UtilityMethods::IsCampaignBattle(BattleLoader::Instance()->BattleEntry->BattleType);
    const BattleTier tier{fight.tier};
    const std::string tries = "tries " + std::to_string(fight.tier) + " " + std::to_string(fight.battle);
    if (DataLayer::Instance()->UserGameData->GetBattleProgressBit(fight.battle, tier, is_main))
        fight.number = 0;  // won before, so this isn't counted as an attempt
    else
        fight.number = int(diary_.Total(tries)) + 1;
    if (fight.number > 0) diary_.Count(tries);
    return fight;
}

void Person::EndFight(FightRecord& fight, bool is_won) {
    if (!is_won) diary_.Count("defeats");
    Tell((is_won ? "won battle " : "lost battle ") + std::to_string(fight.battle));
    FILE* table = Table.empty() || fight.number == 0 ? nullptr : std::fopen(Table.c_str(), "a");
    if (!table) return;
    fight.is_won = is_won;
    fight.Write(table);
    std::fprintf(table, "  %s\n", kind_.name);
    std::fclose(table);
}

void Person::Fight(double until) {
    if (!StateManager::IsState<State::Battle>()) GoTo(State::Map());
    BeginnerBot fighter(kind_.hand);
    fighter.Pace = kind_.pace;
    fighter.Thought = kind_.thought;
    const bool lacks_help = IsHelpMissing();  // then the player may also hatch creatures for coins
    fighter.Saves = !lacks_help && (kind_.hurries || IsTeamHungry());
    if (lacks_help)
        fighter.Hatches = kind_.hurries ? 3 : 6;
    else if (kind_.hurries)
        fighter.Hatches = DataLayer::Instance()->UserGameData->monster_count < kMinMonsters ? 3 : 1;
    fighter.Feeds = !is_for_others_;
    fighter.Gathers = !kind_.hurries;
    fighter.Fetches = false;
    bool is_fighting = false, has_won = false;
    long won = 0;
    FightRecord fight;
    double last = Now();  // when a fight began or ended, or the player went back to the map
    const auto play = [&] {
        // Now and then, the player tries what a battle offers besides fighting: an item, an ad, another attempt.
        // "Cancel" closes the question that opens if another attempt is too expensive.
        if (is_fighting && engine::RandomInt(0, 900) == 0) engine::Finger::Tap("Use");
        if (is_fighting && engine::RandomInt(0, 60) == 0)
            engine::Finger::Tap("Film") || engine::Finger::Tap("Revive") || engine::Finger::Tap("Cancel");
        if (Now() < rests_until_) return;
        // If a battle is offered right after a victory, a player who has won the whole story looks for a more useful
        // one on the map.
        if (std::exchange(has_won, false) && StateManager::IsState<State::BattleSelect>() && IsFree())
            return StateManager::ChangeState<State::Map>();
        if (kind_.hurries && StateManager::IsState<State::Battle>() && !CombatSystemBase::IsNull() &&
            !CombatSystemBase::Instance()->SpeedUpEnable())
            engine::Finger::Tap("Speed");
        fighter.Play();
        rests_until_ = fighter.RestsUntil();
        if (StateManager::IsState<State::Battle>() == is_fighting || StateManager::IsChangingState()) return;
        if (!is_fighting) {
            won = diary_.Total("deed DefeatBattle");
            fight = BeginFight();
        } else {
            EndFight(fight, diary_.Total("deed DefeatBattle") > won);
        }
        has_won = is_fighting && diary_.Total("deed DefeatBattle") > won && BeginnerBot::HasWon(kLastBattle);
        is_fighting = !is_fighting;
        last = Now();
        if (!is_fighting && !kind_.hurries) rests_until_ = Now() + kSecondsToRead;
    };
    while (Now() < until) {
        // BeginnerBot finds no way from the notice board to a fight, so this waits only briefly there.
        const auto has_lost_way = [&] {
            return !is_fighting &&
                   Now() - last > (StateManager::IsState<State::TeamBuildingDrafts>() ? 10 : kSecondsBetweenFights);
        };
        Run([&] { return play(), Now() >= until || has_lost_way(); }, until - Now() + 1);
        if (is_fighting || Now() >= until) continue;
        if (Tap("GetKeys") && Tap("Confirm", kOpening)) Tell("buys keys");
        Tell("goes back to the map from " + Surroundings());
        diary_.Count("lost the way in " + std::string(StateManager::CurrentState().Name()));
        if (!GoTo(State::Map()))
            diary_.Count("trouble: no way back from " + std::string(StateManager::CurrentState().Name()));
        last = Now();
    }
    if (!Run([&] { return play(), !is_fighting; }, 900))  // a fight is played to its end
        diary_.Count("trouble: battle " + std::to_string(fight.battle) + " doesn't end: " + Surroundings());
}

void Person::FightInArena(double until) {
    BeginnerBot fighter(Hand::Auto);
    fighter.Pace = kind_.pace;
    fighter.Fetches = false;
    for (int fight = 0; fight < kind_.arena_fights && Now() < until; ++fight) {
        if (!Reach({State::PvPArena(), {"ToArena"}})) return;
        GoOn();
        if (fight == 0) team_care::FormArenaTeams();
        if (!Tap("Search") || !Run([&] { return IsFree() && engine::Finger::CanTap(Object::Find("Go")); }, 60)) return;
        if (engine::RandomInt(0, 8) == 0 && Tap("Another")) Run([&] { return IsFree(); }, 60);
        Tap("Go", kOpening);
        Run([&] { return StateManager::IsState<State::BattlePvP>() && IsFree(); }, 60);
        if (engine::RandomInt(0, 20) == 0 && Tap("PlayerReportButton", kOpening)) Tap("ReportButton", kOpening);
        const auto is_over = [] {
            return engine::Finger::CanTap(Object::Find("Home")) || !StateManager::IsState<State::BattlePvP>();
        };
        if (!Run([&] { return fighter.Play(), is_over(); }, 900))
            diary_.Count("trouble: a fight in the arena doesn't end: " + Surroundings());
        Tap("Home");
        GoOn();
    }
}

// ---- The evening ----

bool Person::Start(int day) {
    game::WaitForBackgroundWork();
    if (!GameBaseLoader::IsNull()) engine::Loop::Restart();
    SetClockByFrames(Evening(day));
    engine::Preferences::SetInt("TermsAccepted", 1);
    return Kernel::Boot() && Run([] { return !GameBaseLoader::IsNull() && GameBaseLoader::Instance()->Loaded; });
}

// Returns whether client and server have the same records; also true if the player can't go to the map, as during a
// battle. The client counts the contents of a chest only once it is opened, so they may agree a little later.
bool Person::Agrees() {
    std::vector<std::string> differences;
    for (int attempt = 0; attempt < 3; ++attempt) {
        GoOn();
        if (StateManager::IsState<State::Battle>() || !GoTo(State::Map())) return true;
        GoOn();
        Pause(3 + 5 * attempt);
        const auto comparison = CompareRecords();
        if (!Run([&] { return comparison.IsDone(); })) return false;
        differences = comparison.Result();
        if (differences.empty()) return true;
    }
    for (const std::string& difference : differences) diary_.Count("trouble: server and game differ: " + difference);
    return false;
}

void Person::EndSuddenly() const {
    diary_.Save();
    engine::Preferences::Save();  // otherwise the speed of the disk would decide whether the last changes are kept
    std::raise(SIGKILL);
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
        disturb_ = [this] {
            const engine::Ref<GameBaseLoader> before = GameBaseLoader::Instance();
            before->ReloadGame();
            Run([&] {  // until the game has reloaded, nothing can be tapped
                return !before && !GameBaseLoader::IsNull() && GameBaseLoader::Instance()->Loaded && IsFree();
            });
        };
    } else if (const std::string once = "killed on day " + std::to_string(day + 1); day % 9 == 2 && !diary_.Has(once)) {
        disturb_ = [this, once] {
            diary_.Count(once);
            EndSuddenly();
        };
    }
}

bool Person::SpendEvening(int day, bool ends_week) {
    diary_.Note("begun evenings", day + 1);  // tells the day if the game crashes
    diary_.Save();
    if (!Start(day)) {
        diary_.Count("trouble: the game doesn't start on day " + std::to_string(day + 1));
        diary_.Save();
        return false;
    }
    Disturb(day);
    is_for_others_ = BeginnerBot::HasWon(kLastBattle) && day % 3 == 2;
    // The first evening lasts at least as long as its lessons.
    end_ = Now() + 60 * (day == 0 ? std::max(kind_.minutes, kMinMinutesOfFirstEvening) : kind_.minutes);
    GoOn();
    if (BeginnerBot::HasWon(9)) {
        LookAround(day);
        Raid();
    }
    if (kind_.arena_fights > 0) FightInArena(Now() + (end_ - Now()) / 3);
    LookIntoIncubators();
    // Seconds that are kept for creatures outside the team.
    const double rest = is_for_others_ ? kind_.minutes * 60 / 12 : 0;
    Fight(end_ - std::max(30.0, rest));
    Pause(kOpening);  // the player may just have been on the way to another fight
    if (BeginnerBot::HasWon(9)) {
        // Spends what the fights have brought.
        if (is_for_others_)
            LookAfterFriends(end_ + 60);
        else
            LookAfterTeam(end_ + 30);
        LookIntoIncubators();
        Follow(Habits().back());
    }
    engine::SetNetworkReachable(true);
    disturb_ = {};
    const bool agrees = Agrees();
    diary_.EndEvening(day, ends_week);
    return agrees;
}

}  // namespace trial
