/*
 * Displays one nest and answers its buttons. Reset, Setup and SetPurchaseable each put the nest
 * into a state, and that state decides which animation plays and what a tap does. Setup also
 * starts a timer that keeps the time, the bar and the price of skipping up to date while an egg is
 * incubating. Hatching goes to the server as a message, skipping goes to the pop-up for it, and
 * buying goes through a confirmation to the shop.
 */
#include "monsters/incubation/incubator.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/messages/monsters.h"
#include "data/monsters/incubators_and_runes.h"
#include "data/rules/descriptions.h"
#include "engine/anim/motion.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/incubation/egg_popups.h"
#include "monsters/incubation/incubator_content.h"
#include "monsters/progression/incubator_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "shop/purchase_confirmation.h"
#include "shop/shop.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/information_pop_up.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(Incubator)

namespace {

// Null if the catalogue has no such entry, so callers must check the result.
const ContentIncubatorData* IncubatorForSale() {
    return ContentLayer::GetDataObject<ContentIncubatorData>(ContentIncubatorData::PurchaseableTID);
}

}  // namespace

void Incubator::Reset() {
    State = IncubatorState::Locked;
    Data = nullptr;
    // Emptying the handle matters as much as stopping the timer: Setup starts a new one only if
    // the handle is empty.
    TimerManager::ClearTimer(std::exchange(TimerTextHandle, {}));
    SetWords(LevelText, "");
}

// The record must not be null, since it is read straight away. The nest counts as free until the
// record says that it is in use; a finished egg then makes it ReadyToHatch, any other Incubating.
void Incubator::Setup(std::shared_ptr<PlayerIncubatorData> data) {
    Data = std::move(data);
    State = IncubatorState::Unoccupied;
    SetWords(LevelText, Localise("LOC_INCUBATOR_FREE"));
    if (Data->InUse()) {
        State = Data->Finished() ? IncubatorState::ReadyToHatch : IncubatorState::Incubating;
        SetPicture(EggImage, UtilityMethods::GetSubCurrencyIcon(Data->EggPID));
        SetWords(LevelText, CurrencyIconTable::Instance()->GetCurrencyName(ZXObjectType::Egg, 1, Data->EggPID));
    }
    // Setup can run again for the same nest while its timer is still going, and must not add
    // another.
    if (!TimerTextHandle && State == IncubatorState::Incubating) {
        // Called directly as well, so that the texts don't stay blank or outdated until the first
        // tick.
        UpdateIncubationTimeRemaining();
        TimerTextHandle = TimerManager::AddTimer(1, 0, this, &Incubator::UpdateIncubationTimeRemaining);
    }
    PopulateNotificationFromState();
}

void Incubator::UpdateIncubationTimeRemaining() {
    const double left = Data ? Data->TimeRemaining() : 0;
    // Stops the timer when the time is up or Reset has dropped the record. State is left alone
    // here; it is Setup that turns it into ReadyToHatch.
    if (left <= 0) return TimerManager::ClearTimer(std::exchange(TimerTextHandle, {}));
    SetWords(TimerText, UtilityMethods::TimeLeft(left));
    // The bar is never quite empty, so that the player can see it running.
    const double whole = Data->EndTime - Data->StartTime;
    // With 1000 seconds in all and 750 left, the bar stands at 0.25. With 990 left it would be
    // 0.01, and is raised to 0.05.
    if (TimerFill) TimerFill->SetValue(std::max(0.05f, float((whole - left) / whole)));
    SetWords(TimerSkipCostText, UtilityMethods::LocaliseNumberSeperators(
                                    UtilityMethods::GetSkipCost(*Data, *DataLayer::Instance()->UserGameData)));
}

// Each nest that the player has bought makes the next one more expensive.
void Incubator::SetPurchaseable() {
    State = IncubatorState::Purchasable;
    // Counts only nests of the kind that is for sale. A player with three nests, two of them of
    // this kind, gets the price for owned = 2.
    const int owned = int(std::ranges::count_if(DataLayer::Instance()->PlayerIncubators.List(), [](const auto& each) {
        return each->PID == ContentIncubatorData::PurchaseableTID;
    }));
    if (const auto* incubator = IncubatorForSale()) {
        SetWords(CostText, UtilityMethods::LocaliseNumberSeperators(incubator->GetCostValue(owned)));
        SetWords(LevelText, incubator->InterfaceName);
    }
    PopulateNotificationFromState();
}

void Incubator::PopulateFromState() const {
    // Indexed by the number of the state, so the order must match IncubatorState. A new state
    // needs its trigger at the same position, or the lookup picks a wrong one or runs past the
    // end.
    static constexpr const char* kTriggers[] = {"Locked", "PurchaseLocked", "Available", "Waiting", "Hatch"};
    if (Animator) Animator->Trigger(kTriggers[size_t(State)]);
}

void Incubator::EnableNotification(bool enable) {
    SetShown(EggHatchedNotification, enable);
    SetShown(Highlight, enable);
}

// ---- Called by the buttons ----

void Incubator::Tap() {
    if (State == IncubatorState::Unoccupied) return AskForEgg();
    if (State != IncubatorState::ReadyToHatch || ServerWait::Showing()) return;
    // State is only as fresh as the last Setup, so the record itself is checked before anything is
    // sent.
    if (UtilityMethods::WhyNotHatch(Data.get())) return;
    if (!MonsterCollectionSystem::Instance()->CanAddMonster(true, 1)) return;
    // The highlight goes at once, without waiting for the server's reply.
    EnableNotification(false);
    ZXAudioManager::PlayOneShot(SoundEvent::IconUp);
    ServerWait::Show();
    Dispatcher::Send(MEndIncubation::CMsg{.UserID = OrvaneAccounts::UserID(), .IncubatorID = Data->ID});
}

void Incubator::AskForEgg() {
    // Looks for the egg items on the screen, not in the player's data, because the same objects
    // are animated below.
    const auto eggs = engine::Object::FindAll<EggCollectionItem>();
    if (eggs.empty())
        return InformationPopUp::ShowInfoPopUp("LOC_INCUBATOR_NO_EGGS_HEADER", "LOC_INCUBATOR_NO_EGGS",
                                               InformationType::Negative);
    IncubatorSystem& system = *IncubatorSystem::Instance();
    if (system.EggSellMode) system.LeaveSellMode();  // otherwise a tap on an egg would offer to sell it
    InformationPopUp::ShowInfoPopUp("LOC_INCUBATOR_EMPTY_HEADER", "LOC_INCUBATOR_EMPTY_BODY", InformationType::Neutral);
    for (const EggCollectionItem* egg : eggs)
        engine::Motion::Punch(egg->GetObject(), 0.15f, 0.5f);  // draws attention to the eggs in the basket
}

void Incubator::SetInviting(bool inviting) {
    engine::Motion::SetFade(Plus, inviting ? 1.f : 0.f);
}

void Incubator::Skip() {
    IncubatorSystem& system = *IncubatorSystem::Instance();
    if (!system.Content || !Data) return;
    // The pop-up shares this nest's record, so it follows the same remaining time. If the egg is
    // already done, it closes instead of opening.
    system.Content->SkipPopup->Show(Data);
    system.SkipIncubationTappedEvent.Raise();
}

void Incubator::Buy() {
    const auto* incubator = IncubatorForSale();
    if (!incubator || !CostText) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    // The question quotes the price from CostText, so SetPurchaseable must have filled that in
    // before.
    PurchaseConfirmation* question = ShopUserInterface::Instance()->ShowPurchaseConfirmation(
        CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Incubator, 1, incubator->PID),
        incubator->InterfaceName, CostText->Content(), "1", ZXObjectType::HardCurrency,
        Localise("TOOLTIP_REWARD_INCUBATOR") + " " + Localise("LOC_INCUBATOR_PRICES"), false);
    if (question) question->WhenAnswered(this, [this] { OnPurchaseConfirmed(); });
}

void Incubator::OnPurchaseConfirmed() {
    // The entry is looked up afresh, as the answer comes some time after the question. The shop
    // receives the entry alone, not the price text that was shown.
    if (const auto* incubator = IncubatorForSale()) Shop::Instance()->PurchaseItem(*incubator);
}

}  // namespace game
