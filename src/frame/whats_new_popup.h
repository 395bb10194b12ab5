#pragma once
// Tells what is new in this version of the game. Its panel is part of the news.

#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

class WhatsNewPopup final : public engine::Component {
public:
    void SetupHeader();  // with the version, without its last part: 1.4 of 1.4.2
    void Close() { GetObject()->Destroy(); }

    void OnStart() override { SetupHeader(); }

    DESCRIBE(WhatsNewPopup, base(engine::Component), fields(Header), method(Close))

private:
    engine::Ref<engine::Text> Header;
};

}  // namespace game
