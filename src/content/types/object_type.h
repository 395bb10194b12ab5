#pragma once
// The kinds of objects that a reward, a price, a roll or a shop item can be. Messages, records and some content tables
// contain their numbers; other tables and reward texts use their names.

#include <string_view>
#include <vector>

#include "engine/data/type_info.h"

namespace game {

struct ZXObjectType {
    static constexpr int Ignore = -1, Invalid = 0, GachaHidden = 1, GachaTicket = 2, SoftCurrency = 3, HardCurrency = 4,
                         SocialCurrency = 5, Bundle = 6, Monster = 7, MonsterXP = 8, PlayerXP = 9, PlayerSP = 10,
                         PlayerSPLimit = 11, Medal = 12, Consumable = 13, Set = 14, ManaStone = 15, Rune = 16,
                         Fuel = 17, Incubator = 18, FuelPack = 19, FactionRep = 20, FactionToken = 21, FactionPack = 22,
                         MonsterToken = 23, Ad = 24, Free = 25, Key = 26, KeyLimit = 27, RaidTicket = 28, Chest = 29,
                         Trophy = 30, SeasonalSummon = 31, SeasonalBoost = 32, Booster = 33, ShopPack = 34, Egg = 35,
                         NewGachaTicket = 36;

    // Unknown names are Invalid. So are the retired kinds Fuel and FuelPack, in both directions.
    static int FromString(std::string_view input);
    static std::string_view ToString(int input);

    static int FromRollType(int rollType);  // takes a ZXRollType

    // Takes the class name of a rolled object. Returns Ignore for unknown classes.
    static int FromRollableType(std::string_view type);
    template <engine::Described T>
    static int FromRollable(const T& rollable) {
        return FromRollableType(engine::TypeOfObject(rollable).Name());
    }

    // Takes the exact class name of a content record. Returns Invalid for unknown classes.
    static int FromContentType(std::string_view type);
    template <engine::Described T>
    static int FromContent(const T& record) {
        return FromContentType(engine::TypeOfObject(record).Name());
    }
    // Returns the class of the records that define items of this kind. For some kinds, such as Monster, returns "" and
    // logs an error.
    static std::string_view GetContentType(int type);

    static bool IsCurrency(int type);
    static std::vector<int> GetCostTypes();           // begins with Invalid
    static unsigned GetBattleRewardRarity(int type);  // 0 to 3
};

}  // namespace game
