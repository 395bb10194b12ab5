/*
 * Checks the life of a record's properties: assigning one marks the record as changed and calls
 * its observers, while reading the record from JSON leaves it unmarked. Observers can listen to a
 * single record or, through the data layer, to a whole type, and the tests count the calls by
 * comparing the names that were heard. Two small records defined here add cases that `UserKeyData`
 * lacks, such as nested records, lists and rows with a required field.
 */
#include "core/record/data_object.h"

#include <cstdint>
#include <limits>
#include <nlohmann/json.hpp>

#include "data/layer/data_layer.h"
#include "data/records/record_test.h"
#include "data/records/user_key_data.h"
#include "engine/base/log.h"

using namespace game;

namespace {

class Calendar final : public BaseDataObject<Calendar> {
public:
    Property<int> Claimed{this, "Claimed"};
    DESCRIBE(Calendar, stored(Claimed, "_Claimed"))
};

// A record with properties of different kinds, and a list.
class Diary final : public ListDataObject<Diary> {
public:
    Property<std::string> Title{this, "Title"};
    Property<bool, int> Closed{this, "Closed"};
    Property<std::vector<int>> Pages{this, "Pages"};
    // The initialiser runs for each Diary, so two diaries don't share a Calendar.
    Property<std::shared_ptr<Calendar>> Days{this, "Days", std::make_shared<Calendar>()};
    // A plain vector, so changing it neither marks the Diary nor calls an observer.
    std::vector<std::shared_ptr<Calendar>> Years;

    std::string DBKey() const override { return Title; }

    // The title is required for rows only: JSON text without one is still accepted below.
    DESCRIBE(Diary, required(Title, "_Title"), stored(Closed, "_Closed"), stored(Pages, "_Pages"),
             stored(Days, "_Days"), stored(Years, "_Years"))
};

using DataObjectTest = RecordTest;

}  // namespace

TEST_F(DataObjectTest, EveryAssignmentMarksTheRecordAndNotifiesObservers) {
    UserKeyData keys;
    keys.keys = 0;  // the value that it already has
    EXPECT_TRUE(keys.IsPendingWrite());

    auto* observer = Observe(keys);
    keys.RegisterObserver(observer);  // must not cause a second call
    keys.keys = 0;
    keys.keys += 4;
    keys.keyLimit = keys.keys;
    EXPECT_EQ(observer->Heard(), "keys keys keyLimit ");
    EXPECT_EQ(keys.keyLimit, 4);

    keys.DeregisterObserver(observer);
    keys.keys -= 1;
    EXPECT_EQ(observer->Heard(), "");
    EXPECT_EQ(keys.keys, 3);
}

TEST_F(DataObjectTest, IntegersAreClampedInsteadOfOverflowing) {
    constexpr int most = std::numeric_limits<int>::max();
    UserKeyData keys;
    keys.keys = most - 1;
    // max - 1 + 5 is max + 4, which is held at max.
    keys.keys += 5u;
    EXPECT_EQ(keys.keys, most);
    // max - 3 * max is -2 * max, below the lowest int, so the value stops there.
    keys.keys -= std::int64_t(most) * 3;
    EXPECT_EQ(keys.keys, std::numeric_limits<int>::min());
    keys.keys += keys.keys;
    EXPECT_EQ(keys.keys, std::numeric_limits<int>::min());
}

TEST_F(DataObjectTest, ChangesInPlaceNotifyOnlyOnRequest) {
    Diary diary;
    auto* observer = Observe(diary);
    diary.Pages->push_back(7);
    diary.Days->Claimed = 2;
    diary.Title.SetSilently("June");
    EXPECT_FALSE(diary.Dirty);
    diary.Pages.Notify();
    EXPECT_TRUE(diary.Dirty);
    EXPECT_EQ(observer->Heard(), "Pages ");
    EXPECT_TRUE(diary.Title == "June");
}

TEST_F(DataObjectTest, TypeObserverSeesAllRecordsCreatedAfterTheDataLayer) {
    auto early = std::make_shared<UserKeyData>();
    DataLayer* layer = DataLayer::Instance();
    auto* observer = MakeObserver<UserKeyData>();
    layer->DeregisterDataTypeObserver<UserKeyData>(observer);  // has no effect
    layer->RegisterDataTypeObserver<UserKeyData>(observer);
    layer->RegisterDataTypeObserver<UserKeyData>(observer);  // from now on two calls for each change

    auto first = std::make_shared<UserKeyData>(), second = std::make_shared<UserKeyData>();
    early->keys = 1;
    EXPECT_EQ(observer->Heard(), "");
    first->keys = 1;
    second->lkrt = 1;
    EXPECT_EQ(observer->Heard(), "keys keys lkrt lkrt ");
    // Takes back one of the two registrations, so one call is left.
    layer->DeregisterDataTypeObserver<UserKeyData>(observer);
    first->keys = 2;
    EXPECT_EQ(observer->Heard(), "keys ");

    layer->ClearInstance();
    engine::Loop::Step();
    // One registration was still in place, so the silence shows that the record no longer reports
    // to the removed layer.
    first->keys = 3;  // records outlive the data layer
    EXPECT_EQ(observer->Heard(), "");
}

TEST_F(DataObjectTest, AnObserverMayReplaceTheRecordThatChanges) {
    DataLayer* layer = DataLayer::Instance();
    auto record = std::make_shared<UserKeyData>();
    // Owns nothing. Once the callback has reassigned `record`, the test holds no reference to the
    // old object, so it lives only as long as something else keeps it.
    UserKeyData* changing = record.get();
    auto* observer = MakeObserver<UserKeyData>();
    layer->RegisterDataTypeObserver<UserKeyData>(observer);
    observer->then = [&] { record = std::make_shared<UserKeyData>(); };
    changing->keys = 5;
    changing->keyLimit = 6;  // the record must still exist here
    EXPECT_EQ(changing->keys, 5);
    EXPECT_EQ(observer->Heard(), "keys keyLimit ");
}

TEST_F(DataObjectTest, RecordsAreStoredAsTheyWereRead) {
    const std::string text =
        R"({"_Title":"May","_Closed":1,"_Pages":[3,1],"_Days":{"_Claimed":4},"_Years":[{"_Claimed":1}]})";
    const std::shared_ptr<Diary> diary = RecordFromJson<Diary>(text);
    ASSERT_TRUE(diary);
    EXPECT_FALSE(diary->Dirty);
    EXPECT_TRUE(diary->Closed);
    EXPECT_EQ(engine::ToJson(*diary), text);

    // Nested records must be copied too. If the copy shared them, the 9s would appear in the text
    // of the original.
    const std::shared_ptr<Diary> copy = diary->Clone();
    copy->Days->Claimed = 9;
    copy->Years[0]->Claimed = 9;
    EXPECT_EQ(engine::ToJson(*diary), text);

    // Null stands for an empty record here, so callers can follow these pointers without a check.
    const auto gaps = RecordFromJson<Diary>(R"({"_Days":null,"_Years":[null]})");
    EXPECT_EQ(gaps->Days->Claimed, 0);
    EXPECT_EQ(gaps->Years[0]->Claimed, 0);
}

TEST_F(DataObjectTest, InvalidTextReturnsNullAndLogsTheRecordsName) {
    engine::LogCapture log;
    EXPECT_FALSE(RecordFromJson<UserKeyData>(R"({"_keys":3)"));
    ASSERT_EQ(log.Lines().size(), 1u);
    EXPECT_TRUE(log.Has("UserKeyData"));
    EXPECT_FALSE(RecordFromJson<UserKeyData>(""));  // nothing stored yet
    EXPECT_EQ(log.Lines().size(), 1u);
    EXPECT_FALSE(RecordFromJson<UserKeyData>(R"({"_keys":"many","_key_l":5})"));  // the next save would lose the value
    EXPECT_TRUE(log.Has("UserKeyData: _keys"));
    // Text that holds a number is converted, and a field that the record doesn't know is ignored.
    EXPECT_TRUE(RecordFromJson<UserKeyData>(R"({"_keys":"3","_old":"many"})"));
}

TEST_F(DataObjectTest, ListRecordsAreStoredAsRows) {
    Diary diary;
    diary.Title = "July";
    diary.Closed = true;
    const engine::Json row = diary.ToDBDictionary();
    EXPECT_EQ(row["_Closed"], 1);

    Diary read;
    EXPECT_TRUE(read.FromDBDictionary(row, "July"));
    EXPECT_TRUE(read.Title == "July");
    // The key given beside the row doesn't replace the title, and the refused row leaves the old
    // values alone: `Closed` stays true instead of becoming 0.
    EXPECT_FALSE(read.FromDBDictionary({{"_Closed", 0}}, "July"));  // no title
    EXPECT_TRUE(read.Closed);
    EXPECT_FALSE(read.FromDBDictionary(nullptr, "July"));

    EXPECT_TRUE(UserKeyData().ToDBDictionary().is_null());
    EXPECT_FALSE(UserKeyData().FromDBDictionary(row, "July"));
}
