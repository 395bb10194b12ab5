/*
 * Drops the given ids from the pending rewards, marks a load of that list as outdated if it is
 * unfinished, and raises StashClaimed last, when both are done.
 */
#include "data/layer/stash.h"

#include "data/layer/data_layer.h"
#include "data/records/pending_rewards_data.h"

namespace game {

void RemoveFromStash(const std::vector<std::string>& ids) {
    DataLayer& records = *DataLayer::Instance();
    for (const std::string& id : ids) records.PendingRewards.Remove(id);
    if (DataLayer::DataLoadMetaData* load = records.LoadMetaData.Find(typeid(PendingRewardsData));
        load && load->LoadCoroutine && !load->Finished && !ids.empty())
        load->Outdated = true;
    if (!ids.empty()) StashClaimed.Raise();
}

}  // namespace game
