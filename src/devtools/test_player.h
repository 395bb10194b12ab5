#pragma once
// A player with made-up records, for tests and for looking at a single screen. The game starts as it does for any
// returning player, because these records are put into the cloud.
//
//   TestPlayer player;
//   player.user->lvl = 7;
//   co_await player.StartGame(State::Shop());

#include "content/types/state_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "engine/core/task.h"

namespace game {

class TestPlayer {
public:
    TestPlayer();                     // on level 1, with all tutorials completed, but without any belongings
    static TestPlayer Experienced();  // has every feature, and some of everything

    std::shared_ptr<UserData> user = std::make_shared<UserData>();
    std::shared_ptr<UserCurrencyData> purse = std::make_shared<UserCurrencyData>();
    int trophies = 620;  // arena trophies of an Experienced() player; from 600 on, fights have three rounds
    RecordList<MonsterInitData> monsters;
    MonsterInitData& AddMonster(unsigned species, int level = 1, MonsterGrade grade = MonsterGrade::D);

    // Runs the whole start up to the first screen, then opens `screen` if one is given. Returns false if the game can't
    // start.
    engine::Async<bool> StartGame(State::Type screen = {}) const;
    void ChooseRival() const;  // chooses an opponent for a fight in the arena; the game must have started

private:
    void MakeUpPast() const;

    bool has_everything_ = false;  // StartGame() adds some of everything, once the catalogue is loaded
};

}  // namespace game
