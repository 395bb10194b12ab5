/*
 * Fills the banner with its two texts and the consumable's icon, then starts the animation, which
 * reports its end through AnimationWaitFinished.
 */
#include "combat/hud/item_activation_fx.h"

#include "content/catalogue/currency_icon_table.h"
#include "content/types/object_type.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(ItemActivationFX)

void ItemActivationFX::StartItemFX(const std::string& top, const std::string& bottom, unsigned pid) {
    // Cleared before the animation starts, so that its report can't be overwritten.
    AnimWaitFinished = false;
    if (Text1) Text1->SetContent(top);
    if (Text2) Text2->SetContent(bottom);
    if (ItemIcon) ItemIcon->SetSprite(CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Consumable, 1, pid));
    engine::Play(ItemAnims, "Start", this);
}

}  // namespace game
