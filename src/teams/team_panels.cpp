/*
 * Draws the places of a team with its strength, and turns taps on a place into changes. The same
 * places serve the story teams, the arena teams and the creatures chosen for a notice; the current
 * state decides which source PopulatePanel() reads and what a tap does. Setting up runs from the
 * outside in: the strength waits for the row, and the row gives each place its index. Later,
 * changes to the records and the event of the notice screen lead back to PopulatePanel(), which
 * looks the creature up again.
 */
#include "teams/team_panels.h"

#include <algorithm>

#include "arena/pvp_arena_system.h"
#include "content/catalogue/drafts.h"
#include "content/localisation/localise_count.h"
#include "core/input_gate.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/lookup.h"
#include "engine/anim/motion.h"
#include "engine/base/number.h"
#include "engine/scene/template.h"
#include "monsters/collection/collection_guest.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_collection_item.h"
#include "monsters/view/monster_info_panel.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "teams/stat_comparison.h"
#include "teams/team_building_system_select.h"
#include "tutorial/tutorial_data.h"
#include "ui/monster_tile.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(TeamMemberPanel)
REGISTER(TeamPanel)
REGISTER(TeamsPanel)

// ---- A place ----

namespace {

// Whether the panel shows the creatures for a notice, which aren't a team of the player.
bool IsForDraft() {
    return StateManager::IsState<State::TeamBuildingSelect>();
}

}  // namespace

void TeamMemberPanel::OnEnable() {
    if (DataLayer::IsNull()) return;
    TeamBuildingSystemSelect::Instance()->MonsterChangedEvent.Add(this, [this](const auto& e) {
        // The event is about the chosen creatures of a notice, so a place that shows a real team
        // ignores it even if the index matches.
        if (e.Index == TeamMemberIndex && IsForDraft()) PopulatePanel();
    });
    DataLayer::Instance()->RegisterDataTypeObserver<UserData>(this);
    DataLayer::Instance()->RegisterDataTypeObserver<UserPvPData>(this);
}

void TeamMemberPanel::OnDisable() {
    // The handler holds a plain pointer to this panel, so it has to go before the panel does.
    // IsNull() is asked first because the singleton may already be gone when the scene closes.
    if (!TeamBuildingSystemSelect::IsNull()) TeamBuildingSystemSelect::Instance()->MonsterChangedEvent.RemoveAll(this);
    if (DataLayer::IsNull()) return;
    DataLayer::Instance()->DeregisterDataTypeObserver<UserData>(this);
    DataLayer::Instance()->DeregisterDataTypeObserver<UserPvPData>(this);
}

void TeamMemberPanel::Initialise(int index) {
    TeamMemberIndex = index;
    GetObject()->SetName("TeamPanel" + std::to_string(index + 1));
    if (Button) Button->SetName("TeamPanelButton" + std::to_string(index + 1));
    const auto* challenge = IsForDraft() ? TeamBuildingSystemSelect::Instance()->CurrentChallenge : nullptr;
    // A notice that needs two creatures leaves places 0 and 1 active and hides place 2. Without a
    // task, all places are active.
    GetObject()->SetActive(!challenge || index < challenge->MonstersRequired);
    PopulatePanel();
    // Set after the first PopulatePanel(), so that creatures already in the team appear at once
    // instead of playing their arrival.
    Initialised = true;
}

void TeamMemberPanel::PopulatePanel() {
    // Kept to tell an arrival from a mere refresh. The pointers are compared, so new data for the
    // same creature counts as an arrival too.
    const auto before = MemberMonsterData;
    const TeamData& teams = TeamSlots::Current();
    MemberMonsterData = IsForDraft() ? TeamBuildingSystemSelect::Instance()->GetMonsterData(TeamMemberIndex)
                                     : teams.GetTeamMemberData(teams.CurrentTeamIndex, TeamMemberIndex);
    UpdateInfo();
    if (Tile && MemberMonsterData && MemberMonsterData != before && Initialised) AnimateArrival();
    if (TokenSlot) TokenSlot->InitialiseSlot(std::make_shared<MonsterTokenData>(MemberMonsterData));
}

// The tile appears when the creature that flies to it has landed.
void TeamMemberPanel::AnimateArrival() {
    engine::Motion::SetFade(Tile, 0);
    // The fade takes 0.06 seconds but starts after the flight; until then the tile stays invisible
    // because of the line above.
    engine::Motion::Fade(Tile, 1, {0.06f, engine::Ease::Out, MonsterToken::kFlightSeconds});
    struct Landing {
        // Static and with the tile by value, so the routine keeps its own reference during the
        // wait and doesn't touch the panel.
        static engine::Routine Play(engine::Ref<MonsterTile> tile) {
            co_await engine::Seconds(MonsterToken::kFlightSeconds);
            engine::Motion::Squash(tile, 0.12f);
        }
    };
    // A second creature may arrive while the first is still in flight; stopping the old routine
    // leaves one squash, timed for the newer one.
    landing_.Stop();
    if (GetObject()->ActiveInHierarchy()) landing_ = Start(Landing::Play(Tile));
}

void TeamMemberPanel::UpdateInfo() {
    ShowMonsterObject(true);
    ShowEmptySlot(false);
    // Story teams get no such button: there a creature is replaced, not taken out through this
    // panel.
    SetShown(RemoveButton, MemberMonsterData && (StateManager::IsState<State::TeamBuildingPvP>() || IsForDraft()));
    SetShown(EnhanceNotification, MemberMonsterData && !IsForDraft() && MemberMonsterData->CanGrowNow());
}

void TeamMemberPanel::CleanUp() {
    // Nothing is redrawn here. The next PopulatePanel() finds no earlier creature and treats the
    // one it gets as an arrival.
    MemberMonsterData = nullptr;
    HideComparison();
}

void TeamMemberPanel::ShowInstructionText(bool show) {
    SetShown(InstructionText, show);
}
void TeamMemberPanel::ShowEmptySlot(bool show) {
    // The argument can force the empty look but not suppress it: with false, a free place still
    // shows it.
    SetShown(EmptySlot, show || !MemberMonsterData);
}
void TeamMemberPanel::ShowMonsterObject(bool show) {
    const bool is_there = show && MemberMonsterData;
    SetShown(LeaderIcon, is_there && TeamMemberIndex == 0 && !IsForDraft());
    if (!Tile) return;
    if (!is_there) return Tile->ShowEmpty();
    Tile->Show(*MemberMonsterData);
    Tile->SetNew(false);
}

void TeamMemberPanel::ShowAim(bool show) {
    // TeamsPanel::Update() calls this in every frame, so without the comparison the punch would
    // start again and again.
    if (!Aim || Aim->ActiveSelf() == show) return;
    Aim->SetActive(show);
    if (show) engine::Motion::Punch(Aim, 0.06f);
}

void TeamMemberPanel::ShowComparison(std::shared_ptr<const MonsterData> incoming, MonsterComparisonType type) {
    // A creature isn't compared with itself, which would happen when it is held over its own
    // place.
    if (!StatComparison || !MemberMonsterData || MemberMonsterData == incoming) return;
    StatComparison->GetObject()->SetActive(true);
    StatComparison->ShowStats(MemberMonsterData, std::move(incoming), type);
}

void TeamMemberPanel::HideComparison() {
    if (StatComparison) StatComparison->GetObject()->SetActive(false);
}

// ---- Buttons ----

namespace {

// Whether the player has a creature that could join the current team.
bool HasFreeMonster() {
    return std::ranges::any_of(MonsterCollection::Instance()->GetMonstersList(), [](const auto& monster) {
        return TeamSlots::MayJoin(monster->MUID) &&
               !TeamSlots::Current().MonsterInTeam(monster->MUID, TeamSlots::CurrentIndex());
    });
}

}  // namespace

// Does one of two things. With a creature waiting to be placed, the tap puts it here; otherwise it
// acts on the member or, on a free place, helps to fill it.
void TeamMemberPanel::Tap() {
    const engine::Ref<ITokenBase> token = SelectedToken::Selected;
    if (!token) {
        // For a notice, a tap on a taken place frees it, and a tap on a free one opens the choice
        // of creatures.
        if (IsForDraft()) return MemberMonsterData ? RemoveMonster() : TeamBuildingSystemSelect::Instance()->Choose();
        // In the lesson about the arena, no creature may leave the team.
        if (MemberMonsterData && StateManager::IsState<State::TeamBuildingPvP>() && IsTutorialRunning()) return;
        if (MemberMonsterData) return MonsterCollectionSystem::Instance()->SelectTeamMember(this);
        // Tapping a free place can't fill it, so the hint depends on whether the player has a
        // creature left that may join.
        return ToolTipManager::Instance()->Show(
            HasFreeMonster() ? "TOOLTIP_TEAM_FREE_PLACE" : "TOOLTIP_TEAM_NOBODY_FREE", this);
    }
    // Tokens of other kinds may be selected as well; they don't belong in a team, so the tap does
    // nothing.
    if (!dynamic_cast<MonsterToken*>(token.Get())) return;
    token->DepositTokenIntoSlot(TokenSlot.Get());
    TokenEventBroadcaster::Instance()->OnTokenDeposited({token.Get(), TokenSlot.Get()});
    // Ends the limit on input that UseMonster() sets while a creature waits for its place.
    EventSystemSingleton::AllowInput();
    ZXAudioManager::PlayOneShot(SoundEvent::IconDown);
}

// The creature floats until the player taps a place for it, or puts it back.
void TeamMemberPanel::UseMonster() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    ITokenBase* token = TokenSlot ? TokenSlot->GenerateToken(GetObject()->Position(), nullptr) : nullptr;
    // Leaves before input is limited; otherwise the player would be stuck with limited input and
    // no creature to put down.
    if (!token) return;
    EventSystemSingleton::LimitInput(MonsterCollectionItem::TeamInputs);
    TokenEventBroadcaster::Instance()->OnTokenGenerated({token, TokenSlot.Get()});
    token->Wait();
}

void TeamMemberPanel::RemoveMonster() {
    // Arena teams are changed directly. Elsewhere the guest of the collection, such as the notice
    // screen, frees the place, as -1 is no creature's id; without a guest nothing happens.
    if (StateManager::IsState<State::TeamBuildingPvP>())
        TeamSlots::Current().RemoveTeamMember(-1, TeamSlots::CurrentIndex(), TeamMemberIndex);
    else if (ICollectionGuest* guest = MonsterCollectionSystem::Instance()->Guest())
        guest->SetMonster(-1, TeamMemberIndex);
}

void TeamMemberPanel::ShowMonsterInfo() {
    MonsterInfoPanel* panel = GlobalMonsterInfo::Panel();
    if (!panel || !MemberMonsterData) return;
    panel->Show(MemberMonsterData, MonsterInfoPanel::InfoState::MonsterCollection, InfoRuneSlot::SlotMode::OwnedMonster,
                false, nullptr);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
}

void TeamMemberPanel::Enhance() {
    if (MemberMonsterData) MonsterCollectionSystem::Instance()->OpenFor(State::Enhance(), MemberMonsterData);
}
void TeamMemberPanel::Upgrade() {
    if (MemberMonsterData) MonsterCollectionSystem::Instance()->OpenFor(State::Upgrade(), MemberMonsterData);
}

// ---- Changes ----

void TeamMemberPanel::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    // Records of other players can be reported too; the address tells whether this is the player's
    // own.
    if (&e.Data != UtilityMethods::User().get()) return;
    // In the arena the panel shows the teams of the other record, so a change to the story teams
    // doesn't concern it.
    const bool is_team = e.Property == "teams" && !StateManager::IsState<State::TeamBuildingPvP>();
    if (e.Property == "active_team" || is_team) PopulatePanel();
}

void TeamMemberPanel::HandlePropertyChange(const PropertyChangedEventArgs<UserPvPData>& e) {
    // The counterpart of the handler above: arena teams matter only while they are being edited.
    // The property is spelled with a capital here, unlike "teams" in the other record.
    const bool is_team = e.Property == "Teams" && StateManager::IsState<State::TeamBuildingPvP>();
    if (e.Property == "active_team" || is_team) PopulatePanel();
}

// A creature's data is replaced when it grows. So the panel drops the old data when the player leaves the growth screen
// or goes into a battle, and PopulatePanel() looks up the new data.
void TeamMemberPanel::OnExitState(State::All, State::Type nextState) {
    if (StateManager::IsState<State::Enhance>() || nextState == State::Battle()) MemberMonsterData = nullptr;
}

// ---- The row ----

engine::Routine TeamPanel::Initialise() {
    for (int i = 0; i < TeamMemberCount; ++i) {
        // Places from the scene are used first. Since the index grows by one, a copy is made
        // exactly when it equals the size, so it lands at its own index.
        if (size_t(i) >= TeamMemberPanels.size()) {
            if (!TeamMemberPanelPrefab) break;
            TeamMemberPanels.emplace_back(engine::Copy(TeamMemberPanelPrefab, GetObject()));
        }
        if (TeamMemberPanels[size_t(i)]) TeamMemberPanels[size_t(i)]->Initialise(i);
    }
    Initialised = true;
    // Nothing is awaited here, so this line is what makes the function a coroutine.
    co_return;
}

void TeamPanel::CleanUp() {
    for (const auto& panel : TeamMemberPanels)
        if (panel) panel->CleanUp();
}

TeamMemberSlot* TeamPanel::GetEmptySlot() const {
    const auto free = std::ranges::find_if(TeamMemberPanels, [](const auto& panel) {
        // Hidden places are passed over, so a notice for two creatures never offers its third
        // place.
        return panel && panel->GetObject()->ActiveInHierarchy() && !panel->IsMonsterAssignedToSlot();
    });
    return free == TeamMemberPanels.end() ? nullptr : (*free)->TokenSlot.Get();
}

// ---- The row and its strength ----

engine::Routine TeamsPanel::Initialise() {
    if (TeamPanel) co_await TeamPanel->Initialise();
    UpdateTeamRating();
}

void TeamsPanel::CleanUp() {
    // Makes the next CountTo() write its number at once instead of counting up from the strength
    // of an earlier visit.
    rating_ = -1;
    if (TeamPanel) TeamPanel->CleanUp();
}

// Highlights the place that would take the dragged creature.
void TeamsPanel::Update() {
    if (!TeamPanel) return;
    const auto* token = dynamic_cast<const MonsterToken*>(SelectedToken::Selected.Get());
    // Null unless a creature is being carried over a slot; then every place below gets false,
    // which also clears the last highlight. The place that the creature came from isn't
    // highlighted either.
    const ITokenSlot* below = token && token->IsCarried() ? token->BoxcastForSlot(token->Finger()) : nullptr;
    for (const auto& place : TeamPanel->TeamMemberPanels)
        if (place) place->ShowAim(below && place->TokenSlot.Get() == below && token->OriginatingSlot() != below);
}

void TeamsPanel::UpdateTeamRating() {
    if (!TeamRating) return;
    // The story needs none of what follows, which deals with rounds and with teams that aren't
    // full.
    if (!IsPvPTeam) return CountTo(UtilityMethods::User()->UserTeamData.GetCurrentTeamRating());
    const UserPvPData& arena = *DataLayer::Instance()->PvPData;
    roundsInFight = arena.RoundsInFight();
    SetShown(TeamSectionObject, roundsInFight != 1);
    SetShown(OneTeamObject, roundsInFight == 1);
    SetWords(TeamRatingWord, Localise(roundsInFight == 1 ? "LOC_ARENA_STRENGTH" : "LOC_ARENA_STRENGTH_OF_ALL"));
    // If one round is fought, the first team alone counts; otherwise all of them do.
    const TeamData::Count count =
        roundsInFight == 1 ? arena.PvPTeamData.GetTeamMembersCount(0) : arena.PvPTeamData.GetTeamMembersCount();
    const bool is_complete = count.members >= count.slots;
    SetShown(TeamRatingObject, is_complete);
    SetShown(TeamIncompleteObject, !is_complete);
    // With 8 members for 9 slots, the text gets 8 and 9, and neither the tutorial event nor the
    // strength follows.
    if (!is_complete)
        return SetWords(TeamIncompleteText, Localise("LOC_ARENA_EDITTEAM_TEAMINCOMPLETE", count.members, count.slots));
    PvPArenaSystem::Instance()->OnArenaButtonsTapped.Raise(TutorialCompletionType::ArenaEditTeamComplete);
    CountTo(PvPArenaSystem::GetTeamRating());
}

// Counts to the new rating as soon as the creature that changes it has landed in its place.
void TeamsPanel::CountTo(int rating) {
    // Stores the target before the count has run. If 100 goes to 120 and then to 150 in quick
    // succession, the second count starts at 120, whatever is on screen.
    const int before = std::exchange(rating_, rating);
    // Holds its own reference to the text and not the panel, as the tween calls it later, and
    // checks that the text is still there.
    const auto write = [text = TeamRating](float value) {
        if (text) text->SetContent(WriteCount(engine::RoundToInt(value)));
    };
    // Writes without counting if there is no earlier number, if nothing has changed or if the
    // panel is hidden.
    if (before < 0 || before == rating || !GetObject()->ActiveInHierarchy()) return write(float(rating));
    // Waits for the flight, then counts for 0.4 seconds: from 120 to 150, a way of 0.5 gives 135.
    engine::Motion::Tween(TeamRating, "count", {0.4f, engine::Ease::Out, MonsterToken::kFlightSeconds},
                          [=](float way) { write(engine::Lerp(float(before), float(rating), way)); });
    if (rating > before) engine::Motion::Punch(TeamRating, 0.12f);
}

}  // namespace game
