#pragma once
// The buckets with the content of the game, at https or file addresses.

#include <optional>
#include <string>

#include "services/service.h"

namespace services {

class Files : public Service {
public:
    static Files& Instance();

    // None when there is no such file. Several come at a time, each when it is there.
    virtual Async<std::optional<std::string>> Get(std::string address) = 0;
};

}  // namespace services
