#pragma once
// The coin above a node of the map: in the battle there, tokens of this creature can be won.

#include "engine/scene/reference.h"
#include "engine/view/renderer.h"

namespace game {

class ContentMonsterData;

class MonsterCoinOnNode final : public engine::Component {
public:
    engine::Ref<engine::SpriteRenderer> Monster, FrameImage, BGImage;
    const ContentMonsterData* Content = nullptr;

    void SetMonster(const ContentMonsterData* mon);  // and shows it
    void SetMonster(unsigned pid);                   // nothing for one that there isn't
    void SetActive(bool active) { GetObject()->SetActive(active); }
    bool IsNull() const { return !Content; }

    DESCRIBE(MonsterCoinOnNode, base(engine::Component), fields(Monster, FrameImage, BGImage))
};

}  // namespace game
