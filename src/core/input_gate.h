#pragma once
// The gate in front of everything that can be touched. Tutorials and scripted moments leave open only what they name;
// tool tips, dialogues and the curtain between two screens have their say, too.
//
//   EventSystemSingleton::LimitInput({"BattleButton"});     // an empty list: nothing but what is always allowed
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
    // Replaces an earlier limit. Where something is shown, nobody has to wait for it: whom the limit would refuse calls
    // `hurry` first. If that ends the limit, his tap counts.
    static void LimitInput(std::vector<std::string> objects, std::function<void()> hurry = {});
    static void AllowInput();
    static void SwitchInput(bool on);  // all of it, whatever is limited

    // Whether a control may be touched now. Asking can close an open tool tip, and a tutorial may shake its head.
    static bool PermitInput(const engine::Object* obj);
    static bool PermitInput(std::string_view objectName);
    static bool PermitInput(const std::vector<engine::Object*>& objects);  // any of them; yes for none
    static bool PermitDrag();
    static bool InputAlwaysAllowed(std::string_view name);

    // Who else has a say, in this order, up to the first refusal: asking has effects. They stand above the gate, and
    // give their functions here as the program starts.
    enum class Voice { ToolTip, Lesson, Talk };
    struct Say {
        bool (*permits_input)(std::string_view name);
        bool (*permits_drag)();
    };
    static bool Heed(Voice voice, Say say) { return voices_[size_t(voice)] = say, true; }

    engine::Ref<engine::EventSystem> GlobalEventSystem;  // while it is off, nobody hears anything
    bool InputLimited = false;
    std::vector<std::string> AllowedObjects;

    void Awake() override { GlobalEventSystem = engine::EventSystem::Make(); }

    DESCRIBE(EventSystemSingleton)

private:
    bool IsLimited(std::string_view name) const;
    void Hurry() const;

    std::function<void()> hurry_;
    static inline std::array<Say, 3> voices_{};
};

// Lets the engine ask at the gate before it brings a press, a click or a drag to anybody.
class InputModule final : public engine::Component {
public:
    void Awake() override;
    void OnDestroy() override { engine::EventSystem::SetGate({}); }
};

}  // namespace game
