/*
 * Fits the outermost canvases to the screen and keeps the drawing order of those that are drawn
 * alone. Setters and changes in the hierarchy only mark the order as outdated, and InOrder sorts
 * again when it is next asked. In the draw phase UpdateAll fits the canvases first and then
 * updates the layout, which can so rely on their new sizes.
 */
#include "engine/ui/canvas.h"

#include <algorithm>
#include <array>
#include <tuple>

#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/ui/layout.h"

namespace engine {

namespace {

std::vector<Canvas*>& ActiveCanvases() {
    static auto* active = new std::vector<Canvas*>;
    return *active;
}

std::vector<Canvas*> in_order;
// Has to be set by whatever changes a sort key, a parent or the set of active canvases. Otherwise
// InOrder keeps returning the old list, even with canvases that were disabled since.
bool order_changed = true;
uint64_t next_age = 0;

// Registers UpdateAll during static initialization; the variable exists only to have an
// initializer that runs.
const bool hooked = (Loop::On(Phase::Draw, Canvas::UpdateAll), true);

}  // namespace

int SortingLayerIndex(std::string_view name) {
    constexpr std::array<std::string_view, 5> layers = {"Default", "Layer1", "Layer2", "Layer3", "Foreground"};
    const auto found = std::ranges::find(layers, name);
    return found == layers.end() ? 0 : int(found - layers.begin());
}

// Ages are unique, so canvases with equal layer and order still have a fixed sequence: the one
// created first is drawn first.
Canvas::Canvas() : age_(next_age++) {}

void Canvas::SetReferenceSize(Vec2 units) {
    reference_size_ = units;
    FitToScreen();
}

void Canvas::SetScreenFit(Fit fit) {
    fit_ = fit;
    FitToScreen();
}

float Canvas::ScaleFactor() const {
    return Root()->scale_factor_;
}

void Canvas::SetSortingLayer(std::string name) {
    sorting_layer_ = std::move(name);
    order_changed = true;
}

void Canvas::SetSortingOrder(int order) {
    sorting_order_ = order;
    order_changed = true;
}

void Canvas::SetHasOwnOrder(bool own) {
    has_own_order_ = own;
    order_changed = true;
}

Canvas* Canvas::Root() const {
    const Canvas* root = this;
    // Goes on to the top instead of stopping at the first canvas found, because the last one found
    // is the outermost.
    for (const Object* object = GetObject()->Parent(); object; object = object->Parent())
        if (const auto* canvas = object->Get<Canvas>()) root = canvas;
    return const_cast<Canvas*>(root);
}

const std::vector<Canvas*>& Canvas::InOrder() {
    if (std::exchange(order_changed, false)) {
        in_order.clear();
        std::ranges::copy_if(ActiveCanvases(), std::back_inserter(in_order), &Canvas::IsDrawnAlone);
        std::ranges::sort(in_order, {}, [](const Canvas* canvas) {
            return std::tuple(SortingLayerIndex(canvas->sorting_layer_), canvas->sorting_order_, canvas->age_);
        });
    }
    return in_order;
}

void Canvas::UpdateAll() {
    for (Canvas* canvas : InOrder()) canvas->FitToScreen();
    Layout::Update();
}

void Canvas::OnEnable() {
    UiComponent::OnEnable();
    ActiveCanvases().push_back(this);
    order_changed = true;
    FitToScreen();
}

void Canvas::OnDisable() {
    UiComponent::OnDisable();
    std::erase(ActiveCanvases(), this);
    order_changed = true;
}

void Canvas::HierarchyChanged() {
    order_changed = true;
}

void Canvas::SetWorldCamera(Ref<Camera> camera) {
    Root()->camera_ = camera;
    Root()->FitToScreen();
}

void Canvas::SetPlaneDistance(float distance) {
    Root()->plane_distance_ = distance;
    Root()->FitToScreen();
}

Canvas* Canvas::Of(const Object* object) {
    return object ? object->GetInParents<Canvas>() : nullptr;
}

Affine Canvas::OnScreen() const {
    const Matrix world = GetObject()->WorldMatrix();
    const Camera* camera = WorldCamera();
    return camera ? camera->OnScreen(world) : Affine(world);
}

void Canvas::FitToScreen() {
    // InOrder also contains nested canvases with their own order. They aren't fitted, since they
    // are scaled along with their root.
    if (fit_ == Fit::Free || !IsActiveAndEnabled() || Root() != this) return;
    const Vec2 screen = Device().screen_size;
    const Vec2 ratio{screen.x / reference_size_.x, screen.y / reference_size_.y};
    // For a reference of 1080 x 1920 on a screen of 1080 x 2400, the ratios are 1 and 1.25. Inside
    // takes 1, and the canvas becomes 1080 x 2400 units; Height takes 1.25, and it becomes 864 x
    // 1920.
    scale_factor_ = fit_ == Fit::Width ? ratio.x : fit_ == Fit::Height ? ratio.y : std::min(ratio.x, ratio.y);
    GetRect()->SetSize(screen / scale_factor_);
    // Read after SetSize, because the area depends on the size. It is zero for a pivot in the
    // center.
    const Vec2 middle = GetRect()->Area().Center() * scale_factor_;  // relative to the pivot
    if (!camera_) return Stand(screen / 2 - middle, {}, scale_factor_);
    const Object* eye = camera_->GetObject();
    // Makes one canvas unit cover scale_factor_ pixels at the plane's distance. With a factor of 1
    // and 192 pixels per world unit, the scale is 1/192, so 1920 canvas units are 10 world units
    // high.
    const float scale = scale_factor_ / camera_->PixelsPerUnit(plane_distance_);
    const Vec3 from_eye = Vec3(-middle / scale_factor_ * scale) + Vec3(0, 0, plane_distance_);
    Stand(eye->Position() + eye->Rotation() * from_eye, eye->Rotation(), scale);
}

// Writes a placement only if it has changed. Otherwise it would undo, in each frame, what other code does to a canvas
// that stays in place, such as shaking it.
void Canvas::Stand(Vec3 position, Quaternion rotation, float scale) {
    const Standing standing{position, rotation, scale};
    // A reset standing_ has scale 0, which differs from a real fit, so the next call writes the
    // placement.
    if (standing == standing_) return;
    standing_ = standing;
    GetObject()->SetLocalScale({scale, scale, scale});
    GetObject()->SetRotation(rotation);
    GetObject()->SetPosition(position);
}

bool CanvasGroup::AllowsInput(const Object* object) {
    for (; object; object = object->Parent()) {
        const auto* group = object->Get<CanvasGroup>();
        // A disabled group counts as absent, so its ignores_parents_ doesn't end the search
        // either.
        if (!group || !group->Enabled()) continue;
        if (!group->interactable_) return false;
        if (group->ignores_parents_) break;
    }
    return true;
}

}  // namespace engine
