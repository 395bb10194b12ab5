// The frame around the screens, as the player meets it: bars, pop-ups, tool tips, banners, and the way back.
#include "data/messages/rewards.h"
#include "data/records/user_currency_data.h"
#include "data/util/object_type.h"
#include "engine/ui/input.h"
#include "engine/ui/popup.h"
#include "game_test.h"
#include "shop/purchase_confirmation.h"
#include "ui/frame/information_pop_up.h"
#include "ui/frame/nav_bar_view.h"
#include "ui/frame/pop_up_handler.h"
#include "ui/frame/tool_tip_manager.h"

using namespace game;
namespace Loop = engine::Loop;
using engine::Object;
using Kind = PopUpHandler::PopUpType;

// Every test begins on the map with 1250 coins and 30 gems.
class FrameTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The purse must be filled before StartGame(), so that the game begins with these amounts.
        player.purse->SoftCurrency = 1'250;
        player.purse->HardCurrency = 30;
        StartGame();
        // Being on the map isn't enough: the change of state must be over as well before a test
        // presses anything.
        ASSERT_TRUE(Run([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    }

    static PopUpHandler& PopUps() { return *PopUpHandler::Instance(); }
    // Returns null if there is no pop-up of this kind.
    static PurchaseConfirmation* Ask(const char* title, Kind kind = Kind::BasicConfirmation) {
        return PopUps().RequestPopUp(kind, title, "LOC_NEC_RT_BODY", "CONFIRM_BUTTON");
    }
    static bool IsShown(const char* name) { return Object::Find(name); }
    static void PressEscape() {
        // The frames after the key give the game time to handle it and to close what was open.
        engine::Input::KeyDown(engine::Input::Key::Escape);
        Loop::RunFrames(4);
    }
};

TEST_F(FrameTest, AQuestionIsAnsweredOnceByAnyWayOut) {
    int yes = 0, no = 0;
    const auto ask = [&] {
        Ask("LOC_NEC_RT_HEADER")
            ->WhenAnswered(
                &PopUps(), [&] { ++yes; }, [&] { ++no; });
        Loop::RunFrames(3);
        EXPECT_EQ(TextOf("Title"), "No armchair tickets");
        EXPECT_EQ(TextOf("Price"), "Good");
    };
    // Each way out calls exactly one of the two functions: Confirm counts as yes, Cancel and
    // Escape both as no. Asking again must not call the functions of an earlier question, or the
    // sums would be higher than 1 and 2.
    ask();
    Press("Confirm");
    EXPECT_EQ(std::pair(yes, no), std::pair(1, 0));
    ask();
    Press("Cancel");
    ask();
    PressEscape();
    EXPECT_EQ(std::pair(yes, no), std::pair(1, 2));
    EXPECT_FALSE(PopUps().HasActivePopup());
    EXPECT_FALSE(IsShown("Question"));
    // With no question left, Escape must neither count as another answer nor lead away from the
    // map.
    PressEscape();  // nothing is open any more
    EXPECT_TRUE(StateManager::IsState<State::Map>());
}

TEST_F(FrameTest, OnlyTheTopOfThePopUpsShows) {
    // The pop-ups form a stack. A new one hides the one below, which returns when the top is
    // removed.
    Ask("LOC_NEC_RT_HEADER");
    PopUps().ShowNECRaidTickets();
    Loop::RunFrames(3);
    EXPECT_FALSE(IsShown("Question"));
    EXPECT_TRUE(IsShown("NECTickets"));
    // A request that fails must leave the stack as it is, with the tickets still on top.
    EXPECT_EQ(Ask("LOC_NEC_RT_HEADER", Kind::NECFuelPurchase), nullptr);  // there is none
    Loop::RunFrames(3);
    EXPECT_TRUE(IsShown("NECTickets"));

    PressEscape();
    EXPECT_TRUE(IsShown("Question"));
    PopUps().RemovePopUp();
    Loop::RunFrames(3);
    EXPECT_FALSE(PopUps().HasActivePopup());

    // The same one twice is there twice.
    Ask("LOC_NEC_RT_HEADER");
    Ask("LOC_NEC_HEADER");
    // This removes only the second question. The first has the same object name and keeps
    // "Question" visible.
    PopUps().RemovePopUp();
    Loop::RunFrames(3);
    EXPECT_TRUE(IsShown("Question"));
    // Going to another screen clears the whole stack.
    Open<State::MonsterCollection>();
    EXPECT_FALSE(PopUps().HasActivePopup());
    EXPECT_FALSE(IsShown("Question"));
}

TEST_F(FrameTest, MissingCoinsAreBoughtForGemsAndTheRequesterGoesOn) {
    // The answer is prepared before the request is made, and the object keeps the requests for
    // checking.
    auto& conversion = Answers(MConvertCurrency::SMsg{.Success = true});
    int converted = 0, cancelled = 0;
    PopUps().OnCurrencyConversionSuccessEvent.Add(&PopUps(), [&] {
        ++converted;
        // The handler opens a question while the pop-up of the purchase is still closing. That
        // closing must not remove the new one from the top of the stack.
        Ask("LOC_NEC_RT_HEADER");  // it is not taken for the one that closes
    });
    PopUps().OnCancelEvent.Add(&PopUps(), [&] { ++cancelled; });
    PopUps().ShowNEC(ZXObjectType::SoftCurrency, 200);
    Press("Confirm");
    ASSERT_TRUE(Run([&] { return converted == 1; }));
    EXPECT_EQ(conversion.Requests.at(0).DesiredQuantity, 200);
    Loop::RunFrames(3);
    EXPECT_TRUE(IsShown("Question"));
    PopUps().CloseAllPopUps();

    // More than he can pay: he is told how many gems he needs. Nobody listens any more.
    PopUps().ShowNEC(ZXObjectType::HardCurrency, 12);
    Loop::RunFrames(3);
    EXPECT_EQ(TextOf("Message"), "You need 12 more gems for this.");
    // The handlers were added for the first purchase. Cancelling this one must not reach them, so
    // the count of cancellations stays at 0.
    PressEscape();
    EXPECT_EQ(std::pair(converted, cancelled), std::pair(1, 0));
}

TEST_F(FrameTest, TheNextTapOnlyClosesAToolTip) {
    Press("Coins");
    ASSERT_TRUE(Run([] { return ToolTipManager::Instance()->IsShowing; }));
    EXPECT_EQ(TextOf("Bubble").substr(0, 6), "Coins.");
    // The first refused tap is what closes the tool tip. Input stays refused until IsShowing is
    // false, so asking has a side effect and isn't a plain query.
    EXPECT_FALSE(ToolTipManager::PermitInput());
    EXPECT_FALSE(ToolTipManager::PermitInput());  // it is closing
    ASSERT_TRUE(Run([] { return !ToolTipManager::Instance()->IsShowing; }));
    EXPECT_TRUE(ToolTipManager::PermitInput());
    Press("Gems");
    ASSERT_TRUE(Run([] { return ToolTipManager::Instance()->IsShowing; }));
    PressEscape();
    EXPECT_TRUE(Run([] { return ToolTipManager::PermitInput(); }));
}

TEST_F(FrameTest, ABannerReplacesTheOneBeforeAndGoesByItself) {
    const auto shown = [] { return IsShown("Root"); };
    // This banner is still up after 20 frames when the next one takes its place. Its own end must
    // not take away the new one.
    InformationPopUp::ShowInfoPopUp("LOC_NEC_HEADER", "LOC_NEC_RT_BODY", InformationType::Negative);
    Loop::RunFrames(20);
    // There is no text for this id, so it appears as it is. After 10 frames the banner must still
    // be there, and after 35 its half second is over.
    InformationPopUp::ShowInfoPopUp("No such id", "LOC_NEC_RT_BODY", InformationType::Positive, true, 0.5f);
    EXPECT_TRUE(IsShown("Tick"));
    Loop::RunFrames(10);
    EXPECT_EQ(TextOf("Root"), "No such id");
    EXPECT_TRUE(shown());
    Loop::RunFrames(25);
    EXPECT_FALSE(shown());
}

TEST_F(FrameTest, TheBarsShowWhatThePlayerHasAndLeadToTheOtherScreens) {
    EXPECT_EQ(TextOf("Coins"), "1250");
    // No frame runs before the check, so the bar must follow the data at once.
    DataLayer::Instance()->UserCurrencyData->SoftCurrency = 900;
    EXPECT_EQ(TextOf("Coins"), "900");

    NavBarView& bars = *NavBarView::Instance();
    EXPECT_EQ(bars.NavBarBottomOffset(), 168);
    EXPECT_FALSE(IsShown("Hub"));  // it isn't open yet
    Press("Creatures");
    ASSERT_TRUE(
        Run([] { return StateManager::IsState<State::MonsterCollection>() && !StateManager::IsChangingState(); }));
    // The list keeps its own margin of 30 and adds the height of the bar, 198 in all. Hiding the
    // bar must give the 168 back without waiting for a frame.
    EXPECT_EQ(Object::Find("Tiles")->GetInParents<RoomForNavBar>()->GetRect()->OffsetMin().y, 30 + 168);
    bars.ShowNavBar(false);
    EXPECT_EQ(bars.NavBarBottomOffset(), 0);
    EXPECT_EQ(Object::Find("Tiles")->GetInParents<RoomForNavBar>()->GetRect()->OffsetMin().y, 30);
    bars.ShowNavBar(true);
    PressEscape();
    EXPECT_TRUE(Run([] { return StateManager::IsState<State::Map>(); }));
}
// Checks nothing by itself but takes pictures of three screens. The tool tip is closed, and its
// end awaited, before the next screen opens, so that it isn't in the last picture.
TEST_F(FrameTest, Look) {
    TakePicture("map");
    Press("Coins");
    Run([] { return ToolTipManager::Instance()->IsShowing; });
    Loop::RunFrames(3);
    TakePicture("tip");
    ToolTipManager::Instance()->Close();
    Run([] { return !ToolTipManager::Instance()->IsShowing; });
    Open<State::MonsterCollection>();
    Loop::RunFrames(30);
    TakePicture("creatures");
}
