#pragma once
// Messages to the player. Urgent ones show themselves, without the inbox.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class MessageSystem final : public MonoSingleton<MessageSystem> {
public:
    void CheckUrgentMessages() { NOT_BUILT("urgent messages"); }  // shows the next one, when the game is idle

    void Show() { NOT_BUILT("the inbox"); }

    DESCRIBE(MessageSystem)
};

}  // namespace game
