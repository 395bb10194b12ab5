// What the scene loader, the animator and the console do with types that they know only by name.
#include "engine/data/type_info.h"

#include <gtest/gtest.h>

#include "engine/data/describe.h"
#include "engine/data/formats.h"

using namespace engine;

namespace {

struct Part {
    virtual ~Part() = default;
    DESCRIBE(Part)
};
struct Clickable {
    virtual ~Clickable() = default;
    int clicks = 0;
    void Click() { ++clicks; }
    DESCRIBE(Clickable, fields(clicks), method(Click))
};
enum class Side { Left, Right };
DESCRIBE_ENUM(Side, Left, Right)

class Button final : public Part, public Clickable {
public:
    Color tint;
    std::string said;
    float Alpha() const { return alpha_; }
    // Counts its calls, so that a test can tell a write through the setter from one straight into
    // the field.
    void SetAlpha(float alpha) { alpha_ = alpha, ++changes; }
    int changes = 0;

    void Say(const std::string& text) { said = text; }
    void Fade(float alpha) { SetAlpha(alpha); }
    void Turn(Side side) { said = EnumName(side); }
    bool Toggle(bool on) { return on_ = on; }
    bool On() const { return on_; }

private:
    float alpha_ = 1;
    bool on_ = false;
    DESCRIBE(Button, base(Part), base(Clickable), fields(tint, said), property(Alpha), method(Say, Fade, Turn, Toggle))
};

// A nested type: the C++ name Message::Request is looked up as "Message+Request".
struct Message {
    struct Request {
        int id = 0;
        DESCRIBE(Message::Request, fields(id))
    };
};

namespace other {
// Shares both its short name and its base Part with the Button above, so a lookup of "Button"
// among Parts couldn't choose between them.
struct Button : Part {
    DESCRIBE(Button, base(Part), full_name("Other.Button"))
};
struct Effect {
    DESCRIBE(Effect, full_name("Combat.Effect"))
};
}  // namespace other
struct Effect {
    DESCRIBE(Effect)
};

// Puts only these two into the global registry. Adding other::Button as well would end the
// program, as the last test shows.
REGISTER(Button, Message::Request)

}  // namespace

TEST(TypeInfo, MakeByNameCreatesOnlyTypesOfTheGivenBase) {
    const std::unique_ptr<Part> part = MakeByName<Part>("Button");
    ASSERT_TRUE(dynamic_cast<Button*>(part.get()));
    EXPECT_EQ(TypeOfObject(*part).Name(), "Button");
    EXPECT_TRUE(MakeByName<Clickable>("Button")) << "a type should also be found by its second base";
    EXPECT_FALSE(MakeByName<Part>("button"));
    // The name is registered, but Message::Request isn't a Part, so nothing is made.
    EXPECT_FALSE(MakeByName<Part>("Message+Request"));
    EXPECT_EQ(FindType<Message::Request>("Message+Request"), &TypeOf<Message::Request>());
}

TEST(TypeInfo, FieldsAreReadAndSetThroughHandles) {
    std::unique_ptr<Part> part = MakeByName<Part>("Button");
    const TypeInfo& type = TypeOfObject(*part);
    // Handles take an untyped pointer, so they need the address of the whole Button, whichever
    // base the caller holds.
    void* object = WholeObject(part.get());
    auto& button = static_cast<Button&>(*part);

    const auto tint = type.Handle<Color>("tint");
    tint.Set(object, {1, 0, 0});
    EXPECT_EQ(button.tint, Color(1, 0, 0));
    const auto alpha = type.Handle<float>("Alpha");
    alpha.Set(object, 0.5f);
    EXPECT_EQ(alpha.Get(object), 0.5f);
    EXPECT_EQ(button.changes, 1) << "a property should be set by its setter";
    type.Handle<int>("clicks").Set(object, 3);
    EXPECT_EQ(button.clicks, 3);
    // A handle is false when the field has another type, here Color instead of float, and also
    // when no field has the name.
    EXPECT_FALSE(type.Handle<float>("tint"));
    EXPECT_FALSE(type.Handle<float>("none"));
}

TEST(TypeInfo, MethodsAreCalledByName) {
    std::unique_ptr<Part> part = MakeByName<Part>("Button");
    auto& button = static_cast<Button&>(*part);
    // The result of FindMethod() is used unchecked, so this helper suits only names that exist;
    // "Missing" is looked up directly below.
    const auto call = [&](const char* name, const char* argument = "null") {  // as in a scene file
        TypeOfObject(*part).FindMethod(name)->Call(WholeObject(part.get()), *FromAsset<Argument>(argument, "test"));
    };
    call("Click");
    EXPECT_EQ(button.clicks, 1);
    call("Say", R"("hello")");
    EXPECT_EQ(button.said, "hello");
    // Arguments are converted to the parameter's type: the number 5 becomes the text "5", and
    // further down the text "0.25" becomes a float.
    call("Say", "5");
    EXPECT_EQ(button.said, "5");
    call("Fade", "2.5");
    EXPECT_EQ(button.Alpha(), 2.5f);
    call("Fade", R"("0.25")");
    EXPECT_EQ(button.Alpha(), 0.25f);
    call("Turn", R"("Right")");
    EXPECT_EQ(button.said, "Right");
    call("Toggle", "true");
    EXPECT_TRUE(button.On());
    EXPECT_FALSE(TypeOfObject(*part).FindMethod("Missing"));
}

TEST(TypeInfo, NamesThatCouldMeanTwoTypesAreRefused) {
    // A local registry keeps these conflicting types out of the global one.
    TypeRegistry registry;
    EXPECT_EQ(registry.Add(TypeOf<Button>()), "");
    EXPECT_EQ(registry.Add(TypeOf<Button>()), "") << "adding the same type again is no conflict";
    EXPECT_EQ(registry.Add(TypeOf<other::Button>()), "\"Button\" could mean Other.Button or Button");
    EXPECT_EQ(registry.Add(TypeOf<Effect>()), "");
    EXPECT_EQ(registry.Add(TypeOf<other::Effect>()), "") << "types without a common base may share a short name";
    EXPECT_EQ(registry.Find("Effect", TypeOf<other::Effect>()), &TypeOf<other::Effect>());
    // The death test runs in a child process, so its exit leaves this one running. Button is
    // already in the global registry through REGISTER.
    EXPECT_EXIT(RegisterType(TypeOf<other::Button>()), testing::ExitedWithCode(1), "could mean Other.Button or Button");
}
