#pragma once
// An eye in the scene. It looks along its object's z axis, and turns places in the world into places on the screen and
// back. Without a camera a canvas lies on the screen itself.

#include "engine/draw/affine.h"
#include "engine/scene/layers.h"
#include "engine/ui/ui_component.h"

namespace engine {

struct Ray {
    Vec3 origin, direction;
    Vec3 At(float distance) const { return origin + direction * distance; }
};

// Another way of seeing than straight through glass: over ground that rolls away, for example. What a camera shows, what
// is tapped and what points at something all go by it.
class ILens {
public:
    virtual ~ILens() = default;
    virtual Vec3 ToScreen(Vec3 place) const = 0;  // as Camera::WorldToScreen
    virtual float PixelsPerUnit(Vec3 place) const = 0;
};

class Camera final : public Component {
public:
    // The active ones: those of a higher order look later, and so over the others.
    static std::vector<Camera*> InOrder();
    static Camera* Main();  // the first of them; null when there is none

    bool Orthographic() const { return orthographic_; }  // far things are as large as near ones
    void SetOrthographic(bool orthographic) { orthographic_ = orthographic; }
    float Size() const { return size_; }  // orthographic: half the height that it shows, in units
    void SetSize(float size) { size_ = std::max(size, 0.001f); }
    float FieldOfView() const { return field_of_view_; }  // perspective: from its lower to its upper edge, in degrees
    void SetFieldOfView(float degrees) { field_of_view_ = std::clamp(degrees, 1.0f, 179.0f); }
    int Order() const { return order_; }
    void SetOrder(int order) { order_ = order; }
    LayerMask Layers() const { return layers_; }  // of the objects that it sees
    void SetLayers(LayerMask layers) { layers_ = layers; }
    bool Sees(const Object* object) const { return layers_.Has(object->Layer()); }

    const ILens* Lens() const { return lens_; }  // null: it sees straight
    void SetLens(const ILens* lens) { lens_ = lens; }

    // On the screen: pixels from the lower left corner; z is how far in front of the camera.
    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 point) const;
    Ray ScreenRay(Vec2 point) const;
    // Where a flat thing in the world appears: exact while it faces the camera. Through a lens everything does.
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

// For code that may or may not have a camera: without one, the world is the screen.
inline Vec3 WorldToScreen(const Camera* camera, Vec3 point) {
    return camera ? camera->WorldToScreen(point) : point;
}
inline Vec3 ScreenToWorld(const Camera* camera, Vec3 point) {
    return camera ? camera->ScreenToWorld(point) : point;
}

}  // namespace engine
