/*
 * Gives active animated components their turns. Enabling one puts it into a waiting list; each run
 * first drops inactive entries and sorts in the new ones, then animates them by UpdateOrder and
 * age.
 */
#include "engine/anim/animated.h"

#include <algorithm>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/loop.h"

namespace engine {

// All active animated components, in the order of their turns. One that is added during a run joins the next run.
class AnimationList {
public:
    static AnimationList& Instance() {
        static auto* list = new AnimationList;
        return *list;
    }

    void Enter(Animated& component) {
        if (component.listed_) return;
        component.listed_ = true;
        entering_.emplace_back(&component);
    }

    void Run() {
        Update();
        for (const Ref<Animated>& component : all_) {
            // A component that ran earlier in this loop may have disabled or destroyed this one
            // since Update.
            if (!component || !component->IsActiveAndEnabled()) continue;
            try {
                component->Animate((component->real_time ? Clock::RealDelta() : Clock::Delta()) * component->speed);
            } catch (...) {
                event::LogFailure();
            }
            // Tasks that are ready now run before the next component's turn.
            task::RunReady();
        }
    }

    Animated::Hurry hurry = Animated::Hurry::Nothing;

private:
    AnimationList() {
        Loop::On(Phase::Animate, [this] { Run(); });
    }

    void Update() {
        std::erase_if(all_, [](const Ref<Animated>& component) {
            // Clearing the flag lets Enter list the component again when it is enabled later.
            if (component && !component->IsActiveAndEnabled()) component->listed_ = false;
            return !component || !component->listed_;
        });
        // With UpdateOrder 0 and ages 3 and 7 listed, age 5 lands between them. Destroyed entries
        // were erased above, so Turn can read each one.
        for (const Ref<Animated>& component : entering_)
            if (component) all_.insert(std::ranges::upper_bound(all_, Turn(component), {}, Turn), component);
        entering_.clear();
    }

    static std::pair<int, uint64_t> Turn(const Ref<Animated>& component) {
        return {component->UpdateOrder(), component->age_};
    }

    std::vector<Ref<Animated>> all_, entering_;
};

void Animated::SetHurry(Hurry hurry) {
    AnimationList::Instance().hurry = hurry;
}
Animated::Hurry Animated::GetHurry() {
    return AnimationList::Instance().hurry;
}

void Animated::OnEnable() {
    AnimationList::Instance().Enter(*this);
    Appear();
}

void Animated::OnDisable() {
    // A hidden parent counts as well, because the whole hierarchy is asked.
    if (!Exists() || !GetObject()->ActiveInHierarchy()) Vanish();
}

}  // namespace engine
