#pragma once
// The button on the map and in the town that leads to the boosters. It shows the icons of all active ones in turn.

#include "content/types/vocabulary.h"
#include "core/base/listeners.h"
#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"

namespace game {

class BoosterIcon final : public engine::Component {
public:
    BoosterType Type = BoosterType::None;
    void SetIcon(BoosterType type);
    void SetActive(bool active) { GetObject()->SetActive(active); }

    DESCRIBE(BoosterIcon, base(engine::Component), fields(Icon))

private:
    engine::Ref<engine::Image> Icon;
};

class BoosterIcons final : public engine::Component {
public:
    void Init();  // adds icons for the active boosters, and removes those of boosters that have run out
    void AddIcon(BoosterType type);
    void RemoveIcon(BoosterType type);

    void OnEnable() override { Start(Rotate()); }

    DESCRIBE(BoosterIcons, base(engine::Component), fields(IconTemplate, IconsAnimator, SwitchTimeInSec))

private:
    engine::Routine Rotate();
    void ShowNext();

    engine::Ref<BoosterIcon> IconTemplate;
    engine::Ref<engine::Animator> IconsAnimator;
    float SwitchTimeInSec = 2;
    std::vector<engine::Ref<BoosterIcon>> Icons;
    engine::Ref<BoosterIcon> currentActiveIcon;
};

class BoosterButton final
    : public ListenerHandlerSingleton<BoosterButton, IStateHandler<State::Map>, IStateHandler<State::Hub>> {
public:
    void SetButton();

    void OnEnterState(State::Map, State::Type) override { SetButton(); }
    void OnEnterState(State::Hub, State::Type) override { SetButton(); }
    using IStateHandler<State::Map>::OnExitState;
    using IStateHandler<State::Hub>::OnExitState;

    DESCRIBE(BoosterButton, base(engine::Component), fields(ActiveBoosters, Icons), optional(HighlightButton))

private:
    void OnAwake() override;
    void BoosterActivated(BoosterType type);
    void BoosterDeactivated(BoosterType type);

    engine::Ref<engine::Object> ActiveBoosters, HighlightButton;  // shown while any is active; hidden after its lesson
    engine::Ref<BoosterIcons> Icons;
    TimerManager::TimerHandle next_end_;  // fires when the next active booster runs out
};

}  // namespace game
