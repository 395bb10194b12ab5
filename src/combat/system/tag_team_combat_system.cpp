#include "combat/system/tag_team_combat_system.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

void TagTeamCombatSystem::AddBoardEvent(BoardEvent type, int count) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::TrackDamageDealt(int value) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::SpecialActivated() {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::OnSpecialAction() {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::ShowUIAfterSpecial() {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::HideUIForSpecial() {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::ProtagonistSpecial() {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::ForceSpecialAmount(float percentage, const std::vector<int>& indices) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::ForceDamageAmount(float damage, const std::vector<int>& indices) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::TriggerConsumable(unsigned pid) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::SetConsumablesEnabled(bool enabled) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::TryEndBattle() {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::SetAutoPlayToggleEnabled(bool enabled) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::SetSpeedToggleEnabled(bool enabled) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::AutoplayInteractable(bool interactable) {
    NOT_BUILT("battles");
}

engine::Routine TagTeamCombatSystem::PlayBannerExit() {
    NOT_BUILT("battles");
    co_return;
}

void TagTeamCombatSystem::TearDownTeams() {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::SendDefeatMessage() {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::ReviveDecision(bool revive) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::PlayerProcessStarted(CollectionSystemBase* sender, const CollectionEventArgs& args) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::PlayerProcessComplete(CollectionSystemBase* sender, const CollectionEventArgs& args) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::PlayerProcessCancelled(CollectionSystemBase* sender, const CollectionEventArgs& args) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::OpponentProcessComplete(CollectionSystemBase* sender, const CollectionEventArgs& args) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::PostOpponentCollectionSpawnComplete(CollectionSystemBase* sender,
                                                              const CollectionEventArgs& args) {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::HandleCustomCollectionEvent(CollectionSystemBase* sender, const CollectionEventArgs& args) {
    NOT_BUILT("battles");
}

engine::Routine TagTeamCombatSystem::Initialise(std::shared_ptr<BattleTableEntry> battleEntry,
                                                std::optional<FriendlingOptionData> friendlingOption) {
    NOT_BUILT("battles");
    co_return;
}

bool TagTeamCombatSystem::SetNextRound() {
    NOT_BUILT("battles");
    return {};
}

void TagTeamCombatSystem::EndBattle() {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::TearDownMonsters() {
    NOT_BUILT("battles");
}

void TagTeamCombatSystem::SendBattleResults() {
    NOT_BUILT("battles");
}

engine::Routine TagTeamCombatSystem::PrepareForSpecial(SpecialType specialType) {
    NOT_BUILT("battles");
    co_return;
}

void TagTeamCombatSystem::ReturnFromSpecial() {
    NOT_BUILT("battles");
}

engine::Object* TagTeamCombatSystem::GetLeftAnchor() const {
    NOT_BUILT("battles");
    return {};
}

engine::Object* TagTeamCombatSystem::GetRightAnchor() const {
    NOT_BUILT("battles");
    return {};
}

}  // namespace game
