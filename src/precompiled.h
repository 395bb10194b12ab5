#pragma once
// Headers that many files include, precompiled. Each file must still include what it uses.

#include <algorithm>
#include <array>
#include <chrono>
#include <concepts>
#include <coroutine>
#include <filesystem>
#include <functional>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <ranges>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>
#include <variant>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/event.h"
#include "engine/core/scene.h"
#include "engine/data/formats.h"
