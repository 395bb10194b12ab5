#pragma once
// Decides which objects the player can touch. Tutorials and scripted scenes can limit input to certain objects. Tool
// tips, dialogues and the curtain between two screens can also refuse it.
//
//   EventSystemSingleton::LimitInput({"BattleButton"});     // an empty list: only what is always allowed
//   ...
//   EventSystemSingleton::AllowInput();

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/base/singleton.h"
#include "engine/ui/event_system.h"

namespace game {

class EventSystemSingleton final : public MonoSingleton<EventSystemSingleton>, public IPersistent {
public:
    // Replaces an earlier limit. `hurry` is for limits that last while something is shown. A tap or drag that the limit
    // would refuse calls `hurry` first, unless the tap may be the second half of a double click. If `hurry` ends the
    // limit, the tap or drag counts.
    static void LimitInput(std::vector<std::string> objects, std::function<void()> hurry = {});
    static void AllowInput();
    static void SwitchInput(bool on);  // turns all input on or off, independent of the limit

    // Whether an object can be touched now. This has side effects: it can close a tool tip, or repeat a lesson's hint.
    static bool PermitInput(const engine::Object* obj);
    static bool PermitInput(std::string_view objectName);
    // Whether any of the objects can be touched; for an empty list, whether input is on.
    static bool PermitInput(const std::vector<engine::Object*>& objects);
    static bool PermitDrag();
    static bool InputAlwaysAllowed(std::string_view name);

    // Other systems that can refuse input. They are asked in this order, up to the first refusal, since the checks have
    // side effects. They belong to higher layers, so they register themselves here when the program starts.
    enum class InputFilter { ToolTip, Tutorial, Dialogue };
    struct FilterFunctions {
        bool (*permits_input)(std::string_view name);
        bool (*permits_drag)();
    };
    static bool SetFilter(InputFilter filter, FilterFunctions functions) {
        return filters_[size_t(filter)] = functions, true;
    }

    engine::Ref<engine::EventSystem> GlobalEventSystem;  // while it is disabled, all input is off
    bool InputLimited = false;
    std::vector<std::string> AllowedObjects;

    void Awake() override { GlobalEventSystem = engine::EventSystem::Make(); }

    DESCRIBE(EventSystemSingleton)

private:
    bool IsLimited(std::string_view name) const;
    void Hurry() const;

    std::function<void()> hurry_;
    static inline std::array<FilterFunctions, 3> filters_{};
};

// Makes the engine ask the gate before it delivers a press, a click or a drag.
class InputModule final : public engine::Component {
public:
    void Awake() override;
    void OnDestroy() override { engine::EventSystem::SetGate({}); }
};

}  // namespace game
