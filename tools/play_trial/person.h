#pragma once
// A simulated player who plays on many evenings, each time for about as long as their Kind says. They look after their
// creatures, spend what they have, and fight, mostly by tapping buttons.

#include "content/types/state_type.h"
#include "devtools/fight_record.h"
#include "devtools/hand.h"
#include "diary.h"
#include "engine/base/date.h"
#include "habits.h"

namespace game {
class MonsterData;
}

namespace trial {

engine::DateTime Evening(int day);  // when the players begin on this day; the first day is 0

// A kind of player.
struct Kind {
    const char* name;
    double minutes;          // per evening
    bool (*comes)(int day);  // whether they play on this day
    game::Hand hand;
    double pace;           // seconds between two taps
    double thought;        // seconds of thinking before a move in a fight
    int arena_fights;      // per evening, at most
    double walks = 0.25;   // share of an evening that LookAround() may take
    bool hurries;          // fights run at double speed, and other things are kept short
    bool taps_everything;  // also taps random buttons
};

class Person {
public:
    Person(const Kind& kind, int seed, const std::string& folder, bool tells);
    std::string Table;  // a file that gets a line for each attempt at a battle that wasn't won before

    // Returns false if the game doesn't start, or if client and server have different records.
    bool SpendEvening(int day, bool ends_week);

private:
    // Seconds to wait for a button: after a screen opens, on an open screen, and until rewards are there.
    static constexpr double kOpening = 2, kLook = 0.6, kPayOut = 10;

    bool Start(int day);
    void LookAround(int day);
    void Follow(const Habit& habit);
    bool GoTo(game::State::Type screen);
    bool Reach(const Habit& habit);
    void LookAfterTeam(double until);
    void LookAfterFriends(double until);
    void LookAfter(int id, int coins);
    static std::vector<int> Favourites();
    static bool IsTeamHungry();
    // Returns whether a creature of the team has the highest level of its grade, and no other can help to promote it.
    static bool IsHelpMissing();
    static int ChooseRaid();
    void BuyStones(const game::MonsterData& monster);
    void TakePresents();
    void ScrollOn();
    void CallMonsters(double until);
    void LookIntoIncubators();
    void Raid();
    void ChooseRoad();
    void Fight(double until);
    game::FightRecord BeginFight();
    void EndFight(game::FightRecord& fight, bool is_won);
    void FightInArena(double until);
    void TapSomething();
    bool Agrees();
    void Disturb(int day);
    void EndSuddenly() const;

    bool Run(const std::function<bool()>& condition, double patience = 300);
    void Pause(double seconds);
    bool Tap(std::string_view name, double patience = 0);
    void Tell(const std::string& what) const;
    static std::string Surroundings();
    void GoOn();  // taps through everything that is shown, given or said
    bool IsFree() const;

    const Kind& kind_;
    Diary diary_;
    bool tells_;
    double end_ = 0;              // end of this evening
    bool is_for_others_ = false;  // every third evening after the end of the story is for creatures outside the team
    double rests_until_ = 0;      // until then, the player reads or thinks
    double disturbance_ = 0;      // when disturb_ is called
    std::function<void()> disturb_;
};

}  // namespace trial
