// Simulated players who try the whole game without a window: see restless.h, tapping.h, walks.h and days.h.

#include <cstdio>
#include <cstdlib>
#include <string>

#include "../arguments.h"
#include "content/types/state_type.h"
#include "days.h"
#include "restless.h"
#include "tapping.h"
#include "walks.h"

namespace State = game::State;

// The options are written here a second time: main() tests for their names itself, so a change
// there needs one here too.
static constexpr char kHelp[] = R"(Simulated players who try the whole game without a window.

  build/play_trial 20                twenty players tap whatever can be tapped; the last line says how many got stuck or
                                     lost something
    --seed 17 -v                     only the 17th player; prints each tap
    --seed 101 200                   two hundred other players
    --at Quest                       they go to this screen again and again
    --early                          they have won at most 40 battles, and must not get into places that open later
    --fights                         they only fight battles, one after the other
    --fights --hand Thinking         they play to win, at all three difficulties. Also Careless, Simple, Hinted, or Auto, which
                                     leaves the moves to the game
    --duels                          they only fight in the arena, in all leagues, over several months. They also give
                                     up, lose the connection, and restart the game in the middle of a fight
    --as FOLDER/2 2027-02-22T19:00   they continue with a player saved by --keep, each on another day

  build/play_trial --taps            taps repeatedly on the buttons of most screens, and in many moments of a fight.
                                     Reports what that has spent, moved or closed before the player could see it, and
                                     which intended taps were ignored
    --taps Shop, --taps fight        only in places with this in their name
    --seed 2                         changes what is left to chance

  build/play_trial --walks 500       wanders through the screens, and then only goes back. Reports where that doesn't
                                     lead to the map or the town

  build/play_trial --days 90         five people play for 90 days
    --minutes 15                     after the first evening, nobody plays longer than this on one day
    --luck 2                         gives them different luck
    --seed 2                         only the second of them
    --table FILE                     writes down their fights for new battles, for battle_trial --again
    --keep FOLDER                    saves the players at the end, so that you can continue in a window
    --from FOLDER                    continues with the players saved there

The same player always does the same, on every machine and day. The players run on all cores.
Don't build new content meanwhile: the game would announce it before the next screen, and players would get stuck there.
)";

// Reads all words first and then runs a single mode: --taps goes before --walks, --walks before
// --days, and without any of them the restless players start. The exit code is 0 if nothing went
// wrong and 1 otherwise, however many faults there were.
int main(int argc, char** argv) {
    setenv("TZ", "UTC", 1);  // otherwise the evenings would be at other times on other machines
    // Without arguments, players 1 to 10 are tried. Zero evenings or walks mean that this mode
    // wasn't asked for.
    int players = 10, first = 1, evenings = 0, walks = 0;
    bool taps = false;
    trial::Tapping tapping;
    trial::Restlessness restlessness;
    trial::Wishes wishes;
    Arguments words(argc, argv, kHelp);
    while (words.Next()) {
        // Sets the switch for every mode, because the mode is known only after the last word.
        if (words.Is("-v")) restlessness.tells = wishes.tells = tapping.tells = true;
        if (words.Is("--taps")) taps = true;
        if (words.Is("--walks N")) walks = words.Number();
        if (words.Is("--fights")) restlessness.fights = true;
        if (words.Is("--hand HAND")) restlessness.hand = words.OneOf<game::Hand>();
        // Duels count as fights too, so both switches are set.
        if (words.Is("--duels")) restlessness.fights = restlessness.duels = true;
        if (words.Is("--early")) restlessness.early = true;
        if (words.Is("--days N")) evenings = words.Number();
        if (words.Is("--keep FOLDER")) wishes.kept = words.Text();
        if (words.Is("--from FOLDER")) wishes.from = words.ExistingFolder();
        if (words.Is("--minutes N")) wishes.most_minutes = words.Number();
        if (words.Is("--luck N")) wishes.luck = words.Number();
        if (words.Is("--table FILE")) wishes.table = words.WritableFile();
        if (words.Is("--as FOLDER DATE")) restlessness.as = words.ExistingFolder(), restlessness.on = words.Date();
        // A single player, unless a number follows: "--seed 101 200" sets players to 1 and then to
        // 200, which gives 101 to 300. In the other order, only player 101 is left.
        if (words.Is("--seed N")) first = words.Number(), players = 1;
        if (words.Is("--at SCREEN")) {
            // Screens are registered with a prefix, so "Quest" is looked up as "State.Quest". An
            // unknown name is refused here, before any player starts.
            restlessness.favourite = State::Type::Find("State." + words.Text());
            if (!restlessness.favourite) words.Refuse("isn't a screen");
        }
        // Must come before the next line, which reads a value as the number of players. For the
        // same reason --taps has to stand before the name of a place: until then, taps is false.
        if (taps && words.IsValue()) tapping.only = words.Text();
        if (words.IsValue()) players = words.Number();
    }
    if (taps) {
        // The seed is the number from --seed, or 1 without it.
        tapping.seed = first;
        const int faults = trial::TapOnEverywhere(tapping);
        std::printf("%d faults\n", faults);
        return faults > 0;
    }
    if (walks > 0) {
        // Walks have no settings of their own, so they borrow the switch for -v from the taps.
        const int faults = trial::Walk(first, walks, tapping.tells);
        std::printf("%d walks: %d faults\n", walks, faults);
        return faults > 0;
    }
    // 0 stands for all the people. "--days 90 --seed 2" leaves players at 1 and first at 2, so
    // only the second one lives through the days; with the usual 10 players this stays 0.
    wishes.only = players == 1 ? first : 0;
    // The result is turned round here: LiveForDays() returns true for success, while the other
    // modes return a number of faults.
    if (evenings > 0) return trial::LiveForDays(evenings, wishes) ? 0 : 1;
    const int unlucky = trial::PlayRestlessly(first, players, restlessness);
    std::printf("%d players: %d were stuck or lost something\n", players, unlucky);
    return unlucky > 0;
}
