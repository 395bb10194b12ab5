#pragma once
// Says what is missing for the event of the season, and where it comes from. It can't be bought here.

#include "engine/ui/text.h"
#include "ui/frame/nec_popup.h"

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
