#pragma once
// The names of enumerations.
//
//   enum class BattleTier { Normal, Hard, Extreme };
//   DESCRIBE_ENUM(BattleTier, Normal, Hard, Extreme)        // beside the enumeration, in its namespace
//
//   EnumName(BattleTier::Hard)                              // "Hard"
//   ParseEnum(text, BattleTier::Normal)                     // exact case; Normal when there is no such name
//   for (BattleTier tier : EnumValues<BattleTier>()) ...
//
// For an enumeration inside a class: DESCRIBE_ENUM(Shop::Kind, ...) after the class. Members of FLAGS combine with |,
// and their text is "First, Second":
//
//   DESCRIBE_FLAGS(Sides, Left, Right)

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

class EnumInfo {
public:
    // `members` is the list as written: "Normal, Hard, Extreme".
    template <class E, size_t N>
    EnumInfo(std::string_view name, std::string_view members, std::span<E, N> values, bool flags)
        : EnumInfo(name, members, flags) {
        for (E value : values) values_.push_back(int64_t(value));
        Link();
    }
    ~EnumInfo();

    std::string_view Name() const { return name_; }
    bool IsFlags() const { return flags_; }
    const std::vector<std::string_view>& Names() const { return names_; }
    const std::vector<int64_t>& Values() const { return values_; }

    std::string Text(int64_t value) const;         // its name, else its number
    std::string_view NameOf(int64_t value) const;  // empty when no member has it
    std::optional<int64_t> ValueOf(std::string_view name) const;

private:
    EnumInfo(std::string_view name, std::string_view members, bool flags);
    void Link();

    struct Index;
    std::string_view name_;
    std::vector<std::string_view> names_;
    std::vector<int64_t> values_;
    bool flags_;
    std::unique_ptr<Index> index_;
};

template <class E>
constexpr auto Bits(E value) {
    return std::underlying_type_t<E>(value);
}

#define DESCRIBE_ENUM(Enum, ...) ENGINE_DESCRIBE_ENUM(Enum, false, __VA_ARGS__)

#define DESCRIBE_FLAGS(Enum, ...)                                  \
    ENGINE_DESCRIBE_ENUM(Enum, true, __VA_ARGS__)                  \
    [[maybe_unused]] constexpr Enum operator|(Enum a, Enum b) {    \
        return Enum(::engine::Bits(a) | ::engine::Bits(b));        \
    }                                                              \
    [[maybe_unused]] constexpr Enum operator&(Enum a, Enum b) {    \
        return Enum(::engine::Bits(a) & ::engine::Bits(b));        \
    }                                                              \
    [[maybe_unused]] constexpr Enum operator~(Enum a) {            \
        return Enum(~::engine::Bits(a));                           \
    }                                                              \
    [[maybe_unused]] constexpr Enum& operator|=(Enum& a, Enum b) { \
        return a = a | b;                                          \
    }                                                              \
    [[maybe_unused]] constexpr Enum& operator&=(Enum& a, Enum b) { \
        return a = a & b;                                          \
    }

// A template, so that files which never ask for the names don't pay for them.
#define ENGINE_DESCRIBE_ENUM(Enum, flags, ...)                                         \
    template <class Info>                                                              \
    std::span<const Enum> EnumMembers(Enum, const Info** info) {                       \
        using enum Enum;                                                               \
        static constexpr Enum members[] = {__VA_ARGS__};                               \
        static const Info description(#Enum, #__VA_ARGS__, std::span(members), flags); \
        *info = &description;                                                          \
        return members;                                                                \
    }

template <class E>
concept DescribedEnum = std::is_enum_v<E> && requires(E value, const EnumInfo** info) {
    EnumMembers(value, info);
};

template <DescribedEnum E>
const EnumInfo& EnumOf() {
    const EnumInfo* info;
    EnumMembers(E{}, &info);
    return *info;
}

// All members, in the order of the description.
template <DescribedEnum E>
std::span<const E> EnumValues() {
    const EnumInfo* info;
    return EnumMembers(E{}, &info);
}

// Empty for a value that is no member.
template <DescribedEnum E>
std::string_view EnumName(E value) {
    return EnumOf<E>().NameOf(int64_t(value));
}

template <DescribedEnum E>
std::optional<E> ParseEnum(std::string_view name) {
    const std::optional<int64_t> value = EnumOf<E>().ValueOf(name);
    return value ? std::optional(E(*value)) : std::nullopt;
}

template <DescribedEnum E>
E ParseEnum(std::string_view name, E otherwise) {
    return ParseEnum<E>(name).value_or(otherwise);
}

}  // namespace engine
