#pragma once
// Tells the player which currency of the seasonal event is missing. It can't be bought.

#include "engine/ui/text.h"
#include "frame/nec_popup.h"

namespace game {

class EventNECPopup final : public NECPopup<> {
public:
    void Show(const std::string& msgOne, const std::string& msgTwo);

    DESCRIBE(EventNECPopup, base(engine::Component), fields(SystemButtonHandler, MessageOne, MessageTwo),
             method(OnCancel))

private:
    engine::Ref<engine::Text> MessageOne, MessageTwo;
};

}  // namespace game
