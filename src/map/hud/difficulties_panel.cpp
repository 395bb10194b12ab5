#include "map/hud/difficulties_panel.h"

#include "content/localisation/localise.h"
#include "data/records/user_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "engine/platform/preferences.h"
#include "map/farming.h"
#include "map/worldmap/world_map_view.h"
#include "notify/ig_notification_system.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(DifficultyButton, DifficultiesPanel)

namespace {

// What unlocks a difficulty, and the badge that announces it.
struct Gate {
    Feature feature;
    const char* locked_text;
    int level;
    IGNType badge;
    const char* seen;  // the preference that keeps the badge from coming back
};
constexpr Gate kHard{Feature::HardMode, "LOC_DIFFICULTY_HARD_LOCKED", FeatureController::HardModeUnlockLevel,
                     IGNType::HardDifficultyUnlocked, "HardDifficultyUnlocked"};
constexpr Gate kExtreme{Feature::ExtremeMode, "LOC_DIFFICULTY_EXTREME_LOCKED",
                        FeatureController::ExtremeModeUnlockLevel, IGNType::ExtremeDifficultyUnlocked,
                        "ExtremeDifficultyUnlocked"};

const Gate* GateOf(BattleTier tier) {
    return tier == BattleTier::Hard ? &kHard : tier == BattleTier::Extreme ? &kExtreme : nullptr;
}

}  // namespace

// ---- A single tab ----

bool DifficultyButton::IsLocked() const {
    const Gate* gate = GateOf(DifficultyTier);
    return gate && !FeatureController::IsFeatureUnlocked(gate->feature);
}

void DifficultyButton::OnClick() {
    if (IsLocked()) {
        const Gate& gate = *GateOf(DifficultyTier);
        ToolTipManager::Instance()->Show(Localise(gate.locked_text, gate.level), this, {}, false);
        ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
        return;
    }
    DifficultySelected.Raise(this);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnTab);
    if (!WorldMapView::IsNull()) WorldMapView::Instance()->StopScrolling();
    ClearNotification();
}

void DifficultyButton::ClearNotification() {
    const Gate* gate = GateOf(DifficultyTier);
    if (!gate || IGNotificationSystem::IsNull()) return;
    // The preference is set even if the badge isn't lit. The badge of the hard difficulty waits until the player has
    // seen the badge of the extreme difficulty, and would then announce something that they already know.
    engine::Preferences::SetInt(gate->seen, 1);
    IGNotificationSystem& badges = *IGNotificationSystem::Instance();
    if (badges.IsNotificationActive(gate->badge)) badges.Clear(gate->badge);
}

void DifficultyButton::SetCurrentDifficulty(BattleTier tier) {
    const bool selected = tier == DifficultyTier;
    if (BG) BG->SetSprite(selected ? SelectedSprite : UnselectedSprite);
    if (Text) Text->SetColor(selected ? SelectedFontColor : UnselectedFontColor);
    if (DifficultyLocked) DifficultyLocked->SetActive(IsLocked());
    if (ButtonComponent) ButtonComponent->SetInteractable(!selected);
    if (selected) ClearNotification();  // the current difficulty needs no badge
    PlayState(selected);
}

void DifficultyButton::OnEnable() {
    if (const auto user = UtilityMethods::User()) PlayState(user->CurrentBattleTier() == DifficultyTier);
}

void DifficultyButton::PlayState(bool selected) {
    if (ButtonAnimator) ButtonAnimator->Play(selected ? "TabExpand" : "TabDefault");
}

// ---- The panel ----

void DifficultiesPanel::Initialise() {
    for (const auto& button : Difficulties) {
        if (!button) continue;
        button->DifficultySelected.RemoveAll(this);
        button->DifficultySelected.Add(this, &DifficultiesPanel::HandleDifficultySelected);
    }
    Refresh();
}

void DifficultiesPanel::Refresh() {
    CurrentDifficultyTeir = UtilityMethods::User()->CurrentBattleTier();
    for (const auto& button : Difficulties)
        if (button) button->SetCurrentDifficulty(CurrentDifficultyTeir);
}

void DifficultiesPanel::HandleDifficultySelected(DifficultyButton* sender) {
    if (!sender || sender->DifficultyTier == CurrentDifficultyTeir) return;
    UtilityMethods::ChooseTier(sender->DifficultyTier);
    Refresh();
    // At another difficulty, the player may be in a different chapter.
    if (!WorldMapView::IsNull()) WorldMapView::Instance()->Start(WorldMapView::Instance()->RefreshMapPosition());
}

}  // namespace game
