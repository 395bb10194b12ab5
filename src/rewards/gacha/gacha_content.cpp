/*
 * Runs the hatching screen, which swaps between a list of hatcheries with a carousel of advertised
 * creatures and a panel for one chosen hatchery. Setup must come first: it hands the streamers to
 * the carousels and builds the list and the adverts. ApplySelectedGacha then fills the second
 * panel, choosing the look and price of the hatch buttons from the purse. Presses and the opening
 * of a hatchery are passed to GachaSystem, whose TargetGacha the daily countdown reads on each
 * tick. Cleanup stops the timers and destroys what Setup and the selection created.
 */
#include "rewards/gacha/gacha_content.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/reward_strings.h"
#include "engine/scene/template.h"
#include "monsters/view/monster_info_panel.h"
#include "navigation/busy.h"
#include "rewards/gacha/gacha_system.h"
#include "shop/bundle_info.h"
#include "ui/controls/small_controls.h"
#include "ui/zx_audio_manager.h"

using engine::Ref;

namespace game {

REGISTER(GachaContent)

namespace {

// An empty sprite hides the icon, which is how the free offer shows text alone.
void SetPrice(GachaContent::HatchButton& button, const std::string& price, const engine::Sprite& sign) {
    button.HatchCost->SetContent(price);
    button.HatchIcon->SetSprite(sign);
    button.HatchIcon->GetObject()->SetActive(bool(sign));
}

// The look must be one of this button's own three objects. The other two are hidden by the
// comparison, so a call replaces the previous look.
void SetLook(GachaContent::HatchButton& button, const Ref<engine::Object>& look) {
    for (const Ref<engine::Object>& each : {button.GreenButton, button.GoldButton, button.PurpleButton})
        SetShown(each, each == look);
}

void StopTimer(GachaContent::HatchButton& button) {
    TimerManager::ClearTimer(button.TimerHandle);
    SetShown(button.TimerRoot, false);
}

}  // namespace

// ---- The list ----

void GachaContent::Setup() {
    // The streamers must be set before the carousels are built, because pages built without one
    // get no streaming requests.
    MainPanelSection.Promos->MonsterStreamer = MainPanelSection.MonsterStreamer;
    SelectedSection.Previews->MonsterStreamer = SelectedSection.MonsterStreamer;
    SelectedSection.Previews->Turned.Add(this, &GachaContent::MarkCurrentIcon);
    for (const ContentGachaData* gacha : GachaSystem::GetAvailableGachas()) {
        GachaItemPanel* panel =
            engine::Copy(MainPanelSection.GachaPanelTemplate, MainPanelSection.GachaPanelRoot.Get());
        panel->GetObject()->SetName("GachaPanel_" + engine::ToText(gacha->PID));
        panel->GetObject()->SetActive(true);
        panel->GachaPID = gacha->PID;
        panel->Refresh();
        MainPanelSection.GachaItems.emplace_back(panel);
    }
    SetupPromoBanner();
}

void GachaContent::SetupPromoBanner() {
    std::vector<GachaCarousel::Page> pages;
    // The promo's PID travels with its page as ContentID, so OpenGachaForPromoMonster can find the
    // promo again from the current page. An empty description is passed on as empty text instead
    // of being looked up as a key.
    for (const auto& [pid, promo] : ContentLayer::GetTableContents<ContentPromoMonsterData>())
        if (promo->Available())
            pages.push_back({.Monster = ContentLayer::GetDataObject<ContentMonsterData>(promo->PromoMonsterPID),
                             .Grade = promo->DisplayGrade,
                             .Words = promo->PromoDescription.empty() ? "" : Localise(promo->PromoDescription),
                             .Seconds = promo->OnScreenTime,
                             .ContentID = promo->PID});
    MainPanelSection.Promos->Build(pages);
}

void GachaContent::Refresh() {
    RefreshPromo();
    for (const auto& panel : MainPanelSection.GachaItems)
        if (panel) panel->Refresh();
}

// Shows the current page again and restarts its timer; the set of promos stays as SetupPromoBanner
// built it.
void GachaContent::RefreshPromo() {
    MainPanelSection.Promos->Rest();
}

void GachaContent::ShowPanel(bool selected) {
    SetShown(MainPanel, !selected);
    SetShown(SelectedPannel, selected);
}

void GachaContent::StopMainPanelAutoScroll() {
    MainPanelSection.Promos->StopTurning();
}

// Opens the first hatchery that has the advertised creature and is open today.
void GachaContent::OpenGachaForPromoMonster() {
    const GachaMonsterPreviewContainer* page = MainPanelSection.Promos->Current();
    const auto* promo = page ? ContentLayer::GetDataObject<ContentPromoMonsterData>(page->ContentDataID) : nullptr;
    if (!promo) return;
    // The promo's own order decides, not that of the list: with links 7 and 3, an open hatchery 7
    // wins even if 3 stands before it in the list.
    for (const unsigned pid : promo->LinkedGachas)
        for (const auto& panel : MainPanelSection.GachaItems)
            if (panel && panel->GachaPID == pid && panel->GetObject()->ActiveInHierarchy() && panel->GachaData)
                return GachaSystem::Instance()->OpenGacha(*panel->GachaData);
}

void GachaContent::ShowDropRates(const ContentGachaData& gacha) {
    if (!MainPanelSection.GachaDropRatePanel) return;
    MainPanelSection.GachaDropRatePanel->Initialise(&gacha, {}, false);
    SetShown(MainPanelSection.GachaDropRatePanelRoot, true);
}

void GachaContent::ShowSelectedDropRates() {
    if (const ContentGachaData* gacha = GachaSystem::Instance()->TargetGacha) ShowDropRates(*gacha);
}

void GachaContent::Cleanup() {
    StopButtonTimers();
    MainPanelSection.Promos->Clear();
    SelectedSection.Previews->Clear();
    SelectedSection.Previews->Turned.RemoveAll(this);
    ForgetIcons();
    for (const auto& panel : std::exchange(MainPanelSection.GachaItems, {})) {
        if (!panel) continue;
        panel->Cleanup();
        panel->GetObject()->Destroy();
    }
    // Forgets the last hatchery, or selecting it again after the next Setup would skip rebuilding
    // the previews that were just cleared.
    SelectedSection.PreviousGacha = 0;
}

// ---- One hatchery ----

void GachaContent::ApplySelectedGacha(const ContentGachaData& targetGacha) {
    SelectedSection.Heading->SetContent(targetGacha.InterfaceName);
    SelectedSection.SubHeading->SetContent(Localise(targetGacha.InterfaceDescription));
    RefreshGacahHatchButtons(targetGacha);
    // Choosing the same hatchery again keeps its pages and the one the player had turned to, while
    // the prices are renewed on each call.
    if (SelectedSection.PreviousGacha != targetGacha.PID) ShowPossibleMonsters(targetGacha);
    SelectedSection.PreviousGacha = targetGacha.PID;
    SelectedSection.Previews->Rest();
}

void GachaContent::ShowPossibleMonsters(const ContentGachaData& gacha) {
    ForgetIcons();
    std::vector<GachaCarousel::Page> pages;
    for (const auto& preview : gacha.PreviewMonsters) {
        // These pages keep the default of 0 seconds, so the previews turn only when the player
        // acts.
        pages.push_back({ContentLayer::GetDataObject<ContentMonsterData>(preview.PID), preview.DisplayGrade});
        BundleItemPreview* icon =
            engine::Copy(SelectedSection.MonsterPreviewListTemplate, SelectedSection.MonsterPreviewListRoot.Get());
        if (!icon->SetupForMonster(preview.PID)) {
            icon->GetObject()->Destroy();
            continue;
        }
        // The place is read before the icon is added, so the first icon gets 0, the number for
        // TurnTo, and the name Preview1. The click handler keeps its own copy of the number.
        const int place = int(SelectedSection.MonsterPreviewListIcons.size());
        icon->GetObject()->SetName("Preview" + std::to_string(place + 1));
        icon->Get<engine::Button>()->Clicked.Add(this, [this, place] { SelectedSection.Previews->TurnTo(place); });
        SelectedSection.MonsterPreviewListIcons.emplace_back(icon);
    }
    SelectedSection.Previews->Build(pages);
}

void GachaContent::ForgetIcons() {
    for (const auto& icon : std::exchange(SelectedSection.MonsterPreviewListIcons, {}))
        if (icon) icon->GetObject()->Destroy();
}

// Runs on Turned. A turn raises that after Index has moved, so the icon of the page coming in is
// the one marked.
void GachaContent::MarkCurrentIcon() {
    const auto& icons = SelectedSection.MonsterPreviewListIcons;
    for (int i = 0; i < int(icons.size()); ++i) {
        const bool is_now = i == SelectedSection.Previews->Index();
        icons[size_t(i)]->Get<engine::Image>()->SetSprite(is_now ? SelectedSection.IconNow : SelectedSection.IconOther);
    }
}

void GachaContent::IncrementPreviewMonster() {
    SelectedSection.Previews->Next();
}
void GachaContent::DecrementPreviewMonster() {
    SelectedSection.Previews->Previous();
}

void GachaContent::ShowPromoMonsterInfo() {
    ShowInfo(MainPanelSection.Promos->Current());
}
void GachaContent::ShowPreviewMonsterInfo() {
    ShowInfo(SelectedSection.Previews->Current());
}

void GachaContent::ShowInfo(const GachaMonsterPreviewContainer* page) {
    if (!page) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    MonsterInfoPanel* panel = GlobalMonsterInfo::Panel();
    if (!panel) return;
    // The panel hides the details of creatures that the player hasn't met. So this one counts as met, but only while
    // the panel is filled.
    UserData& user = *DataLayer::Instance()->UserGameData;
    // The copy must be taken before SetBit and put back after Show; otherwise the extra creature
    // would remain in the player's record.
    const BitArrayWrapper seen = user.encyclopediaSeen;
    user.encyclopediaSeen->SetBit(int(page->MonsterData->PID));
    const auto record = UtilityMethods::GenerateMonsterInitialistionData(page->MonsterData->PID, 1, 0, false);
    panel->Show(MonsterFactory::Instance()->GenerateMonsterData(record), MonsterInfoPanel::InfoState::MonsterCollection,
                InfoRuneSlot::SlotMode::FakeMonster, false, nullptr);
    user.encyclopediaSeen.SetSilently(seen);
}

// ---- Prices ----

void GachaContent::RefreshGacahHatchButtons(const ContentGachaData& targetGacha) {
    SetupButton(SelectedSection.SingleHatch, targetGacha.StandardRoll, targetGacha, false);
    SetupButton(SelectedSection.MultiHatch, targetGacha.MultiRoll, targetGacha, true);
}

// Offers are tried in a fixed order: free, then a film, then tickets, then the standard price. The
// first two exist only for the single button of a daily hatchery. If its free turn is used up and
// there is no film to offer, that button shows the countdown with a ticket or standard price,
// while the multi button goes straight to the last two.
void GachaContent::SetupButton(HatchButton& button, const Roll& roll, const ContentGachaData& targetGacha,
                               bool isMulti) {
    // The button is reused for each hatchery, so a countdown left from the last one must end here
    // even if this one needs none.
    StopTimer(button);
    SetShown(button.Button, !roll.Reward.Reward.empty());
    SetShown(button.TagRoot, !roll.RollInfo.empty());
    if (!roll.RollInfo.empty()) button.TagText->SetContent(Localise(roll.RollInfo));
    button.HatchText->SetContent(roll.RollLabel.empty() ? "" : Localise(roll.RollLabel));

    GachaSystem& system = *GachaSystem::Instance();
    const bool is_daily = !isMulti && targetGacha.Type == GachaType::Daily;
    const GachaCanPlayResult right = GachaSystem::Purse().CanPlayGacha(targetGacha);
    if (is_daily && right == GachaCanPlayResult::Free) {
        SetLook(button, button.GoldButton);
        return SetPrice(button, Localise("LOC_ITEM_FREE_B"), {});
    }
    // The free case has returned above, so with this hatchery as TargetGacha the call starts the
    // countdown instead of coming back through RefreshGacahHatchButtons.
    if (is_daily) ButtonDailyTimerUpdate();
    if (is_daily && GachaSystem::CanHatchForFilm(targetGacha)) return OfferFilm(button);
    SetupStandardButtons(button, roll);
    if (!is_daily) return;
    // The offer is tested again when the callback runs. The hatchery is held by reference, so its
    // data must still exist then.
    system.AddReadyCallback = [this, &targetGacha] {  // in case the ad is still loading
        if (GachaSystem::CanHatchForFilm(targetGacha)) OfferFilm(SelectedSection.SingleHatch);
    };
}

void GachaContent::OfferFilm(HatchButton& button) {
    SetLook(button, button.PurpleButton);
    SetPrice(button, Localise("LOC_WATCH_AD_TITLE_SHORT"),
             CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Ad, 1, 0));
}

void GachaContent::SetupStandardButtons(HatchButton& button, const Roll& roll) {
    const auto& ticket = roll.TicketCost;
    const auto& price = roll.StandardCost;
    // Tickets are preferred whenever they cover the whole cost: for a cost of 10, holding 10 shows
    // the ticket price and holding 9 the standard one.
    const bool has_tickets =
        GachaSystem::Purse().GetCurrency(ZXObjectType::NewGachaTicket, ticket.CostType) >= ticket.CostValue;
    SetLook(button, has_tickets ? button.GoldButton : button.GreenButton);
    if (has_tickets)
        SetPrice(button, UtilityMethods::LocaliseNumberSeperators(ticket.CostValue),
                 UtilityMethods::GetSubCurrencyIcon(ticket.CostType));
    else
        SetPrice(button, UtilityMethods::LocaliseNumberSeperators(price.CostValue),
                 CurrencyIconTable::Instance()->GetCurrencyIcon(price.CostType, 1, 0));
}

// Shows the time until the next free hatching, on the button that hatches a single creature.
void GachaContent::ButtonDailyTimerUpdate() {
    // Each countdown run sets up the next, so clearing the handle first keeps a single timer going
    // when SetupButton calls this between ticks.
    HatchButton& button = SelectedSection.SingleHatch;
    TimerManager::ClearTimer(button.TimerHandle);
    const ContentGachaData* gacha = GachaSystem::Instance()->TargetGacha;
    if (!gacha || !button.TimerRoot) return;
    // The wait is over: the buttons are set up again, and SetupButton then takes its free case.
    if (GachaSystem::Purse().CanPlayGacha(*gacha) == GachaCanPlayResult::Free) {
        Refresh();
        // Refresh rests the promo carousel, which restarts its timer, so the automatic turning has
        // to be stopped after it.
        StopMainPanelAutoScroll();
        return RefreshGacahHatchButtons(*gacha);
    }
    const double remaining = GachaSystem::Purse().TimeUntilDailyGachaRefresh(gacha->PID);
    SetShown(button.TimerRoot, true);
    button.TimerText->SetContent(Localise("LOC_GACHA_NEXT_FREE_B", UtilityMethods::TimeLeft(remaining)));
    button.TimerHandle = TimerManager::AddTimer(1, 1, this, &GachaContent::ButtonDailyTimerUpdate);
}

void GachaContent::StopButtonTimers() {
    StopTimer(SelectedSection.SingleHatch);
    StopTimer(SelectedSection.MultiHatch);
}

void GachaContent::SinglePressed() {
    if (IsTutorialRunning() && SelectedSection.SingleHatch.Button)
        for (const auto* highlight : SelectedSection.SingleHatch.Button->GetAllInChildren<HighlightComponent>())
            highlight->GetObject()->SetActive(false);
    GachaSystem::Instance()->SinglePressed();
}

void GachaContent::MultiPressed() {
    GachaSystem::Instance()->MultiPressed();
}

}  // namespace game
