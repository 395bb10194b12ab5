/*
 * Drives an asset streamer that keeps a window of objects loaded around a current position in an
 * ordered list. The fixture publishes ten bundles with one template each, and `Stream` builds a
 * streamer whose requests point at them. After each move, `Shown` waits for the loads to settle
 * and returns the digits of the objects in the scene. It also compares the number of open bundles
 * with the number of objects, so a leaked bundle fails a test even when the visible objects are
 * right. The later tests cover looping, missing assets and scenes.
 */
#include "content/bundles/asset_streamer.h"

#include "content/loader/published_content.h"

using namespace game;
using engine::Object;

class AssetStreamerTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        for (int i = 0; i < 10; ++i) {
            const std::string name = "test_" + std::to_string(i);
            content.AddBundle(name, {{"templates/" + name + ".json", R"({"name": ")" + std::to_string(i) + "\"}"}});
        }
        content.Start();
    }

    AssetStreamer& Stream(int count, int start, int window, bool looped) {
        auto* streamer = Object::Create("Streamer")->Add<AssetStreamer>();
        // Requests are added from the highest index down, so the expected windows come out right
        // only if the streamer sorts by `Index` instead of keeping the order of the calls.
        for (int i = count - 1; i >= 0; --i) {
            const std::string name = "test_" + std::to_string(i);
            streamer->AddStreamingRequest({.Index = i,
                                           .AssetPath = name,
                                           .BundleName = name,
                                           .LocalPosition = {float(i), 0, 0},
                                           .RequestStartedEvent = [this, i](auto&) { started += std::to_string(i); }});
        }
        streamer->StartingIndex = start;
        streamer->WindowSize = window;
        Initialise(*streamer, looped);
        return *streamer;
    }
    static void Initialise(AssetStreamer& streamer, bool looped) {
        streamer.Start(streamer.Initialise(looped));
        WaitUntil([&] { return streamer.IsInitialised; });
    }
    // Waits for all loads, and returns which objects are in the scene. Each should have one open bundle.
    static std::string Shown(const AssetStreamer& streamer) {
        // A request counts as settled when its asset is there or when it isn't in use, so requests
        // outside the window don't hold up the wait.
        WaitUntil([&] {
            return std::ranges::all_of(streamer.OrderedStreamRequests(), [](const auto& request) {
                return request->IsAssetStreamed || !request->StreamingRequestInUse();
            });
        });
        // A request that is no longer in use already passes the wait above, so these frames give
        // its object and bundle time to go.
        engine::Loop::RunFrames(3);
        std::string shown;
        for (int i = 0; i < 10; ++i)
            if (Object::Find(std::to_string(i))) shown += std::to_string(i);
        // Every test bundle has one template, so the number of matching files is the number of
        // open bundles.
        size_t bundles = 0;
        for (const std::string& file : engine::Package().List("templates"))
            bundles += file.starts_with("templates/test_");
        EXPECT_EQ(bundles, shown.size());
        return shown;
    }

    PublishedContent content;
    std::string started;
};

TEST_F(AssetStreamerTest, OnlyObjectsInTheWindowStayLoaded) {
    // A window of 2 reaches two places to each side. At position 0 that is 0 to 2, at 1 it is 0 to
    // 3, and at 3 it is 1 to 5.
    AssetStreamer& streamer = Stream(10, 0, 2, false);
    EXPECT_EQ(Shown(streamer), "012");
    EXPECT_EQ(Object::Find("2")->LocalPosition().x, 2);
    streamer.MoveUpOrderedList();
    EXPECT_EQ(Shown(streamer), "0123");
    streamer.MoveUpOrderedList();
    streamer.MoveUpOrderedList();
    EXPECT_EQ(Shown(streamer), "12345");
    for (int step = 0; step < 6; ++step) streamer.MoveUpOrderedList();
    EXPECT_EQ(Shown(streamer), "789");
    // Nothing waits between these nine steps from position 9 back to 0, so the window passes over
    // objects whose loads are still running.
    for (int step = 0; step < 9; ++step) streamer.MoveDownOrderedList();
    EXPECT_EQ(Shown(streamer), "012") << "objects that left the window while they were loading are deleted, too";

    started.clear();
    streamer.StartingIndex = 5;
    Initialise(streamer, false);
    // The starting object is requested first, then the lower neighbours going outwards (4, 3),
    // then the upper ones (6, 7).
    EXPECT_EQ(started, "54367");
    streamer.Start(streamer.CleanUpStreamer());
    EXPECT_EQ(Shown(streamer), "");
    streamer.GetObject()->Destroy();
}

TEST_F(AssetStreamerTest, LoopedWindowWrapsAround) {
    AssetStreamer& streamer = Stream(5, 0, 1, true);
    // With five objects, the lower neighbour of 0 is 4. `started` shows the order of the requests,
    // while `Shown` sorts by digit.
    EXPECT_EQ(started, "041");
    EXPECT_EQ(Shown(streamer), "014");
    streamer.MoveUpOrderedListLooped();
    EXPECT_EQ(Shown(streamer), "012");
    // From position 1, three steps down lead over 0 and 4 to 3, whose window is 2 to 4.
    for (int step = 0; step < 3; ++step) streamer.MoveDownOrderedListLooped();
    EXPECT_EQ(Shown(streamer), "234");
    streamer.GetObject()->Destroy();
    engine::Loop::RunFrames(2);
    EXPECT_EQ(Object::Find("3"), nullptr);
}

TEST_F(AssetStreamerTest, ShortLoopStaysLoadedAsAWhole) {
    // A window of 1 spans three places, which is the whole loop. With each step, the object that
    // leaves at one end is the same one that enters at the other, so it must not be unloaded.
    AssetStreamer& streamer = Stream(3, 0, 1, true);
    for (int step = 0; step < 4; ++step) {
        streamer.MoveUpOrderedListLooped();
        EXPECT_EQ(Shown(streamer), "012");
    }
    for (int step = 0; step < 4; ++step) {
        streamer.MoveDownOrderedListLooped();
        EXPECT_EQ(Shown(streamer), "012");
    }
    streamer.GetObject()->Destroy();
}

TEST_F(AssetStreamerTest, MissingAssetsDontBlockInitialisation) {
    auto* streamer = Object::Create("Streamer")->Add<AssetStreamer>();
    int deleted = 0;
    // This bundle exists but lacks the asset. `Shown` later expects one open bundle, so test_1
    // must have been closed again after the failed lookup.
    const auto missing = streamer->AddStreamingRequest({.AssetPath = "nothing", .BundleName = "test_1"});
    const auto other = streamer->AddStreamingRequest(
        {.Index = 1, .AssetPath = "test_2", .BundleName = "test_2", .RequestDeletedEvent = [&](auto&) { ++deleted; }});
    streamer->AddStreamingRequest({.Index = 2, .AssetPath = "nowhere", .IsScene = true});
    Initialise(*streamer, false);
    EXPECT_EQ(Shown(*streamer), "2");
    // Replacing an asset with a missing one removes the old object and its bundle, but keeps the
    // request and doesn't raise `RequestDeletedEvent`: the count is 1 after the deletion below.
    Wait(other->ReplaceAssetAsync("nothing", true));
    EXPECT_EQ(Shown(*streamer), "");
    other->DeleteRequest();
    EXPECT_EQ(deleted, 1);
    EXPECT_EQ(streamer->OrderedStreamRequests().size(), 2u);
}

TEST_F(AssetStreamerTest, ScenesCanBeStreamedLikeTemplates) {
    // The source returns whether it knows the name, so other scene names still count as unknown.
    engine::Scene::AddSource([](std::string_view name, engine::Scene& scene) {
        if (name == "streamed") Object::Create("Valley", scene);
        return name == "streamed";
    });
    auto* streamer = Object::Create("Streamer")->Add<AssetStreamer>();
    const auto request =
        streamer->AddStreamingRequest({.AssetPath = "streamed", .IsScene = true, .LocalPosition = {3, 0, 0}});
    Initialise(*streamer, false);
    ASSERT_TRUE(request->InstantiatedObject);
    EXPECT_EQ(request->InstantiatedObject->LocalPosition().x, 3);
    Wait(request->DeleteObjectAsync());
    EXPECT_EQ(engine::Scene::Find("streamed"), nullptr);
    EXPECT_FALSE(request->StreamingRequestInUse());

    // The window moves away while the scene is loading, and comes back before it is there.
    request->BundleName = "test_0";
    // None of these calls is awaited, so the deletion and the second load both overlap with the
    // first load.
    request->StreamAsync();
    request->DeleteObjectAsync();
    request->StreamAsync();
    WaitUntil([&] { return request->IsAssetStreamed; });
    // If the overtaken deletion still took effect late, the object would vanish during these
    // frames.
    engine::Loop::RunFrames(9);
    EXPECT_TRUE(request->InstantiatedObject);
    Wait(request->DeleteObjectAsync());
    // The scene's object has no digit as its name, so an open test_0 would make the bundle count
    // differ from the empty result.
    EXPECT_EQ(Shown(*streamer), "") << "its bundle must be released, too";
}
