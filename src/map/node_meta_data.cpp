/*
 * Derives the progress of a node from the player's record and notes when that record changes it.
 * Initialise finds the table row, parses the conditions and lets SetInitialState choose the State.
 * From then on, HandlePropertyChange reacts to changes in the record, but only sets or withdraws
 * pending flags; State stays as it is until other code plays the change or calls SetInitialState
 * again. The checks read the record afresh at each call, at the player's current difficulty, so
 * their answers can run ahead of State.
 */
#include "map/node_meta_data.h"

#include <algorithm>

#include "content/localisation/localise.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"
#include "data/layer/data_layer.h"
#include "data/rules/lookup.h"
#include "engine/base/text.h"

namespace game {

using UtilityMethods::User;

// ---- Conditions for opening a chapter or a node ----

NodeUnlockSet NodeUnlockSet::Parse(const std::string& text, int act, int chapter) {
    // Pieces that aren't numbers are dropped: "12&x|20" gives the lists {12} and {20}. The act and
    // chapter given are written into each entry, whichever chapter that node belongs to; Battles
    // looks nodes up by NodeID alone.
    NodeUnlockSet set;
    for (const std::string& alternative : engine::Split(text, '|', engine::Empty::Drop)) {
        NodeList& list = set.NodeSet.emplace_back();
        for (const std::string& piece : engine::Split(alternative, '&', engine::Empty::Drop))
            if (const auto node = engine::ParseNumber<int>(engine::Trim(piece)))
                list.Nodes.push_back({.ActID = act, .ChapterID = chapter, .NodeID = *node});
    }
    return set;
}

// Keeps one list per alternative, even if none of its nodes is in the table. Such a list is empty,
// and callers have to deal with it, as ParseUnlockSet does.
std::vector<std::vector<int>> NodeUnlockSet::Battles() const {
    std::vector<std::vector<int>> battles;
    for (const NodeList& list : NodeSet) {
        std::vector<int>& together = battles.emplace_back();
        for (const NodePlacementData& node : list.Nodes)
            if (const auto* row = NodesDataTable::Instance()->GetValue(node.NodeID)) together.push_back(row->BattlePID);
    }
    return battles;
}

bool IsAnyWon(const std::vector<std::vector<int>>& battles, BattleTier tier) {
    const BattlesDataTable& table = *BattlesDataTable::Instance();
    const auto is_won = [&](int battle) {
        return table.IsBattleTierExcluded(battle, tier) ||
               User()->GetBattleProgressBit(battle, tier, !table.IsSideBattle(battle));
    };
    // One list is enough, but within it each battle counts. An empty list would pass as won,
    // because all_of is true for no elements.
    return battles.empty() ||
           std::ranges::any_of(battles, [&](const auto& together) { return std::ranges::all_of(together, is_won); });
}

// Reads the text of the row instead of parsed conditions, so it works for a row without a
// NodeMetaData. The loops don't stop at the first hit: for "12&14|20" with 12 and 20 not won, the
// result is 20.
const NodeDataTableEntry* GetUnmetNodeReq(const NodeDataTableEntry& node) {
    const UserData& user = *User();
    const NodeDataTableEntry* unmet = nullptr;
    for (const std::string& set : ExtensionMethods::SplitToStrings(node.UnlockNodeSet, '|'))
        for (const int pid : ExtensionMethods::SplitToInts(set, '&'))
            if (const NodeDataTableEntry* needed = NodesDataTable::Instance()->GetValue(pid))
                if (!user.GetBattleProgressBit(needed->BattlePID, user.CurrentBattleTier(),
                                               ExtensionMethods::IsMainNode(needed->NodeType)))
                    unmet = needed;
    return unmet;
}

std::string DescribeUnmetNode(const NodeDataTableEntry& node, const std::string& text_id) {
    const NodeDataTableEntry* unmet = GetUnmetNodeReq(node);
    if (!unmet) return "";
    // Side nodes are named by their title, or by the raw text if it has no translation; others by
    // their display number.
    return Localise(text_id, ExtensionMethods::IsSideNode(unmet->NodeType)
                                 ? LocaliseOr(unmet->NodeName, unmet->NodeName)
                                 : engine::ToText(NodesDataTable::GetNodeDisplayID(unmet->PID)));
}

// ---- A node ----

void NodeMetaData::Initialise(int nodePID) {
    // Registers before the lookup, so a node without a row is notified as well.
    // HandlePropertyChange therefore has to check NodeData first.
    if (!DataLayer::IsNull()) DataLayer::Instance()->RegisterDataTypeObserver<UserData>(this);
    NodeData = NodesDataTable::Instance()->GetValue(nodePID);
    if (!NodeData) return;
    ParseUnlockSet(NodeData->UnlockNodeSet);
    ParseNavigationCriteria(NavigationCriteria, NodeData->NavigationCriteria);
    ParseNavigationCriteria(BlockedNavigationCriteria, NodeData->NavigationBlockCriteria);
    SetInitialState();
}

void NodeMetaData::ParseUnlockSet(const std::string& text) {
    UnlockNodeSet = NodeUnlockSet::Parse(text, NodeData->Act, NodeData->Chapter);
    UnlockBattles = UnlockNodeSet.Battles();
    // Drops alternatives whose nodes are all unknown, since IsAnyWon would take them as won. In
    // "12|99" without a node 99, only the battle of 12 is left to decide.
    std::erase_if(UnlockBattles, [](const std::vector<int>& together) { return together.empty(); });
}

// Tests the furthest progress first. A node won with gold also passes CheckForPassed, so the
// reverse order would never give Cleared.
void NodeMetaData::SetInitialState() {
    if (CheckForCleared())
        State = NodeState::Cleared;
    else if (CheckForPassed())
        State = NodeState::Passed;
    else if (CheckForUnlock())
        State = NodeState::Unlocked;
    else
        State = NodeData->UnlockMedalCount < 1 ? NodeState::Locked : NodeState::MedalLocked;
}

// Not a mere query: it can change UnlockNodePending and MedalUnlockPending, so calling it just to
// look has effects. MayTry leaves the flags alone.
bool NodeMetaData::CheckForUnlock() {
    const UserData& user = *User();
    const BattleTier tier = user.CurrentBattleTier();
    if (user.GetBattleProgressBit(NodeData->PID, tier, ExtensionMethods::IsMainNode(NodeData->NodeType))) {
        UnlockNodePending = false;
        return false;
    }
    if (!IsAnyWon(UnlockBattles, tier)) return false;
    // Reached only when the battles are won, so the flag means that nothing but medals is missing.
    // With 18 of 20 medals it is set and the node stays closed; with 20 the node may open.
    const bool lacks_medals = NodeData->UnlockMedalCount > 0 && user.medals() < NodeData->UnlockMedalCount;
    if (lacks_medals) MedalUnlockPending = true;
    return !lacks_medals;
}

bool NodeMetaData::MayTry(BattleTier tier) const {
    return IsAnyWon(UnlockBattles, tier) && User()->medals() >= NodeData->UnlockMedalCount;
}

// Goes by the battle's table, not by NodeType. The record needs the answer to find the progress
// and the medal of a battle.
bool NodeMetaData::IsOnMainPath() const {
    return !BattlesDataTable::Instance()->IsSideBattle(NodeData->BattlePID);
}

bool NodeMetaData::CheckForPassed() const {
    const UserData& user = *User();
    return user.GetBattleProgressBit(NodeData->BattlePID, user.CurrentBattleTier(), IsOnMainPath());
}

bool NodeMetaData::CheckForCleared() const {
    const UserData& user = *User();
    return CheckForPassed() && user.GetBattleMedalEarned(NodeData->BattlePID, user.CurrentBattleTier(),
                                                         IsOnMainPath()) == MedalQuality::Gold;
}

bool NodeMetaData::CheckForCompleted() const {
    return CheckForPassed() && BattlesDataTable::Instance()->IsSingleCompleteBattle(NodeData->BattlePID);
}

// A criterion that is absent doesn't restrict anything. If both are met, the blocking one
// prevails.
bool NodeMetaData::IsNavigable() const {
    return (!NavigationCriteria || NavigationCriteria->IsCriteriaMet()) &&
           (!BlockedNavigationCriteria || !BlockedNavigationCriteria->IsCriteriaMet());
}

bool NodeMetaData::IsSideNode() const {
    return NodeData && NodeData->NodeType == BattleType::Side;
}

// ---- Following the player's record ----

bool NodeMetaData::NotePassOrUnlock() {
    const NodeState state = State;
    // Also covers a node whose opening hasn't been played yet but whose battle is already won.
    // Victory is tested before gold, so a first victory with gold marks only PassNodePending; the
    // celebration checks for gold itself.
    if ((state == NodeState::Unlocked || UnlockNodePending) && CheckForPassed()) return PassNodePending = true;
    // In effect, this is for nodes that are already Passed and now have gold: an Unlocked node
    // with a victory has returned above.
    if ((state == NodeState::Unlocked || state == NodeState::Passed) && CheckForCleared())
        return ClearNodePending = true;
    if ((state == NodeState::Locked || state == NodeState::MedalLocked) && CheckForUnlock())
        return UnlockNodePending = true;
    return false;
}

void NodeMetaData::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    if (!NodeData || &e.Data != User().get()) return;  // a record that is still being loaded, or another player's
    if (e.Property.starts_with("BattleProgressT")) {
        NotePassOrUnlock();
        // The battle fought last decides whether the way past here needs another look. Nodes whose
        // criteria don't involve it aren't marked.
        const int last = BattlesDataTable::GetCurrentBattlePID(BattleTier::TierCount);
        const auto is_related = [last](const auto& criteria) { return criteria && criteria->IsRelatedNode(last); };
        if (is_related(NavigationCriteria) || is_related(BlockedNavigationCriteria)) NavStateChanged = true;
    } else if (e.Property.starts_with("SidePathProgressT")) {
        // Progress on side paths is followed for SideBranch nodes only; other types ignore it.
        if (NodeData->NodeType == BattleType::SideBranch) NotePassOrUnlock();
    } else if (e.Property == "medals") {
        // Enough medals alone don't open the node, since CheckForUnlock also asks for the battles.
        if (NodeData->UnlockMedalCount >= 1 && State == NodeState::MedalLocked && CheckForUnlock())
            UnlockNodePending = true;
    } else if (e.Property == "CurrentBattleTier") {  // victories only count at their own difficulty
        // Each flag is checked again only if it is set. A change of difficulty can thus withdraw a
        // pending change, but doesn't mark a new one.
        if (UnlockNodePending) UnlockNodePending = CheckForUnlock();
        if (PassNodePending) PassNodePending = CheckForPassed();
        if (ClearNodePending) ClearNodePending = CheckForCleared();
    }
}

}  // namespace game
