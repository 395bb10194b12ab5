#pragma once
// Documents that several devices of a player watch, each named by its collection and an id.

#include <functional>
#include <optional>
#include <string>

#include "services/service.h"

namespace services {

class DocumentStore : public Service {
public:
    static DocumentStore& Instance();

    virtual Async<void> Write(std::string collection, std::string id, Json fields) = 0;  // the whole document

    // Tells first how the document is, then each change; none while it doesn't exist. What this program writes in the
    // same frame is already in the first notice.
    virtual Subscription Watch(std::string collection, std::string id,
                               std::function<void(std::optional<Json> fields)> call) = 0;
};

}  // namespace services
