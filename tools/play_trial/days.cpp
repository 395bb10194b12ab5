#include "days.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "content/config/build_settings.h"
#include "engine/base/log.h"
#include "engine/core/loop.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "person.h"

namespace trial {
namespace {

bool Always(int) {
    return true;
}
bool OnWeekends(int day) {
    return (day % 7 == 2 || day % 7 == 3) && (day < 30 || day > 50);  // the first day is a Thursday
}

using game::Hand;
const Kind kKinds[] = {
    {.name = "five minutes a day", .minutes = 5, .comes = Always, .hand = Hand::Simple, .pace = 1},
    {.name = "half an hour",
     .minutes = 30,
     .comes = Always,
     .hand = Hand::Thinking,
     .pace = 1,
     .arena_fights = 2,
     .is_thorough = true},
    {.name = "an hour",
     .minutes = 60,
     .comes = Always,
     .hand = Hand::Thinking,
     .pace = 1,
     .arena_fights = 7,
     .is_thorough = true},
    {.name = "weekends, and three weeks away",
     .minutes = 40,
     .comes = OnWeekends,
     .hand = Hand::Simple,
     .pace = 1,
     .arena_fights = 3,
     .is_thorough = true},
    {.name = "taps whatever shines",
     .minutes = 10,
     .comes = Always,
     .hand = Hand::Auto,
     .pace = 0.5,
     .arena_fights = 1,
     .taps_everything = true},
};
constexpr int kMostFalls = 5;  // of the game, for one person

// The exit codes of an evening's process.
enum Outcome { Well, Unwell, NoContent };

// From that day on, in a process of his own, until he or the game ends.
Outcome Live(const Kind& kind, int first, int days, const std::string& folder, bool tells) {
    engine::SetLogLevel(engine::LogLevel::Error);
    if (!engine::OpenPackage(ASSETS_FOLDER) || !game::OpenContent(CONTENT_FOLDER) || !engine::OpenPlayerData(folder))
        return NoContent;
    engine::Loop::On(engine::Phase::EndOfFrame, engine::Preferences::SaveChanges);
    Person person(kind, int(&kind - kKinds) * 1000 + first, folder, tells);
    bool is_well = true;
    for (int day = first; day < days; ++day)
        if (kind.comes(day)) is_well &= person.SpendEvening(day, day == days - 1);
    return is_well ? Well : Unwell;
}

struct Life {
    const Kind* kind;
    std::string folder;
    pid_t process = 0;
    int falls = 0;
    bool is_well = true;
};

void Begin(Life& life, int first, int days, bool tells) {
    std::fflush(stdout);
    life.process = fork();
    if (life.process != 0) return;
    const Outcome outcome = Live(*life.kind, first, days, life.folder, tells);
    std::fflush(stdout);
    _exit(outcome);
}

// Whoever was killed goes on with the same evening, whoever saw the game break down with the next one.
void GoOn(Life& life, int status, int days, bool tells) {
    const int next = int(Diary::Read(life.folder)["evenings"].total);
    life.process = 0;
    if (WIFEXITED(status)) {
        life.is_well &= WEXITSTATUS(status) == Well;
        if (WEXITSTATUS(status) == NoContent)
            std::puts("There is no content here: build it first, with ./play or ./test");
        return;
    }
    const bool was_killed = WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
    if (!was_killed) {
        life.is_well = false;
        std::printf("%s: the game broke down on day %d\n", life.kind->name, next + 1);
        if (++life.falls == kMostFalls) return;
    }
    Begin(life, next + !was_killed, days, tells);
}

void Tell(const Life& life) {
    std::printf("\n%s\n%s", life.kind->name, Diary::Page(life.folder).c_str());
    for (const auto& [what, counted] : Diary::Read(life.folder))
        for (const char* worth : {"trouble", "longest", "chapter ", "id "})
            if (what.starts_with(worth)) std::printf("  %s: %ld\n", what.c_str(), counted.total);
}

// What the game has, and none of them has met.
int TellNeverMet(const std::vector<Life>& lives) {
    Diary::Counts all;
    for (const Life& life : lives)
        for (const auto& [what, counted] : Diary::Read(life.folder)) all[what].total += counted.total;
    std::puts("\nNever met by anybody:");
    int count = 0;
    for (const auto& [what, counted] : all)
        if (counted.total == 0) std::printf("  %s\n", what.c_str()), ++count;
    return count;
}

void Keep(const std::string& player, const std::string& place, engine::DateTime next_day) {
    std::error_code error;
    std::filesystem::create_directories(place, error);
    std::filesystem::copy(player, place,
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing,
                          error);
    if (error) return void(std::printf("  he can't be kept: %s\n", error.message().c_str()));
    std::printf("  to go on in his place: ./play --data %s --date %s\n", place.c_str(),
                engine::FormatDate(next_day, "yyyy-MM-dd'T'HH:mm").c_str());
}

}  // namespace

bool LiveForDays(int days, const std::string& kept, int only, bool tells) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    std::vector<Life> lives;
    for (const Kind& kind : kKinds) {
        if (only > 0 && &kind != &kKinds[only - 1]) continue;
        std::string folder = (std::filesystem::temp_directory_path() / "days-XXXXXX").string();
        if (!mkdtemp(folder.data())) return false;
        lives.push_back({.kind = &kind, .folder = folder});
    }
    for (Life& life : lives) Begin(life, 0, days, tells);
    for (int status = 0; const pid_t ended = waitpid(-1, &status, 0);) {
        const auto life = std::ranges::find(lives, ended, &Life::process);
        if (life != lives.end()) GoOn(*life, status, days, tells);
        if (std::ranges::all_of(lives, [](const Life& one) { return one.process == 0; })) break;
    }
    for (const Life& life : lives) Tell(life);
    TellNeverMet(lives);
    for (const Life& life : lives) {
        if (!kept.empty()) Keep(life.folder, kept + "/" + std::to_string(life.kind - kKinds + 1), Evening(days));
        std::filesystem::remove_all(life.folder);
    }
    return std::ranges::all_of(lives, &Life::is_well);
}

}  // namespace trial
