#pragma once
// How currencies and rewards look and what they are called: a few coins and a heap of them are two pictures, one coin
// and two coins are two words. The pictures are listed in assets/currency_icons.json.

#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "engine/draw/sprite.h"

namespace game {

// The PID of an item. Files can have its name in the content instead.
struct ItemNumber {
    unsigned value = 0;
};

// One picture, for amounts up to the threshold.
struct CurrencyIconData {
    std::string Icon;             // in the atlas of the currencies
    std::string LocalizationKey;  // "[plural|coin|coins]"
    float UpperThreshold = 0;
    ItemNumber PID;  // the one item that it shows; 0: any of the kind
    DESCRIBE(CurrencyIconData, fields(Icon, LocalizationKey, UpperThreshold, PID))
};

struct CurrencyIconEditorData {
    std::string LootType;
    std::vector<CurrencyIconData> IconList;
    int GetLootType() const;  // as a ZXObjectType
    DESCRIBE(CurrencyIconEditorData, fields(LootType, IconList))

private:
    mutable int type_ = -1;  // not asked yet
};

class CurrencyIconTable final : public MonoSingleton<CurrencyIconTable> {
public:
    std::vector<CurrencyIconEditorData> IconTable;

    // None, and no name, for what has no picture. The kind is a ZXObjectType; the PID counts where each item has its
    // own.
    engine::Sprite GetCurrencyIcon(int currencyType, int currencyAmount, unsigned pid = 0) const;
    std::string GetCurrencyName(int currencyType, int currencyAmount, unsigned pid = 0) const;
    static engine::Sprite GetCurrencyIconByName(const std::string& name);

    void Awake() override;

    DESCRIBE(CurrencyIconTable, fields(IconTable))

private:
    const CurrencyIconData* FindIcon(int currencyType, int currencyAmount, unsigned pid) const;
};

}  // namespace game

template <>
struct engine::Codec<game::ItemNumber> {
    static void Read(game::ItemNumber& value, Reader& in);
    static void Write(const game::ItemNumber& value, Writer& out) { out.Put(std::uint64_t(value.value)); }
};
