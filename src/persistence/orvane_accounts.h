#pragma once
// Who plays: the accounts of this machine's players.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class OrvaneAccounts final : public MonoSingleton<OrvaneAccounts> {
public:
    static std::string UserID() {  // of who is signed in; empty when nobody is
        NOT_BUILT("accounts");
        return {};
    }

    DESCRIBE(OrvaneAccounts)
};

}  // namespace game
