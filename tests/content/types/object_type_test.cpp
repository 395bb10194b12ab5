/*
 * Checks how the integer kinds of ZXObjectType convert to and from names, roll types, rollable
 * class names and content class names, and which kinds count as currencies. The conversions aren't
 * symmetric: some kinds have no way back, and unknown input gives a fixed fallback value instead
 * of an exception.
 */
#include "content/types/object_type.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

using game::ZXObjectType;

TEST(ObjectType, NamesConvertBothWaysExceptForRetiredKinds) {
    for (int type = 1; type <= 36; ++type) {
        const bool retired = type == ZXObjectType::Fuel || type == ZXObjectType::FuelPack;
        // The name has to lead back to the same number, so two kinds that shared a name would fail
        // here for at least one of them.
        EXPECT_EQ(ZXObjectType::FromString(ZXObjectType::ToString(type)), retired ? 0 : type);
    }
    EXPECT_EQ(ZXObjectType::ToString(ZXObjectType::NewGachaTicket), "NewGachaTicket");
    EXPECT_EQ(ZXObjectType::ToString(ZXObjectType::MonsterToken), "MonsterToken");
    // 17 lies within the range of kinds but has no name of its own, so it gives the same text as
    // the numbers outside the range.
    for (int type : {-1, 0, 17, 37}) EXPECT_EQ(ZXObjectType::ToString(type), "Invalid") << type;
    // Names are case-sensitive, and Ignore can't be parsed although it exists as a constant.
    for (const char* name : {"", "softcurrency", "Fuel", "Ignore"})
        EXPECT_EQ(ZXObjectType::FromString(name), 0) << name;
}

TEST(ObjectType, ConvertsRollTypesAndClasses) {
    EXPECT_EQ(ZXObjectType::FromRollType(6), ZXObjectType::Monster);
    EXPECT_EQ(ZXObjectType::FromRollType(13), ZXObjectType::Invalid);  // a chest can be rolled, but isn't a reward
    EXPECT_EQ(ZXObjectType::FromRollType(18), ZXObjectType::PlayerSP);
    EXPECT_EQ(ZXObjectType::FromRollType(27), ZXObjectType::NewGachaTicket);
    for (int type : {5, 28}) EXPECT_EQ(ZXObjectType::FromRollType(type), ZXObjectType::Invalid);
    EXPECT_EQ(ZXObjectType::FromRollableType("RuneRangeRollableObject"), ZXObjectType::Rune);
    // An unknown class gives Ignore, while an unknown roll number gives Invalid, so callers can't
    // test both results the same way.
    EXPECT_EQ(ZXObjectType::FromRollableType("Other"), ZXObjectType::Ignore);
}

TEST(ObjectType, KnowsTheContentClassOfAKind) {
    EXPECT_EQ(ZXObjectType::GetContentType(ZXObjectType::Egg), "ContentSubCurrencyData");
    EXPECT_EQ(ZXObjectType::GetContentType(ZXObjectType::NewGachaTicket), "ContentSubCurrencyData");
    // Egg and NewGachaTicket share ContentSubCurrencyData, so the way back can name just one of
    // them, and that is Egg.
    const struct {
        const char* name;
        int type;
    } cases[] = {{"ContentSubCurrencyData", ZXObjectType::Egg},
                 {"ContentGachaTicketData", ZXObjectType::GachaTicket},
                 {"ContentTrophyData", ZXObjectType::Trophy},
                 {"ContentRuneData", ZXObjectType::Rune},
                 {"ContentShopPackData", ZXObjectType::ShopPack},
                 {"ContentMonsterData", ZXObjectType::Invalid},
                 {"", ZXObjectType::Invalid}};
    for (const auto& [name, type] : cases) EXPECT_EQ(ZXObjectType::FromContentType(name), type) << name;

    engine::LogCapture log;
    // Trophy is found by its class name above, but the opposite direction doesn't know it: the
    // result is empty and an error is logged.
    EXPECT_EQ(ZXObjectType::GetContentType(ZXObjectType::Trophy), "");
    EXPECT_TRUE(log.Has("Invalid type passed to ZXLootType.GetContentType"));
}

TEST(ObjectType, KnowsCurrenciesAndRaritiesOfBattleRewards) {
    for (int type : {3, 4, 5, 21, 26, 28}) EXPECT_TRUE(ZXObjectType::IsCurrency(type));
    for (int type : {-1, 0, 20, 36}) EXPECT_FALSE(ZXObjectType::IsCurrency(type));
    EXPECT_EQ(ZXObjectType::GetBattleRewardRarity(ZXObjectType::Monster), 3u);
    EXPECT_EQ(ZXObjectType::GetBattleRewardRarity(ZXObjectType::Egg), 0u);
}
