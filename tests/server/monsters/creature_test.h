#pragma once
// The fixture for tests of the server's rules for creatures. It reads and changes the stored records of the player.

#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "server/core/dev_server_rewards.h"
#include "server/server_test.h"

namespace game {

class CreatureTest : public ServerTest {
protected:
    void Give(std::vector<RewardData> rewards) {
        const PlayerRecords player(user);
        Wait(DevServerRewards::ApplyRewards(player, std::move(rewards)));
        Wait(player.PushData());
    }
    int Has(int type, unsigned pid = 0) {
        const PlayerRecords player(user);
        return Wait(player.LoadData<UserCurrencyData>())->GetCurrency(type, pid);
    }
    std::vector<std::shared_ptr<MonsterInitData>> Monsters() {
        const PlayerRecords player(user);
        return Wait(player.LoadData<MonsterInitData>())->DataList;
    }
};

}  // namespace game
