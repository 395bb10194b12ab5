/*
 * Keeps a list of the enabled cameras and converts between the world and the screen. PixelsPerUnit
 * gives the scale at a distance, and the usual projection builds on it in both directions. A lens
 * replaces only the way to the screen.
 */
#include "engine/ui/camera.h"

#include <algorithm>

#include "engine/platform/device.h"

namespace engine {

namespace {

std::vector<Camera*>& Active() {
    static auto* active = new std::vector<Camera*>;
    return *active;
}

}  // namespace

void Camera::OnEnable() {
    Active().push_back(this);
}

void Camera::OnDisable() {
    std::erase(Active(), this);
}

std::vector<Camera*> Camera::InOrder() {
    std::vector<Camera*> cameras;
    // Inserts behind cameras of equal order, so these stay in the order of enabling and the first
    // one is the same that Main finds.
    for (Camera* camera : Active())
        cameras.insert(std::ranges::upper_bound(cameras, camera->order_, {}, &Camera::order_), camera);
    return cameras;
}

Camera* Camera::Main() {
    const auto first = std::ranges::min_element(Active(), {}, &Camera::order_);
    return first == Active().end() ? nullptr : *first;
}

float Camera::PixelsPerUnit(float distance) const {
    // Half the visible height at this distance. Size 5 on a screen 1920 pixels high gives 1920 /
    // 10 = 192 pixels per unit. The minimum distance avoids a division by zero at the camera and a
    // negative scale behind it.
    const float half = orthographic_ ? size_ : std::max(distance, 0.001f) * std::tan(field_of_view_ * kToRadians / 2);
    return Device().screen_size.y / (2 * half);
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
    if (lens_) return lens_->ToScreen(point);
    const Vec3 seen = GetObject()->Rotation().Inverse() * (point - GetObject()->Position());
    const Vec2 at = Device().screen_size / 2 + seen.XY() * PixelsPerUnit(seen.z);
    return {at.x, at.y, seen.z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
    const Vec2 seen = (point.XY() - Device().screen_size / 2) / PixelsPerUnit(point.z);
    return GetObject()->Position() + GetObject()->Rotation() * Vec3(seen.x, seen.y, point.z);
}

Ray Camera::ScreenRay(Vec2 point) const {
    const Vec3 near = ScreenToWorld({point.x, point.y, 0}), far = ScreenToWorld({point.x, point.y, 1});
    // Orthographic rays are parallel and start at the point itself; perspective rays all start at
    // the camera.
    const Vec3 from = orthographic_ ? near : GetObject()->Position();
    return {from, (far - from) / Length(far - from)};
}

Affine Camera::OnScreen(const Matrix& world) const {
    if (lens_) {
        const float unit = lens_->PixelsPerUnit(world.origin);
        return {world.right.XY() * unit, world.up.XY() * unit, lens_->ToScreen(world.origin).XY()};
    }
    const Vec3 origin = WorldToScreen(world.origin);
    const Quaternion back = GetObject()->Rotation().Inverse();
    const float scale = PixelsPerUnit(origin.z);
    return {(back * world.right).XY() * scale, (back * world.up).XY() * scale, origin.XY()};
}

}  // namespace engine
