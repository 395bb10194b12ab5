#include "meta/errands/errand_battle.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/creatures.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "map/farming.h"
#include "map/map_manager.h"
#include "navigation/state_manager.h"

namespace game {
namespace {

bool AsksForElement(const ErrandBattle& errand) {
    return errand.Element != ElementType::All &&
           (errand.Type == QuestType::DefeatBattle || errand.Type == QuestType::DefeatMonsters);
}

bool HasNextBattle() {
    const BattleTier road = UtilityMethods::User()->CurrentBattleTier();
    return !UtilityMethods::User()->GetBattleProgressBit(BattlesDataTable::GetLatestBattlePID(road), road, true);
}

// Returns the map node of the player's next battle. If the scene after the last victory hasn't been shown yet, this is
// the node of that victory instead. After a boss, that node is in the previous chapter.
int NextPlace() {
    const int next = NodesDataTable::GetLatestNodePID(BattleTier::TierCount);
    for (const auto& [pid, chapter] : MapManager::Instance()->PersistentChapterData)
        if (const NodeMetaData* won = chapter->FindNode(next - 1); won && won->PassNodePending) return next - 1;
    return next;
}

// Returns the rating of the player's team, or of the best team that has only creatures of this element.
int StrengthOf(ElementType element) {
    if (element == ElementType::All) return UtilityMethods::User()->UserTeamData.GetCurrentTeamRating();
    std::vector<int> ratings(kTeamSize);  // an empty place counts as 0
    for (const auto& creature : MonsterCollection::Instance()->GetMonstersList())
        if (creature->Element == element) ratings.push_back(creature->Rating);
    std::ranges::sort(ratings, std::greater());
    int sum = 0;
    for (int place = 0; place < kTeamSize; ++place) sum += ratings[size_t(place)];
    return sum / kTeamSize;
}

bool HasEnemyOf(const BattleTableEntry& battle, BattleTier tier, ElementType element) {
    for (const BattleTableRoundEntry& round : battle.Rounds)
        for (const auto& enemy : round.MonstersInternal[size_t(tier)])
            if (const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(unsigned(enemy.PID)))
                if (species->Element == element) return true;
    return false;
}

// Sets `place` to the furthest map node whose battle counts for the quest and isn't too hard, if there is one.
engine::Routine FindPlace(ErrandBattle errand, BattleTier tier, std::shared_ptr<int> place) {
    const NodesDataTable& nodes = *NodesDataTable::Instance();
    BattlesDataTable& battles = *BattlesDataTable::Instance();
    const int strength = StrengthOf(errand.Type == QuestType::DefeatBattle ? errand.Element : ElementType::All);
    const int latest = BattlesDataTable::GetLatestBattlePID(tier);
    for (int pid = NodesDataTable::GetLatestNodePID(tier); pid >= 0; --pid) {
        const NodeDataTableEntry* node = nodes.GetValue(pid);
        if (!node || !ExtensionMethods::IsMainNode(node->NodeType)) continue;
        const int battle = node->BattlePID;
        const bool is_won = UtilityMethods::User()->GetBattleProgressBit(battle, tier, true);
        const bool is_next = battle == latest && !is_won;
        if ((!is_won && !is_next) || battles.IsBattleTierExcluded(battle, tier)) continue;
        if (battles.IsBossBattle(battle) && (!is_next || AsksForElement(errand))) continue;
        // Normally the battles of a chapter are only loaded when the player opens it.
        if (!battles.GetEntry(battle))
            co_await battles.LoadGroupAdditive(
                BattlesDataTable::BuildChapterGroupName(battles.GetBattleChapter(battle)));
        const auto entry = battles.GetEntry(battle);
        if (!entry || entry->GetStrength(tier) > strength) continue;
        const bool asks_for_enemy = errand.Type == QuestType::DefeatMonsters && errand.Element != ElementType::All;
        if (asks_for_enemy && !HasEnemyOf(*entry, tier, errand.Element)) continue;
        *place = pid;
        co_return;
    }
}

engine::Routine GoToFitting(ErrandBattle errand) {
    const State::Type screen = StateManager::CurrentState();
    const bool on_one_road = errand.Type == QuestType::Battle;
    BattleTier tier = on_one_road ? errand.Tier : UtilityMethods::User()->CurrentBattleTier();
    const auto place = std::make_shared<int>(-1);
    co_await FindPlace(errand, tier, place);
    while (*place == -1 && AsksForElement(errand) && tier > BattleTier::Normal) {
        tier = BattleTier(int(tier) - 1);
        co_await FindPlace(errand, tier, place);
    }
    // The player may have opened another screen meanwhile.
    if (StateManager::CurrentState() != screen || StateManager::IsChangingState()) co_return;
    if (*place != -1 || on_one_road) UtilityMethods::ChooseTier(tier);
    if (*place != -1) MapManager::Instance()->SetTargetNode(*place, true);
    StateManager::ChangeState<State::Map>();
}

}  // namespace

void GoToBattleFor(const ErrandBattle& errand) {
    const bool takes_any = errand.Type != QuestType::Battle && !AsksForElement(errand);
    if (takes_any && HasNextBattle())
        MapManager::Instance()->TravelToNode(NextPlace());
    else
        MapManager::Instance()->Start(GoToFitting(errand));  // ends on a reload, which also removes the tables
}

}  // namespace game
