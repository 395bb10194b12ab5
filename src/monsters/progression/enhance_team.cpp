// The parts of EnhanceSystem apart from levels: the creature's lock, its team, the ways to other screens, and drafts.

#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/lookup.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/ui/deliberate.h"
#include "frame/nav_bar_view.h"
#include "map/map_manager.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/progression/enhance_content.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/upgrade/upgrade_system.h"
#include "monsters/view/monster_info_panel.h"
#include "navigation/state_components.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "ui/popups/information_pop_up.h"
#include "ui/zx_audio_manager.h"

namespace game {

// ---- Lock ----

void EnhanceSystem::ToggleLock() {
    // The lock changes on the client at once, while the server hears of it only after
    // kTimeToThinkAgain. If an unlocked creature is tapped twice before the first delayed call,
    // IsLocked goes false, true, false; SendLock then finds it equal to InitialLockState and sends
    // nothing.
    if (!TargetMonster || engine::Input::IsDoubleTap()) return;
    CheckLockChange = true;
    ChangeLockState = !TargetMonster->InitData->IsLocked;
    TargetMonster->InitData->IsLocked = ChangeLockState;
    // A common stem for two keys, such as INFO_MONSTER_LOCKED_H for the heading and
    // INFO_MONSTER_LOCKED_B for the body. The body goes through Localise here because it takes the
    // creature's name.
    const std::string text = ChangeLockState ? "INFO_MONSTER_LOCKED_" : "INFO_MONSTER_UNLOCKED_";
    InformationPopUp::ShowInfoPopUp(text + "H", Localise(text + "B", TargetMonsterContent->InterfaceName),
                                    InformationType::Neutral);
    ZXAudioManager::PlayOneShot(ChangeLockState ? SoundEvent::IconUp : SoundEvent::IconDown);
    UpdateLock();
    InvokeLater(MonsterInfoPanel::kTimeToThinkAgain, [this] { SendLock(); });
}

void EnhanceSystem::UpdateLock() {
    if (!ContentComponent || !ContentComponent->LockImage) return;
    const bool has_lock = TargetMonster && TargetMonster->InitData->mid != 0;  // the first creature can't be given up
    SetShown(ContentComponent->LockButton, has_lock);
    SetShown(ContentComponent->LockImage, has_lock);
    if (has_lock)
        SetPicture(ContentComponent->LockImage, TargetMonster->InitData->IsLocked ? ContentComponent->LockedSprite
                                                                                  : ContentComponent->UnlockedSprite);
}

// Tells the server of a changed lock, unless the player has changed it back.
void EnhanceSystem::SendLock() {
    // This reads TargetMonster when it runs, not when the tap came. InitialLockState must
    // therefore belong to the same creature: a change of target needs SendLock before it and
    // RememberLock after it.
    if (!TargetMonster || !CheckLockChange || TargetMonster->InitData->IsLocked == InitialLockState) return;
    Dispatcher::Send(MLockMonster::CMsg{.UserID = OrvaneAccounts::UserID(),
                                        .MonsterID = TargetMonster->MUID,
                                        .LockedState = TargetMonster->InitData->IsLocked});
    // The state just sent becomes the new baseline without waiting for a reply, so a second
    // delayed call from an earlier tap returns at CheckLockChange.
    RememberLock();
}

// Remembers the lock that the server knows now, so that SendLock can tell whether the player has changed it.
void EnhanceSystem::RememberLock() {
    InitialLockState = ChangeLockState = TargetMonster && TargetMonster->InitData->IsLocked;
    CheckLockChange = false;
}

// ---- The team of the previous screen ----

TeamData* EnhanceSystem::SourceTeams() const {
    // The result points into the live records, so a swap made through it changes the player's real
    // team. A null result means that the previous screen has no team to step through. The battle
    // flag is tested before the PvP screen, and so wins over it.
    const State::Type previous = StateManager::PreviousState();
    if (previous == State::MonsterCollection() || previous == State::Upgrade() || previous == State::BattleSelect() ||
        comes_from_battle_)
        return &UtilityMethods::User()->UserTeamData;
    return previous == State::TeamBuildingPvP() ? &DataLayer::Instance()->PvPData->PvPTeamData : nullptr;
}

void EnhanceSystem::UpdateMonsterButtons() {
    const TeamData* teams = SourceTeams();
    if (!ContentComponent || !TargetMonster) return;
    EnhanceContent& content = *ContentComponent;
    // Without a team there is neither a leader nor a neighbour, so all four buttons go.
    if (!teams) {
        for (const auto& button :
             {content.SetLeaderButton, content.IsLeaderButton, content.NextMonsterButton, content.PrevMonsterButton})
            SetShown(button, false);
        return;
    }
    const int muid = TargetMonster->MUID, current = teams->CurrentTeamIndex;
    // -1 means that the leader isn't known yet. It is read from place 0 once and then kept, until
    // SwitchLeaders sets it back to -1.
    if (CurrentLeaderMUID == -1) CurrentLeaderMUID = teams->GetTeamMember(current, 0);
    // Creatures below Rare can't lead. If one stands at place 0 all the same, neither leader
    // button is shown for it.
    const bool can_lead = TargetMonster->Rarity >= ContentRarity::Rare, leads = muid == CurrentLeaderMUID;
    SetShown(content.SetLeaderButton, can_lead && !leads && teams->MonsterInTeam(muid, current));
    SetShown(content.IsLeaderButton, can_lead && leads);
    SetShown(content.NextMonsterButton, teams->NextMonsterInTeam(muid, current) != -1);
    SetShown(content.PrevMonsterButton, teams->PrevMonsterInTeam(muid, current) != -1);
}

// Only the sign of the argument counts: 1 and 5 both move one creature on, while 0 and -1 both
// move one back. At the end of the team, or if the collection doesn't have the creature, the
// target stays as it is.
void EnhanceSystem::Step(int by) {
    const TeamData* teams = SourceTeams();
    if (!teams || !TargetMonster) return;
    const int muid = TargetMonster->MUID, current = teams->CurrentTeamIndex;
    const int next = by > 0 ? teams->NextMonsterInTeam(muid, current) : teams->PrevMonsterInTeam(muid, current);
    if (const auto monster = next == -1 ? nullptr : MonsterCollection::Instance()->GetMonsterData(next))
        SetTargetMonster(monster, true);
}

void EnhanceSystem::TeamLeaderButtonPressed() {
    if (!TargetMonster || !ContentComponent) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    // SwitchLeaders takes the choice from this field, so it must be set first. The two buttons are
    // switched by hand below, since UpdateMonsterButtons isn't called here.
    CurrentLeaderMUID = TargetMonster->MUID;
    SetShown(ContentComponent->SetLeaderButton, false);
    SetShown(ContentComponent->IsLeaderButton, true);
    InformationPopUp::ShowInfoPopUp("LOC_LEADER_SET_H",
                                    Localise("LOC_LEADER_SET_B", TargetMonsterContent->InterfaceName),
                                    InformationType::Neutral, false);
    SwitchLeaders();
}

// Moves the leader that the player has chosen to the first place of the team.
void EnhanceSystem::SwitchLeaders() {
    TeamData& teams = StateManager::PreviousState() == State::TeamBuildingPvP()
                          ? static_cast<TeamData&>(DataLayer::Instance()->PvPData->PvPTeamData)
                          : UtilityMethods::User()->UserTeamData;
    const int place =
        CurrentLeaderMUID == -1 ? -1 : teams.MonsterIndexInTeam(CurrentLeaderMUID, teams.CurrentTeamIndex);
    // Place 0 already leads, and -1 stands for no choice or a creature outside the team, so only
    // higher places are swapped. In a team A, B, C with C chosen, place is 2, and A and C change
    // places while B stays.
    if (place > 0) teams.SwapMonstersInCurrentTeam(0, place);
    // With the choice cleared, the next UpdateMonsterButtons reads the leader from the team again,
    // and a second call here does nothing.
    CurrentLeaderMUID = -1;
}

// ---- Other screens ----

void EnhanceSystem::UpgradePressed() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    // The target is handed over before the change of state, so that the upgrade screen has it when
    // it opens. GotoTokensPressed keeps the same order with its map node.
    UpgradeSystem::Instance()->SetTargetMonster(TargetMonster);
    StateManager::ChangeState<State::Upgrade>();
}

void EnhanceSystem::GotoTokensPressed() {
    MapManager::Instance()->SetTargetNode(ResourceNodeID, true);
    StateManager::ChangeState<State::Map>();
}

void EnhanceSystem::ShowMonsterInfo() {
    MonsterInfoPanel* panel = GlobalMonsterInfo::Panel();
    if (!panel || !TargetMonster) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    SendLock();  // the panel has a lock button, too, and sends its own changes
    // The old handler is removed first; otherwise each opening of the panel would add one more
    // call of LeaveMonsterInfo.
    panel->Hidden.RemoveAll(this);
    panel->Hidden.Add(this, &EnhanceSystem::LeaveMonsterInfo);
    panel->Show(TargetMonster, MonsterInfoPanel::InfoState::MonsterCollection, InfoRuneSlot::SlotMode::OwnedMonster,
                false, nullptr);
}

// The panel may have changed the lock and sent it already. Taking the present state as the
// baseline keeps SendLock from sending the same change twice.
void EnhanceSystem::LeaveMonsterInfo() {
    RememberLock();
    UpdateLock();
}

// The wildcard stones belong to no single element, so they use ElementType::All; otherwise the
// creature's own element completes the key. The tooltip is placed at the count it explains, and is
// left out if the screen has no such count.
void EnhanceSystem::ShowManaStoneToolTip(bool wildcard) {
    if (!ContentComponent || !TargetMonsterContent) return;
    const auto& at = wildcard ? ContentComponent->WildcardManaStoneCount : ContentComponent->ManaStoneCount;
    const ElementType element = wildcard ? ElementType::All : TargetMonsterContent->Element;
    if (at)
        ToolTipManager::Instance()->Show("TOOLTIP_MANASTONE_" + engine::ToUpper(engine::EnumName(element)), at.Get());
}

// ---- Drafts and donations ----

void EnhanceSystem::SetDraftTargets(int level, MonsterGrade grade) {
    TargetLevel = level;
    TargetGrade = grade;
}

void EnhanceSystem::CheckDraftEnhanceTargets() {
    if (!TargetMonster) return;
    // Unset and -1 stand for no target, and either target is enough alone. The comparison is for
    // equality: a target level of 10 is met at level 10, but not at 9 or 11.
    const bool is_ready = (TargetGrade != MonsterGrade::Unset && TargetGrade == *TargetMonster->Grade) ||
                          (TargetLevel != -1 && TargetLevel == *TargetMonster->Level);
    if (is_ready && NavBarView::Instance()->BackStateChanger) NavBarView::Instance()->BackStateChanger->ChangeState();
}

// Adds up the token costs of the grades below the present one and pays back a share. With grd 2,
// costs of 20 and 50 for grades 0 and 1, and a TokenDonationPercentage of 0.5, that is 0.5 * 70 =
// 35. The setting is a plain factor, not a number out of 100.
int EnhanceSystem::GetMonsterTokenDonationRewardValue(const MonsterInitData& m) {
    const ContentMonsterData* species = m.Content();
    if (!species) return 0;
    int tokens = 0;
    for (int grade = 0; grade < m.grd; ++grade)
        tokens += MonsterUpgradeDataTable::Instance()->GetUpgradeTokenCost(species->Rarity, MonsterGrade(grade));
    // A creature at grade 0 has a sum of 0, but still brings 1 token. Only an unknown species
    // gives 0, by the early return above.
    return std::max(1, engine::ToInt(Global::GConfig->TokenDonationPercentage * float(tokens)));
}

}  // namespace game
