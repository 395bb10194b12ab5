#pragma once
// Shows a creature's stats, and how they differ from those of the creature that may replace it: as both are now, at the
// same grade and level, or fully grown.

#include "data/monsters/monster_data.h"
#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "teams/team_slots.h"

namespace game {

class StatComparison final : public engine::Component {
public:
    engine::Color IncreaseColor, DecreaseColor, NeutralColor;
    engine::Sprite UpArrow, DownArrow;
    engine::Ref<engine::Text> Rating, Level, Attack, Health, Luck;
    engine::Ref<engine::Image> Grade, ArrowAttack, ArrowHealth, ArrowLuck, AbilityIcon;
    std::vector<engine::Ref<engine::Animator>> StatTextAnimators;

    using Monster = std::shared_ptr<const MonsterData>;
    void ShowStats(Monster primary, Monster secondary, MonsterComparisonType type);
    void ShowIndividualStats(Monster primary, MonsterComparisonType type);
    void ShowComparedStats(const MonsterData& primary, const MonsterData& secondary);

    void Awake() override;
    void OnDisable() override;

    DESCRIBE(StatComparison, base(engine::Component),
             fields(IncreaseColor, DecreaseColor, NeutralColor, UpArrow, DownArrow, Rating, Level, Attack, Health, Luck,
                    Grade, ArrowAttack, ArrowHealth, ArrowLuck, AbilityIcon),
             optional(StatTextAnimators))

private:
    void ShowBase(const MonsterData& monster);
    engine::Color ColorOf(float difference) const;

    engine::Color RatingColor, LevelColor;
    std::string OriginalLevelText;
};

}  // namespace game
