#pragma once
// How reminders reach the device, which shows them when their time has come: see services/notifications.h. What was
// scheduled is remembered, so that also a later run can take it back.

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
    // So many seconds from now. In the town it can lead to a building.
    virtual void SendNotification(int seconds, const std::string& title, const std::string& message,
                                  State::Type intentState, BuildingType building = BuildingType::Invalid) = 0;
    virtual State::Type GetPendingIntentState() = 0;  // where the one leads that the game was opened with
    virtual BuildingType GetPendingBuilding() { return BuildingType::Invalid; }
};

class PushNotificationImplBase : public IPushNotificationImpl {
public:
    void CancelAllNotifications() override;

protected:
    virtual void CancelNotification(const std::string& notificationID) = 0;
    void OnSendNotification(const std::string& notificationID);
};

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

// Where nobody would see them: without a window.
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

// Listens to what the makers of the game send to devices, once the player has allowed that.
class RemoteNotificationSystem final
    : public ListenerHandlerSingleton<RemoteNotificationSystem, IStateHandler<State::Map>, IStateHandler<State::Hub>> {
public:
    void Initialise() { isInitialised = true; }  // from here on; so far nobody sends anything
    void CheckInitialization();
    bool IsInitialised() const { return isInitialised; }

    void OnEnterState(State::Map, State::Type previousState) override { CheckInitialization(); }
    void OnEnterState(State::Hub, State::Type previousState) override { CheckInitialization(); }

    DESCRIBE(RemoteNotificationSystem)

private:
    bool isInitialised = false;
};

}  // namespace game
