/*
 * Keeps the player's stored records and the creatures built from them in the data layer, and takes
 * in creatures that arrive as rewards. A reward's metadata is parsed into records, each record is
 * added and turned into a creature, and new ones light the badge until none is marked as new.
 * Adding and removing also adjust `monster_count`, because Loaded() compares it with the number of
 * records. The class holds no creatures itself; each call reads the shared data layer.
 */
#include "data/monsters/monster_collection.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "core/base/dispatcher.h"
#include "core/record/serialisable_data_list.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/messages/player.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/prices.h"
#include "engine/data/formats.h"
#include "online/orvane_accounts.h"

namespace game {

SYSTEM(MonsterCollection)

// Counts the stored records, since creatures whose species is no longer in the catalogue have no MonsterData.
bool MonsterCollection::Loaded() const {
    // Until the user's data has arrived there is no count to compare with, so the answer is false.
    const DataLayer& layer = *DataLayer::Instance();
    return layer.UserGameData && layer.UserGameData->monster_count == layer.PlayerMonsterInitData.Count();
}

// ---- Finding ----

std::shared_ptr<MonsterData> MonsterCollection::GetMonsterData(int muid) const {
    return DataLayer::Instance()->PlayerMonsters.Find(muid);
}

std::shared_ptr<MonsterInitData> MonsterCollection::GetMonsterInitData(int muid) const {
    return DataLayer::Instance()->PlayerMonsterInitData.Find(muid);
}

std::vector<std::shared_ptr<MonsterData>> MonsterCollection::GetMonstersList() const {
    return DataLayer::Instance()->PlayerMonsters.List();
}

std::shared_ptr<MonsterData> MonsterCollection::GetMonsterDataByIndex(int index) const {
    auto monsters = GetMonstersList();
    if (index < 0 || index >= int(monsters.size())) return nullptr;
    const auto place = monsters.begin() + index;
    // Puts in `place` the creature that a full sort by id would put there: with ids 7, 2 and 5,
    // index 1 gives 5. This reorders the list, which is why it works on a copy.
    std::ranges::nth_element(monsters, place, {}, [](const auto& monster) { return *monster->MUID; });
    return *place;
}

std::shared_ptr<MonsterData> MonsterCollection::GetFirstMonsterWithTID(unsigned tid) const {
    const auto& monsters = DataLayer::Instance()->PlayerMonsters.List();
    const auto found = std::ranges::find_if(monsters, [&](const auto& monster) { return monster->TID == tid; });
    return found == monsters.end() ? nullptr : *found;
}

// ---- Changes ----

std::shared_ptr<MonsterData> MonsterCollection::AddMonsterData(std::shared_ptr<MonsterInitData> initData) {
    DataLayer& layer = *DataLayer::Instance();
    // Both lists are checked, because a record of an unknown species is only in the second one.
    if (layer.PlayerMonsters.ContainsKey(initData->mid) || layer.PlayerMonsterInitData.ContainsKey(initData->mid))
        return nullptr;

    // The record is stored before the creature is built, so it counts for Loaded() even if the
    // species is unknown and the result is null.
    layer.PlayerMonsterInitData.Add(initData->mid, initData);
    UserData& user = *layer.UserGameData;
    // The count only grows here. With 5 of 8 records present it stays 8, so Loaded() remains
    // false; a ninth record makes it 9.
    if (layer.PlayerMonsterInitData.Count() > user.monster_count)
        user.monster_count = layer.PlayerMonsterInitData.Count();

    std::shared_ptr<MonsterData> monster = MonsterFactory::Instance()->GenerateMonsterData(initData);
    if (!monster) return nullptr;
    layer.PlayerMonsters.Add(monster->MUID, monster);
    user.SetMonsterOwned(int(initData->tid), initData->IsShiny);
    return monster;
}

int MonsterCollection::ReplaceMonsterData(std::shared_ptr<MonsterInitData> initData) {
    DataLayer& layer = *DataLayer::Instance();
    const int muid = initData->mid;
    const std::shared_ptr<MonsterData> monster = MonsterFactory::Instance()->GenerateMonsterData(initData);
    if (layer.PlayerMonsterInitData.ContainsKey(muid))
        layer.PlayerMonsterInitData.Replace(muid, initData);
    else
        layer.PlayerMonsterInitData.Add(muid, initData);
    if (monster && layer.PlayerMonsters.ContainsKey(muid)) layer.PlayerMonsters.Replace(muid, monster);
    // The replaced creature may have been the last one marked as new.
    ClearBadgeIfNothingIsNew();
    return muid;
}

void MonsterCollection::RemoveMonsterData(int muid) {
    DataLayer& layer = *DataLayer::Instance();
    layer.PlayerMonsters.Remove(muid);
    layer.PlayerMonsterInitData.Remove(muid);
    // Lowers the count along with the records; otherwise Loaded() would turn false after a
    // removal.
    layer.UserGameData->monster_count = layer.PlayerMonsterInitData.Count();
    ClearBadgeIfNothingIsNew();
}

void MonsterCollection::ClearBadgeIfNothingIsNew() {
    // This also holds for an empty collection, so removing the last creature clears the badge.
    if (std::ranges::none_of(GetMonstersList(), [](const auto& monster) { return monster->New; }))
        SetBadge(IGNType::NewMonsterAvailable, false);
}

void MonsterCollection::OnRewardReceived(const RewardData& reward) {
    const RecordList<MonsterInitData> arrivals = GetMonstersOfReward(reward);
    // The game checks for room before the player buys or hatches a creature, but not for presents. If there is no room,
    // the server has put a single creature into the stash, while several at once are always added.
    if (arrivals.size() == 1 && UtilityMethods::GetMonsterCollectionSpace() == 0) {
        if (const ContentMonsterData* species = arrivals.front()->Content()) ShowCollectionFull(species->InterfaceName);
        return;
    }
    for (const auto& arrival : arrivals) {
        const std::shared_ptr<MonsterData> monster = AddMonsterData(arrival);
        // Creatures that the player already has, or whose species is unknown, are skipped without
        // stopping the others.
        if (!monster) continue;
        monster->New = true;
        SetBadge(IGNType::NewMonsterAvailable, true);
    }
    // Raised once after the whole batch, so listeners find all its creatures in the collection.
    JoinedEvent.Raise();
}

void NoteMonsterSeen(unsigned species) {
    UserData& user = *DataLayer::Instance()->UserGameData;
    const int pid = int(species);
    // Species already seen return here, so the server isn't told again. Numbers too large for an
    // int turn negative and are ignored.
    if (pid < 0 || user.encyclopediaSeen->GetBit(pid)) return;
    user.SetMonsterSeen(pid);
    MEncyclopediaUpdate::CMsg update = {.MonsterPIDs = {pid}};
    update.UserID = OrvaneAccounts::UserID();
    Dispatcher::Send(std::move(update));
}

RecordList<MonsterInitData> GetMonstersOfReward(const RewardData& reward) {
    using List = SerialisableDataList<MonsterInitData>;
    if (!reward.RewardMetaData.starts_with('{')) return {};  // other kinds of rewards can have plain text there
    if (const auto list = engine::FromJson<List>(reward.RewardMetaData, "a reward"); list && !list->DataList.empty())
        return list->DataList;
    // Metadata that gives no list entries is read again as a single creature.
    if (std::shared_ptr<MonsterInitData> monster = engine::FromJson<MonsterInitData>(reward.RewardMetaData, "a reward"))
        return {monster};
    return {};
}

}  // namespace game
