/*
 * Shows the guest or the notice that nobody is there, depending on Guest(). For a guest, Appear
 * starts two independent loads, which may end in either order; each sets its own flag and then
 * updates the spinner. Disappear empties both places and stops the timer.
 */
#include "meta/events/guest_screen.h"

#include "core/optional_parts.h"
#include "meta/events/asset_place.h"
#include "meta/events/guest_stage.h"
#include "monsters/view/monster_widgets.h"

namespace game {

void GuestScreen::Appear(const std::string& background) {
    GetObject()->SetActive(true);
    // Reset before the loads start, since either may finish without waiting.
    LoadedMonster = LoadedBackground = false;
    UpdateSpinner();
    const bool is_here = Guest() != nullptr;
    SetShown(Content, is_here);
    SetShown(Nobody, !is_here);
    if (!is_here) return;
    LoadMonster();
    LoadBackground(background);
}

void GuestScreen::Disappear() {
    GetObject()->SetActive(false);
    if (finalRewardMonster) finalRewardMonster->Clear();
    if (BackgroundRoot) BackgroundRoot->Clear();
    TimerManager::ClearTimer(timerHandle);
}

engine::Async<void> GuestScreen::LoadMonster() {
    const Ref<GuestScreen> self = this;
    co_await Introduce(Guest(), {MonsterName, MonsterElementIcon, MonsterRarityIcon, finalRewardMonster});
    // The screen may be destroyed during the wait, so members are touched only through `self`
    // after it.
    if (!self) co_return;
    self->LoadedMonster = true;
    self->UpdateSpinner();
}

engine::Async<void> GuestScreen::LoadBackground(std::string name) {
    const Ref<GuestScreen> self = this;
    // Without a BackgroundRoot the background still counts as loaded, or HasLoaded() would stay
    // false.
    const Ref<engine::Object> background = BackgroundRoot ? co_await BackgroundRoot->Show(std::move(name)) : nullptr;
    if (!self) co_return;
    if (background) self->OnBackground(*background);
    self->LoadedBackground = true;
    self->UpdateSpinner();
}

void GuestScreen::UpdateSpinner() {
    SetShown(LoadingSpinner, !HasLoaded());
}

void GuestScreen::ShowMonsterInfo() {
    ShowGuestInfo(Guest());
}

}  // namespace game
