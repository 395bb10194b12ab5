/*
 * Computes defaults of the global rules that follow from other values: the table of element
 * weightings and the expiry settings by object type.
 */
#include "content/config/global_config.h"

#include "content/types/object_type.h"

namespace game {

std::array<std::array<float, 5>, 5> SuggestedTeamConfig::Grid() const {
    const auto row = [](const VSWeightings& weights) {
        return std::array{weights.Light, weights.Dark, weights.Fire, weights.Earth, weights.Water};
    };
    // Rows and columns must list the elements in the same order. The weighting of fire against
    // water, for example, is in row 2, column 4.
    return {row(Light), row(Dark), row(Fire), row(Earth), row(Water)};
}

GlobalConfig::CurrencyExpireConfig::CurrencyExpireConfig(int objectType)
    : CurrencyType(ZXObjectType::ToString(objectType)) {}

engine::OrderedMap<int, GlobalConfig::CurrencyExpireConfig> GlobalConfig::DefaultExpiries() {
    engine::OrderedMap<int, CurrencyExpireConfig> configs;
    // Each entry also stores its type's name. The member defaults apply to the rest: CanExpire is
    // false, and ExpiryTime is 14 days.
    for (int type : {ZXObjectType::SoftCurrency, ZXObjectType::HardCurrency, ZXObjectType::Monster,
                     ZXObjectType::PlayerSP, ZXObjectType::Consumable, ZXObjectType::ManaStone, ZXObjectType::Rune,
                     ZXObjectType::FactionRep, ZXObjectType::FactionToken, ZXObjectType::MonsterToken,
                     ZXObjectType::Key, ZXObjectType::RaidTicket, ZXObjectType::Booster})
        configs[type] = CurrencyExpireConfig(type);
    return configs;
}

}  // namespace game
