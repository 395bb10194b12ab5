/*
 * Finds states by name and converts them to and from the text in data files. Reading goes through
 * Type::Find(), which searches the table that Tags() builds from both lists of tags.
 */
#include "content/types/states.h"

#include <algorithm>

namespace game::State {

std::span<const Type> Type::Tags() {
#define GAME_STATE_VALUE(Name, ...) Name(),
    static constexpr Type tags[] = {GAME_MAIN_STATES(GAME_STATE_VALUE) GAME_SCREENS(GAME_STATE_VALUE)};
#undef GAME_STATE_VALUE
    return tags;
}

// "State.Shop, Game" is cut to "State.Shop", then to "Shop". The match is exact, and an unknown
// name gives an empty Type.
Type Type::Find(std::string_view name) {
    name = name.substr(0, name.find(','));  // "State.Shop, Game": ignore the name of the module
    if (name.starts_with("State.")) name.remove_prefix(6);
    const auto found = std::ranges::find(Tags(), name, &Type::Name);
    return found == Tags().end() ? Type() : *found;
}

bool Type::NeedsDefinition() const {
    return *this && *this != All() && *this != Loading() && *this != Invalid() && *this != Previous();
}

}  // namespace game::State

using game::State::Type;

void engine::Codec<Type>::Read(Type& state, Reader& in) {
    // Reset first, so that a null or empty text leaves no earlier state behind.
    state = {};
    if (in.IsNull() || in.Text().empty()) return;
    state = Type::Find(in.Text());
    if (!state) in.Report("there is no state '" + std::string(in.Text()) + "'");
}

void engine::Codec<Type>::Write(const Type& state, Writer& out) {
    out.Put(state.Name());
}
