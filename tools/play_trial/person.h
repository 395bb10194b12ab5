#pragma once
// Somebody who lives with the game. Each evening he looks after what has grown, spends what he has, and fights, all
// through the screens and in the time that he gives himself.

#include "content/types/state_type.h"
#include "devtools/hand.h"
#include "devtools/noted_fight.h"
#include "diary.h"
#include "engine/base/date.h"
#include "habits.h"

namespace game {
class MonsterData;
}

namespace trial {

engine::DateTime Evening(int day);  // when they play; the first is 0

// What kind of player he is.
struct Kind {
    const char* name;
    double minutes;          // an evening
    bool (*comes)(int day);  // whether he plays on that day
    game::Hand hand;
    double pace;           // seconds between two taps
    double thought;        // seconds over a move in a fight
    int arena_fights;      // an evening
    double walks = 0.25;   // the part of an evening in which he looks after things
    bool hurries;          // his fights run at double speed
    bool taps_everything;  // whatever shines
};

class Person {
public:
    Person(const Kind& kind, int seed, const std::string& folder, bool tells);
    std::string Table;  // a file for his fights, one a line

    // False when the game doesn't start, or the server knows something else than his game.
    bool SpendEvening(int day, bool ends_week);

private:
    // Seconds for which he looks for what he wants to tap, and until everything that a sitting brings has come.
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
    // Somebody of his team is as grown as his grade allows, and nobody can help him to the next one.
    static bool IsHelpMissing();
    static int FindSeat();
    void BuyStones(const game::MonsterData& creature);
    void TakePresents();
    void Leaf();
    void CallCreatures(double until);
    void LookIntoNests();
    void SitDown();
    void ChooseRoad();
    void Fight(double until);
    game::NotedFight BeginFight();
    void EndFight(game::NotedFight& fight, bool is_won);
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
    void GoOn();  // past everything that is shown, given or said to him
    bool IsFree() const;

    const Kind& kind_;
    Diary diary_;
    bool tells_;
    double end_ = 0;              // of this evening
    bool is_for_others_ = false;  // once the story is over, every third evening: for those who stay at home
    double rests_until_ = 0;      // while he reads, or thinks
    double disturbance_ = 0;      // when something happens to the game
    std::function<void()> disturb_;
};

}  // namespace trial
