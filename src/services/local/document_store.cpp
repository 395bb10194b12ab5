/*
 * Keeps documents as nodes of the local tree. Write and Watch build the same path from collection
 * and id, so a watcher follows the node that is written.
 */
#include "services/document_store.h"

#include <nlohmann/json.hpp>

#include "services/local/local_service.h"

namespace services {
namespace {

// "players" and "7" give "documents/players/7/".
std::string PathOf(const std::string& collection, const std::string& id) {
    return "documents/" + collection + '/' + id + '/';
}

class LocalDocuments final : public LocalService<DocumentStore> {
public:
    Async<void> Write(std::string collection, std::string id, Json fields) override {
        return Now([&] {
            // With this injected fault the write seems to succeed, but nothing is stored.
            if (!Forgets()) tree::Set(PathOf(collection, id), fields);
        });
    }

    Subscription Watch(std::string collection, std::string id, std::function<void(std::optional<Json>)> call) override {
        return tree::Watch(PathOf(collection, id),
                           [call = std::move(call)](const tree::News& news) { call(news.now); });
    }
};

}  // namespace

DocumentStore& DocumentStore::Instance() {
    static LocalDocuments documents;
    return documents;
}

}  // namespace services
