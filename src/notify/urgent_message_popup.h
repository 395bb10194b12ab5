#pragma once
// Shows a message that can't wait until the player opens the inbox.

#include <memory>

#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

class LetterSheet;
class UserMessage;

class UrgentMessagePopup final : public engine::Component {
public:
    void Show(const std::shared_ptr<UserMessage>& message);
    void Hide();  // then shows the next urgent message, if there is one

    DESCRIBE(UrgentMessagePopup, base(engine::Component), fields(Subject, Message, Sheet), method(Hide))

private:
    engine::Ref<engine::Text> Subject, Message;
    engine::Ref<LetterSheet> Sheet;
};

}  // namespace game
