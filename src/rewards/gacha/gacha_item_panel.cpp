/*
 * Fills an entry in the list of hatcheries and keeps its countdown running, and links a panel of
 * the news screen to the hatcheries and the shop. GachaItemPanel::Refresh looks up the record for
 * GachaPID, so the id must be set first; it then decides what is visible and which timers run.
 * TimerHandle drives the countdown second by second, while DayTimerHandle calls Refresh at
 * midnight for elemental hatcheries. GachaPanel connects its buttons once in Initialise and
 * chooses a bundle anew in OnEnterLanding.
 */
#include "rewards/gacha/gacha_item_panel.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/shop.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "frame/landing/landing_view.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "rewards/gacha/gacha_system.h"
#include "shop/shop_user_interface.h"
#include "tutorial/tutorial_system.h"
#include "ui/controls/small_controls.h"

using engine::Ref;

namespace game {

REGISTER(GachaItemPanel, GachaPanel)

namespace {

constexpr const char* kPictures = "gachaitems";  // name of the asset bundle with the pictures, and of its atlas

double SecondsUntilMidnight() {
    return TimerManager::GetDateTimeUTCInDouble(1) - TimerManager::GetTime();
}

}  // namespace

// ---- Contents ----

void GachaItemPanel::Refresh() {
    GachaData = ContentLayer::GetDataObject<ContentGachaData>(GachaPID);
    // Comes before the early returns, so that an entry without a record, or one that is closed
    // today, keeps no old countdown.
    StopTimers();
    if (!GachaData) return GetObject()->SetActive(false);
    const bool elemental = GachaData->Type == GachaType::Elemental;
    SetShown(CalendarButton, elemental);
    SetShown(TimerRoot, false);
    if (elemental) {
        // Set before the check for today, so that a closed entry also gets a refresh at midnight
        // and can appear when its day comes.
        DayTimerHandle = TimerManager::AddTimer(SecondsUntilMidnight(), 1, this, &GachaItemPanel::Refresh);
        const bool today = GachaSystem::IsOpen(*GachaData);
        GetObject()->SetActive(today);
        if (!today) return;
        UpdateElementalGachaTime();
    }
    SetShown(PremiumEffect, GachaData->PremiumEffect);
    Title->SetContent(GachaData->InterfaceName);
    // An empty description leaves the subtitle as it was.
    if (!GachaData->InterfaceDescription.empty()) SubTitle->SetContent(Localise(GachaData->InterfaceDescription));
    // Refresh runs many times, but the picture is requested only while the image has no sprite.
    if (Background && !Background->Sprite() && !GachaData->BackgroundImageName.empty()) ShowPicture();
    if (PanelButton) PanelButton->SetName("PanelButton_" + engine::ToText(GachaPID));

    const bool free = HasFreeGachaAvailable();
    // HasFreeGachaAvailable is true both for a free hatching and for one that costs an ad; the
    // answer of the purse tells them apart for the label.
    const bool for_film = free && GachaSystem::Purse().CanPlayGacha(*GachaData) == GachaCanPlayResult::Ad;
    // A ticket is enough to show this label. In that case free is false, so the label says ready
    // to hatch and a daily hatchery still shows its countdown.
    SetShown(FreeText, HasGachaAvailable());
    if (FreeText)
        FreeText->Part<engine::Text>("Label").SetContent(Localise(for_film ? "LOC_WATCH_AD_TITLE_SHORT"
                                                                  : free   ? "LOC_ITEM_FREE_B"
                                                                           : "LOC_INCUBATOR_READY_TO_HATCH"));
    TimerInfo->GetObject()->SetActive(!free);
    // Only daily hatcheries can be free here, so this return never skips the text for elemental
    // ones.
    if (free) return;
    if (GachaData->Type == GachaType::Daily) {
        TimerInfo->SetContent(Localise("LOC_GACHA_NEXT_FREE"));
        UpdateDailyGachaTime();
    } else {
        TimerInfo->SetContent(elemental ? Localise("LOC_GACHA_CHANGES") : "");
    }
}

bool GachaItemPanel::HasFreeGachaAvailable() const {
    if (!GachaData || GachaData->Type != GachaType::Daily) return false;
    return GachaSystem::Purse().CanPlayGacha(*GachaData) == GachaCanPlayResult::Free ||
           GachaSystem::CanHatchForFilm(*GachaData);
}

// One affordable roll is enough, standard or multiple. A CostType of 0 means that the roll takes
// no ticket. For a price of 10 tickets, a player with 10 can pay and one with 9 can't.
bool GachaItemPanel::HasGachaAvailableViaTicket() const {
    const auto pays = [](const ContentGachaData::GachaRollData& roll) {
        const auto& ticket = roll.TicketCost;
        return ticket.CostType != 0 &&
               GachaSystem::Purse().GetCurrency(ZXObjectType::NewGachaTicket, ticket.CostType) >= ticket.CostValue;
    };
    return GachaData && (pays(GachaData->StandardRoll) || pays(GachaData->MultiRoll));
}

// ---- Time ----

void GachaItemPanel::ShowTime(double seconds) {
    SetShown(TimerRoot, true);
    TimerValue->SetContent(UtilityMethods::TimeLeft(seconds));
}

void GachaItemPanel::UpdateDailyGachaTime() {
    TimerManager::ClearTimer(TimerHandle);
    // Refresh finds the same free hatching and returns before it calls this method again, so the
    // two don't call each other endlessly.
    if (HasFreeGachaAvailable()) return Refresh();
    ShowTime(GachaSystem::Purse().TimeUntilDailyGachaRefresh(GachaPID));
    TimerHandle = TimerManager::AddTimer(1, 1, this, &GachaItemPanel::UpdateDailyGachaTime);
}

void GachaItemPanel::UpdateElementalGachaTime() {
    // Refresh calls this method too, not just the timer. Clearing the handle first keeps a single
    // chain of ticks.
    TimerManager::ClearTimer(TimerHandle);
    const double remaining = SecondsUntilMidnight();
    // The chain ends here at midnight; the timer in DayTimerHandle brings the entry up to date.
    if (remaining <= 0) return;
    ShowTime(remaining);
    TimerHandle = TimerManager::AddTimer(1, 1, this, &GachaItemPanel::UpdateElementalGachaTime);
}

void GachaItemPanel::StopTimers() {
    TimerManager::ClearTimer(TimerHandle);
    TimerManager::ClearTimer(DayTimerHandle);
}

// ---- Buttons ----

void GachaItemPanel::PannelPressed() {
    if (!GachaData) return;
    if (IsTutorialRunning())
        for (const auto* highlight : GetObject()->GetAllInChildren<HighlightComponent>())
            highlight->GetObject()->SetActive(false);
    GachaSystem::Instance()->OpenGacha(*GachaData);
}

void GachaItemPanel::ShowGachaDropWeightPanel() {
    if (GachaData) GachaSystem::Instance()->ShowGachaDropWeightPanel(*GachaData);
}

void GachaItemPanel::ShowElementalGachaSchedule() {
    if (!GachaData) return;
    const auto& elements = GachaData->IncludedElements;
    // The schedule opens on the first element of the hatchery, or on Fire if it lists none.
    GachaSystem::Instance()->ShowElementalGachaSchedule(elements.empty() ? ElementType::Fire : elements.front());
}

// ---- Picture ----

// An Async, so that loading continues while the panel is hidden.
engine::Async<void> GachaItemPanel::ShowPicture() {
    // The entry may be gone when the picture arrives, so this reference is tested after the wait
    // before the spinner is touched.
    const Ref<GachaItemPanel> self = this;
    SetShown(LoadingSpinner, true);
    co_await picture_.Show(GachaData->BackgroundImageName, kPictures, Background);
    if (self) SetShown(LoadingSpinner, false);
}

// Stops the timers as well, so the entry doesn't count on until Refresh is called again.
void GachaItemPanel::Cleanup() {
    StopTimers();
    picture_.Return();
}

// ---- On the news screen ----

void GachaPanel::Initialise() {
    // A second run would add the handlers to PanelButtons again, and one press would then act
    // twice.
    if (IsInitialised) return;
    SetLoadingState(false);
    for (const Ref<engine::Button>& button : PanelButtons)
        if (button)
            button->Clicked.Add(this, [] {
                LandingView::Instance()->HidePopup();
                StateManager::ChangeState<State::Gacha>();
            });
    for (const BundleOTPIDToContent& offer : BundleContent) {
        auto* button = offer.Content ? offer.Content->GetInChildren<engine::Button>(true) : nullptr;
        if (!button) continue;
        // Drops handlers attached earlier, so that a press leads only to the bundles in the shop.
        button->Clicked.RemoveAll();
        button->Clicked.Add(this, [] {
            LandingView::Instance()->HidePopup();
            // The section and the ban on tutorials are set before the change of state, so they are
            // in place when the shop opens. OnEnterState lifts the ban.
            ShopUserInterface::Instance()->QueuedShopSection = ShopSection::Bundles;
            TutorialSystem::Instance()->TutorialsProhibited = true;
            StateManager::ChangeState<State::Shop>();
        });
    }
    RegisterEnterExitListeners();
    IsInitialised = true;
}

// Shows at most one bundle: the first one for sale that the player doesn't own yet.
void GachaPanel::OnEnterLanding() {
    SetShown(DailyGacha, false);
    SetShown(RegularGacha, false);
    // Hides all offers first, because the one shown on the last visit may have been bought since.
    for (const BundleOTPIDToContent& offer : BundleContent) SetShown(offer.Content, false);
    // The order of BundleContent decides which offer wins, not the order of the catalogue. If no
    // bundle passes every test, all offers stay hidden.
    for (const BundleOTPIDToContent& offer : BundleContent)
        for (const auto& [pid, bundle] : ContentLayer::GetTableContents<ContentBundleData>())
            if (bundle->AvailableShop && bundle->OneTimePurchaseID == offer.OTPID && bundle->Available() &&
                !GachaSystem::Purse().HasPurchasedBundle(offer.OTPID) &&
                FeatureController::IsFeatureUnlocked(bundle->_FeatureRequired,
                                                     DataLayer::Instance()->UserGameData.get()))
                return SetShown(offer.Content, true);
}

// Runs on every entry to the shop, whether or not a bundle button led there, and ends the ban that
// such a button sets.
void GachaPanel::OnEnterState(State::Shop, State::Type) {
    if (!TutorialSystem::IsNull()) TutorialSystem::Instance()->TutorialsProhibited = false;
}

void GachaPanel::OnListenerDestroy() {
    LandingViewPanel::OnListenerDestroy();
    // Undoes the registration made in OnListenerAwake, so that no state change is reported to a
    // destroyed panel.
    IStateHandler<State::Shop>::Remove(this);
}

}  // namespace game
