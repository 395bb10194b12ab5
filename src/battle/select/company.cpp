/*
 * Rolls the creatures that offer help at a map node, and picks teams from the player's own. A
 * friendling roll goes from the node's table through a species check to an option with level and
 * rarity. A suggested team starts from the elements of the enemies, which become a weight for each
 * creature; the weight times the rating is its score, and the highest scores win. Of the team
 * functions at the end, UseFightingTeam is the one that writes, and it changes just the active
 * index.
 */
#include "battle/select/company.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/rules/feature_controller.h"
#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "loot/loot_tables.h"
#include "map/node.h"

namespace game {

// ---- Friendlings ----

namespace {

constexpr int kFirstFriendlingNode = 76, kBattleBeforeFriendling = 75;

// Meant for the map node that introduces friendlings. At present this is always false: node 76 is in chapter 6, not 2.
bool IsAtFirstFriendling() {
    const Node* place = Node::SelectedNode;
    const NodeDataTableEntry* node = place ? place->NodeData() : nullptr;
    return node && node->PID == kFirstFriendlingNode && node->Act == 1 && node->Chapter == 2;
}

// Returns the PID of a species, or nullopt if the catalogue doesn't have it. Sets `value` to the entry that was rolled.
std::optional<unsigned> RollSpecies(RollTableBase& table, const IntegerValueObject*& value) {
    const RollTableBase::Entry entry = table.RollOnce();
    // An entry of another type makes the cast yield null, which leads to nullopt. A returned PID
    // therefore guarantees that `value` is set, and both callers test the PID before they read it.
    value = dynamic_cast<const IntegerValueObject*>(entry.get());
    const auto pid = value ? engine::ParseNumber<unsigned>(value->ObjectID) : std::nullopt;
    return pid && ContentLayer::GetDataObject<ContentMonsterData>(*pid) ? pid : std::nullopt;
}

}  // namespace

std::vector<FriendlingOptionData> RollFriendlings(const NodeDataTableEntry& node, int leader_level, int count) {
    std::vector<FriendlingOptionData> friendlings;
    const auto table = FriendlingRollTables::Instance()->GetTable(node.FriendlingTable);
    const bool are_offered = FeatureController::IsFeatureUnlocked(Feature::Friendling) || IsAtFirstFriendling();
    if (!table || !are_offered) return friendlings;

    const int highest = MonsterUpgradeDataTable::Instance()->GetMaxLevelForGrade(MonsterGrade::S_Plus);
    // The number of tries is limited because a table can have fewer than `count` species.
    for (int tries = 0; tries < 20 * count && int(friendlings.size()) < count; ++tries) {
        const IntegerValueObject* value = nullptr;
        const std::optional<unsigned> pid = RollSpecies(*table, value);
        // An unknown species or a duplicate uses up a try, so three wanted friendlings get at most
        // 60 rolls and the list can end up shorter.
        if (!pid || engine::Contains(friendlings, *pid, &FriendlingOptionData::PID)) continue;
        const int rarity = engine::RandomInt(value->ValueMin, value->ValueMax);
        // For a leader of level 1 the range starts at -1, and the clamp below lifts anything under
        // 1 to 1.
        const int level = engine::RandomInt(leader_level - 2, leader_level + 2);
        friendlings.push_back({.PID = *pid, .Level = std::clamp(level, 1, highest), .Rarity = rarity});
    }
    return friendlings;
}

std::optional<FriendlingOptionData> RollFriendling(const NodeDataTableEntry& node) {
    const auto table = FriendlingRollTables::Instance()->GetTable(node.FriendlingTable);
    if (!table) return std::nullopt;
    const UserData& user = *DataLayer::Instance()->UserGameData;
    const bool is_offered =
        FeatureController::IsFeatureUnlocked(Feature::Friendling) ||
        (user.GetBattleProgressBit(kBattleBeforeFriendling, BattleTier::Normal, true) && IsAtFirstFriendling());
    if (!is_offered) return std::nullopt;
    const IntegerValueObject* value = nullptr;
    const std::optional<unsigned> pid = RollSpecies(*table, value);
    if (!pid) return std::nullopt;
    const int level = engine::RandomInt(value->ValueMin, value->ValueMax);
    return FriendlingOptionData{
        .PID = *pid, .Level = level, .Rarity = engine::RandomInt(value->ValueMin, value->ValueMax)};
}

// ---- Teams ----

namespace {

// Index of an element in the weight table; -1 if it isn't there.
int PlaceOf(ElementType element) {
    // The position is both the row and the column in ElementWeightingModifers, so the order here
    // must match the config.
    constexpr ElementType kElements[] = {ElementType::Light, ElementType::Dark, ElementType::Fire, ElementType::Earth,
                                         ElementType::Water};
    const auto found = std::ranges::find(kElements, element);
    return found == std::end(kElements) ? -1 : int(found - std::begin(kElements));
}

// Multiplies the modifiers against each enemy: 1.5 against one and 0.5 against another give 0.75.
// An element outside the table leaves the weight as it is.
float WeightOf(ElementType own, const std::vector<ElementType>& enemies, const SuggestedTeamConfig& config) {
    float weight = 1;
    for (const ElementType enemy : enemies)
        if (PlaceOf(own) >= 0 && PlaceOf(enemy) >= 0)
            weight *= config.ElementWeightingModifers[size_t(PlaceOf(own))][size_t(PlaceOf(enemy))];
    return weight;
}

}  // namespace

// An element is repeated for each enemy that has it, so that it counts that many times in the
// weight.
std::vector<ElementType> ElementsOfEnemies(const BattleTableEntry& battle) {
    std::vector<ElementType> elements;
    for (const BattleTableRoundEntry& round : battle.Rounds)
        for (const auto& enemy : round.Monsters())
            if (const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(unsigned(enemy.PID)))
                elements.push_back(species->Element);
    return elements;
}

std::vector<int> SuggestTeam(std::vector<ElementType> enemies,
                             const std::vector<std::shared_ptr<MonsterData>>& monsters,
                             const SuggestedTeamConfig& config, size_t count) {
    while (!enemies.empty() && enemies.size() < 3) enemies.push_back(enemies.front());

    // Once there are enough candidates, skip creatures that are far weaker than the average.
    struct Candidate {
        int muid;
        float score;
    };
    std::vector<Candidate> candidates;
    float sum = 0, least = 0;
    for (const std::shared_ptr<MonsterData>& monster : monsters) {
        const float score = WeightOf(monster->Element, enemies, config) * float(*monster->Rating);
        // With a threshold of 2 and a LowestRatingMod of 0.5, scores of 100 and 80 set the bar at
        // 45, so a third creature at 40 is dropped. Dropped scores don't enter the average, so the
        // order of the list matters.
        if (int(candidates.size()) >= config.MonsterCullThreshold && score <= least) continue;
        candidates.push_back({monster->MUID, score});
        sum += score;
        least = sum / float(candidates.size()) * config.LowestRatingMod;
    }
    // The sort is stable, so equal scores keep the order of the list.
    std::ranges::stable_sort(candidates, std::ranges::greater(), &Candidate::score);
    std::vector<int> team;
    for (const Candidate& candidate : candidates)
        if (team.size() < count) team.push_back(candidate.muid);
    return team;
}

std::vector<int> SuggestTeam(const BattleTableEntry& battle) {
    const std::vector<ElementType> enemies = ElementsOfEnemies(battle);
    return enemies.empty()
               ? std::vector<int>()
               : SuggestTeam(enemies, MonsterCollection::Instance()->GetMonstersList(), Global::GConfig->SuggestedTeam);
}

namespace {

bool IsOwned(int muid) {
    return MonsterCollection::Instance()->MonsterInCollection(muid);
}
bool HasMembers(const UserTeamData& team) {
    return std::ranges::any_of(team.Members, IsOwned);
}

}  // namespace

int FindFightingTeam(const UserData& user) {
    const auto is_complete = [](const UserTeamData& team) { return !engine::Contains(team.Members, -1); };
    const auto& teams = user.UserTeamData.Teams;
    const UserTeamData* current = user.UserTeamData.GetCurrentTeamData();
    // An id that isn't in the collection makes the current team incomplete, just as a free slot
    // does. Without a current team the index is returned unchanged.
    if (!current || std::ranges::all_of(current->Members, IsOwned)) return user.active_team;
    auto team = std::ranges::find_if(teams, is_complete);
    // With no complete team, a current team that has even one owned creature is kept: `team` stays
    // at the end, and the active index is returned.
    if (team == teams.end() && !HasMembers(*current)) team = std::ranges::find_if(teams, HasMembers);
    return team == teams.end() ? *user.active_team : int(team - teams.begin());
}

void UseFightingTeam(UserData& user) {
    const int team = FindFightingTeam(user);
    if (team != user.active_team) user.active_team = team;
}

bool HasFighters(const UserData& user) {
    const UserTeamData* current = user.UserTeamData.GetCurrentTeamData();
    return current && HasMembers(*current);
}

// Empty slots and ids without a creature are left out, so positions in the result needn't match
// the slots of the team.
std::vector<std::shared_ptr<MonsterData>> Fighters() {
    std::vector<std::shared_ptr<MonsterData>> team;
    if (const UserTeamData* current = DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData())
        for (const int id : current->Members)
            if (auto monster = id < 0 ? nullptr : MonsterCollection::Instance()->GetMonsterData(id))
                team.push_back(std::move(monster));
    return team;
}

}  // namespace game
