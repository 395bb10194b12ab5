/*
 * Fills the signs of a node from its table row and the player's record, then chooses how they
 * look. Initialise must come first, with data whose NodeData isn't null, because the medals, the
 * token and the material are set up from it. After that, two paths change the look: SetState
 * follows the node's progress and blends the material, while Show and SetInactive follow the
 * camera and play an animator state. They meet in CurrentState, which SetState stores and
 * StateName reads, so Show has to be called after SetState for the animator to follow.
 */
#include "map/node_icons.h"

#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/object_type.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/text.h"
#include "engine/ui/rect_transform.h"
#include "loot/loot_extensions.h"
#include "loot/rollable_managers.h"
#include "map/farming.h"

namespace game {

using enum NodeState;
using DisplayState = MapNodeMaterialController::DisplayState;
using UtilityMethods::User;

REGISTER(NodeIcons)

namespace {

constexpr int kCharacterOrder = 8;

}  // namespace

// ---- Content of the signs ----

void NodeIcons::Initialise(std::shared_ptr<game::NodeMetaData> data) {
    NodeMetaData = std::move(data);
    const NodeDataTableEntry& row = *NodeMetaData->NodeData;
    // True for Side only. A SideBranch node gets a display number and the animations of the main
    // path.
    IsSideNode = row.NodeType == BattleType::Side;
    if (NodeIndex)
        NodeIndex->SetContent(IsSideNode ? Localise("LOC_NODE_BONUS")
                                         : NodesDataTable::Instance()->GetNodeDisplayString(row.PID).value_or(""));
    if (NodeName)
        NodeName->SetContent(LocaliseOr("A" + engine::ToText(row.Act) + "_C" + engine::ToText(row.Chapter) + "_N" +
                                        engine::ToText(row.PID)));
    // At side nodes, the sign moves outwards, so that it doesn't cover what stands on the main path.
    if (auto* sign = engine::RectTransform::Of(SelectedIcon.Get()); sign && IsSideNode)
        sign->SetAnchoredPosition({GetObject()->Position().x < 0 ? -100.0f : 100.0f, sign->AnchoredPosition().y});
    if (row.UnlockMedalCount > 0) SetLockedMedalCount(row.UnlockMedalCount);
    ShowCharacter();
    // The special material replaces the general one only if the scene has set it. This has to
    // happen before SetState, which blends whichever controller is stored here.
    if (row.NodeType == BattleType::Side && SideNodeMaterialController)
        NodeMaterialController = SideNodeMaterialController;
    else if (row.NodeType == BattleType::Boss && BossNodeMaterialController)
        NodeMaterialController = BossNodeMaterialController;
    InitMedals();
    FindMonsterToken();
}

// Runs at setup and again at each Show, so a change of gender in the record appears when the node
// is next shown.
void NodeIcons::ShowCharacter() {
    if (!CharacterIcon) return;
    CharacterIcon->SetSprite(User()->gender == Gender::Female ? ClaudiaSprite : ClaySprite);
    CharacterIcon->SetSortingOrder(kCharacterOrder);
}

void NodeIcons::InitMedals() {
    const auto show_frames = [this](bool show) {
        for (const auto& medal : MedalObjects)
            if (medal && medal->Parent()) medal->Parent()->SetActive(show);
    };
    // Hidden first, so that the early return below leaves a closed node without frames. SetState
    // calls this method again once the node is open, and then they appear.
    show_frames(false);
    const NodeDataTableEntry& row = *NodeMetaData->NodeData;
    if (NodeMetaData->State <= MedalLocked || (row.NodeType == BattleType::SideBranch && row.UnlockMedalCount < 1))
        return;
    const bool is_main = !BattlesDataTable::Instance()->IsSideBattle(row.BattlePID);
    const MedalQuality medal = User()->GetBattleMedalEarned(row.BattlePID, User()->CurrentBattleTier(), is_main);
    // CompletedStarless is a victory that lights no medal. Other values serve as a count: 2 lights
    // the medals at index 0 and 1, and leaves the one at index 2 dark.
    const int won = medal == MedalQuality::CompletedStarless ? 0 : int(medal);
    show_frames(true);
    for (size_t i = 0; i < MedalObjects.size(); ++i) SetShown(MedalObjects[i], int(i) < won);
}

void NodeIcons::SetLockedMedalCount(int requiredMedalCount) {
    const int owned = User()->medals();
    // The player can have enough medals already, above all at higher difficulties. Then the sign names the battle that
    // has to be won first.
    const std::string first = owned < requiredMedalCount ? "" : DescribeUnmetNode(*NodeMetaData->NodeData);
    // With 12 of 20 medals, the sign reads "12/20". With 25 of 20, it names the unmet node and
    // hides the medal, or reads "25/20" if no node is unmet.
    const std::string text = first.empty() ? engine::ToText(owned) + "/" + engine::ToText(requiredMedalCount) : first;
    SetShown(LockedMedal, first.empty());
    for (const auto& count : {MedalCount, LockedMedalCount})
        if (count) count->SetContent(text);
    // Clamped, so surplus medals don't stretch the bar beyond MaxWidth. With 12 of 20 medals and
    // widths from 0 to 1, the horizontal scale becomes 0.6.
    const float part = requiredMedalCount > 0 ? engine::Clamp01(float(owned) / float(requiredMedalCount)) : 1;
    const engine::Renderer* shape = LockedProgressBar ? LockedProgressBar.Get() : ProgressBar.Get();
    if (!shape) return;
    // Only x is computed; y and z come from the bar chosen above. Both bars receive the whole
    // vector, so they end up with the same height, too.
    engine::Vec3 scale = shape->GetObject()->LocalScale();
    scale.x = MinWidth + part * (MaxWidth - MinWidth);
    for (const auto& bar : {ProgressBar, LockedProgressBar})
        if (bar) bar->GetObject()->SetLocalScale(scale);
}

// Looks through what the battle can drop at the player's difficulty and takes the first monster
// token for the picture and the coin. Without a reward table or a token, both stay as they are.
void NodeIcons::FindMonsterToken() {
    const NodeDataTableEntry& row = *NodeMetaData->NodeData;
    const BattleTier tier = User()->CurrentBattleTier();
    const auto battle = BattlesDataTable::Instance()->GetEntry(row.BattlePID);
    const auto table =
        battle ? BattleRewardsRollableManager::Instance()->GetTable(ForTier(battle->CommonRewards, tier)) : nullptr;
    if (!table) return;
    // The battle gets its difficulty and becomes the value data of the group before DropAll runs.
    // Keep this order, since the drops may depend on both.
    battle->SetUserSelectedTier(tier);
    if (table->OwningGroup) table->OwningGroup->SetValueData(battle);
    std::string chest;
    for (const RewardData& reward : ExtensionMethods::ToRewards(table->DropAll(), chest, RewardSourceType::Invalid)) {
        if (reward.RewardType != int(ZXObjectType::MonsterToken)) continue;
        const auto* monster = ContentLayer::GetDataObject<ContentMonsterData>(reward.ObjectId);
        if (!monster) return;
        if (MonsterTokenImage) MonsterTokenImage->SetSprite(MonsterFactory::Instance()->GetMonsterHead(*monster));
        if (MonsterCoin) MonsterCoin->SetMonster(monster);
        return;
    }
}

// ---- Look of the signs ----

// Checks the tokens again, because the player may have won the last one since the sign was set up, for example by
// repeating the battle with a raid ticket.
void NodeIcons::ShowCoin(bool show) {
    if (!MonsterCoin) return;
    const auto has_token = [this] {
        return UtilityMethods::HasTokensLeft(*User(), User()->CurrentBattleTier(), NodeMetaData->NodeData->BattlePID,
                                             MonsterCoin->Content->PID);
    };
    // The order of the conditions matters: has_token reads the monster in Content, so it may only
    // run once IsNull has ruled out an empty coin.
    MonsterCoin->SetActive(show && !MonsterCoin->IsNull() && has_token());
}

// Stores the state at once, but ends only when the material has finished blending. Without a
// material controller, it ends after the coin and the medals are updated.
engine::Routine NodeIcons::SetState(NodeState newState, bool showMonsterCoin) {
    CurrentState = newState;
    const bool is_normal = NodeMetaData && NodeMetaData->NodeData->NodeType == BattleType::Normal;
    // A closed normal node shows its coin as a preview, whereas one that is MedalLocked doesn't. A
    // node won with gold shows it only if the caller asks for it; in other states, it is hidden
    // here.
    ShowCoin((newState == Locked && is_normal) || (newState == Cleared && showMonsterCoin));
    if (newState >= Unlocked) InitMedals();
    if (!NodeMaterialController) co_return;
    // Relies on the order of NodeState: Locked and MedalLocked come before Unlocked. Completed and
    // Cleared share the last look.
    const DisplayState look = newState <= MedalLocked ? DisplayState::Locked
                              : newState == Unlocked  ? DisplayState::Active
                              : newState == Passed    ? DisplayState::Completed
                                                      : DisplayState::Aced;
    NodeMaterialController->SetState(look, false);
    co_await engine::Until([this] { return !IsChangingState(); });
}

// Covers MiniBoss as well, although Initialise gives the boss material to Boss only.
bool NodeIcons::IsBoss() const {
    const BattleType type = NodeMetaData->NodeData->NodeType;
    return type == BattleType::Boss || type == BattleType::MiniBoss;
}

void NodeIcons::Show(bool isSelected) {
    if (!SelectionAnimator || !NodeMetaData) return;
    // An earlier update may still be waiting for its next frame. If it weren't stopped, it could
    // play the look of the old selection over the new one.
    update_.Stop();
    update_ = Start(UpdateLook(isSelected));
    ShowCharacter();
}

engine::Routine NodeIcons::UpdateLook(bool isSelected) {
    const bool is_gate = !IsBoss() && !IsSideNode && CurrentState == MedalLocked;
    // A medal gate skips the marker and the frame of waiting, and plays its animation at once. For
    // other nodes, the animator is switched on one frame before Play.
    if (!is_gate) {
        SetIconEnabled(isSelected);
        co_await engine::NextFrame();
    }
    if (!IsBoss() && !IsSideNode && !is_gate && CurrentState != Completed) {
        SelectionAnimator->SetBool("MonsterTokenAvailable", MonsterTokenImage && MonsterTokenImage->Sprite());
        // The coin gives way to the marker while the camera is here, and returns when it leaves.
        ShowCoin(!isSelected);
    }
    SelectionAnimator->Play(StateName(isSelected));
    if (is_gate) co_await engine::NextFrame();
}

// Chooses the animator state, whose name must match the animation file exactly. The kind of node
// is tested before its progress, so bosses and side nodes never reach the names of the main path.
std::string NodeIcons::StateName(bool isSelected) const {
    if (IsBoss()) {
        if (CurrentState == Completed) return "BossNodeCompleted";
        if (CurrentState == Locked) return isSelected ? "BossNodeLocked" : "BossNodeLockedInactive";
        return isSelected ? "BossNodeActive" : "BossNodeInactive";
    }
    if (IsSideNode) {
        if (CurrentState == Completed) return "SideNodeCompleted";
        // Appended to the name below: a selected side node that is Unlocked gives
        // "SideNodeActive", and an unselected one that is Passed gives "SideNodeInactiveCleared".
        const char* state = CurrentState <= MedalLocked ? "Locked" : CurrentState == Unlocked ? "" : "Cleared";
        return std::string(isSelected ? "SideNodeActive" : "SideNodeInactive") + state;
    }
    if (CurrentState == MedalLocked) return isSelected ? "MedalGatedActive" : "MedalGatedInactive";
    if (CurrentState == Completed) return "NodeCompleted";
    if (CurrentState == Locked) return isSelected ? "NodeLocked" : "nodeui_locked_inactive";
    // Unlocked, Passed and Cleared share these two animations; the medals and the material tell
    // them apart.
    return isSelected ? "nodeui_enter" : "nodeui_inactive";
}

// Only ever switches the animator on. Side nodes need it even when unselected, because their
// inactive looks are played by it as well.
void NodeIcons::SetIconEnabled(bool isSelected) {
    if (isSelected || IsSideNode) SelectionAnimator->SetEnabled(true);
    SetShown(SelectedIcon, isSelected);
}

void NodeIcons::SetInactive() {
    if (!SelectionAnimator || !NodeMetaData) return;
    // Stops a waiting UpdateLook, which would otherwise replace this look one frame later.
    update_.Stop();
    SelectionAnimator->Play(IsBoss() ? "BossNodeLockedInactive" : IsSideNode ? "SideNodeInactive" : "nodeui_inactive");
    if (!IsBoss() && !IsSideNode) ShowCoin(true);
}

}  // namespace game
