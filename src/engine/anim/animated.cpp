#include "engine/anim/animated.h"

#include <algorithm>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/loop.h"

namespace engine {

// All active animated components, in the order of their turns. One that appears during a run joins the next run.
class AnimationList {
public:
    static AnimationList& Instance() {
        static auto* list = new AnimationList;
        return *list;
    }

    void Enter(Animated& one) {
        if (one.listed_) return;
        one.listed_ = true;
        entering_.emplace_back(&one);
    }

    void Run() {
        Update();
        for (const Ref<Animated>& one : all_) {
            if (!one || !one->IsActiveAndEnabled()) continue;
            try {
                one->Animate((one->real_time ? Clock::RealDelta() : Clock::Delta()) * one->speed);
            } catch (...) {
                event::LogFailure();
            }
            task::RunReady();
        }
    }

    Animated::Hurry hurry = Animated::Hurry::Nothing;

private:
    AnimationList() {
        Loop::On(Phase::Animate, [this] { Run(); });
    }

    void Update() {
        std::erase_if(all_, [](const Ref<Animated>& one) {
            if (one && !one->IsActiveAndEnabled()) one->listed_ = false;
            return !one || !one->listed_;
        });
        for (const Ref<Animated>& one : entering_)
            if (one) all_.insert(std::ranges::upper_bound(all_, Turn(one), {}, Turn), one);
        entering_.clear();
    }

    static std::pair<int, uint64_t> Turn(const Ref<Animated>& one) { return {one->UpdateOrder(), one->age_}; }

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
    if (!Exists() || !GetObject()->ActiveInHierarchy()) Vanish();
}

}  // namespace engine
