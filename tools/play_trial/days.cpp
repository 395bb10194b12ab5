#include "days.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "content/config/build_settings.h"
#include "core/base/dispatcher.h"
#include "core/state/state_components.h"
#include "core/state/state_manager.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "devtools/beginner.h"
#include "devtools/record_check.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "engine/ui/control.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "meta/stats.h"
#include "monsters/monster_collection.h"
#include "monsters/monster_data.h"
#include "persistence/fablecrest_orvane_accounts.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"

using engine::Object;
using game::StateManager;
namespace State = game::State;

namespace trial {
namespace {

struct Person {
    const char* name;
    double minutes;          // a day
    bool (*comes)(int day);  // whether he plays on that day
};
bool Always(int) {
    return true;
}
bool OnWeekends(int day) {
    return (day % 7 == 5 || day % 7 == 6) && (day < 30 || day > 50);
}
constexpr Person kPeople[] = {{"five minutes", 5, Always},
                              {"half an hour", 30, Always},
                              {"an hour", 60, Always},
                              {"weekends, and three weeks away", 40, OnWeekends},
                              {"taps whatever he sees", 10, Always}};

// Where an evening leads, in this order.
constexpr const char* kScreens[] = {"Hub",
                                    "LoginCalendar",
                                    "DailyLogin",
                                    "Quest",
                                    "Gacha",
                                    "Incubation",
                                    "SeasonalEvent",
                                    "ChallengeEvent",
                                    "Shop",
                                    "Upgrade",
                                    "Crafting",
                                    "MonsterCollection",
                                    "Conversion",
                                    "TeamBuildingDrafts",
                                    "PvPArena",
                                    "TrophyRoad",
                                    "BoosterCollection",
                                    "WorldMap"};
constexpr int kTapsOnAScreen = 12;
constexpr double kPatience = 300;
const engine::DateTime kBegin = engine::DateTime::From(2026, 12, 24, 19);  // an evening

using Names = std::set<std::string>;

bool Run(const std::function<bool()>& condition, double patience = kPatience) {
    for (const double end = engine::Clock::RealNow() + patience; engine::Clock::RealNow() < end;) {
        if (condition()) return true;
        engine::Loop::Step();
        while (engine::HttpIsBusy()) std::this_thread::sleep_for(std::chrono::microseconds(20));
    }
    return false;
}
void Wait(int frames) {
    Run([&] { return frames-- == 0; });
}
bool IsIdle() {
    return !StateManager::IsChangingState() && !game::Dispatcher::Instance()->IsServerBusy();
}

// ---- A visit ----

bool Begin(int day) {
    engine::SetDeviceClock([time = kBegin.AddDays(day), begin = engine::Clock::RealNow()] {
        return time + engine::TimeSpan::FromSeconds(engine::Clock::RealNow() - begin);
    });
    if (day > 0) engine::Loop::Restart();
    engine::Preferences::SetInt("TermsAccepted", 1);
    return game::Kernel::Boot() &&
           Run([] { return !game::GameBaseLoader::IsNull() && game::GameBaseLoader::Instance()->Loaded; });
}

void TapSomething() {
    std::vector<Object*> choice;
    for (const auto* control : Object::FindAll<engine::Control>())
        if (engine::Finger::CanTap(control->GetObject())) choice.push_back(control->GetObject());
    if (!choice.empty()) engine::Finger::Tap(choice[size_t(engine::RandomInt(0, int(choice.size())))]);
    Wait(engine::RandomInt(5, 40));
}

bool Open(const State::Type& screen) {
    if (!Run(IsIdle, 60)) return false;
    if (StateManager::CurrentState() != screen) StateManager::ChangeState(screen);
    return Run([&] { return IsIdle() && StateManager::CurrentState() == screen; }, 60);
}

// Each screen stands in the village or on the map.
bool Reach(const State::Type& screen) {
    for (const char* from : {"Hub", "Map"})
        if (Open(State::Type::Find(from)) && StateManager::Instance()->GetRoot(screen)) return Open(screen);
    return false;
}

void LookAround(Names& seen) {
    for (const char* name : kScreens) {
        if (game::Beginner::Lesson() != "" || StateManager::IsState<State::Battle>()) break;
        if (!Reach(State::Type::Find(name))) continue;
        for (int tap = 0; tap < kTapsOnAScreen; ++tap) {
            if (const State::Type now = StateManager::CurrentState()) seen.insert(std::string(now.Name()));
            TapSomething();
        }
    }
    if (!StateManager::IsState<State::Battle>()) Open(State::Map());
}

// Client and server know the same of him.
int Differences() {
    const auto comparison = game::CompareRecords();
    if (!Run([&] { return comparison.IsDone(); })) return 1;
    for (const std::string& difference : comparison.Result()) std::printf("    %s\n", difference.c_str());
    return int(comparison.Result().size());
}

void TellWeek(int day) {
    const game::DataLayer& data = *game::DataLayer::Instance();
    int battles = 0, highest = 0;
    while (battles < 85 && game::Beginner::HasWon(battles)) ++battles;
    for (const auto& creature : game::MonsterCollection::Instance()->GetMonstersList())
        highest = std::max<int>(highest, creature->Level);
    std::printf("  day %3d: %2d battles, level %2d, %6d coins, %4d gems, %3zu creatures up to level %d\n", day + 1,
                battles, *data.UserGameData->lvl, *data.UserCurrencyData->SoftCurrency,
                *data.UserCurrencyData->HardCurrency, game::MonsterCollection::Instance()->GetMonstersList().size(),
                highest);
}

// What he has met goes into a file: each lives in a process of his own.
bool Live(const Person& person, int days, const std::string& folder) {
    engine::SetLogLevel(engine::LogLevel::Error);
    if (!engine::OpenPackage(ASSETS_FOLDER) || !game::OpenContent(CONTENT_FOLDER) || !engine::OpenPlayerData(folder))
        return std::puts("There is no content here: build it first, with ./play or ./test"), false;
    engine::SeedSharedRandom(int(&person - kPeople) + 1);
    Names seen, counted;
    int differences = 0;
    for (int day = 0; day < days; ++day) {
        if (!person.comes(day)) continue;
        if (!Begin(day)) return std::printf("  day %d: the game doesn't start\n", day + 1), false;
        game::Stats::Instance()->StatLoggedEvent.Add(game::Stats::Instance(), [&](const game::Stats::StatArgs& stat) {
            counted.insert(std::string(engine::EnumName(stat.Type)));
        });
        game::Stats::Instance()->StatLoggedBatchedEvent.Add(game::Stats::Instance(), [&](const auto& batch) {
            for (const auto& stat : batch.Stats) counted.insert(std::string(engine::EnumName(stat.Type)));
        });
        game::Beginner beginner;
        const double end = engine::Clock::RealNow() + person.minutes * 60;
        if (day > 0) LookAround(seen);
        Run([&] { return beginner.Play(), engine::Clock::RealNow() >= end; }, person.minutes * 60 + 60);
        if (Run(IsIdle, 60) && !StateManager::IsState<State::Battle>()) differences += Differences();
        if (day % 7 == 6 || day == days - 1) TellWeek(day);
    }
    std::ofstream met(folder + "/met");
    for (const std::string& name : seen) met << "screen " << name << "\n";
    for (const std::string& name : counted) met << "deed " << name << "\n";
    return differences == 0;
}

}  // namespace

bool LiveForDays(int days) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    Names met;
    int unlucky = 0;
    for (const Person& person : kPeople) {
        std::printf("%s\n", person.name);
        std::string folder = (std::filesystem::temp_directory_path() / "days-XXXXXX").string();
        if (!mkdtemp(folder.data())) return false;
        const pid_t life = fork();
        if (life == 0) {
            const bool is_well = Live(person, days, folder);
            std::fflush(stdout);
            _exit(is_well ? 0 : 1);
        }
        int status = 0;
        waitpid(life, &status, 0);
        if (status != 0) std::printf("  %s\n", WIFSIGNALED(status) ? "the game broke down" : "he couldn't go on");
        unlucky += status != 0;
        std::ifstream file(folder + "/met");
        for (std::string line; std::getline(file, line);) met.insert(line);
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }
    std::puts("Never met by anybody:");
    for (const char* screen : kScreens)
        if (!met.contains(std::string("screen ") + screen)) std::printf("  screen %s\n", screen);
    for (const std::string_view stat : engine::EnumOf<game::StatType>().Names())
        if (!met.contains("deed " + std::string(stat))) std::printf("  deed %s\n", std::string(stat).c_str());
    return unlucky == 0;
}

}  // namespace trial
