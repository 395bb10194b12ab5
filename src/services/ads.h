#pragma once
// Ads that players watch for a reward. Each place in the game that offers an ad (placement) has to load one. An ad can
// be shown only once.

#include <string>

#include "services/service.h"

namespace services {

class Ads : public Service {
public:
    static Ads& Instance();

    virtual Async<void> Load(std::string placement) = 0;
    virtual bool IsLoaded(const std::string& placement) const = 0;
    virtual Async<bool> Show(std::string placement) = 0;  // whether the player has watched it to the end
};

}  // namespace services
