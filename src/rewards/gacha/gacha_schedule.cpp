/*
 * Runs the schedule of elemental hatcheries and the sign on the buttons that lead to the
 * hatcheries. GachaElementalSchedule::Open starts two separate loops of one-second timers, one for
 * the selected element and one for the elements of today; a tap on an icon restarts only the
 * first. GachaNavIconController has a loop of its own, which compares the current offer with
 * shown_ and goes back through UpdateAnimState when they differ.
 */
#include "rewards/gacha/gacha_schedule.h"

#include "content/catalogue/gachas.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "rewards/gacha/gacha_system.h"

using engine::DateTime;

namespace game {

REGISTER(GachaElementalScheduleIcon, GachaElementalSchedule, GachaNavIconController)

// ---- Schedule of the elements ----

void GachaElementalScheduleIcon::SetStatus(bool active) {
    if (Active) Active->SetActive(active);
    if (Inactive) Inactive->SetActive(!active);
}

void GachaElementalScheduleIcon::ChangeAvailableInType() {
    // The icon finds its schedule among its parents, so a tap does nothing if it is placed outside
    // one.
    if (auto* schedule = GetObject()->GetInParents<GachaElementalSchedule>()) schedule->ChangeAvailableIn(Element);
}

void GachaElementalSchedule::Open(ElementType element) {
    GetObject()->SetActive(true);
    ChangeAvailableIn(element);
    Title->SetContent(Localise("LOC_GACHA_TITLE_ELE_HATCH_SCHEDULE_TITLE"));
    UpdateCurrentChanges();
}

void GachaElementalSchedule::Close() {
    StopTimers();
    GetObject()->SetActive(false);
}

void GachaElementalSchedule::StopTimers() {
    TimerManager::ClearTimer(ChangeTimerHandle);
    TimerManager::ClearTimer(AvailableTimerHandle);
}

void GachaElementalSchedule::ChangeAvailableIn(ElementType element) {
    CurrentElementType = element;
    for (const auto& icon : ElementalIcons)
        if (icon) icon->SetStatus(icon->Element == element);
    UpdateAvailableIn();
}

void GachaElementalSchedule::UpdateAvailableIn() {
    TimerManager::ClearTimer(AvailableTimerHandle);
    const DateTime date = GachaSystem::NextElementalGachaWithElementTime(CurrentElementType);
    const DateTime now = TimerManager::UtcNow();
    // A default date means that no opening was found. It has to be tested first, or it would go on
    // to the comparison with the current time.
    AvailableIn->SetContent(date == DateTime() ? Localise("LOC_GACHA_TITLE_ELE_HATCH_SCHEDULE_UNAVILABLE")
                            : date <= now      ? Localise("LOC_GACHA_TITLE_ELE_HATCH_SCHEDULE_CURRENT_C")
                                               : UtilityMethods::GetLocalisedTimeString(date - now, 2));
    AvailableTimerHandle = TimerManager::AddTimer(1, 1, this, &GachaElementalSchedule::UpdateAvailableIn);
}

// Shows which elements hatch today, and when that changes.
void GachaElementalSchedule::UpdateCurrentChanges() {
    TimerManager::ClearTimer(ChangeTimerHandle);
    const ContentGachaData* current = GachaSystem::CurrenctElementalGacha();
    std::vector<std::string> names;
    if (current)
        for (const ElementType each : current->IncludedElements)
            names.push_back(MonsterFactory::GetMonsterElementText(each, true));
    // There are texts for one name and for two. With no open hatchery, or with three or more
    // elements, the line stays blank.
    CurrentElement->SetContent(names.size() == 1 ? Localise("LOC_GACHA_TITLE_ELE_HATCH_SCHEDULE_CURRENT", names[0])
                               : names.size() == 2
                                   ? Localise("LOC_GACHA_TITLE_ELE_HATCH_SCHEDULE_CURRENT_B", names[0], names[1])
                                   : "");
    const DateTime now = TimerManager::UtcNow();
    // The change comes at the next midnight of the UTC clock: at 21:30 the text gives 2 hours and
    // 30 minutes.
    CurrentChanges->SetContent(Localise("LOC_GACHA_TITLE_ELE_HATCH_SCHEDULE_CHANGES",
                                        UtilityMethods::GetLocalisedTimeString(now.Date().AddDays(1) - now, 2)));
    ChangeTimerHandle = TimerManager::AddTimer(1, 1, this, &GachaElementalSchedule::UpdateCurrentChanges);
}

// ---- Buttons that lead to the hatcheries ----

namespace {

// The order of the checks ranks the offers. A hatching that is really free is caught first, so
// whatever HasFreeGachaAvailable adds to that counts as one for an ad.
GachaSign SignNow() {
    if (GachaSystem::HasFreeGacha()) return GachaSign::Free;
    if (GachaSystem::HasFreeGachaAvailable()) return GachaSign::Film;
    return GachaSystem::HasGachaAvailableViaTicket() ? GachaSign::Ticket : GachaSign::Time;
}

// Returns the text for the ribbon; empty for signs that have none.
std::string WordsOf(GachaSign sign) {
    return sign == GachaSign::Free   ? Localise("LOC_ITEM_FREE_B")
           : sign == GachaSign::Film ? Localise("LOC_GACHA_FILM")
                                     : "";
}

}  // namespace

void GachaNavIconController::UpdateAnimState() {
    StopTimer();
    // Leaves no timer running if the player's data or the animator is absent, so the sign stays
    // still until the next call, such as on entering the hub or the map.
    if (DataLayer::IsNull() || !DataLayer::Instance()->UserCurrencyData || !AnimatorComponent) return;
    // Must be stored before UpdateTimer runs, which compares it with the current sign and would
    // otherwise call back here again and again.
    shown_ = SignNow();
    SetWords(FreeText, WordsOf(shown_));
    // Free and Film share an animation; only the words on the ribbon differ.
    AnimatorComponent->Play(shown_ == GachaSign::Ticket ? "gacha_icon_ready"
                            : shown_ == GachaSign::Time ? "gacha_icon_timer"
                                                        : "gacha_icon_free");
    UpdateTimer();
}

// Checks again every second: an ad can become available or fail while the player looks at the sign.
void GachaNavIconController::UpdateTimer() {
    StopTimer();
    // UpdateAnimState stores the new sign and calls this method again, which then passes the check
    // and sets the next timer.
    if (SignNow() != shown_) return UpdateAnimState();
    if (TimerText)
        TimerText->SetContent(UtilityMethods::GetLocalisedTimeString(GachaSystem::GetTimeUntilNextFreeDaily(), 2));
    TimerHandle = TimerManager::AddTimer(1, 1, this, &GachaNavIconController::UpdateTimer);
}

}  // namespace game
