#pragma once
// Enumerations whose members have names at run time, and are still written only once:
//
//   DESCRIBED_ENUM(BattleTier, Normal, Hard, Extreme = 5)   // enum class BattleTier { ... }, at namespace scope
//
//   EnumName(BattleTier::Hard)                              // "Hard"
//   ParseEnum(text, BattleTier::Normal)                     // case-sensitive; Normal if there is no such name
//   for (BattleTier tier : EnumValues<BattleTier>()) ...
//
// An enumeration that already exists, or that is inside a class, is described after its definition:
//
//   DESCRIBE_ENUM(Shop::Kind, Gold, Gems)
//
// Members of DESCRIBE_FLAGS(Sides, Left, Right) combine with |, and their text is "Left, Right".

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

class EnumInfo {
public:
    class Counted;

    // `members` is the list as written: "Normal, Hard, Extreme = 5".
    EnumInfo(std::string_view name, std::string_view members, std::vector<int64_t> values, bool flags);
    template <class E>
    EnumInfo(std::string_view name, std::string_view members, std::initializer_list<E> values, bool flags)
        : EnumInfo(name, members, Numbers(values), flags) {}
    ~EnumInfo();

    std::string_view Name() const { return name_; }
    bool IsFlags() const { return flags_; }
    const std::vector<std::string_view>& Names() const { return names_; }
    const std::vector<int64_t>& Values() const { return values_; }

    std::string Text(int64_t value) const;         // its name, or names of flags; otherwise the number
    std::string_view NameOf(int64_t value) const;  // empty if no member has this value
    std::optional<int64_t> ValueOf(std::string_view name) const;

private:
    template <class E>
    static std::vector<int64_t> Numbers(std::initializer_list<E> values) {
        std::vector<int64_t> numbers;
        for (E value : values) numbers.push_back(int64_t(value));
        return numbers;
    }

    struct Index;
    std::string_view name_;
    std::vector<std::string_view> names_;
    std::vector<int64_t> values_;
    bool flags_;
    std::unique_ptr<Index> index_;
};

// Counts the values of a DESCRIBED_ENUM, by declaring its members as variables: `Counted Normal, Hard, Extreme = 5;`
// The constructors aren't inline, because an enumeration can have a hundred members.
class EnumInfo::Counted {
public:
    Counted();
    Counted(int64_t value);
    Counted(const Counted& other);
    operator int64_t() const { return value_; }

    static inline std::vector<int64_t> values;

private:
    int64_t value_;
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

// EnumInfoOf is a template, so that it costs nothing in files that never ask for the names. Its own names are unusual,
// because inside it the members' names hide all others.
#define ENGINE_DESCRIBE_ENUM(Enum, flags, ...)                                                                     \
    template <class EngineInfo>                                                                                    \
    const EngineInfo& EnumInfoOf(Enum, const EngineInfo*) {                                                        \
        using enum Enum;                                                                                           \
        static const EngineInfo engine_info(#Enum, #__VA_ARGS__, std::initializer_list<Enum>{__VA_ARGS__}, flags); \
        return engine_info;                                                                                        \
    }

#define DESCRIBED_ENUM(Enum, ...)                           \
    enum class Enum { __VA_ARGS__ };                        \
    template <class EngineInfo>                             \
    const EngineInfo& EnumInfoOf(Enum, const EngineInfo*) { \
        static const EngineInfo engine_info(                \
            #Enum, #__VA_ARGS__,                            \
            [] {                                            \
                EngineInfo::Counted::values.clear();        \
                typename EngineInfo::Counted __VA_ARGS__;   \
                return EngineInfo::Counted::values;         \
            }(),                                            \
            false);                                         \
        return engine_info;                                 \
    }

template <class E>
concept DescribedEnum = std::is_enum_v<E> && requires(E value, const EnumInfo* info) { EnumInfoOf(value, info); };

template <DescribedEnum E>
const EnumInfo& EnumOf() {
    return EnumInfoOf(E{}, static_cast<const EnumInfo*>(nullptr));
}

// All members, in the order of the description.
template <DescribedEnum E>
const std::vector<E>& EnumValues() {
    static const std::vector<E> values = [] {
        std::vector<E> members;
        for (int64_t value : EnumOf<E>().Values()) members.push_back(E(value));
        return members;
    }();
    return values;
}

// Returns an empty text if no member has this value.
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
