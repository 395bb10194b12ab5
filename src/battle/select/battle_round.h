#pragma once
// A round of a battle, as the choice shows it before the fight: who will be there is told by elements alone.

#include "content/types/vocabulary.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ToolTipComponent;

// How an element looks there.
struct ElementalSpriteData {
    game::ElementType ElementType{};
    engine::Sprite ElementIcon, ElementBG;
    DESCRIBE(ElementalSpriteData, fields(ElementType, ElementIcon, ElementBG))
};

class BattleRoundEntry final : public engine::Component {
public:
    engine::Ref<engine::Image> BG, Icon;
    DESCRIBE(BattleRoundEntry, base(engine::Component), fields(BG, Icon))
};

class BattleRound final : public engine::Component {
public:
    engine::Ref<engine::Text> Title;
    engine::Ref<engine::Object> BossIndicator, WranglerIndicator;  // a great enemy; one who also plays on the board
    engine::Ref<ToolTipComponent> ToolTip;
    std::vector<engine::Ref<BattleRoundEntry>> RoundEntries;
    DESCRIBE(BattleRound, base(engine::Component),
             fields(Title, BossIndicator, WranglerIndicator, ToolTip, RoundEntries))
};

}  // namespace game
