// Tests of objects that are described in files, and of their copies.

#include "engine/scene/template.h"

#include "engine/anim/skeleton.h"
#include "engine/scene/bound_call.h"
#include "scene_test.h"

using namespace engine;

namespace {

// Components append to this from their callbacks, which have no access to the fixture, so it has
// to be global. It outlives a test, and SetUp() empties it.
std::string callbacks;  // "Desk+" for Awake of the lamp on "Desk", "Desk!" for its OnStart

struct Lamp final : Component {
    void Awake() override { callbacks += Name() + "+"; }
    void OnStart() override { callbacks += Name() + "!"; }
    void Shine(int strength) { light = strength; }
    int light = 0;
    DESCRIBE(Lamp, base(Component), fields(light), method(Shine))
};

struct ISwitch {
    virtual ~ISwitch() = default;
};

// ISwitch isn't a component, so a reference to it tests copying through an interface. The list
// that a field stands in matters: a lamp that no file mentions is logged as missing because it is
// in fields(), while door, lamps and pattern are in optional() and may be left out silently.
struct Panel : Component, ISwitch {
    std::string title = "none";
    Color color;
    Ref<Object> door;
    Ref<Lamp> lamp;
    std::vector<Ref<Lamp>> lamps;
    std::vector<BoundCall> pressed;
    Ref<Panel> pattern;
    DESCRIBE(Panel, base(Component), fields(title, color, lamp, pressed), optional(door, lamps, pattern))
};

// The references sit one level deeper, in a described struct, so a warning has to name the path
// "Shelf.board" and not just the component.
struct Shelf final : Component {
    struct Board {
        Ref<Object> cup, plate;
        int width = 0;
        DESCRIBE(Shelf::Board, fields(cup, plate, width))
    };
    Board board;
    DESCRIBE(Shelf, base(Component), fields(board))
};

// Lists the inherited lamp again as optional, which lifts the demand that Panel makes. The object
// "Optional" in wall.json therefore causes no warning.
struct Poster final : Panel {
    DESCRIBE(Poster, base(Panel), optional(lamp))
};

REGISTER(Lamp, Panel, Shelf, Poster)

constexpr const char* room = R"json({
    // People write comments.
    "tag": "Room", "active": false, "position": [1, 2], "angle": 90, "scale": 2,
    "Panel": {"title": "Room", "lamp": "Ceiling/Lamp", "lamps": ["Ceiling/Lamp", "Desk"], "door": "."},
    "children": [
        {"name": "Ceiling", "children": [{"name": "Lamp", "Lamp": {"light": 5}}]},
        {"name": "Desk", "Lamp": {}, "Panel": {"pressed": ["Shine(7)", "room/Ceiling/Lamp.Shine(8)"], "lamp": "Ceiling/Lamp"}}
    ]
})json";

class TemplateTest : public SceneTest {
protected:
    void SetUp() override {
        SceneTest::SetUp();
        callbacks.clear();
    }
};

}  // namespace

TEST_F(TemplateTest, OriginalNeverRunsAndIsNotFound) {
    Write("templates/rooms/room.json", room);
    Object* original = Template::Load("rooms/room");
    ASSERT_TRUE(original);
    // The second call must return the same object, not build another one from the file.
    EXPECT_EQ(original, Template::Load("rooms/room"));
    EXPECT_EQ(original->Get<Panel>()->lamp->light, 5);
    // The file sets "active" to false, so without this line the missing Awake calls would prove
    // nothing.
    original->SetActive(true);
    Loop::Step();
    EXPECT_EQ(callbacks, "");
    EXPECT_EQ(Object::Find("room"), nullptr);
    EXPECT_TRUE(Object::FindAll<Lamp>(true).empty());

    LogCapture log;
    EXPECT_EQ(Template::Load("rooms/hall"), nullptr);
    EXPECT_TRUE(log.Has("templates/rooms/hall.json"));
    // Load() yields null for a missing file, and Copy() has to pass that on instead of failing.
    EXPECT_EQ(Copy(Template::Load("rooms/hall")), nullptr);
}

TEST_F(TemplateTest, CopiesReferToTheirOwnPartsAndKeepOutsideReferences) {
    Object* original = Template::Define("room", room);
    Object* outside = Object::Create("Garden");
    // Garden isn't below the original. References to parts of the original are redirected to the
    // copy's parts, but this one has to stay as it is.
    original->Child("Desk")->Get<Panel>()->door = outside;
    Object* house = Object::Create("House");
    // The offset separates local from world positions: the copy keeps its local (1, 2), while
    // CopyAt() must reach world x = 5 below a parent at x = 100.
    house->SetPosition({100, 0, 0});

    Object* copy = Copy(original, house);
    EXPECT_EQ(copy->Parent(), house);
    EXPECT_EQ(copy->LocalPosition(), Vec3(1, 2));
    EXPECT_EQ(copy->Tag(), "Room");
    EXPECT_FALSE(copy->ActiveSelf());
    const Panel* panel = copy->Get<Panel>();
    Lamp* lamp = copy->Child("Ceiling/Lamp")->Get<Lamp>();
    EXPECT_EQ(panel->lamp, lamp);
    EXPECT_EQ(panel->lamps.at(1), copy->Child("Desk")->Get<Lamp>());
    EXPECT_EQ(panel->door, copy);
    EXPECT_EQ(copy->Child("Desk")->Get<Panel>()->door, outside);
    EXPECT_EQ(copy->Child("Desk")->Get<Panel>()->lamp, lamp) << "the lamp should be found below the parent";

    // CopyAt() also copies the whole object if it is given a component. The position is in world space.
    copy->SetActive(true);
    lamp->light = 9;
    // Awake runs inside SetActive(), in the order of the tree. No frame has passed, so no "!" from
    // OnStart is here yet.
    EXPECT_EQ(callbacks, "Lamp+Desk+");
    const Panel* again = CopyAt(Ref<Panel>(copy->Get<Panel>()), {5, 6, 7}, house);
    EXPECT_EQ(again->GetObject()->Position(), Vec3(5, 6, 7));
    // The source is the running copy, so its current 9 is taken over and not the 5 from the file.
    EXPECT_EQ(again->lamp->light, 9);
    EXPECT_NE(again->lamp, lamp);
    EXPECT_EQ(callbacks, "Lamp+Desk+Lamp+Desk+");
    EXPECT_EQ(original->Get<Panel>()->lamp->light, 5);
    EXPECT_NE(Copy(Ref<ISwitch>(copy->Get<ISwitch>())), nullptr);

    // "Shine(7)" names no object and means the Lamp beside the Panel, here the one on Desk.
    // "room/Ceiling/Lamp.Shine(8)" names the root, and has to reach the lamp of this copy. The
    // lamp of the copy it was made from keeps its 9.
    for (const BoundCall& call : again->GetObject()->Child("Desk")->Get<Panel>()->pressed) call.Call();
    EXPECT_EQ(again->lamps[1]->light, 7);
    EXPECT_EQ(again->lamp->light, 8);
    EXPECT_EQ(lamp->light, 9);
}

TEST_F(TemplateTest, TemplatesCanContainOthersWithChanges) {
    Template::Define("room", room);
    // Kitchen shows the forms of a change: a path to one field, null to remove a component,
    // "children" below a path to add an object, and a list to add several components of one type.
    // The second child gives no name and keeps "room".
    Object* house = Template::Define("house", R"({"children": [
        {"template": "room", "name": "Kitchen", "active": true, "Panel.title": "Kitchen", "Desk/Lamp": null,
         "Ceiling/Lamp/Lamp.light": 30, "Ceiling/children": [{"name": "Spider"}],
         "Lamp": [{"light": 1}, {"light": 2}]},
        {"template": "room", "Panel": {"pattern": "template:room", "color": "#ff0000"}}
    ]})");
    Object* kitchen = house->Child("Kitchen");
    EXPECT_EQ(kitchen->Get<Panel>()->title, "Kitchen");
    EXPECT_EQ(kitchen->Get<Panel>()->lamp->light, 30);
    EXPECT_EQ(kitchen->Child("Desk")->Get<Lamp>(), nullptr);
    EXPECT_TRUE(kitchen->Child("Ceiling/Spider"));
    EXPECT_EQ(kitchen->GetAll<Lamp>().at(1)->light, 2);
    const Panel* other = house->Child("room")->Get<Panel>();
    EXPECT_EQ(other->title, "Room");
    // Kitchen's 30 must not leak into its sibling, which was made from the same template.
    EXPECT_EQ(other->lamp->light, 5);
    EXPECT_EQ(Copy(other->pattern)->lamp->light, 5);

    LogCapture log;
    // The template asks for itself while it is still being built. This has to end with a message,
    // not with endless recursion.
    Template::Define("matryoshka", R"({"name": "Doll", "children": [{"template": "matryoshka"}]})");
    EXPECT_TRUE(log.Has("templates/matryoshka.json: Doll: the template 'matryoshka' is damaged, or uses itself"));
}

TEST_F(TemplateTest, CopiesOfMirroredObjectsAreNotMirroredAgain) {
    Template::Define("left", R"({"Skeleton": {"mirrored": true}})");
    // The sign shows how often the mirroring was applied: one more time would turn -1 back into 1.
    EXPECT_EQ(Copy(Copy(Template::Load("left")))->LocalScale().x, -1);
}

TEST_F(TemplateTest, FaultsAreLoggedAndTheRestIsLoaded) {
    LogCapture log;
    // Each fault has its own kind of message. Valid parts stand beside the faults, to show that
    // loading goes on after them.
    Write("scenes/attic.json", R"([
        {"name": "Box", "Lapm": {}, "Lamp": {"light": "much", "colour": 3}, "Lid/Lamp": {}, "layer": "Sky",
         "children": [{"template": "ghost", "name": "Ghost"}, "rubbish"]},
        {"name": "Shelf", "Panel": {"title": "Books", "lamp": "Cellar", "door": "Shelf",
             "pressed": ["Attic.Burn", "Box.Shien"]}}
    ])");
    Async<Scene*> attic = Scene::Load("attic");
    Loop::RunUntil([&] { return attic.IsDone(); });
    for (const char* line : {
             "scenes/attic.json: Box: there is no component 'Lapm'; did you mean \"Lamp\"?",
             "scenes/attic.json: Box: Lamp.light: expected a number, found \"much\"",
             "scenes/attic.json: Box: Lamp.colour: Lamp has no such field",
             "scenes/attic.json: Box: it has no child 'Lid'",
             "scenes/attic.json: Box: layer: there is no layer 'Sky'",
             "scenes/attic.json: Box: the template 'ghost' doesn't exist",
             "scenes/attic.json: Box: expected an object",
             "scenes/attic.json: Shelf: Panel.lamp: there is no object 'Cellar'",
             "scenes/attic.json: Shelf: Panel.pressed[0]: there is no object 'Attic'",
             "scenes/attic.json: Shelf: Panel.pressed[1]: no component of 'Box' has a method 'Shien'",
         })
        EXPECT_TRUE(log.Has(line)) << line;
    // The number equals the ten lines above, so no fault is logged twice. The unknown "Cellar",
    // for instance, must not also count as a missing lamp.
    EXPECT_EQ(log.Count(LogLevel::Warning), 10);
    ASSERT_TRUE(Object::Find("Shelf"));
    EXPECT_EQ(Object::Find("Shelf")->Get<Panel>()->title, "Books");
    EXPECT_EQ(Object::Find("Shelf")->Get<Panel>()->door, Object::Find("Shelf"));
    // The object is created even though its template doesn't exist.
    EXPECT_TRUE(Object::Find("Ghost"));
}

TEST_F(TemplateTest, MissingReferencesAreLoggedHoweverTheComponentIsSet) {
    LogCapture log;
    Write("templates/plain.json", R"({"Panel": {"lamp": null}})");
    // The first four objects leave the lamp out in different ways. An explicit null counts as an
    // answer, so "None" is silent, and so is the last child, whose template has the null. In
    // "Split" the lamp follows after another component, so the check has to wait for the end of
    // the object.
    Write("templates/wall.json", R"({"children": [
        {"name": "All", "Panel": {"title": "Pictures"}},
        {"name": "Text", "Panel": "Pictures"},
        {"name": "Field", "Panel.title": "Pictures"},
        {"name": "List", "Panel": [{"lamp": null}, {}]},
        {"name": "None", "Panel": "Pictures", "Panel.lamp": null},
        {"name": "Split", "Panel.title": "Pictures", "Lamp": {}, "Panel.lamp": "."},
        {"name": "Optional", "Poster.title": "Pictures"},
        {"template": "plain", "Panel": {"title": "Pictures"}}
    ]})");
    Template::Load("wall");
    for (const char* object : {"All", "Text", "Field", "List"})
        EXPECT_TRUE(log.Has("templates/wall.json: wall/" + std::string(object) + ": Panel: \"lamp\" is missing"))
            << object;
    // "List" holds two Panels but adds one warning, for the empty one.
    EXPECT_EQ(log.Count(LogLevel::Warning), 4);
}

TEST_F(TemplateTest, MissingReferencesInsideAFieldAreOnlyLoggedForTheTemplateThatFillsIt) {
    LogCapture log;
    Write("templates/shelf.json", R"({"Shelf": {"board": {"cup": ".", "plate": null}}})");
    Write("templates/bare.json", R"({"Shelf": {"board": {"cup": "."}}})");
    // Both forms change just the width. The null for the plate was given in shelf.json and must
    // still count after either of them.
    Write("templates/kitchen.json", R"({"children": [
        {"template": "shelf", "Shelf": {"board": {"width": 4}}}, {"template": "shelf", "Shelf.board": {"width": 4}}
    ]})");
    Template::Load("kitchen");
    EXPECT_EQ(log.Count(LogLevel::Warning), 0);
    Template::Load("bare");
    EXPECT_TRUE(log.Has("templates/bare.json: bare: Shelf.board: \"plate\" is missing"));
}

TEST_F(TemplateTest, ScenesAreLoadedFromFiles) {
    Write("templates/street.json", R"({"name": "Street", "Lamp": {}, "children": [{"name": "Corner", "Lamp": {}}]})");
    Write("scenes/town.json", R"([{"template": "street"}, {"name": "Square", "Lamp": {"light": 4}}])");
    // The text breaks off in the middle of an object, so parsing fails.
    Write("scenes/broken.json", R"([{"name": )");
    Async<Scene*> town = Scene::Load("town"), broken = Scene::Load("broken"), none = Scene::Load("../town");
    EXPECT_TRUE(Loop::RunUntil([&] { return town.IsDone() && broken.IsDone() && none.IsDone(); }));
    // All Awake calls of the scene come before the first OnStart, and both go through the tree
    // from parent to child.
    EXPECT_EQ(callbacks, "Street+Corner+Square+Street!Corner!Square!");
    EXPECT_EQ(town.Result()->Roots().size(), 2);
    // A failed load also counts as done. Its error comes out when the result is asked for.
    EXPECT_THROW(broken.Result(), std::exception);
    EXPECT_THROW(none.Result(), std::exception);
    Scene::Unload(town.Result());
    EXPECT_EQ(Object::Find("Street"), nullptr);
}
