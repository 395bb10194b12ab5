#pragma once
// Compares the client's records of the player with the server's. For trials and tests, while no request is pending.
//
//   for (const std::string& difference : co_await CompareRecords()) ...

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/task.h"

namespace game {

engine::Async<std::vector<std::string>> CompareRecords();  // the differences; empty if there are none
std::vector<std::string_view> ComparedTypes();             // names of the records that it compares

}  // namespace game
