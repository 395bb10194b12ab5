#pragma once
// The reminders that the device can show while the game is minimised: what each says, where a click leads, and when it
// is due. Some have a due time (IPNSpecific). Of the others (IPNType), one is picked at random for each interval.

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "content/types/state_type.h"
#include "content/types/vocabulary.h"
#include "map/hub/building_type.h"

namespace game {

class ContentScheduledPushNotificationData;

// The intervals for reminders without a due time: a type for each, with its length in seconds. So far, reminders are
// only sent for the first three.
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
    virtual BuildingType Building() const { return BuildingType::Invalid; }  // what the town scrolls to
    virtual PushNotificationCategory Category() const = 0;

protected:
    std::string MessageKey;  // the id of the text
};

class IPNSpecific {
public:
    virtual ~IPNSpecific() = default;
    virtual double TimeUntilTriggered(bool& shouldTrigger) = 0;  // in seconds

    double TimeUntilOver = std::numeric_limits<double>::max();  // in seconds; from then on the text would be wrong
};

class IPNTypeBase {
public:
    virtual ~IPNTypeBase() = default;
    virtual bool Available() const = 0;  // whether the reminder makes sense for the player now
};
template <class Frequency>
class IPNType : public virtual IPNTypeBase {};

// An announcement for a certain time. Most are defined by the content. The record must outlive this object.
class PNScheduled final : public PNBase {
public:
    explicit PNScheduled(const ContentScheduledPushNotificationData& record,
                         BuildingType building = BuildingType::Invalid);

    PushNotificationCategory Category() const override;
    State::Type GetIntentState() const override;  // the market for bundles, else the town
    BuildingType Building() const override { return building_; }
    double CurrentTime() const;  // UTC or local time, as the record says
    double NextTime() const;     // in the same time zone as CurrentTime()
    double TimeUntilTriggered(bool& shouldTrigger) const;
    bool CanTrigger() const;

private:
    const ContentScheduledPushNotificationData& spnData;
    BuildingType building_;
};

// Returns one reminder of each kind except PNScheduled, in the order in which they are checked.
std::vector<std::unique_ptr<PNBase>> MakeNotificationKinds();

}  // namespace game
