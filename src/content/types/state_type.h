#pragma once
// The states of the game: what the player sees at the moment. Each state is a tag, an empty type.
//
//   StateManager::ChangeState<State::Map>();
//   if (previousState == State::Battle()) ShowSpoils();        // chosen at run time: a State::Type
//
// Major states own a whole game context: the map, the town, a battle. They are declared here, together with three tags
// that aren't screens. All other states are screens within the context of a major state. They are declared in states.h;
// include that only where one of them is named. Then a new screen doesn't recompile most of the game.

#include <concepts>
#include <functional>
#include <span>
#include <string_view>

#include "engine/data/codec.h"

namespace game::State {

struct Base {};
struct IMajorState {};
struct IDisallowedAsPreviousState {};  // "back" never leads to these

// clang-format off
#define GAME_MAIN_STATES(TAG)                                               \
    TAG(Map,                IMajorState)                                    \
    TAG(Hub,                IMajorState)                                    \
    TAG(Battle,             IMajorState, IDisallowedAsPreviousState)        \
    TAG(BattlePvP,          IMajorState, IDisallowedAsPreviousState)        \
    TAG(Unload,             IMajorState) /* the game is being reloaded */   \
    TAG(Invalid,            IMajorState) /* before the first major state */ \
    TAG(Loading)            /* from the start until the first change */     \
    TAG(Previous)           /* as a target: back to where the player was */ \
    TAG(All)                /* for listeners: every state */
// clang-format on

// The run-time information about a tag.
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

// A state that is chosen at run time, or none. Data files contain the name: "Shop" or "State.Shop".
class Type {
public:
    constexpr Type() = default;
    template <std::derived_from<Base> S>
    constexpr Type(S) : tag_(&tag_of<S>) {}

    std::string_view Name() const { return tag_ ? tag_->name : std::string_view(); }
    bool IsMajor() const { return tag_ && tag_->is_major; }
    bool IsDisallowedAsPrevious() const { return tag_ && tag_->is_disallowed_as_previous; }
    // Whether assets/states.json has to define the state: not if it is empty, Invalid, Loading, Previous or All.
    bool NeedsDefinition() const;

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

// The target of "back" if there is no previous state, or the player can't return to it.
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
