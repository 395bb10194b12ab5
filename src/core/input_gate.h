#pragma once
// The gate in front of everything that can be touched.

#include "core/base/singleton.h"
#include "engine/ui/event_system.h"

namespace game {

class EventSystemSingleton final : public MonoSingleton<EventSystemSingleton>, public IPersistent {
public:
    engine::Ref<engine::EventSystem> GlobalEventSystem = engine::EventSystem::Make();  // off: nobody hears anything

    DESCRIBE(EventSystemSingleton)
};

}  // namespace game
