/*
 * Fills the panel of a notice, the panels of its tasks and the popup with its reward. Setup() or
 * SetupLocked() has to run first, as they store the content that the other methods read. Setup()
 * loads the pictures, makes a panel for each task it finds, and ends with Refresh(), which takes
 * the player's record anew and derives the progress, the signs and the next open task from it.
 * Cleanup() gives back the pictures, the task panels and the timer.
 */
#include "teams/drafts/draft_panel.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/object_extensions.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/records/player_tb_draft_data.h"
#include "data/rules/descriptions.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"
#include "engine/scene/template.h"
#include "engine/ui/layout.h"
#include "engine/ui/popup.h"
#include "monsters/view/monster_collection_item.h"
#include "rewards/hud/presents.h"
#include "teams/drafts/draft_rules.h"
#include "teams/drafts/drafts_view.h"
#include "teams/team_building_system_select.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(DraftChallengePanel)
REGISTER(DraftPanel)
REGISTER(DraftRewardPopup)

using engine::Ref;
using engine::Routine;
using Rules = TeamBuildingSystemUtils;

namespace {

engine::Sprite SignOfCriterion(const Stats::ParamBase& criterion) {
    if (criterion.Kind == StatParamKind::Level) return engine::FindSprite("painted:arrow,up");
    if (criterion.Kind == StatParamKind::Rarity) return engine::FindSprite("painted:star");
    const engine::Sprite icon = Rules::GetIcon(criterion);
    // A criterion without an icon of its own gets a general sign, so that the image isn't left
    // empty.
    return icon ? icon : engine::FindSprite("painted:thing,strength");
}

}  // namespace

void ShowSignOfCriterion(engine::Object& sign, const Stats::ParamBase& criterion) {
    const bool is_grade = criterion.Kind == StatParamKind::Grade;
    sign.Get<engine::Image>()->SetSprite(SignOfCriterion(criterion));
    // For other kinds the letter is emptied, so a sign that is used again doesn't keep the grade
    // of an earlier criterion.
    sign.Part<engine::Text>("Letter").SetContent(
        is_grade ? UtilityMethods::GetMonsterGradeLoc(MonsterGrade(criterion.Value)) : "");
}

// ---- A task ----

Routine DraftChallengePanel::Setup(const ContentTBChallengeData& challenge, const ContentTBDraftData& draft,
                                   std::shared_ptr<PlayerTBDraftData> held, bool isComplete) {
    const Ref<DraftChallengePanel> self = this;
    // Only the addresses are kept, so both contents have to outlive this panel.
    ChallengeContent = &challenge;
    DraftContent = &draft;
    SetWords(Name, challenge.InterfaceName);
    // The reward depends on the player's record, so `held` must not be null.
    if (Rewards) Rewards->Show(Rules::GetChallengeReward(challenge, *held).Rewards);
    co_await background_.Show(challenge.BackgroundImageName, challenge.ImageBundleName, BGImage);
    // The pictures load one after the other. If the panel is destroyed during the first, the
    // second isn't requested.
    if (self) co_await reward_.Show(challenge.InterfaceImageName, challenge.ImageBundleName, RewardImage);
    if (!self) co_return;
    Refresh(isComplete);
    ExtensionMethods::LocaliseAllTexts(this);
}

void DraftChallengePanel::Refresh(bool isComplete) {
    IsComplete = isComplete;
    if (Button) Button->SetInteractable(!isComplete);
    SetShown(Done, isComplete);
}

void DraftChallengePanel::Cleanup() {
    background_.Return();
    reward_.Return();
}

void DraftChallengePanel::Choose() {
    // Checked here as well as through the button's state, because a panel may have no Button for
    // Refresh() to disable.
    if (IsComplete) return;
    TeamBuildingSystemDrafts::Instance()->ContentComponent->CurrentDraft = DraftContent;
    TeamBuildingSystemSelect::Instance()->Open(*DraftContent, *ChallengeContent);
}

// ---- A notice ----

void DraftPanel::ShowHeader(const ContentTBDraftData& content) {
    DraftContent = &content;
    SetWords(Name, content.InterfaceName);
    SetShown(Locked, false);
    SetShown(AdditionalInfo, !content.AdditionalInfo.empty());
    if (!content.AdditionalInfo.empty()) SetWords(AdditionalInfo, Localise(content.AdditionalInfo));
    // A notice is timed if it is of the Normal type and has a start time. A Normal one with a
    // start of 0 says whether it can be repeated, and the other types have no text here.
    const bool is_timed = content.DraftType == DraftType::Normal && content._AvailableBegin > 0;
    SetPicture(Banner, is_timed ? Timed : Normal);
    // Writes SubText itself and starts the timer that keeps it up to date.
    if (is_timed) return UpdateTimedText();
    SetWords(SubText, content.DraftType != DraftType::Normal
                          ? ""
                          : Localise(content.Persistent ? "LOC_REPEATABLE" : "LOC_ONCE_ONLY"));
}

// If the panel is destroyed while its pictures are loading, this coroutine continues. So it has to check `self`.
Routine DraftPanel::Setup(std::shared_ptr<PlayerTBDraftData> held, Ref<engine::Object> challenges) {
    const Ref<DraftPanel> self = this;
    DraftChallenges = challenges;
    // Has to be set before ShowHeader(), whose timed text takes the remaining time from this
    // record if there is one.
    PlayerDraftData = held;
    ShowHeader(*held->Content());
    // Sets IsMonster, which decides below whether a picture of the chest is needed at all.
    ShowReward();
    co_await background_.Show(DraftContent->BackgroundImageName, DraftContent->ImageBundleName, Image);
    if (self && !IsMonster)
        co_await chest_.Show(DraftContent->InterfaceImageName, DraftContent->ImageBundleName, RewardChest);
    if (self) co_await PopulateChallengeContent();
    if (!self) co_return;
    // Comes after the task panels have been made, as it also updates those.
    Refresh();
    ExtensionMethods::LocaliseAllTexts(this);
    SetHeight(UnlockedHeight);
}

Routine DraftPanel::SetupLocked(const ContentTBDraftData& content) {
    const Ref<DraftPanel> self = this;
    ShowHeader(content);
    co_await background_.Show(content.BackgroundImageName, content.ImageBundleName, Image);
    if (!self) co_return;
    // ShowHeader() has hidden this, so it can only be shown afterwards. It appears together with
    // the picture.
    SetShown(Locked, true);
    // Only the first prerequisite is named, even if there are several.
    const auto* first = content.Prerequisites.empty()
                            ? nullptr
                            : ContentLayer::GetDataObject<ContentTBDraftData>(content.Prerequisites.front());
    SetWords(LockedText, Localise("LOC_DRAFT_UNLOCK", first ? first->InterfaceName : ""));
    // ShowHeader() may have shown some of these; a locked notice has room for none of them.
    for (const auto& text : {AdditionalInfo, SubText, ProgressText}) SetShown(text, false);
    SetShown(ProgressBar, false);
    for (const Ref<engine::Object>& sign : TaskSigns) SetShown(sign, false);
    if (DifficultyText) DifficultyText->GetObject()->Parent()->SetActive(false);
    // If the player has no record of this notice, this hides Answer and does nothing else.
    Refresh();
    ExtensionMethods::LocaliseAllTexts(this);
    SetHeight(LockedHeight);
}

void DraftPanel::SetHeight(int height) {
    if (auto* element = Get<engine::LayoutElement>()) element->SetHeight({float(height), float(height), 0});
}

// If the reward contains a creature, shows only the creature, on a tile of its own.
void DraftPanel::ShowReward() {
    const std::vector<RewardData> rewards = Rules::GetDraftReward(*DraftContent, *PlayerDraftData).Rewards;
    const auto monster = std::ranges::find(rewards, int(ZXObjectType::Monster), &RewardData::RewardType);
    const std::shared_ptr<MonsterInitData> record =
        monster == rewards.end() ? nullptr : engine::FromJson<MonsterInitData>(monster->RewardMetaData);
    // Depends on the record and not on the search: if a creature is found but gives no record, the
    // reward is shown in the usual way.
    IsMonster = record != nullptr;
    SetShown(RewardMonster, IsMonster);
    SetShown(Rewards, !IsMonster);
    SetShown(RewardChest, !IsMonster);
    if (!IsMonster) {
        if (Rewards) Rewards->Show(rewards);
        return;
    }
    record->mid = std::numeric_limits<int>::max();
    MonsterData = MonsterFactory::Instance()->GenerateMonsterData(record);
    if (RewardMonster) RewardMonster->PopulateFromMonsterData(MonsterData);
}

Routine DraftPanel::PopulateChallengeContent() {
    const Ref<DraftPanel> self = this;
    if (!ChallengePrefab || !DraftChallenges) co_return;
    for (const unsigned pid : DraftContent->ChallengePIDS) {
        // Each task's Setup() can wait for pictures, and this panel may be destroyed in the
        // meantime. The loop must not read its members then.
        if (!self) co_return;
        const auto* challenge = ContentLayer::GetDataObject<ContentTBChallengeData>(pid);
        if (!challenge) continue;
        const Ref<DraftChallengePanel> panel = engine::Copy(ChallengePrefab, DraftChallenges.Get());
        // Added before the wait, so that Cleanup() also finds a panel whose pictures are still
        // loading.
        Challenges.push_back(panel);
        co_await panel->Setup(*challenge, *DraftContent, PlayerDraftData, IsDone(pid));
    }
}

bool DraftPanel::IsDone(unsigned challenge) const {
    const std::vector<unsigned>& done = *PlayerDraftData->CompletedPIDS;
    return engine::Contains(done, challenge);
}

void DraftPanel::Refresh() {
    // Looked up again rather than kept from Setup(), so that progress made since then counts.
    // Without a record only Answer is changed.
    PlayerDraftData = DraftContent ? DataLayer::Instance()->PlayerDrafts.Find(DraftContent->PID) : nullptr;
    SetShown(Answer, PlayerDraftData != nullptr);
    if (!PlayerDraftData) return;
    const size_t done = PlayerDraftData->CompletedPIDS->size(), all = DraftContent->ChallengePIDS.size();
    // With 3 tasks, 3 done shows the overlay and hides Answer; 2 done does the opposite.
    SetShown(CompletedOverlay, done == all);
    SetShown(Answer, done < all);
    UpdateDifficulty();
    // A notice with a single task shows no progress.
    SetShown(ProgressBar, all > 1);
    SetShown(ProgressText, all > 1);
    SetWords(ProgressText,
             StringUtil::BuildStringFormat("{0}/{1} {2}", done, all, Localise("LOC_CHALLENGES_COMPLETED")));
    for (size_t i = 0; i < ProgressPips.size(); ++i) {
        // With 5 pips, 3 tasks and 1 of them done, the first pip is on, the next two are off and
        // the last two are hidden.
        SetShown(ProgressPips[i], i < all);
        SetPicture(ProgressPips[i], i < done ? PipOn : PipOff);
    }
    for (const Ref<DraftChallengePanel>& panel : Challenges) panel->Refresh(IsDone(panel->ChallengeContent->PID));
    ShowTaskSigns();
    if (IsMonster && RewardMonster && RewardMonster->SelectionButton)
        RewardMonster->SelectionButton->SetInteractable(true);
    SetShown(DraftChallenges, false);
}

void DraftPanel::ShowTaskSigns() {
    next_ = nullptr;
    for (size_t i = 0; i < TaskSigns.size(); ++i) {
        const bool is_task = i < DraftContent->ChallengePIDS.size();
        const auto* task =
            is_task ? ContentLayer::GetDataObject<ContentTBChallengeData>(DraftContent->ChallengePIDS[i]) : nullptr;
        SetShown(TaskSigns[i], task != nullptr);
        if (!task) continue;
        Rules::ResolvePlaceholders(*task, PlayerDraftData.get());
        const bool is_done = IsDone(task->PID);
        // The first open task in the notice's order becomes next_, which OpenLetter() opens. If
        // the first is done and the other two are open, it is the second. It stays null when all
        // the tasks with a sign are done.
        if (!is_done && !next_) next_ = task;
        engine::Object& sign = *TaskSigns[i];
        sign.Get<engine::Image>()->SetSprite(is_done ? TaskDone : TaskOpen);
        // A sign has room for one criterion, so only the first is shown.
        if (!task->_Parameters.empty()) ShowSignOfCriterion(*sign.Child("Sign"), task->_Parameters.front());
        sign.Part<engine::Text>("Count").SetContent(std::to_string(task->MonstersRequired));
        sign.Child("Done")->SetActive(is_done);
    }
}

void DraftPanel::UpdateDifficulty() {
    const size_t difficulty = size_t(DraftContent->Difficulty);
    // The value counts from 0 and the texts from 1: difficulty 0 takes the text that ends in 1,
    // but the colour at index 0.
    SetWords(DifficultyText, Localise("LOC_DRAFT_DIFFICULTY_" + std::to_string(difficulty + 1)));
    if (DifficultyText && difficulty < DifficultyColors.size())
        DifficultyText->GetObject()->Parent()->Get<engine::Image>()->SetColor(DifficultyColors[difficulty]);
}

void DraftPanel::ShowDifficultyTooltip() {
    const std::string key = "LOC_DRAFT_DIFFICULTY_" + std::to_string(int(DraftContent->Difficulty) + 1) + "_TIP";
    ToolTipManager::Instance()->Show(Localise(key), DifficultyText.Get(), {}, false);
}

void DraftPanel::UpdateTimedText() {
    // This method is called by ShowHeader() as well as by its own timer. Clearing the old timer
    // first keeps a second one from running beside it.
    TimerManager::ClearTimer(TimerTextHandle);
    const double left = PlayerDraftData ? PlayerDraftData->TimeRemaining() : DraftContent->TimeRemaining();
    if (left > 0) {
        SetWords(SubText, UtilityMethods::TimeLeft(left));
    } else {
        // The time is up, so the view is asked to look for new notices. As the timer is started
        // again below, this repeats until Cleanup() stops it.
        TeamBuildingSystemDrafts::Instance()->CheckForReloadDrafts(true);
        SetWords(SubText, Localise("LOC_DRAFT_LAST_CHANCE"));
    }
    TimerTextHandle = TimerManager::AddTimer(1, 1, this, &DraftPanel::UpdateTimedText);
}

void DraftPanel::Cleanup() {
    // The list is emptied before the panels are destroyed, so a second call finds nothing left to
    // do.
    for (const Ref<DraftChallengePanel>& panel : std::exchange(Challenges, {})) {
        if (!panel) continue;
        // The pictures have to be given back while the panel still exists.
        panel->Cleanup();
        panel->GetObject()->Destroy();
    }
    if (DraftChallenges) DraftChallenges->Destroy();
    DraftChallenges = nullptr;
    background_.Return();
    chest_.Return();
    // Otherwise the timer would go on updating the text of a panel that is no longer in use.
    TimerManager::ClearTimer(TimerTextHandle);
    TimerTextHandle = {};
    MonsterData = nullptr;
}

void DraftPanel::ShowRewards() {
    TeamBuildingSystemDrafts::Instance()->ShowRewards(*this);
}

void DraftPanel::OpenLetter() {
    // Nothing is open: either the tasks are done, or Refresh() hasn't chosen one yet.
    if (!next_) return;
    // Set before the screen for choosing a team opens, as in DraftChallengePanel::Choose().
    TeamBuildingSystemDrafts::Instance()->ContentComponent->CurrentDraft = DraftContent;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    TeamBuildingSystemSelect::Instance()->Open(*DraftContent, *next_);
}

// ---- Rewards ----

void DraftRewardPopup::Show(const ContentTBDraftData& content, std::shared_ptr<PlayerTBDraftData> held) {
    GetObject()->SetActive(true);
    Get<engine::Popup>()->Open();
    // Without a record of the player, the reward is empty and the popup lists nothing.
    const SetData reward = held ? Rules::GetDraftReward(content, *held) : SetData();
    // The title comes from the chest's template in capitals: "gold" would look for LOC_GOLD. If
    // there is no such text, the one for a common chest is used.
    SetWords(RewardTitle, LocaliseOr("LOC_" + engine::ToUpper(reward.ChestTemplate), Localise("LOC_CHESTBASECOMMON")));
    if (Rewards) Rewards->Show(reward.Rewards);
    // This isn't awaited, as nothing after it depends on the picture.
    chest_.Show(content.InterfaceImageName, content.ImageBundleName, RewardChest);
}

void DraftRewardPopup::Hide() {
    Get<engine::Popup>()->Close();
}

}  // namespace game
