/*
 * Writes the number of the latest battle into a label when the map state is entered, and hides the
 * label when that state is left.
 */
#include "battle/select/current_battle_node_ui.h"

#include "content/config/client_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "data/layer/data_layer.h"

namespace game {

SYSTEM(CurrentBattleNodeUI)

void CurrentBattleNodeUI::OnEnterState(State::Map, State::Type) {
    const int pid = BattlesDataTable::GetLatestBattlePID(DataLayer::Instance()->UserGameData->CurrentBattleTier());
    if (pid == -1 || !BattleId) return;
    // With a LastTutorialNodeID of 10 and 4 removed nodes, PID 9 shows as 10 and PID 12 as 9.
    const bool is_after_tutorial = pid >= Global::CConfig->LastTutorialNodeID;
    BattleId->SetContent(engine::ToText(pid + 1 - (is_after_tutorial ? Global::CConfig->NumTutorialNodesRemoved : 0)));
    BattleId->GetObject()->SetActive(true);
}

void CurrentBattleNodeUI::OnExitState(State::Map, State::Type) {
    if (BattleId) BattleId->GetObject()->SetActive(false);
}

}  // namespace game
