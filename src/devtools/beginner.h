#pragma once
// Somebody who is new to the game: he presses what he is shown, answers what he is asked, and otherwise looks for the
// way on. The first moves of a battle are his own, then he plays by his Hand: as a rule he leaves it to the game.
// Between battles he feeds and promotes his team, spends what is left on new creatures, and takes the team that the
// game suggests. Who has lost wins easier battles first, feeds instead of hatching, and uses what he has packed.
// Who has lost twice tries another team, and doesn't come back before he has grown, packed more, or slept on it. Once a
// road is won, he goes where there are stones for his team, or anywhere.
//
//   ASSERT_TRUE(Kernel::Boot());
//   Beginner player;
//   while (!Beginner::HasWon(9)) {
//       player.Play();
//       engine::Loop::Step();
//   }

#include <map>
#include <set>
#include <string>
#include <utility>

#include "content/types/vocabulary.h"
#include "data/records/bit_sets.h"
#include "devtools/evening_round.h"
#include "devtools/hand.h"

namespace game {

class Beginner {
public:
    explicit Beginner(Hand hand = Hand::Auto) : hand_(hand) {}
    std::string Companion = "Thistlewig";  // the first creature that he chooses
    double Pace = 0.3;                     // seconds between two taps
    double Thought = 0;                    // seconds over each move, more or less
    bool Saves = false;                    // coins and gems, for his team
    bool Feeds = true;                     // his team between battles; else the trial does
    int Hatches = 1000;                    // so many creatures at hatcheries, at most
    bool Gathers = false;                  // between two new battles he fetches stones that his team lacks
    void Play();                           // once a frame; he takes his time
    void BeginEvening();                   // another day: he collects his rewards first
    bool Fetches = true;                   // collects them himself; else the trial does
    void FetchAgain() { round_ = {}; }     // collects once more what he has earned meanwhile
    bool HasFetched() const { return round_.HasBeenEverywhere(); }
    bool HasEnough() const;  // he can't win today: his team has to grow first, and nothing is left that helps it
    static bool IsIdle();    // on the map after the first evening, with no lesson, talk or window open

    static bool HasWon(int battle, BattleTier tier = BattleTier::Normal);  // a battle of the story
    // The last battle that he has won at least that well and that gives stones which his team lacks; -1: none.
    static int FindStones(MedalQuality victory = MedalQuality::Incomplete);
    double RestsUntil() const { return looks_until_; }
    // What is being said to him, and what he is to do; empty when nothing is.
    static std::string Talk();
    static std::string Lesson();

private:
    struct Defeats {
        int count = 0;
        int strength = 0, evening = 0;  // of his team, and which one it was, at the last defeat
    };
    using Place = std::pair<BattleTier, int>;  // a battle, on an easy or a hard road
    static Place Next();                       // the first one that he hasn't won

    void Act();
    bool Fight();
    bool Move();
    bool Prepare();
    bool LeaveDefeat();
    bool Practise();
    bool GoAside();
    bool ChooseTeam();
    bool Provide();
    int MissingProvisions(const Place& battle) const;
    bool HasGrownFor(const Place& battle) const;  // since his last defeat there, or has packed more items
    bool FeedsFirst(const Place& battle) const;

    Hand hand_;
    EveningRound round_;
    BoardMove move_;  // the one that he is making
    bool has_thought_ = false, has_gathered_ = false;
    std::map<Place, Defeats> defeats_;
    std::set<int> aside_;  // battles beside the way that he has tried this evening
    int evening_ = 0;
    int practices_ = 0;  // easier battles that he still wants to win before he tries a lost one again
    int practice_ = -1;  // the easier battle that he is going to; -1: none
    double looks_until_ = 0;
};

}  // namespace game
