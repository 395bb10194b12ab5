#pragma once
// The small numbers on collected blocks: the damage that each block adds to the next attack.

#include <vector>

#include "engine/ui/text.h"

namespace game {

class DropBlock;

class BoardFlyingText final : public engine::Component {
public:
    bool PendingUse = false;
    engine::Ref<engine::Text> FlyingText;
    void AnimComplete();

    DESCRIBE(BoardFlyingText, base(Component), fields(FlyingText), method(AnimComplete))
};

class BoardDamageNumbers final : public engine::Component {
public:
    int MaxActiveNumbers = 25;
    engine::Ref<BoardFlyingText> NumberTemplate;
    std::vector<engine::Ref<BoardFlyingText>> FlyingTextPool;

    void Init();
    void RequestFlyingNumber(DropBlock* targetBlock, float number, engine::Color colour, bool isSameElement);

    DESCRIBE(BoardDamageNumbers, base(Component), fields(MaxActiveNumbers, NumberTemplate))
};

}  // namespace game
