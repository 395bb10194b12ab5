// The members of a team, and what they do together.

#include "combat/team/tag_team.h"

#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/system/combat_system_base.h"
#include "content/catalogue/items.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/monster_factory.h"
#include "engine/scene/template.h"

namespace game {

// Builds a team of creatures and takes it through the rounds of a battle. Each loaded creature
// passes through Admit, which puts it in RoundCombatants and, for round 0, also in Combatants, the
// list that the turn methods work on; LoadNextRoundCombatants later copies the first list over the
// second. Initialise has to load the team before it picks a fighter, because the front of
// Combatants becomes CurrentCombatant, and it sends everyone off before it brings that one on.
// ClearTeam empties only Combatants, while TearDown destroys the creatures in RoundCombatants.
engine::Routine TagTeam::Initialise() {
    if (Initialised) co_return;
    TeamAudioSource.SetGroup("Combat");
    co_await PopulateTeamAtRound(0);
    SetFirstCombatant();
    AnchorTeamMembers(RoundCombatants);
    ExitAllCombatants();
    EnterCurrentCombant();
    CreateTagTabs();
    Initialised = true;
}

// ---- Members ----

engine::Async<engine::Ref<TagTeamCombatant>> TagTeam::GenerateTeamMemberAsync(
    std::shared_ptr<MonsterData> monsterData) {
    if (!monsterData) co_return nullptr;
    // A reference turns null when its object is destroyed. The team holds one to itself so that
    // the code after the wait can tell whether it still exists.
    const engine::Ref<TagTeam> team = this;
    const engine::Ref<engine::Object> object =
        CombatantPrefab ? engine::Copy(CombatantPrefab, GetObject()) : engine::Object::Create("Combatant", GetObject());
    if (!object) co_return nullptr;
    const engine::Ref<TagTeamCombatant> member =
        object->Get<TagTeamCombatant>() ? object->Get<TagTeamCombatant>() : object->Add<TagTeamCombatant>();
    if (CombatantPrefab) {  // the battle has graphics
        const engine::Ref<engine::Object> model =
            co_await MonsterFactory::LoadMonsterModelForCombatAsync(monsterData, object);
        if (!team || !member) co_return nullptr;  // the battle was left meanwhile
        member->MonsterObject = model;
    }
    member->Team = this;
    member->SetRenderer();
    co_return member;
}

// Finishes only when the member is in the lists, whereas AddTeamMember starts the loading and
// doesn't wait for it. A caller that goes on to use the complete team has to await this one.
engine::Async<> TagTeam::AddTeamMemberAsync(std::shared_ptr<MonsterData> monsterData, int roundIndex, bool playerTeam) {
    const engine::Ref<TagTeamCombatant> member = co_await GenerateTeamMemberAsync(monsterData);
    if (!member) co_return;
    if (roundIndex > 0) member->ShowModel(false);  // until it comes onto the field
    Admit(member, monsterData, roundIndex, playerTeam);
}

// If the creature can't be made, the callback isn't called, so a caller can't count on it to learn
// that loading has ended.
engine::Routine TagTeam::GenerateTeamMember(std::shared_ptr<MonsterData> monsterData,
                                            std::function<void(TagTeamCombatant*)> callback) {
    if (const engine::Ref<TagTeamCombatant> member = co_await GenerateTeamMemberAsync(monsterData)) callback(member);
}

engine::Routine TagTeam::AddTeamMember(std::shared_ptr<MonsterData> MonsterData, int RoundIndex, bool PlayerTeam) {
    if (!MonsterData) co_return;
    Start(GenerateTeamMember(MonsterData, [this, MonsterData, RoundIndex, PlayerTeam](TagTeamCombatant* member) {
        Admit(member, MonsterData, RoundIndex, PlayerTeam);
    }));
}

// Hides the turn indicator: until another creature takes over, it is nobody's turn.
void TagTeam::TeamMemberDied(CombatantBase* Combatant) {
    // Only the death of the creature on the field hides the indicator; that of a waiting member
    // leaves the turn as it is.
    if (Combatant->InBattle && !CombatSystemBase::IsNull() && CombatSystemBase::Instance()->TurnIndicator)
        CombatSystemBase::Instance()->TurnIndicator->Vanish();
}

void TagTeam::Admit(TagTeamCombatant* member, const std::shared_ptr<MonsterData>& monster, int round, bool is_players) {
    member->CombatantDeathEvent.Add(this, &TagTeam::TeamMemberDied);
    member->PlayerTeam = is_players;
    member->InitialiseCombatant(monster, Orientation);
    member->ShowSpecialMeter = true;
    RoundCombatants.emplace_back(member);
    // A member for round 0 can fight at once. One for round 2, say, stays in RoundCombatants alone
    // until LoadNextRoundCombatants runs.
    if (round == 0) Combatants.emplace_back(member);
}

// Sorts the members by `place`, because their models finish loading in any order.
void TagTeam::SortMembers(const std::function<int(const MonsterData&)>& place) {
    // Both lists get the same order. The member with the lowest place comes to the front, and so
    // becomes the leader and the first fighter.
    for (auto* members : {&RoundCombatants, &Combatants}) {
        // Has to come before the sort, which dereferences every member to find its place.
        std::erase(*members, nullptr);  // members are destroyed if the battle is left while they load
        std::ranges::stable_sort(*members, {},
                                 [&](const engine::Ref<CombatantBase>& member) { return place(*member->MonsterData); });
    }
}

// ClearTeam undoes both steps for the members that are still in Combatants.
void TagTeam::Welcome() {
    for (const engine::Ref<CombatantBase>& member : Combatants) {
        member->CombatantHitEvent.Add(this, &TagTeam::HandleCombatantHit);
        member->InCurrentTeam = true;
    }
}

// The round number is ignored: everything in RoundCombatants joins. TearDown must therefore have
// emptied that list before the members of a new round are loaded, or the earlier ones would join
// again.
void TagTeam::LoadNextRoundCombatants(int) {
    Combatants = RoundCombatants;
    Welcome();
    if (!Combatants.empty()) Combatants.front()->EnterCombat();
    SetFirstCombatant();
    CreateTagTabs();
}

// InBattle has to be set for the fighter, because its hit and victory animations are skipped
// without it. An empty team keeps its former CurrentCombatant.
void TagTeam::SetFirstCombatant() {
    if (Combatants.empty()) return;
    CurrentCombatant = Combatants.front();
    CurrentCombatant->InBattle = true;
    AssignTagTabToCombatant(PrimaryTagTab, CurrentCombatant);
}

void TagTeam::AnchorTeamMembers(std::vector<engine::Ref<CombatantBase>> CombatantsToAnchor) {
    for (const engine::Ref<CombatantBase>& member : CombatantsToAnchor)
        AnchorCombatant(dynamic_cast<TagTeamCombatant*>(member.Get()));
}

void TagTeam::AnchorCombatant(TagTeamCombatant* combatant) {
    if (!combatant) return;
    combatant->GetObject()->SetParent(GetObject(), engine::Keep::Local);
    // All members stand on the same spot, the origin of the team.
    combatant->GetObject()->SetLocalPosition({});
    combatant->SetOrientation(Orientation);
    // SetFirstCombatant has to run earlier, or the first fighter would be sent off here too.
    if (combatant != CurrentCombatant) combatant->ExitCombat();
}

// This includes the current fighter, so EnterCurrentCombant has to follow.
void TagTeam::ExitAllCombatants() {
    for (const engine::Ref<CombatantBase>& member : RoundCombatants)
        if (member) member->ExitCombat();
}

void TagTeam::EnterCurrentCombant() {
    if (CurrentCombatant) CurrentCombatant->EnterCombat();
}

void TagTeam::AddAbilities(EffectType of_friendling) {
    if (Combatants.empty() || !Combatants.front()) return;
    CombatEffectResolver::EffectsOf ours(this);
    CombatEffectResolver& resolver = *CombatEffectResolver::Instance();
    // The leader is whoever is in front, so the members must be in their final order by now. Only
    // the leader's ability is added, but the runes of all members count.
    const MonsterData& leader = *Combatants.front()->MonsterData;
    const int grade = int(*leader.Grade);
    resolver.AddCombatEffect(leader.AbilityCombatEffect, grade, 1,
                             MonsterUpgradeDataTable::Instance()->GetMaxAbilitesForGrade(leader.Grade));
    resolver.AddCombatEffect(of_friendling, grade, 1, -1);
    for (const engine::Ref<CombatantBase>& member : Combatants) {
        ours.ComeFrom(member);
        for (const ContentRuneData* rune : member->MonsterData->Runes())
            if (rune && rune->AddEffectAtCombatStart)
                resolver.AddCombatEffect(rune->_EffectType, int(rune->Rarity), 1, -1);
    }
}

// ---- In a turn ----

engine::Routine TagTeam::PreparationCoroutine() {
    for (const engine::Ref<CombatantBase>& member : Combatants)
        if (member) member->ResetModifiers();
    co_await engine::NextFrame();
}

engine::Routine TagTeam::AttackCoroutine() {
    if (!CurrentCombatant) co_return;
    // The handle is kept in AttackRoutine because KOCoroutine watches it: a member doesn't start
    // to fall while its own team is still attacking.
    AttackRoutine = CurrentCombatant->Start(CurrentCombatant->AttackCoroutine());
    while (AttackRoutine) co_await engine::NextFrame();
    AttackRoutine = {};
}

int TagTeam::GetActiveCombatantCount() const {
    return int(std::ranges::count_if(Combatants, [](const engine::Ref<CombatantBase>& member) {
        // A falling member counts until its animation ends. With three members, one on the ground
        // and one just falling, the result is 2.
        return member && (!member->IsKnockedOut() || member->IsGoingKO);
    }));
}

void TagTeam::KillAll() {
    for (const engine::Ref<CombatantBase>& member : Combatants)
        if (member) member->SetCurrentHealth(0);
}

void TagTeam::PlayCombatSound(std::shared_ptr<engine::SoundClip> sound) {
    if (!sound) return;
    TeamAudioSource.SetClip(std::move(sound));
    TeamAudioSource.Play();
}

void TagTeam::MuteAllSounds(bool Mute) {
    TeamAudioSource.SetVolume(Mute ? 0 : 1);
}

// ---- The end of a round ----

void TagTeam::RemoveTeamMember(CombatantBase* Combatant) {
    // Null is a valid argument, which removes the empty references from the list.
    std::erase_if(Combatants, [&](const engine::Ref<CombatantBase>& member) { return member == Combatant; });
    if (!Combatant) return;
    // The current fighter's tab is PrimaryTagTab, which SetFirstCombatant hands to the next
    // fighter, so it must survive.
    if (Combatant->TagTab && Combatant != CurrentCombatant) Combatant->TagTab->GetObject()->Destroy();
    // The creature is only hidden. It stays in RoundCombatants, through which TearDown unloads its
    // model later.
    if (auto* member = dynamic_cast<TagTeamCombatant*>(Combatant)) member->ShowModel(false);
}

void TagTeam::ClearTeam() {
    // A copy, because RemoveTeamMember erases from Combatants during the loop.
    const std::vector<engine::Ref<CombatantBase>> members = Combatants;
    for (const engine::Ref<CombatantBase>& member : members) {
        if (member) {
            member->CombatantHitEvent.Remove(this, &TagTeam::HandleCombatantHit);
            member->InCurrentTeam = false;
        }
        RemoveTeamMember(member);
    }
}

void TagTeam::TearDown() {
    // Goes through RoundCombatants because it still holds the members that RemoveTeamMember has
    // taken out of Combatants.
    for (const engine::Ref<CombatantBase>& member : RoundCombatants) {
        if (!member) continue;
        if (auto* combatant = dynamic_cast<TagTeamCombatant*>(member.Get()); combatant && combatant->MonsterObject)
            MonsterFactory::Instance()->UnloadMonsterModel(combatant->MonsterObject, true);
        member->GetObject()->Destroy();
    }
    RoundCombatants.clear();
}

}  // namespace game
