#pragma once
// Rewards as content defines them: written out, or as the name of a loot table to roll.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/catalogue/reward_data.h"

namespace game {

class RollableManager;
class RollableTable;
struct RollArguments;

// A reward text, or the name of a loot table that is rolled, or one that only tells what there is to win.
DESCRIBED_ENUM(RewardType, RewardString, Rollable, Rolltable)

// How long the rewards stay with the player, where it isn't as long as others of their kind.
struct ExpiryOverrideData {
    bool CanExpire = false;
    double ExpiryTime = 1209600;  // seconds
    DESCRIBE(ExpiryOverrideData, fields(CanExpire, ExpiryTime))
};

class RewardContainer {
public:
    game::RewardType RewardType = game::RewardType::RewardString;
    std::string Reward;       // the text or the table
    std::string RewardChest;  // in which they are shown
    std::optional<ExpiryOverrideData> expiryOverrideData;

    // A manager: only its tables count. Without one all do. A table that isn't there gives nothing; a text throws what
    // UtilityMethods::GetRewardsFromString does.
    std::vector<RewardData> GetRewards(const RollArguments& roll, const RollableManager* manager = nullptr) const;
    std::vector<RewardData> GetRewards(RewardSourceType rewardSource, const std::string& rewardSourceData = {}) const;
    std::string GetChestName(const RollableManager* manager = nullptr) const;  // empty when there is none

    // From now on the rewards stay as long as that says, else as long as the rules say for their kind.
    static void ApplyExpiryTimes(std::vector<RewardData>& rewards, const std::optional<ExpiryOverrideData>& override);
    static std::shared_ptr<RollableTable> FindRollableTable(const std::string& tableID);  // of any manager

    DESCRIBE(RewardContainer, fields(RewardType, Reward, RewardChest, expiryOverrideData))

private:
    std::shared_ptr<RollableTable> Table(const RollableManager* manager) const;
};

}  // namespace game
