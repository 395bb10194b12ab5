/*
 * Holds the progress in one achievement and decides whether it is complete by comparing this with
 * the catalogue's threshold.
 */
#pragma once
// The player's progress in one achievement.

#include "content/catalogue/achievements.h"
#include "content/catalogue/content_layer.h"
#include "core/record/data_object.h"

namespace game {

class PlayerAchievementData final : public ListDataObject<PlayerAchievementData> {
public:
    Property<unsigned> PID{this, "PID"};
    Property<int> Progress{this, "Progress"};
    Property<bool, int> RewardsCollected{this, "RewardsCollected"};

    bool Complete() const {
        // Collected rewards settle the matter before the catalogue is asked, so the achievement
        // stays complete even if its threshold rises or its entry disappears.
        if (RewardsCollected) return true;
        const auto* content = ContentLayer::Instance()->GetDataObject<ContentAchievementData>(PID);
        return content && Progress >= content->Threshold;
    }
    std::string DBKey() const override { return std::to_string(PID); }

    DESCRIBE(PlayerAchievementData, required(PID, "_PID"), required(Progress, "_Progress"),
             required(RewardsCollected, "_RewardsCollected"))
};

}  // namespace game
