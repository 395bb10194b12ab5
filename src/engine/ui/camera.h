#pragma once
// A camera in the scene. It looks along its object's z axis, and converts positions in the world to positions on the
// screen and back. Without a camera, a canvas lies on the screen itself.

#include "engine/draw/affine.h"
#include "engine/scene/layers.h"
#include "engine/ui/ui_component.h"

namespace engine {

struct Ray {
    Vec3 origin, direction;
    Vec3 At(float distance) const { return origin + direction * distance; }
};

// Replaces a camera's usual projection, for example by one in which the ground curves away. It decides where things are
// drawn, where taps hit them and where markers point. ScreenToWorld and ScreenRay ignore it.
class ILens {
public:
    virtual ~ILens() = default;
    virtual Vec3 ToScreen(Vec3 place) const = 0;  // as Camera::WorldToScreen
    virtual float PixelsPerUnit(Vec3 place) const = 0;
};

class Camera final : public Component {
public:
    // Returns the active cameras by their order: later ones are drawn over earlier ones.
    static std::vector<Camera*> InOrder();
    static Camera* Main();  // the first of InOrder(); null: no camera is active

    bool Orthographic() const { return orthographic_; }  // far things are as large as near ones
    void SetOrthographic(bool orthographic) { orthographic_ = orthographic; }
    float Size() const { return size_; }  // orthographic only: half the visible height, in units
    void SetSize(float size) { size_ = std::max(size, 0.001f); }
    float FieldOfView() const { return field_of_view_; }  // perspective only: the vertical angle, in degrees
    void SetFieldOfView(float degrees) { field_of_view_ = std::clamp(degrees, 1.0f, 179.0f); }
    int Order() const { return order_; }
    void SetOrder(int order) { order_ = order; }
    LayerMask Layers() const { return layers_; }  // the camera shows only canvases and renderers on these layers
    void SetLayers(LayerMask layers) { layers_ = layers; }
    bool Sees(const Object* object) const { return layers_.Has(object->Layer()); }

    const ILens* Lens() const { return lens_; }  // null: the usual projection
    void SetLens(const ILens* lens) { lens_ = lens; }

    // Points on the screen are in pixels from the lower left corner; their z is the distance in front of the camera. A
    // lens may measure that distance from another point.
    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 point) const;
    Ray ScreenRay(Vec2 point) const;
    // Returns the transform from a flat object's own space to pixels of the screen; `world` is the object's transform
    // in the world. In perspective, this is exact only if the object faces the camera. With a lens, the object is shown
    // as if the camera looked along the z axis of the world.
    Affine OnScreen(const Matrix& world) const;
    float PixelsPerUnit(float distance) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    bool orthographic_ = true;
    float size_ = 5, field_of_view_ = 60;
    int order_ = 0;
    LayerMask layers_;
    Ref<const ILens> lens_;

    DESCRIBE(Camera, base(Component), property(Orthographic, "orthographic"), property(Size, "size"),
             property(FieldOfView, "field_of_view"), property(Order, "order"), property(Layers, "layers"))
};

// For callers whose camera may be null: then positions in the world are positions on the screen.
inline Vec3 WorldToScreen(const Camera* camera, Vec3 point) {
    return camera ? camera->WorldToScreen(point) : point;
}
inline Vec3 ScreenToWorld(const Camera* camera, Vec3 point) {
    return camera ? camera->ScreenToWorld(point) : point;
}

}  // namespace engine
