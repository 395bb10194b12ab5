#include "combat/system/combat_system_base.h"

#include "battle/battle_loader.h"
#include "battle/battle_sound.h"
#include "battle/results/defeat_screen.h"
#include "battle/results/post_battle_screen.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/battle_table_entry.h"
#include "core/clock/timer_manager.h"
#include "core/text/extension_methods.h"
#include "engine/base/random.h"
#include "engine/platform/preferences.h"
#include "engine/scene/reference.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(CombatSystemBase)

// ---- The battle ----

void CombatSystemBase::Begin() {
    BaseFixedTimeStep = engine::Clock::PhysicsStep();
    CombatStartTime = TimerManager::Now();
    Initialised = true;
}

engine::Routine CombatSystemBase::Initialise(std::optional<FriendlingOptionData>) {
    Begin();
    co_return;
}

engine::Routine CombatSystemBase::Initialise(std::shared_ptr<BattleTableEntry> battleEntry,
                                             std::optional<FriendlingOptionData>) {
    if (!BattleLoader::IsNull()) DifficultyTier = BattleLoader::Instance()->DifficultyTier;
    IsMainPathBattle = battleEntry && ExtensionMethods::IsMainNode(battleEntry->BattleType);
    Begin();
    co_return;
}

// However the battle was left: time runs as before it.
void CombatSystemBase::OnSingletonDestroy() {
    if (Initialised) SetCombatTimeScale(1);
    ListenerHandlerSingleton::OnSingletonDestroy();
}

engine::Routine CombatSystemBase::PrepareForSpecial(SpecialType) {
    PrepareForSpecialEvent.Raise();
    co_await engine::NextFrame();
}

engine::Routine CombatSystemBase::PlayRoundBanner() {
    co_await engine::NextFrame();
}

// ---- Pause and speed ----

void CombatSystemBase::Pause() {
    if (!PauseScreen || !CanPause()) return;
    PauseScreen->SetActive(true);
    PauseNoPopup();
}

void CombatSystemBase::PauseNoPopup() {
    if (!CanPause()) return;
    Paused = true;
    engine::Clock::SetScale(0);
    ZXAudioManager::PauseAllSound();
}

void CombatSystemBase::Unpause() {
    if (!PauseScreen) return;
    PauseScreen->SetActive(false);
    Paused = false;
    engine::Clock::SetScale(1);
    ZXAudioManager::ResumeAllSound();
}

void CombatSystemBase::SetCombatTimeScale(float scale) {
    engine::Clock::SetScale(scale);
    // As many steps in a frame as ever.
    if (BaseFixedTimeStep > 0 && scale > 0) engine::Clock::SetPhysicsStep(BaseFixedTimeStep * scale);
}

void CombatSystemBase::ToggleBattleSpeed(bool speedUp) {
    SetCombatTimeScale(speedUp ? 2 : 1);
    ZXAudioManager::SetGroupPitch(SoundGroup::Battle, speedUp ? 1.498f : 1);
    ZXAudioManager::SetGroupPitch(SoundGroup::Monsters, speedUp ? 1.335f : 1);
    ZXAudioManager::SetGroupPitch(SoundGroup::Music, speedUp ? 1.335f : 1);
}

void CombatSystemBase::SetBattleSpeed(float speed) {
    SetCombatTimeScale(speed);
    SetPitch((speed - 1.1f) / speed + 1);
}

void CombatSystemBase::SetPitch(float pitch) {
    for (const SoundGroup group : {SoundGroup::Battle, SoundGroup::Monsters, SoundGroup::Music})
        ZXAudioManager::SetGroupPitch(group, pitch);
}

// When the game comes back, the player finds the battle as he left it.
void CombatSystemBase::OnPause(bool) {
    Pause();
}

void CombatSystemBase::OnFocus(bool focused) {
    if (!focused) Pause();
}

bool CombatSystemBase::AutoPlayEnable() const {
    return engine::Preferences::GetInt(AutoPlayStatusKey) == 1;
}

void CombatSystemBase::SetAutoPlayEnable(bool enable) {
    engine::Preferences::SetInt(AutoPlayStatusKey, enable);
}

bool CombatSystemBase::SpeedUpEnable() const {
    return engine::Preferences::GetInt(SpeedUpStatusKey) == 1;
}

void CombatSystemBase::SetSpeedUpEnable(bool enable) {
    engine::Preferences::SetInt(SpeedUpStatusKey, enable);
}

void CombatSystemBase::DisableAutoPlay() {
    SetAutoPlayEnable(false);
    SetSpeedUpEnable(false);
    if (AutoPlayToggle) AutoPlayToggle->SetQuietly(false);  // a tap on it would switch the board's
    if (SpeedUpToggle) SpeedUpToggle->SetIsOn(false);
}

// ---- Screens ----

void CombatSystemBase::ShowDefeatScreen() {
    if (!DefeatScreenComponent) return;
    PlaySfxMusicDefeat();
    PlayBattleSound(SoundEvent::DefeatBanner);
    DefeatScreenComponent->GetObject()->SetActive(true);
    engine::Text* hint = DefeatScreenComponent->HintText;
    if (!hint) return;
    const LocalisationManager& texts = *LocalisationManager::Convert();
    const std::vector<std::string> hints = texts.GetKeysThatContain("HINT_BATTLE_");
    hint->GetObject()->SetActive(!hints.empty());
    if (hints.empty()) return;
    const std::string& chosen = hints[size_t(engine::RandomInt(0, int(hints.size())))];
    hint->SetContent(texts.LocaliseTextFromId(chosen).value_or(""));
}

void CombatSystemBase::HideDefeatScreen() {
    if (!DefeatScreenComponent) return;
    DefeatScreenComponent->GetObject()->SetActive(false);
    if (CollectionSystemBase::IsNull()) return;
    if (IGameController* input = CollectionSystemBase::Instance()->InputController) input->SetIsEnabled(true);
}

void CombatSystemBase::HideVictoryScreen() {
    if (PostBattleScreen && PostBattleScreen->Root) PostBattleScreen->Root->SetActive(false);
}

void CombatSystemBase::SetPauseButonEnabled(bool enabled) {
    if (PauseButton) PauseButton->SetInteractable(enabled);
}

void CombatSystemBase::PlayBigHitEffects() {
    for (const engine::Ref<engine::Animator>& animator : ShakeAnimators) {
        if (!animator) continue;
        animator->Trigger("CriticalHit");
        animator->Trigger("ui_shake");
    }
}

void CombatSystemBase::PlaySfxMusicDefeat() {
    ZXAudioManager::StopBattleMusic();
    PlayBattleSound(SoundEvent::MusDefeat);
}

void CombatSystemBase::PlaySfxMusicVictory() {
    ZXAudioManager::StopBattleMusic();
    PlayBattleSound(SoundEvent::MusVictory);
}

}  // namespace game
