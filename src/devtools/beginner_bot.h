#pragma once
// A player who is new to the game, for tests and trials. They press what they are shown, answer what they are asked,
// and otherwise look for the way on. In a battle they make the moves that a lesson asks for, and play by their Hand
// otherwise: by default, auto play takes over.
// Between battles they feed and promote their team, spend what is left on new creatures, and accept the team that the
// game suggests. After a defeat they win easier battles first, feed instead of hatching, and use the items that they
// have packed. After two defeats they try another team, and return to the battle only when the team has grown, more
// items are packed, or some evenings have passed. Once a road is won, they go where there are stones for their team, or
// anywhere.
//
//   ASSERT_TRUE(Kernel::Boot());
//   BeginnerBot player;
//   while (!BeginnerBot::HasWon(9)) {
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

class BeginnerBot {
public:
    explicit BeginnerBot(Hand hand = Hand::Auto) : hand_(hand) {}
    std::string Companion = "Thistlewig";  // the creature that they choose at the beginning
    double Pace = 0.3;                     // seconds between two taps
    double Thought = 0;                    // average seconds of thinking before each move
    bool Saves = false;                    // saves coins and gems for the team
    bool Feeds = true;                     // feeds the team between battles; if false, the caller does
    int Hatches = 1000;                    // how many more times they may buy creatures at a hatchery
    bool Gathers = false;                  // fetches stones that the team lacks, between two new battles
    void Play();                           // call it once a frame; it taps only every `Pace` seconds
    void BeginEvening();                   // call it on each new day: rewards are collected first
    bool Fetches = true;                   // collects rewards; if false, the caller does
    void FetchAgain() { round_ = {}; }     // collects what was earned since the last time
    bool HasFetched() const { return round_.HasBeenEverywhere(); }
    bool HasEnough() const;  // nothing is left to do today: the team must grow before the next battle can be won
    static bool IsIdle();    // on the map after the first evening, with no lesson or conversation running

    static bool HasWon(int battle, BattleTier tier = BattleTier::Normal);  // a battle of the story
    // Returns the last battle won with at least this medal that gives stones which the team lacks; -1 if there is none.
    static int FindStones(MedalQuality victory = MedalQuality::Incomplete);
    double RestsUntil() const { return looks_until_; }
    // IDs of the running conversation and lesson; empty if there is none.
    static std::string Talk();
    static std::string Lesson();

private:
    struct Defeats {
        int count = 0;
        int strength = 0, evening = 0;  // the team's strength and the number of the evening, at the last defeat
    };
    using Place = std::pair<BattleTier, int>;  // difficulty and battle
    static Place Next();                       // the first battle that isn't won yet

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
    bool HasGrownFor(const Place& battle) const;  // whether another attempt makes sense after the defeats
    bool FeedsFirst(const Place& battle) const;   // whether coins go to the team before items

    Hand hand_;
    EveningRound round_;
    BoardMove move_;  // the move in progress
    bool has_thought_ = false, has_gathered_ = false;
    std::map<Place, Defeats> defeats_;
    std::set<int> aside_;  // battles on side paths that were tried this evening
    int evening_ = 0;
    int practices_ = 0;  // easier battles to win before a lost one is tried again
    int practice_ = -1;  // the easier battle that the player is travelling to; -1: none
    double looks_until_ = 0;
};

}  // namespace game
