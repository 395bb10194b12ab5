#pragma once
// Documents that several devices of a player can watch. Each is identified by its collection and an id.

#include <functional>
#include <optional>
#include <string>

#include "services/service.h"

namespace services {

class DocumentStore : public Service {
public:
    static DocumentStore& Instance();

    virtual Async<void> Write(std::string collection, std::string id, Json fields) = 0;  // replaces the document

    // Calls back with the current document, then when it has changed, at most once per frame; with nullopt while it
    // doesn't exist. The first call already includes what this program writes in the same frame.
    virtual Subscription Watch(std::string collection, std::string id,
                               std::function<void(std::optional<Json> fields)> call) = 0;
};

}  // namespace services
