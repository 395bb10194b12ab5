#pragma once
// The schedule of the hatcheries for certain elements, which open only on certain days. Also the buttons that lead to
// the screen of the hatcheries, and show whether a hatching is free.

#include "content/types/vocabulary.h"
#include "core/base/listeners.h"
#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"

namespace game {

class GachaElementalSchedule;

class GachaElementalScheduleIcon final : public engine::Component {
public:
    ElementType Element{};
    void SetStatus(bool active);
    void ChangeAvailableInType();  // called by the icon's button: shows when this element hatches next

    DESCRIBE(GachaElementalScheduleIcon, base(engine::Component), fields(Element, Active, Inactive),
             method(ChangeAvailableInType))

private:
    engine::Ref<engine::Object> Active, Inactive;
};

class GachaElementalSchedule final : public engine::Component {
public:
    void Open(ElementType element);
    void Close();
    void ChangeAvailableIn(ElementType element);  // shows when this element hatches next

    void OnDisable() override { StopTimers(); }

    DESCRIBE(GachaElementalSchedule, base(engine::Component),
             fields(Title, CurrentElement, CurrentChanges, AvailableIn, ElementalIcons), method(Close))

private:
    void UpdateAvailableIn();
    void UpdateCurrentChanges();
    void StopTimers();

    engine::Ref<engine::Text> Title, CurrentElement, CurrentChanges, AvailableIn;
    std::vector<engine::Ref<GachaElementalScheduleIcon>> ElementalIcons;
    ElementType CurrentElementType{};  // selected by the player
    TimerManager::TimerHandle ChangeTimerHandle, AvailableTimerHandle;
};

// The best that the hatcheries offer at the moment: a free hatching, one for an ad, or one for a ticket. Time: none of
// these, so the player must pay, or wait for the next free one.
enum class GachaSign { Time, Ticket, Film, Free };

class GachaNavIconController final
    : public ListenerHandlerComponent<IStateHandler<State::Hub>, IStateHandler<State::Map>> {
public:
    void UpdateAnimState();
    void UpdateTimer();
    void StopTimer() { TimerManager::ClearTimer(TimerHandle); }

    int StateListenerPriority(State::Hub) const override { return 1; }
    int StateListenerPriority(State::Map) const override { return 1; }
    void OnEnterState(State::Hub, State::Type) override { UpdateAnimState(); }
    void OnExitState(State::Hub, State::Type) override { StopTimer(); }
    void OnEnterState(State::Map, State::Type) override { UpdateAnimState(); }
    void OnExitState(State::Map, State::Type) override { StopTimer(); }

    DESCRIBE(GachaNavIconController, base(engine::Component), fields(AnimatorComponent, TimerText, FreeText))

private:
    GachaSign shown_ = GachaSign::Time;
    engine::Ref<engine::Animator> AnimatorComponent;
    engine::Ref<engine::Text> TimerText, FreeText;
    TimerManager::TimerHandle TimerHandle;
};

}  // namespace game
