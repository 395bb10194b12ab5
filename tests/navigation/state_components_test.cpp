/*
 * Checks the components that show or hide objects, or change the screen, in response to the
 * current state. The tests set up components on named objects, change the state and then ask Shown
 * which of the objects "a" to "d" can be found.
 */
#include "navigation/state_components.h"

#include "content/types/states.h"
#include "engine/base/log.h"
#include "state_test.h"

namespace {

class StateComponentsTest : public StateTest {
protected:
    template <class T>
    static T* Make(const char* name) {
        return Object::Create(name)->Add<T>();
    }
    // Relies on Object::Find passing over hidden objects. The names come in a fixed order, so the
    // result can be compared as text.
    static std::string Shown() {
        std::string names;
        for (const char* name : {"a", "b", "c", "d"})
            if (Object::Find(name)) names += name;
        return names;
    }
};

}  // namespace

TEST_F(StateComponentsTest, ActivatorsShowTheirOwnObjectOnlyOnItsScreens) {
    auto* shop = Make<StateComponentActivator>("a");
    shop->State = State::Shop();
    auto* elsewhere = Make<StateComponentActivator>("b");
    elsewhere->State = State::Shop();
    elsewhere->Inverse = true;
    Make<StatesComponentActivator>("c")->States = {State::Map(), State::Shop()};
    Make<StatesComponentActivator>("d");  // no states are set: it always shows
    Change<State::Map>();
    // On the map, a is hidden because it belongs to the shop, and b is shown for the same reason,
    // as it is inverted.
    EXPECT_EQ(Shown(), "bcd");
    Change<State::Shop>();  // hidden objects must be told, too
    EXPECT_EQ(Shown(), "acd");
    Change<State::Gacha>();
    EXPECT_EQ(Shown(), "bd");
}

TEST_F(StateComponentsTest, ListedObjectsShowOnlyOnTheirScreens) {
    const engine::Ref<Object> a = Object::Create("a"), b = Object::Create("b"), c = Object::Create("c");
    auto* manager = Make<StateObjectManager>("manager");
    // b is listed for both screens and must stay visible from one to the other. The null entry is
    // reported but doesn't keep b from being shown.
    manager->Objects = {{State::Map(), {a, b}}, {State::Shop(), {b, nullptr}}};
    auto* listener = Make<ObjectStateListener>("listener");
    listener->TypeName = State::Gacha();
    listener->Objects = {c};
    Step();  // the listener registers in its first frame
    Change<State::Map>();
    EXPECT_EQ(Shown(), "abc");
    engine::LogCapture log;
    Change<State::Shop>();
    EXPECT_EQ(Shown(), "bc");
    EXPECT_TRUE(log.Has("null object in state object data: Shop"));
    Change<State::Gacha>();
    EXPECT_EQ(Shown(), "c");
    Change<State::Quest>();
    EXPECT_EQ(Shown(), "");
    listener->GetObject()->Destroy();
    Step();
    Change<State::Gacha>();
    EXPECT_EQ(Shown(), "");
}

TEST_F(StateComponentsTest, ButtonOpensItsScreenUnlessAnotherWayBackIsSet) {
    Change<State::Map>();
    auto* back = Make<StateChanger>("back");
    back->StateQualifiedName = State::TeamBuildingSelect();
    // Clearing the action destroys the stored function and what it has captured, unless the caller
    // runs a copy. The weak pointer reveals whether the panel's text has survived that.
    back->AlternativeBackAction = [back, panel = std::make_shared<std::string>("a panel")] {
        const std::weak_ptr kept = panel;
        back->AlternativeBackAction = nullptr;  // a panel clears its action when it closes
        Tell(kept.expired() ? "lost itself" : "closed " + *panel);
    };
    back->ChangeState();
    EXPECT_EQ(story, "closed a panel\n");
    EXPECT_TRUE(StateManager::IsState<State::Map>());
    // The action has cleared itself, so the button now opens its own screen.
    back->ChangeStateDelay(5);
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::TeamBuildingSelect>(); }));
}
