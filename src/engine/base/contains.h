#pragma once
// Whether a list holds a value: Contains(names, "Aunt Sill"), Contains(rewards, pid, &Reward::PID).

#include <algorithm>
#include <functional>
#include <ranges>
#include <utility>

namespace engine {

template <std::ranges::input_range List, class T, class Projection = std::identity>
requires requires(List&& list, const T& value, Projection projection) { std::ranges::find(list, value, projection); }
bool Contains(List&& list, const T& value, Projection projection = {}) {
    return std::ranges::find(list, value, std::move(projection)) != std::ranges::end(list);
}

}  // namespace engine
