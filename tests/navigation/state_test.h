#pragma once
// For tests of screen changes. The fixture has the game's own definitions of the screens (StateInfo), which a test may
// edit before it adds its first screen. Screens that a test adds log what happens to them.

#include "core/base/listeners.h"
#include "data/layer/data_layer.h"
#include "devtools/background_work.h"
#include "engine/core/engine_test.h"
#include "engine/platform/files.h"
#include "game_test.h"
#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"

using namespace game;
using engine::Object;
using engine::Loop::RunUntil;
using engine::Loop::Step;

inline std::string story;  // the log, with one line per event
inline void Tell(const std::string& line) {
    story += line + "\n";
}

template <class S>
class Screen : public ListenerHandlerComponent<IStateHandler<S>, IStateDataHandler<S>> {
public:
    static std::string Name() { return std::string(State::Type(S()).Name()); }

    void OnEnterState(S, State::Type previousState) override {
        Tell("enter " + Name() + " from " + std::string(previousState.Name()));
    }
    void OnExitState(S, State::Type nextState) override {
        Tell("leave " + Name() + " for " + std::string(nextState.Name()));
    }
    engine::Routine LoadStateData() override {
        Tell("load " + Name());
        if (frames > 0) {
            co_await engine::Frames(frames);
            Tell(Name() + " is loaded");
        }
    }
    engine::Routine UnloadStateData() override {
        Tell("unload " + Name());
        co_return;
    }
    int frames = 0;  // how long loading takes
};

class StateTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
        story.clear();
        SignIn();  // otherwise all features are locked
        definitions = Object::Create("StateInfo")->Add<StateInfoSingleton>();
        auto* transition = ScreenTransition::Instance();
        transition->ScreenIntroCompleteEvent.Add(transition, [] { Tell("-- covered"); });
        transition->ScreenOutroCompleteEvent.Add(transition, [] { Tell("-- uncovered"); });
    }

    StateInfo& Definition(State::Type state) {
        return *std::ranges::find(definitions->StateInfoList, state, &StateInfo::State);
    }
    template <class S>
    static Screen<S>* Add() {
        return Object::Create(Screen<S>::Name())->template Add<Screen<S>>();
    }
    // Changes to state S, and returns what was logged until the change was over.
    template <class S>
    static std::string Change(State::Type majorOverride = {}) {
        story.clear();
        StateManager::ForceInitSingleton();
        StateManager::ChangeState<S>(majorOverride);
        EXPECT_TRUE(RunUntil([] {
            // If a test has taken a picture, later ones also paint, and the curtain stays closed until that is done.
            WaitForBackgroundWork();
            return !StateManager::IsChangingState();
        }));
        return std::exchange(story, {});
    }

    StateInfoSingleton* definitions = nullptr;
};
