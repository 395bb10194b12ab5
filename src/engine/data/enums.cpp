/*
 * Translates between the names and the numbers of an enumeration's members. The constructor splits
 * the member list into names, pairs them with the values by position, and fills the index that
 * NameOf and ValueOf search. For a DESCRIBED_ENUM the values come from Counted, whose constructors
 * append to one shared list that the macro clears first.
 */
#include "engine/data/enums.h"

#include <unordered_map>

namespace engine {
namespace {

// "Shop::Kind" -> "Kind"
std::string_view WithoutScope(std::string_view name) {
    const size_t scope = name.rfind("::");
    return scope == std::string_view::npos ? name : name.substr(scope + 2);
}

// Removes the part before the next comma from the list, and returns it without the spaces around it.
std::string_view TakePart(std::string_view& list) {
    const size_t comma = list.find(',');
    std::string_view part = list.substr(0, comma);
    list = comma == std::string_view::npos ? std::string_view() : list.substr(comma + 1);
    while (!part.empty() && part.front() == ' ') part.remove_prefix(1);
    while (!part.empty() && part.back() == ' ') part.remove_suffix(1);
    return part;
}

}  // namespace

// Both maps hold views into the member text, which must therefore outlive the EnumInfo. The macros
// pass string literals.
struct EnumInfo::Index {
    std::unordered_map<std::string_view, int64_t> values;
    std::unordered_map<int64_t, std::string_view> names;
};

EnumInfo::EnumInfo(std::string_view name, std::string_view members, std::vector<int64_t> values, bool flags)
    : name_(WithoutScope(name)), values_(std::move(values)), flags_(flags), index_(std::make_unique<Index>()) {
    while (!members.empty()) {
        const std::string_view member = TakePart(members);  // may be "Hard = 5"
        names_.push_back(WithoutScope(member.substr(0, member.find_first_of(" ="))));
    }
    for (size_t i = 0; i < values_.size(); ++i) {
        index_->values.emplace(names_[i], values_[i]);
        index_->names.emplace(values_[i], names_[i]);  // if two names have the same value, the first one counts
    }
}

EnumInfo::~EnumInfo() = default;

// Continues from the value before: Normal, Hard, Extreme = 5 gives 0, 1, 5.
EnumInfo::Counted::Counted() : Counted(values.empty() ? 0 : values.back() + 1) {}
EnumInfo::Counted::Counted(int64_t value) : value_(value) {
    values.push_back(value);
}
// Has to append too: after Last = Hard, a missing entry would shift the values of later names.
EnumInfo::Counted::Counted(const Counted& other) : Counted(other.value_) {}

std::string_view EnumInfo::NameOf(int64_t value) const {
    const auto found = index_->names.find(value);
    return found == index_->names.end() ? std::string_view() : found->second;
}

std::string EnumInfo::Text(int64_t value) const {
    if (const std::string_view name = NameOf(value); !name.empty()) return std::string(name);
    if (!flags_) return std::to_string(value);
    std::string text;
    int64_t left = value;
    for (size_t i = 0; i < values_.size(); ++i) {
        // Zero would match every number. With Left = 1 and Right = 2, the value 3 becomes "Left,
        // Right".
        if (!values_[i] || (left & values_[i]) != values_[i]) continue;
        text += (text.empty() ? "" : ", ") + std::string(names_[i]);
        left &= ~values_[i];
    }
    // Bits without a member turn the whole text into a number: 5 gives "5", not "Left".
    return left || text.empty() ? std::to_string(value) : text;
}

// Doesn't accept the numbers that Text falls back to. In a list of flags, one unknown name makes
// the whole result empty.
std::optional<int64_t> EnumInfo::ValueOf(std::string_view name) const {
    const auto found = index_->values.find(name);
    if (found != index_->values.end()) return found->second;
    if (!flags_ || name.find(',') == std::string_view::npos) return std::nullopt;
    int64_t value = 0;
    while (!name.empty()) {
        const auto part = index_->values.find(TakePart(name));
        if (part == index_->values.end()) return std::nullopt;
        value |= part->second;
    }
    return value;
}

}  // namespace engine
