/*
 * Sends a pooled object from the board to the creature whose turn it is, with a sound at the start
 * and, for elemental and healing blocks, another on arrival. Fly does the shared part and leaves
 * DestinationTransform set only if there was an object and a target, which the callers test before
 * they play the second sound.
 */
#include "board/fx/block_flights.h"

#include "battle/battle_sound.h"
#include "board/core/drop_block.h"
#include "board/match/acting_combatant.h"
#include "board/system/drop_collection_system.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(ElementalBlockCEPA)
REGISTER(HealthBlockCEPA)
REGISTER(DangerBlockCEPA)

engine::Routine BlockFlightCEPA::Fly(ParticleType type) {
    DestinationTransform = nullptr;  // stays null if the pool is empty: then no sound of an arrival is played
    GetAnimatedObject(type);
    if (!AnimatedObject) co_return;
    const CombatantBase* target = ActingCombatant();
    DestinationTransform = target ? target->GetObject() : nullptr;
    PlayBattleSound(SoundEvent::OrbFly);
    co_await LerpToDestination();
    ReleaseAnimatedObject(type);
}

engine::Routine ElementalBlockCEPA::PlayPreModiferAppicationAnimation() {
    co_await Fly(ParticleType::Elemental);
    const CombatantBase* target = ActingCombatant();
    // An invalid effect never fits, even if OrbOf were to return the same value for the creature's
    // element.
    const bool fits = target && EffectType != EffectType::Invalid && EffectType == OrbOf(target->CombatantElement);
    if (DestinationTransform) PlayBattleSound(fits ? SoundEvent::CollectOrbX : SoundEvent::CollectOrb);
}

void ElementalBlockCEPA::GetAnimatedObject(ParticleType) {
    // Lets go of an object from an earlier flight before the pointer is overwritten below.
    ReleaseAnimatedObject(ParticleType::Elemental);
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    ProceduralAnimPool* pool = board ? board->AnimPool() : nullptr;
    if (!pool) return;
    AnimatedObject = pool->RequestElementalCEPAObect(ElementType, EffectType);
    if (!AnimatedObject) return;
    AnimatedObject->SetParent(GetObject(), engine::Keep::Local);
    // Starts the flight at the position of this effect.
    AnimatedObject->SetLocalPosition({});
}

engine::Routine HealthBlockCEPA::PlayPreModiferAppicationAnimation() {
    co_await Fly(ParticleType::Healing);
    if (DestinationTransform) PlayBattleSound(SoundEvent::CollectOrbHeal);
}

}  // namespace game
