#pragma once
// What an upgrade of his save has to tell the player: a title and some lines, by the ids of their texts. It waits among
// the preferences until he has seen it, however often the game starts meanwhile.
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
    std::vector<std::string> BodyLocIDs;  // each with what fills its {0}, {1} and {2}: "LOC_X<3<6"

    template <class... Params>
    void AddMessage(std::string message, const Params&... params) {
        ((message += "<" + engine::ToText(params)), ...);
        BodyLocIDs.push_back(std::move(message));
    }

    std::string ToString() const;
    void FromString(std::string_view data);  // empty when it can't be read

    static std::string Evaluate(const std::string& line);  // as the player reads it
};

namespace upgrade_messages {
// The same id again replaces the message: work that is repeated tells it once.
void Queue(const std::string& id, const UpgradeMessage& message);
std::vector<std::string> Pending();  // their ids
UpgradeMessage TakeNext();           // one without a body when none is left
}  // namespace upgrade_messages

}  // namespace game
