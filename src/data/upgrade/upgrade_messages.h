#pragma once
// Tells the player what has happened to their save, mostly an upgrade: a title and some lines, as ids of texts. The
// message stays in the preferences until it is shown, even if the game is restarted.
//
//   UpgradeMessage message{"LOC_UP_7_8_HEADER"};
//   message.AddMessage("LOC_UP_7_8_MEDALS_B", 3);       // "{0} new medals"

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/text.h"

namespace game {

struct UpgradeMessage {
    std::string TitleLocID;
    std::vector<std::string> BodyLocIDs;  // each with the values for {0}, {1} and {2}: "LOC_X<3<6"

    template <class... Params>
    void AddMessage(std::string message, const Params&... params) {
        ((message += "<" + engine::ToText(params)), ...);
        BodyLocIDs.push_back(std::move(message));
    }

    std::string ToString() const;
    void FromString(std::string_view data);  // changes nothing if `data` has no title or no lines

    static std::string Evaluate(const std::string& line);  // the localised text; the id itself if there is none
};

namespace upgrade_messages {
// Replaces a message with the same id, so that a step that is repeated tells the player only once.
void Queue(const std::string& id, const UpgradeMessage& message);
std::vector<std::string> Pending();  // the ids of all messages in the queue
UpgradeMessage TakeNext();           // removes and returns the next message; its body is empty if there is none
}  // namespace upgrade_messages

}  // namespace game
