#pragma once
// Base class for screens that sell keys to the player. There is only one pack of keys, and every question about keys
// offers it. The derived class opens the pop-up, and passes it to BindKeyPurchase. OnKeysBought is called when the
// player has got the keys, unless the market is open by then.

#include <functional>

#include "engine/core/object.h"

namespace game {

class ContentShopPackData;
class PurchaseConfirmation;
struct TransactionEventArgs;

class KeyPurchaser {
public:
    const ContentShopPackData* PurchasingKeyPack = nullptr;  // what the question offers

    void ConfirmKeyPurchase();  // a player who can't pay is first offered what is missing
    void KeyPurchaseComplete(const TransactionEventArgs& args);
    void CancelKeyPurchase();

protected:
    explicit KeyPurchaser(engine::Component& self) : self_(self) {}
    virtual ~KeyPurchaser() = default;

    // Sets PurchasingKeyPack. Returns false and logs an error if the catalogue has no pack of keys.
    bool PickKeyPack();
    int KeysInPack() const;
    // Confirming buys the keys, everything else closes the question. `otherwise` replaces the action of the cancel
    // button.
    void BindKeyPurchase(PurchaseConfirmation& question, std::function<void()> otherwise = {});
    void CloseKeyQuestion();
    virtual void OnKeysBought() = 0;
    virtual bool HasKeyNow() const { return false; }  // true: the player has got a key meanwhile, and needn't buy any

private:
    engine::Component& self_;
    engine::Ref<PurchaseConfirmation> question_;
};

}  // namespace game
