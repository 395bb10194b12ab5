// How code loads assets from bundles, and releases them.
#include "content/bundles/bundle_loader.h"
#include "content/bundles/sprite_atlas_late_binder.h"
#include "content/loader/published_content.h"
#include "data/layer/data_layer.h"
#include "engine/base/log.h"
#include "game_test.h"
#include "start/priority_bundle_downloader.h"

using namespace game;
using engine::Object;
using enum AssetBundleLoadType;

namespace {

// Tests load assets by path through `DataLoader` and hand them back with `Return`. Each successful
// load counts as one user of the asset, and the bundle closes when none of its assets is in use.
class BundledAssetsTest : public EngineTest {
protected:
    static engine::Ref<Object> LoadTemplate(const std::string& path, const std::string& bundle) {
        // An asset that doesn't exist gives an empty reference, so a failed load can be tested
        // like a null pointer.
        return Wait(DataLoader::LoadAsync<Object>(path, bundle, Cached));
    }
    static void Return(const std::string& path, bool destroy = true) {
        // With `destroy` set to false, the bundle's template survives its return, and references
        // to it stay valid.
        DataLoader::ReturnAsset(path, true, destroy, false);
    }
    // Files of a bundle appear in the package while the bundle is open, so one known file is
    // enough to tell.
    static bool IsOpen(const std::string& file) { return engine::Package().Exists(file); }

    PublishedContent content;
    engine::LogCapture log;
};

}  // namespace

TEST_F(BundledAssetsTest, TemplateStaysUntilAllCallersReturnIt) {
    content.AddBundle("test_zoo", {{"templates/test_bear.json", R"({"name": "Bear"})"},
                                   {"templates/test_wolf.json", R"({"name": "Wolf"})"},
                                   {"scenes/test_yard.json", R"([{"name": "Gate"}])"}});
    content.Start();
    const engine::Ref<Object> bear = LoadTemplate("test_bear", "test_zoo");
    ASSERT_TRUE(bear);
    // The copy is an object of its own. It must outlive the template, which is destroyed by the
    // last return.
    const engine::Ref<Object> copy = engine::Copy(bear);
    // The other spelling leads to the same bundle. Returning the wolf must not close it, because
    // the bear is still in use.
    LoadTemplate("test_wolf", "Test_Zoo_Bundle");
    Return("test_wolf");
    EXPECT_TRUE(bear);
    LoadTemplate("test_bear", "test_zoo");
    Return("test_bear");
    EXPECT_TRUE(bear) << "only one of two callers has returned it";
    // This load fails while the bear has one user left. If it counted as a use, the bundle would
    // stay open after the next return.
    EXPECT_FALSE(LoadTemplate("test_fox", "test_zoo"));
    Return("test_bear");
    EXPECT_FALSE(bear);
    EXPECT_TRUE(copy);
    EXPECT_FALSE(IsOpen("templates/test_bear.json")) << "a missing asset doesn't keep its bundle open";

    // Only the two templates match the requested type; the scene in the bundle isn't an object
    // template. Assets loaded together are returned together, under the name of the bundle.
    EXPECT_EQ(Wait(DataLoader::LoadAsyncAllAssets<Object>("test_zoo", Cached)).size(), 2u);
    EXPECT_TRUE(IsOpen("templates/test_bear.json"));
    Return("test_zoo");
    EXPECT_FALSE(IsOpen("templates/test_bear.json"));

    const engine::Ref<Object> wolf = LoadTemplate("test_wolf", "test_zoo");
    Return("test_wolf", false);
    EXPECT_TRUE(wolf);

    engine::Scene* yard = Wait(DataLoader::LoadSceneAsync("test_yard", "test_zoo", Cached));
    EXPECT_TRUE(Object::Find("Gate"));
    Wait(engine::Scene::Unload(yard));
    // A missing scene throws, unlike a missing template, which gives an empty reference.
    EXPECT_THROW(Wait(DataLoader::LoadSceneAsync("test_park", "test_zoo", Cached)), std::runtime_error);

    // Templates that come with the game need no bundle.
    EXPECT_TRUE(LoadTemplate("ui/button", "ui/button"));
    EXPECT_FALSE(LoadTemplate("ui/bear", "ui/bear"));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

TEST_F(BundledAssetsTest, PartsOfAssetsCanBeLoaded) {
    content.AddBundle("test_zoo", {{"templates/test_bear.json", R"({"name": "Bear", "children": [{"Slider": {}}]})"},
                                   {"atlases/test_icons.json", R"({"bee": "emoji:🐝", "ant": "emoji:🐜"})"}});
    content.Start();
    // The bee comes before the ant in the file, so the sprite is chosen by its place there and not
    // by the alphabet.
    const engine::Sprite bee =
        Wait(DataLoader::LoadAsyncSubAssets<engine::SpriteAtlas, engine::Sprite>("test_icons", "", "test_zoo", Cached));
    EXPECT_EQ(bee.Name(), "emoji:🐝");
    // The slider sits on a child of the bear, so the search has to go below the root object.
    const auto slider =
        Wait(DataLoader::LoadAsyncSubAssets<Object, engine::Slider>("test_bear", "", "test_zoo", Cached));
    EXPECT_TRUE(slider);
    // Both assets come from the same bundle but are returned separately. The slider belongs to the
    // bear's template and goes away with it, not with the atlas.
    Return("test_icons");
    EXPECT_TRUE(slider);
    Return("test_bear");
    EXPECT_FALSE(slider);
}

TEST_F(BundledAssetsTest, DamagedAssetsAreSkipped) {
    content.AddBundle("test_zoo",
                      {{"templates/test_bear.json", "no JSON"}, {"templates/test_wolf.json", R"({"name": "Wolf"})"}});
    content.Start();
    // A file that can't be parsed acts like a missing asset, and must not keep the other assets of
    // its bundle from loading.
    EXPECT_FALSE(LoadTemplate("test_bear", "test_zoo"));
    const auto all = Wait(DataLoader::LoadAsyncAllAssets<Object>("test_zoo", Cached));
    ASSERT_EQ(all.size(), 1u);
    EXPECT_EQ(all[0]->Name(), "Wolf");
}

TEST_F(BundledAssetsTest, SpritesWaitForTheirAtlasWhichStaysWhileItHasUsers) {
    content.AddBundle("test_atlas", {{"atlases/test_atlas.json", R"({"bee": "emoji:🐝"})"}});
    SpriteAtlasLateBinder& atlases = *SpriteAtlasLateBinder::Instance();
    // The sprite is requested before its atlas is there. It stays unset until then and becomes
    // valid without another lookup.
    const engine::Sprite bee = engine::FindSprite("test_atlas/bee");
    // `content.Start()` isn't called in this test, so the request has to wait until `Initialise`
    // has loaded the list of bundles.
    const engine::Async<void> early = atlases.ForceLoadAtlasAsync("test_atlas");
    engine::Loop::RunFrames(5);
    EXPECT_FALSE(early.IsDone()) << "the list of bundles isn't loaded yet";
    Wait(DataLoader::Instance()->Initialise());
    // This is the second request for the atlas, so it has two users now and needs two unloads
    // before its bundle closes.
    Wait(atlases.ForceLoadAtlasAsync("test_atlas"));
    EXPECT_EQ(atlases.GetAtlas("test_atlas")->Get("bee").Name(), "emoji:🐝");
    EXPECT_TRUE(bee);

    atlases.ForceUnloadAtlas("test_atlas");
    EXPECT_TRUE(IsOpen("atlases/test_atlas.json"));
    atlases.ForceUnloadAtlas("test_atlas");
    EXPECT_EQ(atlases.GetAtlas("test_atlas"), nullptr);
    EXPECT_FALSE(IsOpen("atlases/test_atlas.json"));

    Wait(atlases.ForceLoadAtlasAsync("test_atlas"));
    // `CleanUp` releases the atlas although nobody has called `ForceUnloadAtlas` for this last
    // load.
    atlases.CleanUp();
    EXPECT_FALSE(IsOpen("atlases/test_atlas.json"));
    // An unknown atlas must not block the caller, and must not leave a reference behind.
    Wait(atlases.ForceLoadAtlasAsync("no_such_atlas"));
    EXPECT_EQ(atlases.RefCount("no_such_atlas"), 0);
    // Names become lower case and get the suffix "_atlas", unless they have it already.
    EXPECT_EQ(SpriteAtlasLateBinder::StandardiseBundleName("ChestIcons"), "chesticons_atlas");
    EXPECT_EQ(SpriteAtlasLateBinder::StandardiseBundleName("chest_atlas"), "chest_atlas");
}

TEST_F(BundledAssetsTest, BundlesForThePlayersPartOfTheMapArePreloaded) {
    for (const char* bundle : {"test_all", "test_third", "test_fourth", "test_later"})
        content.AddBundle(bundle, {{"notes/test.txt", bundle}});
    // The groups aren't in the order in which they are needed, so the downloader has to go by
    // their names. In part 3 it needs "Sub_3" and "Common", which makes three bundles with the
    // unknown one.
    content.AddText("config/priority_bundles.json", R"({"DataList": [{"Group": "Sub_3", "Bundles": "test_third"},
        {"Group": "Background", "Bundles": "test_later"}, {"Group": "Sub_4", "Bundles": "test_fourth"}, {"Group": "Common", "Bundles": "test_all,test_unknown"}]})");
    content.Start();
    SignIn();
    Object* object = engine::Copy(engine::Template::Define("test_downloader", R"({
        "PriorityBundleDownloader": {"LoadingUIRoot": "Bar", "LoadingBar": "Bar"},
        "children": [{"name": "Bar", "active": false, "Slider": {}}]})"));
    auto* downloader = object->Get<PriorityBundleDownloader>();
    const engine::Slider& bar = *object->Child("Bar")->Get<engine::Slider>();
    const auto files = [] { return engine::PlayerData().List("bundles").size(); };

    Wait(downloader->RunPriorityBundleLoading(true));
    EXPECT_EQ(files(), 0u) << "the player isn't in any part of the map yet";
    DataLayer::Instance()->UserGameData->CurrentSubchapterIndex = 3;
    // The loading isn't awaited at once, because the bar is active only while it runs.
    const engine::Async<void> loading = downloader->RunPriorityBundleLoading(true);
    WaitUntil([&] { return object->Child("Bar")->ActiveSelf(); });
    Wait(loading);
    EXPECT_FALSE(object->Child("Bar")->ActiveSelf());
    // These are test_third and test_all. The bundle for part 4 and the one for the background must
    // not be loaded yet.
    EXPECT_EQ(files(), 2u);
    EXPECT_FLOAT_EQ(bar.Value(), 2.f / 3) << "one of the three bundles doesn't exist";
    downloader->UpdateProgress(1, 4, 1, 2);
    // One of four bundles is done, and one of two downloads counts as half a bundle: (1 + 1 / 2) /
    // 4 = 0.375.
    EXPECT_FLOAT_EQ(bar.Value(), 0.375f);
    downloader->RunBackgroundBundleLoading();
    WaitUntil([&] { return files() == 3; });

    content.AddText("config/priority_bundles.json", "no list");
    content.Start();
    SignIn().CurrentSubchapterIndex = 3;
    // The list can't be parsed, and this downloader has no loading bar either. The call still has
    // to finish.
    Wait(engine::Object::Create("Downloader")->Add<PriorityBundleDownloader>()->RunPriorityBundleLoading(true));
    EXPECT_FALSE(log.Has("The game has to close")) << "bundles can still be loaded on demand";
}
