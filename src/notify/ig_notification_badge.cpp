/*
 * Shows and hides the badge objects on buttons and buildings. A button's component registers with
 * IGNotificationSystem when it awakes, makes a hidden copy of its template, and from then on is
 * told by the system when to show or hide it. Show() tests the screen, the feature and finally the
 * priority before Appear() sets the look. The priority component compares the badges on its own
 * object and hides the less important ones. BuildingNotification works apart from this, with its
 * own current type and its own objects.
 */
#include "notify/ig_notification_badge.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "navigation/state_manager.h"

namespace game {

REGISTER(IGNotificationBadge)
REGISTER(IGNotificationComponent)
REGISTER(IGNotificationPrioritySystem)
REGISTER(BuildingNotification)

// ---- A badge ----

void IGNotificationBadge::SetType(IGNVisual visual, int number, engine::Color colour) {
    // Goes through every look, so that the previous one is switched off when the type changes.
    // Numbers below 1 give no text: 3 shows "3", 0 shows nothing.
    for (const VisualData& look : Visuals) {
        const bool is_shown = look.Type == visual;
        if (look.Object) look.Object->SetActive(is_shown);
        if (look.Text) look.Text->SetContent(is_shown && number >= 1 ? std::to_string(number) : "");
        auto* image = is_shown && look.Object ? look.Object->Get<engine::Image>() : nullptr;
        if (image) image->SetColor(colour == engine::Color(0, 0, 0, 0) ? RedBgColor : colour);
    }
}

// ---- Buttons that can have a badge ----

void IGNotificationComponent::Awake() {
    // The copy and the priority component have to be in place before Show(), which uses both. The
    // last step catches up with a badge that was lit before this button existed.
    IGNotificationSystem& badges = *IGNotificationSystem::Instance();
    badges.RegisterListener(this);
    notificationPrioritySystem = Get<IGNotificationPrioritySystem>();
    if (NotificationTemplate) {
        NotificationObject = engine::Copy(NotificationTemplate.Get(), TargetTransform.Get());
        NotificationObject->SetActive(false);
    }
    if (const IGNData* data = badges.GetData(Type)) Show(StateManager::CurrentState(), data->Number, data->BgColor);
}

void IGNotificationComponent::OnDestroy() {
    // The system may be gone already when the button is destroyed. The copy sits below
    // TargetTransform, which can be another object, so it is destroyed explicitly.
    if (!IGNotificationSystem::IsNull()) IGNotificationSystem::Instance()->DeregisterListener(this);
    if (NotificationObject) NotificationObject->Destroy();
}

void IGNotificationComponent::Show(State::Type state, int number, engine::Color colour) {
    // A refusal leaves the badge as it is; it doesn't hide one that is already visible.
    if (!NotificationObject) return;
    if (!engine::Contains(AllowedStates, state)) return;
    if (!FeatureController::IsFeatureUnlocked(RequiredFeature)) return;
    // This check has to come last, because it hides the less important badges.
    if (notificationPrioritySystem && !notificationPrioritySystem->CanShowNotification(*this)) return;
    Appear(Visual, number, colour);
}

// Uses the given look instead of Visual, without a number and in the default red. The system keeps
// no record of it, so after a change of screen hides it, it isn't restored.
void IGNotificationComponent::Show(IGNVisual visual) {
    if (NotificationObject) Appear(visual, 0, {0, 0, 0, 0});
}

// NotificationObject must not be null; both callers check that.
void IGNotificationComponent::Appear(IGNVisual visual, int number, engine::Color colour) {
    NotificationObject->SetActive(true);
    if (auto* rect = NotificationObject->Get<engine::RectTransform>()) rect->SetAnchoredPosition(Offset);
    if (auto* badge = NotificationObject->Get<IGNotificationBadge>()) badge->SetType(visual, number, colour);
}

void IGNotificationComponent::Hide() {
    if (NotificationObject) NotificationObject->SetActive(false);
}

// ---- Several badges on one button ----

void IGNotificationPrioritySystem::OnStart() {
    // Until this has run, the list is empty and CanShowNotification() refuses nothing. Badges that
    // became visible before are therefore sorted out at the end.
    for (IGNotificationComponent* component : GetObject()->GetAll<IGNotificationComponent>())
        NotificationComponentList.emplace_back(component);
    EnableHighPriorityNotification();
}

// Considers visible badges only and returns null if there are none. The first in the list wins a
// tie: of visible priorities 1, 3 and 3 it returns the second.
IGNotificationComponent* IGNotificationPrioritySystem::GetHighPriorityNotificationComponent() const {
    IGNotificationComponent* highest = nullptr;
    for (const auto& component : NotificationComponentList)
        if (component && component->IsNotificationObjectActive() &&
            (!highest || component->Priority > highest->Priority))
            highest = component.Get();
    return highest;
}

void IGNotificationPrioritySystem::EnableHighPriorityNotification() {
    const IGNotificationComponent* kept = GetHighPriorityNotificationComponent();
    if (!kept) return;
    for (const auto& component : NotificationComponentList)
        if (component && component != kept) component->Hide();
}

// Takes two passes, so that nothing is hidden if the answer is no. Badges of equal priority
// neither block nor hide each other.
bool IGNotificationPrioritySystem::CanShowNotification(const IGNotificationComponent& component) {
    for (const auto& other : NotificationComponentList)
        if (other && other->Priority > component.Priority && other->IsNotificationObjectActive()) return false;
    for (const auto& other : NotificationComponentList)
        if (other && other->Priority < component.Priority) other->Hide();
    return true;
}

// ---- Buildings ----

const BuildingNotification::BuildingNotificationEntry* BuildingNotification::EntryOf(IGNType type) const {
    const auto found = std::ranges::find(NotificationObjects, type, &BuildingNotificationEntry::Type);
    return found == NotificationObjects.end() ? nullptr : &*found;
}

// A lower or equal priority never replaces the badge shown, so going down needs Clear() first.
// With nothing shown, -1 is the value to beat: priority 0 appears, -1 doesn't.
void BuildingNotification::SetState(IGNType type) {
    if (type == CurrentType) return;
    const BuildingNotificationEntry *shown = EntryOf(CurrentType), *next = EntryOf(type);
    if (!next || (shown ? shown->Priority : -1) >= next->Priority) return;
    // Has to come before the assignment, because it resets CurrentType.
    Clear();
    CurrentType = type;
    if (next->NotificationObject) next->NotificationObject->SetActive(true);
}

void BuildingNotification::Clear() {
    CurrentType = IGNType::Invalid;
    for (const BuildingNotificationEntry& entry : NotificationObjects)
        if (entry.NotificationObject) entry.NotificationObject->SetActive(false);
}

}  // namespace game
