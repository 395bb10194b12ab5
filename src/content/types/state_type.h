#pragma once
// Where the player is. Each state of the game is a tag: an empty type that stands for it wherever code names it.
//
//   StateManager::ChangeState<State::Map>();
//   if (previousState == State::Battle()) ShowSpoils();        // chosen at run time: a State::Type
//
// Major states own a whole game context: the map, the hub, a battle. They stand here, as do the three that are no
// place. All others are screens that are shown in the context of a major one. They stand in states.h, and only who
// names one of them includes that: when a screen is added, few files are compiled anew.

#include <concepts>
#include <functional>
#include <span>
#include <string_view>

#include "engine/data/codec.h"

namespace game::State {

struct Base {};
struct IMajorState {};
struct IDisallowedAsPreviousState {};  // nobody returns there

// clang-format off
#define GAME_MAIN_STATES(TAG)                                               \
    TAG(Map,                IMajorState)                                    \
    TAG(Hub,                IMajorState)                                    \
    TAG(Battle,             IMajorState, IDisallowedAsPreviousState)        \
    TAG(BattlePvP,          IMajorState, IDisallowedAsPreviousState)        \
    TAG(Unload,             IMajorState) /* the game starts afresh */       \
    TAG(Invalid,            IMajorState) /* before the first major state */ \
    TAG(Loading)            /* from the start until the first change */     \
    TAG(Previous)           /* as a target: back to where the player was */ \
    TAG(All)                /* for listeners: every state */
// clang-format on

// What is known of a tag at run time.
struct Tag {
    std::string_view name;
    bool is_major, is_disallowed_as_previous;
};
template <class S>
inline constexpr Tag tag_of = {S::kName, std::derived_from<S, IMajorState>,
                               std::derived_from<S, IDisallowedAsPreviousState>};

#define GAME_STATE_CLASS(Name, ...)                      \
    struct Name : Base __VA_OPT__(, ) __VA_ARGS__ {      \
        static constexpr std::string_view kName = #Name; \
    };
GAME_MAIN_STATES(GAME_STATE_CLASS)
#undef GAME_STATE_CLASS

// A state chosen at run time, or none. Data files name it: "Shop", "State.Shop".
class Type {
public:
    constexpr Type() = default;
    template <std::derived_from<Base> S>
    constexpr Type(S) : tag_(&tag_of<S>) {}

    std::string_view Name() const { return tag_ ? tag_->name : std::string_view(); }
    bool IsMajor() const { return tag_ && tag_->is_major; }
    bool IsDisallowedAsPrevious() const { return tag_ && tag_->is_disallowed_as_previous; }
    bool NeedsDefinition() const;  // all but those that are no screens

    explicit constexpr operator bool() const { return tag_; }
    constexpr bool operator==(const Type&) const = default;

    static std::span<const Type> Tags();  // major ones first
    static Type Find(std::string_view name);

private:
    friend struct std::hash<Type>;
    const Tag* tag_ = nullptr;
};

}  // namespace game::State

namespace game::StateUtilities {

// Where "back" leads when the player was nowhere yet, or nobody returns to where he was.
constexpr State::Type GetDefaultStateWhenPreviousDisallowed() {
    return State::Map();
}

}  // namespace game::StateUtilities

template <>
struct std::hash<game::State::Type> {
    size_t operator()(game::State::Type state) const { return std::hash<const void*>()(state.tag_); }
};

template <>
struct engine::Codec<game::State::Type> {
    static void Read(game::State::Type& state, Reader& in);
    static void Write(const game::State::Type& state, Writer& out);
};
