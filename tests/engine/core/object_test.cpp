/*
 * Creates objects, steps the loop by hand and checks what their components were told and in which
 * order. The callbacks append words to the shared string `story`, and Told() hands over what has
 * come since it was last emptied. ObjectTest clears `story` around each test, so no words carry
 * over. Destroy() makes a Ref null at once, but OnDisable and OnDestroy wait for the next
 * Loop::Step(), so tests that look for those words must step first.
 */
#include "engine/core/object.h"

#include "engine/base/log.h"
#include "engine/core/event.h"
#include "engine_test.h"

using namespace engine;

namespace {

std::string story;

struct Teller : Component {
    explicit Teller(std::string name = "") : name(std::move(name)) {}
    void Say(const char* what) { story += name + what + " "; }
    // Speaks only if a search finds a Teller. With a single Teller, "Awake" therefore also shows
    // that a component can be found from within its own Awake.
    void Awake() override {
        if (Object::FindFirst<Teller>()) Say("Awake");
    }
    void OnEnable() override { Say("OnEnable"); }
    void OnStart() override { Say("OnStart"); }
    void Update() override { Say("Update"); }
    void LateUpdate() override { Say("LateUpdate"); }
    void OnDisable() override { Say("OnDisable"); }
    void OnDestroy() override { Say("OnDestroy"); }
    std::string name;
};

class ObjectTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        story.clear();
    }
    void TearDown() override {
        // Restarting before the clear also drops whatever components write to `story` during the
        // restart.
        EngineTest::TearDown();
        story.clear();
    }
    std::string Told() { return std::exchange(story, ""); }
};

}  // namespace

TEST_F(ObjectTest, CallbacksComeInOrder) {
    Object* object = Object::Create("Lamp");
    object->Add<Teller>();
    EXPECT_EQ(Told(), "Awake OnEnable ");
    Loop::Step();
    EXPECT_EQ(Told(), "OnStart Update LateUpdate ");
    object->SetActive(false);
    object->SetActive(true);
    // The object has started before, so this frame brings no second OnStart.
    Loop::Step();
    EXPECT_EQ(Told(), "OnDisable OnEnable Update LateUpdate ");
    object->Destroy();
    // A second Destroy() before the step must not lead to a second OnDisable or OnDestroy.
    object->Destroy();
    EXPECT_EQ(Told(), "");
    Loop::Step();
    EXPECT_EQ(Told(), "OnDisable OnDestroy ");
}

TEST_F(ObjectTest, InactiveObjectsWakeWhenFirstActivatedParentsFirst) {
    Object* parent = Object::CreateInactive("Parent");
    // The child and its component are made before the parent's component, so the expected order
    // can't come from age: it follows the hierarchy, both for waking and for destroying.
    Object::Create("Child", parent)->Add<Teller>("child");
    parent->Add<Teller>("parent");
    Loop::Step();
    EXPECT_EQ(Told(), "");
    parent->SetActive(true);
    EXPECT_EQ(Told(), "parentAwake parentOnEnable childAwake childOnEnable ");
    parent->Destroy();
    // An object that was never active has not woken, so it must stay silent in the frame below.
    Object::CreateInactive("Never")->Add<Teller>("never");
    Told();
    Loop::Step();
    EXPECT_EQ(Told(), "parentOnDisable parentOnDestroy childOnDisable childOnDestroy ");
}

namespace {
// Throws in OnDisable and, while its object is being destroyed, asks for the children to be
// destroyed too. Each child must still get exactly one OnDestroy.
struct Clumsy : Teller {
    using Teller::Teller;
    void OnDisable() override { throw std::runtime_error("clumsy"); }
    void OnDestroy() override {
        GetObject()->DestroyChildren();
        Say("OnDestroy");
    }
};
}  // namespace

TEST_F(ObjectTest, ExceptionsInOnDisableDontKeepTheRestFromBeingDestroyed) {
    Object* parent = Object::Create("Parent");
    parent->Add<Clumsy>("parent");
    Object::Create("Child", parent)->Add<Clumsy>("child");
    Told();
    parent->Destroy();
    LogCapture log;
    Loop::Step();
    EXPECT_EQ(Told(), "parentOnDestroy childOnDestroy ");
    // One error for each of the two OnDisable calls that threw.
    EXPECT_EQ(log.Count(LogLevel::Error), 2);
}

namespace {
// Leaves its object's list of components while the object is still going through that list to wake
// them.
struct Shy : Component {
    void Awake() override { Destroy(); }
};
}  // namespace

TEST_F(ObjectTest, ComponentDestroyedInItsAwakeDoesntKeepTheNextFromWaking) {
    Object* object = Object::CreateInactive("Object");
    object->Add<Shy>();
    object->Add<Teller>("next");
    object->SetActive(true);
    EXPECT_EQ(Told(), "nextAwake nextOnEnable ");
}

TEST_F(ObjectTest, DelayedCallsRunWhileTheObjectIsInactive) {
    Object* object = Object::Create("Object");
    auto* teller = object->Add<Teller>();
    auto* gone = Object::Create("Gone")->Add<Teller>();
    // The later call is registered first, so "early late" shows that calls run by due time and not
    // in the order of registration.
    teller->InvokeLater(0.2f, [&] { story += "late "; });
    teller->InvokeLater(0.1f, [&] { story += "early "; });
    gone->InvokeLater(0.1f, [&] { story += "never "; });
    object->DestroyLater(0.3f);
    object->SetActive(false);
    // Destroying the owner cancels its pending call, so "never" must not appear.
    gone->GetObject()->Destroy();
    Loop::Step();
    Told();
    const Ref<Object> kept = object;
    // With the step above, 8 frames have run: enough for the call at 0.2 s, too few for the
    // destruction at 0.3 s. The 3 frames further down reach that as well, although the object is
    // inactive.
    Loop::RunFrames(7);
    EXPECT_EQ(Told(), "early late ");
    EXPECT_TRUE(kept);
    Loop::RunFrames(3);
    EXPECT_FALSE(kept);
}

namespace {
std::vector<int> turns;
struct Turn : Component {
    explicit Turn(int number) : number(number) {}
    void Update() override {
        turns.push_back(number);
        // Lets a test enable and disable components in the middle of the update pass.
        if (meets) meets();
    }
    // Even numbers get order 0 and odd ones 1, so six components run as 0 2 4, then 1 3 5.
    int UpdateOrder() const override { return number % 2; }
    int number;
    std::function<void()> meets;
};
}  // namespace

// The order is UpdateOrder(), then age. However often a component is disabled and enabled meanwhile, it isn't updated
// twice in a frame.
TEST_F(ObjectTest, UpdatesRunInOrderAndAtMostOnceAFrame) {
    std::vector<Turn*> all;
    for (int i = 0; i < 6; ++i) all.push_back(Object::Create("Turn")->Add<Turn>(i));
    const auto told = [] {
        turns.clear();
        Loop::Step();
        return turns;
    };
    using Turns = std::vector<int>;
    EXPECT_EQ(told(), (Turns{0, 2, 4, 1, 3, 5}));

    for (int i : {4, 0, 3}) all[size_t(i)]->SetEnabled(false);
    all[0]->SetEnabled(true);  // it was disabled only for a moment
    EXPECT_EQ(told(), (Turns{0, 2, 1, 5}));

    // Runs during the update of 2, when 0 has had its turn. Components 4 and 3 are enabled too
    // late for this frame, and 1 is disabled before its turn, which leaves 0 2 5. Doing it twice
    // checks that repeated switching leaves no double entries.
    all[2]->meets = [&] {
        for (int again = 0; again < 2; ++again) {
            for (int i : {4, 3, 1}) all[size_t(i)]->SetEnabled(true);
            for (int i : {1, 0}) all[size_t(i)]->SetEnabled(false);
        }
    };
    EXPECT_EQ(told(), (Turns{0, 2, 5}));
    all[2]->meets = nullptr;
    // Both come back in the opposite order, yet 4 still runs before 3 because of its
    // UpdateOrder(), and 3 before 5 because it is older. 0 and 1 are still disabled from the frame
    // before.
    for (int i : {3, 4}) all[size_t(i)]->GetObject()->SetActive(false);
    for (int i : {4, 3}) all[size_t(i)]->GetObject()->SetActive(true);
    EXPECT_EQ(told(), (Turns{2, 4, 3, 5}));
}

namespace {
struct Leaver : Component {
    void Update() override {
        // Within a frame Quit() only asks for the end: "Update " is written before the words of
        // OnPause and OnQuit.
        Loop::Quit();
        Say("Update ");
    }
    void OnPause(bool) override { Say("OnPause "); }
    void OnQuit() override { Say("OnQuit "); }
    // Replaces the word if IsQuitting() is already true. The expected text thus shows that the
    // flag is still false in all three callbacks and turns true only after them.
    static void Say(const char* what) { story += Loop::IsQuitting() ? "quitting " : what; }
};
struct Freed {
    ~Freed() { story += "freed "; }
};
// The condition never holds, so "freed " can only come from the task being stopped.
Routine Waits() {
    const Freed freed;
    co_await Until([] { return false; });
}
// Holds a local in the outer and in the inner task, so stopping it must write "freed " twice.
Routine WaitsForAnotherTask() {
    const Freed freed;
    co_await Waits();
}
}  // namespace

TEST_F(ObjectTest, QuitTellsAllComponentsAndThenNothingRuns) {
    auto* leaver = Object::Create("Leaver")->Add<Leaver>();
    leaver->Start(Waits());
    Loop::Step();
    EXPECT_EQ(Told(), "Update OnPause OnQuit freed ");
    EXPECT_TRUE(Loop::IsQuitting());
    Loop::Step();
    EXPECT_EQ(Told(), "");
}

TEST_F(ObjectTest, RefsToDestroyedObjectsAreNullAtOnce) {
    Object* parent = Object::Create("Parent");
    Ref<Object> first = Object::Create("First", parent), second = Object::Create("Second", parent);
    first->Destroy();
    EXPECT_FALSE(first);
    EXPECT_TRUE(first == nullptr);
    // Siblings close the gap at once: `second` moves from index 1 to 0 before any step has run.
    EXPECT_EQ(second->SiblingIndex(), 0);
    Loop::Step();
    // A Ref that compared only addresses could come alive again when a new object takes the old
    // place, so `first` is checked once more after this.
    for (int i = 0; i < 100; ++i) Object::Create("Other", parent);  // one of them may reuse the memory of `first`
    EXPECT_FALSE(first);
    EXPECT_EQ(Object::Find("First"), nullptr);
    // A missing part throws, whereas Find() above gives null for a name it can't find.
    EXPECT_THROW(parent->Part<Component>("Cellar"), std::runtime_error);
    parent->DestroyChildren();
    EXPECT_TRUE(parent->Children().empty());
}

namespace {
// Tries to move its object back into a scene while the object is being destroyed, and reads the
// object's name in its destructor, which needs the object to outlive its components.
struct Clinger : Component {
    ~Clinger() override { story += Name() + " "; }
    void OnDisable() override {
        GetObject()->SetSiblingIndex(0);
        GetObject()->MoveToScene(Scene::Boot());
    }
};
}  // namespace

TEST_F(ObjectTest, ChildMovedToADestroyedParentIsDestroyedWithIt) {
    Object *parent = Object::Create("Parent"), *child = Object::Create("Child");
    // `late` belongs to the child and `host` to an object that stays alive, so the task below can
    // end only through its tie to `late`.
    auto *host = Object::Create("Host")->Add<Teller>(), *late = child->Add<Teller>("late");
    host->StartFor(late, WaitsForAnotherTask());
    parent->Destroy();
    // The parent is already marked for destruction but still has to take the child along in the
    // next step.
    child->SetParent(parent);
    Told();
    Loop::Step();
    // Only the end is compared, because the Teller on Host writes its own callbacks in the same
    // step. Both coroutine frames must be gone before OnDestroy of `late` runs.
    EXPECT_TRUE(Told().ends_with("freed freed lateOnDestroy "));
}

TEST_F(ObjectTest, DestroyedObjectCantReturnToASceneAndOutlivesItsComponents) {
    // At 33 characters the name doesn't fit the inline buffer of the usual std::string, so it lies
    // on the heap and reading it after the object's end would be a real use of freed memory.
    Object* object = Object::Create("Object with a name of some length");
    object->Add<Clinger>();
    // This one is destroyed before its object is, and must still write the name just once.
    object->Add<Clinger>()->Destroy();
    object->Destroy();
    Loop::Step();
    EXPECT_TRUE(Scene::Boot()->Roots().empty());
    EXPECT_EQ(Told(), "Object with a name of some length Object with a name of some length ");
}

namespace {
struct Maker : Component {
    void OnPhysicsStep() override {
        // Makes one object, in the first physics step only; later steps find the flag set.
        if (!std::exchange(has_made, true)) Object::Create("Made")->Add<Stepper>();
    }
    struct Stepper : Teller {
        void OnPhysicsStep() override { Say("OnPhysicsStep"); }
    };
    bool has_made = false;
};
}  // namespace

TEST_F(ObjectTest, ComponentCreatedWithinAFrameStartsBeforeItsFirstUpdate) {
    auto* maker = Object::Create("Maker")->Add<Maker>();
    Loop::Step(0.05);  // two physics steps
    // The first physics step creates the Stepper and the second already calls it, so OnStart has
    // to run between the two instead of waiting for the updates.
    EXPECT_TRUE(Told().starts_with("Awake OnEnable OnStart OnPhysicsStep Update "));
    // A delay of 0 creates the object from within a running frame, at another point than the
    // physics step above.
    maker->InvokeLater(0, [] { Object::Create("Late")->Add<Teller>("late"); });
    Loop::Step();
    const std::string told = Told();
    EXPECT_LT(told.find("lateOnStart"), told.find("lateUpdate")) << told;
}

TEST_F(ObjectTest, ReparentingKeepsWorldOrLocalPlacement) {
    Object* parent = Object::Create("Parent");
    parent->SetLocalPosition({10, 0, 0});
    parent->SetLocalAngles({0, 0, 90});
    parent->SetLocalScale({2, 2, 2});
    Object* child = Object::Create("Child");
    child->SetLocalPosition({4, 4, 0});
    child->SetParent(parent, Keep::World);
    EXPECT_NEAR(Length(child->Position() - Vec3(4, 4, 0)), 0, 0.001f);
    // World scale 1 under a parent of scale 2 needs a local scale of 1 / 2 = 0.5.
    EXPECT_NEAR(child->LocalScale().x, 0.5f, 0.001f);
    // Keep::Local leaves the 0.5 as it is, where Keep::World would have turned it back into 1.
    child->SetParent(nullptr, Keep::Local);
    EXPECT_NEAR(child->LocalScale().x, 0.5f, 0.001f);

    LogCapture log;
    child->SetParent(parent);
    // This would close a circle in the hierarchy, so it is refused with a log line and the parent
    // stays a root.
    parent->SetParent(child);
    EXPECT_TRUE(log.Has("its own child"));
    EXPECT_EQ(parent->Parent(), nullptr);
}

TEST_F(ObjectTest, ScenesLoadTogetherAndAreDoneAfterTheirFirstFrame) {
    // The static adds the source once per process, however often the test body runs.
    static const bool known = [] {
        Scene::AddSource([](std::string_view name, Scene& scene) {
            // False means that this source doesn't know the name. "Nowhere" is refused this way,
            // and its load ends with an error.
            if (name != "Meadow" && name != "Forest") return false;
            Object* root = Object::Create("Root of " + std::string(name));
            root->MoveToScene(&scene);
            root->Add<Teller>(std::string(name));
            return true;
        });
        return true;
    }();
    (void)known;
    Async<Scene*> meadow = Scene::Load("Meadow"), forest = Scene::Load("Forest"), missing = Scene::Load("Nowhere");
    struct Watch {
        // Writes "loaded " when the awaited scene is ready, which lets the test compare that
        // moment with the OnStart of the scene's own component.
        static Async<void> Loaded(Async<Scene*> scene) {
            co_await scene;
            story += "loaded ";
        }
    };
    Watch::Loaded(meadow);
    EXPECT_TRUE(Loop::RunUntil([&] { return meadow.IsDone() && forest.IsDone() && missing.IsDone(); }));
    const std::string told = Told();
    EXPECT_LT(told.find("MeadowOnStart"), told.find("loaded")) << told;
    EXPECT_TRUE(meadow.Result()->IsLoaded());
    try {
        // The failure is kept in the Async and thrown when the result is asked for.
        missing.Result();
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_STREQ(error.what(), "Failed to find scene Nowhere");
    }
    // The scene's objects can't be found from here on, without a step in between; the other scene
    // keeps its own.
    Scene::Unload(meadow.Result());
    EXPECT_EQ(Object::Find("Root of Meadow"), nullptr);
    EXPECT_NE(Object::Find("Root of Forest"), nullptr);
}

namespace {
struct Resident : Component {
    struct Leaving {
        Scene* scene;
        ~Leaving() { Scene::Unload(scene); }  // a second time, while it is being unloaded
    };
    static Routine Stay(Scene* scene) {
        const Leaving leaving{scene};
        co_await Until([] { return false; });
    }
    // The task keeps a `Leaving` alive until the component's tasks are stopped, so its destructor
    // calls Unload() from inside the unloading.
    void OnStart() override { Start(Stay(GetObject()->GetScene())); }
    // Reads the scene's name, so the scene must still exist while its objects are destroyed.
    void OnDestroy() override { story += GetObject()->GetScene()->Name() + " "; }
};
}  // namespace

TEST_F(ObjectTest, SceneIsFreedOnceAndAfterItsObjects) {
    static const bool known = (Scene::AddSource([](std::string_view name, Scene& scene) {
                                   if (name != "Village") return false;
                                   Object::Create("Root", scene)->Add<Resident>();
                                   return true;
                               }),
                               true);
    (void)known;
    for (bool reloads : {false, true}) {
        const Async<Scene*> village = Scene::Load("Village");
        ASSERT_TRUE(Loop::RunUntil([&] { return village.IsDone(); }));
        // Both calls get an Async that has to complete, although the scene is freed once.
        const Async<void> once = Scene::Unload(village.Result()), twice = Scene::Unload(village.Result());
        // Without the coroutines the unloading must still be finished by the loop, but nothing is
        // left to complete the two Asyncs, hence `!reloads` below.
        if (reloads) task::StopAsyncs();  // frees both Unload coroutines while they wait
        Loop::RunFrames(3);
        EXPECT_EQ(Told(), "Village ");
        EXPECT_EQ(once.IsDone() && twice.IsDone(), !reloads);
    }
}

namespace {
struct Listener : Component {
    // Records the number first and then changes the event or other objects, so that the changes
    // happen in the middle of Raise().
    void Hear(int number) {
        heard += std::to_string(number);
        if (event && leaves) event->Remove(this, &Listener::Hear);
        if (destroys) destroys->Destroy();
        if (adds) event->Add(adds, &Listener::Hear);
    }
    std::string heard;
    Event<int>* event = nullptr;
    bool leaves = false;
    Object* destroys = nullptr;
    Listener* adds = nullptr;
};
}  // namespace

TEST_F(ObjectTest, ExceptionInOnPauseDoesntKeepOthersFromHearingOfTheQuit) {
    struct Careless : Component {
        void OnPause(bool) override { throw std::runtime_error("The disk is full"); }
    };
    struct Careful : Component {
        void OnPause(bool) override { story += "paused "; }
        void OnQuit() override { story += "quit "; }
    };
    Object::Create("Careless")->Add<Careless>();
    Object::Create("Careful")->Add<Careful>();
    story.clear();
    // Outside a frame Quit() tells the components before it returns; no step is needed.
    Loop::Quit();
    EXPECT_EQ(story, "paused quit ");
}

TEST_F(ObjectTest, RemoveFindsItsHandlerAfterOtherOwnersWereDestroyed) {
    Event<int> event;
    std::vector<Listener*> listeners;
    for (int i = 0; i < 4; ++i) {
        listeners.push_back(Object::Create("Listener")->Add<Listener>());
        event.Add(listeners.back(), &Listener::Hear);
    }
    // The destroyed owner comes first in the list. Remove() must then take out the handler of
    // listener 1 and not that of a neighbour, so 2 and 3 both hear the 7.
    listeners[0]->Destroy();
    event.Remove(listeners[1], &Listener::Hear);
    event.Raise(7);
    EXPECT_EQ(listeners[1]->heard, "");
    EXPECT_EQ(listeners[2]->heard + listeners[3]->heard, "77");
}

TEST_F(ObjectTest, RaiseCallsTheHandlersThatWereSubscribedWhenItBegan) {
    Event<int> event;
    Listener* listeners[4];
    for (Listener*& listener : listeners) {
        listener = Object::Create("Listener")->Add<Listener>();
        listener->event = &event;
    }
    auto [leaver, killer, victim, late] = listeners;
    leaver->leaves = true;
    killer->destroys = victim->GetObject();
    killer->adds = late;
    // Handlers are called in the order of subscription, so `killer` runs before `victim`.
    for (Listener* listener : {leaver, killer, victim}) event.Add(listener, &Listener::Hear);
    SubscriptionOwner guard;
    event.Add(&guard, [](int) { throw std::runtime_error("clumsy"); });
    std::string last;
    event.Add(&guard, [&](int number) {
        last += std::to_string(number);
        // Empties the event from its last handler, which also drops `late`, added earlier in the
        // same Raise().
        event.Clear();
    });

    LogCapture log;
    event.Raise(1);
    // `leaver`, `killer` and `last` hear the 1. `victim` is destroyed before its turn, and `late`
    // joined only after the call began.
    EXPECT_EQ(leaver->heard + "," + killer->heard + "," + victim->heard + "," + late->heard + "," + last, "1,1,,,1");
    EXPECT_TRUE(log.Has("clumsy"));
    EXPECT_FALSE(event.HasSubscribers());

    event.Add(killer, &Listener::Hear);
    // Subscribed twice, removed once: one handler is left, so 2 is added once to the earlier "1".
    // With both left it would be "122".
    event.Add(killer, &Listener::Hear);
    killer->destroys = nullptr;
    killer->adds = nullptr;
    event.Remove(killer, &Listener::Hear);
    event.Raise(2);
    EXPECT_EQ(killer->heard, "12");
}
