/*
 * Fills in the amount, icon and tool tip for one element from the player's currency data. Refresh
 * does all of this writing; it runs when the component is enabled, when SetType accepts an element
 * and when the stone data changes. The particle events take a separate path and only switch a flag
 * of the animator.
 */
#include "ui/hud/manastone_bar.h"

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "engine/base/text.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(ManastoneBar)

void ManastoneBar::OnListenerAwake() {
    if (!ParticleAttractor) return;
    ParticleAttractor->arrived.Add(this, &ManastoneBar::ParticleAtDestination);
    ParticleAttractor->all_arrived.Add(this, &ManastoneBar::AllParticleAtDestination);
}

void ManastoneBar::SetType(ElementType newType) {
    // The two leader types are ignored, and the bar keeps its previous element.
    if (newType == ElementType::Leader || newType == ElementType::OpposingLeader) return;
    ManastoneType = newType;
    Refresh();
}

void ManastoneBar::Refresh() {
    const UserCurrencyData* purse = DataLayer::Instance()->UserCurrencyData.get();
    // Without currency data, the bar keeps showing what it had.
    if (!purse) return;
    const unsigned stone = ContentManaStoneData::GetManaStonePID(ManastoneType);
    if (Amount) Amount->SetContent(WriteShortly(purse->GetCurrency(ZXObjectType::ManaStone, stone)));
    if (Icon) Icon->SetSprite(CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::ManaStone, 1, stone));
    if (Tooltip) Tooltip->MessageKey = "TOOLTIP_REWARD_MANASTONE_" + engine::ToUpper(engine::EnumName(ManastoneType));
}

void ManastoneBar::HandlePropertyChange(const PropertyChangedEventArgs<UserCurrencyData>& e) {
    if (e.Property == "ContentManaStoneData") Refresh();
}

void ManastoneBar::Pulse(bool on) {
    // Each arriving particle sets the flag again; it is cleared only once all have arrived.
    if (ManaStoneAnimator) ManaStoneAnimator->SetBool("currency_increase", on);
}

}  // namespace game
