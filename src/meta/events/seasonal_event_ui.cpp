/*
 * Runs the guest's screen: boosts, the summons and the last chance after the event's end. The
 * season comes from SeasonalEventSystem and the tokens from the player's purse; both are read anew
 * for each update, and UpdateUI redraws the screen from them. Requests go to the server, and the
 * system handles the replies, passing boosts back to HandleBoost. `boostPending` spans a boost
 * from the tap until its rewards are shown and blocks other boosts and the normal summons
 * meanwhile. A timer renews the time left and switches to the last chance when it runs out.
 */
#include "meta/events/seasonal_event_ui.h"

#include <algorithm>

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/events.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/guests.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"
#include "engine/base/colors.h"
#include "engine/scene/atlas.h"
#include "frame/pop_up_handler.h"
#include "meta/events/asset_place.h"
#include "meta/events/guest_stage.h"
#include "meta/events/seasonal_event_system.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_widgets.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "shop/missing_money.h"
#include "shop/purchase_confirmation.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(SeasonalEventUI)

namespace {

using Season = ContentSeasonalEventData;
using Kind = ZXObjectType;

const UserCurrencyData& Purse() {
    return *DataLayer::Instance()->UserCurrencyData;
}

// Any kind other than SeasonalSummon is treated as the boost currency.
int IconOf(const Season& season, int kind) {
    return kind == Kind::SeasonalSummon ? season.SummonCurrencyIcon : season.BoostCurrencyIcon;
}
std::string NameOf(const Season& season, int kind, int amount) {
    return CurrencyIconTable::Instance()->GetCurrencyName(kind, amount, unsigned(IconOf(season, kind)));
}
engine::Sprite PictureOf(const Season& season, int kind) {
    return CurrencyIconTable::Instance()->GetCurrencyIcon(kind, 1, unsigned(IconOf(season, kind)));
}

// Empty if the content doesn't know the species.
std::string GuestName(const Season& season) {
    const auto* guest = ContentLayer::GetDataObject<ContentMonsterData>(season.SeasonalMonster);
    return guest ? guest->InterfaceName : "";
}

// Makes the button grey if the player has too few tokens. It still reacts to taps, and then says where to get more.
void SetReady(const engine::Ref<engine::Button>& button, const char* words, bool is_ready) {
    if (!button) return;
    engine::Object& object = *button->GetObject();
    object.Get<engine::Image>()->SetSprite(is_ready ? engine::FindSprite("ui/gold") : button->DisabledSprite());
    object.Child("Gloss")->SetActive(is_ready);
    button->SetCaption({});  // otherwise the button would choose the colour of its words
    object.Part<engine::Text>(words).SetColor(*engine::ParseColor(is_ready ? "#2b1a04" : "#c3cbe6"));
}

void SetAll(const std::vector<engine::Ref<engine::Object>>& objects, bool active) {
    for (const auto& object : objects) SetShown(object, active);
}

}  // namespace

// Null while there is no guest, and it can become null while the screen is open, so callers fetch
// it again instead of storing it.
const Season* SeasonalEventUI::CurrentSeasonalData() {
    return SeasonalEventSystem::Instance()->ActiveSeasonalEventData;
}

// The number of boosts bought, which is also the index of the next one. Negative values count as
// 0.
int SeasonalEventUI::BoostIndex() {
    return std::max(0, *UtilityMethods::User()->SeasonalEventData->CurrentBoosts);
}

// True without a season as well. So if it returns false, there is a season and BoostIndex() is a
// valid index into its increments: with 5 increments, indices 0 to 4.
bool SeasonalEventUI::MaxBoosted() {
    return !CurrentSeasonalData() || BoostIndex() >= int(CurrentSeasonalData()->BoostIncrements.size());
}

// The strength in percent after `steps` boosts; callers divide it by 100 for GuestStage::Make.
// There must be a season.
int SeasonalEventUI::BoostCurrent(int steps) const {
    return UtilityMethods::GetGuestStrength(*CurrentSeasonalData(), steps);
}

// Colours the amount only if it is too small: 3 of 5 is coloured, 5 of 5 isn't.
std::string SeasonalEventUI::Held(int held, int cost) const {
    return held < cost
               ? "<color=" + insufficentColor + ">" + UtilityMethods::LocaliseNumberSeperators(held) + "</color>"
               : UtilityMethods::LocaliseNumberSeperators(held);
}

// ---- Opening and leaving the screen ----

void SeasonalEventUI::Show() {
    // Hide doesn't reset this. If the player left during a boost, the buttons would otherwise stay
    // blocked on the next visit.
    boostPending = false;
    const Season* season = CurrentSeasonalData();
    // A season without a background of its own, or no season at all, falls back to the summer one.
    Appear(season && !season->EventBackground.empty() ? season->EventBackground : "EventBackground_Summer");
    UpdateUI();
}

void SeasonalEventUI::Hide() {
    Disappear();
    // Rewards not yet shown are dropped here, so the next visit doesn't present them.
    pendingRewards.clear();
    // OnBackground moved these objects out of the background, so clearing BackgroundRoot in
    // Disappear doesn't remove them.
    if (Foreground) Foreground->DestroyChildren();
}

std::shared_ptr<MonsterData> SeasonalEventUI::Guest() const {
    const Season* season = CurrentSeasonalData();
    // Includes the boosts bought so far: a strength of 30 becomes a boost of 0.3, which adds 30%
    // to health and attack.
    return season ? GuestStage::Make(season->SeasonalMonster, float(BoostCurrent(BoostIndex())) / 100) : nullptr;
}

void SeasonalEventUI::OnBackground(engine::Object& background) {
    // The background may bring a part named "Before". It is moved to Foreground with its local
    // placement unchanged; backgrounds without it need nothing.
    engine::Object* front = background.Child("Before");
    if (front && Foreground) front->SetParent(Foreground.Get(), engine::Keep::Local);
}

void SeasonalEventUI::Back() {
    if (boostPending && !pendingRewards.empty()) return OnBoostAnimFinished();  // the player first gets the chest
    const Season* season = CurrentSeasonalData();
    // The warning is only for an event that is over while its guest still waits. In all other
    // cases the player leaves at once.
    if (!season || season->TimeRemaining() > 0 || !exitWarning) return stateChanger->ChangeState();
    SetWords(exitWarningText, Localise("LOC_MONTHEVENT_EXPIRED_BODY", Localise(season->EventName)));
    exitWarning->Open();
}

void SeasonalEventUI::ExitConfirmed() {
    // Must be set before the state changes: on the way out, SeasonalEventSystem::OnLeaving reads
    // it to decide whether to send the guest away.
    SeasonalEventSystem::Instance()->EndConfirmed = true;
    exitWarning->Close();
    stateChanger->ChangeState();
}

// The player leaves the screen without a decision, so the guest still waits.
void SeasonalEventUI::ExitCanceled() {
    exitWarning->Close();
    stateChanger->ChangeState();
}

// ---- Contents of the screen ----

void SeasonalEventUI::UpdateUI() {
    const Season* season = CurrentSeasonalData();
    // Having no season counts as over, which hides the active objects. The method then returns
    // before the helpers below, several of which dereference the season unchecked.
    const bool is_over = !season || season->TimeRemaining() <= 0;
    SetAll(ActiveStateObjects, !is_over);
    SetWords(title, season ? Localise(season->EventName) : "");
    if (!season) return;
    UpdateTime();
    SetAll(LastChanceObjects, is_over);
    SetWords(headline, Localise(season->EventTitle));
    SetWords(description, Localise(season->EventDescription));
    for (const auto& icon : summonIcons) SetPicture(icon, PictureOf(*season, Kind::SeasonalSummon));
    for (const auto& icon : boostIcons) SetPicture(icon, PictureOf(*season, Kind::SeasonalBoost));
    UpdateSteps();
    UpdateStrength();
    UpdateInvitations();
    // The last chance has its own prices, which are needed only once the event is over.
    if (is_over) UpdateLastChance();
}

void SeasonalEventUI::UpdateTime() {
    // UpdateUI also calls this method, so the old timer is cleared first; otherwise each update
    // would add another countdown. The handle belongs to the base class, whose Disappear stops the
    // timer.
    TimerManager::ClearTimer(timerHandle);
    const Season* season = CurrentSeasonalData();
    const double left = season ? season->TimeRemaining() : 0;
    // Returning before AddTimer ends the chain of timers.
    if (left <= 0) return;
    SetWords(SeasonTimeRemaing, UtilityMethods::TimeLeft(left));
    timerHandle = TimerManager::AddTimer(1, 1, this, &SeasonalEventUI::CountDown);
}

// The event can end while the screen is open. Then the last chance begins.
void SeasonalEventUI::CountDown() {
    const Season* season = CurrentSeasonalData();
    // If the season has vanished, UpdateTime runs instead; it finds no time left and sets no
    // further timer.
    if (season && season->TimeRemaining() <= 0)
        UpdateUI();
    else
        UpdateTime();
}

// Shows all boosts: what each of them adds and costs, and whether the player has bought it.
void SeasonalEventUI::UpdateSteps() {
    const Season& season = *CurrentSeasonalData();
    const int index = BoostIndex(), held = Purse().SeasonalBoost;
    SetAll(disableOnMaxBoost, !MaxBoosted());
    SetWords(boostLabel, MaxBoosted()
                             ? Localise("LOC_MONTHEVENT_STATS_MAX_B")
                             : Localise("LOC_MONTHEVENT_PROGRES_BOOST", NameOf(season, Kind::SeasonalBoost, 2)));
    // At the maximum there is no next increment to read. A cost of 0 then also keeps the total
    // uncoloured and the button ready.
    const int cost = MaxBoosted() ? 0 : season.BoostIncrements[size_t(index)].Cost;
    SetWords(boostTotal, Held(held, cost));
    SetWords(boostCost, UtilityMethods::LocaliseNumberSeperators(cost));
    SetReady(boostButton, "Price/Cost", held >= cost);
    // The screen has a fixed row of step objects. Those beyond the season's increments are hidden:
    // with 6 objects and 5 increments, the sixth disappears.
    for (size_t i = 0; Steps && i < Steps->Children().size(); ++i) {
        engine::Object& step = *Steps->Children()[i];
        step.SetActive(i < season.BoostIncrements.size());
        if (!step.ActiveSelf()) continue;
        const Season::BoostIncrement& boost = season.BoostIncrements[i];
        // With 2 boosts bought, steps 0 and 1 are done and step 2 is the next one.
        const bool is_done = int(i) < index, is_next = int(i) == index;
        step.Get<engine::Image>()->SetSprite(engine::FindSprite(is_done   ? "guests/step_done"
                                                                : is_next ? "guests/step_now"
                                                                          : "guests/step"));
        step.Part<engine::Text>("Percent").SetContent(Localise("LOC_MONTHEVENT_PERCENT", boost.Increment));
        step.Part<engine::Text>("Cost").SetContent(UtilityMethods::LocaliseNumberSeperators(boost.Cost));
        step.Part<engine::Image>("Sign").SetSprite(PictureOf(season, Kind::SeasonalBoost));
        // On a finished step, the tick replaces the price.
        for (const char* part : {"Cost", "Sign"}) step.Child(part)->SetActive(!is_done);
        step.Child("Tick")->SetActive(is_done);
    }
}

void SeasonalEventUI::UpdateStrength() {
    const Season& season = *CurrentSeasonalData();
    // Builds the guest as it would be after a given number of boosts, so the figures come from the
    // same calculation as the guest itself.
    const auto with = [&](int steps) {
        return GuestStage::Make(season.SeasonalMonster, float(BoostCurrent(steps)) / 100);
    };
    const auto now = with(BoostIndex()), next = with(BoostIndex() + 1);
    // Make returns null only for an unknown species. Both creatures have the same species, so this
    // check covers `next` too.
    if (!now) return;
    SetWords(boostCurrentText, Localise("LOC_MONTHEVENT_PERCENT", BoostCurrent(BoostIndex())));
    SetWords(BoostedAttack, WriteCount(now->Attack));
    SetWords(BoostedHealth, WriteCount(now->Health));
    // Shows the gain, not the new value: an attack of 110 now and 120 after the next boost gives
    // 10.
    SetWords(attackNext, Localise("LOC_MONTHEVENT_PLUS", next->Attack - now->Attack));
    SetWords(healthNext, Localise("LOC_MONTHEVENT_PLUS", next->Health - now->Health));
}

void SeasonalEventUI::UpdateInvitations() {
    const Season& season = *CurrentSeasonalData();
    // Capped at the cost, so 70 tokens for a price of 50 read as 50 of 50 and the bar doesn't
    // exceed 1.
    const int cost = season.EvaluatedSummonCost(), held = std::min(int(Purse().SeasonalSummon), cost);
    SetWords(summonLabel,
             Localise("LOC_MONTHEVENT_INVITES", NameOf(season, Kind::SeasonalSummon, 2), GuestName(season)));
    SetWords(summonTotal, Localise("LOC_MONTHEVENT_PROGRES_AMOUNT", Held(held, cost), cost));
    SetReady(summonButton, "Label", held >= cost);
    // A cost of 0 shows a full bar and avoids dividing by zero.
    if (summonBar) summonBar->SetQuietly(cost > 0 ? float(held) / float(cost) : 1);
}

void SeasonalEventUI::UpdateLastChance() {
    const Season& season = *CurrentSeasonalData();
    // Zero or negative if the player has enough tokens; nothing is due then.
    const int missing = season.EvaluatedSummonCost() - Purse().SeasonalSummon;
    // The full price converts all of SummonCost, while the price due converts only the missing
    // tokens. With 100 needed and 60 held, 40 are converted.
    const int full = UtilityMethods::SeasonalSummonToHard(season.SummonCost);
    const int due = missing > 0 ? UtilityMethods::SeasonalSummonToHard(missing) : 0;
    SetShown(lcDiscountObj, due > 0);
    SetShown(lcFree, due == 0);
    // The full price appears only beside a lower one that still has to be paid. If nothing is due,
    // lcFree is shown instead.
    SetShown(lcFullCost, due < full && due > 0);
    SetWords(lcFullCost, Localise("LOC_MONTHEVENT_FULL_PRICE", full));
    SetWords(lcCost, UtilityMethods::LocaliseNumberSeperators(due));
    SetWords(lcDesc, Localise("LOC_MONTHEVENT_LAST_CHANCE", GuestName(season)));
}

// ---- Boosting ----

void SeasonalEventUI::OnBoostPressed() {
    // MaxBoosted() also rules out a missing season, so the lookup of the next cost below is valid.
    if (boostPending || MaxBoosted()) return;
    if (Purse().SeasonalBoost < CurrentSeasonalData()->BoostIncrements[size_t(BoostIndex())].Cost)
        return PopUpHandler::Instance()->ShowNECBoost();
    // Stays set beyond the server's reply, until OnBoostAnimFinished, so a second tap can't buy
    // another boost during the animation.
    boostPending = true;
    ServerWait::Show();
    Dispatcher::Send(MBoostSeasonalEvent::CMsg{.UserID = OrvaneAccounts::UserID()});
}

void SeasonalEventUI::HandleBoost(const MBoostSeasonalEvent::SMsg& reply) {
    if (!reply.Success) {
        // No animation follows a failure, so the boost is released here.
        boostPending = false;
        return UpdateUI();
    }
    // The rewards are kept until OnBoostAnimFinished shows them. Back also looks at them: if they
    // have arrived, it shows them instead of leaving.
    pendingRewards = reply.Rewards;
    pendingRewardChest = reply.Chest;
    engine::Play(animator, "BoostReady", this);
}

void SeasonalEventUI::OnBoostAnimFinished() {
    // Back can get here before the animation ends. The exchange lets only the first call through,
    // so the chest isn't shown twice.
    if (!std::exchange(boostPending, false)) return;
    ChestSystem::Instance()->ShowRewards(std::exchange(pendingRewardChest, {}), std::exchange(pendingRewards, {}));
    UpdateUI();
}

// ---- Summoning ----

void SeasonalEventUI::Summon() {
    // SeasonalEventSystem handles the reply: it hides the wait and, on success, opens the hatch
    // screen.
    ServerWait::Show();
    Dispatcher::Send(MSumonSeasonalEvent::CMsg{.UserID = OrvaneAccounts::UserID()});
}

void SeasonalEventUI::OnSummonPressed() {
    const Season* season = CurrentSeasonalData();
    // A boost under way must finish first, as it changes the guest that would be summoned.
    if (boostPending || !season) return;
    if (Purse().SeasonalSummon < season->EvaluatedSummonCost()) return PopUpHandler::Instance()->ShowNECSummon();
    if (!MonsterCollectionSystem::Instance()->CanAddMonster(true, 1)) return;
    // The question warns about boosts not yet used, so a fully boosted guest is summoned without
    // it.
    if (MaxBoosted()) return Summon();
    PurchaseConfirmation* question = PopUpHandler::Instance()->RequestPopUp(
        PopUpHandler::PopUpType::BasicConfirmation, Localise("LOC_BOOST_WARNING"),
        Localise("LOC_MONTHEVENT_ARE_YOU_SURE", GuestName(*season)), Localise("LOC_MONTHEVENT_CALL"), -1, true);
    // Nothing is sent until the question is answered; if the pop-up can't be opened, the tap has
    // no effect.
    if (question) question->WhenAnswered(this, [this] { Summon(); });
}

void SeasonalEventUI::OnLastChancePressed() {
    const Season* season = CurrentSeasonalData();
    // Room for the creature is checked before any tokens are offered for sale, so the player
    // doesn't pay for a guest that can't be taken in.
    if (!season || !MonsterCollectionSystem::Instance()->CanAddMonster(true, 1)) return;
    const PriceTag price{Kind::SeasonalSummon, season->EvaluatedSummonCost()};
    // The callback runs the whole method again, so the season, the room and the price are checked
    // anew before the summons.
    if (!OfferMissingCurrency(price, this, [this] { OnLastChancePressed(); })) Summon();
}

// ---- Explanations ----

void SeasonalEventUI::ShowEventTooltip() {
    if (!InfoPopup) return;
    // Joins three texts into one pop-up, with a blank line between them.
    SetWords(InfoPopupText, Localise("LOC_MONTHEVENT_TIMELEFT") + "\n\n" + Localise("LOC_MONTHEVENT_GENERIC_INFO") +
                                "\n\n" + Localise("LOC_MONTHEVENT_GENERIC_INFO_B"));
    InfoPopup->Open();
}

void SeasonalEventUI::ShowTooltipAttack() {
    ToolTipManager::Instance()->Show("TOOLTIP_ATTACK", BoostedAttack.Get());
}
void SeasonalEventUI::ShowTooltipHealth() {
    ToolTipManager::Instance()->Show("TOOLTIP_HEALTH", BoostedHealth.Get());
}
void SeasonalEventUI::ShowTooltipTime() {
    ToolTipManager::Instance()->Show("LOC_MONTHEVENT_GENERIC_TEXT", SeasonTimeRemaing.Get());
}
void SeasonalEventUI::ShowTooltipSummon() {
    // The token's name depends on the season, so without one the tap does nothing. The text is put
    // together here because the name has to be inserted.
    if (const Season* season = CurrentSeasonalData())
        ToolTipManager::Instance()->Show(
            Localise("LOC_MONTHEVENT_CURRENCY_GEM_INFO", NameOf(*season, Kind::SeasonalSummon, 1)), summonTotal.Get(),
            {}, false);
}
void SeasonalEventUI::ShowTooltipBoost() {
    // As for the summon tokens, the name comes from the season, and the tip is attached to the
    // total.
    if (const Season* season = CurrentSeasonalData())
        ToolTipManager::Instance()->Show(
            Localise("LOC_MONTHEVENT_CURRENCY_STONE_INFO", NameOf(*season, Kind::SeasonalBoost, 1)), boostTotal.Get(),
            {}, false);
}

}  // namespace game
