#pragma once
// Whether the server knows the player as his game does. For trials and tests, at any quiet moment.
//
//   for (const std::string& difference : co_await CompareRecords()) ...

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/task.h"

namespace game {

engine::Async<std::vector<std::string>> CompareRecords();  // empty when all is well
std::vector<std::string_view> ComparedTypes();             // the records that it looks at

}  // namespace game
