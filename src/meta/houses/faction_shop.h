#pragma once
// The shelf of the player's house: what it sells for its own tokens.

#include "engine/ui/long_list.h"
#include "engine/ui/popup.h"
#include "shop/shop.h"

namespace game {

class ContentFactionPackData;

class FactionShopPopup final : public engine::Component {
public:
    void Show();

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(FactionShopPopup, base(engine::Component), fields(list), method(Show))

private:
    void Buy(int index);
    void HandleBought(const TransactionEventArgs& args);
    void ShowPurse();

    engine::Ref<engine::LongList> list;
    std::vector<const ContentFactionPackData*> packs_;
    int bought_ = -1;
};

}  // namespace game
