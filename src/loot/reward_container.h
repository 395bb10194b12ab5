#pragma once
// Rewards as the content defines them: as a text that lists them, or as the name of a loot table to roll.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/catalogue/reward_data.h"

namespace game {

class RollableManager;
class RollableTable;
struct RollArguments;

// What `Reward` holds: a reward text, a loot table to roll, or the PIDs of a bundle's items (ignored by GetRewards).
DESCRIBED_ENUM(RewardType, RewardString, Rollable, Rolltable)

// How long the player keeps the rewards, if that differs from the default for their kind.
struct ExpiryOverrideData {
    bool CanExpire = false;
    double ExpiryTime = 1209600;  // seconds
    DESCRIBE(ExpiryOverrideData, fields(CanExpire, ExpiryTime))
};

class RewardContainer {
public:
    game::RewardType RewardType = game::RewardType::RewardString;
    std::string Reward;       // the text or the table
    std::string RewardChest;  // the chest in which the rewards of a text are shown; a table names its own
    std::optional<ExpiryOverrideData> expiryOverrideData;

    // Looks for the table in `manager`, or with FindRollableTable if that is null. An unknown table gives no rewards.
    // An invalid text throws the exceptions of UtilityMethods::GetRewardsFromString.
    std::vector<RewardData> GetRewards(const RollArguments& roll, const RollableManager* manager = nullptr) const;
    std::vector<RewardData> GetRewards(RewardSourceType rewardSource, const std::string& rewardSourceData = {}) const;
    std::string GetChestName(const RollableManager* manager = nullptr) const;  // empty if there is none

    // Starts the time for which the player keeps the rewards: as `override` says, else the default for their kind.
    static void ApplyExpiryTimes(std::vector<RewardData>& rewards, const std::optional<ExpiryOverrideData>& override);
    // Searches all managers except that for summons. Returns null if there is no such table.
    static std::shared_ptr<RollableTable> FindRollableTable(const std::string& tableID);

    DESCRIBE(RewardContainer, fields(RewardType, Reward, RewardChest, expiryOverrideData))

private:
    std::shared_ptr<RollableTable> Table(const RollableManager* manager) const;
};

}  // namespace game
