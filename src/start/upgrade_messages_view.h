#pragma once
// Tells the player what a new version of the game has changed for them: one message after the other, when they come to
// the map or the town.

#include "core/base/singleton.h"
#include "data/upgrade/upgrade_messages.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"
#include "frame/auto_open_screen.h"

namespace game {

class UpgradeMessagesView final : public MonoSingleton<UpgradeMessagesView>, public IAutoOpenScreen {
public:
    // Replaces a pending message with the same id, so that an upgrade that runs again is reported only once.
    static void QueueMessage(const std::string& id, const UpgradeMessage& message);
    static bool HasPendingMessages();
    bool HasPendingOrActiveMessages() const;

    void ProcessItteration();  // the player has read a message: shows the next one, or closes
    bool AutoOpen() override { return DisplayNextMessage(); }

    DESCRIBE(UpgradeMessagesView, base(engine::Component), fields(title, body, content), method(ProcessItteration))

private:
    bool DisplayNextMessage();

    engine::Ref<engine::Text> title, body;
    engine::Ref<engine::Object> content;  // shown while there is a message
};

}  // namespace game
