#pragma once
// The data of the local services: one large JSON object, stored in a file of the player's data. Each part of it has a
// path, such as "records/DEV/user_keys/7". RecordStore describes its rules, such as the order of children. Get, Set
// and Update throw a ServiceError if the file can't be used.
//
// Each write is one transaction. When the call returns, the data is safe even if the program is killed. Writes run on
// the main thread: saving a whole record of a player takes far less than a millisecond (see bench/services). Now and
// then, a save also moves SQLite's log to the file itself, which takes longer.

#include <functional>
#include <optional>
#include <string>

#include "services/service.h"

namespace services::tree {

std::optional<Json> Get(const std::string& path);
void Set(const std::string& path, const Json& value);        // null removes the value
void Update(const std::string& path, const Json& children);  // makes all changes, or none

struct News {
    const std::optional<Json>& before;  // the value in the last callback
    const std::optional<Json>& now;
    const bool& wanted;  // false as soon as the subscription has ended
};
// Calls back in the next frame with the value at that time, then after each change, but at most once per frame.
Subscription Watch(const std::string& path, std::function<void(const News&)> call);

}  // namespace services::tree
