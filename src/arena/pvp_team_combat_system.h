#pragma once
// A battle in the arena: the player's teams against those of another player. Pausing it asks whether the player gives
// up, which counts as a defeat. PvPTeamCombatFlow runs the turns and rounds.

#include "combat/system/combat_system_base.h"
#include "combat/system/i_battle_cheats.h"
#include "data/records/arena_battle_result.h"
#include "navigation/state_handlers.h"

namespace game {

class BattleArenaAvatar;
class PvPRoundStatus;

class PvPTeamCombatSystem final : public CombatSystemBase,
                                  public IBattleCheats,
                                  public IStateHandler<State::BattlePvP> {
public:
    // Null in the story, and outside of battles.
    static PvPTeamCombatSystem* TypedInstance() {
        return IsNull() ? nullptr : dynamic_cast<PvPTeamCombatSystem*>(Instance());
    }

    ArenaBattleResult BattleResult;
    engine::Ref<BattleArenaAvatar> ArenaAvatars;  // both players, above the board
    engine::Ref<PvPRoundStatus> RoundStatus;      // announces who has won a round

    PvPTeamCombatSystem();
    using CombatSystemBase::Initialise;
    engine::Routine Initialise(std::optional<FriendlingOptionData> friendlingOption) override;
    bool IsLoaded() const override;
    void AddInitialCombatEffects();  // the player's team first

    // ---- Rounds and the result ----
    int RoundCount() const override;
    engine::Routine PlayRoundBanner() override;
    void ShowRoundWon(bool by_player, int wins);
    void SendBattleResults() override;
    engine::Routine UnloadBoard() override;
    void SetupPostBattleScreen() override;
    void ShowVictoryScreen() override;  // also after a defeat
    void ShowDefeatScreen() override;
    void HideDefeatScreen() override;

    // ---- Pause, speed, giving up ----
    void Pause() override;
    void OnClickGiveUp();
    void CancelSurrender();
    void HideSurrenderScreen() override;
    void EndBattle() override;
    void ToggleBattleSpeed(bool speedUp) override;
    void DisableAutoPlay() override;

    void ShowAround(bool shown) override;
    bool AreConsumablesAllowed() const override;
    void BeginCombatSequence(IGameController* sender) override {}
    void HandleCollectionReward(const RewardData& rewardData) override {}
    void OnExitState(State::BattlePvP, State::Type nextState) override { LeaveBattle(); }

    DESCRIBE(PvPTeamCombatSystem, base(CombatSystemBase), fields(ArenaAvatars, RoundStatus),
             optional(DefeatScreenComponent, RewardsDrawer, ShakeAnimators), method(OnClickGiveUp, CancelSurrender))

protected:
    void OnAwake() override { IStateHandler::Register(this); }
    void OnSingletonDestroy() override;
};

}  // namespace game
