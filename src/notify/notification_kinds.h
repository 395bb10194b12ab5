#pragma once
// The reminders that the game can leave on the device: what each says, where a click leads, and when it is due. Some
// have a time of their own; of the others one is chosen for each interval. They only look at what the player has.

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "content/types/state_type.h"
#include "content/types/vocabulary.h"
#include "map/hub/building_type.h"

namespace game {

class ContentScheduledPushNotificationData;

// How often a reminder without a time of its own can come: one type each, in seconds.
struct PushNotificationFrequency {
    static constexpr double Seconds = 2147483647;
    struct Daily;
    struct Weekly;
    struct Monthly;
    struct In5Min;
    struct In1Hour;
    struct In6hours;
};
struct PushNotificationFrequency::Daily : PushNotificationFrequency {
    static constexpr double Seconds = 86400;
};
struct PushNotificationFrequency::Weekly : PushNotificationFrequency {
    static constexpr double Seconds = 604800;
};
struct PushNotificationFrequency::Monthly : PushNotificationFrequency {
    static constexpr double Seconds = 2592000;
};
struct PushNotificationFrequency::In5Min : PushNotificationFrequency {
    static constexpr double Seconds = 300;
};
struct PushNotificationFrequency::In1Hour : PushNotificationFrequency {
    static constexpr double Seconds = 3600;
};
struct PushNotificationFrequency::In6hours : PushNotificationFrequency {
    static constexpr double Seconds = 21600;
};

class PNBase {
public:
    explicit PNBase(std::string messageKey) : MessageKey(std::move(messageKey)) {}
    virtual ~PNBase() = default;

    virtual std::string LocalisedText() const;
    virtual State::Type GetIntentState() const { return State::Invalid(); }  // where a click leads; Invalid: nowhere
    virtual BuildingType Building() const { return BuildingType::Invalid; }  // what the town shows then
    virtual PushNotificationCategory Category() const = 0;

protected:
    std::string MessageKey;  // the id of its text
};

class IPNSpecific {
public:
    virtual ~IPNSpecific() = default;
    virtual double TimeUntilTriggered(bool& shouldTrigger) = 0;  // in seconds

    double TimeUntilOver = std::numeric_limits<double>::max();  // from then on it would no longer be true
};

class IPNTypeBase {
public:
    virtual ~IPNTypeBase() = default;
    virtual bool Available() const = 0;  // worth sending now
};
template <class Frequency>
class IPNType : public virtual IPNTypeBase {};

// What the makers of the game announce for a certain time. Its record must outlive it.
class PNScheduled final : public PNBase {
public:
    explicit PNScheduled(const ContentScheduledPushNotificationData& record,
                         BuildingType building = BuildingType::Invalid);

    PushNotificationCategory Category() const override;
    State::Type GetIntentState() const override;  // to the market, or to the town
    BuildingType Building() const override { return building_; }
    double CurrentTime() const;  // in the time base of its record
    double NextTime() const;     // in the same
    double TimeUntilTriggered(bool& shouldTrigger) const;
    bool CanTrigger() const;

private:
    const ContentScheduledPushNotificationData& spnData;
    BuildingType building_;
};

// One of each kind but the last one, in the order in which they are asked.
std::vector<std::unique_ptr<PNBase>> MakeNotificationKinds();

}  // namespace game
