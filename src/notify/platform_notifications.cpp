/*
 * Turns a reminder into a request to the notification service, and later reads from the click that
 * opened the game where it should lead. SendNotification() packs the screen and the building into
 * one text, which GetPendingIntentState() and GetPendingBuilding() take apart again, so the three
 * must agree on its format. Each id goes through OnSendNotification() into a stored list, which
 * CancelAllNotifications() works through and then deletes. RemoteNotificationSystem stands apart
 * from this: it checks on entering the map or the town whether it can be initialised.
 */
#include "notify/platform_notifications.h"

#include <algorithm>
#include <filesystem>

#include "data/layer/data_layer.h"
#include "engine/base/contains.h"
#include "engine/base/date.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "engine/draw/bitmap.h"
#include "engine/draw/painting.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "notify/push_notification_stat_listener.h"
#include "notify/push_notification_system.h"
#include "services/notifications.h"

namespace Preferences = engine::Preferences;

namespace game {

SYSTEM(RemoteNotificationSystem)

namespace {

constexpr const char* kScheduled = "CachedNotifications";  // the ids of all scheduled reminders, as a JSON list

// The callers take null to mean that no reminders are scheduled.
std::unique_ptr<std::vector<std::string>> ScheduledIDs() {
    return engine::FromJson<std::vector<std::string>>(Preferences::GetText(kScheduled), kScheduled);
}

// Returns the path of a picture of a lantern, and saves the picture first if necessary. It has to be a file, because
// another program shows the reminders. Empty if it can't be saved.
std::string IconFile() {
    const std::filesystem::path file = engine::PlayerData().PathOf(std::string(engine::kCacheFolder) + "reminder.png");
    std::error_code error;
    // An existing file is used without a look at its contents, so a change to the painting shows
    // only after the cached file is gone.
    if (file.empty() || std::filesystem::exists(file, error)) return file.string();
    const engine::PaintedPicture* thing = engine::FindPainted("thing");
    if (!thing) return {};
    engine::Painting picture(thing->width, thing->height);
    thing->paint(picture, "lantern");
    // Makes only the last folder of the path. The error isn't checked, because a folder that is
    // really missing makes SavePng() fail, which gives the empty result.
    std::filesystem::create_directory(file.parent_path(), error);
    return engine::SavePng(picture.Finished(), file.string()) ? file.string() : "";
}

}  // namespace

void PushNotificationImplBase::CancelAllNotifications() {
    const auto ids = ScheduledIDs();
    if (!ids) return;
    for (const std::string& id : *ids) CancelNotification(id);
    // The list goes last, so that the ids are still stored if the loop is cut short.
    Preferences::Delete(kScheduled);
}

void PushNotificationImplBase::OnSendNotification(const std::string& notificationID) {
    const auto known = ScheduledIDs();
    std::vector<std::string> ids = known ? *known : std::vector<std::string>();
    if (!engine::Contains(ids, notificationID)) ids.push_back(notificationID);
    Preferences::SetText(kScheduled, engine::ToJson(ids));
}

engine::Routine AndroidPushNotifications::Initialise() {
    // Android 8 and later don't show a notification whose channel doesn't exist, so this has to
    // run before the first reminder is due.
    services::Notifications::Instance().AddChannel(
        {.id = ChannelID, .name = "Default Channel", .description = "Generic notifications"});
    co_return;
}

void AndroidPushNotifications::SendNotification(int seconds, const std::string& title, const std::string& message,
                                                State::Type intentState, BuildingType building) {
    // For a state S and a building B the intent is "S B", and without a building just "S". The
    // first part is read back as the state and the last as the building, so neither name may
    // contain a space.
    std::string intent(intentState && intentState != State::Invalid() ? intentState.Name() : "");
    if (building != BuildingType::Invalid) intent += " " + std::string(engine::EnumName(building));
    // The service gets a moment instead of a delay, as UTC seconds since 1970: with a clock at
    // 1,000,000 and a delay of 300, the reminder is due at 1,000,300.
    const int id = services::Notifications::Instance().Schedule(
        {.channel = ChannelID,
         .title = title,
         .text = message,
         .time = (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds() + seconds,
         .intent = intent,
         .icon = IconFile()});
    OnSendNotification(engine::ToText(id));
}

void AndroidPushNotifications::CancelNotification(const std::string& notificationID) {
    if (const auto id = engine::ParseNumber<int>(notificationID)) services::Notifications::Instance().Cancel(*id);
}

// Another program could have made up the intent, so only names of existing screens and buildings are accepted.
State::Type AndroidPushNotifications::GetPendingIntentState() {
    const State::Type state =
        State::Type::Find(engine::Split(services::Notifications::Instance().OpenedWith(), ' ').front());
    return state ? state : State::Invalid();
}

BuildingType AndroidPushNotifications::GetPendingBuilding() {
    // Without a building, the last part is the name of the state. It gives Invalid as long as no
    // building has the same name.
    const std::string building = engine::Split(services::Notifications::Instance().OpenedWith(), ' ').back();
    return engine::ParseEnum(building, BuildingType::Invalid);
}

void EditorPushNotifications::SendNotification(int, const std::string&, const std::string&, State::Type, BuildingType) {
    // A random number stands in for the id of the service, so that the stored list is kept in
    // these runs too.
    OnSendNotification(engine::ToText(engine::RandomInt(0, 999999999)));
}

void RemoteNotificationSystem::CheckInitialization() {
    constexpr int kBattle = 9, kTutorial = 65;  // the lesson that asks about reminders
    if (isInitialised || DataLayer::IsNull() || !DataLayer::UserDataInitialised) return;
    // While the pop-up flag is set, entering the map or the town changes nothing.
    // AcceptDeveloperMessages() clears the flag and initialises directly.
    if (!PushNotificationSystem::Instance()->NotificationAllowStatus() ||
        PushNotificationStatListener::Instance()->ShownNotificaionPopUpOnTutorial)
        return;
    const UserData& user = *DataLayer::Instance()->UserGameData;
    // Either is enough: a player who has completed the lesson gets past this without the battle.
    if (user.GetBattleProgressBit(kBattle, BattleTier::Normal, true) || user.IsTutorialComplete(kTutorial))
        Initialise();
}

}  // namespace game
