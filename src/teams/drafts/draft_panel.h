#pragma once
// One notice on the board: who has written it, what it asks for, and what it gives. A tap unfolds its tasks; if it has
// only one task, the tap opens the letter instead. The templates are "drafts/notice" and "drafts/task".

#include "content/catalogue/drafts.h"
#include "data/monsters/monster_data.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"
#include "ui/bundle_picture.h"

namespace game {

class MonsterCollectionItem;
class PlayerTBDraftData;
class Presents;

// One task of a notice.
class DraftChallengePanel final : public engine::Component {
public:
    engine::Ref<engine::Text> Name;
    engine::Ref<engine::Image> BGImage, RewardImage;
    engine::Ref<engine::Button> Button;
    engine::Ref<engine::Object> Done;
    engine::Ref<Presents> Rewards;
    const ContentTBChallengeData* ChallengeContent = nullptr;
    const ContentTBDraftData* DraftContent = nullptr;
    bool IsComplete = false;

    engine::Routine Setup(const ContentTBChallengeData& challenge, const ContentTBDraftData& draft,
                          std::shared_ptr<PlayerTBDraftData> held, bool isComplete);
    void Refresh(bool isComplete);
    void Cleanup();
    void Choose();  // opens the letter at this task

    void OnEnable() override { Refresh(IsComplete); }

    DESCRIBE(DraftChallengePanel, base(engine::Component), fields(Name, Button, Done, Rewards),
             optional(BGImage, RewardImage), method(Choose))

private:
    BundlePicture background_, reward_;
};

class DraftPanel final : public engine::Component {
public:
    engine::Ref<DraftChallengePanel> ChallengePrefab;
    engine::Ref<engine::Text> Name, SubText, ProgressText, LockedText, DifficultyText, AdditionalInfo;
    engine::Ref<engine::Image> Banner, Image, RewardChest;
    engine::Sprite Normal, Timed;
    engine::Ref<engine::Object> ProgressBar, Locked, CompletedOverlay;
    std::vector<engine::Ref<engine::Image>> ProgressPips;
    engine::Sprite PipOff, PipOn;
    engine::Ref<engine::Button> Button, Answer;
    engine::Ref<MonsterCollectionItem> RewardMonster;
    engine::Ref<Presents> Rewards;  // the extra reward for completing all tasks
    std::vector<engine::Ref<engine::Object>> TaskSigns;
    engine::Sprite TaskOpen, TaskDone;
    std::vector<engine::Color> DifficultyColors;  // behind DifficultyText; indexed by DraftDifficulty
    int UnlockedHeight = 292, LockedHeight = 200;

    engine::Ref<engine::Object> DraftChallenges;  // the tasks that unfold below; null while the notice is locked
    const ContentTBDraftData* DraftContent = nullptr;
    std::shared_ptr<PlayerTBDraftData> PlayerDraftData;
    bool IsMonster = false;  // the reward is a creature
    std::shared_ptr<MonsterData> MonsterData;
    std::vector<engine::Ref<DraftChallengePanel>> Challenges;
    TimerManager::TimerHandle TimerTextHandle;

    engine::Routine Setup(std::shared_ptr<PlayerTBDraftData> held, engine::Ref<engine::Object> challenges);
    engine::Routine SetupLocked(const ContentTBDraftData& content);  // the player must answer other notices first
    void Refresh();                                                  // also folds up the tasks
    void ShowTaskSigns();
    void UpdateDifficulty();
    void UpdateTimedText();
    void Cleanup();

    // ---- Buttons ----
    void ShowRewards();
    void ShowDifficultyTooltip();
    void OpenLetter();  // at the first open task

    DESCRIBE(DraftPanel, base(engine::Component),
             fields(ChallengePrefab, Name, SubText, ProgressText, LockedText, DifficultyText, AdditionalInfo, Banner,
                    Image, Normal, Timed, ProgressBar, Locked, CompletedOverlay, ProgressPips, PipOff, PipOn, Button,
                    Answer, RewardMonster, Rewards, TaskSigns, TaskOpen, TaskDone, DifficultyColors, UnlockedHeight,
                    LockedHeight),
             optional(RewardChest), method(ShowRewards, ShowDifficultyTooltip, OpenLetter))

private:
    void ShowHeader(const ContentTBDraftData& content);
    engine::Routine PopulateChallengeContent();
    void ShowReward();
    void SetHeight(int height);
    bool IsDone(unsigned challenge) const;

    BundlePicture background_, chest_;
    const ContentTBChallengeData* next_ = nullptr;  // the task at which the letter opens; null if all are done
};

// A popup that shows the extra reward for completing all tasks of a notice.
class DraftRewardPopup final : public engine::Component {
public:
    engine::Ref<engine::Text> RewardTitle;
    engine::Ref<engine::Image> RewardChest;
    engine::Ref<Presents> Rewards;

    void Show(const ContentTBDraftData& content, std::shared_ptr<PlayerTBDraftData> held);
    void Hide();
    void OnDisable() override { chest_.Return(); }

    DESCRIBE(DraftRewardPopup, base(engine::Component), fields(RewardTitle, RewardChest, Rewards), method(Hide))

private:
    BundlePicture chest_;
};

// Shows an icon for any kind of criterion, even if TeamBuildingSystemUtils::GetIcon has none. A grade also gets its
// letter.
void ShowSignOfCriterion(engine::Object& sign, const Stats::ParamBase& criterion);

}  // namespace game
