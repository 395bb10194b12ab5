#pragma once
// A row of the inbox, with the message's sender, its subject and its present. A tap opens it; only one is open at a
// time.

#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class LetterSheet;
class UserMessage;

class MessageItem final : public engine::Component {
public:
    std::shared_ptr<UserMessage> Message;
    bool IsExpanded = false;

    void SetData(std::shared_ptr<UserMessage> message);
    void Refresh();  // call this after the letter was read or its present was taken
    void Tap();
    void CollapseItem();
    void DeleteItem();
    void Reply();

    DESCRIBE(MessageItem, base(engine::Component),
             fields(Sheet, Unread, PanelBG, UrgentSprite, NormalSprite, ReadSprite, Gift, Taken), method(Tap))

private:
    engine::Ref<LetterSheet> Sheet;
    engine::Ref<engine::Object> Unread, Gift, Taken;
    engine::Ref<engine::Image> PanelBG;
    engine::Sprite UrgentSprite, NormalSprite, ReadSprite;
};

}  // namespace game
