#pragma once
// An Animator plays the clips of one file (see clip.h), one state at a time. Game logic depends on them: chests open,
// banners end and screens move on because a clip calls a method by name.
//
// A component that waits for such calls declares them with Expects, and starts the animation with Play. Then the calls
// also come if the clip, its file or the animator is missing: a short stand-in clip makes them in order, in later
// frames.
//
//   class Banner final : public Component {
//       void Show() {
//           shown = true;
//           Play(animator, "show", this);                     // or: co_await Play(...), until the clip has ended
//       }
//       void OnShown() { shown = false; }                     // called by the clip
//       static inline const Expects<Banner> expects{{"show", {"OnShown"}}};
//       DESCRIBE(Banner, base(Component), fields(animator), method(OnShown))
//   };
//
// If no code waits for the calls of an animation, animator->Trigger("pulse") is enough.

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/anim/animated.h"
#include "engine/anim/clip.h"
#include "engine/anim/clip_playback.h"
#include "engine/data/describe.h"

namespace engine {

// The calls that a component expects, in order, after a certain trigger or state has started.
struct Expected {
    std::string start;
    std::vector<std::string> calls;
};

class StateHook;

class Animator final : public Animated {
public:
    // "panel" is assets/animations/panel.json.
    const std::string& Clips() const { return name_; }
    void SetClips(const std::string& name);
    std::string first;  // the state to start in; if the file has no such clip, its first one

    // Sets a trigger, which stays set until a transition uses it. If no transition of the file depends on it, the state
    // with the same name starts. The result completes when the started state ends for any reason (a loop: after its
    // first round), or when the trigger is reset.
    Async<void> Trigger(std::string_view name);
    void ResetTrigger(std::string_view name);
    Async<void> Play(std::string_view state);  // starts a state regardless of transitions; restarts it if it is playing

    // Parameters for the conditions of transitions.
    void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
    void SetInt(std::string_view name, int value) { SetFloat(name, float(value)); }
    void SetFloat(std::string_view name, float value);
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
    int GetInt(std::string_view name) const { return int(GetFloat(name)); }
    float GetFloat(std::string_view name) const;

    // Trigger and Play take effect in the animation phase of a frame: they don't change the state at once.
    const std::string& StateName() const { return state_.name; }  // "Idle" while hidden, or without a clip or stand-in
    bool IsIn(std::string_view state) const { return state_.name == state; }

    // Returns to the first state, and clears all triggers and parameters. Hiding the object does the same, unless the
    // animator is disabled: then it is only paused.
    void Reset();

private:
    friend Async<void> Play(Ref<Animator> animator, std::string_view name, Component* waiter);

    // A pending call of Trigger or Play.
    struct Request {
        std::string name;
        Ref<Component> waiter;
        Completion<void> ended;
        uint16_t sequence = task::running_sequence;
    };
    struct State {
        std::string name = "Idle";
        const Clip* clip = nullptr;
        float time = 0, age = 0;  // seconds; every round of a loop resets time, but not age
        size_t next_event = 0;
        bool entered = false, ended = false;
    };

    void Appear() override;
    void Vanish() override { Reset(); }
    void Animate(float seconds) override;

    Async<void> Ask(std::vector<Request>& requests, std::string_view name, Component* waiter);
    void Begin(const Request& request, const std::string& state, bool return_after);
    const Transition* FindTransition() const;
    bool IsSet(std::string_view trigger) const;

    void TellHooks(void (StateHook::*tell)(Animator&));
    // These return false if the caller must stop, for example because a called component has changed the state.
    bool TakeRequest();
    bool Enter(State next);
    bool TellEntered();
    bool MakeCalls();
    bool Call(ClipEvent event);
    bool End();

    std::string name_;
    std::shared_ptr<const ClipSet> clips_;
    ClipPlayback playback_;
    State state_;
    uint32_t changes_ = 0;                   // counts the changes of state_
    std::vector<Request> triggers_, plays_;  // pending
    std::vector<std::pair<std::string, float>> values_;

    std::vector<Completion<void>> waiting_;  // completed when the state ends
    Ref<Component> waiter_;                  // started the state, and gets its calls, too
    uint16_t sequence_ = 0;                  // the Sequence that started the state; hurrying it hurries the state
    std::vector<std::string> expected_;      // calls that the state still has to make
    Clip stand_in_;
    std::optional<State> behind_;  // the state to return to after a stand-in

    // The hooks on the object, cached together with the number of its components and the id of the last one. If either
    // of these changes, the hooks are searched again.
    std::vector<Ref<StateHook>> hooks_;
    std::pair<size_t, uint64_t> hooks_of_{};

    DESCRIBE(Animator, base(Animated), property(Clips, "clips"), fields(first))
};

// Base class for components that react to the states of the animator on the same object.
class StateHook : public Component {
public:
    std::string state;  // the state to react to; empty: all
    virtual void OnStateEnter(Animator&) {}
    virtual void OnStateUpdate(Animator&) {}  // once a frame, usually beginning in the frame after OnStateEnter
    virtual void OnStateExit(Animator&) {}

    DESCRIBE(StateHook, base(Component), fields(state))
};

// Starts a trigger or state whose calls `waiter` expects. They also come if `animator` is null.
Async<void> Play(Ref<Animator> animator, std::string_view name, Component* waiter);

// Declares the calls that a class expects, as in the example at the top of this file.
template <class Waiter>
class Expects {
public:
    Expects(std::initializer_list<Expected> all);
};

// Returns one line for every call that a component expects but no clip makes. Checks `root` and all objects below it,
// or all loaded objects; inactive ones, too.
std::vector<std::string> FindMissingCalls(const Object* root = nullptr);

namespace expects {
void Add(bool (*is_waiter)(const Component&), std::vector<Expected> all);
const std::vector<std::string>* Find(const Component& waiter, std::string_view start);
}  // namespace expects

template <class Waiter>
Expects<Waiter>::Expects(std::initializer_list<Expected> all) {
    expects::Add([](const Component& component) { return dynamic_cast<const Waiter*>(&component) != nullptr; }, all);
}

}  // namespace engine
