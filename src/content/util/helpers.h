#pragma once
// Chores with lists, texts and numbers.

#include <algorithm>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/contains.h"
#include "engine/base/math.h"

namespace game::UtilityMethods {

// Appends the item unless the list has it; gives the list's count afterwards.
template <class T>
int AddUnique(std::vector<T>& list, const T& item) {
    if (!engine::Contains(list, item)) list.push_back(item);
    return int(list.size());
}

// Throws std::out_of_range for a place outside.
template <class T>
void ArraySwap(std::vector<T>& array, int fromIndex, int toIndex) {
    std::swap(array.at(size_t(fromIndex)), array.at(size_t(toIndex)));
}

inline void SetStringDefault(std::string& stringToCheck, const std::string& defaultValue) {
    if (stringToCheck.empty()) stringToCheck = defaultValue;
}

// The argument that follows `key` on the command line.
std::optional<std::string> ExtractParameterFromCommandLineArgs(const std::string& key);

// The remainder with the sign of b: -1 mod 3 is 2. b must not be 0.
int TrueModulus(int a, int b);

// Without the folders before it.
inline std::string TruncateFilename(std::string_view fname) {
    return std::string(fname.substr(fname.rfind('/') + 1));
}

// Of counts: what is more than an int can hold is as much as it can hold.
inline int AddCounts(int a, int b) {
    constexpr std::int64_t kMost = std::numeric_limits<int>::max();
    return int(std::clamp(std::int64_t(a) + b, -kMost, kMost));
}

// Where a point falls on the line through `linePnt`.
engine::Vec3 NearestPointOnLine(engine::Vec3 linePnt, engine::Vec3 lineDir, engine::Vec3 pnt);

// ---- Identifiers ----

struct FnvConstants {
    static constexpr std::uint32_t FnvPrime32 = 16777619, FnvOffset32 = 2166136261;
    static constexpr std::uint64_t FnvPrime64 = 1099511628211, FnvOffset64 = 14695981039346656037u;
};

// Of the text's characters as one byte each, or as two, the upper one first. Throws std::overflow_error for a
// character that doesn't fit into one byte.
std::uint32_t To32BitFnv1aHash(std::string_view toHash, bool separateUpperByte);

std::string Md5Sum(std::string_view strToEncrypt);

// A player's id as the settings and the loading screen show it.
std::string Hack_EncryptID(std::string_view id);

}  // namespace game::UtilityMethods
