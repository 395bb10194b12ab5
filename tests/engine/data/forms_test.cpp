// Records as JSON, binary JSON and database rows: what is written, what is read back, and what happens with bad data.
#include "engine/data/formats.h"

#include <gtest/gtest.h>

#include <limits>
#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "engine/data/describe.h"

using namespace engine;

namespace {

// The gap makes Extreme 6, so a number in a file can't be mistaken for a position in the list.
enum class Tier { Normal, Hard = 5, Extreme };
DESCRIBE_ENUM(Tier, Normal, Hard, Extreme)

struct Rune {
    uint32_t id = 0;
    std::string name;
    bool operator==(const Rune&) const = default;
    // A row without a usable "_id" is refused, whereas a missing "_name" leaves the member as it
    // was.
    DESCRIBE(Rune, required(id, "_id"), stored(name, "_name"))
};

struct Monster {
    int level = 1;
    virtual ~Monster() = default;
    // Dragon multiplies by 100, so the result tells which class was created when an object is read
    // through a pointer to Monster.
    virtual int Power() const { return level; }
    DESCRIBE(Monster, full_name("Game.Beasts.Monster"), fields(level))
};
struct Named {
    std::string title = "none";
    DESCRIBE(Named, fields(title))
};
// With two bases, the members of Named don't start where the object starts, so each base has to be
// read and written at its own place.
struct Dragon final : Monster, Named {
    float heat = 0.1f;
    int Power() const override { return level * 100; }
    DESCRIBE(Dragon, base(Monster), base(Named), fields(heat))
};
struct Stranger final : Monster {  // described, but not registered
    DESCRIBE(Stranger, base(Monster))
};
// Lets a "$type" in a file choose these classes.
REGISTER(Monster, Dragon)

class Record {
public:
    // This and the next two members start at a limit of their types, so a conversion that loses a
    // bit or a sign would show.
    uint32_t id = std::numeric_limits<uint32_t>::max();
    int64_t least = std::numeric_limits<int64_t>::min();
    uint8_t small = 255;
    bool locked = true;
    double time = 1e100 / 3;
    float luck = 1.1f;
    Tier tier = Tier::Extreme;
    std::optional<std::string> note;
    // Starts with one entry, which tells apart the readers that replace a list from those that add
    // to it.
    std::vector<Rune> runes{{7, "seven"}};
    std::array<float, 3> weights{0.1f, 0.2f, 0.3f};
    OrderedMap<Tier, std::vector<int>> rewards{{Tier::Hard, {1, 2}}};
    // Deliberately not sorted: 3 must be written before 1, since the map keeps the order of
    // insertion.
    OrderedMap<int, std::string> names{{3, "c"}, {1, "a"}};
    OrderedSet<uint32_t> seen{5, 3};
    std::shared_ptr<Monster> monster;
    std::unique_ptr<Rune> socket;

    int Secret() const { return secret_; }
    void SetSecret(int secret) { secret_ = secret; }

private:
    // Private, but within reach of the description because that is part of the class. The tests
    // use values other than 4 to see that it was read.
    int secret_ = 4;
    DESCRIBE(Record, fields(id, least, small, locked, time, luck, tier, note),
             fields(runes, weights, rewards, names, seen), fields(monster, socket), stored(secret_, "_s"))
};

struct Config {
    std::vector<int> starters{0, 1, 2};
    // Described with array(), so a merge replaces it, while `starters` next to it grows.
    std::vector<int> costs{10, 20};
    OrderedMap<int, std::string> kinds{{3, "gold"}, {4, "gems"}};
    Rune rune{1, "old"};
    DESCRIBE(Config, fields(starters), array(costs), fields(kinds, rune))
};

// Works with bits but stores words; the hooks keep both in step.
struct Progress {
    std::vector<bool> bits;
    std::vector<int> words;
    DESCRIBE(Progress, fields(words), before_write(Pack), after_read(Unpack))

private:
    void Pack() {
        // Without this, each further write would append the bits again.
        words.clear();
        for (bool bit : bits) words.push_back(bit);
    }
    void Unpack() { bits.assign(words.begin(), words.end()); }
};

struct Node {
    std::shared_ptr<Node> next;
    DESCRIBE(Node, fields(next))
};

Record MakeRecord() {
    Record record;
    record.SetSecret(9);
    // The quotes must be escaped in JSON and restored on reading.
    record.note = "a \"quoted\" note";
    auto dragon = std::make_shared<Dragon>();
    dragon->level = 3;
    dragon->title = "Old";
    record.monster = dragon;
    record.socket = std::make_unique<Rune>(Rune{1, "one"});
    return record;
}

// Leaves out `runes`, because their number depends on the format; the test compares them itself
// where they should be equal.
void ExpectEqual(const Record& a, const Record& b) {
    EXPECT_EQ(a.id, b.id);
    EXPECT_EQ(a.least, b.least);
    EXPECT_EQ(a.small, b.small);
    EXPECT_EQ(a.locked, b.locked);
    EXPECT_EQ(a.time, b.time);
    EXPECT_EQ(a.luck, b.luck);
    EXPECT_EQ(a.tier, b.tier);
    EXPECT_EQ(a.note, b.note);
    EXPECT_EQ(a.weights, b.weights);
    EXPECT_EQ(a.rewards, b.rewards);
    EXPECT_EQ(a.names, b.names);
    EXPECT_EQ(b.seen.Size(), 2u);
    // Checks the position as well: 5 was inserted before 3.
    EXPECT_EQ(b.seen.At(0), 5u);
    EXPECT_EQ(a.Secret(), b.Secret());
    ASSERT_TRUE(b.socket);
    EXPECT_EQ(*a.socket, *b.socket);
    ASSERT_TRUE(b.monster);
    EXPECT_EQ(b.monster->level, 3);
}

}  // namespace

TEST(Forms, JsonIsWrittenByMemberNameInTheOrderOfTheDescription) {
    Record record;
    // An enum is a number as a value (6) but a name as a map key ("Hard"). The unset note becomes
    // an empty text, floats get their shortest form, and empty pointers become null.
    EXPECT_EQ(
        ToJson(record),
        R"({"id":4294967295,"least":-9223372036854775808,"small":255,"locked":true,"time":3.333333333333333e+99,)"
        R"("luck":1.1,"tier":6,"note":"","runes":[{"_id":7,"_name":"seven"}],"weights":[0.1,0.2,0.3],)"
        R"("rewards":{"Hard":[1,2]},"names":{"3":"c","1":"a"},"seen":[5,3],"monster":null,"socket":null,"_s":4})");
    EXPECT_EQ(ToJson(Rune{1, "x"}, {.indented = true}), "{\n    \"_id\": 1,\n    \"_name\": \"x\"\n}");
    // Unlike the optional text above, an empty optional number is written as null.
    EXPECT_EQ(ToJson(std::vector<std::optional<int>>{1, {}}), "[1,null]");
    const std::string short_form = ToJson(record, {.omit_nulls = true});
    EXPECT_EQ(short_form.find("null"), std::string::npos) << short_form;
}

TEST(Forms, ARecordComesBackEqualFromJsonBinaryJsonAndRows) {
    const Record record = MakeRecord();

    const auto from_json = FromJson<Record>(ToJson(record));
    ASSERT_TRUE(from_json);
    ExpectEqual(record, *from_json);
    EXPECT_EQ(from_json->runes, record.runes);

    const auto from_bson = FromBson<Record>(ToBson(record));
    ASSERT_TRUE(from_bson);
    ExpectEqual(record, *from_bson);
    // One rune from the constructor and one from the file make 2.
    EXPECT_EQ(from_bson->runes.size(), 2u) << "binary files add to the lists that the constructor filled";
    // The level is 3, so Dragon gives 3 * 100, where a plain Monster would give 3.
    EXPECT_EQ(from_bson->monster->Power(), 300) << "an object keeps its class behind a pointer to the base";

    Record from_row;
    const Json row = ToRow(record);
    EXPECT_EQ(row["id"], "4294967295") << "unsigned ids are texts in the database";
    ASSERT_TRUE(FromRow(from_row, row));
    ExpectEqual(record, from_row);
}

TEST(Forms, MergingGrowsListsAndMapsAndReplacesTheRest) {
    // Begins with a key that Config doesn't have, which must be skipped without spoiling the rest.
    const std::string text =
        R"({"unknown":[{}],"starters":[5,6],"costs":[7],"kinds":{"3":"silver","9":"keys"},"rune":{"_name":"new"}})";
    // Key 3 gets the new text, 4 is kept, and 9 is added at the end.
    const OrderedMap<int, std::string> merged{{3, "silver"}, {4, "gems"}, {9, "keys"}};

    Config config;
    ASSERT_TRUE(MergeJson(config, text));
    EXPECT_EQ(config.starters, (std::vector{0, 1, 2, 5, 6}));
    EXPECT_EQ(config.costs, std::vector{7});
    EXPECT_EQ(config.kinds, merged);
    // The text has no "_id", so the nested rune keeps its 1 and takes only the new name.
    EXPECT_EQ(config.rune, (Rune{1, "new"}));

    // Here lists and maps replace what the constructor filled: `starters` loses 0, 1, 2, and
    // `kinds` loses key 4. The nested rune still starts from its defaults and keeps id 1.
    const auto fresh = FromJson<Config>(text);
    EXPECT_EQ(fresh->starters, (std::vector{5, 6})) << "a stored list must not grow each time it is saved and loaded";
    EXPECT_EQ(fresh->kinds.Size(), 2u);
    EXPECT_EQ(fresh->rune, (Rune{1, "new"}));
}

TEST(Forms, HooksRunBeforeEveryWriteAndAfterEveryRead) {
    Progress progress;
    progress.bits = {true, false, true};
    EXPECT_EQ(ToJson(progress), R"({"words":[1,0,1]})");
    // `words` is read first and then unpacked, so `bits` is right without being in the file.
    EXPECT_EQ(FromJson<Progress>(R"({"words":[0,1]})")->bits, (std::vector{false, true}));
    EXPECT_EQ(FromBson<Progress>(ToBson(progress))->bits, progress.bits);
}

TEST(Forms, BinaryFilesNameTheTypeOfEveryObjectFirst) {
    Record record = MakeRecord();
    const Json file = Json::from_bson(ToBson(record));
    EXPECT_EQ(file.begin().key(), "$type");
    EXPECT_EQ(file["$type"], "Record, Game");
    // A map is an object in the file and therefore carries a type name as well.
    EXPECT_EQ(file["names"].begin().key(), "$type");
    EXPECT_EQ(file["monster"]["$type"], "Dragon, Game");
    // The name given by full_name() takes the place of the plain class name.
    EXPECT_EQ(Json::parse(ToJson(Monster(), {.type_names = true}))["$type"], "Game.Beasts.Monster, Game");

    // The root can be an object of a derived class, a list or a map. The padding of the encryption may follow it.
    const std::unique_ptr<Monster> dragon = std::make_unique<Dragon>();
    std::vector<uint8_t> bytes = ToBson(*dragon);
    // BSON begins with its own length, so the reader can tell where the document ends and ignore
    // the 15 bytes after it.
    bytes.resize(bytes.size() + 15);
    EXPECT_EQ(FromBson<Monster>(bytes)->Power(), 100);
    const std::vector<Rune> runes{{1, "a"}, {2, "b"}};
    // The root of BSON must be a document, so a list is stored under the keys "0", "1" and so on.
    EXPECT_EQ(Json::from_bson(ToBson(runes))["1"]["_name"], "b");
    EXPECT_EQ(*FromBson<std::vector<Rune>>(ToBson(runes)), runes);
    // The keys look like the indexes of a list, but must come back as texts.
    const OrderedMap<std::string, Rune> map{{"10", {1, "a"}}, {"9", {2, "b"}}};
    EXPECT_EQ((*FromBson<OrderedMap<std::string, Rune>>(ToBson(map))), map);
}

TEST(Forms, TypeNamesInFilesFindOnlyRegisteredTypesOfTheBase) {
    // The first is a Monster without registration, the next two are no Monsters, and the last
    // names nothing here. Each makes the whole read fail instead of creating an object of the
    // wrong class.
    for (const char* name : {"Stranger", "Rune", "Record", "system"}) {
        LogCapture log;
        const Json file = {{"monster", {{"$type", name}, {"level", 3}}}};
        EXPECT_FALSE(FromBson<Record>(Json::to_bson(file), "beasts.bde")) << name;
        EXPECT_TRUE(log.Has("beasts.bde: monster: \"" + std::string(name) + "\" isn't a known type of Monster"));
    }
    // JSON follows the type name too, and it works without the ", Game" that the writer adds.
    const auto chosen = FromJson<Record>(R"({"monster":{"$type":"Dragon","level":3}})");
    EXPECT_EQ(chosen->monster->Power(), 300);
}

TEST(Forms, BadTextGivesNullAndOneLogLineThatNamesTheFile) {
    // 100,000 open brackets, once inside a member and once at the root. A reader that went one
    // call deeper for each would run out of stack.
    const std::string deep = "{\"runes\":" + std::string(100000, '[');
    const std::string endless(100000, '[');
    for (const std::string& text :
         {std::string("{"), std::string("[1]"), std::string("{\"id\":1} x"), deep, endless, std::string("\xff\xfe")}) {
        LogCapture log;
        EXPECT_FALSE(FromJson<Record>(text, "save.json")) << text.substr(0, 20);
        EXPECT_EQ(log.Lines().size(), 1u);
        EXPECT_TRUE(log.Has("save.json: "));
    }
    LogCapture log;
    // Empty text and null mean that there is nothing to read: the result is empty as well, but it
    // isn't an error and nothing is logged.
    EXPECT_FALSE(FromJson<Record>(""));
    EXPECT_FALSE(FromJson<Record>("null"));
    EXPECT_TRUE(log.Lines().empty());
    const std::vector<uint8_t> bytes = ToBson(MakeRecord());
    // Cuts the file at 0, 99, 198 and so on. No beginning of a file may pass for a whole one.
    for (size_t size = 0; size < bytes.size(); size += 99) EXPECT_FALSE(FromBson<Record>(std::span(bytes).first(size)));
}

TEST(Forms, ValuesThatDontFitAreLoggedAndSkipped) {
    // Each text has one bad value and then "_s":5, which differs from the default 4 and so proves
    // that reading went on. 4294967297 is 2^32 + 1 and would become 1 if it were cut to 32 bits;
    // 1e40 is beyond the largest float, about 3.4e38.
    const struct {
        const char* text;
        const char* problem;
    } cases[] = {
        {R"({"small":256,"_s":5})", "small: this number is too large: 256"},
        {R"({"id":-1,"_s":5})", "id: this number doesn't fit: -1"},
        {R"({"tier":4294967297,"_s":5})", "tier: this number doesn't fit: 4294967297"},
        {R"({"luck":1e40,"_s":5})", "luck: this number is too large: 1e+40"},
        {R"({"locked":"maybe","_s":5})", "locked: expected true or false, found \"maybe\""},
        {R"({"tier":"Easy","_s":5})", "tier: \"Easy\" isn't a value of Tier"},
        {R"({"runes":[{},{"_id":"x"}],"_s":5})", "runes[1]._id: expected a number, found \"x\""},
        {R"({"rewards":{"Easy":[]},"_s":5})", "rewards.Easy: this key doesn't fit the map"},
        {R"({"weights":{},"_s":5})", "weights: expected a list"},
    };
    for (const auto& [text, problem] : cases) {
        LogCapture log;
        const auto record = FromJson<Record>(text, "save.json");
        ASSERT_TRUE(record) << text;
        EXPECT_EQ(record->Secret(), 5) << "the rest should still be read";
        // Holds for the first text too: 256 is skipped and the default stays, instead of wrapping
        // to 0.
        EXPECT_EQ(record->small, 255);
        EXPECT_TRUE(log.Has("save.json: " + std::string(problem))) << log.Lines().at(0).text;
    }
}

TEST(Forms, RowsAreReadLeniently) {
    Record record;
    // Texts stand for numbers and numbers for texts or booleans, and an enum is given by name. All
    // of them are converted, unlike in JSON, where "x" for a number is reported.
    const Json row = {{"id", 12},      {"least", "-5"},  {"small", 2.5}, {"locked", 0},
                      {"luck", "0.5"}, {"tier", "Hard"}, {"note", 17},   {"_s", nullptr}};
    ASSERT_TRUE(FromRow(record, row));
    EXPECT_EQ(record.id, 12u);
    EXPECT_EQ(record.least, -5);
    EXPECT_EQ(record.small, 2) << "halves go to the even number";
    EXPECT_FALSE(record.locked);
    EXPECT_EQ(record.luck, 0.5f);
    EXPECT_EQ(record.tier, Tier::Hard);
    EXPECT_EQ(record.note, "17");
    EXPECT_EQ(record.Secret(), 4) << "null counts as absent";

    Rune rune{1, "kept"};
    // The required id is absent here, null in the next row and negative in the third. All three
    // are refused, and none may leave "lost" in the name.
    EXPECT_FALSE(FromRow(rune, Json{{"_name", "lost"}}, "runes"));
    EXPECT_FALSE(FromRow(rune, Json{{"_id", nullptr}, {"_name", "lost"}}, "runes"));
    EXPECT_FALSE(FromRow(rune, Json{{"_name", "lost"}, {"_id", "-3"}}, "runes"));
    EXPECT_EQ(rune, (Rune{1, "kept"}));
}

TEST(Forms, PointsAndColoursAreStoredInShortForms) {
    const auto color = FromJson<Color>(R"("#ff0080")");
    // Hex 80 is 128, hence 128 / 255 for blue; without an alpha part the colour is opaque.
    EXPECT_EQ(*color, Color(1, 0, 128 / 255.0f, 1));
    EXPECT_EQ(*FromJson<Color>("[0.5,0,0,1]"), Color(0.5f, 0, 0, 1));
    EXPECT_EQ(ToJson(std::vector{Vec3(1, 2.5f, 0)}), "[[1.0,2.5,0.0]]");
    EXPECT_EQ(*FromJson<Vec2>("[1,2]"), (Vec2{1, 2}));
    // One number is too few for a point, so there is no result rather than a point with a guessed
    // y.
    EXPECT_FALSE(FromJson<Vec2>("[1]"));
}

TEST(Forms, WritingAnObjectThatContainsItselfEnds) {
    LogCapture log;
    auto node = std::make_shared<Node>();
    node->next = node;
    // The text doesn't matter here, only that the call returns and logs the circle.
    ToJson(*node);
    EXPECT_TRUE(log.Has("Node contains itself"));
    // The node owns itself through `next`; without this its memory would never be freed.
    node->next = nullptr;
}
