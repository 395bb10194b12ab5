/*
 * Fills in the level-up question with three pairs of stock and cost, and skips a text or image
 * that isn't there.
 */
#include "frame/confirmation_popup_level_up.h"

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"

namespace game {

REGISTER(ConfirmationPopupLevelUp)

void ConfirmationPopupLevelUp::SetExtraDetails(int element, int elemCost, int elemTotal, int wcCost, int wcTotal,
                                               int scCost, int scTotal) {
    // The stock goes in before the cost: with 120 stones and a cost of 50, the text gets 120, then
    // 50.
    const auto write = [](const engine::Ref<engine::Text>& line, int total, int cost) {
        if (line) line->SetContent(Localise("LOC_ENHANCE_COST", total, cost));
    };
    // Hides the whole group at a cost of 0; its text is still written below.
    if (Wildcards) Wildcards->SetActive(wcCost > 0);
    if (ElementIcon)
        ElementIcon->SetSprite(CurrencyIconTable::Instance()->GetCurrencyIcon(
            ZXObjectType::ManaStone, 0, ContentManaStoneData::GetManaStonePID(ElementType(element))));
    write(Element, elemTotal, elemCost);
    write(Wildcard, wcTotal, wcCost);
    write(SC, scTotal, scCost);
}

}  // namespace game
