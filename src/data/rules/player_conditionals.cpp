/*
 * Answers the conditions that content records place on the player, such as level, events,
 * creatures or group. For those based on UserDataConditional, CollectData has to run before
 * InternalCheckCondition, because it fetches the record that the check then reads without a null
 * test. Conditions on owned creatures and challenge guests go to the data layer directly and fail
 * while there is none.
 */
#include "data/rules/player_conditionals.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/events.h"
#include "content/config/cohort_value.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/contains.h"

namespace game {

REGISTER(UserDataConditional, UserCurrencyDataConditional, PlayerLevelConditional, BattleCompleteConditional,
         ActiveBattleTierConditional, HasSeasonalEventConditional, HasGuestConditional, HasHadCalendarConditional,
         StarterMonsterConditional, HasMonsterConditional, HasElementConditional, IsPAUConditional, CohortConditional,
         CompareGenericUserDataValueConditional, FeatureUnlockedConditional)

void UserDataConditional::CollectData() const {
    userData = UtilityMethods::User();
    // The empty record lets the checks run before the player is loaded; they then see its default
    // values.
    if (!userData) userData = std::make_shared<UserData>();
}

void UserCurrencyDataConditional::CollectData() const {
    userCurrencyData = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserCurrencyData;
    if (!userCurrencyData) userCurrencyData = std::make_shared<UserCurrencyData>();
}

// ---- Progress ----

bool PlayerLevelConditional::InternalCheckCondition() const {
    return userData->lvl >= Level;
}

bool BattleCompleteConditional::InternalCheckCondition() const {
    return userData->GetBattleProgressBit(Node, Tier, true);
}

bool ActiveBattleTierConditional::InternalCheckCondition() const {
    // Only the same tier passes; a higher one doesn't.
    return userData->CurrentBattleTier() == Tier;
}

bool HasSeasonalEventConditional::InternalCheckCondition() const {
    const auto* event =
        ContentLayer::GetDataObject<ContentSeasonalEventData>(userData->SeasonalEventData->ActiveSeasonalEvent);
    // The player's event must also be available now. HasGuestConditional leaves this out, so it
    // can still pass when this one fails.
    return event && event->Available();
}

bool HasGuestConditional::InternalCheckCondition() const {
    if (Event == Feature::SeasonalEvents) return userData->SeasonalEventData->ActiveSeasonalEvent != 0;
    // Any Event other than SeasonalEvents ends up here. The challenge record is separate from
    // userData and has no empty substitute, so it may be null.
    const auto tasks = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserChallengeEventData;
    return tasks && tasks->ActiveChallengeEvent != 0;
}

bool HasHadCalendarConditional::InternalCheckCondition() const {
    const std::shared_ptr<PlayerCalendarData>& calendars = userData->CalendarData;
    if (!calendars) return false;
    const std::vector<int>& completed = calendars->CompletedCalendars;
    // Completed calendars are stored as bare IDs, active ones as records with a PID, hence the two
    // searches.
    return engine::Contains(completed, CalendarID) ||
           std::ranges::any_of(calendars->ActiveCalendars, [&](const auto& own) { return own->PID == CalendarID; });
}

// ---- Creatures ----

bool StarterMonsterConditional::InternalCheckCondition() const {
    return userData->starter_pid == starter;
}

bool HasMonsterConditional::InternalCheckCondition() const {
    if (DataLayer::IsNull()) return false;
    // The map's values are the creatures. TID is the species, so several owned creatures can share
    // it.
    return std::ranges::any_of(DataLayer::Instance()->PlayerMonsters,
                               [&](const auto& own) { return own.second->TID == unsigned(monster); });
}

bool HasElementConditional::InternalCheckCondition() const {
    if (DataLayer::IsNull()) return false;
    // With a Count of 2, three matching creatures pass and one doesn't. A Count of 0 passes even
    // without creatures, but still needs a data layer.
    return std::ranges::count_if(DataLayer::Instance()->PlayerMonsters,
                                 [&](const auto& own) { return own.second->Element == ElementType; }) >= Count;
}

// ---- Kinds of players ----

bool IsPAUConditional::InternalCheckCondition() const {
    // Compares instead of just reading the flag, so that false selects the players who haven't
    // paid.
    return userData->is_pu == Is_PAU;
}

bool CohortConditional::InternalCheckCondition() const {
    const std::string* group = CohortGroupOf(*userData, Cohort);
    // A player without a group in this cohort fails, whatever Group says.
    return group && *group == Group;
}

bool CompareGenericUserDataValueConditional::InternalCheckCondition() const {
    const std::string* value = userData->GenericDataValues.Find(Key);
    // A key that was never stored fails even if Value is empty, so a missing value differs from an
    // empty one.
    return value && *value == Value;
}

}  // namespace game
