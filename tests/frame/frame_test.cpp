// What surrounds the screens, as the player sees it: bars, pop-ups, tool tips, banners, and the back button.
#include "battle/select/battle_select_view.h"
#include "combat/system/combat_system_base.h"
#include "content/catalogue/events.h"
#include "content/catalogue/items.h"
#include "content/localisation/localise.h"
#include "content/tables/battles_data_table.h"
#include "content/types/object_type.h"
#include "data/messages/player.h"
#include "data/messages/rewards.h"
#include "data/records/user_currency_data.h"
#include "devtools/straight_to_screen.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/scene/template.h"
#include "engine/ui/clear_of.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "engine/ui/popup.h"
#include "engine/ui/scroll_view.h"
#include "frame/confirmation_popup_level_up.h"
#include "frame/full_screen_popup_system.h"
#include "frame/nav_bar_button.h"
#include "frame/nav_bar_view.h"
#include "frame/pop_up_handler.h"
#include "frame/system_button_event_handler_stack.h"
#include "game_test.h"
#include "map/chapter_map.h"
#include "map/map_manager.h"
#include "meta/events/seasonal_event_system.h"
#include "navigation/screen_transition.h"
#include "navigation/state_root_component.h"
#include "online/server_wait.h"
#include "shop/purchase_confirmation.h"
#include "ui/hud/manastone_bar.h"
#include "ui/popups/generic_popup_canvas.h"
#include "ui/popups/hint.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"

using namespace game;
namespace Loop = engine::Loop;
using engine::Object;
using Kind = PopUpHandler::PopUpType;

// Starts on the map with 1,250 coins and 30 gems. The amounts are set before the game starts, so
// the bars show them from the beginning.
class FrameTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player.purse->SoftCurrency = 1'250;
        player.purse->HardCurrency = 30;
        StartGame();
        ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    }

    static PopUpHandler& PopUps() { return *PopUpHandler::Instance(); }
    // Title and body are ids of texts; an unknown id is shown as it is. The result is null if
    // there is no pop-up of this kind.
    static PurchaseConfirmation* Ask(const char* title, Kind kind = Kind::BasicConfirmation) {
        return PopUps().RequestPopUp(kind, title, "LOC_NEC_RT_BODY", "CONFIRM_BUTTON");
    }
    // Finds active objects only. A question that is hidden below another pop-up therefore counts
    // as not shown, though it is still open.
    static bool IsShown(const char* name) { return Object::Find(name); }
    // The four frames are enough for the key to take effect, but not for longer animations. Tests
    // that depend on the end of one must wait for it themselves.
    static void PressEscape() {
        engine::Input::KeyDown(engine::Input::Key::Escape);
        Loop::RunFrames(4);
    }
};

// For an experienced player, to whom all screens are open.
class OpenFrameTest : public FrameTest {
protected:
    // Calls the SetUp of GameTest and not that of FrameTest, which would start the game with the
    // wrong player. The player must be replaced before StartGame.
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        StartGame();
    }
};

TEST_F(FrameTest, EveryWayToCloseAQuestionAnswersItOnce) {
    int yes = 0, no = 0;
    const auto ask = [&] {
        // Counts both answers, so a question that is answered twice, or with yes and no together,
        // would be noticed. After one confirmation, one Cancel and one Escape, the pair must be
        // (1, 2).
        Ask("LOC_NEC_RT_HEADER")->WhenAnswered(&PopUps(), [&] { ++yes; }, [&] { ++no; });
        Loop::RunFrames(3);
        EXPECT_EQ(TextOf("Title"), "No armchair tickets");
        EXPECT_EQ(TextOf("Price"), "All right");
    };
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
    PressEscape();  // nothing is open any more
    EXPECT_TRUE(StateManager::IsState<State::Map>());
}

TEST_F(FrameTest, AnsweringTheTopQuestionLeavesTheOneBelowOpen) {
    int bought = 0, sure = 0;
    Ask("LOC_NEC_RT_HEADER")->WhenAnswered(&PopUps(), [&] { ++bought; });
    // The question asked last lies on top, so the first Confirm belongs to it. The other one must
    // come back unanswered, with its own title and its own callback.
    Ask("LOC_NEC_HEADER")->WhenAnswered(&PopUps(), [&] { ++sure; });
    Loop::RunFrames(3);
    Press("Confirm");
    EXPECT_EQ(std::pair(bought, sure), std::pair(0, 1));
    RunUntilCalm();
    EXPECT_EQ(TextOf("Title"), "No armchair tickets");
    Press("Confirm");
    EXPECT_EQ(std::pair(bought, sure), std::pair(1, 1));
    RunUntilCalm();
    EXPECT_FALSE(PopUps().HasActivePopup());
}

TEST_F(FrameTest, OnlyTheTopPopUpIsVisible) {
    Ask("LOC_NEC_RT_HEADER");
    PopUps().ShowNECRaidTickets();
    Loop::RunFrames(3);
    EXPECT_FALSE(IsShown("Question"));
    EXPECT_TRUE(IsShown("NECTickets"));
    // A request that fails must not disturb what is open: the tickets stay visible, and no empty
    // place is left above them.
    EXPECT_EQ(Ask("LOC_NEC_RT_HEADER", Kind::NECFuelPurchase), nullptr);  // there is no such pop-up
    Loop::RunFrames(3);
    EXPECT_TRUE(IsShown("NECTickets"));

    PressEscape();
    EXPECT_TRUE(IsShown("Question"));
    PopUps().RemovePopUp();
    Loop::RunFrames(3);
    EXPECT_FALSE(PopUps().HasActivePopup());

    // Two questions of the same type are two pop-ups.
    Ask("LOC_NEC_RT_HEADER");
    // If questions of one type shared a pop-up, removing one would close both. Here the first must
    // reappear.
    Ask("LOC_NEC_HEADER");
    PopUps().RemovePopUp();
    Loop::RunFrames(3);
    EXPECT_TRUE(IsShown("Question"));
    // A change of screens closes the whole stack, including the question that is still open from
    // above.
    Open<State::MonsterCollection>();
    EXPECT_FALSE(PopUps().HasActivePopup());
    EXPECT_FALSE(IsShown("Question"));
}

TEST_F(FrameTest, MissingCoinsCanBeBoughtForGemsAndTheCallerIsTold) {
    auto& conversion = ReplyWith(MConvertCurrency::SMsg{.Success = true});
    int converted = 0, cancelled = 0;
    // The callback runs while the first pop-up is about to close, and opens another one. Closing
    // must take away the pop-up that was converted, not simply the one that is now on top.
    PopUps().OnCurrencyConversionSuccessEvent.Add(&PopUps(), [&] {
        ++converted;
        Ask("LOC_NEC_RT_HEADER");  // this one must stay open when the first one closes
    });
    PopUps().OnCancelEvent.Add(&PopUps(), [&] { ++cancelled; });
    PopUps().ShowNEC(ZXObjectType::SoftCurrency, 200);
    Press("Confirm");
    ASSERT_TRUE(RunUntil([&] { return converted == 1; }));
    // The server is asked for the missing 200 coins. ReplyWith keeps the requests, so they can be
    // examined after the reply.
    EXPECT_EQ(conversion.Requests.at(0).DesiredQuantity, 200);
    Loop::RunFrames(3);
    EXPECT_TRUE(IsShown("Question"));
    PopUps().CloseAllPopUps();

    // If the player can't pay, the pop-up says how many gems are missing. The subscribers from above must not be
    // called: they were removed when the first pop-up closed.
    for (const auto& [gems, words] :
         {std::pair(1, "You need one more gem for this."), {12, "You need 12 more gems for this."}}) {
        // The number is what is missing, not a price: the player started with 30 gems, and yet 1
        // leads to "one more gem". The two cases cover the singular and the plural.
        PopUps().ShowNEC(ZXObjectType::HardCurrency, gems);
        Loop::RunFrames(3);
        EXPECT_EQ(TextOf("Message"), words);
        EXPECT_EQ(TextOf("NoPacks").substr(0, 6), "Nobody");
        PressEscape();
    }
    PopUps().ShowNEC(ZXObjectType::SoftCurrency, 1000000);
    Loop::RunFrames(3);
    EXPECT_EQ(TextOf("NoPacks").substr(0, 24), "Or 1,000,000 more coins.")
        << "the pop-up must say how many coins are missing";
    PressEscape();
    // Escape was pressed three times since the conversion, but none of these counts as cancelled,
    // because the subscribers were gone by then.
    EXPECT_EQ(std::pair(converted, cancelled), std::pair(1, 0));
}

TEST_F(FrameTest, ATapOnlyClosesAToolTip) {
    const auto is_shown = [] { return ToolTipManager::Instance()->IsShowing; };
    const engine::Vec2 sky{20, engine::Device().screen_size.y * 0.6f};
    // A frame passes between touching and letting go, so the game sees a touch that lasts, as from
    // a real finger.
    const auto tap_sky = [sky] {
        engine::Gestures::TouchDown(sky);
        Loop::Step();
        engine::Gestures::TouchUp(sky);
    };
    // The ways to close it are the button that opened it, another button with a tool tip of its
    // own, the back button and an empty place. None of them may do more than close.
    const std::function<void()> taps[] = {[] { engine::Finger::Tap("Coins"); }, [] { engine::Finger::Tap("Gems"); },
                                          &PressEscape, tap_sky};
    for (const auto& tap : taps) {
        Press("Coins");
        EXPECT_FALSE(ToolTipManager::PermitInput()) << "a tool tip that is still opening must refuse input";
        ASSERT_TRUE(RunUntil(is_shown));
        EXPECT_EQ(TextOf("Bubble").substr(0, 6), "Coins.");
        // Corners 0 and 2 lie opposite each other, and normally 0 is the lower one. It is above 2
        // only if the pointer has been turned upside down.
        const auto tip = Object::Find("Pointer")->Part<engine::RectTransform>("Corner").WorldCorners();
        EXPECT_GT(tip[0].y, tip[2].y) << "the bubble is below the coins, so its pointer must point up";
        tap();
        ASSERT_TRUE(RunUntil([&] { return !is_shown(); }));
        // These frames give a second tool tip time to appear, in case the tap on Coins or Gems has
        // not only closed the first but also opened a new one.
        Loop::RunFrames(60);
        EXPECT_FALSE(is_shown());
    }
    EXPECT_TRUE(ToolTipManager::PermitInput());
}

// Taps are refused while a tool tip is opening, so that must always come to an end.
TEST_F(FrameTest, AToolTipAlwaysFinishesOpening) {
    ToolTipManager& tips = *ToolTipManager::Instance();
    const auto* place = Object::Find("Coins")->Get<engine::RectTransform>();
    // Tries all 81 combinations of pauses. The four digits of pace in base 3 are the frames to
    // wait after Show, Close, Show and Close. For example, 5 has the digits 2, 1, 0, 0, lowest
    // first: two frames after the first Show, one after the first Close, and then none.
    for (int pace = 0; pace < 3 * 3 * 3 * 3; ++pace) {
        for (int time = 0, frames = pace; time < 4; ++time, frames /= 3) {
            time % 2 ? tips.Close() : tips.Show("LOC_FERRY", place);
            Loop::RunFrames(frames % 3);
        }
        // However the previous calls have interrupted each other, this last Show must come to
        // rest. The message names the pace, from which the sequence can be repeated.
        tips.Show("LOC_FERRY", place);
        ASSERT_TRUE(RunUntil([&] { return !tips.IsTransitioning(); })) << pace;
    }
}

TEST_F(FrameTest, ANewBannerReplacesThePreviousOneAndDisappears) {
    const auto shown = [] { return IsShown("Root"); };
    InformationPopUp::ShowInfoPopUp("LOC_NEC_HEADER", "LOC_NEC_RT_BODY", InformationType::Negative);
    Loop::RunFrames(20);
    // The second banner comes while the first is still there, and has a shorter time of its own.
    // It must be visible after 10 frames and gone after 35, and the first must not come back when
    // it ends.
    InformationPopUp::ShowInfoPopUp("No such id", "LOC_NEC_RT_BODY", InformationType::Positive, true, 0.5f);
    EXPECT_TRUE(IsShown("Tick"));
    Loop::RunFrames(10);
    EXPECT_EQ(TextOf("Root"), "No such id");
    EXPECT_TRUE(shown());
    Loop::RunFrames(25);
    EXPECT_FALSE(shown());
}

TEST_F(FrameTest, ABannerDoesNotCoverTheBackButton) {
    Object* screen = engine::Copy(engine::Template::Load("ui/screen"));
    InformationPopUp::ShowInfoPopUp("LOC_NEC_HEADER", "LOC_NEC_RT_BODY", InformationType::Negative);
    Loop::RunFrames(20);
    ASSERT_TRUE(IsShown("Root"));
    const auto edges = [](const Object* object) { return object->Get<engine::RectTransform>()->WorldCorners(); };
    // Corner 2 is on the right and corner 0 on the left, so this compares the right edge of the
    // button with the left edge of the banner.
    EXPECT_LT(edges(screen->Child("Top/Back"))[2].x, edges(Object::Find("Root"))[0].x);
    screen->Destroy();
}

TEST_F(FrameTest, TheBarsShowCurrenciesAndLeadToOtherScreens) {
    EXPECT_EQ(TextOf("Coins"), "1,250");
    // The test changes the record itself and runs no frame before the check: the bar must follow
    // the record directly.
    DataLayer::Instance()->UserCurrencyData->SoftCurrency = 900;
    EXPECT_EQ(TextOf("Coins"), "900");

    NavBarView& bars = *NavBarView::Instance();
    EXPECT_EQ(bars.NavBarBottomOffset(), 168);
    EXPECT_FALSE(IsShown("Hub"));  // the town isn't open yet
    Press("Creatures");
    ASSERT_TRUE(
        RunUntil([] { return StateManager::IsState<State::MonsterCollection>() && !StateManager::IsChangingState(); }));
    const auto* room = engine::Copy(engine::Template::Load("ui/screen"))->GetInChildren<RoomForNavBar>();
    // The 30 is the distance that the template asks for, and 168 is the height of the bar. Without
    // the bar, just the 30 must remain, and the change must reach screens that already exist.
    EXPECT_EQ(room->GetRect()->OffsetMin().y, 30 + 168);
    bars.ShowNavBar(false);
    EXPECT_EQ(bars.NavBarBottomOffset(), 0);
    EXPECT_EQ(room->GetRect()->OffsetMin().y, 30);
    bars.ShowNavBar(true);
    PressEscape();
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>(); }));
}

// Templates can call these functions by name.
TEST_F(OpenFrameTest, EachFunctionOfTheBarsOpensItsScreen) {
    NavBarView& bars = *NavBarView::Instance();
    // Two of the functions lead to the same screen. The hatcheries stand between them, so that the
    // second one also has to change the screen.
    const std::pair<void (NavBarView::*)(), State::Type> ways[] = {{&NavBarView::ToIncubator, State::Incubation()},
                                                                   {&NavBarView::ToConversion, State::Conversion()},
                                                                   {&NavBarView::ToGacha, State::Gacha()},
                                                                   {&NavBarView::TapFactionToken, State::Conversion()},
                                                                   {&NavBarView::ToBooster, State::BoosterCollection()},
                                                                   {&NavBarView::ToQuest, State::Quest()},
                                                                   {&NavBarView::ToShop, State::Shop()},
                                                                   {&NavBarView::ToWorldMap, State::WorldMap()}};
    for (const auto& [go, screen] : ways) {
        (bars.*go)();
        EXPECT_TRUE(RunUntil([&] {
            return StateManager::CurrentState() == screen && !StateManager::IsChangingState();
        })) << screen.Name();
        // The label marks the tab of the current screen. All tabs are checked, since the one of
        // the previous screen must lose its label again.
        for (const NavBarButton* button : Object::FindAll<NavBarButton>())
            EXPECT_EQ(button->GetObject()->Child("Label")->ActiveSelf(), button->State == screen.Name())
                << "the tab " << button->State << " on the screen " << screen.Name();
    }
    bars.ShowNavBar(true);  // a map node does so when it has opened, even if the player has left by then
    EXPECT_EQ(bars.NavBarBottomOffset(), 0) << "this screen has no bar that would need room";
}

// Screens send the player to a battle through the map. The back button must skip the map in this case.
TEST_F(OpenFrameTest, BackLeadsToThePreviousScreensAndFinallyToTheMap) {
    // Each visit to a battle takes the next lower number. The numbers tell the visits apart, so
    // the expected text can say to which of them the back button returned.
    int battle = 6;
    const auto go = [&battle](State::Type screen) {
        MapManager& map = *MapManager::Instance();
        if (screen != State::BattleSelect()) {
            StateManager::ChangeState(screen);
        } else if (StateManager::IsState<State::Map>()) {
            // On the map, the battle is opened directly at its node. From elsewhere, the target
            // must be set before the map opens, because the map then goes on to the battle by
            // itself; the wait below is therefore for the battle's screen and not for the map.
            map.LoadedChapter()->OpenBattleSelectOnNode(--battle);
        } else {
            map.SetTargetNode(--battle, true);
            StateManager::ChangeState<State::Map>();
        }
        ASSERT_TRUE(
            RunUntil([&] { return StateManager::CurrentState() == screen && !StateManager::IsChangingState(); }));
        engine::Loop::RunFrames(5);
    };
    // The number of the battle is read only on the screen for battles, where one is pending.
    const auto place = [] {
        const std::string name(StateManager::CurrentState().Name());
        const auto pending = BattleSelectView::Instance()->PendingBattle;
        return StateManager::IsState<State::BattleSelect>() ? name + std::to_string(pending->PID) : name;
    };
    // In the second way, the battles have the numbers 4 and 3: back from 3 come Enhance, battle 4
    // and the map. In the third, the collection was opened again from the battle, and its first
    // visit must not be repeated. In the last, the trophies lead back to the arena, although
    // Enhance came just before them, and the arena then isn't visited a second time.
    const std::pair<std::vector<State::Type>, std::string> ways[] = {
        {{State::Enhance(), State::BattleSelect()}, "Enhance Map "},
        {{State::BattleSelect(), State::Enhance(), State::BattleSelect()}, "Enhance BattleSelect4 Map "},
        {{State::MonsterCollection(), State::BattleSelect(), State::MonsterCollection()},  // to change the team
         "BattleSelect2 Map "},
        {{State::PvPArena(), State::MonsterCollection(), State::Enhance(), State::TrophyRoad()},
         "PvPArena Enhance MonsterCollection Map "}};
    for (const auto& [there, back] : ways) {
        go(State::Map());
        ASSERT_TRUE(RunUntil([] { return MapManager::Instance()->IsCalm(); }));
        for (const State::Type screen : there) go(screen);
        std::string way;
        // The limit ends the test if the back button leads in a circle and never reaches the map.
        for (int step = 0; step < 12 && !StateManager::IsState<State::Map>(); ++step) {
            const State::Type before = StateManager::CurrentState();
            PressEscape();
            RunUntil([] { return !StateManager::IsChangingState(); });
            engine::Loop::RunFrames(5);
            // An Escape that leaves the screen as it is adds nothing, so the text lists real
            // changes only.
            if (StateManager::CurrentState() != before) way += place() + " ";
        }
        EXPECT_EQ(way, back);
    }
}

namespace {
// Refuses hasty taps, as in a window: see engine/ui/deliberate.h.
struct AsInWindow {
    // The destructor sets the time to 0 and not to its former value, as the other tests tap
    // without pauses. Two of these objects must not overlap: the first to end would switch off the
    // refusal for both.
    AsInWindow() { engine::Input::double_tap_time = 0.4; }
    ~AsInWindow() { engine::Input::double_tap_time = 0; }
};
}  // namespace

// Taps buttons that have only just appeared, and that cost something or start a battle.
TEST_F(OpenFrameTest, AButtonThatHasJustAppearedTakesNoPayment) {
    const AsInWindow as_in_window;
    const struct {
        State::Type screen;
        const char *opener, *appears;  // how the names of the two buttons begin
    } cases[] = {{State::Gacha(), "PanelButton_", "Single"},
                 {State::BattleSelect(), "Enhance", "RiseNow"},
                 {State::Shop(), "Price", "Confirm"},
                 {State::Map(), "", "Fight"}};
    const auto find = [](std::string_view name) {
        const std::vector<Object*> all = engine::Finger::Choices();
        const auto found = std::ranges::find_if(all, [&](Object* object) { return object->Name().starts_with(name); });
        return found == all.end() ? nullptr : *found;
    };
    // The finger must reach the button in either case. What differs is whether the press counts,
    // and this is known only after the frame that handles it.
    const auto counts = [&](const char* name) {
        EXPECT_TRUE(engine::Finger::Tap(find(name))) << name;
        Loop::Step();
        return engine::Input::PressCounts();
    };
    for (const auto& [screen, opener, appears] : cases) {
        if (StateManager::CurrentState() != screen) Open(screen);
        Loop::RunFrames(90);  // after this pause, the taps of the previous case have no effect
        // The last case has no opener: the screen for battles is entered by a change of state,
        // without a tap before it. Its button must refuse a hasty tap all the same.
        if (*opener)
            EXPECT_TRUE(counts(opener)) << opener;
        else
            StateManager::ChangeState<State::BattleSelect>();
        // Stops in the very frame in which the button can first be tapped. The tap that follows is
        // then as early as a player's could be.
        ASSERT_TRUE(RunUntil([&] { return find(appears); })) << appears;
        EXPECT_FALSE(counts(appears)) << appears;
    }
}

// A pop-up with a ClearOfFinger moves if its button for buying or confirming would be under the player's finger.
TEST_F(OpenFrameTest, APopUpThatMakesWayForTheFingerStaysOnTheScreen) {
    const AsInWindow as_in_window;
    const engine::Vec2 screen = engine::Device().screen_size;
    std::set<std::string> beyond, seen;
    const auto look = [&](engine::Popup& popup, engine::Vec2 finger) {
        engine::Input::Move(finger);
        Loop::Step();
        // Makes it look as if the finger had just tapped at this place. The pop-up opens right
        // after that, as if the tap had opened it, and has to avoid this position.
        engine::Input::NoteTapHandled();
        popup.GetObject()->SetActive(true);
        Loop::RunFrames(30);
        for (const auto* thing : popup.GetObject()->GetAllInChildren<engine::ClearOfFinger>()) {
            // In a scrolling list, a button may well lie beyond the edge, because the player can
            // scroll to it.
            if (thing->GetObject()->GetInParents<engine::ScrollView>()) continue;
            const engine::Rect area = thing->GetRect()->Area();
            // Only the vertical extent matters here: the lower and upper edges are converted to
            // pixels and compared with the height of the screen.
            const float low = thing->GetRect()->ScreenPoint({0, area.y}).y,
                        high = thing->GetRect()->ScreenPoint({0, area.Top()}).y;
            seen.insert(popup.Name());
            if (low < 0 || high > screen.y) beyond.insert(thing->GetObject()->Path());
        }
        popup.GetObject()->SetActive(false);
    };
    for (const State::Type place : State::Type::Tags()) {
        if (!OpensAnytime(place) || place.IsDisallowedAsPrevious()) continue;
        if (StateManager::CurrentState() != place) Open(place);
        // Hidden pop-ups are included, since most of them are closed at this time. The parent must
        // be active, or else SetActive could not make the pop-up visible. Each one is tried with
        // 51 positions of the finger: 17 heights, from 0.02 to 0.98 of the screen, at 3 distances
        // from the side.
        for (const auto& [state, root] : StateManager::Instance()->StateRootComponents)
            for (engine::Popup* popup : root->GetObject()->GetAllInChildren<engine::Popup>(true))
                if (popup->GetObject()->Parent()->ActiveInHierarchy() &&
                    !popup->GetObject()->GetAllInChildren<engine::ClearOfFinger>(true).empty())
                    for (float height = 0.02f; height < 1; height += 0.06f)
                        for (const float aside : {0.2f, 0.5f, 0.8f})
                            look(*popup, {screen.x * aside, screen.y * height});
    }
    // If no pop-up were found at all, the set of failures would be empty too. This makes sure that
    // the loop has really examined something.
    EXPECT_TRUE(seen.contains("Shelf"));
    EXPECT_EQ(beyond, std::set<std::string>());
}

TEST_F(OpenFrameTest, PopUpsAndOtherOverlaysCanUseAnotherCamera) {
    engine::Camera* eye = Object::Create("Eye")->Add<engine::Camera>();
    // Inactive canvases are included, because none of these overlays has to be open for its camera
    // to be changed.
    const auto expect_seen_by = [](const engine::Camera* camera) {
        const engine::Component* layers[] = {PopUpHandler::Instance(), ToolTipManager::Instance(),
                                             ServerWait::Instance(), ScreenTransition::Instance()};
        for (const engine::Component* layer : layers)
            EXPECT_EQ(layer->GetObject()->GetInChildren<engine::Canvas>(true)->WorldCamera(), camera)
                << layer->GetObject()->Name();
    };
    PopUps().SetCamera(eye);
    ToolTipManager::Instance()->SetCamera(eye);
    ServerWait::SetCamera(eye);
    ScreenTransition::Instance()->SetCamera(eye, 7);
    expect_seen_by(eye);
    PopUps().ResetCamera();
    ToolTipManager::Instance()->ResetCamera();
    ServerWait::ResetCamera();
    ScreenTransition::Instance()->ResetCamera();
    expect_seen_by(nullptr);
}

TEST_F(FrameTest, AnAnnouncementCoversTheScreenOnce) {
    UserData& user = *DataLayer::Instance()->UserGameData;
    FullScreenPopupSystem& news = *FullScreenPopupSystem::Instance();
    EXPECT_FALSE(news.CheckForPopup());
    // A new player has no announcement waiting. With battles 0 to 16 won, one is due.
    for (int battle = 0; battle <= 16; ++battle)
        user.SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Bronze);
    auto& notes = ReplyWith(MWriteGenericUserData::SMsg{});
    ASSERT_TRUE(news.CheckForPopup());
    EXPECT_TRUE(news.ShowPopup());
    ASSERT_TRUE(RunUntil([] { return IsShown("Page"); }));
    // Finger::Tap fails if something else lies over the button, so this proves that the page
    // covers the bars.
    for (const char* covered : {"Level", "Coins", "Gems", "Keys", "Menu"})
        EXPECT_FALSE(engine::Finger::Tap(covered)) << covered;
    EXPECT_EQ(notes.Requests.at(0).Key, "ferry_arrives");
    // The test records itself that the page has been seen, and from then on CheckForPopup must
    // find nothing new.
    user.GenericDataValues.Set("ferry_arrives", "seen");
    EXPECT_FALSE(news.CheckForPopup());
    PressEscape();
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    EXPECT_FALSE(IsShown("Page"));

    // The player can leave even if no announcement appears.
    Open<State::FullScreenPopup>();
    EXPECT_TRUE(IsShown("Lantern"));
    EXPECT_FALSE(IsShown("Page")) << "the previous announcement would cover the next one";
    Press("Leave");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));

    // An announcement that was left before it had loaded must not appear later.
    user.GenericDataValues.Set("ferry_arrives", "");
    ASSERT_TRUE(news.CheckForPopup());
    news.ShowPopup();
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::FullScreenPopup>(); }));
    // Calls the handler directly, before the page has had time to load, while the state itself
    // stays the same. When the page arrives, it belongs to a visit that is over, and entering
    // again must not show it.
    news.OnExitState(State::FullScreenPopup(), State::Map());
    RunUntilCalm();
    news.OnEnterState(State::FullScreenPopup(), State::Map());  // would show what has loaded meanwhile
    EXPECT_FALSE(IsShown("Page"));
}

TEST_F(FrameTest, AMessageBoxClosesAndCallsTheCallbackOfItsButton) {
    bool is_called = false;
    GenericPopupCanvas::Instance()->Show("Full", "To the brim.", "Sell", [&] { is_called = true; });
    Loop::RunFrames(3);
    EXPECT_FALSE(IsShown("Confirm"));
    Press("Action");
    EXPECT_TRUE(is_called);
    RunUntilCalm();
    EXPECT_FALSE(IsShown("Box"));
    int answers = 0;
    // The first callback belongs to Action and the second to Confirm. As they add 1 and 10, the
    // sum of 10 means that Confirm was called once and Action not at all.
    GenericPopupCanvas::Instance()->Show(
        "Full", "To the brim.", "Sell", "Keep", [&] { ++answers; }, [&] { answers += 10; });
    const auto look = [](const char* button) { return Object::Find(button)->Get<engine::Image>()->Sprite().Name(); };
    // The looks must differ at first. Otherwise the comparison after the change of colors would
    // succeed even if the setters did nothing.
    ASSERT_NE(look("Action"), look("Confirm"));
    GenericPopupCanvas::Instance()->SetActionButtonColor(eButtonColorType::Green);
    GenericPopupCanvas::Instance()->SetConfirmButtonColor(eButtonColorType::Green);
    EXPECT_EQ(look("Action"), look("Confirm"));
    Press("Confirm");
    EXPECT_EQ(answers, 10);
}

// Also takes pictures of what it opens: set PICTURES=/tmp in the environment, and GAME_LANGUAGE=German for long words.
TEST_F(FrameTest, EscapeClosesEverythingAboveAScreen) {
    // The first name is for the picture, and the second is an object that exists only while the
    // thing is open. It must have appeared before Escape is pressed, or its absence afterwards
    // would prove nothing.
    const auto look = [](const char* name, const std::string& shown, const std::function<void()>& open) {
        open();
        EXPECT_TRUE(RunUntil([&] { return Object::Find(shown); })) << name;
        Loop::RunFrames(4);
        TakePicture(name);
        PressEscape();
        EXPECT_TRUE(RunUntil([&] { return !Object::Find(shown); })) << name;
    };
    look("question", "Question", [] { Ask("LOC_NEC_RT_HEADER")->WhenAnswered(&PopUps(), {}); });
    look("question_with_price", "Question", [] {
        PopUps()
            .RequestPopUp(Kind::ShopPurchaseConfirmation, "LOC_NEC_HEADER", "LOC_FERRY", "12500",
                          ZXObjectType::SoftCurrency)
            ->WhenAnswered(&PopUps(), {});
    });
    look("not_enough_coins", "NECConvert", [] { PopUps().ShowNEC(ZXObjectType::SoftCurrency, 200); });
    look("not_enough_gems", "NECPremium", [] { PopUps().ShowNEC(ZXObjectType::HardCurrency, 200); });
    look("no_tickets", "NECTickets", [] { PopUps().ShowNECRaidTickets(); });
    ContentSeasonalEventData season;
    SeasonalEventSystem::Instance()->ActiveSeasonalEventData = &season;
    look("season", "NECSeason", [] { PopUps().ShowNECBoost(); });
    look("message_box", "Box", [] {
        GenericPopupCanvas::Instance()->Show(Localise("LOC_NEC_HEADER"), Localise("LOC_FERRY"),
                                             Localise("LOC_NEC_CANCEL"), Localise("LOC_GENERIC_UI_CONFIRM"), {}, {},
                                             eButtonColorType::Blue, eButtonColorType::Green);
    });
    look("tool_tip", "Corner", [] { Press("Keys"); });
    look("tool_tip_above", "Corner",
         [] { ToolTipManager::Instance()->Show("LOC_FERRY", Object::Find("Map")->Get<engine::RectTransform>()); });
    look("menu", "Settings", [] { Press("Face"); });
}

TEST_F(OpenFrameTest, EscapeClosesAToolTipAndLeavesTheScreenOpen) {
    Open<State::Shop>();
    RunUntilCalm();
    Press("Coins");
    ASSERT_TRUE(RunUntil([] { return ToolTipManager::Instance()->IsShowing; }));
    // The tool tip uses up this Escape, so the shop stays. With nothing above the screen, the next
    // one leaves it.
    PressEscape();
    RunUntilCalm();
    EXPECT_FALSE(ToolTipManager::Instance()->IsShowing);
    EXPECT_TRUE(StateManager::IsState<State::Shop>() && !StateManager::IsChangingState());
    PressEscape();
    EXPECT_TRUE(RunUntil([] { return !StateManager::IsState<State::Shop>(); }));
}

TEST_F(OpenFrameTest, TheWheelClosesAToolTipAndMovesTheList) {
    const AsInWindow as_in_window;
    Open<State::Shop>();
    RunUntilCalm();
    // Finds the list through something that lies in it, as the list is a parent of its goods.
    const auto* goods = Object::Find("FirstThree")->GetInParents<engine::ScrollView>();
    ASSERT_TRUE(goods);
    EXPECT_TRUE(engine::Finger::Tap("Coins"));
    ASSERT_TRUE(RunUntil([] { return ToolTipManager::Instance()->IsShowing; }));
    engine::Input::Wheel(engine::Device().screen_size * 0.5f, {0, -1});
    Loop::RunFrames(60);
    EXPECT_FALSE(ToolTipManager::Instance()->IsShowing) << "the tool tip must close, because its target has moved away";
    // The position is 1 at the top of the list, so a smaller value shows that the wheel has moved
    // it. The tool tip must not swallow the wheel as it swallows taps.
    EXPECT_LT(goods->NormalizedPosition().y, 0.99f);
}

TEST_F(FrameTest, BannersAndHintsEndWithTheirScreen) {
    InformationPopUp::ShowInfoPopUp("LOC_SIGN_IN_FAILED_HEADER", "LOC_SIGN_IN_FAILED_MSG", InformationType::Negative);
    Hint::Show("LOC_NEC_RT_BODY");
    Loop::RunFrames(12);
    EXPECT_EQ(TextOf("Line"), Localise("LOC_NEC_RT_BODY"));
    TakePicture("banner_and_hint");
    Open<State::MonsterCollection>();
    EXPECT_FALSE(IsShown("Line"));
    EXPECT_FALSE(IsShown("Root"));
}

TEST_F(FrameTest, TheBottomBarHasAButtonForEachOpenScreen) {
    UserData& user = *DataLayer::Instance()->UserGameData;
    // The ring shows the progress within the level: 64 of 100 points fill it to 0.64.
    user.rxp = 100;
    user.lvl = 7;
    user.xp = 64;
    for (int battle = 0; battle <= 5; ++battle)
        user.SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Bronze);
    // Screens that have no root in this game get an empty one, so that the bar counts them as
    // existing. Without this, the result would depend on which screens are present.
    for (const State::Type screen :
         {State::Type(State::Hub()), State::Type(State::Shop()), State::Type(State::PvPArena())})
        if (!StateManager::Instance()->GetRoot(screen))
            Object::Create("Screen")->Add<StateRootComponent>()->State = screen;
    Loop::RunFrames(2);
    Open<State::MonsterCollection>();
    std::string places;
    // Tabs that aren't open yet remain children of the bar but are inactive, so they must be left
    // out. The children are visited in their order, so the text also checks the arrangement.
    for (const Object* place : NavBarView::Instance()->GetObject()->Child("Bottom/Navigation/Places")->Children())
        if (place->ActiveSelf()) places += place->Name() + " ";
    EXPECT_EQ(places, "Hub Creatures Map ToArena Shop ");
    EXPECT_EQ(TextOf("Level"), "7");
    EXPECT_FLOAT_EQ(Object::Find("Ring")->Get<engine::Image>()->FillAmount(), 0.64f);
    TakePicture("bars");
}

TEST_F(FrameTest, TheStoneBarShowsTheStonesOfItsElement) {
    Object* object = Object::Create("Stones");
    auto* amount = object->Add<engine::Text>();
    // The bar is created inactive, so that it has its text and its element before it becomes
    // active for the first time.
    auto* bar = Object::CreateInactive("Bar")->Add<ManastoneBar>();
    bar->Amount = amount;
    bar->SetType(ElementType::Fire);
    bar->GetObject()->SetActive(true);
    UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    purse.AddSubCurrency<ContentManaStoneData>(ContentManaStoneData::GetManaStonePID(ElementType::Fire), 12);
    EXPECT_EQ(amount->Content(), "12");
    // The 12 must stay, since a type without stones doesn't replace the current one. For Water, of
    // which the player has none, the bar must show 0 and not keep the old number.
    bar->SetType(ElementType::Leader);  // ignored: there are no stones of this type
    EXPECT_EQ(amount->Content(), "12");
    bar->SetType(ElementType::Water);
    EXPECT_EQ(amount->Content(), "0");
}

TEST_F(FrameTest, SmallPopUpsShowTheVersionAndTheCosts) {
    // The version belongs to the device and would outlast this test, so the old one is kept and
    // put back. Of 1.4.2, the header shows just the first two numbers.
    const std::string version = std::exchange(engine::Device().app_version, "1.4.2");
    const auto make = [](const char* text) { return engine::Copy(engine::Template::Define("Panel", text)); };
    make(R"({ "WhatsNewPopup": { "Header": "Head" }, "children": [{ "name": "Head", "Text": {} }] })");
    Loop::Step();
    EXPECT_EQ(TextOf("Head"), "New in 1.4");
    engine::Device().app_version = version;

    // The template connects the fields of the pop-up with its children by name; "Odd/Count" is a
    // path to a child of a child.
    Object* question = make(R"({ "ConfirmationPopupLevelUp": {
        "Element": "Stones", "Wildcard": "Odd/Count", "Wildcards": "Odd", "SC": "Price" },
        "children": [{ "name": "Stones", "Text": {} }, { "name": "Price", "Text": {} },
                     { "name": "Odd", "children": [{ "name": "Count", "Text": {} }] }] })");
    question->Get<ConfirmationPopupLevelUp>()->SetExtraDetails(int(ElementType::Fire), 12, 40, 0, 3, 500, 1250);
    // The text shows the third argument before the second, 40 / 12.
    EXPECT_EQ(TextOf("Stones"), "40 / 12");
    EXPECT_FALSE(IsShown("Odd"));
}

TEST_F(FrameTest, AClickThatOnlyActivatesTheWindowAnswersNoQuestion) {
    PurchaseConfirmation* question = Ask("Really?");
    bool is_refused = false;
    question->WhenAnswered(&PopUps(), {}, [&] { is_refused = true; });
    Loop::RunFrames(60);
    // Plays the part of the window that becomes active again. A click beside the question would
    // normally refuse it, but the click that comes with this change was meant for the window, so
    // it must have no effect. Thirty frames later, the same click counts.
    question->Get<SystemButtonEventsHandler>()->OnFocus(true);
    Press("Beside");
    EXPECT_FALSE(is_refused);
    Loop::RunFrames(30);
    Press("Beside");
    EXPECT_TRUE(is_refused);
}

TEST_F(FrameTest, EscapeReachesNothingBelowAMessage) {
    engine::SetNetworkReachable(false);
    ASSERT_TRUE(RunUntil([] { return IsShown("Offline"); }));
    // The message about the network doesn't close on Escape, and must not pass the key on. The
    // check comes after the message has gone, because a question opened below it might have been
    // hidden until then.
    PressEscape();
    engine::SetNetworkReachable(true);
    ASSERT_TRUE(RunUntil([] { return !IsShown("Offline"); }));
    EXPECT_FALSE(IsShown("Leaving"));
    PressEscape();
    EXPECT_TRUE(IsShown("Leaving"));
}

// Brings an experienced player into a running battle. Each wait is needed: the quick battle can't
// be chosen before the map is ready for it, and the battle can't be paused from its first frame.
class BattlePauseTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        StartGame();
        Open<State::Map>();
        ASSERT_TRUE(RunUntil([] { return BattleSelectView::Instance()->CanQuickBattle(); }));
        BattleSelectView::Instance()->QuickBattleSelect(-1);
        ASSERT_TRUE(RunUntil(
            [] { return StateManager::IsState<State::Battle>() && CombatSystemBase::Instance()->CanPause(); }));
    }
};

TEST_F(BattlePauseTest, ReturnPausesABattleAndEscapeResumesIt) {
    const CombatSystemBase& battle = *CombatSystemBase::Instance();
    // The keys are pressed one after the other in the same battle. Return can pause but not
    // resume, so the second Return changes nothing, while Escape switches back and forth.
    for (const auto& [key, paused] : {std::pair(engine::Input::Key::Return, true),
                                      {engine::Input::Key::Return, true},
                                      {engine::Input::Key::Escape, false},
                                      {engine::Input::Key::Escape, true}}) {
        engine::Input::KeyDown(key);
        Loop::RunFrames(4);
        EXPECT_EQ(battle.Paused, paused);
    }
    EXPECT_FALSE(Object::Find("Leaving")) << "Escape must not ask whether to quit the game";
    EXPECT_FALSE(Object::Find("World")) << "the map's buttons must be hidden below the board";
}

TEST_F(BattlePauseTest, AClickThatOnlyActivatesTheWindowLeavesTheBattlePaused) {
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    // Losing the focus pauses the battle without a key. The first click after the return only
    // activates the window, so the battle must stay paused until a later one.
    battle.OnFocus(false);
    RunUntilCalm();
    battle.PauseScreen->Get<SystemButtonEventsHandler>()->OnFocus(true);
    Press("Beside");
    EXPECT_TRUE(battle.Paused);
    Loop::RunFrames(30);
    Press("Beside");
    EXPECT_FALSE(battle.Paused);
}
