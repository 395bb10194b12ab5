/*
 * Plays through the unlock conditions to find battles and chapters that players can never reach,
 * and reports them. CheckWays() first collects all that can be opened from the start; only if
 * something is left over does it look for the cause, first in single places, then in battles that
 * wait for each other.
 */
#include "ways.h"

#include <algorithm>
#include <set>

#include "engine/base/text.h"
#include "sources.h"

namespace builder {
namespace {

using Numbers = std::set<int64_t>;

// "3&4|7" opens after battle 7, or after both 3 and 4, but not after 3 alone. A part that isn't a
// number never counts as won.
bool Opens(const Place& place, const Numbers& won) {
    if (place.opened_by.empty()) return true;
    return std::ranges::any_of(engine::Split(place.opened_by, '|'), [&](const std::string& set) {
        return std::ranges::all_of(engine::Split(set, '&'), [&](const std::string& battle) {
            const auto number = engine::ParseNumber<int64_t>(battle);
            return number && won.contains(*number);
        });
    });
}

}  // namespace

void CheckWays(const std::vector<Place>& battles, const std::vector<Place>& chapters) {
    Numbers won, open;
    // Repeats until a round adds nothing. This ends, since both sets only grow. If battle 11 opens
    // chapter 2, which was tested before 11 was won, the next round opens it.
    for (bool more = true; more;) {
        more = false;
        for (const Place& chapter : chapters)
            if (Opens(chapter, won)) more |= open.insert(chapter.number).second;
        for (const Place& battle : battles)
            if (open.contains(battle.chapter) && Opens(battle, won)) more |= won.insert(battle.number).second;
    }
    // Comparing sizes is enough as long as numbers are unique within each list.
    if (won.size() == battles.size() && open.size() == chapters.size()) return;

    // First reports places that would stay closed even if all other battles were won. If there are any, that is all:
    // the other closed places may only be waiting for them.
    bool found = false;
    const auto blame = [&](const Place& place, const auto& is_other) {
        Numbers others;
        for (const Place& battle : battles)
            if (is_other(battle)) others.insert(battle.number);
        if (Opens(place, others)) return;
        found = true;
        Report(place.file, place.row + ".UnlockNodeSet",
               "players can never get there: \"" + place.opened_by + "\" must be a battle that can be won earlier");
    };
    for (const Place& place : battles) blame(place, [&](const Place& other) { return other.number != place.number; });
    // A chapter can't be opened by its own battles, since they need it to be open, so none of them
    // count as won here.
    for (const Place& place : chapters) blame(place, [&](const Place& other) { return other.chapter != place.number; });
    if (found) return;
    // A chapter that stays closed even with every battle won was blamed above, so only battles
    // need a look. One report stands for the whole circle.
    for (const Place& battle : battles)
        if (!won.contains(battle.number))
            return Report(battle.file, battle.row + ".UnlockNodeSet",
                          "players can never get there: these battles wait for each other");
}

}  // namespace builder
