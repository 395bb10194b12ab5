/*
 * Measures how long turns take by playing battles of the story and the arena frame by frame.
 * TellTurns() picks battles evenly from each chapter, and Watch() plays each one and returns its
 * turns. SumUp() then sorts them by side and kind, and prints the median, the slowest tenth and
 * the longest. The shared random numbers are seeded anew for each battle.
 */
#include "turns.h"

#include <algorithm>
#include <cstdio>
#include <string>
#include <tuple>
#include <vector>

#include "bare_hand.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "devtools/standalone_battle.h"
#include "devtools/turn_watch.h"
#include "engine/base/ordered_map.h"
#include "engine/base/random.h"
#include "engine/core/loop.h"
#include "engine/platform/http.h"
#include "server/cloud/rivals.h"

using game::StandaloneBattle;
using game::TurnWatch;

namespace {

constexpr double kFrame = 1.0 / 60;      // seconds
constexpr double kLongestBattle = 1200;  // seconds of play

// The team is always the same three species, two levels above the strongest enemy at the first
// difficulty. With enemies of levels 4 and 7, all three get level 9.
StandaloneBattle::Setting MakeFight(const game::BattleTableEntry& entry) {
    int level = 1;
    for (const auto& round : entry.Rounds)
        for (const auto& enemy : round.MonstersInternal[0]) level = std::max(level, enemy.Level);
    StandaloneBattle::Setting setting = {.pid = entry.PID};
    for (const unsigned species : {1u, 9u, 5u}) setting.monsters.push_back({species, level + 2});
    return setting;
}

std::vector<TurnWatch::Turn> Watch(StandaloneBattle::Setting setting, game::Hand hand) {
    setting.plays_itself = hand == game::Hand::Auto;
    StandaloneBattle battle(setting);
    BareHand player(hand);
    TurnWatch watch;
    int frames = 0;
    // Stops a battle that doesn't end after 72000 frames, which are 1200 seconds at 60 frames a
    // second.
    while (battle.Advance() && frames * kFrame < kLongestBattle) {
        engine::Loop::Step(kFrame);
        // No frame passes while a request is under way, so a slow reply doesn't use up the
        // battle's frames.
        while (engine::HttpIsBusy()) {
        }
        // The player acts in every twentieth frame, three times per second of play.
        if (++frames % 20 == 0) player.Play();
        watch.Look();
    }
    return watch.Turns();
}

enum Kind { Plain, Cascade, Change, Special, Round };

// A turn gets one kind only, and the first match wins: a special that also replaces a creature
// counts as Special.
Kind KindOf(const TurnWatch::Turn& turn) {
    if (turn.has_new_round) return Round;
    if (turn.has_special) return Special;
    if (turn.has_change) return Change;
    return turn.cascade > 1 ? Cascade : Plain;
}

void SumUp(const std::vector<TurnWatch::Turn>& turns) {
    const std::tuple<const char*, bool, Kind> rows[] = {
        {"a move", false, Plain},
        {"a move, cascade", false, Cascade},
        {"a move, creature replaced", false, Change},
        {"a move, next round", false, Round},
        {"a special", false, Special},
        {"the enemy", true, Plain},
        {"the enemy, cascade", true, Cascade},
        {"the enemy, creature replaced", true, Change},
        {"the enemy's special", true, Special},
    };
    for (const auto& [name, is_enemys, kind] : rows) {
        std::vector<double> seconds;
        for (const TurnWatch::Turn& turn : turns)
            if (turn.is_enemys == is_enemys && KindOf(turn) == kind) seconds.push_back(turn.seconds);
        // Must precede `at`, where size() - 1 would wrap around for an empty list.
        if (seconds.empty()) continue;
        std::ranges::sort(seconds);
        // The index is rounded down: of 11 turns, the median is at index 5, the 90th percentile at
        // 9, and the longest at 10.
        const auto at = [&](size_t percent) { return seconds[(seconds.size() - 1) * percent / 100]; };
        std::printf("  %-28s %4zu turns: median %4.1f s, one in ten over %4.1f, the longest %4.1f\n", name,
                    seconds.size(), at(50), at(90), at(100));
    }
}

}  // namespace

void TellTurns(int battles, game::Hand hand, bool tells_all, StandaloneBattle::Setting (*draw_rival)(int)) {
    constexpr int kStory = 85;  // battles of the story; side battles have higher numbers
    engine::OrderedMap<int, std::vector<const game::BattleTableEntry*>> chapters;
    for (const auto& [name, battle] : game::BattlesDataTable::Instance()->Entries)
        if (battle->PID < kStory) chapters[battle->Chapter].push_back(battle.get());

    const auto tell = [&](const std::string& where, const auto& draw, size_t count) {
        std::vector<TurnWatch::Turn> all;
        for (size_t i = 0; i < size_t(battles); ++i) {
            // Seeding before `draw` covers the choice of the fight as well as its course. A battle
            // that is drawn twice in a chapter gets different seeds.
            engine::SeedSharedRandom(unsigned(i + 1));
            // Spreads the battles over the whole list: 5 out of 10 entries are 0, 2, 4, 6 and 8,
            // while 20 out of 10 take each entry twice.
            const StandaloneBattle::Setting fight = draw(i * count / size_t(battles));
            for (const TurnWatch::Turn& turn : Watch(fight, hand)) {
                if (tells_all) std::printf("Battle %d. %s", fight.pid, turn.Timeline().c_str());
                all.push_back(turn);
            }
        }
        std::printf("%s\n", where.c_str());
        SumUp(all);
    };
    for (const auto& [chapter, entries] : chapters)
        tell("Chapter " + std::to_string(chapter), [&](size_t i) { return MakeFight(*entries[i]); }, entries.size());
    tell("Arena", [&](size_t i) { return draw_rival(int(i)); }, size_t(game::cloud::kRivals));
}
