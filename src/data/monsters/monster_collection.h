#pragma once
// The creatures that the player owns. The data layer has two lists of them: as they are stored, and with all derived
// values. Add, replace and remove creatures only through this class, which keeps both lists in step. It adds creatures
// from rewards itself.

#include "core/base/listeners.h"
#include "data/layer/reward_receiver.h"
#include "data/monsters/monster_data.h"

namespace game {

class MonsterCollection final : public ListenerHandlerSingleton<MonsterCollection, IRewardHandler<RewardMonster>> {
public:
    bool Loaded() const;  // whether the server has sent all creatures

    // Null if the player has no creature with this id.
    std::shared_ptr<MonsterData> GetMonsterData(int muid) const;
    std::shared_ptr<MonsterInitData> GetMonsterInitData(int muid) const;
    bool MonsterInCollection(int muid) const { return GetMonsterData(muid) != nullptr; }

    std::vector<std::shared_ptr<MonsterData>> GetMonstersList() const;    // in order of arrival or last change
    std::shared_ptr<MonsterData> GetMonsterDataByIndex(int index) const;  // in the order of their ids
    std::shared_ptr<MonsterData> GetFirstMonsterWithTID(unsigned tid) const;

    // Returns the new creature; null if the player has it already, or if there is no such species.
    std::shared_ptr<MonsterData> AddMonsterData(std::shared_ptr<MonsterInitData> initData);
    int ReplaceMonsterData(std::shared_ptr<MonsterInitData> initData);  // after a creature has changed; returns its id
    void RemoveMonsterData(int muid);
    void ClearBadgeIfNothingIsNew();  // no-op while there is a new creature that the player hasn't looked at

    void OnRewardReceived(const RewardData& reward) override;
    engine::Event<> JoinedEvent;  // creatures have arrived as a reward

    DESCRIBE(MonsterCollection)
};

// Tells the player that the collection is full, and that this creature waits in the stash.
void ShowCollectionFull(const std::string& name);  // defined in src/monsters/collection/monster_collection_system.cpp

// Returns the creatures in a reward's metadata, one or several. Empty if it has none.
RecordList<MonsterInitData> GetMonstersOfReward(const RewardData& reward);

// Marks a species as seen in the player's dex, here and on the server.
void NoteMonsterSeen(unsigned species);

}  // namespace game
