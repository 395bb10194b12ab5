#pragma once
// The pictures and names of currencies and rewards. Both depend on the amount: a heap of coins looks different from a
// few, and a single one isn't called "coins". The pictures are listed in assets/currency_icons.json.

#include <string>
#include <vector>

#include "content/catalogue/row_number.h"
#include "core/base/singleton.h"
#include "engine/draw/sprite.h"

namespace game {

// One picture, for amounts up to the threshold. The last one also serves higher amounts.
struct CurrencyIconData {
    std::string Icon;             // a sprite in the atlas of the currencies
    std::string LocalizationKey;  // text id of the currency's name, which can have a singular and a plural
    float UpperThreshold = 0;
    RowNumber PID;  // the item that this picture is for; 0: all items of the type
    DESCRIBE(CurrencyIconData, fields(Icon, LocalizationKey, UpperThreshold, PID))
};

struct CurrencyIconEditorData {
    std::string LootType;
    std::vector<CurrencyIconData> IconList;
    int GetLootType() const;  // as a ZXObjectType
    DESCRIBE(CurrencyIconEditorData, fields(LootType, IconList))

private:
    mutable int type_ = -1;  // -1: not looked up yet
};

class CurrencyIconTable final : public MonoSingleton<CurrencyIconTable> {
public:
    std::vector<CurrencyIconEditorData> IconTable;

    // These two return nothing for a currency without a picture. `currencyType` is a ZXObjectType; `pid` matters only
    // where items have pictures of their own.
    engine::Sprite GetCurrencyIcon(int currencyType, int currencyAmount, unsigned pid = 0) const;
    std::string GetCurrencyName(int currencyType, int currencyAmount, unsigned pid = 0) const;
    static engine::Sprite GetCurrencyIconByName(const std::string& name);

    void Awake() override;

    DESCRIBE(CurrencyIconTable, fields(IconTable))

private:
    const CurrencyIconData* FindIcon(int currencyType, int currencyAmount, unsigned pid) const;
};

}  // namespace game
