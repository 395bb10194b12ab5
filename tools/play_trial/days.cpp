#include "days.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <string>
#include <vector>

#include "content/config/build_settings.h"
#include "engine/base/log.h"
#include "engine/core/loop.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "person.h"
#include "unmet.h"

namespace trial {
namespace {

bool Always(int) {
    return true;
}
bool OnWeekends(int day) {
    return (day % 7 == 2 || day % 7 == 3) && (day < 30 || day > 50);  // the first day is a Thursday
}

using game::Hand;
Kind kinds[] = {
    {.name = "five minutes a day",
     .minutes = 5,
     .comes = Always,
     .hand = Hand::Simple,
     .pace = 1.2,
     .thought = 2,
     .walks = 0.3,
     .hurries = true},
    {.name = "half an hour",
     .minutes = 30,
     .comes = Always,
     .hand = Hand::Simple,
     .pace = 2.5,
     .thought = 3,
     .arena_fights = 2},
    {.name = "an hour",
     .minutes = 60,
     .comes = Always,
     .hand = Hand::Simple,
     .pace = 2.5,
     .thought = 3,
     .arena_fights = 7},
    {.name = "weekends, and three weeks away",
     .minutes = 40,
     .comes = OnWeekends,
     .hand = Hand::Thinking,
     .pace = 2.5,
     .thought = 7,
     .arena_fights = 3},
    // Auto play uses no items, so this player keeps their tea and soup.
    {.name = "taps whatever shines",
     .minutes = 10,
     .comes = Always,
     .hand = Hand::Auto,
     .pace = 0.8,
     .arena_fights = 1,
     .hurries = true,
     .taps_everything = true},
};
// At least one player must meet each diary entry that begins like this, unless WhyUnmet() has a reason.
constexpr const char* kEntriesToMeet[] = {"screen ",  "deed ",  "lesson ", "feature ",
                                          "request ", "reply ", "earned ", "spent "};
// Diary entries that begin like this are printed for each player at the end, in this order.
constexpr const char* kPrintedEntries[] = {"trouble", "id ", "longest", "letters", "won ", "all ", "left in week "};

constexpr int kMostFalls = 5;  // crashes of the game, after which a player gives up

// The exit codes of a player's process.
enum Outcome { Well, Unwell, NoContent };

// Plays the evenings from day `first` on. Runs in a process of its own, which ends early if the game crashes or is
// killed.
Outcome Live(const Kind& kind, int first, int days, const std::string& folder, const Wishes& wishes) {
    engine::SetLogLevel(engine::LogLevel::Error);
    if (!engine::OpenPackage(ASSETS_FOLDER) || !game::OpenContent(CONTENT_FOLDER) || !engine::OpenPlayerData(folder))
        return NoContent;
    engine::Loop::On(engine::Phase::EndOfFrame, engine::Preferences::SaveChanges);
    Person person(kind, wishes.luck * 10000 + int(&kind - kinds) * 1000 + first, folder, wishes.tells);
    person.Table = wishes.table;
    bool is_well = true;
    for (int day = first, next = 0; day < days; day = next) {
        for (next = day + 1; next < days && !kind.comes(next);) ++next;
        if (kind.comes(day)) is_well &= person.SpendEvening(day, next / 7 > day / 7 || next == days);
    }
    return is_well ? Well : Unwell;
}

struct Life {
    const Kind* kind;
    std::string folder;
    pid_t process = 0;
    int falls = 0;
    bool is_well = true;
};

void Begin(Life& life, int first, int days, const Wishes& wishes) {
    std::fflush(stdout);
    life.process = fork();
    if (life.process != 0) return;
    const Outcome outcome = Live(*life.kind, first, days, life.folder, wishes);
    std::fflush(stdout);
    _exit(outcome);
}

// Call it when a player's process has ended. If the game was killed, the player repeats the evening. If it has crashed,
// the player continues on the next day.
void GoOn(Life& life, int status, int days, const Wishes& wishes) {
    Diary::Counts diary = Diary::Read(life.folder);
    const int complete = int(diary["evenings"].total);
    life.process = 0;
    if (WIFEXITED(status)) {
        life.is_well &= WEXITSTATUS(status) == Well;
        if (WEXITSTATUS(status) == NoContent)
            std::puts("There is no content here: build it first, with ./play or ./test");
        return;
    }
    if (WTERMSIG(status) == SIGKILL) return Begin(life, complete, days, wishes);
    const int day = std::max(complete + 1, int(diary["begun evenings"].total));
    life.is_well = false;
    std::printf("%s: the game crashed on day %d: %s\n", life.kind->name, day, strsignal(WTERMSIG(status)));
    if (++life.falls < kMostFalls) Begin(life, day, days, wishes);
}

bool HadTrouble(const Life& life) {
    return std::ranges::any_of(Diary::Read(life.folder), [](const auto& entry) {
        return entry.first.starts_with("trouble") || entry.first.starts_with("id ");
    });
}

void Tell(const Life& life) {
    std::printf("\n%s\n%s", life.kind->name, Diary::Page(life.folder).c_str());
    const Diary::Counts diary = Diary::Read(life.folder);
    for (const std::string_view kind : kPrintedEntries)
        for (const auto& [what, counted] : diary)
            if (what.starts_with(kind) && counted.total > 0) std::printf("  %s: %ld\n", what.c_str(), counted.total);
}

// Prints everything in the game that no player has met and for which WhyUnmet() has no reason. Returns true if there is
// no such thing.
bool TellNeverMet(const std::vector<Life>& lives, int days) {
    Diary::Counts all;
    for (const Life& life : lives)
        for (const auto& [what, counted] : Diary::Read(life.folder)) all[what].total += std::abs(counted.total);
    std::string unmet;
    for (const auto& [what, counted] : all) {
        const auto is_one_of = [&](const char* kind) { return what.starts_with(kind); };
        if (counted.total == 0 && std::ranges::any_of(kEntriesToMeet, is_one_of) && WhyUnmet(what, days).empty())
            unmet += "  " + what + "\n";
    }
    std::printf("\nMet by none of them, without a reason in unmet.cpp:\n%s",
                unmet.empty() ? "  nothing\n" : unmet.c_str());
    return unmet.empty();
}

bool CopyPlayer(const std::string& player, const std::string& place) {
    std::error_code error;
    std::filesystem::create_directories(place, error);
    std::filesystem::copy(player, place,
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing,
                          error);
    if (error) std::printf("  %s can't be copied to %s: %s\n", player.c_str(), place.c_str(), error.message().c_str());
    return !error;
}

bool Keep(const std::string& player, const std::string& place, engine::DateTime next_day) {
    if (!CopyPlayer(player, place)) return false;
    std::printf("  ./play --data %s --date %s\n", place.c_str(),
                engine::FormatDate(next_day, "yyyy-MM-dd'T'HH:mm").c_str());
    return true;
}

}  // namespace

bool LiveForDays(int days, const Wishes& wishes) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    std::vector<Life> lives;
    for (Kind& kind : kinds) {
        if (wishes.only > 0 && &kind != &kinds[wishes.only - 1]) continue;
        kind.minutes = std::min(kind.minutes, wishes.most_minutes);
        std::string folder = (std::filesystem::temp_directory_path() / "days-XXXXXX").string();
        if (!mkdtemp(folder.data())) return false;
        lives.push_back({.kind = &kind, .folder = folder});
        if (!wishes.from.empty()) CopyPlayer(wishes.from + "/" + std::to_string(&kind - kinds + 1), folder);
    }
    for (Life& life : lives) Begin(life, int(Diary::Read(life.folder)["evenings"].total), days, wishes);
    for (int status = 0; const pid_t ended = waitpid(-1, &status, 0);) {
        const auto life = std::ranges::find(lives, ended, &Life::process);
        if (life != lives.end()) GoOn(*life, status, days, wishes);
        if (std::ranges::all_of(lives, [](const Life& other) { return other.process == 0; })) break;
    }
    for (Life& life : lives) {
        Tell(life);
        life.is_well &= !HadTrouble(life);
    }
    const bool is_whole = TellNeverMet(lives, days) || wishes.only > 0;
    if (!wishes.kept.empty()) std::puts("\nTo continue in their place:");
    for (const Life& life : lives) {
        const std::string place = wishes.kept + "/" + std::to_string(life.kind - kinds + 1);
        if (wishes.kept.empty() || Keep(life.folder, place, Evening(days))) std::filesystem::remove_all(life.folder);
    }
    return is_whole && std::ranges::all_of(lives, &Life::is_well);
}

}  // namespace trial
