#pragma once
// The coin above a map node, which shows that tokens of a creature can be won in the battle there.

#include "engine/scene/reference.h"
#include "engine/view/renderer.h"

namespace game {

class ContentMonsterData;

class MonsterCoinOnNode final : public engine::Component {
public:
    engine::Ref<engine::SpriteRenderer> Monster, FrameImage, BGImage;
    const ContentMonsterData* Content = nullptr;

    void SetMonster(const ContentMonsterData* mon);  // also shows the coin; a no-op for null
    void SetMonster(unsigned pid);                   // a no-op for an unknown PID
    void SetActive(bool active) { GetObject()->SetActive(active); }
    bool IsNull() const { return !Content; }

    DESCRIBE(MonsterCoinOnNode, base(engine::Component), fields(Monster, FrameImage, BGImage))
};

}  // namespace game
