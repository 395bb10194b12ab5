/*
 * Draws a team's button and changes the active team when it is tapped. The active team lives in
 * UserPvPData, which the buttons observe: SelectTeam writes it there, and HandlePropertyChange
 * redraws them. Whether a team with gaps may be chosen depends on the button's location. The small
 * tile for a team's member is filled here too.
 */
#include "arena/pvp_team_panel_button.h"

#include <algorithm>

#include "content/localisation/localise.h"
#include "data/layer/data_layer.h"
#include "data/records/user_pvp_data.h"
#include "engine/base/contains.h"
#include "engine/scene/reference.h"
#include "monsters/monster_data.h"
#include "ui/creature_tile.h"
#include "ui/frame/tool_tip_manager.h"
#include "ui/optional_parts.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(PvPTeamPanelButton)
REGISTER(ArenaTeamMonster)

namespace {

constexpr const char* kTeamLabels[] = {"A", "B", "C"};

bool HasGap(int team) {
    const UserTeamData* members = DataLayer::Instance()->PvPData->PvPTeamData.GetTeamData(team);
    // A member of -1 is an empty place. A team without any data is not reported as having a gap.
    return members && engine::Contains(members->Members, -1);
}

}  // namespace

void PvPTeamPanelButton::Awake() {
    if (!ImageComponent) ImageComponent = Get<engine::Image>();
    DataLayer::Instance()->RegisterDataTypeObserver<UserPvPData>(this);
    // The observer only hears of later changes, so the first state is drawn here.
    UpdateUI();
    UpdateNotification();
}

bool PvPTeamPanelButton::Unselectable() const {
    // In the collection, a team with gaps can still be opened, since that is where it gets filled.
    return ButtonLocation == Location::BattleSelect && HasGap(TeamIndex);
}
bool PvPTeamPanelButton::CurrentTeam() const {
    return DataLayer::Instance()->PvPData->active_team == TeamIndex;
}

void PvPTeamPanelButton::UpdateUI() {
    // Being current comes first: the active team looks selected even if it has a gap.
    const bool is_current = CurrentTeam(), is_closed = !is_current && Unselectable();
    SetPicture(ImageComponent, is_current ? SelectedSprite : is_closed ? UnselectableSprite : UnselectedSprite);
    if (Text) Text->SetColor(is_current ? SelectedFontColor : is_closed ? UnselectableFontColor : UnselectedFontColor);
    SetShown(SelectedArrow, is_current);
    // A team with gaps stays tappable, so that SelectTeam can explain why it can't be chosen.
    if (Button) Button->SetInteractable(!is_current);
}

void PvPTeamPanelButton::UpdateNotification() {
    SetShown(TeamNotification, !DataLayer::Instance()->PvPData->IsTeamReady(TeamIndex));
}

void PvPTeamPanelButton::SelectTeam() {
    if (CurrentTeam()) return;
    if (Unselectable()) {
        ToolTipManager::Instance()->Show("TOOLTIP_TEAM_NOT_FULL", this);
        return;
    }
    DataLayer::Instance()->PvPData->active_team = TeamIndex;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnTab);
}

void PvPTeamPanelButton::TryShowQuickplayTooltip() {
    if (ButtonLocation != Location::Collection || CurrentTeam() || HasGap(TeamIndex)) return;
    // The index is limited to the three labels: -1 would give A and 5 would give C.
    const std::string words = Localise("TOOLTIP_QUICKPLAY_TEAM", kTeamLabels[std::clamp(TeamIndex, 0, 2)]);
    ToolTipManager::Instance()->Show(words, this, {}, false);
}

void PvPTeamPanelButton::HandlePropertyChange(const PropertyChangedEventArgs<UserPvPData>& e) {
    if (e.Property == "active_team") UpdateUI();
    // Runs for every property, because a team can become ready or lose a member without a change
    // of the active team.
    UpdateNotification();
}

void ArenaTeamMonster::ShowMonster(const MonsterData& monster, bool hideElement) {
    Tile->Show(monster);
    // Set in both directions, because a tile may be used again after its element was hidden.
    SetShown(engine::Ref<engine::Object>(Tile->GetObject()->Child("Element")), !hideElement);
    SetShown(Crown, true);
}
void ArenaTeamMonster::ShowNobody() {
    Tile->ShowEmpty();
    SetShown(Crown, false);
}

}  // namespace game
