/*
 * Converts between the numbers of object kinds, their names, roll types and class names by means
 * of constant tables. kKinds is indexed by the number of the kind, so a lookup by number is
 * direct, while a search by name yields the position, which is the number. kRollTypes works the
 * same way with an offset. Two smaller tables cover class names that kKinds alone can't resolve.
 * Unknown input gives a default value, not an exception.
 */
#include "content/types/object_type.h"

#include <algorithm>
#include <array>
#include <span>

#include "engine/base/contains.h"
#include "engine/base/log.h"

namespace game {
namespace {

using T = ZXObjectType;

// An empty content_type makes GetContentType log an error. An entry that leaves out battle_rarity
// has 0.
struct Kind {
    std::string_view name, content_type;
    unsigned battle_rarity = 0;
};

// Indexed by the constants of ZXObjectType.
constexpr std::array<Kind, 37> kKinds = {{
    {"Invalid", ""},
    {"GachaHidden", "ContentGachaTicketData", 2},
    {"GachaTicket", "ContentGachaTicketData", 2},
    {"SoftCurrency", "ContentFreemiumData", 1},
    {"HardCurrency", "ContentPremiumData", 1},
    {"SocialCurrency", ""},
    {"Bundle", "ContentBundleData"},
    {"Monster", "", 3},
    {"MonsterXP", ""},
    {"PlayerXP", ""},
    {"PlayerSP", ""},
    {"PlayerSPLimit", ""},
    {"Medal", ""},
    {"Consumable", "ContentConsumableData", 2},
    {"Set", "ContentSetData"},
    {"ManaStone", "ContentManaStoneData"},
    {"Rune", "ContentRuneData"},
    {"Invalid", ""},  // retired: Fuel
    {"Incubator", "ContentIncubatorData"},
    {"Invalid", ""},  // retired: FuelPack
    {"FactionRep", ""},
    {"FactionToken", ""},
    {"FactionPack", "ContentFactionPackData"},
    {"MonsterToken", "", 2},
    {"Ad", ""},
    {"Free", ""},
    {"Key", "", 2},
    {"KeyLimit", ""},
    {"RaidTicket", "ContentRaidTicketData", 2},
    {"Chest", ""},
    {"Trophy", ""},
    {"SeasonalSummon", ""},
    {"SeasonalBoost", ""},
    {"Booster", "ContentBoosterData"},
    {"ShopPack", "ContentShopPackData"},
    {"Egg", "ContentSubCurrencyData"},
    {"NewGachaTicket", "ContentSubCurrencyData"},
}};

// Numbers outside 1 to 36 fall back to entry 0, so callers get the name "Invalid", no content type
// and rarity 0 instead of reading past the table.
const Kind& KindOf(int type) {
    return kKinds[type > 0 && type < int(kKinds.size()) ? size_t(type) : 0];
}

// The object type for each ZXRollType, beginning with ZXRollType::Monster, which is 6.
constexpr int kRollTypes[] = {
    T::Monster,    T::Invalid,   T::Monster,    T::SoftCurrency,   T::HardCurrency, T::Consumable,
    T::Invalid,    T::Invalid,   T::Egg,        T::Invalid,        T::ManaStone,    T::Rune,
    T::PlayerSP,   T::Incubator, T::FactionRep, T::Invalid,        T::MonsterToken, T::Key,
    T::RaidTicket, T::Trophy,    T::Booster,    T::NewGachaTicket,
};

struct ClassKind {
    std::string_view name;
    int kind;
};

// Several classes can share a kind here, which a single column in kKinds couldn't express.
constexpr ClassKind kRollables[] = {
    {"MonsterRollableObject", T::Monster},
    {"SoftCurrencyRollableObject", T::SoftCurrency},
    {"BattleRatingSoftCurrencyRollableObject", T::SoftCurrency},
    {"HardCurrencyRollableObject", T::HardCurrency},
    {"BattleRatingHardCurrencyRollableObject", T::HardCurrency},
    {"ConsumableRollableObject", T::Consumable},
    {"ConsumableRangeRollableObject", T::Consumable},
    {"ManaStoneRollableObject", T::ManaStone},
    {"ManaStoneRangeRollableObject", T::ManaStone},
    {"BattleRatingManaStonesRollableObject", T::ManaStone},
    {"RuneRollableObject", T::Rune},
    {"RuneRangeRollableObject", T::Rune},
    {"IncubatorRollableObject", T::Incubator},
    {"BattleDataMonsterTokenRollableObject", T::MonsterToken},
    {"BattleDataTeamMonsterTokenRollableObject", T::MonsterToken},
    {"KeyRollableObject", T::Key},
    {"RaidTicketRollableObject", T::RaidTicket},
    {"FactionTokenRollableObject", T::FactionToken},
};

// Only for classes that are shared by several kinds, or belong to a kind without a content type. Others are in kKinds.
constexpr ClassKind kContentTypes[] = {
    {"ContentGachaTicketData", T::GachaTicket},
    {"ContentSubCurrencyData", T::Egg},
    {"ContentTrophyData", T::Trophy},
};

int Find(std::span<const ClassKind> table, std::string_view name, int otherwise) {
    const auto found = std::ranges::find(table, name, &ClassKind::name);
    return found == table.end() ? otherwise : found->kind;
}

}  // namespace

// The first match wins, so "Invalid" gives 0 although entries 17 and 19 have that name too.
int ZXObjectType::FromString(std::string_view input) {
    const auto found = std::ranges::find(kKinds, input, &Kind::name);
    return found == kKinds.end() ? Invalid : int(found - kKinds.begin());
}

std::string_view ZXObjectType::ToString(int input) {
    return KindOf(input).name;
}

int ZXObjectType::FromRollType(int rollType) {
    // Roll type 9 becomes place 3, which is SoftCurrency. The last place, 21, belongs to roll type
    // 27; anything below 6 or above 27 is Invalid.
    const int place = rollType - 6;
    return place >= 0 && place < int(std::size(kRollTypes)) ? kRollTypes[place] : Invalid;
}

int ZXObjectType::FromRollableType(std::string_view type) {
    return Find(kRollables, type, Ignore);
}

int ZXObjectType::FromContentType(std::string_view type) {
    if (type.empty()) return Invalid;
    const auto found = std::ranges::find(kKinds, type, &Kind::content_type);
    // kContentTypes takes precedence over the search in kKinds. "ContentGachaTicketData" is found
    // first at GachaHidden, 1, but the result must be GachaTicket, 2. "ContentTrophyData" is in no
    // entry of kKinds, so only the smaller table leads to Trophy.
    return Find(kContentTypes, type, found == kKinds.end() ? Invalid : int(found - kKinds.begin()));
}

// This isn't a full inverse of FromContentType: GachaHidden gives "ContentGachaTicketData", which
// leads back to GachaTicket, and Trophy gives "".
std::string_view ZXObjectType::GetContentType(int type) {
    const std::string_view name = KindOf(type).content_type;
    if (name.empty()) engine::LogError("Invalid type passed to ZXLootType.GetContentType");
    return name;
}

// This set differs from GetCostTypes: SocialCurrency, Key and RaidTicket are only here, while Ad,
// Free and the gacha tickets are only there.
bool ZXObjectType::IsCurrency(int type) {
    constexpr int kCurrencies[] = {SoftCurrency, HardCurrency, SocialCurrency, FactionToken, Key, RaidTicket};
    return engine::Contains(kCurrencies, type);
}

std::vector<int> ZXObjectType::GetCostTypes() {
    return {Invalid, SoftCurrency, HardCurrency,   FactionToken,  Ad,
            Free,    GachaTicket,  SeasonalSummon, SeasonalBoost, NewGachaTicket};
}

unsigned ZXObjectType::GetBattleRewardRarity(int type) {
    return KindOf(type).battle_rarity;
}

}  // namespace game
