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

constexpr int kTimes = 2;                    // how often each habit is described, over all battles
constexpr int kTagsByElement = 3;            // at this ai_tagging_level, unhurt enemies tag, too, for a better element
constexpr int kManyHealingBlocks = 15;       // from this spawn weight on, healing blocks are worth a remark
constexpr float kPainfulDangerZone = 1.55f;  // from this factor on, the damage of the danger zone is worth a remark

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

bool Habits::HaveEnemiesTagged() {
    const CombatSystemBase& battle = *CombatSystemBase::Instance();
    CombatantBase* now = battle.OpponentTeam ? battle.OpponentTeam->CurrentCombatant.Get() : nullptr;
    const engine::Ref<CombatantBase> before = std::exchange(last_enemy_, now);
    const bool same_round = std::exchange(last_round_, battle.CurrentRoundIndex) == battle.CurrentRoundIndex;
    return same_round && before && before != now && !before->IsKnockedOut();
}

// Shows at most one remark.
void Habits::Remark() {
    const auto* battle = TagTeamCombatSystem::TypedInstance();
    auto* board = DropCollectionSystem::TypedInstance();
    const bool have_tagged = HaveEnemiesTagged();
    if (!battle || !battle->BattleData || !board || !board->GameBoardInstance || !board->DropCollectionConfig) return;
    if (const auto row = FindIdleRow(*board->GameBoardInstance); !row.empty() && FirstTimes::Tell("LOC_FIRST_IDLE_ROW"))
        return board->ShowHint(row);
    const bool by_element = battle->BattleData->ai_tagging_level == kTagsByElement;
    const bool enemies_play = board->ShouldDoEnemyCollection();
    const CombatantBase* enemy = battle->OpponentTeam ? battle->OpponentTeam->CurrentCombatant.Get() : nullptr;
    const int skill = enemies_play && enemy && enemy->MonsterData ? enemy->MonsterData->AICollectionLevel : 0;
    const bool has_many_healing_blocks = board->DropCollectionConfig->HealingSpawnWeight >= kManyHealingBlocks;
    const auto is_on_board = [board](BlockType type) {
        return !board->GameBoardInstance->GetItemsOfType(type, 1, board->DropCollectionConfig->RowCount).empty();
    };
    const std::pair<const char*, bool> habits[] = {
        {"LOC_HABIT_TURNS", have_tagged && by_element},
        {"LOC_HABIT_REST", have_tagged && !by_element},
        {"LOC_HABIT_PLAY", enemies_play},
        {"LOC_HABIT_GREEDY", skill == OpponentCollectorConfig::Greedy},
        {"LOC_HABIT_SPITE", skill == OpponentCollectorConfig::Spiteful},
        {"LOC_HABIT_ROCKS", is_on_board(BlockType::Rock)},
        {"LOC_HABIT_ICE", is_on_board(BlockType::Ice)},
        {"LOC_HABIT_PAINT", is_on_board(BlockType::ColourChanger)},
        {"LOC_HABIT_DEW", enemies_play && has_many_healing_blocks},
        {"LOC_HABIT_FLOOD", battle->BattleData->DangerZoneMultiplier() >= kPainfulDangerZone},
    };
    for (const auto& [text, is_seen] : habits) {
        if (!is_seen || engine::Contains(said_, text) || !FirstTimes::Tell(text, kTimes)) continue;
        said_.push_back(text);
        return;
    }
}

}  // namespace game
