#pragma once
// The last message of a game that can't go on, or has to start again for new content. Its button ends the game.

#include "engine/core/object.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

class DisconnectPopup final : public engine::Component {
public:
    void Show(const std::string& header, const std::string& text);
    void CloseGame();  // its button's call
    void Update() override;

    DESCRIBE(DisconnectPopup, base(engine::Component), fields(Header, Text), method(CloseGame))

private:
    engine::Ref<engine::Text> Header, Text;
};

}  // namespace game
