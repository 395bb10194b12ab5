#pragma once
// Somebody has been found: who he is, whom both bring to each round, and what is at stake. From here the player sits
// down to the fight, changes his teams, or pays to meet somebody else.

#include "arena/battle_player.h"
#include "content/types/vocabulary.h"
#include "engine/ui/button.h"

namespace game {

// A round of the two, and for whom it looks better.
class VersusRound final : public engine::Component {
public:
    void ShowChance(int round);  // from 1

    DESCRIBE(VersusRound, base(Component), fields(Better, Even, Worse))

private:
    engine::Ref<engine::Object> Better, Even, Worse;
};

class BattleVsScreen final : public engine::Component {
public:
    bool ShowScreenOnEnterState = false;  // the player only went to his teams, and comes back
    bool IsBattleButtonPressed = false;   // the way into the fight has begun

    bool IsActive() const { return GetObject()->ActiveSelf(); }
    void Show(bool active);
    void EnterPvPBattle();

    // ---- What it shows ----
    void SetRerollCost();
    void SetPlayer();
    void SetOpponent();
    void UpdatePlayerTeam();
    void Refresh();                                                // the teams of both
    static std::vector<ElementType> ElementsOfOpponent(int team);  // of the round, from 0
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
    std::vector<engine::Ref<VersusRound>> Rounds;
    engine::Ref<engine::Text> RoundsWord, RerollCostText, TrophiesToWin, TrophiesToLose, GoldToWin, KeysToWin;
    engine::Ref<engine::Object> RecommendTeamButton, UndoTeamButton, UsingRecommendTeamText, GoldToWinObject,
        KeysToWinObject;
    // Three for each round: whom the game would send now, the player's own, and the last suggestion that he has taken.
    std::vector<int> SuggestedTeam, PreviousTeam, TakenTeam;
};

}  // namespace game
