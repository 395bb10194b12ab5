#pragma once
// What all local services keep: one large JSON object in one file of the player's data. Each part has a path, as in
// "records/DEV/user_keys/7". Calls throw a ServiceError when the file can't be used. (See RecordStore for the order of
// children and the like.)
//
// A write is one transaction, and safe from a kill when the call returns. It runs on the main thread: saving a player's
// whole record takes a tenth of a millisecond, and one save in a thousand, which tidies up the file, less than a frame.
// (bench/services)

#include <functional>
#include <optional>
#include <string>

#include "services/service.h"

namespace services::tree {

std::optional<Json> Get(const std::string& path);
void Set(const std::string& path, const Json& value);        // null removes
void Update(const std::string& path, const Json& children);  // all or nothing

struct News {
    const std::optional<Json>& before;  // what was told last
    const std::optional<Json>& now;
    const bool& wanted;  // false as soon as the subscription has ended
};
// Tells on the next frame what is there then, and each change of it, at most once a frame.
Subscription Watch(const std::string& path, std::function<void(const News&)> call);

}  // namespace services::tree
