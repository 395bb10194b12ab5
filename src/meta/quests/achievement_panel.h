#pragma once
// A row in the list of achievements: the progress of the current step, and its reward.

#include "content/catalogue/achievements.h"
#include "engine/core/object.h"

namespace game {

class AchievementPanel final : public engine::Component {
public:
    void Show(const ContentAchievementData& achievement);

    // Returns which step of its chain the achievement is; 1 for the first.
    static int CalculateAchievementTier(const ContentAchievementData& achievement);
    static std::string NameOf(const ContentAchievementData& achievement);  // such as "Put Out III"

    DESCRIBE(AchievementPanel, base(engine::Component))
};

}  // namespace game
