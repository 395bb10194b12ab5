#include "battle/select/key_purchaser.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/shop.h"
#include "content/types/states.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "frame/pop_up_handler.h"
#include "navigation/state_manager.h"
#include "shop/purchase_confirmation.h"
#include "shop/shop.h"
#include "ui/zx_audio_manager.h"

namespace game {

namespace {

constexpr unsigned kKeyPack = 631161040;

}  // namespace

bool KeyPurchaser::PickKeyPack() {
    PurchasingKeyPack = ContentLayer::GetDataObject<ContentShopPackData>(kKeyPack);
    if (!PurchasingKeyPack) engine::LogError("The pack of keys is missing in the content: " + engine::ToText(kKeyPack));
    return PurchasingKeyPack;
}

int KeyPurchaser::KeysInPack() const {
    const std::vector<RewardData> rewards = PurchasingKeyPack->ItemsInPack.GetRewards(RewardSourceType::Invalid);
    return rewards.empty() ? 0 : rewards.front().Quantity;
}

void KeyPurchaser::BindKeyPurchase(PurchaseConfirmation& question, std::function<void()> otherwise) {
    question_ = &question;
    question.ClearEvents();
    // The listener of an earlier purchase may still be there, if the player went to the market for gems, but bought
    // something else.
    Shop::Instance()->TransactionComplete.RemoveAll(&self_);
    const auto cancel = [this] { CancelKeyPurchase(); };
    if (question.Confirm) question.Confirm->Clicked.Add(&self_, [this] { ConfirmKeyPurchase(); });
    if (question.Cancel) question.Cancel->Clicked.Add(&self_, otherwise ? std::move(otherwise) : cancel);
    if (question.BGButton) question.BGButton->Clicked.Add(&self_, cancel);
    if (question.SystemButtonHandler) question.SystemButtonHandler->BackButtonPressed.Add(&self_, cancel);
}

void KeyPurchaser::ConfirmKeyPurchase() {
    if (!PurchasingKeyPack) return;
    if (HasKeyNow()) {
        CloseKeyQuestion();
        return OnKeysBought();
    }
    Shop& shop = *Shop::Instance();
    shop.TransactionComplete.RemoveAll(&self_);
    shop.TransactionComplete.Add(&self_, [this](const TransactionEventArgs& args) { KeyPurchaseComplete(args); });
    shop.PurchaseItem(*PurchasingKeyPack);
}

// If the player declines to buy missing gems, the question about keys stays open.
void KeyPurchaser::KeyPurchaseComplete(const TransactionEventArgs& args) {
    if (args.PID != kKeyPack) return;
    Shop::Instance()->TransactionComplete.RemoveAll(&self_);
    if (args.FailureReason == Shop::kUserCancelled) return;
    CloseKeyQuestion();
    // A player who is in the market by now may want the keys for something else.
    if (args.Success && !StateManager::IsState<State::Shop>()) OnKeysBought();
}

void KeyPurchaser::CancelKeyPurchase() {
    CloseKeyQuestion();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
}

void KeyPurchaser::CloseKeyQuestion() {
    if (question_) PopUpHandler::Instance()->RemovePopUp(*question_);
    question_ = nullptr;
    PurchasingKeyPack = nullptr;
}

}  // namespace game
