#pragma once
// The rectangle of an object of the user interface. Anchors tie it to a part of its parent's rectangle (as fractions,
// (0, 0) is the bottom left corner); position and size are relative to that part.
//
//   rect->SetAnchors({0, 1}, {1, 1});        // along the parent's upper edge, as wide as the parent
//   rect->SetPivot({0.5f, 1});
//   rect->SetAnchoredPosition({0, -20});     // 20 units below the edge
//   rect->SetSizeDelta({-40, 120});          // 40 narrower than the parent, 120 high
//
// In files, a dock can stand for anchors and pivot. With "Fill", the size is the difference from the parent's size, and
// the position is the offset from the parent's centre:
//
//   "rect": { "dock": "TopEdge", "position": [0, -20], "size": [-40, 120] }     the same as above
//   "rect": { "dock": "Fill", "position": [0, -100], "size": [-80, -300] }      leaves 40 at the sides, 250 at the top
//                                                                               and 50 at the bottom
//
// Drawing doesn't know anchors: it uses the object's position. The rectangle updates that position whenever it or its
// parent's rectangle changes, and accepts what other code writes there.

#include <array>
#include <optional>
#include <vector>

#include "engine/core/object.h"
#include "engine/draw/affine.h"

namespace engine {

class Canvas;
class CanvasGroup;
class Graphic;
class Mask;
class UiComponent;

enum class Axis { Horizontal, Vertical };
DESCRIBE_ENUM(Axis, Horizontal, Vertical)
inline float Along(const Vec2& v, Axis axis) {
    return axis == Axis::Horizontal ? v.x : v.y;
}
inline float& Along(Vec2& v, Axis axis) {
    return axis == Axis::Horizontal ? v.x : v.y;
}

// The sizes that an element wants from layout, along one axis. -1: not set.
struct LayoutSize {
    float min = -1, preferred = -1, flexible = -1;
};

// The usual ways to tie a rectangle to its parent. TopEdge and the like stretch it along that edge.
enum class Dock {
    Free,  // any other anchors and pivot
    Center,
    Left,
    Right,
    Top,
    Bottom,
    TopLeft,
    TopRight,
    BottomLeft,
    BottomRight,
    Fill,
    TopEdge,
    BottomEdge,
    LeftEdge,
    RightEdge,
};
DESCRIBE_ENUM(Dock, Free, Center, Left, Right, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight, Fill, TopEdge,
              BottomEdge, LeftEdge, RightEdge)

class RectTransform final : public Component {
public:
    static RectTransform* Of(const Object* object) { return object ? object->Get<RectTransform>() : nullptr; }

    Vec2 AnchorMin() const { return anchor_min_; }
    Vec2 AnchorMax() const { return anchor_max_; }
    Vec2 Pivot() const { return pivot_; }
    void SetAnchorMin(Vec2 anchor) { SetAnchors(anchor, anchor_max_); }
    void SetAnchorMax(Vec2 anchor) { SetAnchors(anchor_min_, anchor); }
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 pivot);

    Dock Docked() const;
    // Sets anchors and pivot together; a side that is stretched becomes as long as the parent's. Free changes nothing.
    void SetDocked(Dock dock);

    // The pivot's position, relative to the same point of the area between the anchors (central pivot: to its centre).
    Vec2 AnchoredPosition() const;
    void SetAnchoredPosition(Vec2 position);
    Vec3 AnchoredPosition3D() const;
    void SetAnchoredPosition3D(Vec3 position);

    Vec2 SizeDelta() const { return size_delta_; }  // difference from the size of the area between the anchors
    void SetSizeDelta(Vec2 delta);
    Vec2 OffsetMin() const;  // from the lower anchor to the bottom left corner
    Vec2 OffsetMax() const;  // from the upper anchor to the top right corner
    void SetOffsetMin(Vec2 offset) { SetOffsets(offset, OffsetMax()); }
    void SetOffsetMax(Vec2 offset) { SetOffsets(OffsetMin(), offset); }
    void SetOffsets(Vec2 min, Vec2 max);
    void Fill();  // covers the parent exactly

    Rect Area() const { return area_; }  // in this rectangle's space, where the pivot is at (0, 0)
    const Rect* Extent() const override { return &area_; }
    Vec2 Size() const { return area_.Size(); }
    void SetSize(Axis axis, float size);  // whatever the anchors are
    void SetSize(Vec2 size);

    // Returns the corners in this order: bottom left, top left, top right, bottom right.
    std::array<Vec3, 4> WorldCorners() const;
    Affine OnScreen() const;                   // from this rectangle's space to pixels of the screen
    Vec2 LocalPoint(Vec2 screen_point) const;  // in this rectangle's space
    Vec2 ScreenPoint(Vec2 local_point) const { return OnScreen() * local_point; }

    // The canvas draws the object and everything below it larger by this factor, around the object's centre. Taps and
    // layout ignore it: a button that shrinks under a finger must not slip away from it.
    float DrawnScale() const { return drawn_scale_; }
    void SetDrawnScale(float scale) { drawn_scale_ = scale; }
    // The canvas draws the object's image and children lower by this many units. An image with a lip (see
    // draw/sprite.h) stays in place, and only its face sinks into the lip.
    float DrawnDepth() const { return drawn_depth_; }
    void SetDrawnDepth(float depth) { drawn_depth_ = depth; }

    // ---- Layout ----
    void MarkForLayout();  // to be called when the size that the object wants may have changed

    // ---- For the rest of the user interface ----
    // The UI components of this object, looked up again only when its components change.
    struct Parts {
        std::vector<UiComponent*> all;
        Canvas* canvas = nullptr;
        CanvasGroup* group = nullptr;
        Mask* mask = nullptr;
        Graphic* graphic = nullptr;
    };
    const Parts& GetParts() const;
    RectTransform* Parent() const { return Of(GetObject()->Parent()); }

    void Awake() override { Place(); }
    void OnEnable() override;
    void OnDisable() override;
    void OnChildrenChanged() override { MarkForLayout(); }
    void OnParentChanged(Keep kept) override;

private:
    friend class LayoutPass;
    void Place();  // updates area and position, after anything they depend on has changed
    void MoveTo(Vec2 anchored);
    void MarkParents();

    Vec2 anchor_min_{0.5f, 0.5f}, anchor_max_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
    Vec2 size_delta_{100, 100};
    Vec2 anchored_;   // the anchored position that MoveTo() got last ...
    Vec2 written_;    // ... and the object's position that it wrote then
    Vec2 reference_;  // where an anchored position of (0, 0) is, in the parent's space
    Rect area_{-50, -50, 100, 100};
    float drawn_scale_ = 1, drawn_depth_ = 0;

    mutable Parts parts_;
    mutable size_t parts_count_ = 0;
    mutable uint64_t last_part_ = 0;

    // See layout_pass.h. Stale: something in or below this rectangle has changed since the last layout.
    bool stale_ = true;
    bool measured_[2] = {};
    LayoutSize wants_[2];

    DESCRIBE(RectTransform, base(Component), property(Docked, "dock"), property(AnchorMin, "anchor_min"),
             property(AnchorMax, "anchor_max"), property(Pivot, "pivot"), property(AnchoredPosition, "position"),
             property(SizeDelta, "size"))
};

}  // namespace engine
