#pragma once
// The screen after an opponent has been found: both profiles, the teams of each round, and what can be won or lost.
// From here the player starts the battle, changes the teams, or pays for another opponent.

#include "arena/battle_player.h"
#include "engine/ui/button.h"

namespace game {

class BattleVsScreen final : public engine::Component {
public:
    bool ShowScreenOnEnterState = false;  // the player only went to edit the teams, and will be back
    bool IsBattleButtonPressed = false;   // the battle is about to start

    bool IsActive() const { return GetObject()->ActiveSelf(); }
    void Show(bool active);
    void EnterPvPBattle();

    // ---- Contents of the screen ----
    void SetRerollCost();
    void SetPlayer();
    void SetOpponent();
    void UpdatePlayerTeam();
    void Refresh();  // updates the teams of both sides
    void PopulateSuggestedTeam();
    void SetupSuggestedTeamUI();

    // ---- Buttons ----
    void OnClickBackButton() { Show(false); }
    void OnClickRerollButton();
    void OnClickBattleButton();
    void OnClickEditTeamButton();
    void ApplySuggestedTeam();
    void UndoTeam();
    void PlaySoundVSBattle();

    DESCRIBE(BattleVsScreen, base(Component),
             fields(Player, Opponent, Rounds, RoundsWord, RerollCostText, RecommendTeamButton, UndoTeamButton,
                    UsingRecommendTeamText, TrophiesToWin, TrophiesToLose, GoldToWin, KeysToWin, GoldToWinObject,
                    KeysToWinObject),
             method(OnClickBackButton, OnClickRerollButton, OnClickBattleButton, OnClickEditTeamButton,
                    ApplySuggestedTeam, UndoTeam, PlaySoundVSBattle))

private:
    void SetActive(bool active);
    void ShowRounds(BattlePlayer& side, bool is_player);
    void ShowStakes();
    void PutIntoTeams(const std::vector<int>& members);
    void DoReroll();

    engine::Ref<BattlePlayer> Player, Opponent;
    std::vector<engine::Ref<engine::Object>> Rounds;
    engine::Ref<engine::Text> RoundsWord, RerollCostText, TrophiesToWin, TrophiesToLose, GoldToWin, KeysToWin;
    engine::Ref<engine::Object> RecommendTeamButton, UndoTeamButton, UsingRecommendTeamText, GoldToWinObject,
        KeysToWinObject;
    // The current suggestion, the player's own teams, and the last accepted suggestion. The creatures are in the order
    // of the rounds, three for each.
    std::vector<int> SuggestedTeam, PreviousTeam, TakenTeam;
};

}  // namespace game
