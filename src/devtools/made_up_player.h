#pragma once
// Somebody who never signed up: for looking at a screen by itself, and for tests. The game starts with him as with
// everybody who has played before: these are his records in the cloud.
//
//   MadeUpPlayer player;
//   player.user->lvl = 7;
//   co_await player.StartGame(State::Shop());

#include "content/types/state_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"

namespace game {

class MadeUpPlayer {
public:
    MadeUpPlayer();                     // on level 1, with all tutorials behind him and empty pockets
    static MadeUpPlayer Experienced();  // every feature is open to him, and he has some of everything

    std::shared_ptr<UserData> user = std::make_shared<UserData>();
    std::shared_ptr<UserCurrencyData> purse = std::make_shared<UserCurrencyData>();
    int trophies = 620;  // in the arena: his fights have three rounds from 600 on
    RecordList<MonsterInitData> creatures;
    MonsterInitData& AddCreature(unsigned species, int level = 1, MonsterGrade grade = MonsterGrade::D);

    // The whole start, up to the first screen, or on to another one. False when the game can't start.
    engine::Async<bool> StartGame(State::Type screen = {}) const;
    void ChooseRival() const;  // for a fight in the arena, once the game has started

private:
    void MakeUpPast() const;

    bool has_everything_ = false;  // known once the catalogue is there
};

}  // namespace game
