/*
 * Defines the push notifications: what each says, where a click on it leads, and when it is due.
 * Reminders with a due time answer TimeUntilTriggered with seconds from now, and the caller must
 * look at shouldTrigger first, since 0 can mean either "now" or "no reminder". Reminders at an
 * interval list their frequencies as base classes and answer Available. MakeNotificationKinds
 * creates these fixed kinds, while a PNScheduled is built from a content record and can recur.
 * Answers are worked out from the player's records and the content at the time of the call, so
 * they go stale as those change.
 */
#include "notify/notification_kinds.h"

#include <algorithm>
#include <cmath>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/events.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/config/client_config.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise.h"
#include "content/tables/battles_data_table.h"
#include "data/layer/data_layer.h"
#include "data/layer/key_system.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/feature_controller.h"
#include "engine/base/contains.h"
#include "meta/calendars/login_calendar_system.h"
#include "online/clock/timer_manager.h"
#include "rewards/gacha/gacha_system.h"

namespace game {

// Empty while there is no localisation manager, so callers have to expect a reminder without text.
std::string PNBase::LocalisedText() const {
    return LocalisationManager::IsNull() ? "" : Localise(MessageKey);
}

namespace {

using Category = PushNotificationCategory;
using Every = PushNotificationFrequency;

// In seconds, like the times that the reminders return.
constexpr double kHour = 3600, kDay = 86400;

// Null until the player's records are loaded.
const DataLayer* Records() {
    // Even when this is not null, single records such as UserCurrencyData or PvPData can be
    // missing, so the kinds that use those test them as well.
    return !DataLayer::IsNull() && DataLayer::UserDataInitialised ? DataLayer::Instance() : nullptr;
}

// The base of nearly all reminders: one text, one category, and one screen to which a click leads.
class Kind : public PNBase {
public:
    Kind(const char* messageKey, PushNotificationCategory category, State::Type screen)
        : PNBase(messageKey), category_(category), screen_(screen) {}

    PushNotificationCategory Category() const override { return category_; }
    State::Type GetIntentState() const override { return screen_; }

private:
    PushNotificationCategory category_;
    State::Type screen_;
};

// ---- Reminders with a due time ----

class PNKeys final : public Kind, public IPNSpecific {
public:
    PNKeys() : Kind("PUSH_KEYS", Category::Keys, State::Map()) {}

    double TimeUntilTriggered(bool& shouldTrigger) override {
        shouldTrigger = false;
        if (!Records() || KeySystem::IsNull() || !KeySystem::Instance()->IsInitialised) return 0;
        const double time = KeySystem::Instance()->GetTimeUntilKeysFull();
        // Keys that are already full give no reminder; there is one only while some time is left.
        shouldTrigger = time > 0;
        return time;
    }
};

class PNDailyGacha final : public Kind, public IPNSpecific {
public:
    PNDailyGacha() : Kind("PUSH_DAILYGACHA", Category::Daily, State::Gacha()) {}

    double TimeUntilTriggered(bool& shouldTrigger) override {
        shouldTrigger = Records() && Records()->UserCurrencyData && !GachaSystem::IsNull() &&
                        FeatureController::IsFeatureUnlocked(Feature::Shop);
        if (!shouldTrigger) return 0;
        const double time = GachaSystem::Instance()->TimeUntilDailyGachaRefresh();
        // If the refresh is already due, the reminder comes a day from now instead of at once:
        // 7200 stays two hours, but 0 becomes 86400.
        return time > 0 ? time : kDay;
    }
};

// Null unless the player takes part in a season of the arena.
const GlobalSeasonLeaderboardData* Season() {
    const DataLayer* records = Records();
    const bool takes_part =
        records && records->DataLoadFinished<UserPvPData>() && records->PvPData && records->PvPData->IsSeasonExist();
    // The result can still be null if the season's own data is missing. It points into the data
    // layer, which keeps ownership, so use it at once and don't store it.
    return takes_part ? records->GlobalSeasonLeaderboardData.get() : nullptr;
}

double UntilArenaTime(double time) {
    // A moment that has passed gives 0, so callers can't tell from the result how long ago it was.
    return std::max(0.0, time - TimerManager::GetNonCheatTime());
}

class PNDailySeasonReward final : public Kind, public IPNSpecific {
public:
    PNDailySeasonReward() : Kind("LOC_PVP_PN_COLLECT_REWARD", Category::Daily, State::PvPArena()) {}

    double TimeUntilTriggered(bool& shouldTrigger) override {
        const GlobalSeasonLeaderboardData* season = Season();
        // Season() is null unless Records() and its PvPData exist, so both can be used here
        // without another test. A daily end that has passed still triggers, with a time of 0.
        shouldTrigger = season && Records()->PvPData->SeasonData.PlayFightInSeason;
        return shouldTrigger ? UntilArenaTime(season->DailyEndTimeUTC) : 0;
    }
};

// Due `before` seconds before a season ends. With 0, it announces the next season.
class AroundSeasonEnd : public Kind, public IPNSpecific {
public:
    AroundSeasonEnd(const char* messageKey, double before)
        : Kind(messageKey, Category::Arena, State::PvPArena()), before_(before) {}

    double TimeUntilTriggered(bool& shouldTrigger) override {
        const GlobalSeasonLeaderboardData* season = Season();
        // With `before_` at 5 days (432000) and a season that ends at 1000000, the reminder is due
        // at 568000. At 500000 this gives 68000 and triggers; at 600000 it gives 0 and doesn't.
        // With `before_` at 0, it triggers even after the end.
        const double time = season ? UntilArenaTime(season->SeasonEndTimeUTC - before_) : 0;
        shouldTrigger = season && (time > 0 || before_ == 0);  // the text names the days left, and is wrong later on
        return time;
    }

private:
    double before_;
};

struct PNSeasonLeaderboardStart final : AroundSeasonEnd {
    PNSeasonLeaderboardStart() : AroundSeasonEnd("LOC_PVP_PN_START", 0) {}
};
struct PNSeasonLeaderboardAlmostEnd final : AroundSeasonEnd {
    PNSeasonLeaderboardAlmostEnd() : AroundSeasonEnd("LOC_PVP_PN_NEARLY_OVER", 5 * kDay) {}
};

class PNIncubationFinished final : public Kind, public IPNSpecific {
public:
    PNIncubationFinished() : Kind("PUSH_HATCHERY_READY", Category::Hatchery, State::Incubation()) {}

    double TimeUntilTriggered(bool& shouldTrigger) override {
        shouldTrigger = false;
        if (!Records()) return 0;
        // Read once, so that the end times are filtered and the result is computed against the
        // same moment, and the result can't be negative.
        const double now = TimerManager::GetTime();
        double first = std::numeric_limits<double>::max();
        // Finds the next incubator to finish and passes over those that are done. At 1000, with
        // ends at 900, 1600 and 1300, `first` becomes 1300 and the result is 300. If none is
        // running, `first` keeps its starting value, which means "none".
        for (const auto& [id, incubator] : Records()->PlayerIncubators)
            if (incubator->InUse() && incubator->EndTime >= now) first = std::min(first, double(incubator->EndTime));
        shouldTrigger = first < std::numeric_limits<double>::max();
        return shouldTrigger ? first - now : 0;
    }
};

class PNRuneReady final : public Kind, public IPNSpecific {
public:
    PNRuneReady() : Kind("PUSH_RUNE_READY", Category::Other, State::Hub()) {}
    BuildingType Building() const override { return BuildingType::GeneratorRunes; }

    double TimeUntilTriggered(bool& shouldTrigger) override {
        shouldTrigger = false;
        if (!Records() || !ContentLayer::IsTableLoaded<ContentGeneratorData>()) return 0;
        for (const auto& [id, generator] : Records()->PlayerGenerators) {
            const auto* kind = ContentLayer::GetDataObject<ContentGeneratorData>(generator->PID);
            // The player's generators can be of other kinds, or have no content record; pass over
            // those.
            if (!kind || kind->RollTableName != "RuneGenerator") continue;
            const double time = generator->EndTime - TimerManager::GetTime();
            // The first rune generator decides, and later ones are not looked at. If it has
            // already finished, the time returned is negative and shouldTrigger is false.
            shouldTrigger = time >= 0;
            return time;
        }
        return 0;
    }
};

// For calendars that start over if the player misses a day. At present, the content has none.
class PNLoginCalendarRest final : public Kind, public IPNSpecific {
public:
    PNLoginCalendarRest() : Kind("LOC_PN_LOGIN_CALENDAR_REST", Category::Daily, State::Hub()) {}

    double TimeUntilTriggered(bool& shouldTrigger) override {
        shouldTrigger = false;
        const DataLayer* records = Records();
        if (!records || !records->DataLoadFinished<UserPvPData>() || LoginCalendarSystem::IsNull() ||
            !LoginCalendarSystem::Instance()->HasActiveCalendar())
            return 0;
        // The clock that PNScheduled uses for times that are not UTC. PreviousClaimTime is
        // compared with it below, so both must be on the same clock.
        const double now = TimerManager::Now().TotalSeconds();
        for (const auto& calendar : (*records->UserGameData->CalendarData)->ActiveCalendars) {
            const LoginCalendarMeta* meta = LoginCalendarDataTable::Instance()->GetCalendarMeta(calendar->PID);
            // A calendar with nothing claimed yet has no progress to lose.
            if (!meta || meta->calendarMode != LoginCalendarConstants::Mode::Resetting ||
                calendar->PreviousClaimTime == 0 || calendar->ClaimedDays.empty())
                continue;
            // A calendar can set its own interval; 0 or less means the one from the client
            // configuration.
            const double interval = meta->ClaimIntervalOverride > 0 ? meta->ClaimIntervalOverride
                                                                    : Global::CConfig->DailyCalendarClaimInterval;
            // One interval passes before the next claim, and the second is the time in which to
            // make it. With a claim at 100000, an interval of 86400 and a ResettingCalendarPNTime
            // of 7200, the limit is 272800 and the reminder is due at 265600.
            const double due = calendar->PreviousClaimTime + 2 * interval - Global::CConfig->ResettingCalendarPNTime;
            // Too late for this calendar, so try the next. The first one with a due time still
            // ahead is used, even if another would be due sooner.
            if (due <= now) continue;
            shouldTrigger = true;
            return due - now;
        }
        return 0;
    }
};

class PNDraftEnding final : public Kind, public IPNSpecific {
public:
    PNDraftEnding() : Kind("PUSH_DRAFT_ENDING", Category::Events, State::TeamBuildingDrafts()) {}

    double TimeUntilTriggered(bool& shouldTrigger) override {
        shouldTrigger = false;
        if (!Records() || !ContentLayer::IsTableLoaded<ContentTBDraftData>()) return 0;
        const ContentTBDraftData* first = nullptr;
        // Picks the draft that ends first among those that are open to the player and not yet
        // answered.
        for (const auto& [pid, draft] : Records()->PlayerDrafts) {
            const auto* content = ContentLayer::GetDataObject<ContentTBDraftData>(pid);
            if (content && content->_AvailableBegin > 0 && draft->Available() && !draft->IsAnswered() &&
                (!first || content->_AvailableEnd < first->_AvailableEnd))
                first = content;
        }
        if (!first) return 0;
        // Set even if no reminder follows, so it is no sign that one is due.
        TimeUntilOver = first->_AvailableEnd - TimerManager::GetTime();
        // From the longest to the shortest, so that the first one still ahead is the soonest. With
        // 10 hours left, the day has passed and the 8 hours give a reminder in 2 hours. With half
        // an hour left, there is none.
        for (const double before : {kDay, 8 * kHour, kHour}) {
            const double time = TimeUntilOver - before;
            if (time < 0) continue;
            shouldTrigger = true;
            return time;
        }
        return 0;
    }
};

// Due an hour before an offer ends. The text contains the offer's name.
class PNPAUBundleExpire final : public Kind, public IPNSpecific {
public:
    PNPAUBundleExpire() : Kind("PUSH_OFFER_EXPIER_SOON", Category::Bundle, State::Shop()) {}

    std::string LocalisedText() const override {
        // BundleName is filled in by TimeUntilTriggered, so call that first, and use this text
        // only if it set shouldTrigger.
        return LocalisationManager::IsNull() ? "" : Localise(MessageKey, BundleName);
    }

    double TimeUntilTriggered(bool& shouldTrigger) override {
        shouldTrigger = false;
        if (!Records() || !Records()->UserCurrencyData) return 0;
        const UserCurrencyData& purse = *Records()->UserCurrencyData;
        for (const unsigned pid : purse.ConversionOffersSeen) {
            const auto* offer = ContentLayer::GetDataObject<ContentPAUConversionData>(pid);
            const std::optional<double> remaining = offer ? TimeLeft(*offer, purse) : std::nullopt;
            // Unknown, bought, unseen and ended offers all come out empty here, and the search
            // goes on.
            if (!remaining) continue;
            if (*remaining <= kHour) return 0;  // only the first offer that still runs counts
            TimeUntilOver = *remaining;
            const ContentDataObject* bundle = ContentLayer::GetDataObject<ContentBundleData>(offer->BundlePID);
            // The offer's bundle can be in either of two tables.
            if (!bundle) bundle = ContentLayer::GetDataObject<ContentPersonalizedBundleData>(offer->BundlePID);
            if (bundle && !LocalisationManager::IsNull()) {
                BundleName = LocaliseOr(bundle->InterfaceName, bundle->InterfaceName);
                // Without a name the text would have a gap, so there is no reminder. The time is
                // returned all the same.
                shouldTrigger = !BundleName.empty();
            }
            // With 5400 seconds left, the reminder is due in 1800.
            return *remaining - kHour;
        }
        return 0;
    }

private:
    // Empty if the player has bought the offer or never seen it, or if it has ended.
    static std::optional<double> TimeLeft(const ContentPAUConversionData& offer, const UserCurrencyData& purse) {
        const std::vector<unsigned>& bought = *purse.PurchasedBundlePIDs;
        const PAUSeenPair* seen = purse.ConversionOffersSeenTime.Find(offer.PID);
        // Purchases are listed by bundle and sightings by offer, hence the two different PIDs.
        if (!seen || engine::Contains(bought, offer.BundlePID)) return {};
        // The offer runs from when the player saw it. Seen at 1000 with a duration of 7200, it has
        // 5200 seconds left at 3000.
        const double time = seen->Time + offer.Duration - TimerManager::GetTime();
        return time > 0 ? std::optional(time) : std::nullopt;
    }

    std::string BundleName;
};

class PNWelcomeBack final : public Kind, public IPNSpecific {
public:
    PNWelcomeBack() : Kind("PUSH_WELCOME_BACK_REWARD", Category::Other, State::Hub()) {}

    double TimeUntilTriggered(bool& shouldTrigger) override {
        shouldTrigger = true;
        // Counted from the moment of the call, so asking again later moves the reminder back. It
        // needs no player records, but GConfig must be loaded.
        return Global::GConfig->WelcomeBackConfig.MinimumTime;
    }
};

// ---- Reminders at an interval ----

class PNTutorialReturn final : public Kind,
                               public IPNType<Every::In5Min>,
                               public IPNType<Every::In1Hour>,
                               public IPNType<Every::In6hours> {
public:
    PNTutorialReturn() : Kind("PUSH_TUTORIAL", Category::Other, State::Map()) {}
    // Stops as soon as the player leaves the first chapter.
    bool Available() const override { return Records() && Records()->UserGameData->CurrentChapterIndex == 0; }
};

class PNGenericMonstersWaitingBattle final : public Kind,
                                             public IPNType<Every::Daily>,
                                             public IPNType<Every::Weekly>,
                                             public IPNType<Every::Monthly> {
public:
    PNGenericMonstersWaitingBattle() : Kind("PUSH_BATTLEREADY", Category::Other, State::Map()) {}
    // Needs no records, so it is available even before the player's data is loaded.
    bool Available() const override { return true; }
};

class PNGenericMonstersWaitingLeadership final : public Kind,
                                                 public IPNType<Every::Weekly>,
                                                 public IPNType<Every::Monthly> {
public:
    PNGenericMonstersWaitingLeadership() : Kind("PUSH_LEADERSHIP", Category::Other, State::Map()) {}
    bool Available() const override { return true; }
};

class PNComeBackFindMonsters final : public Kind, public IPNType<Every::Weekly>, public IPNType<Every::Monthly> {
public:
    PNComeBackFindMonsters() : Kind("PUSH_COMEBACK", Category::Other, State::Map()) {}

    bool Available() const override {
        if (!Records()) return false;
        const UserData& user = *Records()->UserGameData;
        // Stops at the first species that the player could still discover. Once all of them have
        // been seen, there is nothing to come back for and no reminder.
        return std::ranges::any_of(ContentLayer::GetTableContents<ContentMonsterData>(), [&](const auto& entry) {
            const ContentMonsterData& species = *entry.second;
            // Bosses and species that are not available don't count, or the reminder could promise
            // a monster that the player can't find. The bits of encyclopediaSeen are numbered by
            // PID.
            return !species.IsBoss && species.Available() && !user.encyclopediaSeen->GetBit(int(species.PID));
        });
    }
};

class PNBossBattle final : public Kind, public IPNType<Every::Daily>, public IPNType<Every::Weekly> {
public:
    PNBossBattle() : Kind("PUSH_BOSSINCOMING", Category::Other, State::Map()) {}

    bool Available() const override {
        // The order matters: each test guards the use of a pointer or table further on.
        return Records() && !BattlesDataTable::IsNull() && BattlesDataTable::Instance()->IsInitialised &&
               BattlesDataTable::Instance()->IsBossBattle(Records()->UserGameData->ccb);
    }
};

template <class... T>
std::vector<std::unique_ptr<PNBase>> MakeEach() {
    // Filled by push_back, since an initializer list would have to copy the unique_ptrs. The fold
    // runs from left to right, so the kinds keep the order of the template arguments.
    std::vector<std::unique_ptr<PNBase>> kinds;
    (kinds.push_back(std::make_unique<T>()), ...);
    return kinds;
}

}  // namespace

std::vector<std::unique_ptr<PNBase>> MakeNotificationKinds() {
    // The classes are local to this source, so a new kind has to be added here to be used at all.
    // It needs a constructor without arguments.
    return MakeEach<PNKeys, PNDailyGacha, PNDailySeasonReward, PNSeasonLeaderboardStart, PNSeasonLeaderboardAlmostEnd,
                    PNIncubationFinished, PNRuneReady, PNLoginCalendarRest, PNDraftEnding, PNTutorialReturn,
                    PNGenericMonstersWaitingBattle, PNGenericMonstersWaitingLeadership, PNComeBackFindMonsters,
                    PNBossBattle, PNPAUBundleExpire, PNWelcomeBack>();
}

// ---- Announcements ----

PNScheduled::PNScheduled(const ContentScheduledPushNotificationData& record, BuildingType building)
    : PNBase(record.MessageID), spnData(record), building_(building) {}

PushNotificationCategory PNScheduled::Category() const {
    return spnData.PushNotificationCategory;
}

double PNScheduled::CurrentTime() const {
    // TriggerTime is on the clock that the record names, so compare it with this and not directly
    // with TimerManager.
    return spnData.TriggerTimeType == TimeType::UTC ? TimerManager::GetTime() : TimerManager::Now().TotalSeconds();
}

// If the announcement recurs, returns its next occurrence; otherwise its only one, even if that is over.
double PNScheduled::NextTime() const {
    const double interval = spnData.ReturnsAfter * kDay, elapsed = CurrentTime() - spnData.TriggerTime;
    // A trigger on day 10 that returns after 7 days gives, on day 20, ceil(10 / 7) = 2 intervals
    // and so day 24. Exactly on day 17 it gives day 17, which still counts. Before the first
    // occurrence, or with no interval, nothing is added, and that also avoids dividing by zero.
    return spnData.TriggerTime + (interval > 0 && elapsed > 0 ? std::ceil(elapsed / interval) * interval : 0);
}

double PNScheduled::TimeUntilTriggered(bool& shouldTrigger) const {
    const double time = NextTime() - CurrentTime();
    // Negative only for an announcement that doesn't recur and is over.
    shouldTrigger = time >= 0;
    return time;
}

bool PNScheduled::CanTrigger() const {
    // TimeUntilTriggered looks at the time alone; the record's condition is tested only here.
    return spnData.Conditional.CheckCondition() && NextTime() >= CurrentTime();
}

State::Type PNScheduled::GetIntentState() const {
    // Both branches are converted to State::Type because the conditional operator needs one common
    // type.
    return Category() == PushNotificationCategory::Bundle ? State::Type(State::Shop()) : State::Type(State::Hub());
}

}  // namespace game
