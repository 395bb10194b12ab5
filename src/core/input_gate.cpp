/*
 * Decides for each tap or drag whether it may reach its target. InputModule hooks the checks into
 * the engine, and the overloads for objects end in the one that takes a name. That one asks in a
 * fixed order: whether input is on at all, whether the name is always allowed, then the filters,
 * and last the current limit.
 */
#include "core/input_gate.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/ui/deliberate.h"

namespace game {

SYSTEM(EventSystemSingleton)

namespace {

// Objects that can be touched whenever input is on. Otherwise the player could get stuck. Some are in no scene yet.
constexpr std::string_view kAlwaysAllowed[] = {
    "UpgradeMessagesContent",     "OpenChestButton", "SkipAllButton", "SkipChestButton", "StatementButton",
    "additional_content_confirm", "SystemMessageOK", "Store",         "SaveAgain",       "PauseScreenResume",
    "EndDialogueButton",          "InputBlocker"};

// Returns the gate, or null if all input is off.
const EventSystemSingleton* OpenGate() {
    // Tested first, so that the checks also work while no gate exists; they then refuse.
    if (EventSystemSingleton::IsNull()) return nullptr;
    const EventSystemSingleton* gate = EventSystemSingleton::Instance();
    return gate->GlobalEventSystem && gate->GlobalEventSystem->Enabled() ? gate : nullptr;
}

}  // namespace

void EventSystemSingleton::LimitInput(std::vector<std::string> objects, std::function<void()> hurry) {
    if (IsNull()) return;
    Instance()->InputLimited = true;
    Instance()->AllowedObjects = std::move(objects);
    Instance()->hurry_ = std::move(hurry);
}

void EventSystemSingleton::AllowInput() {
    if (IsNull()) return;
    // AllowedObjects keeps its old names, which count for nothing while InputLimited is false.
    Instance()->InputLimited = false;
    Instance()->hurry_ = {};
}

void EventSystemSingleton::Hurry() const {
    if (engine::Input::MayEndDoubleClick()) return;
    // Calls a copy, because the callback may end the limit through AllowInput, which would destroy
    // hurry_ while it is still running.
    if (const auto hurry = hurry_) hurry();
}

bool EventSystemSingleton::IsLimited(std::string_view name) const {
    return InputLimited && !engine::Contains(AllowedObjects, name);
}

void EventSystemSingleton::SwitchInput(bool on) {
    EventSystemSingleton* gate = Instance();
    if (gate && gate->GlobalEventSystem) gate->GlobalEventSystem->SetEnabled(on);
}

bool EventSystemSingleton::InputAlwaysAllowed(std::string_view name) {
    return engine::Contains(kAlwaysAllowed, name);
}

bool EventSystemSingleton::PermitInput(const engine::Object* obj) {
    // A tap on nothing is refused in either case, but it can still hurry along whatever holds the
    // limit.
    if (!obj && OpenGate()) OpenGate()->Hurry();  // the player tapped where there is nothing
    return obj && PermitInput(obj->Name());
}

bool EventSystemSingleton::PermitInput(std::string_view objectName) {
    const EventSystemSingleton* gate = OpenGate();
    if (!gate) return false;
    // These names skip the filters as well as the limit, but not the switch above that turns all
    // input off.
    if (objectName.empty() || InputAlwaysAllowed(objectName)) return true;
    for (const FilterFunctions& filter : filters_)
        if (filter.permits_input && !filter.permits_input(objectName)) return false;
    // The limit is tested again after Hurry. If only "BattleButton" is allowed and "MapButton" is
    // tapped, the tap counts if the callback has lifted the limit, and is refused otherwise.
    if (gate->IsLimited(objectName)) gate->Hurry();
    return !gate->IsLimited(objectName);
}

bool EventSystemSingleton::PermitInput(const std::vector<engine::Object*>& objects) {
    if (!OpenGate()) return false;
    // Stops at the first object that is permitted, so the side effects of asking about later ones
    // don't occur.
    return objects.empty() ||
           std::ranges::any_of(objects, [](const engine::Object* object) { return PermitInput(object); });
}

bool EventSystemSingleton::PermitDrag() {
    if (IsNull()) return false;
    for (const FilterFunctions& filter : filters_)
        if (filter.permits_drag && !filter.permits_drag()) return false;
    Instance()->Hurry();
    // A drag has no name to compare, so any limit that is still in force refuses it, whatever
    // AllowedObjects contains.
    return !Instance()->InputLimited;
}

void InputModule::Awake() {
    engine::EventSystem::SetGate({[](engine::Object* object) { return EventSystemSingleton::PermitInput(object); },
                                  [] { return EventSystemSingleton::PermitDrag(); }});
}

}  // namespace game
