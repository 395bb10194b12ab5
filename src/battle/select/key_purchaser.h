#pragma once
// Sells the player keys before a battle: there is one pack, and every question about keys offers it. Base of whoever
// asks such a question; that one shows a pop-up, binds its buttons to these operations, and hears how it ended.

#include <functional>

#include "engine/core/object.h"

namespace game {

class ContentShopPackData;
class PurchaseConfirmation;
struct TransactionEventArgs;

class KeyPurchaser {
public:
    const ContentShopPackData* PurchasingKeyPack = nullptr;  // while the question is open

    void ConfirmKeyPurchase();  // if the player can't pay, he is offered what he lacks, and buys then
    void KeyPurchaseComplete(const TransactionEventArgs& args);
    void CancelKeyPurchase();

protected:
    explicit KeyPurchaser(engine::Component& self) : self_(self) {}
    virtual ~KeyPurchaser() = default;

    // The pack is picked; false, and a log line, when the catalogue has none.
    bool PickKeyPack();
    int KeysInPack() const;
    // A yes buys, everything else is a no; unless the second button does something of its own.
    void BindKeyPurchase(PurchaseConfirmation& question, std::function<void()> otherwise = {});
    void CloseKeyQuestion();
    virtual void OnKeysBought() = 0;
    virtual bool HasKeyNow() const { return false; }  // what he was asked for has come meanwhile: it isn't sold to him

private:
    engine::Component& self_;
    engine::Ref<PurchaseConfirmation> question_;
};

}  // namespace game
