#pragma once
// Tells the player which currency of the seasonal event is missing, and leads to where they can get it. It can't be
// bought here.

#include <functional>

#include "engine/ui/text.h"
#include "frame/nec_popup.h"

namespace game {

class EventNECPopup final : public NECPopup<> {
public:
    void Show(const std::string& msgOne, const std::string& msgTwo, std::function<void()> toMore);
    void GoToMore();

    DESCRIBE(EventNECPopup, base(engine::Component), fields(SystemButtonHandler, MessageOne, MessageTwo),
             method(OnCancel, GoToMore))

private:
    engine::Ref<engine::Text> MessageOne, MessageTwo;
    std::function<void()> to_more_;
};

}  // namespace game
