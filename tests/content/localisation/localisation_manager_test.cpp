// Texts: how they are loaded and looked up, and what is filled into them.
#include "content/localisation/localisation_manager.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "content/catalogue/monsters.h"
#include "content/global.h"
#include "content/loader/published_content.h"
#include "content/localisation/localisation_image_manager.h"
#include "content/localisation/localised_string.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_pvp_data.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/atlas.h"
#include "game_test.h"
#include "tutorial/dialogue/dialogue_data_table.h"

using namespace game;

// ---- Looking up ----

class LocalisationManagerTest : public EngineTest {
protected:
    // Runs before each test, which then starts from a cache of exactly these two rows, written by
    // hand instead of loaded from files.
    void SetUp() override {
        EngineTest::SetUp();
        texts = LocalisationManager::Instance();
        // The German text is present but empty, which the tests tell apart from a text that
        // doesn't exist.
        texts->CachedData["LOC_EGG"] = {.ENGLISH = "{0} [plural|egg|eggs]!", .GERMAN = ""};
        // LOC_DEC holds the decimal mark itself, so the same number reads 0.5 in English and 0,5
        // in German.
        texts->CachedData["LOC_DEC"] = {.ENGLISH = ".", .GERMAN = ","};
    }
    LocalisationManager* texts = nullptr;
};

// Three cases that callers must keep apart: an empty German text comes back as an empty string and
// not as the English one, while an unknown id, or a language without a text in the row, gives
// nullopt.
TEST_F(LocalisationManagerTest, MissingTranslationHasNoFallback) {
    texts->CurrentLanguage = Language::German;
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_EGG"), "");
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_OTHER"), std::nullopt);
    texts->CurrentLanguage = Language::Japanese;
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_EGG"), std::nullopt);
}

// Zero takes the singular form here, like one. The call resolves only the plural tag and leaves
// {0} for the caller to fill in.
TEST_F(LocalisationManagerTest, PluralsBeginWithTwo) {
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_EGG", 0), "{0} egg!");
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_EGG", 1), "{0} egg!");
    EXPECT_EQ(texts->LocaliseTextFromId("LOC_EGG", 2), "{0} eggs!");
}

// Digits beyond the limit are cut off, so 2.567 becomes 2.56 and not 2.57. Zeros at the end vanish
// together with the mark: 3.004 is cut to 3.00 and shown as 3.
TEST_F(LocalisationManagerTest, DecimalsAreTruncatedAndUseTheMarkOfTheLanguage) {
    EXPECT_EQ(texts->LocalizeDecimal(2.5, 2), "2.5");
    EXPECT_EQ(texts->LocalizeDecimal(2.567, 2), "2.56");
    EXPECT_EQ(texts->LocalizeDecimal(3.004, 2), "3");
    // This is the nearest double below 29, the kind of value that arithmetic leaves behind. Plain
    // truncation would show 28.99, so the cut has to tolerate such tiny errors.
    EXPECT_EQ(texts->LocalizeDecimal(28.999999999999996, 2), "29");
    EXPECT_EQ(texts->LocalizeDecimal(0.0000000119, 2), "0");
    // What is left after the cut is zero, and it must not keep its minus sign.
    EXPECT_EQ(texts->LocalizeDecimal(-0.001, 2), "0");
    // The value is too large for a 64-bit integer, so a conversion by way of one would break here.
    EXPECT_EQ(texts->LocalizeDecimal(1e20, 2), "100000000000000000000");
    texts->CurrentLanguage = Language::German;
    EXPECT_EQ(texts->LocalizeDecimal(-0.5, 1), "-0,5");
}

TEST_F(LocalisationManagerTest, KnownTagsAreReplacedAndUnknownOnesStay) {
    texts->CachedData["LOC_APP_TITLE"].ENGLISH = "Duskmere";
    texts->CachedData["NAME_PROTAG_FEMALE"].ENGLISH = "Jade";
    ContentLayer& catalogue = *ContentLayer::Instance();
    auto& species = catalogue.AddTable<ContentMonsterData>();
    species.Add(11).InterfaceName = "Mizzle";
    species.Add(12).InterfaceName = "Dawdle";
    auto& factions = catalogue.AddTable<ContentFactionData>();
    ContentFactionData& faction = factions.Add(21);
    faction.InterfaceName = "Ebb";
    faction.OpposingFaction = 22;
    factions.Add(22).InterfaceName = "Flow";
    // Adds a character that belongs to another row by _AssociatedPID: 31 belongs to species 11,
    // and 32 to faction 22. Faction 21 gets no character on purpose, which leaves one leader tag
    // without a name.
    const auto voice = [&](unsigned pid, const char* name, unsigned of) {
        ContentCharacterData& character = catalogue.AddTable<ContentCharacterData>().Add(pid);
        character.InterfaceName = name;
        character._AssociatedPID = of;
    };
    voice(31, "Old Mizzle", 11);
    voice(32, "Lady Flow", 22);

    // [app] needs only the text table, so it must work before anyone has signed in, while [player]
    // has to stay as written.
    EXPECT_EQ(texts->ParseDynamicTag("[app] and [player]"), "Duskmere and [player]") << "there is no player yet";
    DataLayer& layer = *DataLayer::Instance();
    UserData& user = SignIn();
    layer.PvPData = std::make_shared<UserPvPData>();
    layer.PvPData->Name = "Stormy";
    // Gives the player monsters 1 and 2 of species 11 and 12, so MUID 1 reads Mizzle and MUID 2
    // reads Dawdle.
    for (int i : {1, 2}) {
        auto monster = std::make_shared<MonsterData>();
        monster->MUID = i;
        monster->TID = unsigned(10 + i);
        layer.PlayerMonsters.Add(i, monster);
    }
    // The leader is the first member, here MUID 2. The -1 marks an empty place, so that [team|3]
    // names nobody.
    user.UserTeamData.Teams = {{.Members = {2, 1, -1}}};
    // The player exists now but has not chosen anything yet. Tags that depend on the gender, the
    // starter or the faction must stay visible instead of turning into empty names.
    user.gender = Gender::Invalid;
    EXPECT_EQ(texts->ParseDynamicTag("[player] [starter] [faction_name]"), "[player] [starter] [faction_name]");

    user.gender = Gender::Female;
    user.starter_pid = 11;
    user.faction = 21;
    // Each pair is a text and its filled form. [starter] gives the character "Old Mizzle", not the
    // species "Mizzle". Places in [team|n] count from 1, so 0 and 4 find nobody. Lists give the
    // first entry that can be found: 9,2,1 skips 9 and names monster 2, and 99|12|11 names species
    // 12. The last two rows have brackets that never close, and these must not swallow the valid
    // tag on the next line.
    const std::pair<const char*, const char*> cases[] = {
        {"Hail [player], called [playerArenaName]!", "Hail Jade, called Stormy!"},
        {"[starter]", "Old Mizzle"},
        {"[faction_name] against [opp_faction_name]", "Ebb against Flow"},
        {"[faction_leader], [opp_faction_leader]", "[faction_leader], Lady Flow"},
        {"[leader] [team|2] [team|3] [team|4] [team|0]", "Dawdle Mizzle [team|3] [team|4] [team|0]"},
        {"[mid|1] [mid|9] [mid|x]", "Mizzle [mid|9] [mid|x]"},
        {"[midHatched|9,2,1] [midHatched|9]", "Dawdle [midHatched|9]"},
        {"[tid|99|12|11] [tid|99]", "Dawdle [tid|99]"},
        {"[12] [99] [-1]", "Dawdle [99] [-1]"},
        {"[plural|a|b] [] [open", "[plural|a|b] [] [open"},
        {"[over\n[12]", "[over\nDawdle"},
    };
    for (const auto& [text, filled] : cases) EXPECT_EQ(texts->ParseDynamicTag(text), filled);
}

// Languages are written by name, with English ahead of PortugueseBr although it was added second.
// Reading needs an English text: a row with French alone gives no object at all.
TEST(LocalisedStringTest, IsStoredByTheNamesOfItsLanguages) {
    LocalisedString text;
    text.Localisation = {{Language::PortugueseBr, "Oi"}, {Language::English, "Hello"}};
    EXPECT_EQ(engine::ToJson(text), R"({"English":"Hello","PortugueseBr":"Oi"})");
    EXPECT_EQ(
        engine::FromJson<LocalisedString>(R"({"English":"Yes","French":"Oui"})")->Localisation.at(Language::French),
        "Oui");
    EXPECT_FALSE(engine::FromJson<LocalisedString>(R"({"French":"Oui"})"));
}

// ---- Loading ----

class LocalisationLoadingTest : public EngineTest {
protected:
    // A language stored by an earlier run would outrank that of the device, so it is deleted
    // first. The files overlap on purpose: LOC_WAIT is both in the package and in low.json, and
    // LOC_TITLE is in both persistent files, so the text that wins reveals the loading order.
    LocalisationLoadingTest() {
        engine::Preferences::Delete("Language");
        content.Put("package/client/localisation_data/loc_Initial.json", List({{"LOC_WAIT", "Wait!", "Warte!"}}));
        content.AddText("client/localisation_data/localisation_data.manifest",
                        R"({"DataList":[{"Filename":"texts/low.json","Group":"Persistent"},)"
                        R"({"Filename":"texts/high.json","Group":"Persistent"},)"
                        R"({"Filename":"texts/one.json","Group":"Chapter1"},)"
                        R"({"Filename":"texts/two.json","Group":"Chapter2"}]})");
        content.AddText("texts/low.json", List({{"LOC_TITLE", "Low", "Tief"}, {"LOC_WAIT", "Later", "Später"}}));
        content.AddText("texts/high.json", List({{"LOC_TITLE", "High", "Hoch"}}));
        content.AddText("texts/one.json", List({{"A1_C1", "Once upon a time", "Es war einmal"}}));
        content.AddText("texts/two.json", List({{"A1_C2", "The end", "Ende"}}));
    }
    // The device's language and the stored choice live outside the fixture, so they are reset here
    // for the tests that follow.
    ~LocalisationLoadingTest() override {
        engine::Device().language = "English";
        engine::Preferences::Delete("Language");
    }

    struct Row {
        const char *id, *english, *german;
    };
    // Turns rows into the JSON of a text file. PIDs count from 1, because the size is taken after
    // the new entry was added. Languages other than English and German get no text, which the
    // language test relies on.
    static std::string List(const std::vector<Row>& rows) {
        SerialisableDataList<LocalisationTableEntry> list;
        for (const Row& row : rows) {
            LocalisationTableEntry& entry = list.DataList.emplace_back();
            entry.PID = int(list.DataList.size());
            entry.ID = row.id;
            entry.ENGLISH = row.english;
            entry.GERMAN = row.german;
        }
        return engine::ToJson(list);
    }
    // Wraps a task in an Async, because Wait can only poll that type.
    static engine::Async<void> EndOf(engine::TaskHandle task) { co_await task; }
    static LocalisationManager& Texts() { return *LocalisationManager::Instance(); }
    // Shows a missing text as "(none)", so that it can't be mistaken for an empty one and two
    // lookups can be joined in one comparison.
    static std::string Text(const std::string& id) { return Texts().LocaliseTextFromId(id).value_or("(none)"); }

    // As a member, it exists before the constructor's body publishes files into it, and it is
    // removed only after the destructor's body has run.
    PublishedContent content;
};

TEST_F(LocalisationLoadingTest, TextsThatComeWithTheGameAreLoadedFirstAndStay) {
    // This works before the DataLoader is initialised, because these texts come from the package
    // folder and need no download.
    Wait(EndOf(Texts().LoadInitialLocalisationData()));
    EXPECT_TRUE(Texts().IsInitialLoaded);
    EXPECT_FALSE(DataLoader::IsLoaded);
    EXPECT_EQ(Text("LOC_WAIT"), "Wait!");

    // Requested before the DataLoader is ready: the task has to wait for it and go on by itself
    // once Initialise has finished.
    const auto load = EndOf(Texts().LoadLocalisationData());
    EXPECT_FALSE(Texts().IsLoaded) << "the other texts have to be downloaded";
    Wait(DataLoader::Instance()->Initialise());
    Wait(load);
    EXPECT_TRUE(Texts().IsLoaded);
    EXPECT_EQ(Text("LOC_WAIT"), "Wait!") << "of two texts with the same id, the one that was loaded first must stay";
    // high.json stands last in the manifest, so it is read first. Since the first text of an id
    // stays, "High" beats "Low", and later files in the manifest override earlier ones.
    EXPECT_EQ(Text("LOC_TITLE"), "High") << "persistent files are loaded in reverse order";
    EXPECT_EQ(Texts().SupportedLanguages.at(Language::English), "LOC_LANGUAGE_ENGLISH");
    EXPECT_EQ(Texts().GetKeysThatContain("TITLE"), std::vector<std::string>{"LOC_TITLE"});
}

TEST_F(LocalisationLoadingTest, OnlyTheDialoguesOfOneChapterAreLoaded) {
    content.Start();
    // Set by hand, because this fixture publishes texts but no dialogue table that could be
    // loaded.
    DialogueDataTable::Instance()->Initialised = true;
    LocalisationTable& table = *LocalisationTable::Instance();
    // The request is made before the other texts are loaded and awaited only after them, so it
    // must be neither lost nor wiped out by that load.
    const auto early = EndOf(table.LoadDialogueForChapter(1));
    Wait(EndOf(Texts().LoadLocalisationData()));
    Wait(early);
    EXPECT_EQ(Text("A1_C1"), "Once upon a time")
        << "the dialogue must be loaded even if it was requested before the other texts";
    Wait(EndOf(table.LoadDialogueForChapter(2)));
    table.LoadDialogueForChapter(1);  // still loading when the next one is requested
    Wait(EndOf(table.LoadDialogueForChapter(2)));
    // Chapter 2 replaces chapter 1, even though a load of chapter 1 was still under way. If that
    // older load could finish late, its text would show up here.
    EXPECT_EQ(Text("A1_C1") + Text("A1_C2"), "(none)The end");
    Wait(EndOf(table.LoadDialogueForChapter(0)));
    EXPECT_EQ(Text("A1_C1") + Text("A1_C2"), "Once upon a time(none)") << "0 and 1 both mean the first chapter";
    Wait(EndOf(table.LoadDialogueForChapter(2)));

    // With false the cache isn't rebuilt, so the text can still be looked up. The later call with
    // true rebuilds it, and then both removed texts are gone.
    table.ClearDataForStringID("A1_C2", false);
    EXPECT_EQ(Text("A1_C2"), "The end");
    table.ClearDataForStringID("LOC_TITLE", true);
    EXPECT_EQ(Text("A1_C2") + Text("LOC_TITLE"), "(none)(none)") << "the rebuilt cache has neither text";
}

TEST_F(LocalisationLoadingTest, LanguageIsThePlayersChoiceOrThatOfTheDevice) {
    // Restarts the game with another device language and returns the language it settles on.
    // Preferences outlast the restart, so a stored choice shows its effect in the next call.
    const auto start = [&](const char* device) {
        engine::Device().language = device;
        content.Start();
        Wait(EndOf(Texts().LoadLocalisationData()));
        return Texts().CurrentLanguage;
    };
    EXPECT_EQ(start("German"), Language::German);
    for (const char* without_texts : {"Portuguese", "French", "Japanese"})
        EXPECT_EQ(start(without_texts), Language::English) << without_texts;
    Texts().SetLanguage(Language::English);
    EXPECT_FALSE(engine::Preferences::Has("Language")) << "choosing the current language stores nothing";
    // German differs from the current language, so it is stored and outranks the Portuguese device
    // after the restart.
    Texts().SetLanguage(Language::German);
    EXPECT_EQ(start("Portuguese"), Language::German);
    EXPECT_EQ(Text("LOC_TITLE"), "Hoch");
    // Written straight into the preferences, because the published texts contain no Italian. Such
    // a choice must be passed over, not leave the player without texts.
    engine::Preferences::SetInt("Language", int(Language::Italian));
    EXPECT_EQ(start("English"), Language::English) << "there are no texts in the player's language any more";
}

TEST_F(LocalisationLoadingTest, PicturesDependOnTheLanguage) {
    // Both entries point to the same sprite name, but only "one" has a mode that says which atlas
    // to search. "old" therefore finds no picture, just like the unknown id "two".
    engine::OrderedMap<std::string, LocalisationImageDataEntry> images;
    images["one"] = {.Mode = LocalisationImageMode::WithinMonsterThumbnailsAtlas,
                     .AtlasPairs = {{Language::English, "one_en"}}};
    images["old"] = {.AtlasPairs = {{Language::English, "one_en"}}};
    content.AddBinary("client/LocalisationImage.bde.encrypted", images);
    content.Start();
    LocalisationImageManager& pictures = *LocalisationImageManager::Instance();
    Wait(EndOf(pictures.LoadData()));
    EXPECT_TRUE(pictures.IsLoaded);
    // Completes the chain for "one": the id leads to the English name one_en, and the atlas maps
    // that name to the sprite.
    const auto atlas = engine::SpriteAtlas::Make("monster_thumbnails_atlas", R"({"one_en":"emoji:🥚"})");
    EXPECT_EQ(pictures.LocaliseImageFromId("one"), engine::FindSprite("emoji:🥚"));
    EXPECT_FALSE(pictures.LocaliseImageFromId("old"));
    EXPECT_FALSE(pictures.LocaliseImageFromId("two"));
}
