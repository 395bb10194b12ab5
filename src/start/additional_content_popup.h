#pragma once
// Asks before more content is downloaded, and says how much it is.

#include <cstdint>

#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

class AdditionalContentPopup final : public engine::Component {
public:
    void Setup(std::int64_t totalBytes);
    void Accept();  // its button's call

private:
    engine::Ref<engine::Text> Header, Body;

    DESCRIBE(AdditionalContentPopup, base(engine::Component), fields(Header, Body), method(Accept))
};

}  // namespace game
