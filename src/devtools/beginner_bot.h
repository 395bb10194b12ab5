#pragma once
// A player who is new to the game, for tests and trials. They tap what the game points at, answer its questions, and
// otherwise continue the story. In a battle they make the moves that a lesson asks for. All other moves depend on their
// Hand: by default, auto play takes over.
// Between battles they feed and promote their creatures, spend what is left on new ones, and accept the team that the
// game suggests. After a defeat they repeat earlier battles first, and spend no coins on new creatures. After two
// defeats they try another team, and return to the battle only when the team has grown, they have bought healing items,
// or some evenings have passed. Once all battles of a difficulty are won, they repeat one that gives stones for their
// team, or any.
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
    bool Saves = false;                    // spends no coins on new creatures, and keeps some gems
    bool Feeds = true;                     // feeds creatures between battles
    int Hatches = 1000;                    // how many more times they may use a hatchery
    bool Gathers = false;                  // fetches stones that the team lacks, between two new battles
    void Play();                           // call it once a frame; it taps far less often
    void BeginEvening();                   // call it on each new day: rewards are collected first
    bool Fetches = true;                   // collects rewards
    void FetchAgain() { round_ = {}; }     // lets Play() collect what was earned since the last time
    bool HasFetched() const { return round_.HasBeenEverywhere(); }
    // Whether nothing is left to do: the team is too weak for the next battle, and there is no earlier one to repeat.
    bool HasEnough() const;
    static bool IsIdle();  // on the map after the first evening, with no lesson or conversation running

    static bool HasWon(int battle, BattleTier tier = BattleTier::Normal);  // a battle of the story
    // Returns a battle that was won with at least this medal and gives stones that the team lacks, or -1.
    static int FindStones(MedalQuality victory = MedalQuality::Incomplete);
    double RestsUntil() const { return rests_until_; }  // Play() does nothing before this time, in seconds of RealNow()
    // IDs of the running conversation, and of the current phase of the running lesson; empty if there is none.
    static std::string Dialogue();
    static std::string Tutorial();

private:
    struct Defeats {
        int count = 0;
        int strength = 0, evening = 0;  // team_care::Strength() and the number of the evening, at the last defeat
    };
    using Place = std::pair<BattleTier, int>;  // difficulty and battle
    static Place Next();                       // the story's next battle; once all are won, the last one

    void Act();
    bool Fight();
    bool Move();
    bool Prepare();
    bool LeaveDefeat();
    bool Practise();
    bool TrySideBattle();
    bool ChooseTeam();
    bool BuyProvisions();
    int MissingProvisions(const Place& battle) const;
    bool HasGrownFor(const Place& battle) const;  // whether another attempt makes sense after the defeats
    bool FeedsFirst(const Place& battle) const;   // whether coins go to the team before items

    Hand hand_;
    EveningRound round_;
    BoardMove move_;  // the move in progress
    bool has_thought_ = false, has_gathered_ = false;
    std::map<Place, Defeats> defeats_;
    std::set<int> side_battles_;  // battles on side paths that were tried this evening
    int evening_ = 0;
    int practices_ = 0;  // number of earlier battles to repeat before the next new one
    int practice_ = -1;  // the earlier battle that the player is travelling to; -1: none
    double rests_until_ = 0;
};

}  // namespace game
