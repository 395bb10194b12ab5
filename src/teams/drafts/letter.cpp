/*
 * Shows a letter with its task, criteria and rewards, and the view in which the player chooses the
 * creatures to send. Draft, task and team belong to TeamBuildingSystemSelect and are read from
 * there at each redraw, so CurrentDraft and CurrentChallenge must be set before the parts are
 * shown. This side keeps just the view, in is_choosing_, and the last verdict on the team, in
 * is_valid_. Open() starts with the letter, Choose() switches views and redraws, and ShowTeam()
 * takes a new verdict. Sending and changing tasks are handed back to the system.
 */
#include "teams/drafts/letter.h"

#include "content/catalogue/content_layer.h"
#include "content/localisation/localise_count.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/records/player_tb_draft_data.h"
#include "engine/anim/motion.h"
#include "engine/ui/layout.h"
#include "engine/ui/rearrange.h"
#include "frame/nav_bar_view.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/view/monster_widgets.h"
#include "rewards/hud/presents.h"
#include "teams/drafts/draft_rules.h"
#include "teams/drafts/farewell.h"
#include "teams/team_building_system_select.h"
#include "teams/team_panels.h"
#include "ui/monster_tile.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(DraftChallengeCriteria)
REGISTER(TeamBuildingSystemSelectContent)

using engine::Ref;
using Rules = TeamBuildingSystemUtils;

namespace {

TeamBuildingSystemSelect& System() {
    return *TeamBuildingSystemSelect::Instance();
}

}  // namespace

// ---- A criterion ----

void DraftChallengeCriteria::Setup(const Stats::ParamBase& criterion) {
    using Kind = StatParamKind;
    // Kept for Verify() and Tapped(), which come later. A row without a Requirement is unused, and
    // both then do nothing.
    Requirement = criterion;
    const Kind kind = criterion.Kind;
    // These kinds show their value as a number, all others a sign.
    const bool is_number =
        kind == Kind::Level || kind == Kind::Rating || kind == Kind::MinTeamRating || kind == Kind::MaxTeamRating;
    SetWords(Title, Rules::GetTitleString(criterion));
    if (Icon) ShowSignOfCriterion(*Icon->GetObject(), criterion);
    SetShown(Icon, !is_number);
    SetShown(Value, is_number);
    SetWords(Value, WriteCount(int(criterion.Value)));
    // The number is a lower limit, except for MaxTeamRating, whose arrow points down.
    SetShown(ArrowUp, is_number && kind != Kind::MaxTeamRating);
    SetShown(ArrowDown, kind == Kind::MaxTeamRating);
    // A threshold of 0 crosses the sign out, except for Grade.
    SetShown(Cross, !is_number && kind != Kind::Grade && criterion.ParamThreshold == 0);
    SetShown(Rarity, kind == Kind::Rarity);
    // The widget gets one less than the value: 3 is passed as 2.
    if (Rarity && kind == Kind::Rarity) Rarity->Setup(int(criterion.Value) - 1);
    GetObject()->SetActive(true);
}

void DraftChallengeCriteria::Clear() {
    Requirement.reset();
    GetObject()->SetActive(false);
}

void DraftChallengeCriteria::Verify(const Team& team) {
    if (!Requirement) return;
    const bool is_met = Rules::VerifyParam(*Requirement, team);
    SetWords(ProgressText, Rules::GetProgessString(*Requirement, team));
    if (ProgressImage) ProgressImage->SetFillAmount(Rules::GetProgessAmount(*Requirement, team));
    // Must come before SetShown() below. The mark jumps just when the row changes from unmet to
    // met, and that is seen from Complete still being hidden.
    if (is_met && Complete && !Complete->ActiveSelf()) engine::Motion::Punch(Complete, 0.3f);
    SetShown(Incomplete, !is_met);
    SetShown(Complete, is_met);
}

void DraftChallengeCriteria::Tapped() {
    if (Requirement) ToolTipManager::Instance()->Show(Rules::GetCriteriaHint(*Requirement), this, {}, false);
}

// ---- The letter ----

void TeamBuildingSystemSelectContent::Open() {
    // Set directly, not through Choose(), so there is no sound or movement, and a letter that was
    // closed during the choice opens as a letter again. The ground gets back the opacity that
    // Choose() may have faded out.
    is_choosing_ = false;
    engine::Motion::SetFade(Ground, 1);
    if (const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent)
        SetShown(collection->Top, false);
    if (!NavBarView::IsNull()) NavBarView::Instance()->ShowBackBar(false);
    ShowLetter();
    ShowTimeLeft();
}

void TeamBuildingSystemSelectContent::Close() {
    TimerManager::ClearTimer(timer_);
    face_.Return();
    SetShown(ReadyWarning, false);
    SetShown(CompatibleWarning, false);
    SetShown(Help, false);
    SetShown(SubmitConfirm, false);
    // Back to the look of an unfinished task, so that the next letter doesn't start with the marks
    // of this one. The top of the collection, hidden by Open(), returns as well.
    for (const auto& part : ToEnableOnCompleted) SetShown(part, false);
    for (const auto& part : ToDisableOnCompleted) SetShown(part, true);
    if (const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent) SetShown(collection->Top, true);
}

void TeamBuildingSystemSelectContent::ShowLetter() {
    const ContentTBDraftData& draft = *System().CurrentDraft;
    SetWords(Letter, Localise(draft.Letter));
    SetWords(Writer, Localise(draft.Writer));
    face_.Show(draft.BackgroundImageName, draft.ImageBundleName, Face);
}

void TeamBuildingSystemSelectContent::ShowTimeLeft() {
    const auto held = System().PlayerDraft();
    const bool ends = held && (held->HasExpiry || System().CurrentDraft->_AvailableBegin > 0);
    // The parent is switched, so what surrounds the words disappears too. While the player
    // chooses, the countdown is hidden but goes on.
    if (TimeLeft) TimeLeft->GetObject()->Parent()->SetActive(ends && !is_choosing_);
    if (!ends) return;
    const double left = held->TimeRemaining();
    SetWords(TimeLeft, left > 0 ? UtilityMethods::TimeLeft(left) : Localise("LOC_DRAFT_LAST_CHANCE"));
    // Each run sets the timer for the next one. Open() and Choose() also call this while a timer
    // may be pending; without clearing it, two would run side by side.
    TimerManager::ClearTimer(timer_);
    timer_ = TimerManager::AddTimer(1, 1, this, &TeamBuildingSystemSelectContent::ShowTimeLeft);
}

void TeamBuildingSystemSelectContent::ShowCriteria() {
    const ContentTBChallengeData& challenge = *System().CurrentChallenge;
    SetWords(Heading, is_choosing_ ? challenge.InterfaceName : System().CurrentDraft->InterfaceName);
    SetWords(ChallengeName, challenge.InterfaceName);
    // Each row is cleared first, so none keeps a criterion of the previous task. With five rows
    // and three criteria, rows 0 to 2 are filled and 3 and 4 stay hidden. ShowTeam() has to
    // follow, because Setup() doesn't judge the team.
    for (size_t i = 0; i < Requirements.size(); ++i) {
        Requirements[i]->Clear();
        if (i < challenge._Parameters.size()) Requirements[i]->Setup(challenge._Parameters[i]);
    }
    const auto held = System().PlayerDraft();
    if (!held) return;
    if (Rewards) Rewards->Show(Rules::GetChallengeReward(challenge, *held).Rewards);
    if (RewardsForAll) RewardsForAll->Show(Rules::GetDraftReward(*System().CurrentDraft, *held).Rewards);
}

// ---- Tasks ----

void TeamBuildingSystemSelectContent::ShowTaskTabs() {
    const auto& tasks = System().CurrentDraft->ChallengePIDS;
    for (size_t i = 0; i < TaskTabs.size(); ++i) {
        // Tabs beyond the last task get null and are hidden, as is a tab whose task has no
        // content.
        const auto* task = i < tasks.size() ? ContentLayer::GetDataObject<ContentTBChallengeData>(tasks[i]) : nullptr;
        SetShown(TaskTabs[i], task != nullptr);
        if (!task) continue;
        const bool is_done = System().IsDone(*task), is_now = task == System().CurrentChallenge;
        // The current task wins over a finished one for the picture; its "Done" mark below still
        // shows that it is finished.
        TaskTabs[i]->Get<engine::Image>()->SetSprite(is_now ? TabNow : is_done ? TabDone : TabOpen);
        auto& words = TaskTabs[i]->Part<engine::Text>("Label");
        words.SetContent(task->InterfaceName);
        words.SetColor(is_now ? TabNowColor : TabColor);
        TaskTabs[i]->Child("Done")->SetActive(is_done);
    }
}

void TeamBuildingSystemSelectContent::UpdateNavControlls() {
    if (!System().CurrentDraft || !System().CurrentChallenge) return;
    const auto& tasks = System().CurrentDraft->ChallengePIDS;
    const bool has_several = tasks.size() > 1;
    SetShown(Tasks, has_several && !is_choosing_);
    SetShown(PreviousChallenge, has_several);
    SetShown(NextChallenge, has_several);
    ShowTaskTabs();
    // The arrows stop at the ends: with tasks 11, 12 and 13, the first disables the way back and
    // the last the way on. front() and back() need at least one task.
    if (PreviousChallenge) PreviousChallenge->SetInteractable(System().CurrentChallenge->PID != tasks.front());
    if (NextChallenge) NextChallenge->SetInteractable(System().CurrentChallenge->PID != tasks.back());
}

void TeamBuildingSystemSelectContent::GoToTask(int index) {
    const auto& tasks = System().CurrentDraft->ChallengePIDS;
    // The index must belong to a task, as at() throws otherwise. A tap on the current tab ends
    // below without a sound.
    const auto* task = ContentLayer::GetDataObject<ContentTBChallengeData>(tasks.at(size_t(index)));
    if (!task || task == System().CurrentChallenge) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnTab);
    System().ShowChallenge(*task);
}

void TeamBuildingSystemSelectContent::GoToPreviousChallenge() {
    System().GoToPreviousChallenge();
}
void TeamBuildingSystemSelectContent::GoToNextChallenge() {
    System().GoToNextChallenge();
}

// ---- Choosing creatures ----

void TeamBuildingSystemSelectContent::UpdateCompletedOverlay() {
    const bool is_done = System().PlayerDraft() && System().IsDone(*System().CurrentChallenge);
    // The order counts for parts that are in more than one list, as the last call wins. Parts of
    // the letter or the choice are set by view first, and a finished task then hides its own parts
    // in either view.
    for (const auto& part : ToEnableOnCompleted) SetShown(part, is_done);
    for (const auto& part : ToDisableOnCompleted) SetShown(part, true);
    for (const auto& part : OfLetter) SetShown(part, !is_choosing_);
    for (const auto& part : OfChoice) SetShown(part, is_choosing_);
    SetShown(ForAll, !is_choosing_ && !is_done && System().IsLastTask());
    if (is_done)
        for (const auto& part : ToDisableOnCompleted) SetShown(part, false);
    ShowSendButton();
    UpdateNavControlls();
}

void TeamBuildingSystemSelectContent::Choose(bool choosing) {
    // A call for the view that is already open must not play the sound or move anything again.
    if (choosing == is_choosing_) return;
    is_choosing_ = choosing;
    ZXAudioManager::PlayOneShot(choosing ? SoundEvent::BtnAlt : SoundEvent::BtnBack);
    engine::Rearrange(Column.Get(), [this] { UpdateCompletedOverlay(); });
    if (Ground) engine::Motion::Fade(Ground, choosing ? 0 : 1, 0.3f);
    ShowCriteria();
    ShowTimeLeft();
    // The team hasn't changed, so the last verdict is used again. It comes after ShowCriteria(),
    // which has filled the rows that are judged here.
    ShowTeam(is_valid_);
    if (choosing) {
        // The parts of the other view have just been switched, so the column is laid out anew
        // before the lists are placed in it.
        engine::Layout::RebuildNow(Column->Get<engine::RectTransform>());
        ShowLists();
        engine::Motion::Arrive(Lists, {.from = {0, -60}, .delay = 0.08f});
    }
}

// Places three lists below each other: creatures that can be sent, those that have to grow first, and all others.
void TeamBuildingSystemSelectContent::ShowLists() {
    // down is the height used so far, and each visible part is placed at -down. With no ready, two
    // compatible and five other creatures, the warning takes 96, the compatible heading stands at
    // -96 and its grid at -172; the last heading follows below that grid.
    if (!is_choosing_ || !Lists || !Lists->Content()) return;
    Lists->StopMovement();
    constexpr float kHeading = 76;
    float down = 0;
    const auto add = [&down](const Ref<engine::Object>& part, float height) {
        // Hidden parts take no room, so SetShown() has to come before add() for each part.
        if (!part || !part->ActiveSelf()) return;
        auto* rect = engine::RectTransform::Of(part.Get());
        rect->SetAnchoredPosition({rect->AnchoredPosition().x, -down});
        down += height;
    };
    const auto show = [&](const Ref<ConveyorGrid>& grid, size_t count) {
        SetShown(grid, count > 0);
        if (!grid || count == 0) return;
        grid->GetRect()->SetAnchoredPosition({0, -down});
        grid->TotalItems = int(count);
        // A grid is initialised once, when it first has something to show; later calls just give
        // it the new count. Its height is read after the refresh, so that the next part starts
        // below its present rows.
        if (!grid->Initialised()) grid->Initialise(int(count));
        grid->RefreshContent();
        down += grid->GetRect()->Size().y;
    };
    Lists->Content()->SetAnchoredPosition({0, 0});
    const size_t ready = System().ReadyMonsters.size(), compatible = System().CompatibleMonsters.size(),
                 others = System().IncompatibleMonsters.size();
    SetShown(ReadyWarning, ready == 0);
    add(ReadyWarning, kHeading + 20);
    show(ReadyGrid, ready);
    SetShown(CompatibleWarning, compatible == 0 && ready == 0);
    SetWords(CompatibleWarningText,
             Localise(ready > 0 ? "LOC_DRAFT_WARNING_COMPATIBLE" : "LOC_DRAFT_WARNING_COMPATIBLE_NO_READY"));
    add(CompatibleWarning, kHeading);
    SetShown(CompatibleHeading, compatible > 0);
    add(CompatibleHeading, kHeading);
    show(CompatibleGrid, compatible);
    SetShown(IncompatibleHeading, others > 0);
    add(IncompatibleHeading, kHeading);
    show(IncompatibleGrid, others);
    Lists->Content()->SetSizeDelta({Lists->Content()->SizeDelta().x, down + 30});
    // Comes last, when the position of each grid and the height of the content are final.
    for (const auto& grid : {ReadyGrid, CompatibleGrid, IncompatibleGrid})
        if (grid && grid->GetObject()->ActiveSelf()) grid->ResetConveyor();
}

void TeamBuildingSystemSelectContent::UpdateSelectedOnMonsters() {
    // Changes just the marks on the tiles in view. ShowLists() would also do that, but it scrolls
    // back to the top, which would disturb the player in the middle of choosing.
    for (const auto& grid : {ReadyGrid, CompatibleGrid, IncompatibleGrid}) {
        if (!grid || !grid->GetObject()->ActiveInHierarchy()) continue;
        for (const auto& item : grid->ViewableListItems())
            if (auto* tile = dynamic_cast<MonsterCollectionItem*>(item.Get()); tile && tile->GetObject()->ActiveSelf())
                tile->UpdateSelected();
    }
}

void TeamBuildingSystemSelectContent::ShowTeam(bool is_valid) {
    // Stored for Choose() and ShowSendButton(), which need the verdict without a new check.
    is_valid_ = is_valid;
    Rules::Team team;
    // Free places are null and are left out, so the size of the team is the number of creatures
    // chosen.
    for (const auto& monster : System().SelectedMonsters)
        if (monster) team.push_back(monster->InitData);
    for (const auto& row : Requirements) row->Verify(team);
    const int places = System().CurrentChallenge->MonstersRequired, chosen = int(team.size());
    const bool is_full = chosen == places;
    SetWords(Count, is_choosing_ ? Localise("LOC_DRAFT_COUNT", chosen, places) : "");
    SetWords(WhoHeading, chosen > 0 ? LocaliseForm("LOC_DRAFT_THEY_GO", chosen) : Localise("LOC_DRAFT_NOBODY"));
    SetWords(ChooseLabel, Localise(chosen > 0 ? "LOC_DRAFT_CHANGE" : "LOC_DRAFT_CHOOSE"));
    if (ChooseLabel) {  // stands out while no creature is chosen, because choosing is the next step
        ChooseLabel->SetColor(chosen > 0 ? TabColor : TabNowColor);
        ChooseLabel->GetObject()->Parent()->Get<engine::Image>()->SetSprite(chosen > 0 ? ButtonLater : ButtonNow);
    }
    // A valid team comes first, then a full one that fails a criterion. A team that still has room
    // gets the words for its size: with four places, the key ends in "_4".
    SetWords(SubmitHelpText, Localise(is_valid  ? "LOC_DRAFT_ALL_MET"
                                      : is_full ? "LOC_DRAFT_NOT_MET"
                                                : "LOC_DRAFT_CHALLENGE_SUBMIT_INFO_" + std::to_string(places)));
    SetShown(AgreeButton, is_choosing_ && is_valid);
    ShowSendButton();
}

void TeamBuildingSystemSelectContent::ShowSendButton() {
    // In an open letter with an unfinished task, exactly one of the two buttons is shown. While
    // choosing, or once the task is done, both are hidden.
    const bool is_open = !is_choosing_ && !System().IsDone(*System().CurrentChallenge);
    SetShown(SubmitButton, is_open && is_valid_);
    SetShown(LockedButton, is_open && !is_valid_);
}

engine::Async<void> TeamBuildingSystemSelectContent::PlayFarewell() {
    // The places are collected before the first wait and held as Ref, so one that is destroyed
    // meanwhile turns null and is skipped. After that, no member of the letter is used.
    std::vector<Ref<TeamMemberPanel>> places;
    for (TeamMemberPanel* place : GetObject()->GetAllInChildren<TeamMemberPanel>())
        if (place->MemberMonsterData && place->Tile) places.emplace_back(place);
    for (const Ref<TeamMemberPanel>& place : places) {
        if (!place) continue;
        SetShown(place->RemoveButton, false);
        engine::Motion::SetFade(place->Tile, 1);
        engine::Motion::Hop(place->Tile, 70, 0.45f);
        engine::Motion::Fade(place->Tile, 0, {0.3f, engine::Ease::In, 0.4f});
        // The tiles leave one after another. With four places they start at 0, 0.16, 0.32 and 0.48
        // seconds, and the wait after the loop gives the last one 0.76 seconds in all.
        co_await engine::Seconds(0.16f);
    }
    co_await engine::Seconds(0.6f);
    for (const Ref<TeamMemberPanel>& place : places) {
        if (!place) continue;
        // The movement is ended before the place is filled again, and the opacity is restored
        // last; otherwise the tile would stay faded out for whatever it shows next.
        engine::Motion::Finish(place->Tile);
        place->PopulatePanel();
        engine::Motion::SetFade(place->Tile, 1);
    }
}

void TeamBuildingSystemSelectContent::Agree() {
    Choose(false);
}

// ---- Buttons ----

void TeamBuildingSystemSelectContent::BackToChallenges() {
    if (const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent) collection->Back();
}

void TeamBuildingSystemSelectContent::ShowHelp() {
    System().ShowHelp();
}

void TeamBuildingSystemSelectContent::Submit() {
    System().QuerySubmit(false);
}

// The locked button is shown while the team has a free place, or doesn't meet the criteria.
void TeamBuildingSystemSelectContent::SubmitLocked() {
    // With a free place, the tap leads straight to the choice. A full team has no free index, so
    // its fault lies in the criteria, and the player is told so instead.
    if (System().GetFreeIndex() >= 0) return Choose(true);
    InformationPopUp::ShowInfoPopUp("LOC_SUBMIT_ERROR_HEADER", "LOC_SUBMIT_ERROR_BODY", InformationType::Negative,
                                    false);
}

}  // namespace game
