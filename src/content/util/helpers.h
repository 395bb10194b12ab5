#pragma once
// Helper functions for lists, texts and numbers.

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

// Appends the item if the list doesn't contain it yet. Returns the size of the list.
template <class T>
int AddUnique(std::vector<T>& list, const T& item) {
    if (!engine::Contains(list, item)) list.push_back(item);
    return int(list.size());
}

// Throws std::out_of_range for an invalid index.
template <class T>
void ArraySwap(std::vector<T>& array, int fromIndex, int toIndex) {
    std::swap(array.at(size_t(fromIndex)), array.at(size_t(toIndex)));
}

inline void SetStringDefault(std::string& stringToCheck, const std::string& defaultValue) {
    if (stringToCheck.empty()) stringToCheck = defaultValue;
}

// Returns the argument that follows `key` on the command line.
std::optional<std::string> ExtractParameterFromCommandLineArgs(const std::string& key);

// Returns a remainder with the sign of b: -1 mod 3 is 2. b must not be 0.
int TrueModulus(int a, int b);

// Returns the name without its folders.
inline std::string TruncateFilename(std::string_view fname) {
    return std::string(fname.substr(fname.rfind('/') + 1));
}

// Adds two counts. The result is clamped to the range of int.
inline int AddCounts(int a, int b) {
    constexpr std::int64_t kMaxInt = std::numeric_limits<int>::max();
    return int(std::clamp(std::int64_t(a) + b, -kMaxInt, kMaxInt));
}

// Returns the point on the line through `linePnt` that is nearest to `pnt`.
engine::Vec3 NearestPointOnLine(engine::Vec3 linePnt, engine::Vec3 lineDir, engine::Vec3 pnt);

// ---- Identifiers ----

struct FnvConstants {
    static constexpr std::uint32_t FnvPrime32 = 16777619, FnvOffset32 = 2166136261;
    static constexpr std::uint64_t FnvPrime64 = 1099511628211, FnvOffset64 = 14695981039346656037u;
};

// Calculates the hash of the characters as one byte each, and throws std::overflow_error if a character doesn't
// fit. With `separateUpperByte`, each character counts as two bytes, the upper one first.
std::uint32_t To32BitFnv1aHash(std::string_view toHash, bool separateUpperByte);

std::string Md5Sum(std::string_view strToEncrypt);

// Returns a player's id in the form that the settings and the loading screen show.
std::string Hack_EncryptID(std::string_view id);

}  // namespace game::UtilityMethods
