/*
 * Toggles a section's items together with its two icons, and turns a click on a bag tab into a
 * page change. A tab only asks its menu for the page; its own look changes when UpdateState() is
 * called with the page that is now selected.
 */
#include "frame/inventory/inventory_section.h"

#include "engine/ui/deliberate.h"
#include "frame/inventory/inventory_content.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(InventorySectionContent, InventorySection, InventoryTab)

void InventorySection::ToggleContentVisibility() {
    // Without this, the second tap of a double tap could undo the first.
    if (engine::Input::IsDoubleTap()) return;
    IsContentVisible = !IsContentVisible;
    if (ContentObject) ContentObject->GetObject()->SetActive(IsContentVisible);
    if (HideIcon) HideIcon->SetActive(IsContentVisible);
    if (ShowIcon) ShowIcon->SetActive(!IsContentVisible);
}

void InventoryTab::OnClick() {
    if (!MenuToEffect || StateToActivate == InventoryPage::PageInvalid) return;
    MenuToEffect->SetPage(StateToActivate);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnTab);
}

void InventoryTab::UpdateState(InventoryPage page) {
    const bool selected = page == StateToActivate;
    if (BG) BG->SetSprite(selected ? SelectedSprite : UnselectedSprite);
    if (Text) Text->SetColor(selected ? SelectedFontColor : UnselectedFontColor);
    // The tab of the open page can't be clicked again.
    if (ButtonComponent) ButtonComponent->SetInteractable(!selected);
}

}  // namespace game
