/*
 * Watches the logged statistics for good moments to ask for consent, and uses each moment only
 * until it has been answered once. MomentOf() maps a statistic to a moment or to none, and
 * OnStatLogged() drops it if it is used up, if the player has agreed, or if the question is
 * postponed. What remains leads to Ask(), at once for the daily subscription, otherwise when the
 * player is free on the map or in the town. Ask() only remembers the moment; the pop-up's call of
 * OnAnswered() marks it as used in PopUpTriggers, which is kept in the preferences.
 */
#include "notify/push_notification_stat_listener.h"

#include <algorithm>
#include <optional>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/tables/quest_objective_data_table.h"
#include "engine/data/formats.h"
#include "engine/platform/preferences.h"
#include "frame/action_wait_system.h"
#include "frame/pop_up_handler.h"
#include "meta/calendars/login_calendar_data_table.h"
#include "notify/push_notification_popup.h"
#include "notify/push_notification_system.h"
#include "online/clock/timer_manager.h"

namespace Preferences = engine::Preferences;

namespace game {

SYSTEM(PushNotificationStatListener)

namespace {

using Moment = NotificationPopupTrigger;

constexpr const char* kAsked = "PopUpTriggers";

// Returns the value of the first parameter of the kind that Param stands for, or nothing if the
// statistic has none.
template <class Param>
std::optional<std::int64_t> Detail(const Stats::StatArgs& args) {
    const auto found = std::ranges::find(args.Params, Param::kKind, &Stats::ParamBase::Kind);
    return found == args.Params.end() ? std::nullopt : std::optional(found->Value);
}

std::optional<Moment> MomentOfEgg(const PushNotificationStatListener& listener, const Stats::StatArgs& args) {
    constexpr unsigned kFirstEgg = 1781036031;  // reserved for a lesson; the content has no such egg so far
    const auto pid = Detail<Stats::PID>(args);
    const auto* egg = pid ? ContentLayer::GetDataObject<ContentSubCurrencyData>(unsigned(*pid)) : nullptr;
    if (!egg || egg->PID == kFirstEgg) return {};
    // An egg has one rarity, so at most one pair can match. A Mythical egg gives IncubateMythicEgg
    // until that moment is used up; an egg of a rarity that isn't listed gives nothing.
    for (const auto& [moment, rarity] : {std::pair(Moment::IncubateGoldEgg, ContentRarity::Rare),
                                         std::pair(Moment::IncubateEpicEgg, ContentRarity::Legendary),
                                         std::pair(Moment::IncubateMythicEgg, ContentRarity::Mythical)})
        if (listener.ShowPopUpOnIncubate(egg, moment, rarity)) return moment;
    return {};
}

// Day 3 and day 6 of the calendar for new players are moments to ask.
std::optional<Moment> MomentOfCalendar(const PushNotificationStatListener& listener, const Stats::StatArgs& args) {
    const auto pid = Detail<Stats::PID>(args);
    if (!pid || LoginCalendarDataTable::IsNull()) return {};
    LoginCalendarDataTable& calendars = *LoginCalendarDataTable::Instance();
    const LoginCalendarMeta* meta = calendars.GetCalendarMeta(int(*pid));
    const auto entry = calendars.GetEntry(int(*pid));
    if (!meta || !entry || meta->calendarType != LoginCalendarConstants::ActivationType::FirstTimeUser) return {};
    const auto is_day = [&](size_t index) {
        // The index counts from 0, so 2 is day 3 and 5 is day 6. A calendar with fewer days simply
        // has no such moment. The day is recognised by its PID, which the statistic carries as its
        // value.
        return index < entry->days.size() && entry->days[index].PID == args.Value;
    };
    if (is_day(2) && listener.ShowPopUpOnLoginCalendar(Moment::LoginCalendarDay3)) return Moment::LoginCalendarDay3;
    // If both days had the same PID, day 6 would get its turn once day 3 is used up.
    if (is_day(5) && listener.ShowPopUpOnLoginCalendar(Moment::LoginCalendarDay6)) return Moment::LoginCalendarDay6;
    return {};
}

// Whether this is the quest that completes itself when all other daily quests are done.
bool IsForAllDailyQuests(std::int64_t quest) {
    if (QuestObjectiveDataTable::IsNull()) return false;
    const QuestObjectiveDataTable& table = *QuestObjectiveDataTable::Instance();
    const QuestObjective* objective = table.GetQuest(int(quest));
    // Both conditions are needed: a Completion quest of another group isn't about the daily
    // quests, and the other daily quests aren't of this type.
    return objective && objective->QuestType == QuestType::Completion &&
           table.GetQuestGroupType(int(quest)) == QuestGroupType::Daily;
}

std::optional<Moment> MomentOf(const PushNotificationStatListener& listener, const Stats::StatArgs& args) {
    switch (args.Type) {
        case StatType::IncubateEgg:
            return MomentOfEgg(listener, args);
        case StatType::LoginCalendar:
            return MomentOfCalendar(listener, args);
        case StatType::CompleteQuest: {
            // The id of the quest is in PIDAlt, whereas eggs and calendars are found by PID.
            const auto quest = Detail<Stats::PIDAlt>(args);
            return quest && IsForAllDailyQuests(*quest) ? std::optional(Moment::FinishDailyQuests) : std::nullopt;
        }
        case StatType::KeyUpdate:
            // Only a value of exactly -1 counts; 1 or -2 gives no moment.
            return args.Value == -1 ? std::optional(Moment::KeyUpdate) : std::nullopt;
        case StatType::PurchaseDailySubscription:
            return Moment::PurchaseDailySubscription;
        default:
            return {};
    }
}

}  // namespace

void PushNotificationStatListener::OnAwake() {
    Stats::Instance()->StatLoggedEvent.Add(this, &PushNotificationStatListener::OnStatLogged);
    // If no stored state can be read, all moments start as unused, and that is stored right away.
    if (const auto asked = engine::FromJson<engine::OrderedMap<Moment, bool>>(Preferences::GetText(kAsked), kAsked))
        PopUpTriggers = *asked;
    else
        ActiveAllNotificationTriggers(false);
}

void PushNotificationStatListener::ActiveAllNotificationTriggers(bool active) {
    // Relies on PurchaseDailySubscription being the last value of the enum. A moment added after
    // it would not be reset here.
    for (int moment = 0; moment <= int(Moment::PurchaseDailySubscription); ++moment)
        PopUpTriggers[Moment(moment)] = active;
    Preferences::SetText(kAsked, engine::ToJson(PopUpTriggers));
    Preferences::Save();
}

// Writes the whole map again and saves it at once, so that an answered question doesn't return
// after a restart.
bool PushNotificationStatListener::SetNotificationTrigger(Moment trigger, bool enabled) {
    PopUpTriggers[trigger] = enabled;
    Preferences::SetText(kAsked, engine::ToJson(PopUpTriggers));
    Preferences::Save();
    return enabled;
}

bool PushNotificationStatListener::IsPopupTriggered(Moment trigger) const {
    // A moment that is missing from the map, for example because the stored state is older than
    // the moment, counts as unused.
    const bool* asked = PopUpTriggers.Find(trigger);
    return asked && *asked;
}

// Looks only at the rarity and at whether the moment is used up. Consent and postponement are
// checked afterwards in OnStatLogged().
bool PushNotificationStatListener::ShowPopUpOnIncubate(const ContentSubCurrencyData* egg, Moment trigger,
                                                       ContentRarity targetRarity) const {
    return egg && egg->Rarity == targetRarity && !IsPopupTriggered(trigger);
}

bool PushNotificationStatListener::ShowPopUpOnLoginCalendar(Moment trigger) const {
    return !IsPopupTriggered(trigger);
}

bool PushNotificationStatListener::CanShowNotificationPopup() const {
    const PushNotificationSystem& reminders = *PushNotificationSystem::Instance();
    // A consent rules out the question whatever the time. Otherwise it may appear from the stored
    // second on, that second included.
    return !reminders.NotificationAllowStatus() &&
           reminders.NotificationPopUpNextAppearanceTime() <= TimerManager::GetTime();
}

void PushNotificationStatListener::OnStatLogged(const Stats::StatArgs& args) {
    const std::optional<Moment> moment = MomentOf(*this, args);
    // The check for a used moment repeats that of the eggs and calendar days, but for quests, keys
    // and the subscription it is the first one.
    if (!moment || IsPopupTriggered(*moment) || !CanShowNotificationPopup()) return;
    if (*moment == Moment::PurchaseDailySubscription) {
        // Must be set before Ask(), because Show() reads the type to choose the text. The other
        // moments leave it alone.
        PushNotificationPopup::TextType = eTextType::DailySubscription;
        Ask(*moment);
    } else {
        Start(AskWhenFree(*moment));
    }
}

// By the time the player is free, they may have been asked for another reason. One question is enough.
engine::Routine PushNotificationStatListener::AskWhenFree(Moment trigger) {
    return ActionWaitSystem::WaitForOption(
        ActionWaitSystem::Option::All_MapOrHub,
        [this, trigger] {
            // These checks run when the wait is over, not when it starts. IsOpen() is needed as
            // well, because a question that is still open hasn't marked its moment yet.
            if (!IsPopupTriggered(trigger) && CanShowNotificationPopup() && !PushNotificationPopup::IsOpen())
                Ask(trigger);
        },
        0);
}

void PushNotificationStatListener::Ask(Moment trigger) {
    // Remembered before the prompt appears, so that an answer finds the moment it belongs to.
    asked_at_ = trigger;
    PopUpHandler::Instance()->ShowNotificationPopUp();
}

void PushNotificationStatListener::OnAnswered() {
    // The exchange also clears the moment, so a second answer to the same prompt, or an answer to
    // one that wasn't opened through Ask(), marks nothing.
    if (const auto moment = std::exchange(asked_at_, std::nullopt)) SetNotificationTrigger(*moment, true);
}

}  // namespace game
