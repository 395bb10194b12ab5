#pragma once
// A canvas draws the objects below it, in the order of the hierarchy. A CanvasGroup changes the transparency of a whole
// branch and whether it takes taps; a Mask clips a branch.

#include <functional>
#include <string>

#include "engine/scene/reference.h"
#include "engine/ui/camera.h"

namespace engine {

class Painter;

// A canvas with no other canvas above it is scaled to cover the screen, unless its Fit is Free. With a camera it stands
// in the world, in front of that camera, and covers the screen just the same.
// A nested canvas is drawn as a part of the outer one, unless it has an order of its own.
class Canvas final : public UiComponent {
public:
    Canvas();

    // Which side of the reference size fills the screen exactly. Inside: the one that leaves room for the other. Free:
    // the canvas isn't fitted to the screen, and keeps its place in the world.
    enum class Fit { Inside, Width, Height, Free };
    Vec2 ReferenceSize() const { return reference_size_; }
    void SetReferenceSize(Vec2 units);
    Fit ScreenFit() const { return fit_; }
    void SetScreenFit(Fit fit);
    float ScaleFactor() const;  // pixels per unit; meaningless if the outermost canvas is Free

    Ref<Camera> WorldCamera() const { return Root()->camera_; }  // null: the canvas lies on the screen itself
    void SetWorldCamera(Ref<Camera> camera);
    float PlaneDistance() const { return Root()->plane_distance_; }  // from the camera
    void SetPlaneDistance(float distance);
    Affine OnScreen() const;  // from the canvas's space to pixels of the screen

    // Canvases with the same camera are drawn by layer, then by order, then by age. Later ones cover earlier ones.
    const std::string& SortingLayer() const { return sorting_layer_; }
    void SetSortingLayer(std::string name);
    int SortingOrder() const { return sorting_order_; }
    void SetSortingOrder(int order);
    bool HasOwnOrder() const { return has_own_order_; }  // makes no difference to an outermost canvas
    void SetHasOwnOrder(bool own);

    // Off: taps go through the whole canvas, but not through nested canvases with an order of their own.
    bool HitTesting() const { return hit_testing_; }
    void SetHitTesting(bool on) { hit_testing_ = on; }

    Canvas* Root() const;                     // the outermost canvas around this one; may be itself
    static Canvas* Of(const Object* object);  // the nearest canvas on or above an object; may be null
    bool IsDrawnAlone() const { return has_own_order_ || Root() == this; }

    // Returns the active canvases for which IsDrawnAlone() holds, sorted by layer, order and age.
    static const std::vector<Canvas*>& InOrder();
    // Updates the size and the layout of all canvases. The main loop calls this before drawing.
    static void UpdateAll();
    // Paints the canvas, without nested canvases that have an order of their own. `more` is called for each visible
    // object right after its own graphic was drawn, and draws whatever else belongs to the object.
    using DrawMore = std::function<void(const Object& object, const Affine& place, float alpha)>;
    void Draw(Painter& painter, const DrawMore& more = {}) const;

    // Returns the opacity of an object, with all groups and animations that apply to it: from 0 to 1.
    static float AlphaOf(const Object* object);

    // For things that are drawn apart from their canvas. As long as this exists, the masks between an object and its
    // canvas apply to what is painted; `alpha` is AlphaOf(object).
    struct MaskScope {
        MaskScope(Painter& painter, const Object* object);
        ~MaskScope();
        MaskScope(const MaskScope&) = delete;
        float alpha = 1;

    private:
        void Enter(const Object* object);
        Painter& painter_;
        int clips_ = 0;
    };

    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged(Keep kept) override { standing_ = {}; }  // forces FitToScreen() to place the canvas again
    static void HierarchyChanged();                               // called when a rectangle gets another parent

private:
    void FitToScreen();
    struct Standing {
        Vec3 position;
        Quaternion rotation;
        float scale = 0;
        bool operator==(const Standing&) const = default;
    };
    void Stand(Vec3 position, Quaternion rotation, float scale);

    Vec2 reference_size_{1080, 1920};
    Fit fit_ = Fit::Inside;
    float scale_factor_ = 1;
    Ref<Camera> camera_;
    float plane_distance_ = 100;
    Standing standing_;  // the placement that FitToScreen() wrote last
    std::string sorting_layer_ = "Default";
    int sorting_order_ = 0;
    bool has_own_order_ = false;
    bool hit_testing_ = true;
    uint64_t age_;

    DESCRIBE(Canvas, base(UiComponent), property(ReferenceSize, "reference_size"), property(ScreenFit, "screen_fit"),
             property(WorldCamera, "camera"), property(PlaneDistance, "plane_distance"),
             property(SortingLayer, "sorting_layer"), property(SortingOrder, "sorting_order"),
             property(HasOwnOrder, "own_order"), property(HitTesting, "takes_taps"))
};

DESCRIBE_ENUM(Canvas::Fit, Inside, Width, Height, Free)

// "Default", "Layer1", "Layer2", "Layer3", "Foreground", from back to front. Unknown names count as "Default".
int SortingLayerIndex(std::string_view name);

// Settings for an object and everything below it.
class CanvasGroup final : public UiComponent {
public:
    float Alpha() const { return alpha_; }
    void SetAlpha(float alpha) { alpha_ = Clamp01(alpha); }
    bool Interactable() const { return interactable_; }  // off: all controls in the group look and act as disabled
    void SetInteractable(bool interactable) { interactable_ = interactable; }
    bool BlocksTaps() const { return blocks_taps_; }  // off: taps go through
    void SetBlocksTaps(bool blocks) { blocks_taps_ = blocks; }
    // On: groups further up have no effect here, unless one is completely transparent: then nothing is drawn.
    bool IgnoresParents() const { return ignores_parents_; }
    void SetIgnoresParents(bool ignores) { ignores_parents_ = ignores; }

    // Returns whether all groups that apply to an object allow input.
    static bool AllowsInput(const Object* object);

private:
    float alpha_ = 1;
    bool interactable_ = true, blocks_taps_ = true, ignores_parents_ = false;

    DESCRIBE(CanvasGroup, base(UiComponent), property(Alpha, "alpha"), property(Interactable, "interactable"),
             property(BlocksTaps, "takes_taps"), property(IgnoresParents, "ignores_parents"))
};

// Objects below a mask are visible, and take taps, only inside its rectangle. Nested canvases with an order of
// their own ignore the mask.
class Mask final : public UiComponent {
public:
    float round = 0;  // radius of the corners
    Vec2 fade;  // width of the strips that fade out: at the left and right edge (x), at the upper and lower one (y)

    DESCRIBE(Mask, base(UiComponent), fields(round, fade))
};

}  // namespace engine
