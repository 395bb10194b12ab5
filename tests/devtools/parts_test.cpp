// Tries the components on the table of parts (./play --scene parts), as a developer would.
#include "content/localisation/localisation_manager.h"
#include "content/types/states.h"
#include "engine/anim/animated.h"
#include "engine/anim/animator.h"
#include "engine/anim/particles.h"
#include "engine/platform/device.h"
#include "engine/scene/atlas.h"
#include "engine/ui/canvas.h"
#include "engine/ui/finger.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/view/renderer.h"
#include "game_test.h"
#include "online/server_wait.h"
#include "start/game_base_loader.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/scroll/conveyor_grid.h"

using namespace game;
using engine::Object;
using engine::Loop::RunFrames;

// Works the controls of the parts scene by pressing and dragging objects by name, then compares
// the texts, pictures and positions that result. The scene lies over a running game, so the
// fixture has its own Find, and the helpers TextOf, PictureOf and Shows build on it. What appears
// outside the page, such as a dialogue line or a tool tip, is looked up through Object::Find or
// its manager. Reactions that take time are awaited with a condition or a number of frames,
// because animations aren't hurried here.
class PartsTest : public GameTest {
protected:
    // The player has to be chosen before StartGame, which starts the game with it. The scene loads
    // over several frames, and the tests press buttons at once, so SetUp waits for "Controls" too.
    // If this assertion fails, GoogleTest skips the test's body.
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        StartGame();
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);  // animations run at normal speed
        const auto loading = engine::Scene::Load("parts");
        ASSERT_TRUE(RunUntil([&] { return loading.IsDone() && Object::Find("Controls"); }));
    }
    // Buttons are named after their page, so "Lists" presses "Lists page" and saves the picture
    // "parts_Lists". The frames in between give the new page time to settle.
    static void OpenPage(const std::string& name) {
        Press(name + " page");
        RunFrames(30);
        TakePicture("parts_" + name);
    }
    // Finds an active object on the open page only, because the game below has objects with the same names.
    static Object* Find(std::string_view name, Object* among = Object::Find("Page")) {
        // Goes depth first: everything below one child is searched before its next sibling, so the
        // first match in the order of the tree wins. The default for among is evaluated at each
        // call and thus gives the page that is open at that moment.
        for (Object* child : among->Children()) {
            // Skips everything below an inactive object as well, so a result is active together
            // with its parents up to the page.
            if (!child->ActiveSelf()) continue;
            if (child->Name() == name) return child;
            if (Object* found = Find(name, child)) return found;
        }
        return nullptr;
    }
    static bool Shows(std::string_view name) { return Find(name) != nullptr; }
    // The name may be that of a button whose label is a child. The object must be active on the
    // open page, as the result of Find is used unchecked. This hides the fixture's inherited
    // TextOf, which has to be called as GameTest::TextOf.
    static std::string TextOf(std::string_view name) { return Find(name)->GetInChildren<engine::Text>()->Content(); }
    static std::string PictureOf(std::string_view name) { return Find(name)->Get<engine::Image>()->Sprite().Name(); }
    // Tries again until the finger can drag the object, then gives the drag some frames to take
    // effect. A failed assertion leaves only this helper, not the test that called it.
    static void Drag(std::string_view name, engine::Vec2 way) {
        ASSERT_TRUE(RunUntil([&] { return engine::Finger::Drag(name, way); })) << name;
        RunFrames(12);
    }
};

TEST_F(PartsTest, ExamplesOfControlsAndListsReactToTouches) {
    Press("More");
    EXPECT_EQ(TextOf("Clicks"), "1");
    Press("Right");
    EXPECT_EQ(TextOf("Chosen"), "2");
    // Choosing one button must also put the other back to its quiet picture. The soup and tea
    // below follow the same rule.
    EXPECT_EQ(PictureOf("Right"), engine::FindSprite("ui/green").Name());
    EXPECT_EQ(PictureOf("Left"), engine::FindSprite("ui/quiet").Name());
    Press("AskForSoup");
    EXPECT_EQ(PictureOf("Soup"), engine::FindSprite("ui/chosen_card").Name());
    EXPECT_EQ(PictureOf("Tea"), engine::FindSprite("ui/slot").Name());
    Press("Crown");
    EXPECT_EQ(TextOf("Touches"), "1");
    EXPECT_FALSE(Shows("Out"));
    Press("Lamp");
    EXPECT_EQ(PictureOf("Out"), "painted:thing,candle");
    EXPECT_GT(Find("First")->Get<engine::Canvas>()->SortingOrder(), 0);
    Press("Whisper");
    EXPECT_TRUE(engine::Loop::RunUntil([] { return Object::Find("Line"); })) << "the hint appears";
    EXPECT_NE(TextOf("Clock"), "");
    EXPECT_NEAR(Find("Wide")->Get<engine::RectTransform>()->Size().x, 56, 1)
        << "the width must be the one for the usual screen shape";

    OpenPage("Lists");
    Press("ToDusk");
    RunFrames(40);
    EXPECT_NEAR(Find("Row")->Get<engine::RectTransform>()->AnchoredPosition().x, -1920, 1);
    // Find returns the first match in the tree, so this is the number of the first row that
    // exists. It is "0" at the top and grows as the belt moves on.
    const auto first = [] { return TextOf("number"); };
    EXPECT_EQ(first(), "0");
    EXPECT_LT(Object::FindAll<ConveyorItem>().size(), 60u) << "of two thousand rows, only the visible ones exist";
    Drag("Belt", {0, 300});
    RunFrames(60);
    EXPECT_GT(std::stoi(first()), 0);
    Press("ToTop");
    EXPECT_EQ(first(), "0");
    Drag("Anchored", {0, 250});
    EXPECT_NEAR(Find("Boat")->Get<engine::RectTransform>()->AnchoredPosition().y, -6, 1) << "the boat stays in sight";
    EXPECT_EQ(TextOf("Held"), "free");
    // Calls the finger directly because the fixture's Drag would run more frames afterwards, in
    // which the short "held" could pass unseen. It must be awaited before "free", which was
    // already shown before the drag.
    ASSERT_TRUE(engine::Finger::Drag("Wrapped", {0, 200}, 20));
    EXPECT_TRUE(engine::Loop::RunUntil([] { return TextOf("Held") == "held"; }));
    EXPECT_TRUE(engine::Loop::RunUntil([] { return TextOf("Held") == "free"; }));
}

TEST_F(PartsTest, ButtonsChangePicturesAndEffects) {
    OpenPage("Pictures");
    // Looks the picture up at each call, since the shelf may be filled anew. The widths fit one
    // length shared out equally: 4 * 150 = 600 and 5 * 120 = 600.
    const auto width = [] { return Find("Shelf")->Child("1")->Get<engine::SpriteRenderer>()->Size().x; };
    EXPECT_FLOAT_EQ(width(), 150);
    Press("Another");
    RunFrames(3);
    EXPECT_FLOAT_EQ(width(), 120) << "five pictures share the shelf now";
    EXPECT_GT(Find("Lantern")->Get<engine::SpriteRenderer>()->Overrides().GetFloat("_Outline"), 0);
    EXPECT_FALSE(Shows("Front"));
    Press("Card");
    EXPECT_TRUE(engine::Loop::RunUntil([] { return Find("Front"); }));

    OpenPage("Effects");
    // The object stays active while only its renderer is off; otherwise Find wouldn't return it.
    // The pointer therefore serves for both presses of the switch.
    const auto* fog = Find("Cloud")->Get<engine::SpriteRenderer>();
    EXPECT_FALSE(fog->Enabled());
    Press("FogSwitch");
    // Being enabled isn't enough, as the fog fades in: its alpha has to pass 0.8 too.
    EXPECT_TRUE(
        engine::Loop::RunUntil([&] { return fog->Enabled() && fog->Overrides().GetColor("_TintColor").a > 0.8f; }));
    Press("FogSwitch");
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return !fog->Enabled(); }));
    const auto* sparks = Find("Candle")->GetInChildren<engine::Particles>();
    EXPECT_FALSE(sparks->IsAlive());
    Press("LightAll");
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return sparks->IsAlive(); }));
    Press("PutOutAll");
    // Particles already in the air may outlive the press, so the test waits for the last one
    // instead of checking at once.
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return !sparks->IsAlive(); }));
    Press("Bush");
    EXPECT_TRUE(Find("Bush")->Get<engine::Animator>()->IsIn("Touch"));
    Press("Halt");
    EXPECT_FALSE(Find("Mill")->Get<engine::Animator>()->Enabled());
    Press("GoOn");
    EXPECT_TRUE(Find("Mill")->Get<engine::Animator>()->Enabled());
    const Object *comet = Find("Comet"), *knob = Find("Way")->Child("Track/Handle");
    Drag("Way", {400, 0});
    // The comet has to come near the slider's handle, wherever the drag has left it; no fixed
    // position is expected.
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return Distance(comet->Position(), knob->Position()) < 40; }));
    const Object *window = Find("Porthole"), *sign = Find("Sign");
    // The window's place is compared with its own start, so the test doesn't depend on where the
    // scene puts it.
    const float before = window->LocalPosition().x;
    Drag("Tilt", {300, 0});
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return window->LocalPosition().x > before + 20; }));
    EXPECT_GT(sign->LocalAngles().y, 20);
    EXPECT_TRUE(window->Get<engine::SpriteRenderer>()->Overrides().Has("_FocalPosition"));
    Press("Evening");
    EXPECT_TRUE(engine::MaterialValues::Shared("parts").GetTexture("_LUT"));
}

TEST_F(PartsTest, NumbersAndCreatureIconsShowTheirValues) {
    OpenPage("Numbers");
    Drag("Value", {200, 0});
    // The drag's exact result isn't known beforehand, so one label provides the value and the
    // others are checked against it. A value of 12.6, for example, must be shown as "13" by the
    // whole number.
    const float value = std::stof(TextOf("Broken"));
    EXPECT_GT(value, 0);
    EXPECT_EQ(TextOf("Whole"), std::to_string(std::lround(value)));
    EXPECT_EQ(TextOf("Natural"), TextOf("Whole"));
    EXPECT_EQ(TextOf("Stones"), "3");
    Press("StonesOfWater");
    EXPECT_EQ(Find("Stones")->Get<ToolTipComponent>()->MessageKey, "TOOLTIP_REWARD_MANASTONE_WATER");
    Press("StonesOfNobody");
    // An element without a tool tip of its own leaves the previous key in place.
    EXPECT_EQ(Find("Stones")->Get<ToolTipComponent>()->MessageKey, "TOOLTIP_REWARD_MANASTONE_WATER");
    Press("PlayFilm");
    EXPECT_TRUE(engine::Loop::RunUntil([] { return TextOf("Purse") == "100"; })) << "the amount arrives in steps";
    RunFrames(3);
    // The film moves 300 in all, as its end shows. With 100 in the purse and 150 left in the
    // battle, 300 - 100 - 150 = 50 are on their way.
    EXPECT_EQ(TextOf("Battle"), "150") << "what is still flying is in neither amount";
    // Skipping must bring everything to its final place at once, including what is in the air.
    Press("SkipFilm");
    EXPECT_EQ(TextOf("Purse"), "300");
    EXPECT_EQ(TextOf("Battle"), "0");
    Press("Throw");
    EXPECT_TRUE(Shows("Apple"));
    EXPECT_TRUE(engine::Loop::RunUntil([] { return !Find("Apple"); }));

    OpenPage("Creatures");
    const auto frame = [] { return Find("Wild")->Child("Coin/Frame")->Get<engine::Image>()->Sprite().Name(); };
    EXPECT_EQ(frame(), engine::FindSprite("monster_thumbnails_atlas/token_frame_common").Name());
    Press("Mythical");
    EXPECT_EQ(frame(), engine::FindSprite("monster_thumbnails_atlas/token_frame_mythical").Name());
    Press("Wild");
    EXPECT_TRUE(engine::Loop::RunUntil([] { return ToolTipManager::Instance()->IsShowing; }));
    ToolTipManager::Instance()->CloseIfShowing();
    // Closing takes a while, and until input is permitted again the next press could be lost.
    EXPECT_TRUE(engine::Loop::RunUntil([] { return ToolTipManager::PermitInput(); }));
    Press("ThreeStars");
    EXPECT_EQ(PictureOf("StarIcon"), engine::FindSprite("monster_thumbnails_atlas/digit_3").Name());
    Press("NoStars");
    // No stars means no picture at all, so the sprite's name is empty.
    EXPECT_EQ(PictureOf("StarIcon"), "");
    Press("Stunned");
    EXPECT_EQ(PictureOf("Stat"), "painted:thing,stun");
    Press("OfWater");
    EXPECT_EQ(PictureOf("Element"), "painted:element,water");
    EXPECT_EQ(PictureOf("ElementGround"), engine::FindSprite("monster_thumbnails_atlas/background_water").Name());
    EXPECT_EQ(PictureOf("Frames"), engine::FindSprite("monster_thumbnails_atlas/digit_4").Name());
    // The image is switched off, not its object, so Shows couldn't tell the difference.
    EXPECT_TRUE(Find("Team")->Child("On")->Get<engine::Image>()->Enabled());
    Press("TeamOff");
    EXPECT_FALSE(Find("Team")->Child("On")->Get<engine::Image>()->Enabled());
    const std::string place = PictureOf("Member");
    Press("NextPlace");
    EXPECT_NE(PictureOf("Member"), place);
}

TEST_F(PartsTest, MarketAndWindowsShowTheirContents) {
    OpenPage("Market");
    EXPECT_EQ(TextOf("Old"), "2 buttons");
    EXPECT_TRUE(Shows("Gems") && Shows("Keys") && Shows("Parcel") && Shows("Banner"));
    EXPECT_EQ(TextOf("Ends").substr(0, 2), "59");

    OpenPage("Windows");
    Press("AskForContent");
    EXPECT_NE(TextOf("Message").find('2'), std::string::npos)
        << "the size must be rounded up to 2: " << TextOf("Message");
    Press("Confirm");
    EXPECT_TRUE(GameBaseLoader::Instance()->AdditionalContentAccepted);
    EXPECT_FALSE(Shows("MoreContent"));
    Press("TellNews");
    // A remaining "{0}" would mean that the title's placeholder was never filled in.
    EXPECT_EQ(TextOf("Title").find("{0}"), std::string::npos);
    Press("Confirm");
    EXPECT_FALSE(Shows("News"));
    Press("AskForGrowth");
    EXPECT_EQ(TextOf("Stones"), "64 / 20");
    EXPECT_TRUE(Shows("Odd"));
    Press("Cancel");
    // The old window must be gone before the next one opens, or Find could meet its "Odd" and
    // "Cancel" first.
    EXPECT_TRUE(engine::Loop::RunUntil([] { return !Find("Growth"); }));
    Press("AskForLess");
    EXPECT_FALSE(Shows("Odd"));
    Press("Cancel");
    EXPECT_TRUE(engine::Loop::RunUntil([] { return !Find("Growth"); }));
    EXPECT_FALSE(Shows("Door"));
    Press("SignIn");
    EXPECT_TRUE(RunUntil([] { return !ServerWait::Showing(); }));
    EXPECT_TRUE(Shows("SignIn") && !Shows("SignOut")) << "the player has no account";
    // The message lies outside the page, where this class's own TextOf wouldn't find it.
    EXPECT_EQ(GameTest::TextOf("(singleton) InformationPopUp"), "Not signed in");
    Press("SkipSignIn");
    EXPECT_FALSE(Shows("Invitation"));
    Press("Website");
    EXPECT_EQ(engine::LastOpenedAddress(), "https://example.org");
    Press("ShowBox");
    EXPECT_TRUE(Object::Find("Statement")) << "the dialogue box is shown";
    Press("HideBox");
    EXPECT_FALSE(Object::Find("Statement"));
}

TEST_F(PartsTest, ScreenAndPlayerDecideWhichSignsAreShown) {
    OpenPage("Rules");
    // Changes the screen of the game below while the page stays open. The screen can be current
    // before the change has ended, so both are awaited, and two more frames let the signs follow.
    const auto go = [](const char* button, State::Type screen) {
        Press(button);
        ASSERT_TRUE(
            RunUntil([&] { return StateManager::CurrentState() == screen && !StateManager::IsChangingState(); }));
        RunFrames(2);
    };
    // Joins the names of the active signs in the order of the tree. One comparison thus catches a
    // missing sign, an extra one and a wrong order.
    const auto seen = [] {
        std::string names;
        for (const Object* sign : Find("Signs")->Children())
            if (sign->ActiveSelf()) names += sign->Name() + " ";
        return names;
    };
    go("ToMap", State::Map());
    EXPECT_EQ(seen(), "NeverShop Compass Pin ComingSoon ");
    go("ToMarket", State::Shop());
    EXPECT_EQ(seen(), "OnlyShop Coins Pin ");
    go("ToVillage", State::Hub());
    EXPECT_EQ(seen(), "NeverShop House ");

    // Lists the rules whose tick is shown. The expected text depends on the experienced player
    // from SetUp and on the screen chosen last.
    std::string holds;
    for (const Object* rule : Find("Conditions")->Child("Place")->Children())
        if (rule->Child("Tick")->ActiveSelf()) holds += rule->Name() + ", ";
    EXPECT_EQ(holds, "Level 14, Normal battles, First sheet, First starter, In a group, A box to sell, Exactly one, ");
    EXPECT_TRUE(Shows("HardRoad") && !Shows("NoHardRoad"));
    EXPECT_TRUE(Shows("TicketsFirst") && !Shows("FilmsFirst"));

    EXPECT_EQ(TextOf("InGerman"), "Deutsch");
    Press("InGerman");
    EXPECT_TRUE(RunUntil([] { return !Object::Find("Parts"); })) << "the game reloads";
    // The manager can be missing during the reload, so IsNull is asked before the instance is
    // used.
    EXPECT_TRUE(RunUntil([] {
        return !LocalisationManager::IsNull() && LocalisationManager::Instance()->CurrentLanguage == Language::German;
    }));
}
