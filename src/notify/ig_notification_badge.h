#pragma once
// How badges are shown. A button has an IGNotificationComponent for each kind of badge that it can show. With an
// IGNotificationPrioritySystem beside them, only the most important one is visible. Buildings have a
// BuildingNotification instead.
//
//   "IGNotificationComponent": { "Type": "StashedReward", "NotificationTemplate": "template:frame/badge",
//                                "TargetTransform": ".", "Offset": [60, 50], "AllowedStates": ["Map", "Hub"] }

#include "content/types/state_type.h"
#include "data/rules/feature_controller.h"
#include "engine/core/object.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"
#include "notify/ig_notification_system.h"

namespace game {

DESCRIBED_ENUM(IGNVisual, Exclamation, Number, Enhance, Egg, Text, EggHatch, Sale)

// The root of a badge's template, with one child for each IGNVisual.
class IGNotificationBadge final : public engine::Component {
public:
    static constexpr engine::Color RedBgColor{1, 0.13333334f, 0.13333334f, 1};
    static constexpr engine::Color GreenBgColor{0.08627451f, 0.8117647f, 0.25490198f, 1};

    struct VisualData {
        IGNVisual Type = IGNVisual::Exclamation;
        engine::Ref<engine::Object> Object;
        engine::Ref<engine::Text> Text;
        DESCRIBE(IGNotificationBadge::VisualData, fields(Type, Object), optional(Text))
    };
    std::vector<VisualData> Visuals;

    void SetType(IGNVisual visual, int number, engine::Color colour);

    DESCRIBE(IGNotificationBadge, base(engine::Component), fields(Visuals))
};

class IGNotificationPrioritySystem;

class IGNotificationComponent final : public engine::Component {
public:
    IGNType Type = IGNType::Invalid;
    IGNVisual Visual = IGNVisual::Exclamation;
    Feature RequiredFeature = Feature::None;
    engine::Vec2 Offset;
    engine::Ref<engine::Object> NotificationTemplate, TargetTransform;
    std::vector<State::Type> AllowedStates;  // the screens that show it; empty: none
    int Priority = 0;

    void Show(State::Type state, int number, engine::Color colour);
    void Show(IGNVisual visual);  // on any screen, regardless of other badges
    void Hide();
    bool IsNotificationObjectActive() const { return NotificationObject && NotificationObject->ActiveSelf(); }

    void Awake() override;
    void OnDestroy() override;

    DESCRIBE(IGNotificationComponent, base(engine::Component),
             fields(Type, Visual, RequiredFeature, Offset, NotificationTemplate, TargetTransform, AllowedStates,
                    Priority))

private:
    void Appear(IGNVisual visual, int number, engine::Color colour);

    engine::Ref<IGNotificationPrioritySystem> notificationPrioritySystem;
    engine::Ref<engine::Object> NotificationObject;
};

class IGNotificationPrioritySystem final : public engine::Component {
public:
    std::vector<engine::Ref<IGNotificationComponent>> NotificationComponentList;

    IGNotificationComponent* GetHighPriorityNotificationComponent() const;
    void EnableHighPriorityNotification();
    bool CanShowNotification(const IGNotificationComponent& component);  // if true, has hidden less important badges

    void OnStart() override;

    DESCRIBE(IGNotificationPrioritySystem, base(engine::Component))
};

// The badges of a building. Only the most important one is shown.
class BuildingNotification final : public engine::Component {
public:
    struct BuildingNotificationEntry {
        IGNType Type = IGNType::Invalid;
        engine::Ref<engine::Object> NotificationObject;
        int Priority = 0;
        DESCRIBE(BuildingNotification::BuildingNotificationEntry, fields(Type, NotificationObject, Priority))
    };
    std::vector<BuildingNotificationEntry> NotificationObjects;
    IGNType CurrentType = IGNType::Invalid;

    void SetState(IGNType type);
    void Clear();

    DESCRIBE(BuildingNotification, base(engine::Component), fields(NotificationObjects))

private:
    const BuildingNotificationEntry* EntryOf(IGNType type) const;
};

}  // namespace game
