/*
 * Works out drop chances by descending through nested tables, and turns the objects of a finished
 * roll into rewards. Both functions recognise the kind of an object by dynamic_cast, so a new kind
 * is passed over until it has one of the interfaces or a branch here.
 */
#include "loot/loot_extensions.h"

#include <algorithm>

#include "loot/rollable_kinds.h"

namespace game::ExtensionMethods {

std::vector<RollTableItemChanceData> GetDropChancesFromTable(const RollTableBase& rollTable, float runningWeight,
                                                             int itemType) {
    std::vector<RollTableItemChanceData> chances;
    for (const auto& entry : rollTable.GetContents()) {
        // A weight of 25 in a total of 100 gives 0.25. If that entry refers to a table, its items
        // share this 0.25, so one with half the inner weight gets 0.125. AlwaysDrop ignores the
        // weights.
        const float share = entry->AlwaysDrop ? 1 : entry->DropWeight / rollTable.TotalWeight;
        const float chance = share * runningWeight;
        if (const auto* reference = dynamic_cast<const RollTableReferenceObject*>(entry.get())) {
            if (!reference->LootTable) continue;
            const auto inner = GetDropChancesFromTable(*reference->LootTable, chance, itemType);
            chances.insert(chances.end(), inner.begin(), inner.end());
        } else if (itemType == -1 || itemType == entry->Type) {
            // The search includes items that inner tables have already added. An entry after a
            // reference therefore adds to the inner item's chance, while one before it leaves two
            // lines.
            const auto known = std::ranges::find(chances, entry->ObjectID, &RollTableItemChanceData::ItemObjectID);
            if (known == chances.end()) {
                chances.push_back({entry->ObjectID, chance});
            } else {
                known->ItemDropChance += chance;
            }
        }
    }
    return chances;
}

std::vector<RewardData> ToRewards(const Rollables& rollables, std::string& chestPrefabName,
                                  RewardSourceType rewardSource, const std::string& rewardSourceData) {
    // The caller's string may still hold the chest of an earlier roll.
    chestPrefabName.clear();
    std::vector<RewardData> rewards;
    for (const auto& rolled : rollables) {
        if (auto* single = dynamic_cast<IRewardConverter*>(rolled.get())) {
            rewards.push_back(single->ToReward(rewardSource, rewardSourceData));
        } else if (auto* several = dynamic_cast<IRewardListConverter*>(rolled.get())) {
            std::ranges::copy(several->ToRewardList(rewardSource, rewardSourceData), std::back_inserter(rewards));
        } else if (auto* chest = dynamic_cast<ChestReferenceRollableObject*>(rolled.get())) {
            chestPrefabName = chest->Value;
        }
    }
    return rewards;
}

}  // namespace game::ExtensionMethods
