// Components of a creature's model: its animation names and sounds, and the sparkle of a shiny creature.

#include "combat/hud/combat_visual_fx_system.h"
#include "engine/scene/reference.h"
#include "ui/audio/audio_object.h"
#include "ui/audio/audio_table.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(CombatAnimationData)
REGISTER(CombatSoundData)
REGISTER(PlusMonsterVFXController)

void CombatSoundData::Initialise() {
    // IsNull is asked first, so that Instance is called only when there is a manager. Without a
    // manager, a table or a root name, no sound is loaded.
    const auto* manager = ZXAudioManager::IsNull() ? nullptr : ZXAudioManager::Instance();
    const AudioTable* table = manager ? manager->AudioDatabase.Get() : nullptr;
    if (!table || SFXRoot.empty()) return;
    // Holds the addresses of the members, so that the loop can fill them in. With the root "wolf",
    // AttackRegular is looked up as "wolf_att_regular".
    const std::pair<AudioObject**, const char*> sounds[] = {{&AttackRegular, "_att_regular"},
                                                            {&AttackCritical, "_att_critical"},
                                                            {&AttackSpecial, "_att_special"},
                                                            {&GoingKO, "_going_ko"},
                                                            {&GoingVictorious, "_going_victorious"}};
    for (const auto& [sound, moment] : sounds) {
        if (*sound) continue;  // already loaded
        *sound = table->GetExternalAudioObject(SFXRoot + moment);
        // Clips are loaded only when the pointer is first filled, which matches the single unload
        // in OnDestroy. A sound that wasn't found stays null and is looked up again in the next
        // call.
        if (*sound) (*sound)->LoadClips();
    }
}

void CombatSoundData::OnDestroy() {
    // The sounds belong to the table, which may already be destroyed together with the manager.
    if (ZXAudioManager::IsNull() || !ZXAudioManager::Instance()->AudioDatabase) return;
    for (AudioObject* sound : {AttackRegular, AttackCritical, AttackSpecial, GoingKO, GoingVictorious})
        if (sound) sound->UnloadClips();
}

SoundEvent CombatSoundData::Hit() const {
    return ZXAudioManager::GetEventFromMaterial(type);
}

void PlusMonsterVFXController::SetupReferences() {
    // An emitter that was assigned beforehand is kept; otherwise the one on this object is used.
    if (!PlusParticles) PlusParticles = Get<engine::Particles>();
    if (PlusParticles) PlusParticles->Stop();
}

void PlusMonsterVFXController::OnStart() {
    // Has to come first, because it finds the emitter that EnablePlusParticles needs and also
    // stops it.
    SetupReferences();
    EnablePlusMode(true);
    EnablePlusParticles(true);
}

void PlusMonsterVFXController::EnablePlusMode(bool enabled) {
    // The search starts at the parent, since the figure need not be below this object. Without a
    // parent or a figure nothing happens.
    const engine::Object* model = GetObject()->Parent();
    if (auto* figure = model ? model->GetInChildren<bodies::Figure>(true) : nullptr) figure->gleams = enabled;
}

void PlusMonsterVFXController::EnablePlusParticles(bool enabled) {
    if (!PlusParticles) return;
    if (enabled)
        PlusParticles->Play();
    else
        PlusParticles->Stop(false);
}

}  // namespace game
