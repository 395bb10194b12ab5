#pragma once
// The sheet that a screen's objects are drawn on, in the order of the hierarchy, and what changes a whole branch of
// it: groups (transparency, taps) and masks.

#include <functional>
#include <string>

#include "engine/scene/reference.h"
#include "engine/ui/camera.h"

namespace engine {

class Painter;

// A canvas without another one above it covers the screen: its rectangle has at least the reference size in units,
// and is scaled to fit. With a camera it hangs in the world, straight before that camera; the player sees no
// difference. One inside another is drawn with it, unless it has an order of its own.
class Canvas final : public UiComponent {
public:
    Canvas();

    // Which side of the reference size the screen shows exactly. Free: it stays where it is in the world.
    enum class Fit { Inside, Width, Height, Free };
    Vec2 ReferenceSize() const { return reference_size_; }
    void SetReferenceSize(Vec2 units);
    Fit ScreenFit() const { return fit_; }
    void SetScreenFit(Fit fit);
    float ScaleFactor() const;  // pixels to a unit

    Ref<Camera> WorldCamera() const { return Root()->camera_; }  // none: it lies on the screen itself
    void SetWorldCamera(Ref<Camera> camera);
    float PlaneDistance() const { return Root()->plane_distance_; }  // from the camera
    void SetPlaneDistance(float distance);
    Affine OnScreen() const;  // where its own space lies, in pixels

    // What is drawn later covers what is before: first by the order of the layers, then by number, then by age.
    const std::string& SortingLayer() const { return sorting_layer_; }
    void SetSortingLayer(std::string name);
    int SortingOrder() const { return sorting_order_; }
    void SetSortingOrder(int order);
    bool HasOwnOrder() const { return has_own_order_; }  // only counts inside another canvas
    void SetHasOwnOrder(bool own);

    bool HitTesting() const { return hit_testing_; }  // off: taps go through everything on it
    void SetHitTesting(bool on) { hit_testing_ = on; }

    Canvas* Root() const;                     // the one that covers the screen; may be itself
    static Canvas* Of(const Object* object);  // the nearest one above an object, or on it
    bool IsDrawnAlone() const { return has_own_order_ || Root() == this; }

    // The active ones that are drawn by themselves, from back to front.
    static const std::vector<Canvas*>& InOrder();
    // Sizes and layout of everything, at once. The main loop does it before drawing.
    static void UpdateAll();
    // Paints it, in pixels of the screen. Nested ones that are drawn alone are not among what it has. What else an
    // object shows is drawn by the call, right after its own picture.
    using DrawMore = std::function<void(const Object& object, const Affine& place, float alpha)>;
    void Draw(Painter& painter, const DrawMore& more = {}) const;

    // What groups and motions leave of an object: 1 when it is all there.
    static float AlphaOf(const Object* object);

    // What the masks and groups between an object and its canvas do to it, as long as this lives: for what is drawn
    // apart from the canvas.
    struct Surroundings {
        Surroundings(Painter& painter, const Object* object);
        ~Surroundings();
        Surroundings(const Surroundings&) = delete;
        float alpha = 1;

    private:
        void Enter(const Object* object);
        Painter& painter_;
        int clips_ = 0;
    };

    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged(Keep kept) override { standing_ = {}; }  // it has to find its place again
    static void HierarchyChanged();                               // some object has another parent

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
    Standing standing_;  // where it last put itself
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

// "Default", "Layer1", "Layer2", "Layer3", "Foreground", from back to front. Unknown names count as the first.
int SortingLayerIndex(std::string_view name);

// Changes a whole branch at once.
class CanvasGroup final : public UiComponent {
public:
    float Alpha() const { return alpha_; }
    void SetAlpha(float alpha) { alpha_ = Clamp01(alpha); }
    bool Interactable() const { return interactable_; }  // off: its buttons look and act as disabled
    void SetInteractable(bool interactable) { interactable_ = interactable; }
    bool BlocksTaps() const { return blocks_taps_; }  // off: taps go through
    void SetBlocksTaps(bool blocks) { blocks_taps_ = blocks; }
    bool IgnoresParents() const { return ignores_parents_; }  // groups further up don't count here
    void SetIgnoresParents(bool ignores) { ignores_parents_ = ignores; }

    // Whether all groups above an object, and on it, allow input.
    static bool AllowsInput(const Object* object);

private:
    float alpha_ = 1;
    bool interactable_ = true, blocks_taps_ = true, ignores_parents_ = false;

    DESCRIBE(CanvasGroup, base(UiComponent), property(Alpha, "alpha"), property(Interactable, "interactable"),
             property(BlocksTaps, "takes_taps"), property(IgnoresParents, "ignores_parents"))
};

// What is below it shows only inside its rectangle, and takes taps only there.
class Mask final : public UiComponent {
public:
    float round = 0;  // how far its corners are rounded
    Vec2 fade;        // how far from its sides (x), and from below and above (y), things begin to fade

    DESCRIBE(Mask, base(UiComponent), fields(round, fade))
};

}  // namespace engine
