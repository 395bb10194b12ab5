#include "shop/shop_user_interface.h"

#include "data/util/object_type.h"
#include "rewards/hud/currency_fly_up.h"
#include "shop/shop_purchase_confirmation.h"
#include "ui/frame/pop_up_handler.h"

namespace game {

SYSTEM(ShopUserInterface)

PurchaseConfirmation* ShopUserInterface::ShowPurchaseConfirmation(const engine::Sprite& icon,
                                                                  const std::string& itemName,
                                                                  const std::string& purchaseCost,
                                                                  const std::string& quantity, int costType,
                                                                  const std::string& description, bool showCurrency) {
    PurchaseConfirmation* question =
        PopUpHandler::Instance()->RequestPopUp(PopUpHandler::PopUpType::ShopPurchaseConfirmation,
                                               "LOC_CONFIRM_PURCHASE", "LOC_CONFIRMATION_BODY", purchaseCost, costType);
    if (auto* with_picture = dynamic_cast<ShopPurchaseConfirmation*>(question))
        with_picture->SetShopItemDetails(icon, itemName, quantity, showCurrency, description);
    return question;
}

void ShopUserInterface::ShowRewardPanels(const std::vector<RewardData>& mergedRewards, float displayHeight,
                                         bool onlyDisplayIncrement, float showDelay) {
    if (auto* gains = engine::Object::FindFirst<CurrencyFlyUp>())
        gains->DisplayRewardPanels(mergedRewards, displayHeight, onlyDisplayIncrement, showDelay);
}

engine::Routine ShopUserInterface::ShowCurrencyParticles(std::vector<RewardData> rewards,
                                                         engine::Ref<engine::Object> spawnLocation) {
    const auto gained = [&rewards](int kind) {
        int sum = 0;
        for (const RewardData& reward : rewards) sum += reward.RewardType == kind ? reward.Quantity : 0;
        return std::max(sum, 0);
    };
    const int coins = gained(ZXObjectType::SoftCurrency), gems = gained(ZXObjectType::HardCurrency);
    const engine::Ref<CurrencyFlyUp> gains = engine::Object::FindFirst<CurrencyFlyUp>();
    if (!gains || !spawnLocation || coins + gems == 0) co_return;
    gains->InitialseCurrencyRewards(rewards, spawnLocation, nullptr, spawnLocation, nullptr, coins, gems,
                                    SoundEvent::CollectSC);
    co_await gains->Start(gains->Activate());
}

}  // namespace game
