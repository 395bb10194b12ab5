#pragma once
// A message in the player's inbox.

#include "core/record/data_object.h"

namespace game {

class UserMessage final : public ListDataObject<UserMessage> {
public:
    Property<std::string> ID{this, "ID"};
    Property<std::string> Subject{this, "Subject"};
    Property<std::string> Message{this, "Message"};
    Property<bool> Read{this, "Read"};
    Property<bool> Urgent{this, "Urgent"};  // pops up by itself
    // Milliseconds since 1970 if above 1262277040000, else whole seconds of server time.
    Property<std::int64_t> TimeStamp{this, "TimeStamp"};
    Property<bool> ShowReply{this, "ShowReply"};  // has a button for a reply

    std::string DBKey() const override { return ID; }
    bool FromDBDictionary(const engine::Json& dictionary, std::string_view key) override;

    DESCRIBE(UserMessage, required(ID, "_ID"), required(Subject, "_Subject"), required(Message, "_Message"),
             required(Read, "_Read"), required(Urgent, "_Urgent"), required(TimeStamp, "_TimeStamp"),
             required(ShowReply, "_ShowReply"))
};

}  // namespace game
