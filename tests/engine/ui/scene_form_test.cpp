// Components are read from the text of scene files.

#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "ui_test.h"

using namespace engine;

namespace {

// Looks up paths from one object downwards, so a text can refer to what lies below the component's
// own object.
struct Children final : SceneResolver {
    explicit Children(const Object* from) : from(from) {}
    Object* Find(std::string_view path) const override { return from->Child(path); }
    const Object* from;
};

void Fill(Component* component, const char* text) {
    const Children resolver(component->GetObject());
    // The context takes a pointer that isn't const, hence the cast; Find is const and changes
    // nothing. The context and the reader refer to these locals, so they must live until Read is
    // done.
    DataContext context{.format = DataFormat::Scene, .source = "test", .resolver = const_cast<Children*>(&resolver)};
    const Json json = Json::parse(text);
    Reader in(json, context);
    // typeid of the dereferenced pointer gives the actual type, such as Button, so one helper
    // serves components of different types.
    TypeRegistry::Instance().Find(typeid(*component))->Read(WholeObject(component), in);
}

}  // namespace

using SceneFormTest = UiTest;

TEST_F(SceneFormTest, SceneFilesSetLayoutPicturesAndReferences) {
    Object* object = Object::Create("Panel", canvas);
    auto* rect = object->Add<RectTransform>();
    Fill(rect, R"({"dock": "TopEdge", "position": [0, -20], "size": [-40, 300]})");
    // The edge dock stretches the width: 1080 - 40 = 1040, which leaves 20 on either side. The top
    // is 20 below 1920, hence the corner at 20, 1900.
    EXPECT_EQ(rect->Size(), (Vec2{1040, 300}));
    EXPECT_EQ(rect->WorldCorners()[1], Vec3(20, 1900));

    auto* column = object->Add<VerticalLayoutGroup>();
    Fill(column, R"({"padding": 24})");
    EXPECT_EQ(column->Padding(), (Margins{24, 24, 24, 24}));
    Fill(column, R"({"padding": {"top": 8}})");
    // Only the named side changes; the other three keep the 24 of the first reading.
    EXPECT_EQ(column->Padding(), (Margins{24, 24, 8, 24}));

    auto* image = object->Add<Image>();
    Fill(image, R"({"sprite": "round:24 #1b2a4a", "color": "#ff0000", "fill": "FromLeft", "fill_amount": 0.5})");
    EXPECT_TRUE(image->Sprite());
    EXPECT_EQ(image->Color(), Color(1, 0, 0));

    Object* content = Object::Create("Content", object);
    auto* list = object->Add<ScrollView>();
    LogCapture log;
    Fill(list, R"({"content": "Content", "movement": "Clamped"})");
    // The object exists but has no RectTransform yet, so the reference stays null and is logged.
    // Reading again after adding one succeeds.
    EXPECT_EQ(list->Content(), nullptr);
    EXPECT_TRUE(log.Has("no such component"));
    content->Add<RectTransform>();
    Fill(list, R"({"content": "Content", "movement": "Clamped"})");
    EXPECT_EQ(list->Content(), RectTransform::Of(content));
    EXPECT_EQ(list->MovementType(), ScrollView::Movement::Clamped);
}

TEST_F(SceneFormTest, BoundCallsComeBeforeListenersAndSurviveRemoveAll) {
    Object* object = Object::Create("Play", canvas);
    auto* button = object->Add<Button>();
    Object* other = Object::Create("Sound", object);
    auto* toggle = other->Add<Toggle>();
    Fill(button, R"({"clicked": [{"target": "Sound", "call": "SetIsOn", "with": true}]})");
    SubscriptionOwner owner;
    bool was_on = false;
    button->Clicked.Add(&owner, [&] { was_on = toggle->IsOn(); });
    button->Click();
    // True only if the bound call ran before this listener.
    EXPECT_TRUE(was_on);
    toggle->SetIsOn(false);
    button->Clicked.RemoveAll();
    button->Click();
    // RemoveAll took the listener away, but the call from the file ran again.
    EXPECT_TRUE(toggle->IsOn());

    auto* second = object->Add<Toggle>();
    Fill(second, R"({"changed": [{"target": "Sound", "call": "SetIsOn"}]})");
    second->SetIsOn(true);
    second->SetIsOn(false);
    EXPECT_FALSE(toggle->IsOn()) << "a bound call without an argument gets the new value";

    LogCapture log;
    Fill(button, R"({"clicked": [{"target": "Sound", "call": "Explode"}, {"target": "Nowhere", "call": "Open"}]})");
    EXPECT_TRUE(log.Has("there is no object 'Nowhere'"));
    button->Click();
    EXPECT_TRUE(log.Has("has a method 'Explode'"));
}
