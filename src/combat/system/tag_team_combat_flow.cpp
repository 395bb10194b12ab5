#include "combat/system/tag_team_combat_flow.h"

#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(TagTeamCombatFlow)

engine::Routine TagTeamCombatFlow::Initialise() {
    NOT_BUILT("battles");
    co_return;
}

void TagTeamCombatFlow::RunBattleSequence() {
    NOT_BUILT("battles");
}

engine::Routine TagTeamCombatFlow::RunBattleSequenceCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

void TagTeamCombatFlow::OnCombatFlowComplete() {
    NOT_BUILT("battles");
}

void TagTeamCombatFlow::CheckForSpecialActivation(bool interactable) {
    NOT_BUILT("battles");
}

engine::Routine TagTeamCombatFlow::PerformProtagnoistSpecial(std::function<void()> specialComplete) {
    NOT_BUILT("battles");
    co_return;
}

void TagTeamCombatFlow::HideAllTagTabs() {
    NOT_BUILT("battles");
}

void TagTeamCombatFlow::ShowAllTagTabs() {
    NOT_BUILT("battles");
}

void TagTeamCombatFlow::ShowPrimaryTagTabs() {
    NOT_BUILT("battles");
}

engine::Routine TagTeamCombatFlow::CheckTeamLoss(TeamBase* team) {
    NOT_BUILT("battles");
    co_return;
}

void TagTeamCombatFlow::ForceTeamLossCheck(TagTeam* team) {
    NOT_BUILT("battles");
}

engine::Routine TagTeamCombatFlow::StartNextRound() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeamCombatFlow::DisplayReviveScreen() {
    NOT_BUILT("battles");
    co_return;
}

void TagTeamCombatFlow::EndBattle() {
    NOT_BUILT("battles");
}

}  // namespace game
