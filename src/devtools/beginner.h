#pragma once
// Somebody who is new to the game: he presses what he is shown, answers what he is asked, and otherwise looks for the
// way on. The first moves of a battle are his own, then it plays itself; a clumsy one drops blocks anywhere to the end.
// Between battles he feeds his team, spends what is left on new creatures, and takes the team that the game suggests; a
// clumsy one does so once he has lost.
//
//   ASSERT_TRUE(Kernel::Boot());
//   Beginner player;
//   while (!Beginner::HasWon(9)) {
//       player.Play();
//       engine::Loop::Step();
//   }

#include <string>

namespace game {

class Beginner {
public:
    explicit Beginner(bool is_clumsy = false) : is_clumsy_(is_clumsy) {}
    std::string Companion = "Thistlewig";  // whom he chooses to go with him
    void Play();                           // once a frame; he takes his time

    static bool HasWon(int battle);  // of the story
    // What is being said to him, and what he is to do; empty when nothing is.
    static std::string Talk();
    static std::string Lesson();

private:
    void Act();
    bool Fight() const;
    bool Prepare();

    bool is_clumsy_, has_lost_ = false;
    double looks_until_ = 0;
};

}  // namespace game
