// Players who try the whole game without a window: restless ones (restless.h), and some who live with it (days.h).

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>

#include "content/types/state_type.h"
#include "days.h"
#include "devtools/background_work.h"
#include "engine/base/date.h"
#include "restless.h"
#include "tapping.h"
#include "walks.h"

namespace State = game::State;

static constexpr char kHelp[] = R"(Players who try the whole game without a window.

  build/play_trial 20                twenty players; the last line says how many were stuck or lost something
  build/play_trial --fights 20       these do nothing but fight, one battle after the other
  build/play_trial --fights --hand Thinking 20    the same on all three roads, by those who want to win; or Careless,
                                     Simple, Hinted, and Auto, who leave their moves to the game
  build/play_trial --duels 20        the same in the arena, from the first league to the last, for half a year: they
                                     give up, lose the connection, and find the game ended in the middle
  build/play_trial --early 20        these have won up to forty battles, and find no way into places that open later
  build/play_trial --seed 17 -v      the seventeenth again, tap by tap
  build/play_trial --seed 101 200    two hundred others
  build/play_trial --at Quest 20     these like one screen best, and go there again and again
  build/play_trial --taps            taps on and on at each button of all screens, and in each moment of a fight; says
                                     what that has cost, moved or closed unseen, and which taps were refused that were
                                     meant. With a name behind it only there, as --taps Shop, or --taps fight; with
                                     --seed 2 chance has other ideas
  build/play_trial --walks 500       wander about, and then only go back; says who doesn't come home in that way
  build/play_trial --days 90         five who live with the game for so many days
  build/play_trial --days 14 --minutes 15    in a hurry: none of them plays longer than that on one evening
  build/play_trial --days 90 --luck 2    the same five, to whom other things happen
  build/play_trial --days 90 --table FILE      their fights for new battles, for battle_trial --again
  build/play_trial --days 60 --keep FOLDER --seed 2    the second of them alone, and keep him to play on in a window
  build/play_trial --days 90 --from FOLDER     and these go on from there
  build/play_trial --as FOLDER/2 2027-02-22T19:00 20    twenty in the place of whom that kept, each on another day

The same players always do the same, on each machine and day, and all cores have something to do.
Build no new content meanwhile: the game tells them of it before the next screen, and they seem to be stuck there.
)";

int main(int count, char** arguments) {
    setenv("TZ", "UTC", 1);  // so that it is the same evening on each machine
    int players = 10, first = 1, evenings = 0, walks = 0;
    bool taps = false;
    trial::Tapping tapping;
    trial::Restlessness restlessness;
    trial::Wishes wishes;
    for (int i = 1; i < count; ++i) {
        if (!std::strcmp(arguments[i], "-v")) {
            restlessness.tells = wishes.tells = tapping.tells = true;
        } else if (!std::strcmp(arguments[i], "--taps")) {
            taps = true;
            if (i + 1 < count && *arguments[i + 1] != '-') tapping.only = arguments[++i];
        } else if (!std::strcmp(arguments[i], "--walks") && i + 1 < count) {
            walks = std::atoi(arguments[++i]);
        } else if (!std::strcmp(arguments[i], "--fights")) {
            restlessness.fights = true;
        } else if (!std::strcmp(arguments[i], "--hand") && i + 1 < count) {
            restlessness.hand = engine::ParseEnum<game::Hand>(arguments[++i]);
        } else if (!std::strcmp(arguments[i], "--duels")) {
            restlessness.fights = restlessness.duels = true;
        } else if (!std::strcmp(arguments[i], "--early")) {
            restlessness.early = true;
        } else if (!std::strcmp(arguments[i], "--days") && i + 1 < count) {
            evenings = std::atoi(arguments[++i]);
        } else if (!std::strcmp(arguments[i], "--keep") && i + 1 < count) {
            wishes.kept = arguments[++i];
        } else if (!std::strcmp(arguments[i], "--from") && i + 1 < count) {
            wishes.from = arguments[++i];
        } else if (!std::strcmp(arguments[i], "--minutes") && i + 1 < count) {
            wishes.most_minutes = std::atof(arguments[++i]);
        } else if (!std::strcmp(arguments[i], "--luck") && i + 1 < count) {
            wishes.luck = std::atoi(arguments[++i]);
        } else if (!std::strcmp(arguments[i], "--table") && i + 1 < count) {
            wishes.table = arguments[++i];
        } else if (!std::strcmp(arguments[i], "--as") && i + 2 < count) {
            restlessness.as = arguments[++i];
            restlessness.on = engine::ParseDate(arguments[++i], engine::Zone::Utc).value_or(game::kTestStartTime);
        } else if (!std::strcmp(arguments[i], "--seed") && i + 1 < count) {
            first = std::atoi(arguments[++i]);
            players = 1;
        } else if (!std::strcmp(arguments[i], "--at") && i + 1 < count) {
            restlessness.favourite = State::Type::Find("State." + std::string(arguments[++i]));
        } else if (const int number = std::atoi(arguments[i]); number > 0) {
            players = number;
        } else {
            const bool asks = !std::strcmp(arguments[i], "--help");
            std::fputs(kHelp, asks ? stdout : stderr);
            return asks ? 0 : 2;
        }
    }
    if (taps) {
        tapping.seed = first;
        const int faults = trial::TapOnEverywhere(tapping);
        std::printf("%d faults\n", faults);
        return faults > 0;
    }
    if (walks > 0) {
        const int faults = trial::Walk(first, walks, tapping.tells);
        std::printf("%d walks: %d faults\n", walks, faults);
        return faults > 0;
    }
    wishes.only = players == 1 ? first : 0;
    if (evenings > 0) return trial::LiveForDays(evenings, wishes) ? 0 : 1;
    const int unlucky = trial::PlayRestlessly(first, players, restlessness);
    std::printf("%d players: %d were stuck or lost something\n", players, unlucky);
    return unlucky > 0;
}
