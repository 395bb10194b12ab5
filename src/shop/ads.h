#pragma once
// Short films for which players get something.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class Ads final : public MonoSingleton<Ads>, public IPersistent {
public:
    void Initialise() { NOT_BUILT("advertisements"); }

    DESCRIBE(Ads)
};

}  // namespace game
