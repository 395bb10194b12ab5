/*
 * Lets the player use, buy and equip consumables during a battle. The panel sorts the consumables
 * into its slots and shows a hint when the creature on the field is low on health; the popup lists
 * them with buttons to use, buy or equip. Held amounts come from consumables::Held, and views
 * refresh when the user's currency data reports a change to the consumables. A purchase started in
 * the popup for a slot is remembered in IsPendingPurchase, so that the item can be equipped when
 * it arrives. The panel and popup reach each other through CombatSystemBase, which may be absent.
 */
#include "combat/hud/battle_consumables.h"

#include <algorithm>

#include "battle/battle_sound.h"
#include "board/system/drop_collection_system.h"
#include "combat/hud/consumable_slots.h"
#include "combat/hud/consumables.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/messages/battles.h"
#include "data/rules/feature_controller.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"
#include "engine/ui/event_system.h"
#include "online/orvane_accounts.h"
#include "shop/shop.h"
#include "ui/controls/small_controls.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(ConsumableActivator)
REGISTER(ConsumableActivationPanel)
REGISTER(ConsumableSelectItem)
REGISTER(ConsumableSelectPopup)

namespace {

constexpr std::string_view kConsumables = "ContentConsumableData";  // name of the property in change events

engine::Sprite IconOf(unsigned pid) {
    return CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Consumable, consumables::Held(pid), pid);
}

// Returns the player's creature on the field if it is low on health, otherwise null. Most consumables act only on this
// creature.
CombatantBase* FindCombatantInNeed() {
    // There may be no battle, no left team or no creature on the field; each of these gives null.
    // Health exactly at the threshold does not count as low.
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    CombatantBase* fighter = flow && flow->LeftTeam ? flow->LeftTeam->CurrentCombatant.Get() : nullptr;
    const bool is_in_need = fighter && !fighter->IsKnockedOut() &&
                            fighter->CurrentHealthPercentage() < ConsumableActivationPanel::LOW_HEALTH_THRESHOLD;
    return is_in_need ? fighter : nullptr;
}

}  // namespace

// ---- A consumable beside the creatures ----

void ConsumableActivator::OnListenerAwake() {
    // Both buttons share one click handler, which decides by the held amount. On buttons with a
    // HeldButton, a press also starts the timer for the tooltip and the release stops it.
    for (const auto& button : {ActivationButton, PurchaseButton}) {
        if (!button) continue;
        button->Clicked.Add(this, &ConsumableActivator::OnClick);
        auto* finger = button->GetObject()->Get<HeldButton>();
        if (!finger) continue;
        finger->Pressed.Add(this, [this] { held_ = Start(TellWhatItIs()); });
        finger->Released.Add(this, [this] { held_.Stop(); });
    }
    Shop::Instance()->TransactionComplete.Add(this, &ConsumableActivator::OnTransactionComplete);
}

void ConsumableActivator::HandlePropertyChange(const PropertyChangedEventArgs<UserCurrencyData>& e) {
    // Other changes to the currency data do not affect this view.
    if (e.Property == kConsumables) Refresh();
}

void ConsumableActivator::OnTransactionComplete(const TransactionEventArgs& transaction) {
    // Counts any consumable in the transaction, not just the one shown here, so several activators
    // may set the same flag. Setting it again does no harm.
    const bool bought = std::ranges::any_of(transaction.Results, [](const RewardData& result) {
        return result.RewardType == ZXObjectType::Consumable && result.Quantity > 0;
    });
    if (bought && !CombatSystemBase::IsNull()) CombatSystemBase::Instance()->PurchasedConsumable = true;
}

void ConsumableActivator::Initialise(unsigned pid) {
    ConsumablePID = pid;
    for (const auto& icon : {ItemIcon, PurchaseIcon})
        if (icon) icon->SetSprite(IconOf(pid));
    Refresh();
}

void ConsumableActivator::Refresh() {
    const int held = consumables::Held(ConsumablePID);
    SetWords(ItemCount, engine::ToText(held));
    // Exactly one of the two buttons is visible: with 1 or more held the one for use, with 0 the
    // one for buying.
    if (ActivationButton) ActivationButton->GetObject()->SetActive(held > 0);
    if (PurchaseButton) PurchaseButton->GetObject()->SetActive(held <= 0);
}

void ConsumableActivator::EnableAnimator(bool enable) {
    if (ConsumableAnimator) ConsumableAnimator->SetEnabled(enable);
}

void ConsumableActivator::OnClick() {
    PlayBattleSound(SoundEvent::BtnAlt);
    const auto* item = ContentLayer::GetDataObject<ContentConsumableData>(ConsumablePID);
    if (!item) return;
    // The amount is read again at the click, so the choice does not depend on which button was
    // pressed.
    if (consumables::Held(ConsumablePID) > 0)
        consumables::Use(ConsumablePID);
    else
        consumables::AskToBuy(this, *item, true);
}

// Started by a press and stopped by the release, so a press shorter than the delay shows no
// tooltip. The delay runs in real time.
engine::Routine ConsumableActivator::TellWhatItIs() {
    constexpr float kLongerThanTap = 0.45f;
    co_await engine::RealSeconds(kLongerThanTap);
    const auto* item = ContentLayer::GetDataObject<ContentConsumableData>(ConsumablePID);
    if (!item) co_return;
    // The press now counts as a request for information, so it is consumed to keep it from also
    // acting as a click that uses or buys the item.
    if (engine::EventSystem* events = engine::EventSystem::Current()) events->ConsumePress();
    ToolTipManager::Instance()->Show(item->InterfaceName + ": " + item->InterfaceDescription, this, {}, false);
}

// ---- The panel with these consumables and the bag ----

void ConsumableActivationPanel::Initialise() {
    if (!FeatureController::IsFeatureUnlocked(Feature::Consumables)) return GetObject()->SetActive(false);
    // Returns without setting Initialised while the table is not loaded, so a later call can still
    // fill the slots. After success, further calls do nothing.
    if (Initialised || !ContentLayer::IsTableLoaded<ContentConsumableData>()) return;

    std::vector<const ContentConsumableData*> items;
    for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentConsumableData>()) items.push_back(item);
    // First come the equipped consumables that the player still has, then the ones that they have most of.
    const std::vector<unsigned>& packed = DataLayer::Instance()->UserGameData->EquippedConsumables;
    // Sorts from high to low by position in the equipment, then amount, then price. With 7, 9 and
    // 4 equipped and held, they score 3, 2 and 1; anything else, including an equipped item that
    // has run out, scores 0. Full ties keep the order of the table.
    std::ranges::stable_sort(items, std::greater(), [&packed](const ContentConsumableData* item) {
        const int held = consumables::Held(item->PID);
        const auto from_last = held > 0 ? packed.end() - std::ranges::find(packed, item->PID) : 0;
        return std::tuple(from_last, held, item->PurchaseCostValue);
    });
    for (size_t i = 0; i < ConsumableSlots.size(); ++i) {
        // Slots beyond the number of consumables are hidden.
        ConsumableSlots[i]->GetObject()->SetActive(i < items.size());
        if (i < items.size()) ConsumableSlots[i]->Initialise(items[i]->PID);
    }
    if (!CombatSystemBase::IsNull())
        CombatSystemBase::Instance()->DamageTakenEvent.Add(this, &ConsumableActivationPanel::HandleDamageTaken);
    Initialised = true;
}

void ConsumableActivationPanel::Teardown() {
    // The battle may already be gone when the panel is torn down, and then there is no event to
    // leave.
    if (!CombatSystemBase::IsNull())
        CombatSystemBase::Instance()->DamageTakenEvent.Remove(this, &ConsumableActivationPanel::HandleDamageTaken);
}

// Opens the popup without a slot, for using and buying and not for equipping. The event is raised
// even if the battle has no popup.
void ConsumableActivationPanel::ShowPopup() {
    if (DropCollectionSystem* board = DropCollectionSystem::TypedInstance()) board->ClearHints();
    if (CombatSystemBase::IsNull()) return;
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    if (battle.ConsumableSelectPopup) battle.ConsumableSelectPopup->Show();
    battle.ConsumablePopupShown.Raise();
}

void ConsumableActivationPanel::SetVisible(bool visible) {
    // A locked feature keeps the panel hidden whatever the caller asks for.
    GetObject()->SetActive(visible && FeatureController::IsFeatureUnlocked(Feature::Consumables));
}

void ConsumableActivationPanel::SetEnabled(bool enabled) {
    IsEnabled = enabled;
    if (PanelAnim) PanelAnim->Play(enabled ? "Active" : "Inactive");
    for (const auto& slot : ConsumableSlots) slot->EnableAnimator(enabled);
    if (CanvasGroup) CanvasGroup->SetInteractable(enabled);
    // Speed 0 freezes the icon in its current pose.
    if (IconAnimator) IconAnimator->speed = enabled ? 1 : 0;
    // The creature may have become low on health while the panel was disabled, when
    // LookAfterPlayer shows nothing.
    if (enabled && FindCombatantInNeed()) ShowLowHealthNotification();
}

void ConsumableActivationPanel::HandleDamageTaken(TeamBase*, const CombatSystemBase::DamageTakenEventArgs&) {
    LookAfterPlayer();
}

void ConsumableActivationPanel::LookAfterPlayer() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    // During automatic play the hint is left out, as it is while the panel is disabled.
    if (IsEnabled && !(board && board->AutoPlay) && FindCombatantInNeed()) ShowLowHealthNotification();
}

void ConsumableActivationPanel::Update() {
    // Compares the creature in need with that of the last frame. A change means that one fell low,
    // recovered, was knocked out or was swapped, so the old hint goes and a new one is allowed.
    // The flag has to be cleared before LookAfterPlayer, or ShowLowHealthNotification would return
    // at once.
    const engine::Ref<CombatantBase> in_need = FindCombatantInNeed();
    if (in_need == in_need_) return;
    in_need_ = in_need;
    HasTriggeredHealthNotification = false;
    HideLowHealthNotification();
    LookAfterPlayer();
}

void ConsumableActivationPanel::ShowLowHealthNotification() {
    // Gives one hint for each need. Once the popup has hidden it, more damage to the same creature
    // does not bring it back; the flag is cleared when Update sees a change.
    if (HasTriggeredHealthNotification) return;
    HasTriggeredHealthNotification = true;
    SetShown(LowHealthHint, true);
}

void ConsumableActivationPanel::HideLowHealthNotification() {
    SetShown(LowHealthHint, false);
}

// ---- A consumable in the popup ----

void ConsumableSelectItem::OnListenerAwake() {
    Shop::Instance()->TransactionComplete.Add(this, &ConsumableSelectItem::OnTransactionComplete);
}

void ConsumableSelectItem::OnDisable() {
    // Otherwise the highlight would still be there when the item is shown again.
    SetShown(Highlight, false);
}

EffectType ConsumableSelectItem::GetEffectType() const {
    return ContentData ? ContentData->CombatEffect : EffectType::Invalid;
}

bool ConsumableSelectItem::IsOwned() const {
    return ContentData && consumables::Held(ContentData->PID) > 0;
}

void ConsumableSelectItem::Initialise(const ContentConsumableData& data, engine::Ref<engine::Canvas> canvas) {
    // Keeps a pointer to the record and no copy, so the record must outlive this item. The popup
    // passes records from the content table.
    ContentData = &data;
    ParentCanvas = canvas;
    if (Icon) Icon->SetSprite(IconOf(data.PID));
    if (CostType) CostType->SetSprite(CurrencyIconTable::Instance()->GetCurrencyIcon(data.GetCostType(), 0));
    SetWords(CostAmount, UtilityMethods::LocaliseNumberSeperators(data.GetCostValue()));
    if (Button) Button->SetName("Consumable_" + engine::ToText(data.PID));
    Refresh(nullptr);
}

void ConsumableSelectItem::Refresh(ConsumableSlotItem* slot) {
    // Null means that the popup was opened for no particular slot. OnEquip then does nothing, and
    // HandlePropertyChange just refreshes.
    SelectedSlot = slot;
    if (!ContentData) return;
    AmountValue = consumables::Held(ContentData->PID);
    const bool owned = AmountValue > 0;
    const bool on_offer = !ContentData->IsDeprecated && ContentData->IsPurchasable;
    // An item that is no longer sold stays visible as long as the player holds some of it.
    GetObject()->SetActive(on_offer || owned);
    if (!on_offer && !owned) return;

    SetWords(Name, ContentData->InterfaceName);
    SetWords(Note, ContentData->InterfaceDescription);
    SetWords(Amount, engine::ToText(AmountValue));
    if (Amount) Amount->SetColor(owned ? SomeItemColor : NoItemColor);
    const std::vector<unsigned>& equipment = DataLayer::Instance()->UserGameData->EquippedConsumables;
    const bool equipped = engine::Contains(equipment, ContentData->PID);
    SetShown(BuyObject, !owned);
    SetShown(ItemEquippedTick, equipped);
    // An equipped item that has run out keeps its tick, but offers buying and is not shown as in
    // use.
    SetShown(ItemInUseObject, equipped && owned);
    SetShown(EquipObject, !equipped && owned);
    SetShown(UseObject, owned);
    // Opening the popup again forgets a purchase that was still pending.
    IsPendingPurchase = false;
}

void ConsumableSelectItem::HandlePropertyChange(const PropertyChangedEventArgs<UserCurrencyData>& e) {
    if (e.Property != kConsumables || !ContentData) return;
    if (!SelectedSlot) return Refresh(nullptr);
    // The order of the tests matters: the flag is cleared only once the item is owned, so an
    // earlier change to the consumables does not use it up.
    if (!IsOwned() || !std::exchange(IsPendingPurchase, false)) return;  // not the purchase that was started here
    const std::vector<unsigned>& equipment = DataLayer::Instance()->UserGameData->EquippedConsumables;
    // An item that is already equipped needs no new place, so the popup just closes.
    if (engine::Contains(equipment, ContentData->PID))
        CloseSelectPopup.Raise();
    else if (ContentData->PID != SelectedSlot->ConsumablePID)
        OnEquip();
}

void ConsumableSelectItem::OnTransactionComplete(const TransactionEventArgs& transaction) {
    if (!transaction.Success) IsPendingPurchase = false;  // otherwise a purchase of this item elsewhere would equip it
}

void ConsumableSelectItem::OnEquip() {
    if (!SelectedSlot || !ContentData) return;
    UserData& user = *DataLayer::Instance()->UserGameData;
    std::vector<unsigned> equipment = user.EquippedConsumables;
    const auto place = std::ranges::find(equipment, SelectedSlot->ConsumablePID);
    // The chosen item takes the place of the one in the slot: with 3, 5 and 8 equipped, choosing 9
    // for the slot of 5 gives 3, 9 and 8. The list stays unchanged if 9 is already in it or 5 is
    // not, but the popup closes either way.
    if (!engine::Contains(equipment, ContentData->PID) && place != equipment.end()) {
        *place = ContentData->PID;
        // Has to come before the message, which takes the list by move. The local data changes
        // without waiting for an answer.
        user.EquippedConsumables = equipment;
        Dispatcher::Send(
            MEquippedConsumables::CMsg{.UserID = OrvaneAccounts::UserID(), .ConsumablePIDs = std::move(equipment)});
    }
    OnSelectEquipped();
}

void ConsumableSelectItem::OnSelectEquipped() {
    PlayBattleSound(SoundEvent::BtnSelect);
    CloseSelectPopup.Raise();
}

void ConsumableSelectItem::OnUse() {
    PlayBattleSound(SoundEvent::BtnAlt);
    // IsOwned also covers a missing record, so ContentData can be used here.
    if (IsOwned()) consumables::Use(ContentData->PID);
    CloseSelectPopup.Raise();
}

void ConsumableSelectItem::OnPurchase() {
    if (!ContentData) return;
    PlayBattleSound(SoundEvent::BtnSelect);
    // The purchase becomes pending through the callback and not at the tap itself, since the
    // player is asked first.
    consumables::AskToBuy(this, *ContentData, true, [this] { IsPendingPurchase = true; });
}

void ConsumableSelectItem::OnInfo() {
    if (ContentData) ToolTipManager::Instance()->Show(ContentData->InterfaceDescription, this, {}, false, ParentCanvas);
}

// ---- The popup ----

void ConsumableSelectPopup::Initialise() {
    // The items are made once. While the table is not loaded the list stays empty, so a later call
    // tries again.
    if (!ContentLayer::IsTableLoaded<ContentConsumableData>() || !ConsumableItems.empty()) return;
    for (const auto& [pid, data] : ContentLayer::GetTableContents<ContentConsumableData>()) {
        const bool on_offer = !data->IsDeprecated && data->IsPurchasable;
        if (!on_offer && consumables::Held(pid) <= 0) continue;
        ConsumableSelectItem* item = engine::Copy(ItemPrefab, Content);
        if (!item) return;
        item->Initialise(*data, ParentCanvas);
        // An item cannot close the popup itself; it raises this event. Teardown removes the
        // handler again.
        item->CloseSelectPopup.Add(this, &ConsumableSelectPopup::Hide);
        ConsumableItems.push_back(item);
    }
    if (!BackgroundImage) return;
    // Remembers the original layout before Show changes it, so that Show can return to it for
    // short lists.
    defaultBackgroundSize = BackgroundImage->SizeDelta();
    defaultAnchoredPosition = BackgroundImage->AnchoredPosition();
}

void ConsumableSelectPopup::Teardown() {
    // An item may have been destroyed before the popup, so each reference is checked.
    for (const auto& item : ConsumableItems)
        if (item) item->CloseSelectPopup.Remove(this, &ConsumableSelectPopup::Hide);
}

void ConsumableSelectPopup::Show(ConsumableSlotItem* slot) {
    // Amounts and equipment may have changed since the last time, and each item needs to know the
    // slot it is being chosen for.
    for (const auto& item : ConsumableItems) item->Refresh(slot);
    if (BackgroundImage) {
        // Up to three items fit the original background; from the fourth on it gets the height
        // sizeDeltaY and moves to position zero.
        const bool many = ConsumableItems.size() > 3;
        BackgroundImage->SetSizeDelta(many ? engine::Vec2{defaultBackgroundSize.x, sizeDeltaY} : defaultBackgroundSize);
        BackgroundImage->SetAnchoredPosition(many ? engine::Vec2{} : defaultAnchoredPosition);
    }
    GetObject()->SetActive(true);
    if (PopupAnim) PopupAnim->Open();
}

void ConsumableSelectPopup::Hide() {
    // Closing the popup also dismisses the hint about low health, whether or not a consumable was
    // used.
    HideNotifications();
    if (PopupAnim)
        PopupAnim->Close();  // also hides the popup at the end of the animation
    else
        GetObject()->SetActive(false);
}

void ConsumableSelectPopup::HideNotifications() {
    const CombatSystemBase* battle = CombatSystemBase::IsNull() ? nullptr : CombatSystemBase::Instance();
    if (battle && battle->ConsumableActivationPanel) battle->ConsumableActivationPanel->HideLowHealthNotification();
}

}  // namespace game
