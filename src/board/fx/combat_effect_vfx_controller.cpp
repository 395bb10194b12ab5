/*
 * Sends particles from a collected block to the acting team or the reward drawer. PlayProcessVFX
 * borrows a flight from the board's pool, gives it a destination, listens for arrivals, starts it,
 * and returns it once its particles have died. ParticleAttractor is the flight now borrowed, and
 * ParticleType names the pool it came from, so both must stay unchanged until the release. The
 * subclasses replace single steps: which type to request, how to prepare the flight, and how to
 * start it.
 */
#include "board/fx/combat_effect_vfx_controller.h"

#include "battle/battle_sound.h"
#include "board/core/drop_game_board.h"
#include "board/fx/block_transition.h"
#include "board/fx/elemental_data_table.h"
#include "board/match/acting_combatant.h"
#include "board/match/changing_blocks.h"
#include "board/system/drop_collection_system.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/particle_attractor.h"
#include "combat/hud/reward_drawer.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(CombatEffectVFXController)
REGISTER(HealBlockVFXController)
REGISTER(DangerZoneBlockVFXController)
REGISTER(ElementalBlockVFXController)
REGISTER(CurrencyBlockVFXController)

namespace {

// Null when there is no collection system; callers then go without a flight.
ProceduralAnimPool* Pool() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    return board ? board->AnimPool() : nullptr;
}

void Tint(engine::Particles& particles, const engine::ColorGradient& colours) {
    // An empty gradient means no colour was set, and the particles keep their own.
    if (!colours.colors.empty()) particles.colors = colours;
}

}  // namespace

// ---- The flight ----

engine::Routine CombatEffectVFXController::PlayProcessVFX(BoardCollectableBase* owningBlock) {
    // Checked before anything is borrowed, since without an acting team there would be no one to
    // fly to.
    if (!ActingTeam()) co_return;
    OwningCollectable = owningBlock;
    // Must come before GetParticleAttractor, which requests an object of this type.
    SetParticleType(owningBlock);
    GetParticleAttractor();
    if (!ParticleAttractor) co_return;
    SetDestination();
    BindEvents();
    Activate();
    // Each link is tested again in every frame, because ForceCleanUp or a new request may release
    // the flight during the wait.
    while (ParticleAttractor && ParticleAttractor->ParticleSource && ParticleAttractor->ParticleSource->IsAlive())
        co_await engine::NextFrame();
    ReleaseEvents();
    // The particles are dead or the flight is gone by now, so this routine has nothing left to
    // wait for.
    Start(ReleaseParticleAttractor(false));
}

bool CombatEffectVFXController::IsCollectionVFXActive() const {
    // Covers the clip, the borrowed flight, and sub-particles that are still about.
    return FXAnimationIsPlaying || ParticleAtractorActive ||
           (ParticleAttractor && ParticleAttractor->GetSubParticleCount() > 0);
}

// Stops listening at once, but lets living particles finish before the flight goes back to the
// pool. Particles that arrive meanwhile play no arrival effect.
void CombatEffectVFXController::ForceCleanUp() {
    if (!ParticleAttractor) return;
    ReleaseEvents();
    Start(ReleaseParticleAttractor(false));
}

void CombatEffectVFXController::SetParticleType(BoardCollectableBase*) {
    ParticleType = game::ParticleType::Elemental;
}

void CombatEffectVFXController::GetParticleAttractor() {
    // A flight left from an earlier call goes back first, or the assignment below would lose it.
    // With true the routine does not wait for its particles.
    if (ParticleAttractor) Start(ReleaseParticleAttractor(true));
    ProceduralAnimPool* pool = Pool();
    engine::Object* object = pool ? pool->RequestObject(ParticleType) : nullptr;
    if (!object) return;
    // Pooled objects may come from anywhere, so the flight is moved to this block first.
    object->SetPosition(GetObject()->Position());
    ParticleAttractor = object->GetInChildren<ParticleLerpAttractor>(true);
    if (!ParticleAttractor) return pool->ReleaseObject(ParticleType, object);  // nothing else would release it
    ParticleAtractorActive = true;
    if (OwningCollectable && OwningCollectable->CombatEffectReference)
        ParticleAttractor->CombatEffectType = OwningCollectable->CombatEffectReference->EffectType;
}

engine::Routine CombatEffectVFXController::ReleaseParticleAttractor(bool forceImmediate) {
    // A copy of its own, because the member may be cleared or replaced while this routine waits.
    const engine::Ref<ParticleLerpAttractor> flight = ParticleAttractor;
    if (!flight) co_return;
    while (!forceImmediate && flight && flight->ParticleSource && flight->ParticleSource->IsAlive())
        co_await engine::NextFrame();
    // Two releases can overlap: ForceCleanUp starts one, and PlayProcessVFX starts another when
    // its loop ends. The first to get here clears the member, and the second stops, so the object
    // is not returned twice.
    if (!flight || ParticleAttractor != flight) co_return;  // already released
    // Needs the member, so it must come before that is cleared below.
    ReleaseEvents();
    if (ProceduralAnimPool* pool = Pool()) pool->ReleaseObject(ParticleType, flight->GetObject());
    ParticleAtractorActive = false;
    ParticleAttractor = nullptr;
}

void CombatEffectVFXController::SetDestination() {
    // Without a team the flight keeps the destination it has.
    if (const TeamBase* team = ActingTeam()) ParticleAttractor->Destination = team->ParticleDestination;
}

void CombatEffectVFXController::BindEvents() {
    ParticleAttractor->ParticleAtDestinationEvent.Add(this, &CombatEffectVFXController::PlayArrivalVFX);
}

void CombatEffectVFXController::ReleaseEvents() {
    // The flight is reused by other blocks. A handler left on it would call this controller for
    // their particles too.
    if (ParticleAttractor) ParticleAttractor->ParticleAtDestinationEvent.RemoveAll(this);
}

void CombatEffectVFXController::Activate() {
    // Without a running combat nothing is started, and PlayProcessVFX goes on to release the
    // flight.
    if (!ParticleAttractor || !CombatSystemBase::CurrentFlow()) return;
    ParticleAttractor->Activate(nullptr);
    if (ParticleAttractor->ParticleSource) ParticleAttractor->ParticleSource->Play();
    PlayBattleSound(SoundEvent::OrbFly);
}

void CombatEffectVFXController::PlayArrivalVFX(ParticleLerpAttractor*,
                                               const ParticleLerpAttractor::ParticleLerpEventArgs&) {
    // The combatant is looked up on arrival, so the effect appears at whoever is acting then, even
    // if that has changed since the start.
    const CombatantBase* target = ActingCombatant();
    const CombatTagTab* tab = target ? target->TagTab.Get() : nullptr;
    if (tab && tab->ParticleArrivalEffect) tab->ParticleArrivalEffect->PlayArrivalVFX(ParticleType);
}

// ---- Coloured blocks ----

void ElementalBlockVFXController::GetParticleAttractor() {
    // The base version borrows the flight and sets its position; the rest only adds colours and
    // the match.
    CombatEffectVFXController::GetParticleAttractor();
    if (!ParticleAttractor || !OwningCollectable) return;
    const auto* changer = dynamic_cast<const ColourChangingOrb*>(OwningCollectable.Get());
    // An orb that changes colour is asked for its own BlockType, other blocks for their elemental
    // type.
    const BlockType type = changer ? changer->BlockType : OwningCollectable->ElementalType();
    SetVFXData(ParticleAttractor, type);
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    const TeamBase* players = flow ? flow->LeftTeam.Get() : nullptr;
    // True only if the current combatant of the left team has the block's element; a missing flow,
    // team or combatant gives false.
    ParticleAttractor->IsElementalMatch =
        players && players->CurrentCombatant &&
        UtilityMethods::GetElementFromBlockType(type) == players->CurrentCombatant->CombatantElement;
}

void ElementalBlockVFXController::SetVFXData(ParticleLerpAttractor* lerpAttractor, BlockType blockType) {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!lerpAttractor || !lerpAttractor->ParticleSource || !board || !board->GameBoardInstance) return;
    const ElementalDataTable* looks = board->GameBoardInstance->ElementalDataTable;
    const ElementData* look = looks ? looks->GetElementalData(blockType) : nullptr;
    if (!look) return;
    // The main particles get the trail colours, and the other particle systems among its children
    // the effect colours. The loop leaves out the main one, which would otherwise lose its trail
    // colours if it were listed too.
    Tint(*lerpAttractor->ParticleSource, look->CombatEffectTrailGradient);
    for (engine::Particles* part :
         lerpAttractor->ParticleSource->GetObject()->GetAllInChildren<engine::Particles>(true))
        if (part != lerpAttractor->ParticleSource) Tint(*part, look->CombatEffectColourGradient);
}

// ---- Currency ----

void CurrencyBlockVFXController::SetParticleType(BoardCollectableBase* owningBlock) {
    // Anything that is not hard currency counts as soft, and so does a missing block.
    const bool is_hard = owningBlock && owningBlock->ElementalType() == BlockType::HardCurrency;
    ParticleType = is_hard ? game::ParticleType::HardCurrency : game::ParticleType::SoftCurrency;
}

// Replaces the base version completely, because this flight must be of the reward kind and needs
// its amounts before it starts.
void CurrencyBlockVFXController::GetParticleAttractor() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    ProceduralAnimPool* pool = Pool();
    engine::Object* object = pool ? pool->RequestObject(ParticleType) : nullptr;
    IsSoftCurrency = ParticleType == game::ParticleType::SoftCurrency;
    RewardDrawerParticleLerpAttractor* flight = nullptr;
    if (object) {
        // Attached to this object, unlike the base flight, which is only moved to its position.
        object->SetParent(GetObject(), engine::Keep::Local);
        object->SetLocalPosition({});
        flight = object->GetInChildren<RewardDrawerParticleLerpAttractor>(true);
    }
    ParticleAttractor = nullptr;
    // An object without a reward flight, or with one that is still active, cannot be used and goes
    // straight back.
    if (object && (!flight || flight->Active))  // nothing else would release it
        return pool->ReleaseObject(ParticleType, object);
    if (!flight || !board) return;
    // The increment per block depends on the currency, which was settled above from ParticleType.
    flight->InitialiseRewardAmounts(5, float(IsSoftCurrency ? board->SCBlockIncrement : board->HCBlockIncrement));
    ParticleAttractor = flight;
    ParticleAtractorActive = true;
}

// Expects a borrowed flight: PlayProcessVFX returns before this call if there is none.
void CurrencyBlockVFXController::Activate() {
    if (RewardDrawer* drawer =
            CombatSystemBase::IsNull() ? nullptr : CombatSystemBase::Instance()->RewardsDrawer.Get()) {
        drawer->ShowRewardDrawer(2);
        // SetDestination has already run, so the drawer is the target only if the team gave none.
        if (!ParticleAttractor->Destination) ParticleAttractor->Destination = drawer->GetObject();
    }
    // Comes last, because the flight needs its destination before it starts.
    CombatEffectVFXController::Activate();
}

}  // namespace game
