/*
 * Shows how much the player holds of one currency and rewrites the text when the purse reports a
 * change to it. On waking, the type name and the optional kind are resolved before the first read,
 * since the lookup uses both. The particle events only drive the animator: an arrival switches the
 * pulse on, and the report that all have arrived switches it off.
 */
#include "rewards/currency_bar.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(CurrencyBar)

void CurrencyBar::OnListenerAwake() {
    CurrencyType = ZXObjectType::FromString(Type);
    // Unless the ID is non-zero and has a catalogue row, SubCurrencyType stays empty, and
    // UpdateCurrency then asks for kind 0.
    if (SubCurrencyID != 0 && ContentLayer::GetDataObject<ContentSubCurrencyData>(SubCurrencyID)) {
        SubCurrencyType = ZXObjectType::GetContentType(CurrencyType);
        if (CurrencyIcon)
            CurrencyIcon->SetSprite(CurrencyIconTable::Instance()->GetCurrencyIcon(CurrencyType, 1, SubCurrencyID));
        if (ToolTipComponent) ToolTipComponent->MessageKey = UtilityMethods::GetGachaTicketTooltip(SubCurrencyID);
    }
    UpdateCurrency();
    if (!ParticleAttractor) return;
    ParticleAttractor->arrived.Add(this, &CurrencyBar::ParticleAtDestination);
    ParticleAttractor->all_arrived.Add(this, &CurrencyBar::AllParticleAtDestination);
}

void CurrencyBar::UpdateCurrency() {
    const UserCurrencyData* purse = DataLayer::Instance()->UserCurrencyData.get();
    if (!purse || !Amount) return;
    Amount->SetContent(WriteShortly(purse->GetCurrency(CurrencyType, SubCurrencyType.empty() ? 0 : SubCurrencyID)));
}

void CurrencyBar::HandlePropertyChange(const PropertyChangedEventArgs<UserCurrencyData>& e) {
    if (e.Property == Type || (!SubCurrencyType.empty() && e.Property == SubCurrencyType)) UpdateCurrency();
}

void CurrencyBar::Pulse(bool on) {
    if (CurrencyAnimator) CurrencyAnimator->SetBool("currency_increase", on);
}

}  // namespace game
