#pragma once
// Containers that place their children: in a row, in a column, or in a grid. Inactive children take no room. In rows
// and columns, children that want a certain size (a text, another group, a LayoutElement) get it if there is room; all
// others keep their own size, unless the group expands them.

#include "engine/ui/layout.h"

namespace engine {

struct Margins {
    float left = 0, right = 0, top = 0, bottom = 0;
    bool operator==(const Margins&) const = default;

    DESCRIBE(Margins, fields(left, right, top, bottom))
};

// In files, a single number stands for all four sides.
template <>
struct Codec<Margins> {
    static void Read(Margins& padding, Reader& in) {
        float all = 0;
        if (!in.IsNumber())
            TypeOf<Margins>().Read(&padding, in);
        else if (in.Get(all))
            padding = {all, all, all, all};
    }
    static void Write(const Margins& padding, Writer& out) { TypeOf<Margins>().Write(&padding, out); }
};

enum class Align {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
};

DESCRIBE_ENUM(Align, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter,
              LowerRight)

class LayoutGroup : public UiComponent {
public:
    Margins Padding() const { return padding_; }
    void SetPadding(Margins padding) { Change(padding_, padding); }
    Align Alignment() const { return alignment_; }  // of the children, inside the padding
    void SetAlignment(Align alignment) { Change(alignment_, alignment); }

    bool Arranges() const override { return true; }

protected:
    template <class T>
    void Change(T& member, const T& value) {
        if (member == value) return;
        member = value;
        MarkForLayout();
    }
    std::vector<RectTransform*>& Children() const;  // those that take part; valid until the next call for any group
    float PaddingAlong(Axis axis) const;
    // Returns where children of that total size begin, from the left or upper edge.
    float Begin(Axis axis, float total) const;
    // Places a child `from_edge` units from the left or upper edge.
    static void Put(RectTransform& child, Axis axis, float from_edge, float size);

private:
    Margins padding_;
    Align alignment_ = Align::UpperLeft;

    DESCRIBE(LayoutGroup, base(UiComponent), property(Padding, "padding"), property(Alignment, "align"))
};

// Children side by side, or one below the other.
class LinearLayoutGroup : public LayoutGroup {
public:
    float Spacing() const { return spacing_; }
    void SetSpacing(float spacing) { Change(spacing_, spacing); }
    // Whether children get all spare width or height, even if they aren't flexible.
    bool ExpandsWidth() const { return expands_[0]; }
    bool ExpandsHeight() const { return expands_[1]; }
    void SetExpandsWidth(bool expands) { Change(expands_[0], expands); }
    void SetExpandsHeight(bool expands) { Change(expands_[1], expands); }

    LayoutSize Measure(Axis axis) override;
    void ArrangeChildren(Axis axis) override;
    bool IgnoresLayout() const override;  // while it has no active children

protected:
    explicit LinearLayoutGroup(Axis along) : along_(along) {}

private:
    LayoutSize WantedChildSize(const RectTransform& child, Axis axis) const;
    void ArrangeInLine(Axis axis);
    void ArrangeAcross(Axis axis);

    Axis along_;
    float spacing_ = 0;
    bool expands_[2] = {};

    DESCRIBE(LinearLayoutGroup, base(LayoutGroup), property(Spacing, "spacing"),
             property(ExpandsWidth, "expands_width"), property(ExpandsHeight, "expands_height"))
};

class HorizontalLayoutGroup : public LinearLayoutGroup {
public:
    HorizontalLayoutGroup() : LinearLayoutGroup(Axis::Horizontal) {}
    DESCRIBE(HorizontalLayoutGroup, base(LinearLayoutGroup))
};

class VerticalLayoutGroup : public LinearLayoutGroup {
public:
    VerticalLayoutGroup() : LinearLayoutGroup(Axis::Vertical) {}
    DESCRIBE(VerticalLayoutGroup, base(LinearLayoutGroup))
};

// Cells of one size, row by row from the upper left.
class GridLayoutGroup : public LayoutGroup {
public:
    enum class Limit { None, Columns, Rows };  // None: as many per row as fit
    Vec2 CellSize() const { return cell_size_; }
    void SetCellSize(Vec2 size) { Change(cell_size_, size); }
    Vec2 Spacing() const { return spacing_; }
    void SetSpacing(Vec2 spacing) { Change(spacing_, spacing); }
    Limit Constraint() const { return constraint_; }
    void SetConstraint(Limit constraint) { Change(constraint_, constraint); }
    int ConstraintCount() const { return constraint_count_; }  // number of columns or rows
    void SetConstraintCount(int count) { Change(constraint_count_, std::max(count, 1)); }

    LayoutSize Measure(Axis axis) override;
    void ArrangeChildren(Axis axis) override;

private:
    int Columns(int children) const;  // at its current width
    float Span(Axis axis, int cells) const;

    Vec2 cell_size_{100, 100}, spacing_;
    Limit constraint_ = Limit::None;
    int constraint_count_ = 2;

    DESCRIBE(GridLayoutGroup, base(LayoutGroup), property(CellSize, "cell_size"), property(Spacing, "spacing"),
             property(Constraint, "constraint"), property(ConstraintCount, "constraint_count"))
};
DESCRIBE_ENUM(GridLayoutGroup::Limit, None, Columns, Rows)

}  // namespace engine
