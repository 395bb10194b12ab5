#pragma once
// The header of an arena battle: both players, with their trophies and won rounds. The player can report an offensive
// name of the opponent.

#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class BattleRoundStatus final : public engine::Component {
public:
    engine::Ref<engine::Object> WinObject;
    void WinRound() { Show(true); }
    void Reset() { Show(false); }

    DESCRIBE(BattleRoundStatus, base(Component), fields(WinObject))

private:
    void Show(bool won) {
        if (WinObject) WinObject->SetActive(won);
    }
};

// One of the two players.
class BattleArenaInfo final : public engine::Component {
public:
    engine::Ref<engine::Text> Name, Trophies;
    engine::Ref<engine::Image> AvatarIcon, Region;
    engine::Ref<engine::Object> Rounds;  // parent of the marks for won rounds
    std::vector<engine::Ref<BattleRoundStatus>> RoundStatus;

    void SetName(const std::string& name);
    void SetTrophies(int trophies);
    void SetRegion(const std::string& region);
    void SetAvatar(const std::string& avatar);
    void EnableRounds(bool active);
    void UpdateRoundUI(int winCount);  // marks the win with this number, from 1

    // ---- Reporting the name ----
    engine::Ref<engine::Object> ReportButtonGroup;
    engine::Ref<engine::Button> ReportButton;
    bool isReportButtonEnable = false;  // the player is being asked whether to report the name
    bool isEnemyNameReported = false;
    void EnableReportButton();  // opens or closes the question about reporting
    void ReportUser();
    void DisableReportGroup();
    void PlayInvalidSound();  // if the name has been reported already

    DESCRIBE(BattleArenaInfo, base(Component), fields(Name, Trophies, AvatarIcon, Region, Rounds, RoundStatus),
             optional(ReportButtonGroup, ReportButton), method(EnableReportButton, ReportUser, DisableReportGroup))

private:
    std::string name_;  // the exact name, for the report
};

class BattleArenaAvatar final : public engine::Component {
public:
    engine::Ref<BattleArenaInfo> PlayerInfo, OpponentInfo;
    engine::Ref<engine::Object> Round;  // between the players; hidden if there is only one round
    engine::Ref<engine::Text> RoundNumber;
    void Initialize(bool showRounds);
    void SetRound(int round);  // from 1
    void ShowPlayerInfo();
    void ShowOpponentInfo();
    void SetActive(bool active) { GetObject()->SetActive(active); }

    DESCRIBE(BattleArenaAvatar, base(Component), fields(PlayerInfo, OpponentInfo, Round, RoundNumber))
};

// Closes the question about reporting a name when the player touches anything else.
class PvPReportRaycast final : public engine::Component {
public:
    engine::Ref<BattleArenaInfo> OpponentInfo;
    void Update() override;

    DESCRIBE(PvPReportRaycast, base(Component), fields(OpponentInfo))
};

}  // namespace game
