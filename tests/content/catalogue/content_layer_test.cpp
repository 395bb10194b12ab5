// The tables of the catalogue: look-ups, variants for groups of players, and errors in files.
#include "content/catalogue/content_layer.h"

#include "content/catalogue/items.h"
#include "content/catalogue/shop.h"
#include "data/layer/data_layer.h"
#include "engine/base/log.h"
#include "engine/core/engine_test.h"

using namespace game;

namespace {

class ContentLayerTest : public EngineTest {
protected:
    // The second argument, "packs", is the name that the log uses to locate a bad field, as in
    // "packs: [3].Quantity".
    ContentTable<ContentFreemiumData>& Load(const std::string& rows) {
        auto& table = ContentLayer::Instance()->AddTable<ContentFreemiumData>();
        table.PopulateTableInternal(R"({"DataList":[)" + rows + "]}", "packs");
        return table;
    }
    // Creates the player's data only if there is none yet, so a second call adds another
    // membership instead of replacing the first.
    static void Join(const std::string& cohort, const std::string& group) {
        auto membership = std::make_shared<PlayerCohortData>();
        membership->CohortName = cohort;
        membership->CohortValue = group;
        auto& user = DataLayer::Instance()->UserGameData;
        if (!user) user = std::make_shared<UserData>();
        user->CohortData.push_back(membership);
    }
};

}  // namespace

TEST_F(ContentLayerTest, MissingTablesAndRecordsAreNull) {
    EXPECT_EQ(ContentLayer::GetTable<ContentRuneData>(), nullptr);
    EXPECT_EQ(ContentLayer::GetDataObject<ContentRuneData>(1), nullptr);
    EXPECT_TRUE(ContentLayer::GetTableContents<ContentRuneData>().Empty());
    EXPECT_TRUE(ContentLayer::IsNull());  // look-ups don't create the layer

    ContentLayer::Instance()->AddTable<ContentRuneData>().Add(1);
    EXPECT_EQ(ContentLayer::GetDataObject<ContentRuneData>(2), nullptr);
    EXPECT_EQ(ContentLayer::GetDataObject("ContentRuneData", 2), nullptr);
    // An empty name finds nothing, although a record with PID 1 exists.
    EXPECT_EQ(ContentLayer::GetDataObject("", 1), nullptr);
    EXPECT_NE(ContentLayer::GetDataObject("ContentRuneData", 1), nullptr);
}

TEST_F(ContentLayerTest, LookUpWithoutKindUsesTheFirstTable) {
    auto& first = ContentLayer::Instance()->AddTable<ContentRuneData>().Add(7);
    auto& second = ContentLayer::Instance()->AddTable<ContentBoosterData>().Add(7);
    // Both tables hold a PID 7. Without a type, the table that was added first wins.
    EXPECT_EQ(ContentLayer::GetDataObject(7), &first);
    EXPECT_EQ(ContentLayer::GetDataObject<ContentBoosterData>(7), &second);
}

TEST_F(ContentLayerTest, VariantsForTheGroupReplaceUsualRecords) {
    auto& packs = Load(R"({"PID":1,"Quantity":1},{"PID":3,"Quantity":1},
        {"PID":1,"Quantity":20,"CohortName":"prices","CohortGroups":"low\nmiddle"},
        {"PID":1,"Quantity":30,"CohortName":"prices","CohortGroups":"low"},
        {"PID":2,"Quantity":40,"CohortName":"prices","CohortGroups":"high|low"},
        {"PID":3,"Quantity":50,"CohortName":"looks","CohortGroups":"low"})");
    const ContentFreemiumData* usual = packs.GetObject(1);
    // PID 2 occurs only as a variant, so it has no record until the player's group is applied.
    EXPECT_EQ(packs.GetObject(2), nullptr);

    Join("prices", "low");
    // This call waits for IsInitialised. One step of the loop therefore changes nothing, and the
    // step after the flag is set applies the variants.
    ContentLayer::Instance()->Start(ContentLayer::Instance()->ApplyCohortData());
    engine::Loop::Step();
    EXPECT_EQ(packs.GetObject(1), usual);  // variants aren't applied before everything is loaded
    ContentLayer::Instance()->IsInitialised = true;
    engine::Loop::Step();
    // Both "low\nmiddle" (20) and "low" (30) fit the group, and the earlier row is taken. Groups
    // can be separated by a line break or by "|", as PID 2 shows.
    EXPECT_EQ(packs.GetObject(1)->Quantity, 20);  // the first variant for the group
    EXPECT_EQ(packs.GetObject(2)->Quantity, 40);
    // The variant of PID 3 belongs to "looks", which the player hasn't joined yet.
    EXPECT_EQ(packs.GetObject(3)->Quantity, 1);
    // The variant takes over the position of the record it replaces, so PID 1 is still first.
    EXPECT_EQ(packs.ContentData.At(0).first, 1u);
    EXPECT_EQ(usual->Quantity, 1);  // older pointers stay valid

    Join("looks", "low");
    packs.ApplyCohortData();
    EXPECT_EQ(packs.GetObject(3)->Quantity, 1);  // variants are applied only once
}

TEST_F(ContentLayerTest, InvalidRowsDontAffectTheOthers) {
    engine::LogCapture log;
    // The rows are a good record, a repeated PID, null, and a text where a number is needed. The
    // index in "[3].Quantity" counts the rejected rows too.
    auto& packs = Load(R"({"PID":1,"Quantity":1},{"PID":1,"Quantity":2},null,{"PID":2,"Quantity":"many"})");
    EXPECT_TRUE(log.Has("ContentFreemiumData 1: this record is ignored"));
    EXPECT_TRUE(log.Has("packs: [3].Quantity"));
    EXPECT_EQ(packs.GetObject(1)->Quantity, 1);
    // The row with "many" isn't dropped. Its Quantity is 1, and the field's error only goes to the
    // log.
    EXPECT_EQ(packs.GetObject(2)->Quantity, 1);

    ContentRecords others;
    others.push_back(std::make_unique<ContentRuneData>());
    packs.PopulateTableInternal(std::move(others));
    EXPECT_TRUE(log.Has("ContentRuneData 0: this record is in the file of another type of record"));
}
