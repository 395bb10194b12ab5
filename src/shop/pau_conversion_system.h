#pragma once
// The offer for players who have never bought anything. Nothing else begins while it is shown.

#include "engine/base/not_built.h"

namespace game {

class PAUConversionSystem final {
public:
    static bool IsRunning() {
        NOT_BUILT("the offer for players who have never bought anything");
        return false;
    }
};

}  // namespace game
