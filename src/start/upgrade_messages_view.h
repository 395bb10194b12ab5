#pragma once
// Tells the player what has changed for him since an older version of the game, one message after the other, when he
// comes to the map or the hub.

#include "core/base/singleton.h"
#include "data/upgrade/upgrade_messages.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"
#include "frame/auto_open_screen.h"

namespace game {

class UpgradeMessagesView final : public MonoSingleton<UpgradeMessagesView>, public IAutoOpenScreen {
public:
    // The same id again replaces the message: work that is repeated tells it once.
    static void QueueMessage(const std::string& id, const UpgradeMessage& message);
    static bool HasPendingMessages();
    bool HasPendingOrActiveMessages() const;

    void ProcessItteration();  // the player has read it: the next one, or on with the game
    bool AutoOpen() override { return DisplayNextMessage(); }

    DESCRIBE(UpgradeMessagesView, base(engine::Component), fields(title, body, content), method(ProcessItteration))

private:
    bool DisplayNextMessage();

    engine::Ref<engine::Text> title, body;
    engine::Ref<engine::Object> content;  // shown while there is a message
};

}  // namespace game
