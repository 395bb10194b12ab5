#pragma once
// The gate in front of everything that can be touched.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/ui/event_system.h"

namespace game {

class EventSystemSingleton final : public MonoSingleton<EventSystemSingleton>, public IPersistent {
public:
    engine::Ref<engine::EventSystem> GlobalEventSystem = engine::EventSystem::Make();  // off: nobody hears anything

    // Only these controls take input, and those that always do; until AllowInput.
    static void LimitInput(std::vector<std::string> objects) {
        if (IsNull()) return;
        NOT_BUILT("limits of input");
        Instance()->InputLimited = true;
        Instance()->AllowedObjects = std::move(objects);
    }
    static void AllowInput() {
        if (!IsNull()) Instance()->InputLimited = false;
    }
    bool InputLimited = false;
    std::vector<std::string> AllowedObjects;

    DESCRIBE(EventSystemSingleton)
};

}  // namespace game
