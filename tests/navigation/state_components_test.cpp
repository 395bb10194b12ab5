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
    static std::string Shown() {
        std::string names;
        for (const char* name : {"a", "b", "c", "d"})
            if (Object::Find(name)) names += name;
        return names;
    }
};

}  // namespace

TEST_F(StateComponentsTest, ObjectsShowOnTheirScreens) {
    auto* shop = Make<StateComponentActivator>("a");
    shop->State = State::Shop();
    auto* elsewhere = Make<StateComponentActivator>("b");
    elsewhere->State = State::Shop();
    elsewhere->Inverse = true;
    Make<StatesComponentActivator>("c")->States = {State::Map(), State::Shop()};
    Make<StatesComponentActivator>("d");  // nothing said: it stays
    Change<State::Map>();
    EXPECT_EQ(Shown(), "bcd");
    Change<State::Shop>();  // hidden ones hear it, too
    EXPECT_EQ(Shown(), "acd");
    Change<State::Gacha>();
    EXPECT_EQ(Shown(), "bd");
}

TEST_F(StateComponentsTest, OneComponentCanShowOthers) {
    const engine::Ref<Object> a = Object::Create("a"), b = Object::Create("b"), c = Object::Create("c");
    auto* manager = Make<StateObjectManager>("manager");
    manager->Objects = {{State::Map(), {a, b}}, {State::Shop(), {b, nullptr}}};
    auto* listener = Make<ObjectStateListener>("listener");
    listener->TypeName = State::Gacha();
    listener->Objects = {c};
    Step();  // it begins to listen in its first frame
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

TEST_F(StateComponentsTest, AButtonLeadsToItsScreenUnlessAnotherWayBackIsSet) {
    Change<State::Map>();
    auto* back = Make<StateChanger>("back");
    back->StateQualifiedName = State::TeamBuildingSelect();
    back->AlternativeBackAction = [back, panel = std::make_shared<std::string>("a panel")] {
        const std::weak_ptr kept = panel;
        back->AlternativeBackAction = nullptr;  // a panel that closes takes its action away
        Tell(kept.expired() ? "lost itself" : "closed " + *panel);
    };
    back->ChangeState();
    EXPECT_EQ(story, "closed a panel\n");
    EXPECT_TRUE(StateManager::IsState<State::Map>());
    back->ChangeStateDelay(5);
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::TeamBuildingSelect>(); }));
}
