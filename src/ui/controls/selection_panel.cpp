/*
 * A tap makes a panel raise SelectedEvent; the manager, subscribed to each panel in OnStart(),
 * then deselects the previous panel and remembers the new one.
 */
#include "ui/controls/selection_panel.h"

#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(SelectionPanel, SelectionPanelManager)

void SelectionPanel::OnClick() {
    if (!is_active_) Select(true);
}

void SelectionPanel::Select(bool GainSelection) {
    // Raised first, so the old panel is switched off before this one switches on. Deselecting
    // raises nothing, so the manager isn't called again from its own handler.
    if (GainSelection) SelectedEvent.Raise(this);
    is_active_ = GainSelection;
    if (ActiveObject) ActiveObject->SetActive(GainSelection);
    if (DefaultObject) DefaultObject->SetActive(!GainSelection);
}

void SelectionPanelManager::OnStart() {
    for (size_t i = 0; i < SelectionPanels.size(); ++i) {
        SelectionPanels[i]->Index = int(i);
        SelectionPanels[i]->SelectedEvent.Add(this, &SelectionPanelManager::OnSelectionMade);
    }
}

void SelectionPanelManager::OnSelectionMade(SelectionPanel* Panel) {
    ZXAudioManager::PlayOneShot(SoundEvent::CharacterChoose);
    if (Panel == selected_) return;
    if (selected_) selected_->Select(false);
    selected_ = Panel;
    if (ConfirmButton) ConfirmButton->SetActive(true);
}

}  // namespace game
