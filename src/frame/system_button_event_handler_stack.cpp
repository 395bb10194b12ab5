#include "frame/system_button_event_handler_stack.h"

#include <algorithm>
#include <ranges>

#include "combat/system/combat_system_base.h"
#include "core/input_gate.h"
#include "engine/base/contains.h"
#include "engine/core/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/input.h"
#include "engine/ui/popup.h"
#include "navigation/busy.h"
#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_box.h"

using engine::Input::Key;

namespace game {

SYSTEM(SystemButtonEventHandlerStack)
REGISTER(SystemButtonEventsHandler)

void SystemButtonEventsHandler::OnEnable() {
    SystemButtonEventHandlerStack* all = SystemButtonEventHandlerStack::Instance();
    const engine::Ref<SystemButtonEventsHandler> self = this;
    if (all && !engine::Contains(all->ButtonStack, self)) all->ButtonStack.push_back(self);
}

void SystemButtonEventsHandler::OnDisable() {
    if (!SystemButtonEventHandlerStack::IsNull())
        std::erase(SystemButtonEventHandlerStack::Instance()->ButtonStack,
                   engine::Ref<SystemButtonEventsHandler>(this));
}

void SystemButtonEventsHandler::OnFocus(bool focused) {
    if (focused) came_back_at_ = engine::Clock::RealNow();
}

void SystemButtonEventsHandler::GoBack() const {
    // A press within this many seconds of getting the focus is the click that brought the window to the front.
    constexpr double kFocusClickTime = 0.2;
    const auto* popup = GetObject()->Get<engine::Popup>();
    if ((popup && !popup->HasArrived()) || engine::Input::PressedAt() - came_back_at_ < kFocusClickTime) return;
    BackButtonPressed.Raise();
}

void SystemButtonEventHandlerStack::Update() {
    if (!SystemButtonEnabled) return;
    if (engine::Input::WentDown(Key::Escape)) {
        // The input gate decides by the name of this object. If a tool tip is open, it refuses, and closes that.
        if (!EventSystemSingleton::PermitInput(GetObject())) return;
        GoBack();
    }
    const bool fights = StateManager::CurrentMajorState() == State::Battle() && !CombatSystemBase::IsNull();
    if (fights && engine::Input::WentDown(Key::Return) && !DoesDialogueTakeKeys())
        CombatSystemBase::Instance()->Pause();
}

bool SystemButtonEventHandlerStack::DoesDialogueTakeKeys() {
    const Statement* statement = IsDialogueRunning() ? DialogueSystem::Instance()->CurrentStatement() : nullptr;
    return statement && statement->StatementBox && statement->StatementBox->IsShown();
}

void SystemButtonEventHandlerStack::GoBack() {
    if (engine::Dropdown::CloseOpenList()) return;  // an open dropdown list is in front of everything else
    if (DoesDialogueTakeKeys()) return DialogueSystem::Instance()->BackButtonPressed();
    const ScreenTransition* curtain = ScreenTransition::Existing();
    if (!curtain || curtain->IsTransitionActive()) return;
    if (const SystemButtonEventsHandler* top = Top()) top->BackButtonPressed.Raise();
}

// Returns the position of the object's canvas in the drawing order. Higher ones are in front.
static ptrdiff_t PlaceOf(const engine::Object* object) {
    const auto& canvases = engine::Canvas::InOrder();
    const engine::Canvas* canvas = engine::Canvas::Of(object);
    while (canvas && !canvas->IsDrawnAlone()) canvas = engine::Canvas::Of(canvas->GetObject()->Parent());
    return canvas ? std::ranges::find(canvases, canvas) - canvases.begin() : -1;
}

// Returns the handler that was enabled last, unless a pop-up is in front of it: a screen that was still loading may
// open below a question. Ignores pop-ups that are already closing.
SystemButtonEventsHandler* SystemButtonEventHandlerStack::Top() const {
    SystemButtonEventsHandler* top = nullptr;
    for (const auto& handler : ButtonStack | std::views::reverse) {
        const auto* popup = handler->GetObject()->GetInParents<engine::Popup>();
        if (popup && popup->IsClosing()) continue;
        if (!top || (popup && PlaceOf(handler->GetObject()) > PlaceOf(top->GetObject()))) top = handler;
    }
    return top;
}

}  // namespace game
