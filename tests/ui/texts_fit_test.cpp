// Texts fit on the screens and pop-ups listed here, in all languages of the game. These screens lack no picture, and
// their buttons work.
#include <nlohmann/json.hpp>
#include <regex>
#include <set>

#include "battle/select/battle_select_view.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/monster_init_data.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/finger.h"
#include "engine/ui/text.h"
#include "frame/landing/landing_view.h"
#include "frame/pop_up_handler.h"
#include "game_test.h"
#include "monsters/view/monster_info_panel.h"
#include "shop/short_film.h"

using namespace game;
namespace Loop = engine::Loop;
using engine::Object;

namespace {

// The picture test and the button test open each of these in this order. A screen that isn't in
// the list is covered by neither of them.
const State::Type kScreens[] = {State::Map(),
                                State::Hub(),
                                State::Gacha(),
                                State::BoosterCollection(),
                                State::MonsterCollection(),
                                State::TeamBuildingPvP(),
                                State::WorldMap(),
                                State::TeamBuildingDrafts(),
                                State::PvPArena(),
                                State::TrophyRoad(),
                                State::Shop(),
                                State::LoginCalendar(),
                                State::SeasonalEvent(),
                                State::Incubation(),
                                State::Crafting(),
                                State::Conversion(),
                                State::Quest(),
                                State::DailyLogin(),
                                State::BattleSelect()};

}  // namespace

// Each test runs once per language that OfferedLanguages() returns, and GetParam() is that
// language. The helpers measure whatever the scene holds at the time of the call, so a test must
// first open its screen or pop-up.
class TextsFitTest : public GameTest, public testing::WithParamInterface<Language> {
protected:
    // The language and the player must be set before StartGame(), so that the first screen is
    // already built with them. The purse holds nine digits of one currency and five of the other,
    // so the counters have to fit wide numbers.
    void SetUp() override {
        GameTest::SetUp();
        engine::Preferences::SetInt("Language", int(GetParam()));
        player = TestPlayer::Experienced();
        player.purse->SoftCurrency = 987'654'321;
        player.purse->HardCurrency = 88'888;
        StartGame();
    }

    // Checks each text in the scene that isn't empty, both for room and for size. The 40 frames
    // come first, so that a screen that was just opened is measured after its layout has been
    // updated.
    static void ExpectRoom(std::string_view where) {
        Loop::RunFrames(40);
        int texts = 0;
        for (const engine::Text* text : Object::FindAll<engine::Text>()) {
            if (text->Content().empty()) continue;
            ++texts;
            ExpectRoom(where, *text);
            ExpectReadable(where, *text);
        }
        // Without this, a screen that failed to open and shows no text would pass.
        EXPECT_GT(texts, 0) << where;
    }
    // Expects that the text can be read on a small laptop, where the window is 370 pixels wide. Long words may be a
    // little smaller.
    static void ExpectReadable(std::string_view where, const engine::Text& text) {
        constexpr float kCapitalHeight = 0.7f, kMinPixels = 7.9f, kMinPixelsOfLongWords = 7;  // share of the font size
        // Texts of these styles are exempt from both size checks below, but ExpectRoom() still
        // checks that they aren't cut off.
        static const std::set<std::string> names = {"CardName", "BlockNumber", "NextBlow"};
        // The number of pixels that one unit of the text takes in a window 370 pixels wide. If the
        // up vector is 1.2 pixels long on a screen 1110 pixels wide, the unit is 1.2 / 1110 * 370
        // = 0.4.
        const float unit = engine::Length(text.GetRect()->OnScreen().up) / engine::Device().screen_size.x * 370;
        // On the map, a larger name would cover the next map node.
        if (names.contains(text.StyleName()) || engine::Contains(text.GetObject()->Path(), "/Node/UI/")) return;
        // This checks the font size that was set, the next check the size that the layout really
        // uses, which shrinks when words need more room. With a unit of 0.4, a font size of 28
        // gives 28 * 0.4 * 0.7 = 7.84 pixels and fails, while 29 gives 8.12 and passes. The layout
        // may go down to 25, which gives 7.
        EXPECT_GE(text.FontSize() * unit * kCapitalHeight, kMinPixels)
            << where << ": this text is too small: " << text.GetObject()->Path() << " '" << text.Content() << "'";
        EXPECT_GE(text.Layout().Style().size * unit * kCapitalHeight, kMinPixelsOfLongWords)
            << where << ": this text is too small: " << text.GetObject()->Path() << " '" << text.Content() << "'";
    }
    // Allows a little overhang: 3 units in width, and 30% plus 3 units in height. In a room of 200
    // by 40, a text may take up to 203 by 55. A truncated text fails whatever its size.
    static void ExpectRoom(std::string_view where, const engine::Text& text) {
        const engine::Vec2 room = text.GetRect()->Size(), taken = text.RenderedSize();
        EXPECT_FALSE(text.IsTruncated() || taken.x > room.x + 3 || taken.y > room.y * 1.3f + 3)
            << where << ": this text is cut off: " << text.GetObject()->Name() << " '" << text.Content() << "'";
    }
    // Expects that all texts with matching ids would fit in the place of this text.
    void ExpectRoomForAll(const std::string& ids, engine::Text* place) {
        // A missing place ends this helper only, and the calling test goes on with its next line.
        ASSERT_TRUE(place) << ids;
        int texts = 0;
        // The pattern must match the whole id, so "A1_C\d+_N\d+" leaves out the ids that end with
        // "_words".
        for (const auto& [id, words] : LocalisationManager::Instance()->CachedData) {
            if (!std::regex_match(id, std::regex(ids))) continue;
            // The place keeps the last text it was given. PlaceOf() can't find it by its former
            // words afterwards.
            place->SetContent(*words.In(GetParam()));
            ExpectRoom(id, *place);
            ++texts;
        }
        // A mistyped pattern, or ids that were renamed, would otherwise match nothing and pass.
        EXPECT_GT(texts, 5) << ids;
    }
    // Finds a text by the words it shows in the current language, not by its name. Inactive
    // objects are passed over, and the result is null if the words aren't on the screen, so
    // callers must check it.
    static engine::Text* PlaceOf(const std::string& id) {
        for (engine::Text* text : Object::FindAll<engine::Text>())
            if (text->Content() == Localise(id) && text->GetObject()->ActiveInHierarchy()) return text;
        return nullptr;
    }
};

TEST_P(TextsFitTest, NoScreenCutsOffTextOrLacksAPicture) {
    for (const State::Type screen : kScreens) {
        Open(screen);
        ExpectRoom(screen.Name());
        EXPECT_EQ(BlankImages(), "") << screen.Name();
    }
}

// A button may do nothing at first, like an open tab. Then it must work once a button beside it has been tapped.
TEST_P(TextsFitTest, EachButtonDoesSomething) {
    // These scroll to the player's league, which is in view, close what isn't open, or belong to a nest that is taken.
    const std::regex idle("/Leagues/.*|/(Arena)?Team$|/Nests/.*/Body$");
    // Takes a snapshot of what can be seen: the paths of all graphics that are neither transparent
    // nor scaled to nothing. The content of a text is part of its entry, so a label that changes
    // counts as a difference. A mere change of colour or position doesn't.
    const auto visible = [] {
        std::set<std::string> parts;
        for (const engine::Graphic* part : Object::FindAll<engine::Graphic>()) {
            const auto* text = part->Get<engine::Text>();
            if (engine::Canvas::AlphaOf(part->GetObject()) > 0 && engine::Length(part->GetRect()->OnScreen().up) > 0)
                parts.insert(part->GetObject()->Path() + (text ? text->Content() : ""));
        }
        return parts;
    };
    // A button works if a tap on it starts a change of state or alters the snapshot. It counts as
    // not working if it no longer exists or can't be tapped, which matters when a tap on its
    // neighbour has removed it.
    const auto works = [&](const engine::Ref<Object>& button) {
        const auto before = visible();
        if (!button || !engine::Finger::Tap(button.Get())) return false;
        RunUntilCalm();
        return StateManager::IsChangingState() || visible() != before;
    };
    // Shared by all screens, so a button with the same path on several screens is tried on the
    // first of them only.
    std::set<std::string> tapped;
    for (const State::Type screen : kScreens)
        while (true) {
            // Each round tries one new button on a freshly opened screen, since the last tap may
            // have led elsewhere or opened a pop-up. The detour through the hub makes sure that
            // the screen is really left and entered again. The loop ends when each button on the
            // screen is in the set.
            ASSERT_TRUE(RunUntil([] { return !StateManager::IsChangingState(); }));
            Open<State::Hub>();
            Open(screen);
            RunUntilCalm();
            const std::vector<Object*> choices = engine::Finger::Choices();
            // The search also records: insert() succeeds only for a path that is new, so the
            // button it stops at is marked as tapped at once. Objects without a button are never
            // recorded.
            const auto next = std::ranges::find_if(choices, [&](const Object* each) {
                return each->Get<engine::Button>() && tapped.insert(each->Path()).second;
            });
            if (next == choices.end()) break;
            const engine::Ref<Object> button = *next;
            // The path is copied before the tap, as the button may be gone when the message is
            // written.
            const std::string path = button->Path();
            // Taps can change the children of the row while they are being tried, so the loop
            // below goes over a copy.
            const auto& row = button->Parent()->Children();
            const std::vector<engine::Ref<Object>> others(row.begin(), row.end());
            // The button is tapped first, even if it may be idle. Only if that fails and its path
            // isn't excused are its neighbours tried: for an open tab A, a tap on tab B changes
            // the screen, and then A must change it again.
            EXPECT_TRUE(works(button) || std::regex_search(path, idle) ||
                        std::ranges::any_of(others, [&](const auto& other) { return works(other) && works(button); }))
                << screen.Name() << ": this button does nothing: " << path;
        }
}

TEST_P(TextsFitTest, TheTextsOfARowHaveTheSameSize) {
    Open<State::WorldMap>();
    engine::Text* tab = PlaceOf("LOC_DIFFICULTY_HARD");
    ASSERT_TRUE(tab);
    // The row is looked up once, while the tab still has its place in it. Each call runs a frame,
    // so that a changed content reaches the layout, and gathers the sizes in a set: one entry
    // means that all labels have the same size.
    const auto sizes = [row = tab->GetObject()->Parent()->Parent()] {
        Loop::RunFrames(1);
        std::set<float> sizes;
        for (const Object* each : row->Children())
            sizes.insert(each->Part<engine::Text>("Label").Layout().Style().size);
        return sizes;
    };
    const std::set<float> before = sizes();
    ASSERT_EQ(before.size(), 1u);
    // A long label in one tab must shrink the labels of the whole row, and a short one must let
    // them grow back to exactly the old size.
    tab->SetContent("Zu später Stunde");
    ASSERT_EQ(sizes().size(), 1u);
    EXPECT_LT(*sizes().begin(), *before.begin());
    tab->SetContent("Spät");
    EXPECT_EQ(sizes(), before);
}

// The test closes nothing in between, so the order counts: "Settings" and "Help" are pressed in
// what the press before has opened.
TEST_P(TextsFitTest, NoPopUpCutsOffText) {
    Press("Face");
    ExpectRoom("the menu");
    Press("Settings");
    ExpectRoom("the settings");
    Press("Help");
    ExpectRoom("the help");
    PopUpHandler::Instance()->ShowNEC(ZXObjectType::HardCurrency, 1'000'000);
    ExpectRoom("too few gems");
    LandingView::Instance()->ShowPopup();
    ExpectRoom("the news");
    GlobalMonsterInfo::Panel()->Show(MonsterCollection::Instance()->GetMonsterData(0),
                                     MonsterInfoPanel::InfoState::MonsterCollection,
                                     InfoRuneSlot::SlotMode::OwnedMonster, false, nullptr);
    ExpectRoom("a creature");
}

TEST_P(TextsFitTest, EachFilmComesOnceAndLacksNothing) {
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    // The first film is left before its end. It must still finish its task, and it must not count
    // as seen, so the loop below expects it again as its first film.
    const engine::Async<bool> left = ShortFilm::Show();
    Object::FindFirst<ShortFilm>()->Leave();
    ASSERT_TRUE(RunUntil([&] { return left.IsDone(); }));

    std::set<std::string> seen;
    // The files only set the number of rounds. Show() chooses the film by itself, so the words of
    // its three scenes tell which one it was. If there are as many different films as files, none
    // is left out.
    for (const std::string& file : engine::Package().List("templates/films")) {
        const engine::Async<bool> film = ShortFilm::Show();
        const Object* picture = Object::FindFirst<ShortFilm>()->GetObject()->Child("Picture");
        std::string words;
        for (const char* scene : {"First", "Second", "Third"}) {
            ASSERT_TRUE(picture->Child(scene)) << words << ": this film has no scene \"" << scene << "\"";
            // The scenes follow one another on their own, so the test waits for each and checks it
            // while it is active.
            ASSERT_TRUE(RunUntil([&] { return picture->Child(scene)->ActiveSelf(); }));
            ExpectRoom(scene);
            words += TextsIn("ShortFilm") + " ";
            EXPECT_EQ(BlankImages(), "") << words;
            TakePicture("film_" + engine::ToText(seen.size() + 1) + "_" + scene + "_" +
                        std::string(engine::EnumName(GetParam())));
        }
        if (seen.empty())
            EXPECT_TRUE(words.starts_with(Localise("LOC_FILM_FERRY_1")))
                << words << ": a film that was left comes again";
        ASSERT_TRUE(RunUntil([&] { return film.IsDone(); }));
        EXPECT_TRUE(film.Result());
        // Two films with the same words in all scenes would count as a repetition.
        EXPECT_TRUE(seen.insert(words).second) << words << ": this film came again before " << file;
    }
}

TEST_P(TextsFitTest, NoBattleHatcheryOrHintTextIsCutOff) {
    Open<State::BattleSelect>();
    RunUntilCalm();
    // The screen shows the name and the words of the next battle, so their ids lead to the two
    // places in which all other battles are tried.
    const std::string battle = "A1_C6_N" + engine::ToText(BattleSelectView::NextBattlePID());
    ExpectRoomForAll("A1_C\\d+_N\\d+", PlaceOf(battle));
    ExpectRoomForAll("A1_C\\d+_N\\d+_words", PlaceOf(battle + "_words"));
    Open<State::Gacha>();
    RunUntilCalm();
    ExpectRoomForAll(".*_hatchery_info", PlaceOf("village_hatchery_info"));
    // The hint is tried in a copy of the template, so no battle has to be lost for it.
    Object* defeat = engine::Copy(engine::Template::Load("battle/defeat"));
    ExpectRoomForAll("HINT_BATTLE_.*", &defeat->Part<engine::Text>("Hint"));
}

TEST_P(TextsFitTest, TheInfoPanelOfEveryCreatureFits) {
    Open<State::MonsterCollection>();
    MonsterInfoPanel& papers = *GlobalMonsterInfo::Panel();
    // Each creature gets an id of its own and a high level and grade, so that its values are long.
    // The panel is hidden for three frames before it shows the next one.
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>()) {
        const auto best = std::make_shared<MonsterInitData>();
        best->mid = int(50000 + pid);
        best->tid = pid;
        best->lvl = 60;
        best->grd = int(MonsterGrade::S_Plus);
        papers.Show(MonsterFactory::Instance()->GenerateMonsterData(best),
                    MonsterInfoPanel::InfoState::MonsterCollection, InfoRuneSlot::SlotMode::OwnedMonster, false,
                    nullptr);
        ExpectRoom(species->InterfaceName);
        papers.Hide();
        Loop::RunFrames(3);
    }
}

// GoogleTest calls this when it registers the tests, before any SetUp(), so the file is read
// straight from the assets folder. A name that isn't in the enum becomes English. Two equal
// entries would give two tests the same name, which GoogleTest refuses.
static std::vector<Language> OfferedLanguages() {
    const std::string file = "content/config/client.json";
    const auto config = engine::ParseAsset(engine::Folder(ASSETS_FOLDER, true).Read(file).bytes, file);
    std::vector<Language> languages;
    for (const engine::Json& offered : config->at("SupportedLanguages"))
        languages.push_back(engine::ParseEnum(offered["Language"].get<std::string>(), Language::English));
    return languages;
}

// The language ends the name of each test, so a single one can be chosen with a filter.
INSTANTIATE_TEST_SUITE_P(Languages, TextsFitTest, testing::ValuesIn(OfferedLanguages()),
                         [](const auto& info) { return std::string(engine::EnumName(info.param)); });
