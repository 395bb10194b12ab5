#pragma once
// The view of a letter from the notice board: its text and tasks, the criteria of the current task, the chosen
// creatures and the rewards. While the player chooses creatures, lists of them replace the text and the tasks. The
// template is "drafts/letter", inside the collection.

#include "data/rules/stats.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "monsters/view/monster_collection_item.h"
#include "online/clock/timer_manager.h"
#include "teams/drafts/draft_panel.h"
#include "ui/scroll/conveyor_grid.h"

namespace game {

class DraftHelpPopup;
class DraftingDonationConfirm;
class RarityStars;

// A row for one criterion of the task, and how far the team meets it.
class DraftChallengeCriteria final : public engine::Component {
public:
    using Team = std::vector<std::shared_ptr<MonsterInitData>>;

    engine::Ref<engine::Text> Title, Value, ProgressText;  // Value: a level or a strength
    engine::Ref<engine::Image> Icon, ProgressImage;
    engine::Ref<engine::Object> ArrowUp, ArrowDown, Cross, Incomplete, Complete;
    engine::Ref<RarityStars> Rarity;
    std::optional<Stats::ParamBase> Requirement;  // empty while the row isn't used

    void Setup(const Stats::ParamBase& criterion);
    void Clear();
    void Verify(const Team& team);
    void Tapped();

    DESCRIBE(DraftChallengeCriteria, base(engine::Component),
             fields(Title, Value, ProgressText, Icon, ProgressImage, ArrowUp, ArrowDown, Cross, Incomplete, Complete,
                    Rarity),
             method(Tapped))
};

class TeamBuildingSystemSelectContent final : public engine::Component {
public:
    template <class T>
    using Ref = engine::Ref<T>;
    using Objects = std::vector<Ref<engine::Object>>;

    void Open();  // also hides the top of the collection until Close()
    void Close();
    void ShowLetter();  // shows its text, who signs it, and their picture
    void ShowCriteria();
    void ShowLists();
    void ShowTeam(bool is_valid);  // also shows how far it meets each criterion
    void Choose(bool choosing);    // false: back to the letter
    bool IsChoosing() const { return is_choosing_; }
    void UpdateNavControlls();
    void UpdateCompletedOverlay();  // also updates the tabs of the tasks, and the button to send
    void UpdateSelectedOnMonsters();
    engine::Async<void> PlayFarewell();  // animates how the creatures leave, and then shows their places as free

    // ---- Buttons ----
    void BackToChallenges();
    void ShowHelp();
    void Submit();
    void SubmitLocked();
    void StartChoosing() { Choose(true); }
    void Agree();
    void GoToPreviousChallenge();
    void GoToNextChallenge();
    void GoToTask(int index);

    Ref<DraftHelpPopup> Help;
    Ref<DraftingDonationConfirm> SubmitConfirm;

    DESCRIBE(TeamBuildingSystemSelectContent, base(engine::Component),
             fields(Help, SubmitConfirm, Heading, SubmitHelpText, Letter, Writer, TimeLeft, Count, WhoHeading,
                    CompatibleWarningText, Face, Column, Ground, Tasks, ForAll, TaskTabs, OfLetter, OfChoice,
                    ToEnableOnCompleted, ToDisableOnCompleted, Requirements, Rewards, RewardsForAll, SubmitButton,
                    LockedButton, AgreeButton, ChooseLabel, ReadyWarning, CompatibleWarning),
             fields(Lists, CompatibleHeading, IncompatibleHeading, ReadyGrid, CompatibleGrid, IncompatibleGrid,
                    PreviousChallenge, NextChallenge, TabNow, TabDone, TabOpen, TabColor, TabNowColor, ButtonNow,
                    ButtonLater),
             optional(ChallengeName),
             method(BackToChallenges, ShowHelp, Submit, SubmitLocked, StartChoosing, Agree, GoToPreviousChallenge,
                    GoToNextChallenge, GoToTask))

private:
    void ShowTimeLeft();
    void ShowSendButton();
    void ShowTaskTabs();

    Ref<engine::Text> Heading, ChallengeName, SubmitHelpText, Letter, Writer, TimeLeft, Count, WhoHeading,
        CompatibleWarningText, ChooseLabel;
    Ref<engine::Image> Face;
    Ref<engine::Object> Column, Ground, Tasks, ForAll, SubmitButton, LockedButton, AgreeButton, ReadyWarning,
        CompatibleWarning, CompatibleHeading, IncompatibleHeading;
    Objects TaskTabs, OfLetter, OfChoice, ToEnableOnCompleted, ToDisableOnCompleted;
    std::vector<Ref<DraftChallengeCriteria>> Requirements;
    Ref<Presents> Rewards, RewardsForAll;
    Ref<engine::ScrollView> Lists;
    Ref<ConveyorGrid> ReadyGrid, CompatibleGrid, IncompatibleGrid;
    Ref<engine::Button> PreviousChallenge, NextChallenge;
    engine::Sprite TabNow, TabDone, TabOpen, ButtonNow, ButtonLater;
    engine::Color TabColor, TabNowColor;

    BundlePicture face_;
    TimerManager::TimerHandle timer_;
    bool is_choosing_ = false, is_valid_ = false;
};

}  // namespace game
