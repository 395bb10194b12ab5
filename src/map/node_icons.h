#pragma once
// The signs at a node: its number, its medals or how many it requires, the creature whose tokens can be won there, and
// a marker at the node where the camera is. How they look in each state is in assets/animations/map_node.json.

#include "engine/anim/animator.h"
#include "engine/ui/text.h"
#include "engine/view/renderer.h"
#include "map/fx/map_node_material_controller.h"
#include "map/node_meta_data.h"
#include "monsters/monster_coin_on_node.h"

namespace game {

class NodeIcons final : public engine::Component {
public:
    // ---- Set in the scene; all are optional ----
    engine::Ref<engine::Animator> SelectionAnimator;
    engine::Ref<engine::Object> LockedIcon, LockedMedal, SelectedIcon;
    engine::Ref<MonsterCoinOnNode> MonsterCoin;
    engine::Ref<engine::SpriteRenderer> MonsterTokenImage;
    engine::Ref<engine::Text> NodeIndex, NodeName, MedalCount, LockedMedalCount;
    engine::Ref<engine::SpriteRenderer> CharacterIcon;
    engine::Sprite ClaySprite, ClaudiaSprite;
    std::vector<engine::Ref<engine::Object>> MedalObjects;
    engine::Ref<MapNodeMaterialController> NodeMaterialController, BossNodeMaterialController,
        SideNodeMaterialController;
    engine::Ref<engine::Renderer> ProgressBar, LockedProgressBar;
    float MinWidth = 0, MaxWidth = 1;  // horizontal scale of an empty and a full progress bar

    bool IsSideNode = false;
    NodeState CurrentState = NodeState::Locked;
    std::shared_ptr<game::NodeMetaData> NodeMetaData;

    void Initialise(std::shared_ptr<game::NodeMetaData> data);
    engine::Routine SetState(NodeState newState, bool showMonsterCoin);  // ends with the transition
    void Show(bool isSelected);
    void SetInactive();  // shows the signs as if the camera were at another node; a boss also looks closed
    void SetLockedMedalCount(int requiredMedalCount);
    void InitMedals();
    bool IsChangingState() const { return NodeMaterialController && NodeMaterialController->IsBlending(); }

    DESCRIBE(NodeIcons, base(engine::Component),
             fields(SelectionAnimator, LockedIcon, SelectedIcon, MonsterCoin, NodeIndex, NodeName, MedalCount,
                    ClaySprite, ClaudiaSprite, MedalObjects, ProgressBar, MinWidth, MaxWidth),
             optional(LockedMedal, MonsterTokenImage, LockedMedalCount, CharacterIcon, NodeMaterialController,
                      BossNodeMaterialController, SideNodeMaterialController, LockedProgressBar))

private:
    engine::Routine UpdateLook(bool isSelected);
    std::string StateName(bool isSelected) const;
    bool IsBoss() const;
    void SetIconEnabled(bool isSelected);
    void ShowCharacter();
    void FindMonsterToken();
    void ShowCoin(bool show);

    engine::TaskHandle update_;
};

}  // namespace game
