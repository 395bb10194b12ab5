/*
 * Connects the settings page and the main switch to PushNotificationSystem, which holds the
 * player's choices; the switches only mirror it. The rows are built when the page first opens, and
 * later openings copy the stored choices into them. A click on a row goes through
 * OnTogglePushNotification(), which stores the choice and then has the main switch work out its
 * state again. Consent is noted on the way out of the page or when everything is turned on at
 * once.
 */
#include "notify/notification_menu.h"

#include <algorithm>

#include "content/localisation/localise.h"
#include "core/base/dispatcher.h"
#include "data/messages/player.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "frame/settings/settings_controls.h"
#include "notify/push_notification_system.h"
#include "online/orvane_accounts.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(PushNotificationToggle)
REGISTER(NotificationMenu)
REGISTER(NotificationSettingsButton)

namespace {

// Notes that the player has agreed to reminders. The first time, there is a reward for that.
void NoteConsent() {
    PushNotificationSystem& reminders = *PushNotificationSystem::Instance();
    if (!reminders.CheckNotifiationsEnabled()) return;  // the main switch is off
    reminders.SetNotificationAllowStatus(true);
    // The handlers in PushNotificationMsgListener set this status when the server replies, so a
    // request that got no reply is repeated at the next consent.
    if (!reminders.NotificationRewardStatus())
        Dispatcher::Send(MUserPushNotificationStashReward::CMsg{.UserID = OrvaneAccounts::UserID()});
}

// The main switch has to go on first, because NoteConsent() returns early while it is off.
void WantAll() {
    PushNotificationSystem::Instance()->SetNotificationsEnabled(true);
    PushNotificationSystem::Instance()->ActiveAllPushNotifications(true);
    NoteConsent();
}

void RefreshSwitchForAll() {
    if (auto* button = engine::Object::FindFirst<NotificationSettingsButton>()) button->Refresh();
}

}  // namespace

void PushNotificationToggle::SetText(const std::string& text) {
    if (Label) Label->SetContent(text);
}

// ---- The page ----

void NotificationMenu::OnEnable() {
    // An empty dictionary means that there are no rows yet. If an attempt to build them made none,
    // the next opening tries again.
    if (PNToggleDictionary.Size() == 0)
        CreateToggleList();
    else
        RefreshList();
}

void NotificationMenu::OnDisable() {
    if (PushNotificationSystem::IsNull()) return;  // the game is shutting down
    if (std::ranges::any_of(PNToggleDictionary,
                            [](const auto& row) { return row.second && row.second->Toggle->IsOn(); }))
        RefreshNotificationStatus();
}

void NotificationMenu::CreateToggleList() {
    for (int i = 0; i < int(PushNotificationCategory::MAX); ++i) {
        const auto category = PushNotificationCategory(i);
        engine::Object* made = engine::Copy(ToggleTemplate, NotificationSection.Get());
        auto* row = made ? made->Get<PushNotificationToggle>() : nullptr;
        if (!row) return;
        // The text id comes from the name of the enum value: one named Abc would give LOC_PN_ABC,
        // and LOC_PN_ABC_NOTE for the note.
        const std::string text = "LOC_PN_" + engine::ToUpper(engine::EnumName(category));
        row->SetText(Localise(text));
        if (row->Note) row->Note->SetContent(LocaliseOr(text + "_NOTE"));
        if (row->Picture && size_t(i) < Pictures.size()) row->Picture->SetSprite(Pictures[size_t(i)]);
        // The state is set before the listener is added, so that building the page doesn't count
        // as a click.
        row->Toggle->SetQuietly(PushNotificationSystem::Instance()->IsWantedNotification(category));
        row->Toggle->Changed.Add(this, [this, category](bool is_on) { OnTogglePushNotification(category, is_on); });
        PNToggleDictionary[category] = row;
    }
}

void NotificationMenu::RefreshList() {
    // If this reaches OnTogglePushNotification(), the value equals the stored one, so it isn't
    // taken for a choice by the player.
    for (const auto& [category, row] : PNToggleDictionary)
        if (row) row->Toggle->SetIsOn(PushNotificationSystem::Instance()->IsWantedNotification(category));
}

// Changing one category also turns reminders back on: the player evidently wants the ones that are left on.
void NotificationMenu::OnTogglePushNotification(PushNotificationCategory category, bool isOn) {
    PushNotificationSystem& reminders = *PushNotificationSystem::Instance();
    // Must be read before the next line stores the new value, since afterwards the two would no
    // longer differ.
    const bool is_choice = isOn != reminders.IsWantedNotification(category);
    reminders.SetWantedNotification(category, isOn);
    // With two categories on, turning off one of them turns reminders back on. Turning off the
    // last one doesn't, as nothing is wanted any more.
    if (is_choice && reminders.IsAnythingWanted()) reminders.SetNotificationsEnabled(true);
    RefreshSwitchForAll();
}

void NotificationMenu::RefreshNotificationStatus() {
    NoteConsent();
}

void NotificationMenu::EnableAllNotifications() {
    for (const auto& [category, row] : PNToggleDictionary)
        if (row) row->Toggle->SetIsOn(true);
    WantAll();
    RefreshSwitchForAll();
}

void NotificationMenu::DisableAllNotifications() {
    for (const auto& [category, row] : PNToggleDictionary)
        if (row) row->Toggle->SetIsOn(false);
    PushNotificationSystem::Instance()->ActiveAllPushNotifications(false);
    RefreshSwitchForAll();
}

// ---- The main switch ----

void NotificationSettingsButton::Refresh() {
    const PushNotificationSystem& reminders = *PushNotificationSystem::Instance();
    SetButtonState(reminders.CheckNotifiationsEnabled() && reminders.IsAnythingWanted());
}

void NotificationSettingsButton::SetButtonState(bool enabled) {
    if (Toggle) Toggle->SetState(enabled);
}

void NotificationSettingsButton::ToggleNotifications() {
    // With nothing wanted, flipping the main setting alone would leave the switch showing off,
    // because Refresh() also asks for a wanted category.
    if (PushNotificationSystem::Instance()->IsAnythingWanted())
        PushNotificationSystem::Instance()->ToggleNotificationsEnabled();
    else
        WantAll();
    Refresh();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

}  // namespace game
