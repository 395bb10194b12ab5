#pragma once
// An achievement in the list of all: how far the next of its steps is, and what that pays.

#include "content/catalogue/achievements.h"
#include "engine/core/object.h"

namespace game {

class AchievementPanel final : public engine::Component {
public:
    void Show(const ContentAchievementData& achievement);

    // Achievements come in chains, each after the one before: 1 for the first.
    static int CalculateAchievementTier(const ContentAchievementData& achievement);
    static std::string NameOf(const ContentAchievementData& achievement);  // "Put Out III"

    DESCRIBE(AchievementPanel, base(engine::Component))
};

}  // namespace game
