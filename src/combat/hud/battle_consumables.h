#pragma once
// Consumables in a battle: a few beside the fighting creatures, and a bag that opens a popup with all of them.

#include <vector>

#include "combat/hud/item_activation_fx.h"
#include "combat/hud/modifier_icons.h"
#include "combat/hud/modifier_panel.h"
#include "combat/system/combat_system_base.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/popup.h"
#include "engine/ui/text.h"

namespace game {

class ConsumableSlotItem;
class ContentConsumableData;
struct TransactionEventArgs;

// A consumable beside the creatures. A tap uses it, or offers to buy more if none are left. Holding it shows what it
// does.
class ConsumableActivator final : public ListenerHandlerComponent<IDataObserver<UserCurrencyData>> {
public:
    engine::Ref<engine::Button> ActivationButton, PurchaseButton;
    engine::Ref<engine::Text> ItemCount, PurchaseCount;
    engine::Ref<engine::Image> ItemIcon, PurchaseIcon;
    engine::Ref<engine::Animator> ConsumableAnimator;
    unsigned ConsumablePID = 0;

    void Initialise(unsigned pid);
    void Refresh();
    void EnableAnimator(bool enable);
    void OnClick();

    DESCRIBE(ConsumableActivator, base(Component),
             fields(ActivationButton, PurchaseButton, ItemCount, ItemIcon, PurchaseIcon),
             optional(PurchaseCount, ConsumableAnimator), method(OnClick))

private:
    void OnListenerAwake() override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserCurrencyData>& e) override;
    void OnTransactionComplete(const TransactionEventArgs& transaction);
    engine::Routine TellWhatItIs();
    engine::TaskHandle held_;
};

class ConsumableActivationPanel final : public engine::Component {
public:
    static constexpr float LOW_HEALTH_THRESHOLD = 0.5f;

    engine::Ref<engine::Button> PopupButton;
    engine::Ref<engine::Animator> PanelAnim, IconAnimator;
    engine::Ref<engine::Object> LowHealthHint;
    engine::Ref<engine::CanvasGroup> CanvasGroup;
    std::vector<engine::Ref<ConsumableActivator>> ConsumableSlots;
    bool Initialised = false;
    bool IsEnabled = true;
    bool HasTriggeredHealthNotification = false;

    void Initialise();
    void Teardown();
    void ShowPopup();
    void SetEnabled(bool enabled);
    void SetVisible(bool visible);  // stays hidden until the player has unlocked consumables
    // Highlights the bag, because the player's creature on the field is low on health. Does so again only after that
    // creature has recovered, or another one has taken over.
    void ShowLowHealthNotification();
    void HideLowHealthNotification();

    void Update() override;

    DESCRIBE(ConsumableActivationPanel, base(Component),
             fields(PopupButton, LowHealthHint, CanvasGroup, ConsumableSlots), optional(PanelAnim, IconAnimator),
             method(ShowPopup))

private:
    void HandleDamageTaken(TeamBase* sender, const CombatSystemBase::DamageTakenEventArgs& args);
    void LookAfterPlayer();
    engine::Ref<CombatantBase> in_need_;
};

// A consumable in the popup. Before a battle, it can be equipped, and in a battle, it can be used. A player who has
// none can buy it.
class ConsumableSelectItem final : public ListenerHandlerComponent<IDataObserver<UserCurrencyData>> {
public:
    engine::Event<> CloseSelectPopup;
    engine::Ref<engine::Image> Icon, CostType;
    engine::Ref<engine::Text> Name, Note, Amount, CostAmount;
    engine::Ref<engine::Object> ItemEquippedTick, EquipObject, ItemInUseObject, UseObject, BuyObject, Button, Highlight;
    engine::Color NoItemColor, SomeItemColor;
    const ContentConsumableData* ContentData = nullptr;
    engine::Ref<ConsumableSlotItem> SelectedSlot;  // the slot to fill; null in a battle
    engine::Ref<engine::Canvas> ParentCanvas;
    bool IsPendingPurchase = false;
    int AmountValue = 0;

    void Initialise(const ContentConsumableData& data, engine::Ref<engine::Canvas> canvas);
    void Refresh(ConsumableSlotItem* slot);
    EffectType GetEffectType() const;
    bool IsOwned() const;

    // ---- Methods for its buttons ----
    void OnEquip();
    void OnUse();
    void OnPurchase();
    void OnInfo();
    void OnSelectEquipped();

    void OnDisable() override;

    DESCRIBE(ConsumableSelectItem, base(Component),
             fields(Icon, CostType, Name, Note, Amount, CostAmount, UseObject, BuyObject, Button, NoItemColor,
                    SomeItemColor),
             optional(ItemEquippedTick, EquipObject, ItemInUseObject, Highlight),
             method(OnEquip, OnUse, OnPurchase, OnInfo, OnSelectEquipped))

private:
    void OnListenerAwake() override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserCurrencyData>& e) override;
    void OnTransactionComplete(const TransactionEventArgs& transaction);
};

class ConsumableSelectPopup final : public engine::Component {
public:
    engine::Ref<ConsumableSelectItem> ItemPrefab;
    engine::Ref<engine::Object> Content;
    engine::Ref<engine::Popup> PopupAnim;
    engine::Ref<engine::Canvas> ParentCanvas;
    engine::Ref<engine::RectTransform> BackgroundImage;
    float sizeDeltaY = 1200;  // height of the background with more than three items

    void Initialise();
    void Teardown();
    void Show(ConsumableSlotItem* slot = nullptr);
    void Hide();
    void HideNotifications();

    DESCRIBE(ConsumableSelectPopup, base(Component),
             fields(ItemPrefab, Content, PopupAnim, BackgroundImage, sizeDeltaY), optional(ParentCanvas), method(Hide))

private:
    std::vector<engine::Ref<ConsumableSelectItem>> ConsumableItems;
    engine::Vec2 defaultAnchoredPosition, defaultBackgroundSize;
};

}  // namespace game
