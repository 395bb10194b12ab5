/*
 * Pins down what an observable dictionary tells its listeners, and how a serialisable list marks
 * and stores its records. The dictionary test turns each notification into a short piece of text,
 * so that one comparison covers the kind of change, the keys, the old records and their order. The
 * list test clears the mark of a record by hand and then looks at whether the next call sets it
 * again.
 */
#include "core/record/observable_dictionary.h"
#include "core/record/serialisable_data_list.h"
#include "data/records/user_key_data.h"
#include "engine/core/engine_test.h"

using namespace game;

namespace {

// Set without marking the record, so a pending write seen later comes from the container.
std::shared_ptr<UserKeyData> Keys(int count) {
    auto keys = std::make_shared<UserKeyData>();
    keys->keys.SetSilently(count);
    return keys;
}

struct Listener : engine::Component {
    void OnCollection(const CollectionChange<int, UserKeyData>& change) {
        // For example, "2+1-1:10 " means action 2, a replacement, with key 1 in and key 1 out,
        // whose old record held 10 keys.
        heard += std::to_string(int(change.Action));
        for (const auto& [key, record] : change.NewItems) heard += "+" + std::to_string(key);
        for (const auto& [key, record] : change.OldItems)
            heard += "-" + std::to_string(key) + ":" + std::to_string(record->keys);
        heard += " ";
    }
    void OnProperty(std::string_view name) { heard += std::string(name) + " "; }
    std::string heard;
};

class ContainersTest : public EngineTest {};

}  // namespace

TEST_F(ContainersTest, DictionaryNotifiesOfEachChange) {
    ObservableDictionary<int, UserKeyData> rings;
    auto* listener = engine::Object::Create("Rings")->Add<Listener>();
    rings.CollectionChanged.Add(listener, &Listener::OnCollection);
    const auto heard = [&] { return std::exchange(listener->heard, ""); };

    const auto first = Keys(10), second = Keys(20), third = Keys(30);
    rings.Add(1, first);
    rings.Add(2, second);
    EXPECT_EQ(heard(), "0+1 0+2 ");
    EXPECT_THROW(rings.Add(1, third), std::invalid_argument);
    EXPECT_THROW(rings.Replace(3, third), std::out_of_range);
    EXPECT_FALSE(rings.Remove(3));
    EXPECT_EQ(heard(), "");

    rings.Replace(1, third);
    // Replacing moves the entry to the end, so key 1 now comes after key 2.
    EXPECT_EQ(rings.List(), (std::vector{second, third}));
    EXPECT_EQ(rings[1], third);
    EXPECT_EQ(heard(), "2+1-1:10 ");

    rings.PropertyChanged.Add(listener, &Listener::OnProperty);
    EXPECT_TRUE(rings.Remove(2));
    EXPECT_EQ(heard(), "1-2:20 Count Keys Values ");
    rings.Add(4, first);
    heard();
    // After 2 was removed and 4 added, the first key is 1. The notice must still name it although
    // its entry is gone.
    EXPECT_TRUE(rings.Remove(rings.begin()->first));  // the key is a reference into the dictionary
    EXPECT_EQ(heard(), "1-1:30 Count Keys Values ");
    rings.Clear();
    rings.Clear();
    EXPECT_EQ(heard(), "4 Count Keys Values 4 Count Keys Values ");
    EXPECT_EQ(rings.Count(), 0);
    EXPECT_EQ(rings.Find(1), nullptr);
}

TEST_F(ContainersTest, ListMarksAddedRecordsAsChanged) {
    SerialisableDataList<UserKeyData> list;
    EXPECT_EQ(engine::ToJson(list), R"({"DataList":[]})");
    const auto keys = Keys(1);
    list.Add(keys);
    EXPECT_TRUE(keys->IsPendingWrite());
    keys->ClearDirty();
    // Adds no second entry, but marks the record again.
    EXPECT_EQ(list.AddUnique(keys), 1);
    EXPECT_TRUE(keys->IsPendingWrite());
    EXPECT_EQ(engine::ToJson(list), R"({"DataList":[{"_keys":1,"_key_l":5,"_lkrt":0}]})");

    const auto read = engine::FromJson<SerialisableDataList<UserKeyData>>(engine::ToJson(list));
    EXPECT_EQ(read->DataList[0]->keys, 1);
    EXPECT_FALSE(read->DataList[0]->IsPendingWrite());

    SerialisableDataList<int> numbers({1, 2});  // also works for plain values
    numbers.AddRange({3});
    EXPECT_EQ(engine::ToJson(numbers), R"({"DataList":[1,2,3]})");
}
