#pragma once
// The settings for reminders: a main switch, and a page with a switch for each category.

#include "content/types/vocabulary.h"
#include "core/base/listeners.h"
#include "engine/base/ordered_map.h"
#include "engine/draw/sprite.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

namespace game {

class ToggleSlider;

class PushNotificationToggle final : public engine::Component {
public:
    engine::Ref<engine::Toggle> Toggle;
    engine::Ref<engine::Text> Label, Note;
    engine::Ref<engine::Image> Picture;

    void SetText(const std::string& text);

    DESCRIBE(PushNotificationToggle, base(engine::Component), fields(Toggle, Label, Note, Picture))
};

class NotificationMenu final : public ListenerHandlerComponent<> {
public:
    void SetActive(bool active) { GetObject()->SetActive(active); }
    void CreateToggleList();
    void RefreshList();
    void RefreshNotificationStatus();  // called when the page closes with a category left on, which counts as consent
    void OnTogglePushNotification(PushNotificationCategory category, bool isOn);
    void EnableAllNotifications();
    void DisableAllNotifications();

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(NotificationMenu, base(engine::Component), fields(ToggleTemplate, NotificationSection, Pictures),
             method(EnableAllNotifications, DisableAllNotifications))

private:
    engine::Ref<engine::Object> ToggleTemplate, NotificationSection;
    std::vector<engine::Sprite> Pictures;  // one for each category, in the order of the enum
    engine::OrderedMap<PushNotificationCategory, engine::Ref<PushNotificationToggle>> PNToggleDictionary;
};

// The main switch. It is off if all categories are; switching it on then turns all of them on.
class NotificationSettingsButton final : public engine::Component {
public:
    void ToggleNotifications();
    void SetButtonState(bool enabled);
    void Refresh();

    void OnEnable() override { Refresh(); }

    DESCRIBE(NotificationSettingsButton, base(engine::Component), fields(Toggle), method(ToggleNotifications))

private:
    engine::Ref<ToggleSlider> Toggle;
};

}  // namespace game
