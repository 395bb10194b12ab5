// Builds small folders of sources, and reads the result with the codecs of the game.

#include "build.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "content/bundles/bundle_cache.h"
#include "content/catalogue/row_number.h"
#include "content/config/client_config.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/battle_table_entry.h"
#include "core/record/serialisable_data_list.h"
#include "engine/base/cipher.h"
#include "engine/base/log.h"
#include "engine/core/loop.h"
#include "engine/data/formats.h"
#include "engine/platform/device.h"
#include "shape.h"

namespace {

using namespace builder;
using engine::Folder;

// A small world with one creature and three battles, in temporary folders.
class BuildTest : public testing::Test {
protected:
    // Writes the sources that all tests start from. They build without a report, so a test can
    // replace one file and know that a new report comes from its own change.
    void SetUp() override {
        std::string name = (std::filesystem::temp_directory_path() / "content-XXXXXX").string();
        // mkdtemp replaces the six X in the string itself, so it needs a buffer that it may write
        // to. Each test gets a folder of its own this way.
        root_ = mkdtemp(name.data());
        std::filesystem::create_directories(root_ / "sources");
        std::filesystem::create_directories(root_ / "output");
        // The version is the one that version_ gives to the device. The name of the bucket becomes
        // the folder in the output, which is why the tests read paths that begin with "bucket/".
        Write("config/versions.json", R"([{ "Version": "1.0.0", "GCBucket": "bucket", "SaveVersion": 20 }])");
        Write("config/client.json",
              R"({ "SupportedLanguages": [{ "Language": "English" }, { "Language": "German" }] })");
        // A creature of grade D starts with 20 and gains another 40 up to level 10, so it has 60
        // there. The ratings expected below are worked out from these two values.
        Write("config/creature_upgrades.json", R"({
            "UpgradeDataByGrade": { "D": { "MaxLevel": 10 }, "D_Plus": { "MaxLevel": 20 } },
            "MonsterUpgradeData": { "Common": {
                "MinGrade": "D", "MaxGrade": "D_Plus", "BaseValues": { "D": 20 }, "TotalValues": { "D": 40 } } } })");
        // Nested names are joined with underscores: "newt" and "name" give the ID newt_name, and
        // "A0_C0" and "N1000" give A0_C0_N1000. Spanish is given for one text only, because the
        // configuration above doesn't list it.
        Write("texts/all.json", R"({
            "newt": {
                "name": { "en": "Newt", "de": "Molch", "es": "Tritón" }, "desc": { "en": "Wet.", "de": "Nass." },
                "special_name": { "en": "Splash", "de": "Platsch" }, "special_info": { "en": "{0}", "de": "{0}" } },
            "A1_C0": { "en": "@home", "de": "@home" },
            "A0_C0": { "N0": { "en": "Pond", "de": "Teich" }, "N1": { "en": "Lake", "de": "See" },
                       "N1000": { "en": "Picnic", "de": "Picknick" } } })");
        Write("map/chapters.json", R"({ "shore": { "PID": 0, "Subchapters": "1,2" } })");
        // The row "*" holds defaults for the others. In them {name} stands for the name of the row
        // and {row} for its position, beginning with 1, so the newt gets the InterfaceName
        // "newt_name" and the MonsterNum 1. A test that replaces this file loses the defaults,
        // too.
        Write("creatures.json", R"({
            "*": { "MonsterID": "{name}", "InterfaceName": "{name}_name", "MonsterNum": "{row}", "AtkSplit": 1,
                   "SpecialID": "Stun" },
            "newt": { "PID": 7, "RarityString": "Common", "ElementType": "Water", "Body": "fur #6a9a5a" } })");
        // The picnic stands between the pond and the lake and has a number far from theirs. This
        // lets the tests see that side battles keep their place in the chapter's list, but are
        // passed over when the main path is linked.
        Write("battles/chapter_0.json", R"({
            "*": { "Levels": [1, 10, 12], "MonsterTokens": "@newt", "Node": { "Subsection": 2 } },
            "pond": { "PID": 0, "Rounds": [["newt", "newt+9"]] },
            "picnic": { "PID": 1000, "BattleType": "Side", "Rounds": [["newt"]] },
            "lake": { "PID": 1, "BattleType": "Boss", "Rounds": [["newt"]] } })");
    }
    // The version belongs to the whole process, so it has to be put back for the tests that
    // follow. The folder goes with everything that was built in it.
    void TearDown() override {
        engine::Device().app_version = version_;
        std::filesystem::remove_all(root_);
    }

    // Replaces the whole file and doesn't merge, so the text must contain every row that the test
    // still needs. A failed assertion leaves only this helper, and the test continues.
    void Write(const std::string& file, std::string_view text) {
        ASSERT_TRUE(Folder(root_ / "sources").Write(file, text));
    }
    // Builds the current sources into the same output each time, with the same keys, so a second
    // call sees what the first one has published. The result is empty when the builder refuses the
    // sources.
    std::optional<Publication::Result> Run(Parts parts = Parts::Content) {
        Folder output(root_ / "output");
        return Build(Folder(root_ / "sources", true), keys_, output, parts);
    }
    // Expects that the builder refuses the sources with this report. Prints its reports only if this one isn't there.
    void ExpectReport(std::string_view expected, Parts parts = Parts::Content) {
        // The capture has to begin before the build, or the reports would go past it.
        const engine::LogCapture log(engine::LogCapture::Silent);
        EXPECT_FALSE(Run(parts)) << expected;
        std::string reports;
        for (const engine::LogLine& line : log.Lines()) reports += "\n" + line.text;
        EXPECT_TRUE(log.Has(expected)) << expected << "\nReported instead:" << reports;
    }
    // Reads a file of the output as it was published, so still encrypted. Most paths begin with
    // "bucket/".
    std::string Published(const std::string& path) { return Folder(root_ / "output").Read(path).bytes; }
    // Gives an empty string when the bytes can't be decrypted with this key and padding, so a
    // comparison with the expected content fails instead of crashing.
    std::string Decrypted(const std::string& path, const engine::CipherKey& key, engine::Padding padding) {
        const auto plain = engine::Decrypt(engine::AsBytes(Published(path)), key, padding);
        return plain ? std::string(engine::AsText(*plain)) : "";
    }
    // For tables published as text. Callers leave out the ending ".encrypted", which is also how
    // these files are named in the list of hashes.
    std::string Text(const std::string& path) {
        return Decrypted("bucket/" + path + ".encrypted", keys_.Text(), engine::Padding::Pkcs7);
    }
    Json TextJson(const std::string& path) { return *engine::ParseJson(Text(path), path); }
    // For tables published in binary form, which have a key and a padding of their own. Here the
    // caller writes the full name, including ".encrypted".
    std::string Binary(const std::string& path) {
        return Decrypted("bucket/" + path, keys_.Content(), engine::Padding::Zero);
    }
    // Padding with zeros can leave bytes after the end of the document. A strict reading would
    // refuse them, so the second argument turns it off.
    Json BinaryJson(const std::string& path) { return Json::from_bson(Binary(path), false); }

    // Runs when the fixture is constructed, before SetUp: it remembers the old version and sets
    // the new one in one step. The builder looks for this version in config/versions.json, and
    // refuses sources that lack it.
    const std::string version_ = std::exchange(engine::Device().app_version, "1.0.0");
    std::filesystem::path root_;
    // Drawn once for each test and kept for all its builds. With new keys for each build, every
    // encrypted file would differ from the last one, and no build could leave a file unwritten.
    Keys keys_ = Keys::Draw();
};

TEST_F(BuildTest, GameCanReadWhatDesignersWrite) {
    ASSERT_TRUE(Run());

    // The PID comes from the row itself, the other two values from the templates in the defaults.
    const Json monster = TextJson("content/monster_content_table.json")["DataList"][0];
    EXPECT_EQ(monster["PID"], 7);
    EXPECT_EQ(monster["InterfaceName"], "newt_name");
    EXPECT_EQ(monster["MonsterNum"], 1);

    const auto texts = engine::FromJson<game::SerialisableDataList<game::LocalisationTableEntry>>(
        Text("client/localisation_data/loc_all.json"));
    // Four texts of the newt, one for A1_C0 and three battles make eight. They keep the order of
    // the source, so the entry at index 4 is A1_C0, right after those of the newt.
    ASSERT_TRUE(texts && texts->DataList.size() == 8);
    EXPECT_EQ(texts->DataList[0].ID, "newt_name");
    EXPECT_EQ(texts->DataList[0].GERMAN, "Molch");
    EXPECT_EQ(texts->DataList[0].SPANISH, "") << "the game doesn't offer this language";
    EXPECT_EQ(texts->DataList[4].ENGLISH, "@home") << "an @ is just a character in texts";

    // A table without a source is published, but empty.
    EXPECT_EQ(Text("content/rune_content_table.json"), R"({"DataList":[]})");
    EXPECT_EQ(BinaryJson("content/Booster.bde.encrypted"), Json::object());
}

TEST_F(BuildTest, BattleValuesAreCalculatedFromTheEnemies) {
    ASSERT_TRUE(Run());
    const Json pond = BinaryJson("battles/chapter_0/pond.bde.encrypted");
    // The lake has the number 1 and follows the pond, although the picnic is written between them.
    // After the lake the main path ends, which is expressed as -1 below.
    EXPECT_EQ(pond["NextBattleID"], 1);
    // The first index after MonstersInternal is the difficulty and the second the enemy. This is
    // the second enemy, "newt+9", at the middle difficulty: level 10 plus 9 gives 19.
    const Json& newt = pond["Rounds"][0]["MonstersInternal"][1][1];
    EXPECT_EQ(newt["PID"], 7);
    EXPECT_EQ(newt["Level"], 19);
    EXPECT_EQ(pond["Ratings"][0], 40);  // 20 at level 1 and 60 at level 10
    // The source gives a single token, which is repeated for each of the three difficulties.
    EXPECT_EQ(pond["MonsterTokens"], Json({7, 7, 7}));
    EXPECT_EQ(BinaryJson("battles/chapter_0/lake.bde.encrypted")["NextBattleID"], -1);

    const Json chapters = BinaryJson("battles/battles.manifest.encrypted"), chapter = chapters["_Chapter0"];
    EXPECT_EQ(chapters.begin().key(), "$type") << "the type comes first, as in every object";
    // The numbers keep the order of the source and aren't sorted. The battles of the types Boss
    // and Side also appear in lists of their own.
    EXPECT_EQ(chapter["PIDs"], Json({0, 1000, 1}));
    EXPECT_EQ(chapter["BossBattlePIDs"], Json({1}));
    EXPECT_EQ(chapter["SideBattlePIDs"], Json({1000}));

    const Json nodes = TextJson("config/nodes/nodes_chapter_0.json")["DataList"];
    // The first battle of the path waits for no other, so its set is empty.
    EXPECT_EQ(nodes[0]["UnlockNodeSet"], "");
    EXPECT_EQ(nodes[2]["UnlockNodeSet"], "0");  // the pond opens the lake; the picnic is only a side battle
    EXPECT_FALSE(nodes[0].contains("NodeName"));
    // Only the side battle's node carries the ID of its text. The nodes of the main path leave the
    // member out.
    EXPECT_EQ(nodes[1]["NodeName"], "A0_C0_N1000");
}

TEST_F(BuildTest, EachGroupGetsAFileOfItsOwn) {
    // Each kind of errand needs a picture called errands/ and the name of its QuestType, and the
    // build fails without it. The file goes beside the sources, where the builder looks for the
    // game's own assets.
    ASSERT_TRUE(Folder(root_).Write("atlases/errands.json", R"({ "Battle": "circle:#ffffff" })"));
    Write("quests.json", R"({
        "Daily_Pond": { "type": "Daily", "LoadOnStart": true, "Content": { "objectives": [
            { "PID": 5, "QuestType": "Battle", "CompletionAmount": 3, "Reward": { "Reward": "Key,1" } }, { "PID": 6 }] } },
        "weekly": { "PID": 9, "type": "Weekly" } })");
    Write("calendars.json", R"({ "spring": { "PID": 4, "NumberOfDays": 1, "Content": { "days": [{ "PID": 1 }] } } })");
    ASSERT_TRUE(Run());
    const Json quests = BinaryJson("quests/quests.manifest.encrypted"), &daily = quests["Daily_Pond"];
    // The manifest tells the game what is in a group before its file is loaded: the name, the
    // numbers of the objectives and the path of the file. The path uses the row's name in lower
    // case.
    EXPECT_EQ(daily["GroupName"], "Daily_Pond");
    EXPECT_EQ(daily["PIDs"], Json({5, 6}));
    EXPECT_EQ(daily["TableFiles"], Json({"quests/daily_pond.bde.encrypted"}));
    // The type is published as its number, and Weekly is 1.
    EXPECT_EQ(quests["weekly"]["type"], 1);
    const Json group = BinaryJson("quests/daily_pond.bde.encrypted");
    // The source gives this group no PID. The manifest and the group's file must still agree on
    // one, or the two couldn't be matched.
    EXPECT_EQ(group["PID"], daily["PID"]);
    EXPECT_EQ(group["objectives"][0]["CompletionAmount"], 3);

    // The calendar's manifest lists the number of the calendar itself, 4, and not those of its
    // days, unlike the quests, which list their objectives.
    EXPECT_EQ(BinaryJson("calendars/calendar.manifest.encrypted")["spring"]["PIDs"], Json::array({4}));
    EXPECT_EQ(BinaryJson("calendars/spring.bde.encrypted")["days"][0]["PID"], 1);
}

TEST_F(BuildTest, HashesMatchThoseThatTheLoaderComputes) {
    Write("loot/egghatching.json", R"({ "nest": { "newt": { "$type": "MonsterRollableObject", "PID": "@newt" } } })");
    ASSERT_TRUE(Run());
    // Turns the list into a map from file name to hash, so that single files can be looked up, and
    // a missing one can be told from one with a wrong hash.
    engine::OrderedMap<std::string, std::string> hashes;
    const Json list = TextJson("hashes/hashes.json");
    for (const Json& entry : list["DataList"])
        hashes[entry["Filename"].get<std::string>()] = entry["Hash"].get<std::string>();
    // The two kinds of file are hashed differently. A text table is listed without ".encrypted"
    // and hashed as plain text, while a binary file is hashed just as it was published, encryption
    // included.
    EXPECT_EQ(hashes["config/chapters.json"], engine::Md5(Text("config/chapters.json")));
    EXPECT_EQ(hashes["config/ClientConfig.bde.encrypted"],
              engine::Md5(Published("bucket/config/ClientConfig.bde.encrypted")));
    // The list can't contain its own hash, because writing it down would change the file.
    EXPECT_FALSE(hashes.Contains("hashes/hashes.json"));

    const Json loot = BinaryJson("hashes_rollables/hashes_rollables.json.encrypted");
    // Loot tables have a separate list, whose keys are running numbers. The battle rewards come
    // first, even though this test writes no source for them, so the table "nest" has the key 1.
    EXPECT_EQ(loot["0"]["FilePath"], "rollabletables/battlerewards/battlerewards.rtm.encrypted");
    EXPECT_EQ(loot["1"]["Hash"], engine::Md5(Published("bucket/rollabletables/egghatching/nest.bde.encrypted")));

    // These two files are encrypted with the first pair of key and vector, and contain the second pair.
    EXPECT_EQ(Decrypted("bucket/tallowin.txt.encrypted", keys_.Start(), engine::Padding::Pkcs7), keys_.TextKey);
    EXPECT_EQ(Decrypted("bucket/literallyanythingelse.txt.encrypted", keys_.Start(), engine::Padding::Pkcs7),
              keys_.TextVector);
}

TEST_F(BuildTest, EachBundleFolderIsPackedIntoOneFile) {
    // The three folders form a chain: the hut uses the template of the pond, and the pond uses a
    // picture from the icons. The builder has to find the dependencies from such references, since
    // nothing in the sources states them.
    Write("bundles/icons/atlases/icons.json", R"({ "reed": "emoji:🌾" })");
    Write("bundles/Pond/templates/pond.json", R"({ "Image": { "sprite": "icons/reed" } })");
    Write("bundles/village/templates/hut.json", R"({ "children": [{ "template": "pond" }] })");
    ASSERT_TRUE(Run());
    const auto list = engine::FromJson<game::SerialisableDataList<game::AssetBundleInfo>>(
        Text("config/bundles/android/assetbundle_info.json"));
    ASSERT_EQ(list->DataList.size(), 3u);
    // The order is that of the folder names by character code, where capital letters precede small
    // ones: "Pond", "icons", "village". The published name is in lower case all the same.
    const game::AssetBundleInfo &pond = list->DataList[0], &icons = list->DataList[1], &village = list->DataList[2];
    EXPECT_EQ(pond.Name, "pond_bundle");
    EXPECT_EQ(pond.Dependencies, std::vector{icons.NameHash});
    EXPECT_EQ(icons.Dependencies, std::vector<std::string>());
    // Only direct dependencies are listed. The village needs the icons as well, but only through
    // the pond, so they don't appear here.
    EXPECT_EQ(village.Dependencies, std::vector{pond.NameHash});

    // The file is named after NameHash, while Hash is computed from its packed bytes. A change to
    // the content therefore changes Hash.
    const std::string packed = Published("bucket/bundles/android/" + pond.NameHash);
    EXPECT_EQ(pond.Hash, engine::Md5(packed));
    Folder unpacked(root_ / "unpacked");
    ASSERT_TRUE(engine::UnpackFolder(packed, unpacked));
    // Paths in the package begin inside the bundle's folder, so "bundles/Pond/" is gone.
    EXPECT_EQ(unpacked.List(), std::vector<std::string>{"templates/pond.json"});
}

TEST_F(BuildTest, EnemiesAndRatingsAreCalculatedForEachDifficulty) {
    // The pond sets values that differ by difficulty. The lake sets one value for the battle and
    // another for its second round, which has to win there. Both take levels and the place on the
    // map from the defaults.
    Write("battles/chapter_0.json",
          R"({ "*": { "Levels": [1, 5, 6], "Rounds": [["newt", "newt+9"]], "Node": { "Subsection": 1 } },
        "pond": { "PID": 0, "Company": 1, "EnemyStrength": [1, 1, 2], "DoEnemyCollection": [false, true, true] },
        "lake": { "PID": 1, "DoEnemyCollection": true,
                  "Rounds": [["newt", "newt+9"], { "Monsters": ["newt"], "DoEnemyCollection": false }] } })");
    ASSERT_TRUE(Run());
    const Json pond = BinaryJson("battles/chapter_0/pond.bde.encrypted"),
               lake = BinaryJson("battles/chapter_0/lake.bde.encrypted");
    // Reads from the first round of the lake. The levels of the three difficulties are 1, 5 and 6,
    // so the enemy "newt+9" has 10, 14 and 15.
    const auto level = [&](size_t tier, size_t enemy) {
        return lake["Rounds"][0]["MonstersInternal"][tier][enemy]["Level"];
    };
    EXPECT_EQ(level(0, 0), 1);
    EXPECT_EQ(level(0, 1), 10);
    EXPECT_EQ(level(1, 1), 14);
    EXPECT_EQ(level(2, 1), 15);
    // The average over all enemies of both rounds: 20, 60 and 20 make 100, and a third of that is
    // 33 after the fraction is dropped.
    EXPECT_EQ(lake["Ratings"][0], 33);
    // The member may be missing, which means false, so it is read with a default. For the pond
    // this is the value of the normal difficulty, the first of the three.
    EXPECT_FALSE(pond["Rounds"][0].value("DoEnemyCollection", false));
    EXPECT_TRUE(lake["Rounds"][0]["DoEnemyCollection"]);
    EXPECT_FALSE(lake["Rounds"][1].value("DoEnemyCollection", false));
    // Reads the published battle with the game's own class, since the game applies the values for
    // the chosen difficulty itself.
    const auto played = engine::FromJson<game::BattleTableEntry>(pond.dump());
    // Hard comes first on purpose: going back to normal then has to reset the value, so a setter
    // that only ever turned it on would be noticed.
    for (const auto tier : {game::BattleTier::Hard, game::BattleTier::Normal}) {
        played->SetUserSelectedTier(tier);
        EXPECT_EQ(played->Rounds[0].DoEnemyCollection, tier == game::BattleTier::Hard)
            << "enemies must play on the board at hard difficulty, but not at normal difficulty";
    }
    // The two enemies have 20 and 60, on average 40. Spread over the three places of a team, 40
    // gives 13 after the fraction is dropped.
    EXPECT_EQ(pond["Ratings"][0], 13) << "the rating of one creature and two empty places";
    EXPECT_GT(pond["Ratings"][1], 3 * 13) << "teams on the harder roads have no empty places";
    EXPECT_GT(pond["Ratings"][2], 2 * 40) << "the enemies are twice as strong as others of their level";

    // Builds a battle that differs from the others only by the given member, and returns its
    // strength at the first difficulty. The member must end with a comma, because another one
    // follows it in the text; an empty string adds nothing.
    const auto strength = [&](const std::string& member) {
        Write("battles/chapter_0.json", R"({ "pond": { "PID": 0, "Levels": [5, 5, 5], "Node": { "Subsection": 1 },
            "Rounds": [["newt", "newt"]], )" +
                                            member + R"( "DoEnemyCollection": false } })");
        EXPECT_TRUE(Run());
        const Json battle = BinaryJson("battles/chapter_0/pond.bde.encrypted");
        // The minimum is four fifths of the strength, calculated in whole numbers: a strength of
        // 33 would give 132 / 5, so 26.
        EXPECT_EQ(battle["MinRatings"][0], battle["Strengths"][0].get<int>() * 4 / 5);
        return battle["Strengths"][0].get<int>();
    };
    // The first call adds nothing and gives the measure for the next two. Only the direction is
    // checked, so the exact weight of health and tagging can be tuned without touching this test.
    const int usual = strength("");
    EXPECT_GT(strength(R"("EnemyHealth": 2,)"), usual);
    EXPECT_GT(strength(R"("ai_tagging_level": 3,)"), usual);
}

TEST_F(BuildTest, OnlyChangedFilesAreWritten) {
    // Even this small world gives more than a hundred files, since tables without a source are
    // published as well.
    ASSERT_GT(Run()->written, 100);
    // Without a change nothing may be written. This holds only if the build gives the same bytes
    // each time, so anything random or dependent on the time in a published file would show up
    // here.
    EXPECT_EQ(Run()->written, 0);

    // A file that the builder didn't publish. The next build removes files that have lost their
    // source, and must not take this one along.
    ASSERT_TRUE(Folder(root_ / "output").Write("bucket/notes.txt", "not ours"));
    Write("player/levels.json", R"({ "one": { "PID": 1 } })");
    // Keeps the pond but drops the picnic and the lake, so that two published battles lose their
    // source.
    Write("battles/chapter_0.json", R"({
        "pond": { "PID": 0, "Levels": [1, 2, 3], "Rounds": [["newt"]], "Node": { "Subsection": 1 } } })");
    const auto changed = Run();
    ASSERT_TRUE(changed);
    // Besides the tables that changed, lists that depend on them have to be written again, such as
    // the hashes. The limit leaves room for these, but would be passed if unrelated files were
    // written, too.
    EXPECT_LT(changed->written, 12);
    EXPECT_EQ(changed->removed, 2);  // the files of the picnic and the lake
    EXPECT_EQ(Published("bucket/notes.txt"), "not ours");
}

TEST_F(BuildTest, FaultsAreReportedWithTheirPlaceAndNothingIsPublished) {
    // One wrong source and what must be said about it. The text replaces the whole file, and the
    // report is only the part of the message that matters, often without the name of the file.
    struct Fault {
        const char *file, *text, *report;
    };
    // Each entry is tried alone on top of the sources below, so a name in a report may come from
    // another file. Where a report names a number, it follows from the entry: the splits 0.5, 0.4
    // and 0.2 add up to 1.1, and a league that ends at 5 trophies makes the next one begin at 6.
    // Since the whole file is replaced, an entry for creatures.json without the row "*" also loses
    // the default SpecialID.
    const Fault faults[] = {
        {"creatures.json", R"({ "newt": { "PID": )", "creatures.json: this isn't valid JSON"},
        {"creatures.json", "[]", "creatures.json: a table must be an object"},
        {"creatures.json", R"({ "newt": { "PID": 7, "PID": 8 } })", "creatures.json: newt.PID: this is written twice"},
        {"creatures.json", R"({ "newt": 7 })", "creatures.json: newt: a row must be an object"},
        {"creatures.json", R"({ "newt": { "PID": "seven" } })", "creatures.json: newt.PID: expected a whole number"},
        {"creatures.json", R"({ "newt": { "MonsterID": "newt" } })", "newt.PID: write a PID up to 9999 here"},
        {"creatures.json", R"({ "newt": { "MonsterID": "{nam}" } })",
         "newt.MonsterID: the row has no \"nam\" to fill in"},
        {"creatures.json", R"({ "newt": { "PID": 1 }, "toad": { "PID": 1 } })",
         "toad.PID: 1 belongs to creatures.json: newt already"},
        {"items/runes.json", R"({ "hum": { "PID": 7 } })", "hum.PID: 7 belongs to creatures.json: newt already"},
        {"items/runes.json", R"({ "newt": {} })", "items/runes.json: newt: another row has the same name"},
        {"items/runes.json", R"({ "hum": { "Affinty": "Fish" } })", "hum.Affinty: \"Fish\" isn't a valid value"},
        {"items/runes.json", R"({ "hum": { "InterfaceName": "HUM" } })", "hum.InterfaceName: there is no text \"HUM\""},
        {"player/levels.json", R"({ "one": { "PID": 1, "Rewards": "Egg,1,@egg" } })",
         "player/levels.json: one.Rewards: there is no row \"egg\""},
        {"loot/egghatching.json", R"({ "a": { "b": { "$type": "MonsterRollableObject", "PID": "@newr" } } })",
         "a.b.PID: there is no row \"newr\"; did you mean \"newt\"?"},
        {"player/levels.json", R"({ "one": { "PID": 1, "Rewards": "Coins,5" } })",
         "one.Rewards: \"Coins,5\" isn't a reward"},
        {"player/levels.json", R"({ "one": { "PID": 1, "Rewards": "Key,many" } })",
         "one.Rewards: \"Key,many\" isn't a reward"},
        {"quests.json", R"({ "*": { "Content": { "objectives": [{ "PID": 5 }] } }, "daily": {}, "weekly": {} })",
         "quests.json: weekly: the number 5 is used twice"},
        {"quests.json", R"({ "daily": { "Content": { "objectives": [{ "PID": 5, "QuestType": "Nap" }] } } })",
         "quests.json: daily.Content: objectives[0].QuestType"},
        {"quests.json", R"({ "daily": { "Content": { "objectives": [{ "PID": 5, "QuestType": "DailySpin" }] } } })",
         "quests.json: daily: there is no picture \"errands/DailySpin\""},
        {"quests.json",
         R"({ "daily": { "Content": { "objectives": [
             { "PID": 5, "QuestType": "Completion", "DescriptionLoc": "newt_name" }] } } })",
         "quests.json: daily: there is no text \"newt_name_from\""},
        {"talks/more.json", R"({ "coffee": { "Lines": [{ "Who": "aunt", "en": "a", "de": "a" }] } })",
         "talks: coffee: no tutorial and no battle starts this talk"},
        {"player/levels.json", R"({ "one": { "PID": 1, "Rewards": "Key,1|Egg,1,99" } })",
         "one.Rewards: expected a row of items/eggs_and_tickets.json, found 99"},
        {"items/mana_stones.json", R"({ "rain_stone": { "Type": "Wet" } })", "\"Wet\" isn't a valid value"},
        {"loot/gacharewards.json",
         R"({ "well": { "a": { "$type": "TableReferenceRollableObject", "Value": "nest" } } })",
         "loot/gacharewards.json: well.a.Value: there is no loot table \"nest\""},
        {"loot/gacharewards.json", R"({ "well": { "a": { "$type": "MonsterRollableObject", "PID": "@nest" } } })",
         "well.a.PID: expected a row of creatures.json, found items/incubators.json: nest"},
        {"items/incubators.json", R"({ "nest": { "InterfaceImageName": "icons/nset" } })",
         "nest.InterfaceImageName: there is no picture \"icons/nset\""},
        {"items/eggs_and_tickets.json",
         R"({ "egg": { "eggData": { "Reward": { "RewardType": "Rollable", "Reward": "nest" } } } })",
         "egg.eggData.Reward.Reward: there is no loot table \"nest\""},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "Levels": [1, 2, 3], "Rounds": [["toad"]] } })",
         "pond.Rounds[0]: there is no creature \"toad\""},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "Levels": [1, 2, 3], "Rounds": [["newt+x"]] } })",
         "pond.Rounds[0]: there is no creature \"newt+x\""},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "CollectionConfigs": "@newt" } })",
         "pond.CollectionConfigs: expected a row of board/boards.json, found creatures.json: newt"},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "Node": { "Subsection": 3 } } })",
         "pond.Node.Subsection: expected a part of the chapter, 1 to 2, found 3"},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 1 }, "lake": { "PID": 0 } })",
         "lake.PID: the battles of the main path must be numbered in order: expected 2"},
        {"battles/chapter_1.json", "{}", "battles/chapter_1.json: map/chapters.json has no chapter with the PID 1"},
        {"battles/pond.json", "{}", "battles/pond.json: battles belong in a file battles/chapter_N.json"},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "Levels": 3, "Rounds": [["newt"]] } })",
         "pond.Levels: expected a level for each of the three difficulties"},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "Levels": [1, 2, 3], "Rounds": [[7]] } })",
         "pond.Rounds[0]: there is no creature \"7\""},
        // Members and values that make no sense
        {"creatures.json", R"({ "newt": { "PID": 7, "AtkSplit": 0.5, "HealthSplit": 0.4, "AbilitySplit": 0.2 } })",
         "newt.AtkSplit: AtkSplit, HealthSplit, AbilitySplit must add up to 1, not 1.1"},
        {"creatures.json", R"({ "newt": { "PID": 7, "Body": "fur #c88a4a, ears rond" } })",
         "newt.Body: a body has no \"rond\"; src/bodies/plain.h lists what it can have"},
        {"bundles/faces/atlases/faces.json", R"({ "newt": "painted:tile,nwet" })",
         "bundles/faces/atlases/faces.json: newt: \"nwet\" has no body; did you mean \"newt\"?"},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "Levls": [1, 2, 3], "Rounds": [["newt"]] } })",
         "pond.Levls: a battle has no such member; did you mean \"Levels\"?"},
        {"creatures.json", R"({ "newt": { "PID": 7, "BaseRequiredXP": -5 } })",
         "newt.BaseRequiredXP: expected 1 to 1000000, found -5"},
        {"creatures.json", R"({ "newt": { "PID": 7, "SpecialRequired": 0 } })",
         "newt.SpecialRequired: expected 1 to 1000, found 0"},
        {"creatures.json", R"({ "newt": { "PID": 7 } })", "newt.SpecialID: this is missing"},
        {"board/boards.json", R"({ "calm": { "PID": 1, "ColumnCount": 0, "RowCount": 7 } })",
         "calm.ColumnCount: expected 3 to 9, found 0"},
        {"board/boards.json", R"({ "calm": { "PID": 1, "ColumnCount": 7, "RowCount": 1000000 } })",
         "calm.RowCount: expected 4 to 12, found 1000000"},
        {"board/boards.json", R"({ "calm": { "PID": 1, "ColumnCount": 7, "RowCount": 7, "SpawnWeights": "1,2,3" } })",
         "calm.SpawnWeights: expected a number for each of the 7 columns, found 3"},
        {"story/tutorials.json", R"({ "Tutorials": [{ "ID": "hello", "Index": 2000000000 }] })",
         "expected 0 to 1000, found 2000000000"},
        {"items/consumables.json", R"({ "tea": { "PurchaseCostValue": 0 } })",
         "tea.PurchaseCostValue: expected 1 to 1000000, found 0"},
        {"items/incubators.json", R"({ "nest": { "Costs": "50|-1" } })", "nest.Costs: expected 1 to 1000000, found -1"},
        {"items/consumables.json", R"({ "tea": { "PurchaseCostValu": 5 } })",
         "no such field; did you mean \"PurchaseCostValue\"?"},
        {"player/levels.json", R"({ "one": { "PID": 1, "KeyRechargeRate": -1 } })",
         "one.KeyRechargeRate: expected 0 to 4294967295, found -1"},
        {"items/consumables.json", R"({ "tea": { "AvailableFrom": "2027-02-30" } })",
         "tea.AvailableFrom: \"2027-02-30\" isn't a date"},
        {"items/consumables.json", R"({ "tea": { "AvailableFrom": "2027-03-02", "AvailableUntil": "2027-02-03" } })",
         "tea.AvailableUntil: this must be later than AvailableFrom"},
        {"player/levels.json", R"({ "one": { "PID": 1, "Rewards": "Key,0" } })",
         "one.Rewards: \"Key,0\" gives nothing"},
        {"player/levels.json", R"({ "one": { "PID": 1, "Rewards": "Monster,7" } })",
         "one.Rewards: \"Monster,7\" gives nothing without a level and a grade"},
        {"loot/egghatching.json", R"({ "a": { "b": { "$type": "NullRollableObject", "DropWeight": -1 } } })",
         "a.b.DropWeight: expected 0 to 1000000, found -1"},
        {"arena/leagues.json", R"({ "wood": { "MinTrophies": 9, "MaxTrophies": 5 } })",
         "wood.MinTrophies: 9 is more than MaxTrophies, which is 5"},
        {"arena/leagues.json", R"({ "wood": { "MaxTrophies": 5 }, "tin": { "MinTrophies": 7, "MaxTrophies": 9 } })",
         "tin.MinTrophies: there must be no gap between two leagues: expected 6"},
        {"loot/house_seasons.json", R"({ "SeasonRewards2027Mya_Winner": { "a": { "ObjectType": "Key" } } })",
         "SeasonRewards2027Mya_Winner: no season of the houses uses this name"},
        {"loot/house_seasons.json", R"({ "SeasonRewardsDefault_Winer": { "a": { "ObjectType": "Key" } } })",
         "SeasonRewardsDefault_Winer: no season of the houses uses this name"},
        {"arena/leagues.json", R"({ "wood": { "LeagueCategory": "GoldI", "MaxTrophies": 5 } })",
         "wood.LeagueCategory: no leaderboard in arena/season_rewards.json has this category"},
        {"arena/leagues.json", R"({ "wood": { "LeagueName": "newt_name", "MaxTrophies": 5 } })",
         "wood: there is no picture \"arena/newt_name\""},
        {"player/achievements.json", R"({ "brave": { "Stat": "DestroyBlocks", "Parameters": "Block|Fire" } })",
         "brave: there is no picture \"errands/DestroyBlocks_Fire\""},
        {"calendars.json", R"({ "may": { "NumberOfDays": 2, "Content": { "days": [{ "PID": 1 }, { "PID": 1 }] } } })",
         "may.Content.days: each day needs a PID of its own"},
        {"calendars.json", R"({ "may": { "NumberOfDays": 2, "Content": { "days": [{ "PID": 1 }] } } })",
         "may.NumberOfDays: expected 1, the number of days"},
        {"config/client.json", R"({ "AutomaticContectData": { "Calendar": { "Days": { "25": "Key,5" } } } })",
         "AutomaticContectData.Calendar.Days.25: a month's calendar has no such day, only 1 to 24"},
        {"events/seasons.json", R"({ "storm": { "SummonCost": 40, "SeasonEndCostDiscont": 50 } })",
         "storm.SeasonEndCostDiscont: 50 is more than SummonCost, which is 40"},
        {"events/popups.json", R"({ "ferry": { "Conditional": { "conditionals": [{ "$type": "NotConditional" }] } } })",
         "ferry.Conditional.conditionals.Target: this is missing"},
        {"drafts/drafts.json", R"({ "oven": { "ChallengePIDS_STR": "@newt|@newt" } })",
         "oven.ChallengePIDS_STR: expected a row of drafts/challenges.json, found creatures.json: newt"},
        {"drafts/challenges.json", R"({ "task": { "Parameters": "Element,Fier,2" } })",
         "task.Parameters: \"Fier\" isn't a valid value; did you mean \"Fire\"?"},
        {"player/achievements.json", R"({ "brave": { "Parameters": "Elment|Fire" } })",
         "brave.Parameters: \"Elment|Fire\" doesn't say what is counted"},
        {"items/eggs_and_tickets.json", R"({ "egg": { "eggData": { "IncubationTime": 5 } } })",
         "egg.eggData.Reward: this is missing"},
        {"config/global.json", R"({ "ConvertRepGradeModifiers": [1, 2, 3] })",
         "ConvertRepGradeModifiers: expected 10 values, one for each grade, found 3"},
        {"config/global.json", R"({ "ManaStoneRatingDivider": { "Base": 0 } })",
         "ManaStoneRatingDivider: expected 0.001 to 1000000, found 0"},
        {"config/global.json",
         R"({ "ManaStoneRatingDivider": { "Base": 1, "Overrides": [{ "CohortGroup": "a", "Value": 0 }] } })",
         "ManaStoneRatingDivider: expected 0.001 to 1000000, found 0"},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "Levels": [0, 2, 3], "Rounds": [["newt"]] } })",
         "pond.Levels: expected 1 to 100, found 0"},
        // Faults in effects
        {"combat/effects.json", R"({ "Stunn": {} })", "Stunn: \"Stunn\" isn't a valid value; did you mean \"Stun\"?"},
        {"combat/effects.json", R"({ "Stun": { "Modifiers": [{ "Type": "Stun", "Scope": "enemy" }] } })",
         "Stun.Modifiers[0].Scope: there is no scope \"enemy\""},
        {"combat/effects.json", R"({ "Stun": { "Modifiers": [{ "Type": "Stun", "Scope": "dropcollection" }] } })",
         "\"Stun\" doesn't act on \"dropcollection\""},
        {"combat/effects.json", R"({ "Stun": { "Modifiers": [{ "Type": "Stun", "Scope": "self", "Turns": 1 }] } })",
         "Stun.Modifiers[0].Turns: expected 2 to 100 turns"},
        {"combat/effects.json", R"({ "Stun": { "Modifiers": [{ "Type": "Stun", "Scope": "self", "Turns": 2 }] } })",
         "\"Stun\" has no PhaseName in combat/modifiers.json"},
        {"combat/effects.json",
         R"({ "Stun": { "Modifiers": [{ "Type": "Stun", "Scope": "self", "While": ["Element Self Wet"] }] } })",
         "Stun.Modifiers[0].While: \"Wet\" isn't a valid value"},
        {"combat/effects.json", R"({ "Stun": { "Modifiers": [{ "Type": "Stun", "Scope": "self", "Turn": 2 }] } })",
         "no such field"},
        {"combat/effects.json",
         R"({ "Orb_Fire": { "Modifiers": [{ "Type": "OrbAttack", "Scope": "self", "Percent": 1e30 }] } })",
         "Orb_Fire.Modifiers[0].Percent: expected -100 to 10000, found 1e+30"},
        {"combat/effects.json", R"({ "Stun": { "ChildEffectNames": ["Fear"] } })",
         "Stun.ChildEffectNames: the effect \"Fear\" doesn't exist, or does nothing"},
        {"combat/effects.json", R"({ "Stun": { "ChildEffectNames": ["Stun"] } })", "Stun: this effect contains itself"},
        {"combat/effects.json", R"({ "Stun": {} })", "the effect \"Orb_Fire\" doesn't exist, or does nothing"},
        // Faults in loot tables
        {"loot/gacharewards.json",
         R"({ "*": { "$type": "TableReferenceRollableObject", "RollCount": 1 },
              "a": { "x": { "Value": "b" } }, "b": { "x": { "Value": "a" } } })",
         "loot/gacharewards.json: a: this table contains itself"},
        {"loot/gacharewards.json", R"({ "a": { "x": { "$type": "KeyRollableObject", "DropWeight": 0 } } })",
         "a: nothing can be drawn from this table"},
        {"loot/gacharewards.json", R"({ "a": { "x": { "$type": "KeyRollable" } } })",
         "\"KeyRollable\" isn't a known type of RollableObjectBase"},
        {"loot/gacharewards.json", R"({ "a": { "x": { "$type": "KeyRollableObject", "Quantiy": 3 } } })",
         "did you mean \"Quantity\"?"},
        {"loot/sets.json", R"({ "a": { "x": { "ObjectType": "Ruen" } } })",
         "a.x.ObjectType: \"Ruen\" isn't a type of entry"},
        {"loot/sets.json", R"({ "a": { "x": { "ObjectType": "Table", "ObjectID": "b" } } })",
         "a.x.ObjectID: there is no table \"b\" in this file"},
        // Missing texts whose IDs the game puts together
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0 }, "bog": { "PID": 2 } })",
         "battles/chapter_0.json: bog: there is no text \"A0_C0_N2\""},
        {"map/subchapters.json", R"({ "bank": { "PID": 3 } })", "bank: there is no text \"A1_C3\""},
        // Places that can't be reached
        {"battles/chapter_0.json",
         R"({ "pond": { "PID": 0, "Levels": [1, 2, 3], "Rounds": [["newt"]],
              "Node": { "Subsection": 1, "UnlockNodeSet": "@pond" } } })",
         "pond.Node.UnlockNodeSet: players can never get there"},
        {"map/chapters.json", R"({ "shore": { "PID": 0, "Subchapters": "1,2", "UnlockNodeSet": "@lake" } })",
         "shore.UnlockNodeSet: players can never get there"},
        {"map/chapters.json",
         R"({ "shore": { "PID": 0, "Subchapters": "1,2", "BundleName": "map_coast", "SceneName": "coast" } })",
         "shore: the scene with its land is missing: bundles/map_coast/scenes/coast.json"},
        {"map/chapters.json",
         R"({ "shore": { "PID": 0, "Subchapters": "1,2", "BundleName": "map_shore", "SceneName": "shore" } })",
         "lake: this battle has no node in bundles/map_shore/scenes/shore.json"},
        {"map/chapters.json",
         R"({ "shore": { "PID": 0, "Subchapters": "1,2", "BundleName": "map_shore", "SceneName": "shore" } })",
         "shore: its land needs at least two nodes"},
        {"map/chapters.json",
         R"({ "shore": { "PID": 0, "Subchapters": "1,2", "BundleName": "map_shore", "SceneName": "fork" } })",
         "no swipe leads to the side path that begins at [2, 0, 10]"},
        {"map/chapters.json",
         R"({ "shore": { "PID": 0, "Subchapters": "1,2", "WorldMapResourcePath": "world/shore" } })",
         "picnic: the world map doesn't show this battle in part 2 of the chapter: assets/templates/world/shore.json"},
        // Values of a wrong type: the report must say more than "type must be number"
        {"creatures.json", R"({ "*": [], "newt": {} })",
         "creatures.json: *: the defaults of all rows must be an object"},
        {"player/levels.json", R"({ "one": { "RequiredXP": "20" } })",
         "player/levels.json: one.RequiredXP: expected a number, found \"20\""},
        {"calendars.json", R"({ "a": { "Content": { "days": [{ "PID": "1" }] } } })",
         "calendars.json: a.Content.days[0].PID: expected a number, found \"1\""},
        {"calendars.json", R"({ "a": { "Content": { "calendarLength": 28 } } })",
         "calendars.json: a.Content.calendarLength: expected a text, found 28"},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "BattleType": 2 } })",
         "battles/chapter_0.json: pond.BattleType: expected a text, found 2"},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "dialogue_id": null } })",
         "battles/chapter_0.json: pond.dialogue_id: leave this out instead of writing null"},
        {"sound/events.json", R"({ "Music": { "MusTitle": { "Paths": [2] } } })",
         "sound/events.json: Music.MusTitle: expected a text, found a list"},
        {"combat/effects.json", R"({ "Stun": { "Modifiers": [{ "Type": "Stun", "Scope": "self", "Percent": [] }] } })",
         "combat/effects.json: Stun.Modifiers[0].Percent: expected a number, or a list of them, found []"},
        {"story/tutorials.json", R"({ "Tutorials": [{ "DialogueID": 5 }] })",
         "story/tutorials.json: Tutorials[0].DialogueID: expected a text, found 5"},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "dialogue_id": 5 } })",
         "battles/chapter_0.json: pond.dialogue_id: expected a text, found 5"},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "Node": [2] } })",
         "battles/chapter_0.json: pond.Node: expected an object"},
        {"battles/chapter_0.json",
         R"({ "pond": { "PID": 0, "Node": { "Subsection": 1 }, "MonsterTokens": ["@newt"] } })",
         "pond.MonsterTokens: expected one value, or one for each of the three difficulties"},
        {"loot/egghatching.json", R"({ "nest": { "newt": { "DropWeight": "4" } } })",
         "loot/egghatching.json: nest.newt: expected a number, found a text"},
        {"board/fixed_blocks.json", R"({ "first": { "board": { "Columns": [5] } } })",
         "board/fixed_blocks.json: first.board: expected a text, found a number"},
        {"talks/reeds.json", R"({ "a": { "Lines": ["Quack."] } })",
         "talks/reeds.json: a: expected an object, found a text"},
        // A line that is too long for a speech bubble
        {"talks/reeds.json",
         R"({ "a": { "Lines": [{ "Who": "aunt", "de": "a", "en": "Once upon a time there was a line that)"
         R"( began well, went on for longer than anybody had asked for, and never came to the" }] } })",
         "talk_a_1.en: a line of a talk can have up to 100 characters"},
        // Values that are missing, or that the game would misunderstand
        {"creatures.json", R"({ "newt": { "PID": 7, "RarityString": "Common" } })",
         "newt.ElementType: this is missing"},
        {"shop/packs.json", R"({ "keys": { "PurchaseCostType": "Key", "ItemsInPack": { "Reward": "Key,5" } } })",
         "keys.PurchaseCostValue: this is missing"},
        {"items/boosters.json", R"({ "sack": { "Type": "DoubleManaStoneInBattle", "CostType": "@HardCurrency" } })",
         "sack.CostValue: this is missing"},
        {"shop/packs.json", R"({ "keys": { "PurchaseCostType": "Ad", "ItemsInPack": { "Reward": "Key,5" } } })",
         "keys.PurchaseCostType: players would get this without a film"},
        {"events/seasons.json", R"({ "bath": { "AvailableFrom": "04.01.2027" } })",
         "bath.AvailableFrom: \"04.01.2027\" isn't a date; expected for example \"2027-01-04\""},
        {"battles/chapter_0.json", R"({ "pond": { "PID": 0, "Node": { "Subsection": 1 }, "MonsterTokens": "newt" } })",
         "pond.MonsterTokens: expected a row of creatures.json, found newt; did you mean \"@newt\"?"},
        {"letters.json", R"({ "hello": { "AfterBattle": 1000 } })",
         "hello.AfterBattle: expected a battle of the main road, found 1000"},
        // Colours and pictures
        {"characters.json", R"({ "aunt": { "Color": "0xGGGGGG" } })", "aunt.Color: \"0xGGGGGG\" isn't a colour"},
        {"bundles/icons/atlases/icons.json", R"({ "nest": "circle:#12" })",
         "icons.json: nest: this picture can't be shown"},
        {"bundles/icons/atlases/icons.json", R"({ "nest": "file:images/nest.png" })",
         "icons.json: nest: this picture can't"},
        {"items/incubators.json", R"({ "nest": { "InterfaceImageName": "icon/nest" } })",
         "there is no picture \"icon/nest\"; did you mean \"icons/nest\"?"},
        // Texts
        {"texts/more.json", R"({ "A": { "en": "", "de": "a" } })", "A.en: the text is empty"},
        {"texts/more.json", R"({ "A": { "en": "<b>a", "de": "a" } })", "A.en: <b> is never closed"},
        {"texts/more.json", R"({ "A": { "en": "a</b>", "de": "a" } })", "A.en: </b> closes nothing that is open there"},
        {"texts/more.json", R"({ "A": { "en": "<b a", "de": "a" } })", "A.en: \"<b a\" lacks its \">\""},
        {"texts/more.json", R"({ "A": { "en": "<colour=red>a", "de": "a" } })",
         "A.en: there is no mark-up <colour=red>; did you mean \"color\"?"},
        {"texts/more.json", R"({ "A": { "en": "<color=#zz>a</color>", "de": "a" } })",
         "there is no mark-up <color=#zz>"},
        {"texts/more.json", R"({ "A": { "en": "<sprite name=icons/nset>", "de": "a" } })",
         "A.en: there is no picture \"icons/nset\"; did you mean \"icons/nest\"?"},
        {"texts/more.json", R"({ "A": { "en": "a" } })", "texts/more.json: A: the text is missing in \"de\""},
        {"texts/more.json", R"({ "A": { "en": "{0}", "de": "a" } })", "A.de: the places for values differ"},
        {"texts/more.json", R"({ "A": { "en": "[plural|Coin|Coins]", "de": "[plural|Münzen]" } })",
         "A.de: expected singular and plural as in"},
        {"texts/more.json", R"({ "newt_name": { "en": "a", "de": "a" } })", "newt_name: there is another text"},
        // Names that don't exist, and the like
        {"letters.json", R"({ "hello": { "Face": "netw" } })",
         "Face: there is no body \"netw\"; did you mean \"newt\"?"},
        {"loot/gacharewards.json", R"({ "well": { "ChestPrefab": "Box", "a": { "$type": "KeyRollableObject" } } })",
         "well.ChestPrefab: there is no template \"Box\"; did you mean \"Boxes\"?"},
        {"config/client.json", R"({ "AutomaticContectData": { "Calendar": { "Days": { "4": "Kye,3" } } } })",
         "Days.4: \"Kye,3\" isn't a reward"},
        {"battle_challenges.json", R"({ "calm": { "challenge_type": "NoKOs" } })",
         "\"NoKOs\" isn't a valid value; did you mean \"NoKO\"?"},
        {"story/tutorials.json",
         R"({ "Tutorials": [{ "TriggerTypeString": "StateEnter", "TriggerParameter": "Mapp" }] })",
         "TriggerParameter: \"Mapp\" isn't a valid value; did you mean \"Map\"?"},
        {"story/tutorials.json",
         R"({ "Tutorials": [{ "Phases": [{ "ID": "pour", "InputAllowedObjectName": "Drag|Kettel" }] }] })",
         "Tutorials.Phases[pour].InputAllowedObjectName: there is no object \"Kettel\"; did you mean \"Kettle\"?"},
        {"story/tutorials.json", R"({ "Tutorials": [{ "ID": "tea", "DialogueID": "tea" }] })",
         "talks/lessons.json: tea: its lesson never ends"},
        {"talks/reeds.json", R"({ "a": { "Lines": [{ "Who": "aunt", "Face": "galded", "en": "a", "de": "a" }] } })",
         "a.1.Face: aunt has no face \"galded\", only calm, glad"},
        {"talks/reeds.json",
         R"({ "a": { "Lines": [{ "Who": "protagonist", "Face": "galded", "en": "a", "de": "a" }] } })",
         "a.1.Face: no speaker has the face \"galded\""},
        {"talks/reeds.json", R"({ "a": { "Lines": [{ "Who": "aunt", "en": "a", "de": "a", "Then": "<psw=lift>" }] } })",
         "a.1: no lesson has the phase \"lift\""},
        {"talks/reeds.json", R"({ "a": { "Lines": [{ "Who": "aunt", "Fcae": "glad", "en": "a", "de": "a" }] } })",
         "a.1.Fcae: a talk has no such member; did you mean \"Face\"?"},
        {"config/versions.json", R"([{ "Version": "1.0.0", "GCBuket": "bucket" }])", "did you mean \"GCBucket\"?"},
        {"config/versions.json", R"([{ "Version": "0.9.0", "GCBucket": "pond-0.9.0" }])",
         R"(Add this one: {"Version":"1.0.0","GCBucket":"pond-1.0.0"})"},
        {"config/versions.json", R"([{ "Version": "1.0.0", "GCBucket": "bucket", "SaveVersion": 21 }])",
         "SaveVersion: \"_save\" in assets/new_player/UserData.json must be the same number"},
        {"calendars.json",
         R"({ "a": { "NumberOfDays": 1, "Content": { "calendarLength": "Seven", "days": [{ "PID": 1 }] } } })",
         "a.Content.calendarLength: \"Seven\" doesn't match the number of days, 1"},
        {"events/seasons.json", R"({ "bath": { "SummonCurrencyIcon": 2 } })",
         "bath.SummonCurrencyIcon: assets/currency_icons.json has no picture and no name for this SeasonalSummon"},
        {"items/mana_stones.json", R"({ "rain_stone": {}, "hail_stone": {} })",
         "hail_stone.PID: assets/currency_icons.json has no picture and no name for this ManaStone"},
        {"items/incubators.json", R"({ "nest": {}, "drawer": {} })",
         "drawer.PID: assets/currency_icons.json has no picture and no name for this Incubator"},
        {"items/boosters.json", R"({ "sack": { "Type": "DoubleManaStoneInBattle" }, "socks": {} })",
         "socks.PID: assets/currency_icons.json has no picture and no name for this Booster"},
        {"events/seasons.json", R"({ "bath": { "SummonCurrencyIcon": 1, "EventName": "newt_name" } })",
         "bath.SeasonalMonster: this is missing"},
        {"shop/faction_packs.json", R"({ "herb": { "ObjectType": "Rune" } })",
         "herb.ObjectType: ObjectID must say which one"},
        {"events/seasons.json",
         R"({ "*": { "SummonCurrencyIcon": 1, "AvailableFrom": "2027-01-04", "AvailableUntil": "2027-01-22" },
              "bath": {}, "nap": { "AvailableFrom": "2027-01-05" } })",
         "nap.AvailableFrom: players would never see this guest, because bath is there all the time"},
        {"config/client.json", R"({ "LandingPanels": { "Botom": {} } })",
         "LandingPanels.Botom: the news has no such area, only Top, Left, Right, Bottom; did you mean \"Bottom\"?"},
        {"config/client.json", R"({ "RateAppPopupType": { "Base": "Rat" } })",
         "RateAppPopupType.Base: assets/animations/rate_app.json has no clip \"Rat\""},
        {"events/popups.json",
         R"({ "ferry": {
              "Conditional": { "conditionals": [
                  { "$type": "CompareGenericUserDataValueConditional", "Key": "ferry", "Value": "sene" }] },
              "OnOpenActions": { "actions": [
                  { "$type": "WriteGenericUserDataValue", "Key": "ferry", "Value": "seen" }] } } })",
         "ferry.Conditional: the pop-up never sets \"ferry\" to \"sene\"; did you mean \"seen\"?"},
        {"drafts/challenges.json", R"({ "task": { "Parameters": "Rarity,6,2" } })",
         "task.Parameters: expected 1 to 5, found 6"},
        {"talks/reeds.json", R"({ "a": { "Line": [{ "Who": "aunt", "en": "a", "de": "a" }] } })",
         "a.Line: a talk has no such member; did you mean \"Lines\"?"},
        {"board/blocks.json", R"({ "calm": { "one": { "ObjectID": "Fier", "ObjectType": "Base" } } })",
         "calm.one.ObjectID: \"Fier\" isn't a valid value; did you mean \"Fire\"?"},
        {"board/fixed_blocks.json", R"({ "first": { "board": { "Colums": ["Fire"] } } })",
         "first.board.Colums: a refill can only have \"Columns\""},
        {"loot/dailyspinrewards.json", R"({ "DailySpni": { "a": { "$type": "KeyRollableObject" } } })",
         "DailySpni: the game never looks for \"DailySpni\"; did you mean \"DailySpin\"?"},
        {"sound/events.json", R"({ "Music": { "MusTitle": { "SoundGroup": "Music", "Paths": "music/tilte" } } })",
         "Music.MusTitle.Paths: there is no sound \"music/tilte\""},
        {"sound/events.json", R"({ "Music": { "MusTitle": { "SoundGroup": "Music", "Parts": { "bnak": "a" } } } })",
         "Music.MusTitle.Parts: map/subchapters.json has no \"bnak\"; did you mean \"bank\"?"},
        {"sound/events.json",
         R"({ "Music": { "MusTitle": { "SoundGroup": "Music", "Parts": { "bank": ["music/tilte"] } } } })",
         "Music.MusTitle.Parts.bank: there is no sound \"music/tilte\""},
        {"sound/events.json", R"({ "Music": { "MusTitle": { "SoundGroup": "Music", "Parts": { "bank": [] } } } })",
         "Music.MusTitle.Parts.bank: this list has no sounds"},
        {"sound/events.json", R"({ "Music": { "MusTitle": { "SoundGroup": "Music", "Parts": { "bank": 3 } } } })",
         "Music.MusTitle.Parts.0[0]: expected a text, found 3"},
        {"bundles/icons/atlases/icons.json", R"({ "nest": "painted:thing,coinn" })",
         "nest: \"coinn\" isn't painted; did you mean \"coin\"?"},
        {"bundles/Pond/templates/pond.json", R"({ "name": "Pond", "Image.sprite": "painted:thing,coinn" })",
         "bundles/Pond/templates/pond.json: Pond: \"coinn\" isn't painted; did you mean \"coin\"?"},
        {"story/tutorials.json", R"({ "Tutorials": [{ "ID": "arena_clsoed" }] })",
         "the game never looks for \"arena_clsoed\"; did you mean \"arena_closed\"?"},
        {"bundles/Pond/templates/pond.json", R"({ "name": "Pond", "Bank/Figure.creature": "nwet" })",
         "bundles/Pond/templates/pond.json: Pond: \"nwet\" has no body; did you mean \"newt\"?"},
        {"characters.json", R"({ "aunt": { "InterfaceID": "aunt" }, "keeper": { "InterfaceID": "Jada" } })",
         "keeper.InterfaceID: the game never looks for \"Jada\"; did you mean \"Jade\"?"},
        {"texts_in_pictures.json", R"({ "one": { "ImageID": "lvl_nmu_1" } })",
         "one.ImageID: the game never looks for \"lvl_nmu_1\"; did you mean \"lvl_num_1\"?"},
        {"bundles/Pond/templates/pond.json", "{", "bundles/Pond/templates/pond.json: this isn't valid JSON"},
        {"bundles_ahead.json", R"({ "shore": { "Group": "Sub_1", "Bundles": "icons,Pnod" } })",
         "shore.Bundles: there is no bundle \"Pnod\""},
        {"rumours.json", "{}", "rumours.json: the game doesn't use this file"},
    };
    // The part needs a text with the ID A1_C0, which the fixture has. The fault with the PID 3
    // fails for want of A1_C3. The name "bank" is also what the music's parts are checked against.
    Write("map/subchapters.json", R"({ "bank": { "PID": 0 } })");
    // Holds a node for the pond only. The chapter doesn't name this scene at first, so it does no
    // harm until a fault selects it, and then both the missing lake and the lack of a second node
    // are reported.
    Write("bundles/map_shore/scenes/shore.json", R"([{ "Node.PlacementData": { "NodeID": 0 } }])");
    // A side path whose beginning is at [2, 0, 10], with nothing that leads there. The report
    // names exactly this position.
    Write("bundles/map_shore/scenes/fork.json",
          R"([{ "template": "map/side_way", "children": [{ "position": [2, 0, 10] }] }])");
    // The one picture that exists, so that "icons/nset" and "icon/nest" are close enough to it for
    // a suggestion.
    Write("bundles/icons/atlases/icons.json", R"({ "nest": "emoji:🪺" })");
    Write("items/incubators.json", R"({ "nest": { "InterfaceImageName": "icons/nest" } })");
    // This row, like the ones for incubators and boosters, has its picture in currency_icons.json
    // below. The faults add a second row beside it, such as "hail_stone", which has none.
    Write("items/mana_stones.json", R"({ "rain_stone": {} })");
    Write("items/boosters.json", R"({ "sack": { "Type": "DoubleManaStoneInBattle" } })");
    // The template "aunt", written further down, decides which faces this speaker has.
    Write("characters.json", R"({ "aunt": { "InterfaceID": "aunt", "PrefabResourcePath": "aunt" } })");
    // The lesson starts the talk "tea" and ends with it. Without CompleteOnDialogueEnd nothing
    // would complete it, which is what the fault "its lesson never ends" leaves out.
    Write("story/tutorials.json",
          R"({ "Tutorials": [{ "ID": "tea", "DialogueID": "tea", "CompleteOnDialogueEnd": true }] })");
    // A talk has to be started by a lesson or a battle. This one has the lesson above; "coffee" in
    // the faults has neither.
    Write("talks/lessons.json", R"({ "tea": { "Lines": [{ "Who": "aunt", "en": "a", "de": "a" }] } })");
    // The folder around the sources plays the part of the game's assets. Reports call it
    // "assets/", whatever its real path is.
    Folder game(root_);
    // Must equal the SaveVersion in config/versions.json, which the fixture sets to 20. The fault
    // with 21 breaks this rule.
    ASSERT_TRUE(game.Write("new_player/UserData.json", R"({ "_save": 20 })"));
    // The file and its object have different names on purpose: a ChestPrefab is looked up by the
    // file, "Boxes", but a lesson's InputAllowedObjectName by the object, "Kettle".
    ASSERT_TRUE(game.Write("templates/Boxes.json", R"({ "name": "Kettle" })"));
    // Both parts contain an object for the battle 1000, but only the first lists it among its
    // SideNodes. The picnic belongs to part 2, so the object alone isn't enough, and the fault
    // with this map must be reported.
    ASSERT_TRUE(game.Write("templates/world/shore.json", R"({ "children": [
            { "WorldMapSubsection": { "SubsectionID": 1, "SideNodes": ["Aside"] },
              "children": [{ "name": "Aside", "WorldMapSideNode.SideNodeID": 1000 }] },
            { "WorldMapSubsection": { "SubsectionID": 2, "SideNodes": [] },
              "children": [{ "name": "Aside", "WorldMapSideNode.SideNodeID": 1000 }] }] })"));
    ASSERT_TRUE(game.Write("animations/rate_app.json", R"({ "clips": { "Rate": {} } })"));
    // A PID can be a number, as for the towel, or the name of a row. Each kind of loot is checked
    // separately, so a picture for one kind doesn't help another.
    ASSERT_TRUE(game.Write("currency_icons.json",
                           R"([{ "LootType": "SeasonalSummon", "IconList": [{ "Icon": "towel", "PID": 1 }] },
                               { "LootType": "ManaStone", "IconList": [{ "Icon": "rain", "PID": "rain_stone" }] },
                               { "LootType": "Incubator", "IconList": [{ "Icon": "nest", "PID": "nest" }] },
                               { "LootType": "Booster", "IconList": [{ "Icon": "sack", "PID": "sack" }] }])"));
    // These two faces are the ones that the report about "galded" offers: only calm and glad.
    ASSERT_TRUE(game.Write("templates/aunt.json",
                           R"({ "Character.EmotionImages": [{ "EmotionName": "calm" }, { "EmotionName": "glad" }] })"));
    // The sources must build before a fault is put in. Otherwise a refusal could have a cause that
    // has nothing to do with the entry.
    ASSERT_TRUE(Run());
    // This file contains the hashes of the published ones, so it serves as a short check of the
    // whole output: if it stays the same, no changed table has been published.
    const std::string before = Published("bucket/hashes/hashes.json.encrypted");
    for (const Fault& fault : faults) {
        Folder sources(root_ / "sources");
        // The file may not exist yet, since many entries are about sources that the fixture
        // doesn't write. This is remembered, too, for the clean-up at the end of the loop.
        const engine::FileContent old = sources.Read(fault.file);
        Write(fault.file, fault.text);
        ExpectReport(fault.report);
        EXPECT_EQ(Published("bucket/hashes/hashes.json.encrypted"), before) << fault.report;
        // Puts the old text back, or deletes a file that wasn't there before. If this fails the
        // test stops, because all later entries would be tried on top of this fault.
        ASSERT_TRUE(old ? sources.Write(fault.file, old.bytes) : sources.Delete(fault.file));
    }
    // Shows that the loop has restored everything, and that a refused build doesn't keep the next
    // one from succeeding.
    EXPECT_TRUE(Run());
}

TEST_F(BuildTest, ReferencesInBundlesMustExist) {
    ASSERT_TRUE(Folder(root_).Write("templates/boat.json", R"({ "name": "Boat" })"));
    // Templates are looked up in the engine's open package, so this folder has to take the place
    // of the real assets for a while. The last line of the test opens those again for the tests
    // that follow.
    ASSERT_TRUE(engine::OpenPackage(root_));
    Write("bundles/Pond/templates/pond.json", R"({ "template": "boat" })");
    // Parts::All includes the checks of references in bundles. The sound template comes first, to
    // show that "boat" is found and that only the faults below are refused.
    EXPECT_TRUE(Run(Parts::All));
    // The last text exists, but it is "{0}". A template that just names a text has no value to put
    // there, so this must be refused like a name that doesn't exist.
    const std::pair<const char*, const char*> faults[] = {
        {R"({ "template": "baot" })", "the template 'baot' doesn't exist"},
        {R"({ "Image": "icons/nset" })", "bundles/Pond: there is no picture \"icons/nset\""},
        {R"({ "TextLocaliser": "newt_naem" })", "there is no text \"newt_naem\"; did you mean \"newt_name\"?"},
        {R"({ "TextLocaliser": "newt_special_info" })", "the text \"newt_special_info\" has places for values"}};
    int number = 0;
    for (const auto& [text, report] : faults) {
        // Each fault is written to a new file, pond_1.json to pond_4.json, beside the correct
        // pond.json. It is deleted after its turn, so that only one is wrong at a time.
        const std::string file = "bundles/Pond/templates/pond_" + std::to_string(++number) + ".json";
        Write(file, text);
        ExpectReport(report, Parts::All);
        ASSERT_TRUE(Folder(root_ / "sources").Delete(file));
    }
    ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
}

TEST_F(BuildTest, GameFindsARenamedRowByItsNewName) {
    // One row has a number of its own, the other gets it from its name. Both have to be found by
    // the game.
    Write("shop/packs.json", R"({ "sack": { "PID": 4711 }, "purse": {} })");
    ASSERT_TRUE(Run());
    // Reads a row's name just as an asset would contain it. The added quotes make the name a JSON
    // string.
    const auto number_of = [](const std::string& name) {
        return unsigned(*engine::FromAsset<game::RowNumber>('"' + name + '"', "test"));
    };
    engine::Loop::Restart();  // forgets the rows of other tests
    // The build also writes a package with the names of the rows and their numbers. Adding it to
    // the game's files makes the names of this test known.
    engine::Package().Add(Folder(root_ / "output/package", true));
    EXPECT_EQ(number_of("sack"), 4711u);
    // Without a PID the number is the 32-bit FNV-1a hash of the name. Renaming such a row
    // therefore changes its number, while "sack" would keep 4711 under any name.
    EXPECT_EQ(number_of("purse"), engine::Fnv1a32("purse"));
    // The rows were read once and are remembered, so removing the package isn't enough: the
    // restart makes the game forget them before another test asks.
    engine::Package().Remove(root_ / "output/package");
    engine::Loop::Restart();
}

TEST_F(BuildTest, RowsNamedInTemplatesMustExist) {
    Write("shop/packs.json", R"({ "sack": { "PID": 4711 } })");
    Write("drafts/drafts.json", R"({ "ferry_crew": {} })");
    // Writes a template of the game, not of a bundle, with a child that has the given members.
    // Each call replaces the one before.
    const auto write = [&](const std::string& member) {
        return Folder(root_).Write("templates/stall.json", R"({ "name": "Stall", "children": [{ )" + member + " }] }");
    };
    // The member decides where a name is looked up: DraftPIDs among the drafts, and ContentPID in
    // the shop. Both names are right here, so the build succeeds.
    ASSERT_TRUE(write(R"("Panel": { "DraftPIDs": ["ferry_crew"] }, "Item.ContentPID": "sack")"));
    EXPECT_TRUE(Run());
    ASSERT_TRUE(write(R"("Item.ContentPID": "sakc")"));
    ExpectReport(
        "assets/templates/stall.json: Stall.Item.ContentPID: assets/content/shop/ has no row \"sakc\"; did you "
        "mean \"sack\"?");
    // "sack" does exist, but in the shop. A name found in the wrong table must be refused as well.
    ASSERT_TRUE(write(R"("Panel": { "DraftPIDs": ["ferry_crew", "sack"] })"));
    ExpectReport("Stall.DraftPIDs: assets/content/drafts/drafts.json has no row \"sack\"");
    // The correct template has to be back before the bundle is tested, so that the bundle's name
    // is the only fault left.
    ASSERT_TRUE(write(R"("Item.ContentPID": "sack")"));
    Write("bundles/Pond/templates/pond.json", R"({ "name": "Pond", "Item.ContentPID": "sack" })");
    ExpectReport("pond.json: Pond.Item.ContentPID: a bundle needs the number of the row \"sack\", not its name");
}

TEST_F(BuildTest, ReferenceInATextMemberIsPublishedAsTheRowsNumber) {
    Write("story/tutorials.json", R"({ "Tutorials": [{ "TriggerParameter": "@lake" }] })");
    ASSERT_TRUE(Run());
    // The member is a text, so the lake's number 1 arrives as "1" and not as a JSON number.
    EXPECT_EQ(TextJson("client/tutorial_data.json")["Tutorials"][0]["TriggerParameter"], "1");
}

TEST_F(BuildTest, FaultOfARowIsReportedOnlyOnce) {
    Write("loot/objectives.json", R"({ "chest": { "key": { "$type": "KeyRollableObject", "DropWeight": [1] } } })");
    // The count runs through the whole process and includes the reports of earlier tests, so only
    // the difference tells something.
    const int before = ReportCount();
    ExpectReport("chest.key: expected a number, found a list");
    // The same row can be looked at in several steps of a build. Only the first of them may report
    // it, or one mistake would look like many.
    EXPECT_EQ(ReportCount(), before + 1);
}

TEST_F(BuildTest, FaultInTheDefaultsIsReportedForThreeRowsOnly) {
    // The field is called "Rewards", so the default "Reward" is wrong in all four rows. Without a
    // limit there would be four warnings; with it there are three, and the build is refused all
    // the same.
    Write("player/levels.json",
          R"({ "*": { "PID": "{row}", "Reward": "Key,1" }, "a": {}, "b": {}, "c": {}, "d": {} })");
    const engine::LogCapture log(engine::LogCapture::Silent);
    EXPECT_FALSE(Run());
    EXPECT_EQ(log.Count(engine::LogLevel::Warning), 3);
}

TEST_F(BuildTest, UnplayableSoundIsNotReportedAsMissing) {
    Folder game(root_);
    // Writes a sound with a single voice, whose only variable part is its note. The sound exists
    // in both builds of this test, but can be played only in the second.
    const auto write_note = [&](const std::string& note) {
        return game.Write("sounds/hum.json",
                          R"({ "hum": { "voices": { "a": { "instrument": "lip", "notes": ")" + note + R"(" } } } })");
    };
    ASSERT_TRUE(game.Write("sounds/instruments.json", R"({ "lip": { "source": "Blown" } })") && write_note("H5"));
    // Two events use the same sound through the default. Its fault must still be reported only
    // once for the sound, and not once for each event.
    Write("sound/events.json", R"({ "Music": { "*": { "SoundGroup": "Music", "Paths": "hum" },
                                               "MusTitle": {}, "MusVictory": {} } })");
    {
        const engine::LogCapture log(engine::LogCapture::Silent);
        EXPECT_FALSE(Run());
        // Exactly two lines: the reader says what is wrong with the note, and the builder points
        // back to it. A third one that calls the sound missing would send the designer looking for
        // a file that is there. The size is asserted because the next lines read both entries.
        ASSERT_EQ(log.Lines().size(), 2u);
        EXPECT_EQ(log.Lines()[0].text, "Sound hum: voice a: unknown note \"H5\"");
        EXPECT_EQ(log.Lines()[1].text, "assets/sounds: can't be played, see above: hum");
    }
    // The sources are the same as before and only the note has changed, so the note alone was the
    // cause of the refusal.
    ASSERT_TRUE(write_note("A5"));
    EXPECT_TRUE(Run());
}

TEST_F(BuildTest, KeysAreCreatedOnceAndKept) {
    Folder folder(root_ / "output");
    // The file doesn't exist yet, so this call draws the keys and writes them down. Calling it
    // again has to read the same ones, or files published earlier could no longer be read with
    // them.
    const auto drawn = LoadKeys(folder, "keys.json");
    ASSERT_TRUE(drawn);
    EXPECT_EQ(drawn->ContentKey.size(), 16u);
    EXPECT_NE(drawn->ContentKey, drawn->TextKey);
    EXPECT_EQ(LoadKeys(folder, "keys.json")->ContentKey, drawn->ContentKey);

    const engine::LogCapture log(engine::LogCapture::Silent);
    // Keys that can't be used must lead to a refusal. Drawing new ones silently would change the
    // keys of everything published before.
    ASSERT_TRUE(folder.Write("short.json", R"({ "StartKey": "abc" })"));
    EXPECT_FALSE(LoadKeys(folder, "short.json"));
}

// ---- Rows that the game reads into a class ----

enum class Mood { Calm, Cross };
// The order matters: an enumerator is published as its number, so Cross becomes 1 in the tests
// below.
DESCRIBE_ENUM(Mood, Calm, Cross)

struct Gift {
    // Guests own their gifts through pointers to this base, so deleting a Pie through it needs a
    // virtual destructor.
    virtual ~Gift() = default;
    DESCRIBE(Gift)
};
// Has a field with a default, so the test can tell the value from the source, 6, from the one in
// the class, 8.
struct Pie final : Gift {
    int slices = 8;
    DESCRIBE(Pie, base(Gift), fields(slices))
};
// Makes the name "Pie" known for a member of the type Gift. The "$type" in a source picks the
// class by this name.
REGISTER(Gift, Pie)

struct Guest {
    // One field for each case that the shape has to handle: an enum, a list that isn't empty by
    // default, and owned objects of a derived type.
    Mood mood = Mood::Calm;
    std::vector<int> seats = {1, 2};
    std::vector<std::unique_ptr<Gift>> gifts;
    DESCRIBE(Guest, fields(mood, seats, gifts))
};

TEST(ShapeTest, WritesOnlyMembersThatTheSourceHas) {
    const Json source = Json::parse(R"({ "mood": "Cross", "gifts": [{ "$type": "Pie", "slices": 6 }] })");
    // The result names its types with ", Game" at the end, and contains the enum as a number. Both
    // the guest and the gift inside get a type.
    const Json binary = Of<Guest>()(source, "party.json: aunt", true);
    // The seats are left out: the constructor already sets them, so the game would get them twice.
    EXPECT_EQ(binary.dump(), R"({"$type":"Guest, Game","mood":1,"gifts":[{"$type":"Pie, Game","slices":6}]})");
    // The enum becomes a number with the last argument false, too.
    EXPECT_EQ(Of<Guest>()(source, "", false)["mood"], 1);
}

TEST(ShapeTest, ReportsUnknownMembersAndWrongTypes) {
    const engine::LogCapture log(engine::LogCapture::Silent);
    const int before = ReportCount();
    Of<Guest>()(Json::parse(R"({ "moood": "Cross", "seats": ["x", 4.5] })"), "party.json: aunt", true);
    // One report for the misspelt member and one for each of the two seats. A fault doesn't end
    // the check, so a designer sees all three after a single build.
    EXPECT_EQ(ReportCount(), before + 3);
    EXPECT_TRUE(log.Has("party.json: aunt: moood"));
    EXPECT_TRUE(log.Has("party.json: aunt: seats[0]"));
    // 4.5 is a number but not a whole one, so it must be refused and not cut to 4. The report
    // names the index, because the list has more than one entry.
    EXPECT_TRUE(log.Has("party.json: aunt.seats[1]: expected a whole number, found 4.5"));
}

}  // namespace
