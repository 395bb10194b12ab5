/*
 * Checks how a kind of currency or item and an amount lead to an icon and a name. The fixture
 * opens the package, then puts a small table, an atlas of emoji and one text in place, so its
 * tests don't depend on the real rows. The icon comes from the entry that fits the amount or the
 * PID, and the name from the text of that entry's key. The last test has no fixture and goes
 * through the table of the package, to find kinds and icons that don't exist.
 */
#include "content/catalogue/currency_icon_table.h"

#include "content/localisation/localisation_manager.h"
#include "content/types/object_type.h"
#include "engine/core/engine_test.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"
#include "engine/scene/atlas.h"
#include "engine/scene/bundle.h"

using namespace game;
using Kind = ZXObjectType;

namespace {

class CurrencyIconTableTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
        LocalisationManager::Instance()->CachedData["coin"] = {.ENGLISH = "[plural|coin|coins]", .ID = "coin"};
        atlas = engine::SpriteAtlas::Make("common_currency_atlas",
                                          R"({"few":"emoji:1","some":"emoji:2","heap":"emoji:3","tea":"emoji:4"})");
        // The thresholds are listed as 10000, 100, 1000. An amount of 50 is below all three, so
        // taking the first entry that fits would wrongly give "heap"; the smallest sufficient
        // threshold has to be found.
        table().IconTable = *engine::FromAsset<std::vector<CurrencyIconEditorData>>(R"([
            {"LootType": "SoftCurrency", "IconList": [
                {"Icon": "heap", "LocalizationKey": "coin", "UpperThreshold": 10000},
                {"Icon": "few", "LocalizationKey": "coin", "UpperThreshold": 100},
                {"Icon": "some", "LocalizationKey": "coin", "UpperThreshold": 1000}]},
            {"LootType": "Consumable", "IconList": [{"Icon": "some"}, {"Icon": "tea", "PID": 17}]}])",
                                                                                    "test");
    }
    static CurrencyIconTable& table() { return *CurrencyIconTable::Instance(); }
    static std::string Icon(int kind, int amount, unsigned pid = 0) {
        return table().GetCurrencyIcon(kind, amount, pid).Name();
    }
    std::shared_ptr<engine::SpriteAtlas> atlas;
};

}  // namespace

TEST_F(CurrencyIconTableTest, IconDependsOnTheAmount) {
    // Thresholds are inclusive: 100 is still "few", and 101 is "some". Above the highest
    // threshold, 50000 keeps the icon of the largest heap, and so does a negative amount.
    const std::pair<int, const char*> cases[] = {{0, "emoji:1"},    {100, "emoji:1"},   {101, "emoji:2"},
                                                 {1001, "emoji:3"}, {50000, "emoji:3"}, {-1, "emoji:3"}};
    for (const auto& [amount, icon] : cases) EXPECT_EQ(Icon(Kind::SoftCurrency, amount), icon) << amount;
    EXPECT_FALSE(table().GetCurrencyIcon(Kind::Key, 1));
}

TEST_F(CurrencyIconTableTest, ItemsCanHaveTheirOwnIcon) {
    EXPECT_EQ(Icon(Kind::Consumable, 1, 17), "emoji:4");
    // PID 99 has no entry of its own, so the entry without a PID is used.
    EXPECT_EQ(Icon(Kind::Consumable, 1, 99), "emoji:2");
}

TEST_F(CurrencyIconTableTest, NameHasASingularAndAPlural) {
    EXPECT_EQ(table().GetCurrencyName(Kind::SoftCurrency, 1), "coin");
    EXPECT_EQ(table().GetCurrencyName(Kind::SoftCurrency, 2), "coins");
    EXPECT_EQ(table().GetCurrencyName(Kind::Key, 2), "");
}

TEST(CurrencyIcons, AllIconsInTheTableExist) {
    // No fixture fills IconTable here, so the rows must come from the package that is opened
    // below.
    engine::Loop::Restart();
    ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
    // Held until the end of the test, so that the bundle stays open while the icons are looked up.
    const auto pictures = engine::Bundle::Open(ASSETS_FOLDER "/content/bundles/common_currency_atlas");
    const auto& rows = CurrencyIconTable::Instance()->IconTable;
    // With an empty table the loop would check nothing and the test would pass.
    EXPECT_FALSE(rows.empty());
    for (const CurrencyIconEditorData& row : rows) {
        EXPECT_NE(row.GetLootType(), Kind::Invalid) << row.LootType;
        for (const CurrencyIconData& icon : row.IconList)
            EXPECT_TRUE(CurrencyIconTable::GetCurrencyIconByName(icon.Icon)) << icon.Icon;
    }
    engine::Loop::Restart();
}
