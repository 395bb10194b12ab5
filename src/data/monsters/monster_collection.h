#pragma once
// The creatures that the player owns. They are in the data layer, twice: as stored, and worked out. Changes go through
// here, so that both stay in step. Creatures that come as rewards join by themselves.

#include "core/base/listeners.h"
#include "data/layer/reward_receiver.h"
#include "data/monsters/monster_data.h"

namespace game {

class MonsterCollection final : public ListenerHandlerSingleton<MonsterCollection, IRewardHandler<RewardMonster>> {
public:
    bool Loaded() const;  // all of them are here

    // Null when he has none with that id.
    std::shared_ptr<MonsterData> GetMonsterData(int muid) const;
    std::shared_ptr<MonsterInitData> GetMonsterInitData(int muid) const;
    bool MonsterInCollection(int muid) const { return GetMonsterData(muid) != nullptr; }

    std::vector<std::shared_ptr<MonsterData>> GetMonstersList() const;    // in the order in which they came
    std::shared_ptr<MonsterData> GetMonsterDataByIndex(int index) const;  // in the order of their ids
    std::shared_ptr<MonsterData> GetFirstMonsterWithTID(unsigned tid) const;

    // Gives the new creature; null when he had it already, or when there is no such species.
    std::shared_ptr<MonsterData> AddMonsterData(std::shared_ptr<MonsterInitData> initData);
    int ReplaceMonsterData(std::shared_ptr<MonsterInitData> initData);  // of one that has changed; gives its id
    void RemoveMonsterData(int muid);
    void ClearBadgeWhenNobodyIsNew();  // the player has met them all, or they are gone

    void OnRewardReceived(const RewardData& reward) override;
    engine::Event<> JoinedEvent;  // somebody came as a reward

    DESCRIBE(MonsterCollection)
};

// The barn is full, and he waits in Lost Property.
void SayNoRoomFor(const std::string& name);  // src/monsters/collection/monster_collection_system.cpp

// Those that a reward brings, one or several. None when its text tells of none.
RecordList<MonsterInitData> GetMonstersOfReward(const RewardData& reward);

// The player has seen such a creature: his register has it from now on, and the server knows.
void NoteMonsterSeen(unsigned species);

}  // namespace game
