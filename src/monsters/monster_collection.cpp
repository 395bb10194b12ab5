/*
 * Reads and changes the player's creatures in two tables of the DataLayer, both keyed by the
 * creature's id, and keeps the count in UserGameData up to date.
 */
#include "monsters/monster_collection.h"

#include "data/layer/data_layer.h"
#include "monsters/monster_factory.h"

namespace game {

SYSTEM(MonsterCollection)

std::shared_ptr<MonsterData> MonsterCollection::GetMonsterData(int muid) const {
    return DataLayer::Instance()->PlayerMonsters.Find(muid);
}

std::vector<std::shared_ptr<MonsterData>> MonsterCollection::GetMonstersList() const {
    return DataLayer::Instance()->PlayerMonsters.List();
}

std::shared_ptr<MonsterData> MonsterCollection::AddMonsterData(std::shared_ptr<MonsterInitData> initData) {
    DataLayer& layer = *DataLayer::Instance();
    // An id found in either table counts as owned, and nothing is changed.
    if (layer.PlayerMonsters.ContainsKey(initData->mid) || layer.PlayerMonsterInitData.ContainsKey(initData->mid))
        return nullptr;

    // The stored record is added before the creature is worked out, and stays even if the factory
    // returns null.
    layer.PlayerMonsterInitData.Add(initData->mid, initData);
    std::shared_ptr<MonsterData> monster = MonsterFactory::Instance()->GenerateMonsterData(initData);
    if (monster) layer.PlayerMonsters.Add(monster->MUID, monster);

    UserData& user = *layer.UserGameData;
    // Adding only ever raises the count: with a count of 12 and 10 creatures worked out, it stays
    // 12.
    if (layer.PlayerMonsters.Count() > user.monster_count) user.monster_count = layer.PlayerMonsters.Count();
    user.SetMonsterOwned(int(initData->tid), initData->IsShiny);
    return monster;
}

void MonsterCollection::RemoveMonsterData(int muid) {
    DataLayer& layer = *DataLayer::Instance();
    layer.PlayerMonsters.Remove(muid);
    layer.PlayerMonsterInitData.Remove(muid);
    layer.UserGameData->monster_count = layer.PlayerMonsterInitData.Count();
}

}  // namespace game
