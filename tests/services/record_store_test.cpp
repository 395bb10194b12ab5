/*
 * Writes, reads, updates, removes and watches JSON records that are addressed by paths such as
 * user_data/7/lvl. The fixture waits for each write and turns each read into text, so a comparison
 * also checks the order of the children. Some tests change the database with SQL, behind the
 * store's back, to see how damage is reported. Subscribers are called only while frames run, so a
 * test must run frames before it checks what they heard. The last test applies the same rules to
 * documents.
 */
#include "services/record_store.h"

#include "services/document_store.h"
#include "services/injected_fault.h"
#include "services/local/records_file.h"
#include "services/services_test.h"

namespace services {
namespace {

class RecordStoreTest : public ServicesTest {
protected:
    // Wait() throws if the call fails, so a write that should have worked can't fail unnoticed.
    void Set(const std::string& path, const Json& value) { Wait(records.Set(path, value)); }
    std::string Get(const std::string& path) {
        const std::optional<Json> value = Wait(records.Get(path));
        // A stored text is dumped with its quotation marks, so even a record with the value
        // "absent" could not be mistaken for a missing one.
        return value ? value->dump() : "absent";
    }

    RecordStore& records = RecordStore::Of("DEV");
};

TEST_F(RecordStoreTest, ARecordIsReadAsItWasWritten) {
    // The values are those that are easily lost in storage: quotation marks, letters beyond ASCII,
    // a fraction, a number above the range of a signed 32-bit integer, a null within a list, and
    // an empty object and list.
    const Json user = {{"name", "Mira \"the\" Kühne"},
                       {"lvl", 3},
                       {"rate", 0.1},
                       {"pid", 4294967295u},
                       {"new", false},
                       {"teams", {{"0", {4, nullptr, 6}}}},
                       {"none", Json::object()},
                       {"list", Json::array()}};
    // One slash at the end makes no difference: the record is written with it and read without it.
    Set("user_data/7/", user);
    data_.Open();  // restart the program
    // nlohmann::json sorts the keys of its objects, so converting both sides removes any
    // difference in order.
    EXPECT_EQ(nlohmann::json(*Wait(records.Get("user_data/7"))), nlohmann::json(user))
        << "the order of the children may differ";
    EXPECT_EQ(Get("user_data/7/teams/0"), "[4,null,6]");
    // The path user_data/70 begins with the text user_data/7, but it is another record. A search
    // by plain prefix would mix them up.
    EXPECT_EQ(Get("user_data/70"), "absent");
    EXPECT_EQ(Wait(RecordStore::Of("LIVE").Get("user_data/7")), std::nullopt);

    // Set() replaces the whole record, so the name and the teams disappear. A child that is null
    // is not stored.
    Set("user_data/7", {{"lvl", 4}, {"old", nullptr}});
    EXPECT_EQ(Get("user_data/7"), R"({"lvl":4})");
    Wait(records.Remove("user_data/7"));
    EXPECT_EQ(Get("user_data/7"), "absent");

    // A null leaves no value behind at team/leader, so nothing stands in the way of the write that
    // follows.
    Set("user_data/7", {{"team", {{"leader", nullptr}}}});
    Set("user_data/7/team/leader", 4);
    EXPECT_EQ(Get("user_data/7"), R"({"team":{"leader":4}})");
}

TEST_F(RecordStoreTest, ChildrenWithNumbersComeFirstAndDoNotBecomeAList) {
    // Children named by whole numbers come first, by value, so 2 precedes 10. The others follow as
    // text, and 02 is one of them because of its leading zero. The pair a and a! matters because
    // "!" sorts before "/": ordering by stored paths would put a!/ before a/x/.
    Set("monsters/7", {{"b", 1}, {"10", 1}, {"a!", 1}, {"a", {{"x", 1}}}, {"2", 1}, {"02", 1}, {"0", 1}});
    EXPECT_EQ(Get("monsters/7"), R"({"0":1,"2":1,"10":1,"02":1,"a":{"x":1},"a!":1,"b":1})");
}

TEST_F(RecordStoreTest, AnUpdateChangesOnlyTheNamedChildren) {
    Set("monsters/7", {{"1", {{"lvl", 1}}}, {"2", {{"lvl", 2}}}, {"3", {{"lvl", 3}}}});
    // A named child is replaced as a whole, so child 1 loses its lvl and keeps only the grade.
    // Null removes child 2, child 4 is new, and child 3 isn't named and stays.
    Wait(records.Update("monsters/7/", {{"1", {{"grade", 5}}}, {"2", nullptr}, {"4", {{"lvl", 4}}}}));
    EXPECT_EQ(Get("monsters/7"), R"({"1":{"grade":5},"3":{"lvl":3},"4":{"lvl":4}})");

    // The keys of an update are paths, which may lead several levels down. From the root, one call
    // can therefore change records of different trees, and here only lvl of monster 3 changes from
    // 3 to 9.
    Wait(records.Update("", {{"monsters/7/3/lvl", 9}, {"user_data/7/_save", 20}}));
    EXPECT_EQ(Get(""),
              R"({"monsters":{"7":{"1":{"grade":5},"3":{"lvl":9},"4":{"lvl":4}}},"user_data":{"7":{"_save":20}}})");
}

TEST_F(RecordStoreTest, AnUpdateWithAnInvalidPathChangesNothing) {
    Set("user_data/7", {{"lvl", 1}, {"team", {1, 2, 3}}});
    // The first two paths lead below a value that has no children, a list and a number. The other
    // two contain an empty part.
    for (const char* wrong : {"team/0", "lvl/max", "/lvl", "a//b"}) {
        // The valid change of lvl comes first in the same update. It must not be stored either, so
        // lvl is still 1 afterwards.
        EXPECT_NE(Failure(records.Update("user_data/7", {{"lvl", 2}, {wrong, 5}})), "") << wrong;
        EXPECT_EQ(Get("user_data/7"), R"({"lvl":1,"team":[1,2,3]})") << wrong;
    }
    // Unlike in Update(), a key given to Set() is a name and not a path, so it can't contain a
    // slash.
    EXPECT_NE(Failure(records.Set("user_data/7", {{"a/b", 1}})), "");
}

// Without a player, the id in a path is empty. An empty id must not stand for all players.
TEST_F(RecordStoreTest, APathWithAnEmptyPartIsAFailure) {
    Set("user_data/7/lvl", 1);
    // One slash at the end is allowed, but the second encloses an empty part. If it were ignored,
    // this call would remove the records of all players.
    EXPECT_EQ(Failure(records.Remove("user_data//")), "There is no such path: records/DEV/user_data//");
    EXPECT_NE(Failure(records.Get("user_data//")), "");
    EXPECT_NE(Failure(records.Update("user_data", {{"", {{"lvl", 2}}}})), "");
    EXPECT_NE(Failure(records.Update("user_data", 2)), "");
    EXPECT_EQ(Get("user_data/7/lvl"), "1");
}

TEST_F(RecordStoreTest, AnInvalidLetterIsReplacedAndADamagedValueIsAFailure) {
    // The byte FF never occurs in UTF-8, so it is stored as the replacement character U+FFFD.
    Set("user_data/7", {{"lvl", 3}, {"name", "Mir\xff"}});
    EXPECT_EQ(Get("user_data/7"), "{\"lvl\":3,\"name\":\"Mir\uFFFD\"}");

    // The first damage is a value that isn't JSON. The second gives lvl a child although lvl is a
    // value itself.
    for (const char* damage : {"UPDATE leaf SET value = '{' WHERE path = 'records/DEV/user_data/7/lvl/'",
                               "INSERT INTO leaf VALUES ('records/DEV/user_data/7/lvl/max/', '1')"}) {
        Set("user_data/7", {{"lvl", 3}});
        Database("cloud.db", "").Run(damage);
        // Only the start of the message is compared, because the damage may be reported at a path
        // further down.
        EXPECT_TRUE(
            Failure(records.Get("user_data/7")).starts_with("The records are damaged at records/DEV/user_data/7"));
    }
    Database("cloud.db", "").Run("INSERT INTO leaf VALUES ('records/DEV/user_data/8/lvl', '1')");
    EXPECT_EQ(Get("user_data/8"), R"({"lvl":1})") << "a value whose stored path lacks the last slash is still found";
}

TEST_F(RecordStoreTest, ForgottenWritesSucceedButStoreNothing) {
    Set("user_data/7", 1);
    {
        const InjectedFault trouble(records, {.forgets = true});
        Set("user_data/7", 2);
        Wait(records.Update("user_data", {{"7", 3}, {"8", 3}}));
        Wait(records.Remove("user_data/7"));
    }
    // Had one of the writes taken effect, 7 would be 2, 3 or absent, or 8 would exist.
    EXPECT_EQ(Get("user_data"), R"({"7":1})");
}

TEST_F(RecordStoreTest, ASubscriberIsCalledOnceForEachChild) {
    Set("messages/7", {{"10", "b"}, {"2", "a"}});
    std::string heard;
    Subscription subscription =
        records.OnChildAdded("messages/7", [&](std::string key, Json value) { heard += key + value.dump() + ' '; });
    // The callback is never called from within OnChildAdded(), so the caller can finish its own
    // setup first.
    EXPECT_EQ(heard, "");
    engine::Loop::RunFrames(2);
    EXPECT_EQ(heard, "2\"a\" 10\"b\" ");

    // A new value for a known child is not a new child. Of the changes up to the next check, only
    // the child 11 counts: one goes to another parent, and one is a removal.
    Set("messages/7/2", "changed");
    Wait(records.Update("", {{"messages/7/11", "c"}, {"messages/8/1", "for another"}}));
    Wait(records.Update("messages/7", {{"2", nullptr}}));
    engine::Loop::RunFrames(2);
    EXPECT_EQ(heard, "2\"a\" 10\"b\" 11\"c\" ");

    // This call doesn't wait, unlike the fixture's Set(), so the subscription stops before a frame
    // could report the child.
    records.Set("messages/7/12", "too late");
    subscription.Stop();
    engine::Loop::RunFrames(3);
    EXPECT_EQ(heard, "2\"a\" 10\"b\" 11\"c\" ");
}

TEST_F(RecordStoreTest, ASubscriberThatStopsAtTheFirstChildIsNotCalledAgain) {
    Set("messages/7", {{"1", "a"}, {"2", "b"}});
    int heard = 0;
    // The callback uses the variable that is being initialized here. This works because the first
    // call comes in a later frame. Both children exist already, so stopping must also hold back
    // the second.
    Subscription subscription = records.OnChildAdded("messages/7", [&](std::string, Json) {
        ++heard;
        subscription.Stop();
    });
    engine::Loop::RunFrames(2);
    EXPECT_EQ(heard, 1);
}

TEST_F(RecordStoreTest, ASubscriberIsCalledForEachChangedValue) {
    std::vector<std::string> heard;
    const Subscription subscription = records.OnValueChanged(
        "ranks/season", [&](std::optional<Json> value) { heard.push_back(value ? value->dump() : "absent"); });
    // The first call tells the present state, even if there is no value yet.
    engine::Loop::RunFrames(2);
    Set("ranks/season/first", 7);
    // Writing the same value again is no change, and season2 is outside the watched path. Removing
    // the parent does change the watched value.
    Set("ranks/season/first", 7);
    Set("ranks/season2", 7);
    Set("ranks", nullptr);
    engine::Loop::RunFrames(2);
    EXPECT_EQ(heard, (std::vector<std::string>{"absent", R"({"first":7})", "absent"}));
}

// Otherwise a device would take its own previous run for another device.
TEST_F(RecordStoreTest, TheFirstCallbackForADocumentIncludesWhatWasJustWritten) {
    DocumentStore& documents = DocumentStore::Instance();
    Wait(documents.Write("sessions", "7", {{"id", "last run"}, {"device", "phone"}}));
    std::vector<std::string> heard;
    const Subscription subscription = documents.Watch(
        "sessions", "7", [&](std::optional<Json> fields) { heard.push_back(fields ? fields->dump() : "absent"); });
    // This write comes after Watch() but before the first frame, so the subscriber never sees the
    // last run. It also replaces the whole document, so the device is gone.
    documents.Write("sessions", "7", {{"id", "this run"}});
    engine::Loop::RunFrames(3);
    Wait(documents.Write("sessions", "7", {{"id", "another device"}}));
    engine::Loop::RunFrames(2);
    EXPECT_EQ(heard, (std::vector<std::string>{R"({"id":"this run"})", R"({"id":"another device"})"}));
}

}  // namespace
}  // namespace services
