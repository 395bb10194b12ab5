#pragma once
// Downloads files from web and file addresses.

#include <optional>
#include <string>

#include "services/service.h"

namespace services {

class Files : public Service {
public:
    static Files& Instance();

    // Returns nullopt if there is no such file. Several downloads run at the same time, and may complete in any order.
    virtual Async<std::optional<std::string>> Get(std::string address) = 0;
};

}  // namespace services
