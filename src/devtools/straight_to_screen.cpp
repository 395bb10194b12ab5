/*
 * Tells whether a screen can be opened by itself, and on which date it has something to show.
 */
#include "devtools/straight_to_screen.h"

#include "content/types/states.h"
#include "engine/base/contains.h"

namespace game {

// A screen passes if it needs a definition and isn't in this list.
bool OpensAnytime(State::Type screen) {
    constexpr State::Type others[] = {State::Unload(), State::FullScreenPopup(), State::Hatch(),
                                      State::TeamBuildingSelect(), State::UserSelect()};
    return screen.NeedsDefinition() && !engine::Contains(others, screen);
}

// The guests of assets/content/events/ aren't there every day.
std::optional<engine::DateTime> DayFor(State::Type screen) {
    if (screen == State::SeasonalEvent()) return engine::DateTime::From(2027, 1, 10, 12);
    if (screen == State::ChallengeEvent()) return engine::DateTime::From(2027, 1, 30, 12);
    return {};
}

}  // namespace game
