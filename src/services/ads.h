#pragma once
// Short films that players watch for a reward. One is loaded for each place in the game where they are offered, and is
// gone once it was shown.

#include <string>

#include "services/service.h"

namespace services {

class Ads : public Service {
public:
    static Ads& Instance();

    virtual Async<void> Load(std::string placement) = 0;
    virtual bool IsLoaded(const std::string& placement) const = 0;
    virtual Async<bool> Show(std::string placement) = 0;  // whether the player has seen it to its end
};

}  // namespace services
