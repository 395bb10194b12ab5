#include "battle/habits.h"

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/hud/first_times.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "content/tables/opponent_collector_config.h"
#include "data/monsters/monster_data.h"
#include "engine/base/contains.h"

namespace game {

REGISTER(Habits)

namespace {

constexpr int kTimes = 2;              // how often each habit is described, over all battles
constexpr int kByElement = 3;          // the ai_tagging_level at which enemies tag by element
constexpr int kDewy = 15;              // from this weight on, healing blocks are worth a remark
constexpr float kPainfulFall = 1.55f;  // from this factor on, damage by blocks that fall off is worth a remark

// Whether the player can pick up the block on this tile: it must be at the open end of its column.
bool CanBeLifted(const GameBoardTile* tile) {
    return tile->ParentColumn && tile->ParentColumn->FirstMovable() == tile->OccupyingItem();
}

// Returns matching blocks that weren't collected because none of them was moved, though the player could move one.
std::vector<GameBoardTile*> FindIdleRow(const DropGameBoard& board) {
    for (const DropColumnContainer* column : board.Columns)
        for (GameBoardTile* first : column->GetOccupiedTiles())
            for (const auto next : {&GameBoardTile::GetEastNeighbour, &GameBoardTile::GetSouthNeighbour}) {
                if (!first->OccupyingItem()->IsElemental()) continue;
                std::vector<GameBoardTile*> row;
                for (GameBoardTile* tile = first; tile && first->TileMatch(tile); tile = (tile->*next)())
                    row.push_back(tile);
                if (int(row.size()) >= board.MatchLength && std::ranges::any_of(row, &CanBeLifted)) return row;
            }
    return {};
}

}  // namespace

void Habits::OnStart() {
    CombatSystemBase::Instance()->CombatSequenceCompleteEvent.Add(this, &Habits::Remark);
}

bool Habits::HaveChangedPlaces() {
    const CombatSystemBase& battle = *CombatSystemBase::Instance();
    CombatantBase* now = battle.OpponentTeam ? battle.OpponentTeam->CurrentCombatant.Get() : nullptr;
    const engine::Ref<CombatantBase> before = std::exchange(last_, now);
    const bool same_round = std::exchange(round_, battle.CurrentRoundIndex) == battle.CurrentRoundIndex;
    return same_round && before && before != now && !before->IsKnockedOut();
}

// Shows at most one remark.
void Habits::Remark() {
    const auto* battle = TagTeamCombatSystem::TypedInstance();
    auto* board = DropCollectionSystem::TypedInstance();
    const bool changed = HaveChangedPlaces();
    if (!battle || !battle->BattleData || !board || !board->GameBoardInstance || !board->DropCollectionConfig) return;
    if (const auto row = FindIdleRow(*board->GameBoardInstance); !row.empty() && FirstTimes::Tell("LOC_FIRST_IDLE_ROW"))
        return board->ShowHint(row);
    const bool by_element = battle->BattleData->ai_tagging_level == kByElement;
    const bool they_play = board->ShouldDoEnemyCollection();
    const CombatantBase* enemy = battle->OpponentTeam ? battle->OpponentTeam->CurrentCombatant.Get() : nullptr;
    const int way = they_play && enemy && enemy->MonsterData ? enemy->MonsterData->AICollectionLevel : 0;
    const bool has_dew = board->DropCollectionConfig->HealingSpawnWeight >= kDewy;
    const auto lies_there = [board](BlockType type) {
        return !board->GameBoardInstance->GetItemsOfType(type, 1, board->DropCollectionConfig->RowCount).empty();
    };
    const std::pair<const char*, bool> habits[] = {
        {"LOC_HABIT_TURNS", changed && by_element},
        {"LOC_HABIT_REST", changed && !by_element},
        {"LOC_HABIT_PLAY", they_play},
        {"LOC_HABIT_GREEDY", way == OpponentCollectorConfig::Greedy},
        {"LOC_HABIT_SPITE", way == OpponentCollectorConfig::Spiteful},
        {"LOC_HABIT_ROCKS", lies_there(BlockType::Rock)},
        {"LOC_HABIT_ICE", lies_there(BlockType::Ice)},
        {"LOC_HABIT_PAINT", lies_there(BlockType::ColourChanger)},
        {"LOC_HABIT_DEW", they_play && has_dew},
        {"LOC_HABIT_FLOOD", battle->BattleData->DangerZoneMultiplier() >= kPainfulFall},
    };
    for (const auto& [text, is_seen] : habits) {
        if (!is_seen || engine::Contains(said_, text) || !FirstTimes::Tell(text, kTimes)) continue;
        said_.push_back(text);
        return;
    }
}

}  // namespace game
