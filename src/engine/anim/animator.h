#pragma once
// Animators play what a file of clips holds (see clip.h), one state at a time. In this game an animation is a clock:
// hits land, banners end and screens move on because a clip calls a method by name.
//
// Whoever goes on because of such a call says so once, and starts the animation with Play. Then the calls come in any
// case: where clip, file or animator is missing, a short stand-in makes them in order, on later frames, and ends.
//
//   class Banner final : public Component {
//       void Show() {
//           shown = true;
//           Play(animator, "show", this);                     // or: co_await Play(...), until it has ended
//       }
//       void OnShown() { shown = false; }                     // called by the clip
//       static inline const Expects<Banner> expects{{"show", {"OnShown"}}};
//       DESCRIBE(Banner, base(Component), fields(animator), method(OnShown))
//   };
//
// Everything else is plain: animator->Trigger("pulse").

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/anim/animated.h"
#include "engine/anim/clip.h"
#include "engine/anim/clip_picture.h"
#include "engine/data/describe.h"

namespace engine {

// What a component waits for, per trigger or state: the calls of the clip, in order.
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
    std::string first;  // the state to start in; empty: the first clip of the file

    // Stays set until a transition takes it. Without a transition of its own it leads to the state of that name.
    // What it gives ends with that state, however that comes about.
    Async<void> Trigger(std::string_view name);
    void ResetTrigger(std::string_view name);
    Async<void> Play(std::string_view state);  // whatever the transitions say; also again from its start

    // For the conditions of transitions.
    void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
    void SetInt(std::string_view name, int value) { SetFloat(name, float(value)); }
    void SetFloat(std::string_view name, float value);
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
    int GetInt(std::string_view name) const { return int(GetFloat(name)); }
    float GetFloat(std::string_view name) const;

    // Changes come in the animation phase of a frame, never inside the calls above.
    const std::string& StateName() const { return state_.name; }  // "Idle" where there are no clips
    bool IsIn(std::string_view state) const { return state_.name == state; }

    // Back to the first state, everything unset. Hiding the object does the same; disabling the animator pauses it.
    void Reset();

private:
    friend Async<void> Play(Ref<Animator> animator, std::string_view name, Component* who);

    // A trigger or a state that was asked for.
    struct Request {
        std::string name;
        Ref<Component> who;
        Completion<void> ended;
        uint16_t sequence = task::running_sequence;
    };
    struct State {
        std::string name = "Idle";
        const Clip* clip = nullptr;
        float time = 0, age = 0;  // a loop's time starts anew, its age doesn't
        size_t next_event = 0;
        bool entered = false, ended = false;
    };

    void Appear() override;
    void Vanish() override { Reset(); }
    void Animate(float seconds) override;

    Async<void> Ask(std::vector<Request>& requests, std::string_view name, Component* who);
    void Begin(const Request& request, const std::string& state, bool return_after);
    const Transition* FindTransition() const;
    bool IsSet(std::string_view trigger) const;

    void TellHooks(void (StateHook::*tell)(Animator&));
    // These tell whether the state is still the same afterwards: whoever is called may change everything.
    bool TakeRequest();
    bool Enter(State next);
    bool TellEntered();
    bool MakeCalls();
    bool Call(ClipEvent event);
    bool End();

    std::string name_;
    std::shared_ptr<const ClipSet> clips_;
    ClipPicture picture_;
    State state_;
    uint32_t changes_ = 0;                   // of the state
    std::vector<Request> triggers_, plays_;  // not taken yet
    std::vector<std::pair<std::string, float>> values_;

    std::vector<Completion<void>> waiting_;  // for the end of the state
    Ref<Component> who_;                     // started it, and gets its calls, too
    uint16_t sequence_ = 0;                  // in which it was started: who hurries that hurries the state
    std::vector<std::string> expected_;      // calls that are still to come
    Clip stand_in_;
    std::optional<State> behind_;  // what goes on after a stand-in

    std::vector<Ref<StateHook>> hooks_;       // on the object ...
    std::pair<size_t, uint64_t> hooks_of_{};  // ... when it had so many components, this the last

    DESCRIBE(Animator, base(Animated), property(Clips, "clips"), fields(first))
};

// Code that runs with the states of the animator on the same object.
class StateHook : public Component {
public:
    std::string state;  // only with this one; empty: with each
    virtual void OnStateEnter(Animator&) {}
    virtual void OnStateUpdate(Animator&) {}  // once a frame
    virtual void OnStateExit(Animator&) {}

    DESCRIBE(StateHook, base(Component), fields(state))
};

// Starts a trigger or state that `who` waits for. Works without an animator, too.
Async<void> Play(Ref<Animator> animator, std::string_view name, Component* who);

// The line by which a class declares what it waits for (see above).
template <class Waiter>
class Expects {
public:
    Expects(std::initializer_list<Expected> all);
};

// Clips that lack a call which somebody waits for, one line each. Looks at an object and all below it, or at all loaded
// ones, inactive ones too.
std::vector<std::string> FindMissingCalls(const Object* root = nullptr);

namespace expects {
void Add(bool (*is_waiter)(const Component&), std::vector<Expected> all);
const std::vector<std::string>* Find(const Component& waiter, std::string_view start);
}  // namespace expects

template <class Waiter>
Expects<Waiter>::Expects(std::initializer_list<Expected> all) {
    expects::Add([](const Component& one) { return dynamic_cast<const Waiter*>(&one) != nullptr; }, all);
}

}  // namespace engine
