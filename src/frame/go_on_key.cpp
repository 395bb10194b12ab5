// Enter and Space continue a dialogue. Otherwise, they press the golden button of the screen if there is only one, and
// its Deliberate component says that it costs nothing.

#include "combat/system/combat_system_base.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/scene/atlas.h"
#include "engine/ui/button.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "frame/system_button_event_handler_stack.h"
#include "tutorial/dialogue/dialogue_system.h"

namespace game {
namespace {

// Seconds that a player who keeps pressing needs to notice that the target has changed.
constexpr double kNoticeTime = 0.7;

struct LastPress {
    engine::Ref<engine::Object> on;
    double at = -kNoticeTime;
};
LastPress last_press;
const bool reset = engine::Loop::OnReload([] { last_press = {}; });

bool IsGolden(const engine::Object* object) {
    const auto* button = object->Get<engine::Button>();
    const auto* face = button ? dynamic_cast<const engine::Image*>(button->Target()) : nullptr;
    return face && face->Sprite().Name() == engine::FindSprite("ui/gold").Name();
}

engine::Object* FindGoldenButton() {
    std::vector<engine::Object*> golden = engine::Finger::Choices();
    std::erase_if(golden, [](const engine::Object* choice) { return !IsGolden(choice); });
    const auto* mark = golden.size() == 1 ? golden.front()->Get<engine::Deliberate>() : nullptr;
    return mark && mark->guards != engine::Deliberate::Guard::Owned ? golden.front() : nullptr;
}

void GoOn() {
    if (!engine::Input::WasConfirmPressed()) return;
    if (!CombatSystemBase::IsNull() && CombatSystemBase::Instance()->Paused &&
        engine::Input::WentDown(engine::Input::Key::Return))
        return;  // Enter pauses a battle, so the same key must not press the golden button that resumes it
    const bool in_dialogue = SystemButtonEventHandlerStack::DoesDialogueTakeKeys();
    engine::Object* next = in_dialogue ? DialogueSystem::Instance()->GetObject() : FindGoldenButton();
    const double now = engine::Clock::RealNow();
    if (!next || (last_press.on != next && now - last_press.at < kNoticeTime)) return;
    last_press = {next, now};
    if (in_dialogue) return DialogueSystem::Instance()->BackButtonPressed();
    const engine::Vec2 mouse = engine::Input::PointerPosition();
    engine::Finger::Tap(next);
    engine::Input::Move(mouse);
}

const bool hooked = (engine::Loop::On(engine::Phase::EndOfFrame, GoOn), true);

}  // namespace
}  // namespace game
