/*
 * Counts the rounds each side has won and decides after each one whether to start another or
 * finish. Lose and WinRound both lead to EndRound, while giving up enters through EndBattle. Both
 * paths set IsOver and end in ShowBattleResult, which hands the counts to the combat system.
 */
#include "arena/pvp_team_combat_flow.h"

#include "arena/pvp_team_combat_system.h"
#include "board/system/drop_collection_system.h"
#include "combat/hud/battle_controls.h"
#include "data/layer/data_layer.h"
#include "data/records/user_pvp_data.h"
#include "engine/scene/reference.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(PvPTeamCombatFlow)

PvPTeamCombatSystem* PvPTeamCombatFlow::Arena() {
    return PvPTeamCombatSystem::TypedInstance();
}

engine::Routine PvPTeamCombatFlow::Initialise() {
    if (Initialised || Initialising) co_return;
    playerWinCount = enemyWinCount = 0;
    // RoundsInFight must already be set, which the combat system does before it adds this flow.
    // With two wins needed, the longest battle is 2 to 1, so three rounds.
    WinRequired = Arena()->RoundsInFight == 1 ? 1 : 2;
    DataLayer::Instance()->PvPData->PvPTeamData.CurrentTeamIndex = 0;
    co_await TagTeamCombatFlow::Initialise();
}

engine::Routine PvPTeamCombatFlow::EndRound(bool is_won) {
    const engine::Ref<PvPTeamCombatSystem> arena = Arena();
    StopRound();
    CloseBoard();
    CloseSigns();
    if (PlayerTeam->KOBanner) PlayerTeam->KOBanner->HideKOBanner();
    // The count is raised before ShowRoundWon, which reads both counts from this flow.
    const int wins = ++(is_won ? playerWinCount : enemyWinCount);
    if (arena->RoundsInFight != 1) {
        arena->ShowRoundWon(is_won, wins);
        co_await engine::Seconds(1);
    }
    // SetNextRound is called only while the battle is undecided. If it returns false, the battle
    // ends with the counts as they stand.
    if (wins < WinRequired && arena->SetNextRound()) {
        arena->PlayJingle(is_won);
        const engine::Ref<CombatantBase> winner = (is_won ? LeftTeam : RightTeam)->CurrentCombatant;
        // With nobody left standing on the winning side, the next round starts without a
        // celebration.
        if (winner && !winner->IsKnockedOut()) {
            winner->Start(winner->VictoriousCoroutine());
            co_await engine::Seconds(VictoryDuration);
        }
        co_await StartNextRound();
        co_return;
    }
    IsOver = true;
    if (!is_won) arena->DisableAutoPlay();
    // Started separately, so that it doesn't hang on the sequence it stops first.
    Start(ShowBattleResult());
}

engine::Routine PvPTeamCombatFlow::ShowBattleResult() {
    StopSequence();
    Arena()->BattleResult.SetResult(playerWinCount, enemyWinCount);
    co_await FinishBattle(playerWinCount > enemyWinCount);
}

void PvPTeamCombatFlow::EndBattle() {
    if (IsOver || playerWinCount >= WinRequired) return;  // a decided battle can't be given up any more
    IsOver = true;
    StopSequence();
    // Must come before ShowBattleResult is started, or it would stop that as well.
    StopAllTasks();  // including the one that may be starting the next round
    if (DropCollectionSystem* board = DropCollectionSystem::TypedInstance()) board->ClearHints();
    // The check above leaves the player with at most one win, so 2 is enough to make this a
    // defeat.
    enemyWinCount = 2;
    ZXAudioManager::ResumeAllSound();
    Start(ShowBattleResult());
}

}  // namespace game
