#include "engine/anim/animator.h"

#include <algorithm>
#include <cmath>

#include "engine/base/contains.h"
#include "engine/platform/main_queue.h"

namespace engine {

REGISTER(Animator)

namespace {

constexpr float kStandInLength = 0.2f;

void Complete(std::vector<Completion<void>>& waiting) {
    for (const Completion<void>& completion : std::exchange(waiting, {})) completion.Complete();
}

// Returns the calls that `waiter` and the components of the object expect. A call that several of them expect is listed
// once, because it reaches every component with that method.
std::vector<std::string> FindExpected(const Object& object, const Component* waiter, std::string_view start) {
    std::vector<std::string> calls;
    const auto add = [&](const Component& component) {
        const std::vector<std::string>* expected = expects::Find(component, start);
        if (!expected) return;
        const std::vector<std::string> known = calls;
        for (const std::string& call : *expected)
            if (!engine::Contains(known, call)) calls.push_back(call);
    };
    for (const auto& component : object.Components()) add(*component);
    if (waiter && waiter->GetObject() != &object) add(*waiter);
    return calls;
}

}  // namespace

// ---- Requests from game code ----

void Animator::SetClips(const std::string& name) {
    if (name == name_) return;
    Reset();
    name_ = name;
    clips_ = name.empty() ? nullptr : ClipSet::Load(name);
    if (IsActiveAndEnabled()) Appear();
}

Async<void> Animator::Trigger(std::string_view name) {
    return Ask(triggers_, name, nullptr);
}

Async<void> Animator::Play(std::string_view state) {
    if (!plays_.empty() && plays_[0].name != state)  // the latest call wins
        for (const Request& request : std::exchange(plays_, {})) request.ended.Complete();
    return Ask(plays_, state, nullptr);
}

Async<void> Animator::Ask(std::vector<Request>& requests, std::string_view name, Component* waiter) {
    auto request = std::ranges::find(requests, name, &Request::name);
    if (request == requests.end()) request = requests.insert(request, {.name = std::string(name)});
    if (waiter) request->waiter = waiter;
    return request->ended.Get();
}

void Animator::ResetTrigger(std::string_view name) {
    const auto trigger = std::ranges::find(triggers_, name, &Request::name);
    if (trigger == triggers_.end()) return;
    trigger->ended.Complete();
    triggers_.erase(trigger);
}

bool Animator::IsSet(std::string_view trigger) const {
    return engine::Contains(triggers_, trigger, &Request::name);
}

void Animator::SetFloat(std::string_view name, float value) {
    const auto known = std::ranges::find(values_, name, &std::pair<std::string, float>::first);
    if (known != values_.end())
        known->second = value;
    else
        values_.emplace_back(name, value);
}

float Animator::GetFloat(std::string_view name) const {
    const auto known = std::ranges::find(values_, name, &std::pair<std::string, float>::first);
    return known == values_.end() ? 0 : known->second;
}

void Animator::Reset() {
    ++changes_;
    for (auto* requests : {&triggers_, &plays_})
        for (const Request& request : std::exchange(*requests, {})) request.ended.Complete();
    Complete(waiting_);
    values_.clear();
    expected_.clear();
    waiter_ = nullptr;
    behind_.reset();
    state_ = {};
    playback_.Rest();
    if (Exists() && IsActiveAndEnabled()) Appear();
}

// ---- In the animation phase ----

// Shows the first state at once, so that the object is never drawn without it.
void Animator::Appear() {
    if (state_.clip || !clips_ || clips_->clips.Empty()) return;
    const Clip* clip = first.empty() ? nullptr : clips_->Find(first);
    if (!clip) clip = &clips_->clips.At(0).second;
    state_ = {clip->name, clip};
    playback_.Begin(*GetObject(), clip);
    playback_.Show(0, clip->blend);
}

void Animator::Animate(float seconds) {
    if (!state_.entered && !TellEntered()) return;
    // A state that begins now only shows its first picture. Its time and its calls start with the next frame.
    if (!TakeRequest()) return;

    const uint32_t change = changes_;
    TellHooks(&StateHook::OnStateUpdate);
    const Clip* clip = state_.clip;
    if (change != changes_ || !clip || seconds <= 0) return;

    const bool hurry = GetHurry() == Hurry::Everything || task::IsHurried(sequence_) ||
                       (GetHurry() == Hurry::StandIns && clip == &stand_in_);
    state_.time += hurry && !clip->loop ? std::max(seconds, clip->length) : seconds;
    state_.age += seconds;
    if (clip != &stand_in_ && !clip->tracks.empty())
        playback_.Show(clip->loop ? std::fmod(state_.time, clip->length) : state_.time, state_.age);
    if (MakeCalls() && !clip->loop && state_.time >= clip->length && !state_.ended) End();
}

// Runs for every animator in every frame, and few have hooks. So the hooks are cached until the components change.
void Animator::TellHooks(void (StateHook::*tell)(Animator&)) {
    const auto& components = GetObject()->Components();
    const std::pair known(components.size(), components.back()->Id());
    if (known != hooks_of_) {
        hooks_of_ = known;
        hooks_.clear();
        for (const auto& component : components)
            if (auto* hook = dynamic_cast<StateHook*>(component.get())) hooks_.emplace_back(hook);
    }
    if (hooks_.empty()) return;
    for (const Ref<StateHook>& hook : std::vector(hooks_))  // a copy: a hook may add or remove others
        if (hook && (hook->state.empty() || IsIn(hook->state))) (hook.Get()->*tell)(*this);
}

bool Animator::TakeRequest() {
    if (!plays_.empty()) {
        const Request play = std::exchange(plays_, {})[0];
        Begin(play, play.name, false);
        return false;
    }
    if (const Transition* transition = FindTransition()) {
        Request request;
        for (const Transition::Condition& condition : transition->conditions) {
            const auto trigger = std::ranges::find(triggers_, condition.parameter, &Request::name);
            if (trigger == triggers_.end()) continue;
            request = std::move(*trigger);
            triggers_.erase(trigger);
        }
        Begin(request, transition->to, false);
        return false;
    }
    for (auto trigger = triggers_.begin(); trigger != triggers_.end(); ++trigger) {
        if (clips_ && clips_->TransitionFor(trigger->name)) continue;  // stays set until its transition is possible
        // A trigger without a transition waits until a stand-in has made all its calls, because game code needs them.
        if (state_.clip == &stand_in_ && !expected_.empty() && trigger->name != state_.name) continue;
        const Request request = std::move(*trigger);
        triggers_.erase(trigger);
        Begin(request, request.name, true);
        return false;
    }
    return true;
}

const Transition* Animator::FindTransition() const {
    if (!clips_) return nullptr;
    using Is = Transition::Condition::Is;
    const auto holds = [&](const Transition::Condition& condition) {
        const float value = GetFloat(condition.parameter);
        switch (condition.is) {
            case Is::Set:
                return value != 0 || IsSet(condition.parameter);
            case Is::Unset:
                return value == 0 && !IsSet(condition.parameter);
            case Is::Equal:
                return value == condition.value;
            case Is::Less:
                return value < condition.value;
            case Is::Greater:
                return value > condition.value;
        }
        return false;
    };
    for (const Transition& transition : clips_->transitions) {
        // A transition from any state may restart the current state only if a trigger is set. Otherwise the state would
        // restart in every frame.
        const bool again = transition.to == state_.name &&
                           std::ranges::none_of(transition.conditions, [&](auto& c) { return IsSet(c.parameter); });
        const bool leaves = transition.from.empty() ? !again : transition.from == state_.name;
        if (leaves && std::ranges::all_of(transition.conditions, holds)) return &transition;
    }
    return nullptr;
}

// Starts the clip called `state`, or a stand-in if there is none. With `return_after`, the previous state resumes after
// a stand-in.
void Animator::Begin(const Request& request, const std::string& state, bool return_after) {
    waiter_ = request.waiter;
    sequence_ = request.sequence;
    expected_ = FindExpected(*GetObject(), waiter_, request.name);
    if (state != request.name)
        for (std::string& call : FindExpected(*GetObject(), waiter_, state)) expected_.push_back(std::move(call));

    State next{state, clips_ ? clips_->Find(state) : nullptr};
    const bool was_stand_in = state_.clip == &stand_in_;
    if (next.clip || !return_after) {
        behind_.reset();
    } else if (!was_stand_in) {
        behind_ = state_;
        behind_->entered = false;
    }
    if (!next.clip) {
        stand_in_ = {.name = state, .length = kStandInLength};
        for (size_t i = 0; i < expected_.size(); ++i)
            stand_in_.events.push_back({kStandInLength * float(i + 1) / float(expected_.size()), expected_[i]});
        next.clip = &stand_in_;
    }
    if (Enter(std::move(next)))
        waiting_.push_back(request.ended);
    else
        request.ended.Complete();
}

bool Animator::Enter(State next) {
    Complete(waiting_);
    const uint32_t change = ++changes_;
    TellHooks(&StateHook::OnStateExit);
    if (change != changes_) return false;
    state_ = std::move(next);
    if (state_.clip && state_.clip != &stand_in_ && state_.age == 0) {
        playback_.Begin(*GetObject(), state_.clip);
        playback_.Show(0, 0);
    }
    return TellEntered();
}

bool Animator::TellEntered() {
    const uint32_t change = changes_;
    state_.entered = true;
    TellHooks(&StateHook::OnStateEnter);
    return change == changes_;
}

// Makes all calls that are due, in order. A loop counts as ended after its first round.
bool Animator::MakeCalls() {
    const Clip& clip = *state_.clip;
    while (true) {
        while (state_.next_event < clip.events.size() && clip.events[state_.next_event].at <= state_.time)
            if (!Call(clip.events[state_.next_event++])) return false;
        if (!clip.loop || state_.time < clip.length) return true;
        if (!state_.ended && !End()) return false;
        state_.time -= clip.length;
        state_.next_event = 0;
    }
}

bool Animator::Call(ClipEvent event) {
    const uint32_t change = changes_;
    if (const auto expected = std::ranges::find(expected_, event.call); expected != expected_.end())
        expected_.erase(expected);
    bool taken = false;
    const auto& components = GetObject()->Components();
    for (size_t i = 0; i < components.size(); ++i)  // by index: a call may add components or destroy the object
        if (components[i]->Exists()) taken |= CallMethod(*components[i], event.call, event.with);
    if (waiter_ && waiter_->GetObject() != GetObject()) taken |= CallMethod(*waiter_, event.call, event.with);
    if (!taken)
        ReportAnimation(name_ + "/" + state_.name + ": no component of '" + Name() + "' has a method '" + event.call +
                        "'");
    return change == changes_ && Exists() && IsActiveAndEnabled();
}

bool Animator::End() {
    state_.ended = true;
    const Clip& clip = *state_.clip;
    const bool has_next = !clip.then.empty() && clips_->Find(clip.then);
    // The clip should have made these calls. Make them now, because otherwise the game would wait for them for ever.
    while (!has_next && !expected_.empty()) {
        const std::string call = expected_.front();
        ReportAnimation(name_ + "/" + clip.name + " ends without calling '" + call + "'");
        if (!Call({.call = call})) return false;
    }
    Complete(waiting_);
    if (has_next) return Enter({clip.then, clips_->Find(clip.then)});
    if (behind_) return Enter(*std::exchange(behind_, std::nullopt));
    return true;
}

Async<void> Play(Ref<Animator> animator, std::string_view name, Component* waiter) {
    Object* object = waiter->GetObject();
    if (animator && animator->Enabled() && animator->GetObject()->ActiveInHierarchy())
        return animator->Ask(animator->triggers_, name, waiter);
    if (!object->ActiveInHierarchy()) {  // nothing plays on a hidden object, but `waiter` must get its calls
        PostToMain([waiter = Ref(waiter), calls = FindExpected(*object, nullptr, name)] {
            for (const std::string& call : calls)
                if (waiter) CallMethod(*waiter, call);
        });
        return CompletedAsync();
    }
    // Use an animator that has no clips, so that the stand-in doesn't interrupt another animation.
    const std::vector<Animator*> own = object->GetAll<Animator>();
    const auto free =
        std::ranges::find_if(own, [](Animator* each) { return each->Clips().empty() && each->Enabled(); });
    animator = free != own.end() ? *free : object->Add<Animator>();
    return animator->Ask(animator->triggers_, name, waiter);
}

}  // namespace engine
