#pragma once
// A round of a battle, as the battle selection shows it: with the elements of the enemies.

#include "content/types/vocabulary.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ToolTipComponent;

struct ElementalSpriteData {
    game::ElementType ElementType{};
    engine::Sprite ElementIcon, ElementBG;
    DESCRIBE(ElementalSpriteData, fields(ElementType, ElementIcon, ElementBG))
};

class BattleRoundEntry final : public engine::Component {
public:
    engine::Ref<engine::Image> BG, Icon;
    DESCRIBE(BattleRoundEntry, base(engine::Component), fields(Icon), optional(BG))
};

class BattleRound final : public engine::Component {
public:
    engine::Ref<engine::Text> Title;
    engine::Ref<engine::Object> BossIndicator, WranglerIndicator;  // for a boss, and for enemies that play on the board
    engine::Ref<ToolTipComponent> ToolTip;
    std::vector<engine::Ref<BattleRoundEntry>> RoundEntries;
    DESCRIBE(BattleRound, base(engine::Component),
             fields(Title, BossIndicator, WranglerIndicator, ToolTip, RoundEntries))
};

}  // namespace game
