#pragma once
// Somebody who is new to the game: he presses what he is shown, answers what he is asked, and otherwise looks for the
// way on. The first moves of a battle are his own, then he plays by his Hand: as a rule he leaves it to the game.
// Between battles he feeds his team, spends what is left on new creatures, and takes the team that the game suggests.
// Who has lost wins easier battles first, feeds and promotes instead of hatching, and uses what he has packed.
//
//   ASSERT_TRUE(Kernel::Boot());
//   Beginner player;
//   while (!Beginner::HasWon(9)) {
//       player.Play();
//       engine::Loop::Step();
//   }

#include <map>
#include <string>

#include "devtools/hand.h"

namespace game {

class Beginner {
public:
    explicit Beginner(Hand hand = Hand::Auto) : hand_(hand) {}
    std::string Companion = "Thistlewig";  // whom he chooses to go with him
    void Play();                           // once a frame; he takes his time

    static bool HasWon(int battle);  // of the story
    // What is being said to him, and what he is to do; empty when nothing is.
    static std::string Talk();
    static std::string Lesson();

private:
    void Act();
    bool Fight();
    bool Move();
    bool Prepare();
    bool LeaveDefeat();
    bool Practise();

    Hand hand_;
    BoardMove move_;              // that he has thought of
    std::map<int, int> defeats_;  // by battle
    int practices_ = 0;           // before he comes back to the battle that he has lost
    double looks_until_ = 0;
};

}  // namespace game
