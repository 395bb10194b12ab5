/*
 * Loads the list of currency pictures once and picks an entry by type, amount and item. Sprites
 * and names both go through FindIcon, so they come from the same entry. If loading fails, the list
 * stays empty and these look-ups return nothing.
 */
#include "content/catalogue/currency_icon_table.h"

#include <algorithm>

#include "content/localisation/localisation_manager.h"
#include "content/types/object_type.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"
#include "engine/scene/atlas.h"

namespace game {

SYSTEM(CurrencyIconTable)

int CurrencyIconEditorData::GetLootType() const {
    // A result of zero or more is kept, so later changes to LootType have no effect.
    if (type_ < 0) type_ = ZXObjectType::FromString(LootType);
    return type_;
}

void CurrencyIconTable::Awake() {
    if (!IconTable.empty()) return;
    const std::string file = "currency_icons.json";
    const engine::FileContent content = engine::Package().Read(file);
    if (!content) return engine::LogError(content.text);
    if (auto table = engine::FromAsset<std::vector<CurrencyIconEditorData>>(content.bytes, file))
        IconTable = std::move(*table);
}

// Sorts the entries that suit the item by threshold, then returns the first whose range holds the
// amount. With thresholds 10 and 100, an amount of 10 gets the first entry, 11 the second and 500
// also the second. The result points into IconTable and is valid only while that is unchanged.
const CurrencyIconData* CurrencyIconTable::FindIcon(int currencyType, int currencyAmount, unsigned pid) const {
    const auto row = std::ranges::find(IconTable, currencyType, &CurrencyIconEditorData::GetLootType);
    if (row == IconTable.end()) return nullptr;

    std::vector<const CurrencyIconData*> steps;
    for (const CurrencyIconData& step : row->IconList) {
        // A pid of 0 on either side matches everything.
        if (pid != 0 && step.PID != 0 && step.PID != pid) continue;
        // Entries with equal thresholds keep their listed order.
        steps.insert(std::ranges::upper_bound(steps, step.UpperThreshold, {}, &CurrencyIconData::UpperThreshold),
                     &step);
    }

    float from = 0;
    for (const CurrencyIconData* step : steps) {
        const bool covers = float(currencyAmount) >= from && float(currencyAmount) <= step->UpperThreshold;
        if (covers && !step->Icon.empty()) return step;
        from = step->UpperThreshold;
    }
    // Amounts above all thresholds get the last icon.
    return steps.empty() || steps.back()->Icon.empty() ? nullptr : steps.back();
}

engine::Sprite CurrencyIconTable::GetCurrencyIcon(int currencyType, int currencyAmount, unsigned pid) const {
    const CurrencyIconData* icon = FindIcon(currencyType, currencyAmount, pid);
    return icon ? GetCurrencyIconByName(icon->Icon) : engine::Sprite();
}

// Empty without an entry, a localisation manager or a text. The amount is passed on so that the
// text can be singular or plural.
std::string CurrencyIconTable::GetCurrencyName(int currencyType, int currencyAmount, unsigned pid) const {
    const CurrencyIconData* icon = FindIcon(currencyType, currencyAmount, pid);
    const LocalisationManager* texts = LocalisationManager::Instance();
    if (!icon || !texts) return {};
    return texts->LocaliseTextFromId(icon->LocalizationKey, currencyAmount).value_or("");
}

engine::Sprite CurrencyIconTable::GetCurrencyIconByName(const std::string& name) {
    return engine::FindSprite("common_currency_atlas/" + name);
}

}  // namespace game
