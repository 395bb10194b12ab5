/*
 * Loads the group of the wanted battle, completes the first team if necessary and hands the battle
 * to BattleLoader, so that it is ready when the caller changes the state.
 */
#include "devtools/straight_to_battle.h"

#include <algorithm>

#include "battle/battle_loader.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"

namespace game {
namespace {

void FillTeam() {
    UserTeamData* team = DataLayer::Instance()->UserGameData->UserTeamData.GetTeamData(0);
    // A -1 marks an empty place. A full team stays as the player chose it.
    if (!team || (team->Members.size() >= kTeamSize && std::ranges::count(team->Members, -1) == 0)) return;
    std::vector<std::shared_ptr<MonsterData>> monsters = MonsterCollection::Instance()->GetMonstersList();
    std::ranges::stable_sort(monsters, std::greater(), [](const auto& monster) { return *monster->Rating; });
    // With fewer creatures than places, the last places stay at -1.
    team->Members.assign(kTeamSize, -1);
    for (size_t i = 0; i < std::min<size_t>(kTeamSize, monsters.size()); ++i) team->Members[i] = monsters[i]->MUID;
}

}  // namespace

engine::Async<void> ChooseBattle(int battle, BattleTier tier) {
    BattlesDataTable& battles = *BattlesDataTable::Instance();
    const int here = std::max<int>(DataLayer::Instance()->UserGameData->CurrentChapterIndex, 1);
    // Entries can be looked up only after their group is loaded. A negative number takes the group
    // of the player's chapter, at least 1.
    co_await battles.LoadGroupForChapter(battle < 0 ? here : battles.GetBattleChapter(battle));
    const auto entry = battle >= 0               ? battles.GetEntry(battle)
                       : battles.Entries.Empty() ? nullptr
                                                 : battles.Entries.At(0).second;
    // Thrown before the team, the tier or the mode is changed.
    if (!entry) throw std::out_of_range("There is no such battle.");
    FillTeam();
    entry->SetUserSelectedTier(tier);
    Global::BattleMode = BattleModeType::Regular;
    BattleLoader::Instance()->SetBattleParameters(tier, SubchaptersDataTable::GetSubSectionPID(entry->PID), entry, {},
                                                  entry->Rating(), true);
}

}  // namespace game
