#pragma once
// A pop-up that tells what is new in this version of the game. The news has a panel for this, too: see WhatsNewPanel.

#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

class WhatsNewPopup final : public engine::Component {
public:
    void SetupHeader();  // shows the version without its last part: 1.4 for 1.4.2
    void Close() { GetObject()->Destroy(); }

    void OnStart() override { SetupHeader(); }

    DESCRIBE(WhatsNewPopup, base(engine::Component), fields(Header), method(Close))

private:
    engine::Ref<engine::Text> Header;
};

}  // namespace game
