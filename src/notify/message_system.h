#pragma once
// Messages to the player, and what he has left lying about. Urgent messages show themselves, without the inbox.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"
#include "engine/ui/popup.h"

namespace game {

class MessageSystem final : public MonoSingleton<MessageSystem> {
public:
    void CheckUrgentMessages() { NOT_BUILT("urgent messages"); }  // shows the next one, when the game is idle

    void Show();  // so far only the rewards that wait: no letters yet

    DESCRIBE(MessageSystem, base(engine::Component), fields(LostProperty))

private:
    engine::Ref<engine::Popup> LostProperty;
};

}  // namespace game
