/*
 * GAME_SCREENS takes the name of another macro and applies it to each screen, with the screen's
 * extra base classes as further arguments. Here it declares one empty struct per screen.
 * states.cpp expands it again, after GAME_MAIN_STATES, into the table that Type::Find() searches,
 * so a new line in the list is enough to get both the type and the lookup by name. The macro stays
 * defined at the end of this header because states.cpp needs it.
 */
#pragma once
// The screens of the game, except the major states (see state_type.h).
//
//   StateManager::ChangeState<State::Shop>();

#include "content/types/state_type.h"

namespace game::State {

// clang-format off
#define GAME_SCREENS(TAG)                                                       \
    TAG(BattleSelect)                                                           \
    TAG(MonsterCollection)                                                      \
    TAG(Shop)                                                                   \
    TAG(Gacha)                                                                  \
    TAG(DailyLogin)                                                             \
    TAG(LoginCalendar,      IDisallowedAsPreviousState)                         \
    TAG(SeasonalEvent,      IDisallowedAsPreviousState)                         \
    TAG(ChallengeEvent)                                                         \
    TAG(FullScreenPopup,    IDisallowedAsPreviousState)                         \
    TAG(Enhance)                                                                \
    TAG(Upgrade)                                                                \
    TAG(Incubation)                                                             \
    TAG(Conversion)         /* factions and donations */                        \
    TAG(WorldMap)                                                               \
    TAG(Crafting)                                                               \
    TAG(Hatch,              IDisallowedAsPreviousState)                         \
    TAG(Quest)                                                                  \
    TAG(PvPArena)                                                               \
    TAG(TrophyRoad)                                                             \
    TAG(TeamBuildingPvP)                                                        \
    TAG(BoosterCollection)                                                      \
    TAG(TeamBuildingDrafts)                                                     \
    TAG(TeamBuildingSelect)                                                     \
    TAG(UserSelect,         IDisallowedAsPreviousState) /* first-run choices */
// clang-format on

#define GAME_SCREEN_CLASS(Name, ...)                     \
    struct Name : Base __VA_OPT__(, ) __VA_ARGS__ {      \
        static constexpr std::string_view kName = #Name; \
    };
// TAG(Shop) becomes "struct Shop : Base", as __VA_OPT__ drops the comma if there are no further
// arguments. TAG(Hatch, IDisallowedAsPreviousState) gets both bases, from which tag_of<Hatch>
// derives is_disallowed_as_previous. kName is the spelling in data files, so renaming a tag breaks
// files that contain the old name.
GAME_SCREENS(GAME_SCREEN_CLASS)
#undef GAME_SCREEN_CLASS

}  // namespace game::State
