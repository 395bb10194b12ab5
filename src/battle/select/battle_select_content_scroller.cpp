/*
 * Shows a long row of battle pages with a small, fixed pool of panels. Initialise builds the pool
 * and listens to the scroll view; ShowInternal lists the nodes, makes one placeholder for each and
 * puts panels on the target page and its neighbours. From then on the scroll view leads: it
 * reports a new index, HandleIndexChanged walks there page by page, and UpdatePositionPanels moves
 * a panel at each step. Choose passes the current battle on to BattleSelectView. OrderedNodeList
 * and PlaceholderList share their indices, and panels without a page wait under
 * BattleSelectPanelWaitingRoom.
 */
#include "battle/select/battle_select_content_scroller.h"

#include <algorithm>
#include <utility>

#include "battle/battle_place.h"
#include "battle/select/battle_select_content.h"
#include "battle/select/battle_select_view.h"
#include "battle/select/raid_popup.h"
#include "combat/hud/consumable_slots.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "content/util/extension_methods.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "engine/anim/motion.h"
#include "engine/scene/template.h"
#include "map/farming.h"
#include "navigation/state_manager.h"

namespace game {

REGISTER(BattleSelectContentScroller)

void BattleSelectContentScroller::Initialise() {
    // One panel for the visible page and NumPanelsOnSide for either side: a value of 1 makes 3
    // panels. UpdatePositionPanels depends on this number, since it moves a single panel for each
    // page turned.
    for (int i = 0; i < 2 * NumPanelsOnSide + 1; ++i) {
        BattleSelectContent* panel = engine::Copy(ContentTemplate, BattleSelectPanelWaitingRoom);
        panel->GetObject()->SetActive(true);
        panel->Initialise();
        if (panel->Provisions) panel->Provisions->ConsumableSelectPopup = ItemChoice;
        ReusablePanels.emplace_back(panel);
    }
    ScrollView->OnChildIndexChanged.Add(this, &BattleSelectContentScroller::HandleIndexChanged);
}

void BattleSelectContentScroller::Cleanup() {
    for (const engine::Ref<BattleSelectContent>& panel : ReusablePanels) {
        if (!panel) continue;
        panel->Cleanup();
        panel->GetObject()->Destroy();
    }
    ReusablePanels.clear();
    if (ScrollView) ScrollView->OnChildIndexChanged.Remove(this, &BattleSelectContentScroller::HandleIndexChanged);
}

// ---- The pages ----

// The player may have chosen another difficulty since they left this page, so the difficulty is restored, too.
void BattleSelectContentScroller::ShowAgain(int page) {
    // Undoes the sum in Choose, which stores PID * TierCount + difficulty. If TierCount were 3,
    // page 616 would stand for difficulty 616 % 3 = 1 and node 616 / 3 = 205. The difficulty comes
    // first because Choose reads the current one again.
    UtilityMethods::ChooseTier(BattleTier(page % int(BattleTier::TierCount)));
    Show(page / int(BattleTier::TierCount));
}

engine::Routine BattleSelectContentScroller::ShowInternal(int targetPID) {
    engine::Motion::SetFade(Ground, 0);
    engine::Motion::Fade(Ground, 1, 0.16f);
    const NodeDataTableEntry* target = NodesDataTable::Instance()->GetValue(targetPID);
    if (!target) co_return;
    // If the player comes from the town, the battles of this chapter may not be loaded yet.
    BattlesDataTable& battles = *BattlesDataTable::Instance();
    if (!battles.GetEntry(target->BattlePID)) co_await battles.LoadGroupForChapter(target->Chapter);
    IsSideNode = ExtensionMethods::IsSideNode(target->NodeType);
    FitPages();
    UpdatePlaceholders(targetPID);
    co_await engine::NextFrame();

    ScrollView->Setup();
    const int index = GetPanelIndex(targetPID);
    // Set before the scroll view moves, so that HandleIndexChanged finds nothing to do when this
    // index is reported.
    PreviousIndex = CurrentIndex = index;
    if (index < 0) co_return;
    // Hands out the panels from left to right. With one neighbour on each side, index 4 fills
    // pages 3, 4 and 5; index 0 fills pages 0 and 1, and the third panel waits. Each panel gets a
    // new place here, so no page ends up with two.
    const int first = std::max(index - NumPanelsOnSide, 0);
    for (size_t i = 0; i < ReusablePanels.size(); ++i) {
        const int page = first + int(i);
        if (page <= index + NumPanelsOnSide && !IsIndexOutOfBounds(page))
            Put(*ReusablePanels[i], page);
        else
            ReusablePanels[i]->GetObject()->SetParent(BattleSelectPanelWaitingRoom, engine::Keep::Local);
    }
    // Must follow the loop above, because Choose takes the battle from the panel on this page.
    Choose(index);
    ScrollView->ScrollToElement(index, true);
    if (Dots) Dots->OnChildrenChanged(int(OrderedNodeList.size()), false);
    if (BattleSelectContent* panel = PanelIn(PlaceholderList[size_t(index)])) panel->Arrive();
    // Some rewards depend on the day: they are given only at weekends, or during an event.
    midnight_.Call(this, [this] { Refresh(); });
}

void BattleSelectContentScroller::FitPages() {
    page_size_ = ScrollView->GetRect()->Size();
    // A cell is as large as the scroll view, so one page fills it.
    if (auto* grid = ContentContainer->Get<engine::GridLayoutGroup>()) grid->SetCellSize(page_size_);
}

// Adapts the pages when the player resizes the window.
void BattleSelectContentScroller::Update() {
    if (PlaceholderList.empty() || page_size_ == ScrollView->GetRect()->Size()) return;
    FitPages();
    ScrollView->Setup();
    ScrollView->ScrollToElement(CurrentIndex, true);
}

void BattleSelectContentScroller::Hide() {
    // Otherwise midnight would refresh panels that are put away.
    midnight_.Stop();
    for (const engine::Ref<BattleSelectContent>& panel : ReusablePanels)
        panel->GetObject()->SetParent(BattleSelectPanelWaitingRoom, engine::Keep::Local);
}

void BattleSelectContentScroller::Refresh() {
    for (const engine::Ref<BattleSelectContent>& panel : ReusablePanels) panel->Refresh();
}

int BattleSelectContentScroller::GetPanelIndex(int targetPID) const {
    const auto found = std::ranges::find(OrderedNodeList, targetPID, &NodeDataTableEntry::PID);
    return found == OrderedNodeList.end() ? -1 : int(found - OrderedNodeList.begin());
}

void BattleSelectContentScroller::UpdatePlaceholders(int targetPID) {
    const NodesDataTable& nodes = *NodesDataTable::Instance();
    const NodeDataTableEntry* target = nodes.GetValue(targetPID);
    OrderedNodeList.clear();
    // IsSideNode must already fit the target; ShowInternal sets it just before.
    if (IsSideNode) {
        OrderedNodeList.push_back(target);
    } else if (target) {
        const auto is_open = [&](const NodeDataTableEntry& node) {  // reachable nodes, and in any case the target
            return node.PID == targetPID || UtilityMethods::IsNodeUnlockedInChapter(node.Chapter, node.PID);
        };
        const int latest = NodesDataTable::GetLatestNodePID(BattleTier::TierCount);
        // The target skips only the test for being unlocked. If it isn't a main node or lies past
        // the latest one, it gets no page, GetPanelIndex returns -1 and ShowInternal stops there.
        for (const NodeDataTableEntry* node : nodes.GetNodesForChapter(target->Chapter))
            if (ExtensionMethods::IsMainNode(node->NodeType) && node->PID <= latest && is_open(*node))
                OrderedNodeList.push_back(node);
        std::ranges::stable_sort(OrderedNodeList, {}, &NodeDataTableEntry::NodeIndexInCavern);
    }
    // Existing placeholders are kept, and only the difference is made or removed: going from 8
    // pages to 5 removes the last three.
    while (PlaceholderList.size() < OrderedNodeList.size())
        PlaceholderList.emplace_back(engine::Copy(PlaceholderTemplate, ContentContainer->GetObject()));
    for (; PlaceholderList.size() > OrderedNodeList.size(); PlaceholderList.pop_back()) {
        // Panels are reused, so this one mustn't be destroyed with the placeholder.
        if (BattleSelectContent* panel = PanelIn(PlaceholderList.back()))
            panel->GetObject()->SetParent(BattleSelectPanelWaitingRoom, engine::Keep::Local);
        PlaceholderList.back()->Destroy();
    }
    CurrentIndex = GetPanelIndex(targetPID);  // the old index may be past the last page now
}

// ---- Turning pages ----

void BattleSelectContentScroller::HandleIndexChanged(int index) {
    // A jump from page 2 to page 5 becomes the steps 3, 4 and 5, because each step moves just one
    // panel. An index without a page ends the loop at once.
    while (CurrentIndex != index && !IsIndexOutOfBounds(index))
        UpdatePositionPanels(CurrentIndex + (index > CurrentIndex ? 1 : -1));
}

// For each page that is turned, the panel that is now furthest behind moves to the front.
void BattleSelectContentScroller::UpdatePositionPanels(int newIndex) {
    if (newIndex == CurrentIndex || IsIndexOutOfBounds(newIndex)) return;
    PreviousIndex = CurrentIndex;
    CurrentIndex = newIndex;
    Choose(newIndex);
    if (BattleSelectContent* panel = PanelIn(PlaceholderList[size_t(newIndex)])) panel->Refresh();

    const int direction = PreviousIndex < CurrentIndex ? 1 : -1;
    // With one neighbour on each side, turning from page 3 to 4 takes the panel from page 2 to
    // page 5; turning back from 4 to 3 takes it from 5 to 2.
    const int from = CurrentIndex - direction * (NumPanelsOnSide + 1), to = CurrentIndex + direction * NumPanelsOnSide;
    // Near the ends, the panel to move is a waiting one: from page 0 to 1, `from` is -1, and a
    // spare panel goes to page 2. Likewise, a panel whose new page would lie past the end is put
    // away until the player turns back.
    BattleSelectContent* panel =
        PanelIn(IsIndexOutOfBounds(from) ? BattleSelectPanelWaitingRoom.Get() : PlaceholderList[size_t(from)].Get());
    if (!panel) return;
    if (IsIndexOutOfBounds(to))
        panel->GetObject()->SetParent(BattleSelectPanelWaitingRoom, engine::Keep::Local);
    else
        Put(*panel, to);
}

void BattleSelectContentScroller::ScrollToPreviousBattle() {
    // CurrentIndex doesn't change here; it follows when the scroll view reports the new page.
    if (CurrentIndex > 0) ScrollView->ScrollToElement(CurrentIndex - 1, false);
}

void BattleSelectContentScroller::ScrollToNextBattle() {
    if (CurrentIndex < int(PlaceholderList.size()) - 1) ScrollView->ScrollToElement(CurrentIndex + 1, false);
}

// ---- Panels on pages ----

BattleSelectContent* BattleSelectContentScroller::PanelIn(const engine::Object* place) const {
    return place && !place->Children().empty() ? place->Children().front()->Get<BattleSelectContent>() : nullptr;
}

void BattleSelectContentScroller::Put(BattleSelectContent& panel, int page) {
    // The panel goes to its page before it gets the node, and `page` must be a valid index of both
    // lists.
    panel.GetObject()->SetParent(PlaceholderList[size_t(page)], engine::Keep::Local);
    panel.GetObject()->SetActive(true);
    panel.UpdateNodeID(OrderedNodeList[size_t(page)]->PID);
}

void BattleSelectContentScroller::ShowPlaceOf(const NodeDataTableEntry& node) {
    const SubchapterData* part = FindPartOfChapter(node.Act, node.Chapter, node.Subsection);
    if (!Place || !part || part->CombatBGAssetName == place_) return;
    // Remembered before the routine starts, so turning pages within the same landscape doesn't
    // start the change again.
    place_ = part->CombatBGAssetName;
    Start(ShowPlace(Place, part->CombatBGAssetName, part->CombatBGBundleName));
}

void BattleSelectContentScroller::Choose(int page) {
    SetShown(PrevButton, page > 0);
    SetShown(NextButton, page < int(OrderedNodeList.size()) - 1);
    const NodeDataTableEntry& node = *OrderedNodeList[size_t(page)];
    ShowPlaceOf(node);
    const BattleTier difficulty = DataLayer::Instance()->UserGameData->CurrentBattleTier();
    // ShowAgain takes this number apart when the player returns to the screen.
    StateManager::SetPage(node.PID * int(BattleTier::TierCount) + int(difficulty));
    BattleSelectView& view = *BattleSelectView::Instance();
    if (const BattleSelectContent* panel = PanelIn(PlaceholderList[size_t(page)])) {
        view.SetCurrentContentPanel(*panel);
        view.Start(view.ScrollToNodeExternal(node.PID));
    }
}

}  // namespace game
