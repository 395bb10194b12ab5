#pragma once
// Above a battle of the arena: both players, with their trophies and the rounds that they have won. The opponent's name
// can be reported when it is offensive.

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

// One of the two.
class BattleArenaInfo final : public engine::Component {
public:
    engine::Ref<engine::Text> Name, Trophies;
    engine::Ref<engine::Image> AvatarIcon, Region;
    engine::Ref<engine::Object> Rounds;  // with the marks
    std::vector<engine::Ref<BattleRoundStatus>> RoundStatus;

    void SetName(const std::string& name);
    void SetTrophies(int trophies);
    void SetRegion(const std::string& region);
    void SetAvatar(const std::string& avatar);
    void EnableRounds(bool active);
    void UpdateRoundUI(int winCount);  // from 1

    // ---- Reporting the name ----
    engine::Ref<engine::Object> ReportButtonGroup;
    engine::Ref<engine::Button> ReportButton;
    bool isReportButtonEnable = false;  // the question is open
    bool isEnemyNameReported = false;
    void EnableReportButton();  // opens and closes it
    void ReportUser();
    void DisableReportGroup();
    void PlayInvalidSound();  // when the name has been reported already

    DESCRIBE(BattleArenaInfo, base(Component),
             fields(Name, Trophies, AvatarIcon, Region, Rounds, RoundStatus, ReportButtonGroup, ReportButton),
             method(EnableReportButton, ReportUser, DisableReportGroup))

private:
    std::string name_;  // as the player wrote it
};

class BattleArenaAvatar final : public engine::Component {
public:
    engine::Ref<BattleArenaInfo> PlayerInfo, OpponentInfo;
    engine::Ref<engine::Object> Round;  // between the two; hidden where one decides
    engine::Ref<engine::Text> RoundNumber;
    void Initialize(bool showRounds);
    void SetRound(int round);  // from 1
    void ShowPlayerInfo();
    void ShowOpponentInfo();
    void SetActive(bool active) { GetObject()->SetActive(active); }

    DESCRIBE(BattleArenaAvatar, base(Component), fields(PlayerInfo, OpponentInfo, Round, RoundNumber))
};

// Closes the question about a name when the player touches anything else.
class PvPReportRaycast final : public engine::Component {
public:
    engine::Ref<BattleArenaInfo> OpponentInfo;
    void Update() override;

    DESCRIBE(PvPReportRaycast, base(Component), fields(OpponentInfo))
};

}  // namespace game
