// The members of a team, and what they do together.

#include "combat/team/tag_team.h"

#include "combat/hud/combat_tag_tab.h"
#include "engine/scene/template.h"
#include "monsters/monster_data.h"
#include "monsters/monster_factory.h"

namespace game {

engine::Routine TagTeam::Initialise() {
    if (Initialised) co_return;
    co_await PopulateTeamAtRound(0);
    SetFirstCombatant();
    AnchorTeamMembers(RoundCombatants);
    ExitAllCombatants();
    EnterCurrentCombant();
    CreateTagTabs();
    Initialised = true;
}

engine::Routine TagTeam::AddTeamMember(std::shared_ptr<MonsterData> MonsterData, int RoundIndex, bool PlayerTeam) {
    if (!MonsterData) co_return;
    const engine::Ref<engine::Object> object =
        CombatantPrefab ? engine::Copy(CombatantPrefab, GetObject()) : engine::Object::Create("Combatant", GetObject());
    if (!object) co_return;
    TagTeamCombatant* member = object->Get<TagTeamCombatant>();
    if (!member) member = object->Add<TagTeamCombatant>();
    if (CombatantPrefab) {  // there is something to see
        const engine::Ref<engine::Object> model =
            co_await MonsterFactory::LoadMonsterModelForCombatAsync(MonsterData, object);
        if (!object) co_return;
        member->MonsterObject = model;
    }
    member->Team = this;
    member->SetRenderer();
    if (RoundIndex > 0) member->ShowModel(false);
    member->CombatantDeathEvent.Add(this, [this](CombatantBase* fallen) { TeamMemberDied(fallen); });
    member->PlayerTeam = PlayerTeam;
    member->InitialiseCombatant(MonsterData, Orientation);
    member->ShowSpecialMeter = true;
    RoundCombatants.emplace_back(member);
    if (RoundIndex == 0) Combatants.emplace_back(member);
}

// They come in the order in which their models do.
void TagTeam::SortMembers(const std::function<int(const MonsterData&)>& place) {
    const auto by_place = [&](const engine::Ref<CombatantBase>& one) { return place(*one->MonsterData); };
    std::ranges::stable_sort(RoundCombatants, {}, by_place);
    std::ranges::stable_sort(Combatants, {}, by_place);
}

void TagTeam::SetFirstCombatant() {
    if (Combatants.empty()) return;
    CurrentCombatant = Combatants.front();
    CurrentCombatant->InBattle = true;
    AssignTagTabToCombatant(PrimaryTagTab, CurrentCombatant);
}

void TagTeam::AnchorTeamMembers(std::vector<engine::Ref<CombatantBase>> CombatantsToAnchor) {
    for (const engine::Ref<CombatantBase>& member : CombatantsToAnchor) {
        if (!member) continue;
        member->GetObject()->SetParent(GetObject(), engine::Keep::Local);
        member->GetObject()->SetLocalPosition({});
        member->SetOrientation(Orientation);
        if (member != CurrentCombatant) member->ExitCombat();
    }
}

void TagTeam::ExitAllCombatants() {
    for (const engine::Ref<CombatantBase>& member : RoundCombatants)
        if (member) member->ExitCombat();
}

void TagTeam::EnterCurrentCombant() {
    if (CurrentCombatant) CurrentCombatant->EnterCombat();
}

// ---- In a turn ----

engine::Routine TagTeam::PreparationCoroutine() {
    for (const engine::Ref<CombatantBase>& member : Combatants)
        if (member) member->ResetModifiers();
    co_await engine::NextFrame();
}

engine::Routine TagTeam::AttackCoroutine() {
    if (!CurrentCombatant) co_return;
    AttackRoutine = CurrentCombatant->Start(CurrentCombatant->AttackCoroutine());
    while (AttackRoutine) co_await engine::NextFrame();
    AttackRoutine = {};
}

int TagTeam::GetActiveCombatantCount() const {
    return int(std::ranges::count_if(Combatants, [](const engine::Ref<CombatantBase>& member) {
        return member && (!member->IsKnockedOut() || member->IsGoingKO);
    }));
}

void TagTeam::KillAll() {
    for (const engine::Ref<CombatantBase>& member : Combatants)
        if (member) member->SetCurrentHealth(0);
}

// ---- The end of a round ----

void TagTeam::RemoveTeamMember(CombatantBase* Combatant) {
    std::erase_if(Combatants, [&](const engine::Ref<CombatantBase>& member) { return member == Combatant; });
    if (!Combatant) return;
    if (Combatant->TagTab && Combatant != CurrentCombatant) Combatant->TagTab->GetObject()->Destroy();
    if (auto* member = dynamic_cast<TagTeamCombatant*>(Combatant)) member->ShowModel(false);
}

void TagTeam::ClearTeam() {
    const std::vector<engine::Ref<CombatantBase>> members = Combatants;
    for (const engine::Ref<CombatantBase>& member : members) RemoveTeamMember(member);
}

void TagTeam::TearDown() {
    for (const engine::Ref<CombatantBase>& member : RoundCombatants) {
        if (!member) continue;
        if (auto* one = dynamic_cast<TagTeamCombatant*>(member.Get()); one && one->MonsterObject)
            MonsterFactory::Instance()->UnloadMonsterModel(one->MonsterObject, true);
        member->GetObject()->Destroy();
    }
    RoundCombatants.clear();
}

}  // namespace game
