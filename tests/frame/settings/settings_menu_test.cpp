// The settings, opened from the top bar, and the pages that open from them.
#include "frame/settings/settings_menu.h"

#include "content/localisation/localisation_manager.h"
#include "content/tables/credits_table.h"
#include "engine/platform/preferences.h"
#include "engine/scene/template.h"
#include "engine/ui/input.h"
#include "engine/ui/toggle.h"
#include "frame/settings/credits_view.h"
#include "game_test.h"
#include "services/backend.h"
#include "services/identity_provider.h"
#include "ui/zx_audio_manager.h"

using namespace game;
namespace Loop = engine::Loop;
namespace Preferences = engine::Preferences;
using engine::Object;

// Opens the settings as a player would, by tapping Face and then Settings on the map, so a test
// starts with the page open and calm. From there the tests open further pages, go back with
// Escape, or change a control and look at the stored value. What is shown is judged by object
// names, which stay the same in every language, while TextOf reads the translated text.
class SettingsMenuTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        StartGame();
        ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
        Press("Face");
        ASSERT_TRUE(RunUntil([] { return Object::Find("Settings"); }));
        RunUntilCalm();
        Press("Settings");
        RunUntilCalm();
    }

    static bool IsShown(const char* name) { return Object::Find(name); }
    static void GoBack() {
        engine::Input::KeyDown(engine::Input::Key::Escape);
        RunUntilCalm();
    }
};

TEST_F(SettingsMenuTest, TheBackButtonClosesOnePageAfterTheOther) {
    TakePicture("settings");
    // The button can still be disabled when the page is already calm, so calmness alone isn't
    // enough to press it.
    ASSERT_TRUE(RunUntil([] { return Object::Find("Credits")->Get<engine::Button>()->IsInteractable(); }));
    Press("Credits");
    Loop::RunFrames(200);  // the lines scroll into view
    TakePicture("credits");
    GoBack();
    EXPECT_TRUE(IsShown("SettingsMenu"));
    Press("Help");
    RunUntilCalm();
    TakePicture("help");
    GoBack();
    EXPECT_TRUE(IsShown("SettingsMenu"));
    // Nothing lies above the settings any more, so this press closes the page itself.
    GoBack();
    EXPECT_FALSE(IsShown("SettingsMenu"));
}

TEST_F(SettingsMenuTest, TheCreditsScrollToTheirLastLineAndNoFurther) {
    ASSERT_TRUE(RunUntil([] { return Object::Find("Credits")->Get<engine::Button>()->IsInteractable(); }));
    Press("Credits");
    const Object* page = Object::FindFirst<CreditsView>()->GetObject()->Child("Panel/Content/Roll");
    // Inside the lambda, page is the rectangle of the outer page. The centre of a line is
    // converted to the screen and from there into the page's own space, so both are compared in
    // the same coordinates however far the lines have scrolled.
    const auto is_in_page = [page = engine::RectTransform::Of(page)](const Object* line) {
        const auto* rect = engine::RectTransform::Of(line);
        return page->Area().Contains(page->LocalPoint(rect->ScreenPoint(rect->Area().Center())));
    };
    const auto& lines = page->Child("Window/Lines")->Children();
    EXPECT_FALSE(is_in_page(lines.back()));
    // After 1,800 frames a roll that didn't stop would have carried the last line out of the page
    // again, so the check below covers both the arrival and the halt.
    Loop::RunFrames(60 * 30);
    EXPECT_TRUE(is_in_page(lines.back()));
}

TEST_F(SettingsMenuTest, CreditsWithoutATranslationAreInEnglish) {
    ASSERT_TRUE(RunUntil([] { return Object::Find("Credits")->Get<engine::Button>()->IsInteractable(); }));
    Press("Credits");
    CreditsItem& line = *Object::FindFirst<CreditsItem>();
    // Set directly, which doesn't reload the game as a choice in the list would. The line from the
    // open page therefore stays valid.
    LocalisationManager::Instance()->CurrentLanguage = Language::German;
    CreditsDataObject thanks;
    thanks.DisplayText = "Thanks";
    // GERMAN is still empty here, so the line falls back to DisplayText. Once it is filled in, a
    // second Initialise on the same line must replace the old text.
    line.Initialise(thanks, nullptr);
    EXPECT_EQ(line.Get<engine::Text>()->Content(), "Thanks");
    thanks.GERMAN = "Danke";
    line.Initialise(thanks, nullptr);
    EXPECT_EQ(line.Get<engine::Text>()->Content(), "Danke");
}

TEST_F(SettingsMenuTest, TheHelpOpensWithoutTheSettings) {
    // Fetched while the page is open and used after it has closed: the component outlives its
    // visible page.
    auto* menu = Object::FindFirst<SettingsMenu>();
    GoBack();
    ASSERT_FALSE(IsShown("SettingsMenu"));
    menu->OpenHelpMenu();
    RunUntilCalm();
    TakePicture("help_alone");
    EXPECT_TRUE(IsShown("Blocks"));
    EXPECT_FALSE(IsShown("Music"));
    GoBack();
    // One press closes everything, whereas help opened from the settings leads back to them.
    EXPECT_FALSE(IsShown("SettingsMenu"));
    // Help on its own has hidden the rows of the settings. Show must bring them back and hide the
    // help, or the next visit would start on the wrong page.
    menu->Show();
    RunUntilCalm();
    EXPECT_TRUE(IsShown("Music"));
    EXPECT_FALSE(IsShown("Blocks"));
}

TEST_F(SettingsMenuTest, SignOutConfirmationCanBeShownAndHidden) {
    // A minimal menu is enough: the template ties SignOutConfirmation to the child Sure, which
    // starts inactive.
    Object* menu = engine::Copy(engine::Template::Define("test/sign_out", R"({
        "name": "Menu", "SettingsMenu": { "SignOutConfirmation": "Sure" }, "children": [{ "name": "Sure", "active": false }]
    })"));
    // The order matters. Sure is inactive at first, so starting with false would pass even if the
    // call did nothing.
    for (const bool asks : {true, false}) {
        menu->Get<SettingsMenu>()->ShowSignOutConfirmation(asks);
        EXPECT_EQ(menu->Child("Sure")->ActiveSelf(), asks);
    }
}

TEST_F(SettingsMenuTest, TheBackButtonClosesAnOpenListFirst) {
    Press("Choice");
    RunUntilCalm();
    ASSERT_TRUE(IsShown("DropdownList"));
    GoBack();
    EXPECT_FALSE(IsShown("DropdownList"));
    EXPECT_TRUE(IsShown("SettingsMenu"));
}

TEST_F(SettingsMenuTest, SettingsAreSaved) {
    EXPECT_EQ(TextOf("Choice"), "English");
    auto* music = Object::Find("Music")->GetInChildren<engine::Slider>();
    EXPECT_EQ(music->Value(), 1);
    music->SetValue(0.25f);
    EXPECT_FLOAT_EQ(ZXAudioManager::GetGroupVolume(SoundGroup::Music), 0.25f);
    // The music slider must leave the other group alone.
    EXPECT_EQ(ZXAudioManager::GetGroupVolume(SoundGroup::SFX), 1);

    // Flips the switch in the given row and returns its new state, so the result depends on the
    // default: Awake starts on and gives false, Order starts off and gives true.
    const auto flip = [](const char* row) {
        auto* toggle = Object::Find(row)->GetInChildren<engine::Toggle>();
        toggle->SetIsOn(!toggle->IsOn());
        return toggle->IsOn();
    };
    EXPECT_FALSE(flip("Awake"));  // on by default
    // The fallback of -1 tells a stored 0 from a setting that was never saved.
    EXPECT_EQ(Preferences::GetInt("PreventScreenTimeOut", -1), 0);
    EXPECT_TRUE(flip("Order"));
    EXPECT_EQ(Preferences::GetInt("UseDropBoardQueue", -1), 1);
}

TEST_F(SettingsMenuTest, SigningInHidesTheRowsForSigningIn) {
    // Both rows have a button named Action, so it is looked up within its row; a search by name
    // alone couldn't tell them apart.
    const auto press_in = [](const char* row, const char* button) {
        Object::Find(row)->Part<engine::Button>(button).Click();
    };
    const auto is_known = [](const char* row) { return Object::Find(row)->Child("Known")->ActiveSelf(); };
    for (const char* company : {services::kGameService, services::kFacebook})
        services::backend::SetProviderAccount(company, services::Credential{.provider = company, .account = "7"});
    EXPECT_FALSE(IsShown("GameService") || IsShown("Account"))
        << "no account service was available when the page opened";
    // The page decides which rows to show when it opens, so it has to be closed and opened again
    // to notice the new accounts.
    GoBack();
    Press("Face");
    RunUntilCalm();
    Press("Settings");
    RunUntilCalm();
    EXPECT_FALSE(is_known("GameService"));
    press_in("GameService", "Action");
    EXPECT_TRUE(RunUntil([&] { return is_known("GameService"); }));
    RunUntilCalm();
    TakePicture("known");

    press_in("Account", "Action");
    RunUntilCalm();
    TakePicture("accounts");
    Press("FacebookButton");
    // With one account known, the row GameService was still there to show it. The second sign-in
    // leaves nothing to offer, and the row goes.
    EXPECT_TRUE(RunUntil([&] { return is_known("Account"); }));
    EXPECT_FALSE(IsShown("GameService")) << "there is no service left to sign in to";
    RunUntilCalm();
    TakePicture("account_known");
    // Empties both accounts again, so that they aren't left for a test that runs later in the same
    // program.
    for (const char* company : {services::kGameService, services::kFacebook})
        services::backend::SetProviderAccount(company, {});
}

TEST_F(SettingsMenuTest, ChangingTheLanguageReloadsTheGame) {
    Press("Choice");
    RunUntilCalm();
    TakePicture("languages");
    // Entry 1 is German, as the texts at the end confirm.
    Object::Find("Choice")->Get<engine::Dropdown>()->SetValue(1);
    // First wait until the old menu and top bar are gone. The map is still the current screen just
    // after the choice, so the waits below could otherwise succeed on the old game.
    ASSERT_TRUE(RunUntil([] { return !Object::FindFirst<SettingsMenu>() && !Object::Find("Face"); }));
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    ASSERT_TRUE(RunUntil([] { return Object::Find("Face"); }));
    RunUntilCalm();
    Press("Face");
    RunUntilCalm();
    EXPECT_EQ(TextOf("Settings"), "Einstellungen");
    Press("Settings");
    RunUntilCalm();
    EXPECT_EQ(TextOf("Choice"), "Deutsch");
}
