/*
 * Checks what a screen brings along besides its systems: the content made from a template, sprite
 * atlases and cameras, all tied to a StateRootComponent. The fixture provides a "shop" template
 * and a bundle with empty atlases in a temporary folder, and AddRoot creates a root with two
 * cameras. The tests then change states and look at the root's ContentObject, at the number of
 * users of an atlas, or at the cameras that are switched on.
 */
#include "content/bundles/bundle_loader.h"
#include "content/bundles/sprite_atlas_late_binder.h"
#include "content/types/states.h"
#include "engine/base/log.h"
#include "engine/platform/temporary_data.h"
#include "engine/scene/template.h"
#include "navigation/state_components.h"
#include "navigation/state_root_component.h"
#include "state_test.h"

namespace {

// Part of the shop's content. It hears of state changes even while its object is inactive, and
// counts in shown how often it has been enabled.
class StallContent final : public StateContentComponent<IStateHandler<State::Shop>> {
public:
    void OnEnable() override { ++shown; }
    void OnEnterState(State::Shop, State::Type) override { Tell("the content hears it"); }
    int shown = 0;
    DESCRIBE(StallContent, base(engine::Component), base(StateCameras))
};
REGISTER(StallContent)

class StateContentTest : public StateTest {
protected:
    void SetUp() override {
        StateTest::SetUp();
        // The key "StallContent" is the name under which the class above is registered, so loading
        // the template creates that component.
        engine::Template::Define("shop", R"({ "name": "Shop", "StallContent": {} })");
        // The files have to exist before the folder is opened as a bundle.
        for (const char* atlas : {"common", "shop", "shop_ui_atlas", "chest"})
            ASSERT_TRUE(engine::PlayerData().Write("assets/atlases/" + std::string(atlas) + ".json", "{}"));
        assets_ = engine::Bundle::Open(engine::PlayerData().PathOf("assets"));
        BundleLoader::Instance()->Initialised = true;
    }

    template <class S>
    StateRootComponent* AddRoot(const std::string& path = {}, int fps = 30) {
        Object* object = Object::Create(Screen<S>::Name() + " root");
        auto* root = object->Add<StateRootComponent>();
        root->State = S();
        root->ContentPrefabPath = path;
        root->FPS = fps;
        root->UICamera = Object::Create("UI camera", object)->Add<engine::Camera>();
        root->SceneCamera = Object::Create("Scene camera", object)->Add<engine::Camera>();
        Step();  // the root registers in its first frame
        return root;
    }
    static int Users(const char* atlas) { return SpriteAtlasLateBinder::Instance()->RefCount(atlas); }

private:
    // Members are destroyed in reverse order, so the bundle is let go before the temporary folder.
    engine::TemporaryData folder_;
    std::shared_ptr<engine::Bundle> assets_;
};

}  // namespace

TEST_F(StateContentTest, ContentIsLoadedButInactiveUntilItsSystemShowsIt) {
    Add<State::Map>();
    Add<State::Shop>();
    StateRootComponent* root = AddRoot<State::Shop>("shop");
    Change<State::Map>();
    // The shop isn't loaded together with the map here, and neither is its content.
    EXPECT_FALSE(root->ContentObject);
    EXPECT_NE(Change<State::Shop>().find("the content hears it\n"), std::string::npos);
    ASSERT_TRUE(root->ContentObject);
    EXPECT_FALSE(root->ContentObject->ActiveSelf());
    Change<State::Battle>();
    EXPECT_FALSE(root->ContentObject);

    engine::LogCapture log;
    // A missing template is reported in the log, but the screen still opens, without content.
    root->ContentPrefabPath = "no such template";
    Change<State::Shop>(State::Map());
    EXPECT_TRUE(log.Has("ContentPrefabPath load is null: no such template"));
    EXPECT_TRUE(StateManager::IsState<State::Shop>());
}

TEST_F(StateContentTest, PreloadedContentStaysUntilItIsReleased) {
    Definition(State::Shop()).PreloadContent = DeviceMemoryLevel::Medium;
    Definition(State::Shop()).AtlasesToLoad = {"shop_ui_atlas"};
    Add<State::Shop>();
    StateRootComponent* root = AddRoot<State::Shop>("shop");
    Change<State::Map>();
    StateManager::Instance()->PreloadStateContent();
    // The player opens the shop before it has been preloaded, so the change has to wait for the content.
    Change<State::Shop>();
    // This reference doesn't keep the object alive; it turns false when the object is destroyed.
    // Comparing it with ContentObject after the battle proves that the content was kept and not
    // loaded anew.
    const engine::Ref<Object> content = root->ContentObject;
    ASSERT_TRUE(content);
    Change<State::Battle>();
    Change<State::Shop>(State::Map());
    EXPECT_EQ(root->ContentObject, content);
    // Preloading and two visits to the shop still count as a single user.
    EXPECT_EQ(Users("shop_ui_atlas"), 1);

    StateManager::Instance()->ReleasePreloadedContent();
    // The shop is still open when its content is released, so the test leaves it before expecting
    // the content to be gone.
    Change<State::Unload>();
    EXPECT_FALSE(content);
}

TEST_F(StateContentTest, ScreenAlsoWaitsForAtlasesThatAreBeingPreloaded) {
    StateInfo& shop = Definition(State::Shop());
    shop.PreloadContent = DeviceMemoryLevel::Medium;
    shop.AtlasesToLoad = {"shop"};
    shop.IndependentUntilFirstOpen = false;  // so it loads with the map, and nothing but the atlas takes time
    Add<State::Shop>();
    AddRoot<State::Shop>();
    // No frame runs between this and the change, so the atlas is still on its way when the map
    // starts to load.
    StateManager::Instance()->PreloadStateContent();
    Change<State::Map>();
    EXPECT_TRUE(SpriteAtlasLateBinder::Instance()->AtlasLoaded("shop"));
    EXPECT_EQ(Users("shop"), 1);
}

TEST_F(StateContentTest, AtlasStaysLoadedWhileAScreenUsesIt) {
    Definition(State::Shop()).AtlasesToLoad = {"common", "shop"};
    Definition(State::Gacha()).AtlasesToLoad = {"common", ""};
    // As children of the hub, the two screens aren't kept loaded by the map, so each one gives up
    // its atlases when it is left.
    for (State::Type state : {State::Type(State::Shop()), State::Type(State::Gacha())})
        Definition(state).ParentStates = {State::Hub()};
    Add<State::Shop>();
    Add<State::Gacha>();
    Change<State::Map>();
    for (int round = 0; round < 3; ++round) {
        Change<State::Shop>();
        EXPECT_EQ(Users("common"), 1);
        StateManager::ChangeState<State::Gacha>();
        // Runs the change frame by frame to catch a moment without users. Both screens may hold
        // the atlas for a while, so more than one user is fine until the change is over.
        while (StateManager::IsChangingState()) {
            EXPECT_GE(Users("common"), 1);  // the atlas isn't unloaded in between
            Step();
        }
        EXPECT_EQ(Users("common"), 1);
        EXPECT_EQ(Users("shop"), 0);
    }
    Change<State::Map>();
    EXPECT_EQ(Users("common"), 0);
}

TEST_F(StateContentTest, AtlasThatIsReleasedWhileItLoadsDoesNotStay) {
    SpriteAtlasLateBinder* atlases = SpriteAtlasLateBinder::Instance();
    const engine::Async<void> late = atlases->ForceLoadAtlasAsync("chest");
    // The atlas is released before it has arrived. When loading ends, the result must be dropped,
    // as nobody would release it later.
    atlases->ForceUnloadAtlas("chest");
    ASSERT_TRUE(RunUntil([&] { return late.IsDone(); }));
    EXPECT_FALSE(atlases->AtlasLoaded("chest"));
}

TEST_F(StateContentTest, EachScreenUsesItsOwnCameras) {
    Definition(State::Shop()).DisableSceneCamera = true;
    StateRootComponent* map = AddRoot<State::Map>({}, 60);
    // With its own scene camera gone and DisableSceneCamera set, the shop must be seen through its
    // UI camera alone; the map's scene camera may not stay on.
    AddRoot<State::Shop>()->SceneCamera->GetObject()->Destroy();
    Step();
    StateManager* manager = StateManager::Instance();
    const auto looking = [&] {
        std::string on;
        for (engine::Camera* camera : engine::Camera::InOrder()) on += camera->GetObject()->Path() + "\n";
        return on;
    };
    Change<State::Map>();
    EXPECT_EQ(looking(), "Map root/UI camera\nMap root/Scene camera\n");
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 60);
    Change<State::Shop>();
    EXPECT_EQ(looking(), "Shop root/UI camera\n");
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 30);

    // The content of a screen may bring a camera of its own.
    map->ContentObject = Object::Create("Content");
    auto* content = map->ContentObject->Add<StallContent>();
    content->UICameraOverride = Object::Create("Own camera")->Add<engine::Camera>();
    Change<State::Map>();
    EXPECT_EQ(manager->CurrentUICamera, content->UICameraOverride);
    EXPECT_EQ(looking(), "Own camera\nMap root/Scene camera\n");

    map->GetObject()->Destroy();
    Step();
    EXPECT_FALSE(manager->GetRoot(State::Map()));
    // The shop's scene camera was destroyed at the start and the map's went with its root, so none
    // may be left in the list.
    EXPECT_EQ(manager->AllSceneCameras().size(), 0u);
}

TEST_F(StateContentTest, RootShowsItsContentIfShowsContentIsSet) {
    StateRootComponent* root = AddRoot<State::Shop>("shop");
    root->ShowsContent = true;
    Add<State::Map>();
    Change<State::Map>();
    EXPECT_NE(Change<State::Shop>().find("the content hears it\n"), std::string::npos);
    ASSERT_TRUE(root->ContentObject);
    EXPECT_TRUE(root->ContentObject->ActiveSelf());
    // Exactly one: the content must not be enabled briefly while it loads and then again when the
    // screen opens.
    EXPECT_EQ(root->ContentObject->Get<StallContent>()->shown, 1);
    Change<State::Map>();
    // Whether the content is unloaded or merely hidden after leaving doesn't matter here.
    EXPECT_FALSE(root->ContentObject && root->ContentObject->ActiveSelf());
}

TEST_F(StateContentTest, StateWithoutAScreenLeadsBack) {
    Add<State::Map>();
    AddRoot<State::Map>();
    Change<State::Map>();
    const engine::LogCapture log;
    // There is neither a screen nor a root for the shop. The manager returns to the map by a
    // further change, which the test has to wait for. The curtain must be open again afterwards.
    Change<State::Shop>();
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    EXPECT_FALSE(ScreenTransition::Instance()->IsTransitionActive());
    EXPECT_TRUE(log.Has("Shop can't be shown"));
}
