// Tests of atlases and bundles.

#include "engine/draw/text_layout.h"
#include "engine/scene/atlas.h"
#include "engine/scene/bundle.h"
#include "engine/scene/sprite_field.h"
#include "engine/scene/template.h"
#include "scene_test.h"

using namespace engine;

using AssetTest = SceneTest;

// A sprite is named by atlas and name, by atlas and number, or by a description of its shape that
// needs no atlas.
TEST_F(AssetTest, SpritesAreFoundByAtlasAndName) {
    Write("atlases/garden.json", R"({"rose": "circle:#ff0000 size:30x30", "leaf": "round:4 #00ff00"})");
    EXPECT_EQ(FindSprite("garden/rose").Size(), (Vec2{30, 30}));
    // Numbers count from 0 in the order of the file: rose is 0 and leaf is 1.
    EXPECT_EQ(FindSprite("garden/1"), FindSprite("garden/leaf"));
    EXPECT_FALSE(FindSprite("garden/thorn"));
    EXPECT_TRUE(FindSprite("round:4 #00ff00"));
    const std::shared_ptr<SpriteAtlas> garden = SpriteAtlas::Load("garden");
    // Loading an atlas that is still in use returns the same object, not a second copy.
    EXPECT_EQ(garden, SpriteAtlas::Load("garden"));
    LogCapture log;
    EXPECT_EQ(SpriteAtlas::Load("desert"), nullptr);
    EXPECT_TRUE(log.Has("atlases/desert.json"));
}

TEST_F(AssetTest, SpritesAreFilledInWhenTheirAtlasArrives) {
    // The atlas doesn't exist yet. The sprite is empty but remembered, and its copy has to be
    // filled in along with it.
    const Sprite waiting = FindSprite("harbour/ship"), copy = waiting;
    TextLayout text;
    text.Set("<sprite=harbour/ship> ahoy", {});
    // Counted without the sprite, which has no picture yet. The same text gives one piece more
    // once the atlas is there.
    const size_t words = text.Pieces().size();
    EXPECT_FALSE(waiting);
    EXPECT_EQ(MissingSprites(), std::vector<std::string>{"harbour/ship"});
    std::shared_ptr<SpriteAtlas> harbour = SpriteAtlas::Make("harbour", R"({"ship": "circle:#0000ff size:50x20"})");
    EXPECT_TRUE(waiting);
    EXPECT_EQ(copy.Size(), (Vec2{50, 20}));
    text.Set("<sprite=harbour/ship> ahoy", {});
    EXPECT_EQ(text.Pieces().size(), words + 1);
    harbour = nullptr;
    EXPECT_TRUE(waiting) << "a sprite in use should keep its picture";
}

// Follows one bundle from opening to closing. It is held by the shared pointer in the inner block,
// then by the loaded map alone, and closes when the map is released.
TEST_F(AssetTest, BundlesStayOpenWhileTheyOrTheirAssetsAreInUse) {
    Write("chapter/templates/map.json", R"({"name": "Map", "children": [{"template": "tree"}]})");
    Write("chapter/templates/tree.json", R"({"name": "Tree"})");
    Write("chapter/atlases/icons.json", R"({"b": "round:2 #ffffff", "a": "round:4 #ffffff"})");
    Write("chapter/scenes/first.json", R"([{"name": "First"}])");
    // Watches the bundle without keeping it open.
    std::weak_ptr<Bundle> open;
    std::shared_ptr<Object> map;
    {
        const std::shared_ptr<Bundle> bundle = Bundle::Open(folder_ / "chapter");
        open = bundle;
        EXPECT_EQ(bundle, Bundle::Open(folder_ / "chapter"));
        EXPECT_TRUE(bundle->HoldsScenes());
        EXPECT_EQ(bundle->Names<Object>(), (std::vector<std::string>{"map", "tree"}));
        // Both loads are asked for before either is done, and must still share one object.
        const Async<std::shared_ptr<Object>> first = bundle->Load<Object>("map"), second = bundle->Load<Object>("map");
        // "map" is a template and not an atlas, so this load ends with nullptr.
        const auto icons = bundle->Load<SpriteAtlas>("icons"), wrong = bundle->Load<SpriteAtlas>("map");
        EXPECT_FALSE(first.IsDone());
        // Loading never finishes within the call itself; the result is there after the next step
        // of the loop.
        Loop::Step();
        map = first.Result();
        ASSERT_TRUE(map);
        EXPECT_EQ(map, second.Result());
        // Sprites keep the order of the file, "b" before "a", whereas the names of templates above
        // come sorted.
        EXPECT_EQ(icons.Result()->SpriteNames(), (std::vector<std::string>{"b", "a"}));
        EXPECT_EQ(wrong.Result(), nullptr);
        EXPECT_TRUE(map->Child("Tree"));
    }
    EXPECT_FALSE(open.expired()) << "the bundle must stay open while its map is in use";
    // The scene is found by its name alone, because the bundle that holds it is still open.
    const Async<Scene*> scene = Scene::Load("first");
    Loop::RunFrames(3);
    EXPECT_TRUE(Object::Find("First"));
    EXPECT_TRUE(scene.IsDone());

    // A copy of the template must not keep the bundle open, and has to outlive it.
    Object* copy = Copy(map.get());
    // A Ref doesn't own its object, so it turns empty when the map is deleted.
    const Ref<Object> original = map.get();
    map = nullptr;
    EXPECT_TRUE(open.expired());
    EXPECT_FALSE(original);
    EXPECT_TRUE(copy->Exists());
    EXPECT_FALSE(Package().Exists("templates/map.json"));
    LogCapture log;
    EXPECT_EQ(Bundle::Open(folder_ / "chapter 2"), nullptr);
    EXPECT_TRUE(log.Has("chapter 2"));
}

TEST_F(AssetTest, FoldersArePackedIntoOneFileAndBadFilesAreRefused) {
    Write("from/a.txt", "one");
    // A zero byte and one that isn't valid text show that content is packed byte for byte.
    Write("from/b/c.bin", std::string("\0\xff", 2));
    const std::string packed = PackFolder(Folder(folder_ / "from"));
    Folder to(folder_ / "to");
    EXPECT_TRUE(UnpackFolder(packed, to));
    EXPECT_EQ(to.Read("b/c.bin").bytes, std::string("\0\xff", 2));
    EXPECT_EQ(to.List().size(), 2);
    // Half of a packed file must be refused, not unpacked as far as it goes.
    EXPECT_FALSE(UnpackFolder(packed.substr(0, packed.size() / 2), to));
    std::string evil = packed;
    // The new name has the same 5 characters, so lengths in the packed data stay right and only
    // the path out of the folder can be the reason for refusal.
    evil.replace(evil.find("a.txt"), 5, "../.x");
    EXPECT_FALSE(UnpackFolder(evil, to));
}
