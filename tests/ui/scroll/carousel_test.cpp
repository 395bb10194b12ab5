// Scroll views with pages: how they stop, turn by themselves, and show the current page.
#include "ui/scroll/carousel_scroll_rect.h"

#include "engine/scene/template.h"
#include "engine/ui/input.h"
#include "engine/ui/ui_test.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "ui/scroll/scroll_index_dots.h"

using namespace game;
namespace Loop = engine::Loop;
namespace Input = engine::Input;
using engine::Object;
using engine::Vec2;

// Plays the server for the clock: it answers a time request at once, with a time that is a fixed
// distance ahead of the local clock.
struct TimeServer final : ListenerHandlerComponent<IMessageHandler<MTime, MsgSender::Client>> {
    engine::Routine Handle(MTime::CMsg) override {
        Dispatcher::Send(MTime::SMsg{.CurrentTime = engine::Clock::RealNow() + 6e10});
        co_return;
    }
};

class CarouselTest : public UiTest {
protected:
    void SetUp() override {
        UiTest::SetUp();
        // The server must listen before the clock starts, because Initialise asks for the time and
        // needs someone to answer.
        Object::Create("Server")->Add<TimeServer>();
        auto* clock = TimerManager::InternalManager::Instance();
        clock->Start(clock->Initialise());
    }

    // Creates a scroll view with a width of 600 units, and pages of the same width.
    template <class T>
    T* Show(const std::string& kind, int pages, const std::string& more = "") {
        std::string children;
        for (int i = 0; i < pages; ++i)
            children += std::string(i ? "," : "") + R"({"name": "Page", "rect": {"size": [600, 400]}, "Graphic": {}})";
        // `kind` is the key of the component in the template and must name the type T, or the
        // lookup below finds nothing. The page count in the template's name keeps lists of
        // different lengths apart.
        engine::Template::Define("test/" + kind + std::to_string(pages), R"({
            "name": "Pages", "rect": {"size": [600, 400]}, "Graphic": {},
            "ScrollView": {"content": "Content", "vertical": false}, ")" + kind +
                                                                             R"(": {)" + more + R"(},
            "children": [{"name": "Content", "rect": "LeftEdge",
                          "GridLayoutGroup": {"cell_size": [600, 400], "constraint": "Rows", "constraint_count": 1},
                          "children": [)" + children + "]}]}");
        Object* made = engine::Copy(engine::Template::Load("test/" + kind + std::to_string(pages)), canvas);
        content = engine::RectTransform::Of(made->Child("Content"));
        auto* scroll = made->Get<T>();
        // Each page change adds one digit, so "120" means that pages 1, 2 and 0 were reached in
        // this order. This stays readable only with fewer than ten pages.
        scroll->OnChildIndexChanged.Add(&owner, [this](int index) { turned_to += std::to_string(index); });
        Loop::RunFrames(4);
        return scroll;
    }
    // Drags from the centre to the left. With `is_swipe`, lifts the finger while it is still moving.
    void Drag(float way, bool is_swipe) {
        const Vec2 from{540, 960};
        Input::Press(from);
        Loop::Step();
        for (int i = 1; i <= 10; ++i) {
            Input::Move(from + Vec2{-way * float(i) / 10, 0});
            Loop::Step();
        }
        // Holding the finger still lets the measured speed die down, so that the release counts as
        // a plain drag and only the distance decides.
        if (!is_swipe) Loop::RunFrames(40);
        Input::Release(from + Vec2{-way, 0});
        Loop::Step();
    }
    // The content moves left as the pages advance, so its sign is turned round: page 2 is at 2 *
    // 600 = 1200.
    float Offset() const { return -content->AnchoredPosition().x; }

    engine::SubscriptionOwner owner;
    engine::RectTransform* content = nullptr;
    std::string turned_to;
};

TEST_F(CarouselTest, ADragEndsOnAWholePage) {
    auto* pages = Show<SelfCenteringScrollRect>("SelfCenteringScrollRect", 4, R"("SwipeThreshold": 800)");
    Drag(150, false);  // a quarter of a page isn't enough
    Loop::RunFrames(60);
    EXPECT_NEAR(Offset(), 0, 1);
    // 400 of 600 units is more than half a page, so the view goes on to page 1 instead of falling
    // back.
    Drag(400, false);
    Loop::RunFrames(60);
    EXPECT_NEAR(Offset(), 600, 1);
    Drag(500, true);  // a swipe moves on by one page only, however fast it is
    Loop::RunFrames(60);
    EXPECT_NEAR(Offset(), 1200, 1);
    EXPECT_EQ(pages->ChildIndex(), 2);
    EXPECT_EQ(turned_to, "12");

    // There are only pages 0 to 3. A request for page 9 must do no harm, and the next call must
    // still work, at once and without a frame: 3 * 600 = 1800.
    pages->ScrollToElement(9, true);
    pages->ScrollToElement(3, true);
    EXPECT_NEAR(Offset(), 1800, 1);
    pages->ScrollToElement(0, false);
    Loop::RunFrames(60);
    EXPECT_NEAR(Offset(), 0, 1);
    Input::Wheel({540, 960}, {0, -1});
    Loop::RunFrames(60);
    EXPECT_NEAR(Offset(), 600, 1);
}

TEST_F(CarouselTest, PagesTurnByThemselvesUnlessThePlayerTurnsThem) {
    auto* pages = Show<CarouselScrollRect>("CarouselScrollRect", 3, R"("Interval": 2, "LerpDuration": 0.3)");
    // The test loop runs 30 frames per second, so 6.5 seconds are 195 frames.
    const auto wait = [](double seconds) { Loop::RunFrames(int(seconds * 30)); };
    wait(3);
    EXPECT_EQ(turned_to, "") << "StartCarousel() hasn't been called yet";
    pages->StartCarousel();
    // With an interval of 2 seconds, the pages turn at about 2, 4 and 6 seconds. After the last of
    // three pages comes the first again.
    wait(6.5);
    EXPECT_EQ(turned_to, "120");

    pages->PauseTimer();
    wait(3);
    pages->ResumeTimer();
    wait(3);
    EXPECT_EQ(turned_to, "120") << "the page's time ran out during the pause, so it stays";
    pages->ResetTimer();
    wait(2.2);
    EXPECT_EQ(turned_to, "1201");

    Input::Press({540, 960});
    Loop::Step();
    // The finger stays down for longer than the interval, and no page may turn under it.
    Input::Move({300, 960});
    wait(3);
    EXPECT_EQ(turned_to, "1201");
    Input::Release({300, 960});
    wait(1.5);
    // The release may turn a page itself, so only changes after this point are counted. It lies
    // 1.5 seconds after the release, before the interval is over; one second later, exactly one
    // turn must have followed.
    const std::string before = turned_to;
    wait(1);
    EXPECT_EQ(turned_to.size(), before.size() + 1);

    wait(1);
    // The wheel turns forward on the first page and back on the others, so there is always a page
    // to go to.
    Input::Wheel({540, 960}, {0, pages->ChildIndex() == 0 ? -1.0f : 1.0f});
    Loop::Step();
    const int chosen = pages->ChildIndex();
    // The page's time was already partly used up before the wheel moved. Without a fresh start of
    // the timer, the automatic turn would fall into this second.
    wait(1);
    EXPECT_EQ(pages->ChildIndex(), chosen) << "a page that the player has turned to must stay for its full time";
    wait(1.5);
    EXPECT_NE(pages->ChildIndex(), chosen);

    pages->GetObject()->SetActive(false);
    wait(3);
    pages->GetObject()->SetActive(true);
    // One second is less than the interval, so the first page can't have been left yet.
    wait(1);
    EXPECT_EQ(pages->ChildIndex(), 0) << "a carousel that is shown again starts with its first page";
    EXPECT_NEAR(Offset(), 0, 1);
}

TEST_F(CarouselTest, TheDotOfTheCurrentPageIsLit) {
    engine::Template::Define("test/dot", R"({"ScrollIndexDot": {"Selected": "On", "Deselected": "Off"},
                                             "children": [{"name": "On"}, {"name": "Off"}]})");
    auto* pages = Show<SelfCenteringScrollRect>("SelfCenteringScrollRect", 3);
    engine::Template::Define("test/dots",
                             R"({"ScrollIndexDotsController": {"DotRoot": ".", "DotPrefab": "template:test/dot"}})");
    auto* dots = engine::Copy(engine::Template::Load("test/dots"), canvas)->Get<ScrollIndexDotsController>();
    dots->Source = pages;
    // Draws the dots as text, one character each: "..o" means three dots with the last one lit.
    const auto lit = [&] {
        std::string lit;
        for (const Object* dot : dots->GetObject()->Children()) lit += dot->Child("On")->ActiveSelf() ? "o" : ".";
        return lit;
    };
    Loop::Step();
    pages->SetChildIndex(2);
    dots->OnChildrenChanged(3, false);
    EXPECT_EQ(lit(), "..o");
    // Nothing rebuilds the dots here, so they must follow the change of page by themselves.
    pages->SetChildIndex(0);
    EXPECT_EQ(lit(), "o..");
    // A single page gets no dot unless the second argument asks for one.
    dots->OnChildrenChanged(1, false);
    EXPECT_EQ(lit(), "");
    dots->OnChildrenChanged(1, true);
    EXPECT_EQ(lit(), "o");
}
