/*
 * Answers two kinds of question from the map's table of resources to nodes.
 * NodeAvailableForResource picks one of three search orders by difficulty, and each goes through
 * FirstOf and HasTokensLeft, which compare the player's token counts with the limits in the
 * content. IsNodeAvailableForResource ignores tokens and goes by progress, through HasReached.
 * SetTier uses that same progress test before it changes the difficulty and moves the player.
 * Apart from ChooseTier and SetTier, the functions here leave the player's data as it is.
 */
#include "map/farming.h"

#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "core/base/dispatcher.h"
#include "data/messages/player.h"
#include "data/records/user_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "data/rules/reward_strings.h"
#include "map/map_manager.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"

namespace game::UtilityMethods {
namespace {

using MaybeNode = std::optional<FarmingNode>;
using enum BattleTier;

// Gives nullptr both without a map manager and for a resource that the map doesn't have, so
// callers need a single check.
const ResourceToNodeData* NodesFor(unsigned resource) {
    return MapManager::IsNull() ? nullptr : MapManager::Instance()->ResourceToNode.Find(resource);
}

bool IsOpen(Feature difficulty) {
    return FeatureController::IsFeatureUnlocked(difficulty);
}

// Battle ids below StartingSidePathID are looked up with the flag set, the others without it, so
// callers needn't tell them apart.
bool IsWon(BattleTier tier, int battle) {
    return User()->GetBattleProgressBit(battle, tier, battle < Global::GConfig->StartingSidePathID);
}

// Returns whether the battle is won, is the next one, or is open at a side node.
bool HasReached(BattleTier tier, int battle) {
    // Relies on the order of the enum: a difficulty after Extreme never counts as reached.
    if (tier > Extreme) return false;
    if (IsWon(tier, battle) || battle == BattlesDataTable::GetLatestBattlePID(tier)) return true;
    // A side node isn't covered by the latest battle, so it is judged by its own node. A battle
    // without a row, chapter or node counts as not reached.
    const NodeDataTableEntry* row = NodesDataTable::Instance()->GetNodeForBattle(battle);
    const auto* chapter = row ? MapManager::Instance()->PersistentChapterData.Find(row->Chapter) : nullptr;
    const NodeMetaData* node = chapter ? (*chapter)->FindNode(row->PID) : nullptr;
    return node && node->IsSideNode() && node->MayTry(tier);
}

// Returns a node from the first of these difficulties that has one with tokens left.
MaybeNode FirstOf(std::initializer_list<BattleTier> tiers, unsigned resource) {
    const ResourceToNodeData* nodes = NodesFor(resource);
    // The order of the list is the preference: a later difficulty is looked at only if the earlier
    // ones gave nothing.
    for (BattleTier tier : tiers)
        if (MaybeNode node = nodes ? GetAvailableNodeWithMonsterToken(*nodes, tier, resource) : std::nullopt)
            return node;
    return {};
}

}  // namespace

MaybeNode NodeAvailableForResource(unsigned resourceID, BattleTier currentTier) {
    switch (currentTier) {
        case Normal:
            return GetNodeWhenInNormalMode(resourceID);
        case Hard:
            return GetNodeWhenInHardMode(resourceID);
        case Extreme:
            return GetNodeWhenInExtremeMode(resourceID);
        default:
            return {};
    }
}

MaybeNode GetNodeWhenInNormalMode(unsigned resourceID) {
    // Without this check, a resource that the map lacks would fall through to the advice to open a
    // difficulty.
    if (!NodesFor(resourceID)) return {};
    if (MaybeNode node = FirstOf({Normal}, resourceID)) return node;
    // This has to come before the search at hard difficulty, which doesn't itself check whether
    // that difficulty is open.
    if (!IsOpen(Feature::HardMode)) return FarmingNode{Hard};
    if (MaybeNode node = FirstOf({Hard}, resourceID)) return node;
    return IsOpen(Feature::ExtremeMode) ? FirstOf({Extreme}, resourceID) : FarmingNode{Extreme};
}

MaybeNode GetNodeWhenInHardMode(unsigned resourceID) {
    if (!NodesFor(resourceID)) return {};
    if (MaybeNode node = FirstOf({Hard}, resourceID)) return node;
    // Once extreme is open, its result is final, even if it is nullopt while normal battles still
    // have tokens.
    if (IsOpen(Feature::ExtremeMode)) return FirstOf({Extreme}, resourceID);
    if (MaybeNode node = FirstOf({Normal}, resourceID)) return node;
    return FarmingNode{Extreme};
}

MaybeNode GetNodeWhenInExtremeMode(unsigned resourceID) {
    // Needs no check for an unknown resource, because FirstOf returns nullopt for it and no
    // difficulty is suggested here.
    return FirstOf({Extreme, Hard, Normal}, resourceID);
}

MaybeNode GetAvailableNodeWithMonsterToken(const ResourceToNodeData& resourceData, BattleTier tier,
                                           unsigned resourceID) {
    const auto* nodes = resourceData.NodeIDsByBattleTier.Find(tier);
    if (!nodes) return {};
    for (const ResourceNodeData& node : *nodes)
        if (HasTokensLeft(*User(), tier, node.BattlePID, resourceID)) return FarmingNode{tier, node};
    return {};
}

int GetMaxMonsterTokenOnNode(BattleTier battleTier, const std::string& monsterRarity) {
    // The rarity is matched by its exact text, which HasTokensLeft makes from the name of the enum
    // value.
    const auto* tokens =
        FirstRecord<ContentTokensData>([&](const auto& tokens) { return tokens.Rarity == monsterRarity; });
    if (!tokens) throw std::out_of_range("There are no tokens of the rarity " + monsterRarity);
    switch (battleTier) {
        case Normal:
            return tokens->NormalModeTokensCount;
        case Hard:
            return tokens->HardModeTokensCount;
        case Extreme:
            return tokens->ExtremeModeTokensCount;
        default:
            return 0;
    }
}

bool HasTokensLeft(const UserData& user, BattleTier tier, int battle, unsigned token) {
    const ContentRarity rarity = GetMonsterRarity(token);
    // A token without a valid rarity is unlimited, and stopping here also keeps it away from the
    // lookup that throws. Otherwise the count must be below the limit: with a limit of 5, a count
    // of 4 gives true and 5 gives false.
    return rarity == ContentRarity::Invalid ||
           user.MonsterTokensProgression->GetMonsterTokenCount(tier, battle) <
               GetMaxMonsterTokenOnNode(tier, std::string(engine::EnumName(rarity)));
}

bool IsNodeAvailableForResource(unsigned resourceID, BattleTier currentTier,
                                engine::OrderedMap<BattleTier, ResourceNodeData>& tierToNode) {
    const ResourceToNodeData* resource = NodesFor(resourceID);
    if (!resource) return false;
    // Walks each list backwards and stops at the first hit, so the furthest reached node wins.
    // With battles 3, 8 and 12 and the player at 8, 12 fails, 8 is stored and 3 isn't tested. An
    // entry already in the map would block the search for its difficulty.
    for (const auto& [tier, nodes] : resource->NodeIDsByBattleTier)
        for (auto node = nodes.rbegin(); node != nodes.rend() && !tierToNode.Contains(tier); ++node)
            if (HasReached(tier, node->BattlePID)) tierToNode[tier] = *node;
    if (tierToNode.Contains(currentTier)) return true;

    // This entry is a goal to show, not a node that was reached, so the result stays false
    // although the map now has the current difficulty.
    if (const auto* nodes = resource->NodeIDsByBattleTier.Find(currentTier)) {
        const auto next =
            std::ranges::find_if(*nodes, [](const ResourceNodeData& node) { return !IsWon(Normal, node.BattlePID); });
        if (next != nodes->end()) tierToNode[currentTier] = *next;
    }
    return false;
}

bool IsNodeUnlockedInChapter(int chapterIndex, int nodePID) {
    const auto* chapter = MapManager::Instance()->PersistentChapterData.Find(chapterIndex);
    const NodeMetaData* node = chapter ? (*chapter)->FindNode(nodePID) : nullptr;
    // Depends on the order of NodeState: all states from Unlocked onwards count. An unknown
    // chapter or node gives false.
    return node && node->State >= NodeState::Unlocked;
}

void ChooseTier(BattleTier tier) {
    // Choosing the same difficulty again sends no message to the server.
    if (tier == User()->CurrentBattleTier()) return;
    User()->SetCurrentBattleTier(tier);
    Dispatcher::Send(MUserBattleTier::CMsg{.UserID = OrvaneAccounts::UserID(), .BattleTier = int(tier)});
}

void SetTier(BattleTier tier, const ResourceNodeData& node, const std::function<void()>& callback) {
    // The check comes first, so a refused move leaves difficulty, target and game state untouched.
    if (!HasReached(tier, node.BattlePID)) {
        if (callback) callback();
        return;
    }
    // Difficulty and target are set before the change of state, so that they are in place when the
    // map state begins.
    ChooseTier(tier);
    MapManager::Instance()->SetTargetNode(node.NodePID, true);
    StateManager::ChangeState<State::Map>();
}

}  // namespace game::UtilityMethods
