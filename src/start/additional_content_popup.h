#pragma once
// Asks the player before more content is downloaded, and shows its size. At present no screen of the game opens this.

#include <cstdint>

#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

class AdditionalContentPopup final : public engine::Component {
public:
    void Setup(std::int64_t totalBytes);
    void Accept();  // called by the button

private:
    engine::Ref<engine::Text> Header, Body;

    DESCRIBE(AdditionalContentPopup, base(engine::Component), fields(Header, Body), method(Accept))
};

}  // namespace game
