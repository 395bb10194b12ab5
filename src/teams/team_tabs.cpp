/*
 * Draws the tabs for the teams and makes another team the active one when its tab is picked.
 * TeamTab holds the rules and reaches its data through Teams() and ActiveTeam(), which the
 * subclasses point at the records of the story or the arena. SelectTeam() only writes the choice;
 * the tabs observe their record and redraw in HandlePropertyChange().
 */
#include "teams/team_tabs.h"

#include "content/localisation/localise.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "engine/base/contains.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(TeamPanelButton, PvPTeamPanelButton, TeamButton)

void TeamTab::Awake() {
    if (!ImageComponent) ImageComponent = Get<engine::Image>();
    UpdateUI();
}

bool TeamTab::HasGap() const {
    const UserTeamData* team = Teams().GetTeamData(TeamIndex);
    // -1 marks an empty place: {12, -1, 40} has a gap. A team that doesn't exist counts as having
    // none.
    return team && engine::Contains(team->Members, -1);
}

bool TeamTab::Unselectable() const {
    return ButtonLocation == Location::BattleSelect && HasGap();
}
bool TeamTab::CurrentTeam() const {
    return ActiveTeam() == TeamIndex;
}

void TeamTab::UpdateUI() {
    // The current team never looks closed, even with a gap. A closed tab stays interactable, so
    // that a tap can reach SelectTeam() and its tooltip.
    const bool is_current = CurrentTeam(), is_closed = !is_current && Unselectable();
    SetPicture(ImageComponent, is_current ? SelectedSprite : is_closed ? UnselectableSprite : UnselectedSprite);
    if (Text) Text->SetColor(is_current ? SelectedFontColor : is_closed ? UnselectableFontColor : UnselectedFontColor);
    SetShown(SelectedArrow, is_current);
    if (Button) Button->SetInteractable(!is_current);
}

void TeamTab::SelectTeam() {
    if (CurrentTeam()) return;
    if (Unselectable()) return ToolTipManager::Instance()->Show("TOOLTIP_TEAM_NOT_FULL", this);
    ActiveTeam() = TeamIndex;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnTab);
}

void TeamTab::TryShowQuickplayTooltip() {
    if (ButtonLocation != Location::Collection || CurrentTeam() || HasGap()) return;
    ToolTipManager::Instance()->Show(Localise("TOOLTIP_QUICKPLAY_TEAM", Label()), this, {}, false);
}

// ---- For the story ----

void TeamPanelButton::Awake() {
    if (Text) Text->SetContent(Localise("LOC_TEAM_TAB", Label()));
    DataLayer::Instance()->RegisterDataTypeObserver<UserData>(this);
    TeamTab::Awake();
}

void TeamPanelButton::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    // Changes to the teams matter too, since filling or emptying a place can open or close a tab.
    if (e.Property == "active_team" || e.Property == "teams") UpdateUI();
}

const TeamData& TeamPanelButton::Teams() const {
    return DataLayer::Instance()->UserGameData->UserTeamData;
}
Property<int>& TeamPanelButton::ActiveTeam() const {
    return DataLayer::Instance()->UserGameData->active_team;
}

// ---- For the arena ----

void PvPTeamPanelButton::Awake() {
    DataLayer::Instance()->RegisterDataTypeObserver<UserPvPData>(this);
    TeamTab::Awake();
    UpdateNotification();
}

void PvPTeamPanelButton::UpdateNotification() {
    SetShown(TeamNotification, !DataLayer::Instance()->PvPData->IsTeamReady(TeamIndex));
}

void PvPTeamPanelButton::HandlePropertyChange(const PropertyChangedEventArgs<UserPvPData>& e) {
    if (e.Property == "active_team") UpdateUI();
    // The badge is checked for every property and not just for the active team, since it depends
    // on whether the team is ready.
    UpdateNotification();
}

const TeamData& PvPTeamPanelButton::Teams() const {
    return DataLayer::Instance()->PvPData->PvPTeamData;
}
Property<int>& PvPTeamPanelButton::ActiveTeam() const {
    return DataLayer::Instance()->PvPData->active_team;
}

// ---- A button that is on or off ----

void TeamButton::Set(bool active) {
    // The images are touched only on a change, so at the start they must already match IsActive.
    if (active == IsActive) return;
    IsActive = active;
    if (ActiveImage) ActiveImage->SetEnabled(active);
    if (InactiveImage) InactiveImage->SetEnabled(!active);
}

}  // namespace game
