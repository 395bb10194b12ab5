#pragma once
// Hands reminders to the device, which shows them when they are due: see services/notifications.h. The ids of scheduled
// reminders are stored, so that the game can also cancel them after a restart.

#include <string>

#include "core/base/listeners.h"
#include "map/hub/building_type.h"
#include "navigation/state_handlers.h"

namespace game {

class IPushNotificationImpl {
public:
    virtual ~IPushNotificationImpl() = default;
    virtual engine::Routine Initialise() = 0;
    virtual void SetBadge(int badge) = 0;
    virtual void CancelAllNotifications() = 0;
    // The reminder is shown after `seconds`. `building` is only for reminders that lead to the town.
    virtual void SendNotification(int seconds, const std::string& title, const std::string& message,
                                  State::Type intentState, BuildingType building = BuildingType::Invalid) = 0;
    virtual State::Type GetPendingIntentState() = 0;  // where the clicked reminder leads; Invalid: there is none
    virtual BuildingType GetPendingBuilding() { return BuildingType::Invalid; }
};

class PushNotificationImplBase : public IPushNotificationImpl {
public:
    void CancelAllNotifications() override;

protected:
    virtual void CancelNotification(const std::string& notificationID) = 0;
    void OnSendNotification(const std::string& notificationID);
};

// For all runs with a window, on a desktop too.
class AndroidPushNotifications final : public PushNotificationImplBase {
public:
    static constexpr const char* ChannelID = "fc_default_channel";

    engine::Routine Initialise() override;
    void SetBadge(int badge) override {}
    void SendNotification(int seconds, const std::string& title, const std::string& message, State::Type intentState,
                          BuildingType building) override;
    State::Type GetPendingIntentState() override;
    BuildingType GetPendingBuilding() override;

protected:
    void CancelNotification(const std::string& notificationID) override;
};

// Sends nothing. For runs without a window, where nobody would see the reminders.
class EditorPushNotifications final : public PushNotificationImplBase {
public:
    engine::Routine Initialise() override { co_return; }
    void SetBadge(int badge) override {}
    void SendNotification(int seconds, const std::string& title, const std::string& message, State::Type intentState,
                          BuildingType building) override;
    State::Type GetPendingIntentState() override { return State::Invalid(); }

protected:
    void CancelNotification(const std::string& notificationID) override {}
};

// For messages that the developers send to devices. So far, it only notes that the player has agreed to get them.
class RemoteNotificationSystem final
    : public ListenerHandlerSingleton<RemoteNotificationSystem, IStateHandler<State::Map>, IStateHandler<State::Hub>> {
public:
    void Initialise() { isInitialised = true; }
    void CheckInitialization();
    bool IsInitialised() const { return isInitialised; }

    void OnEnterState(State::Map, State::Type previousState) override { CheckInitialization(); }
    void OnEnterState(State::Hub, State::Type previousState) override { CheckInitialization(); }

    DESCRIBE(RemoteNotificationSystem)

private:
    bool isInitialised = false;
};

}  // namespace game
