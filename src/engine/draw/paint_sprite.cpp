/*
 * Turns sprites into textured quads for a draw batch. PaintSprite() measures the frame, pushes
 * clipping edges if the sprite is partly filled, and hands over to the painter for shapes or for
 * bitmaps. A shape is built up from masks, in the order shadow, glow, fill and border; a bitmap is
 * fetched in a version that suits its size on the screen. Both end in AddStretched(), which cuts
 * the picture into up to nine quads. PaintMesh() takes another way: it places pieces of a bitmap
 * freely and splits those that narrow.
 */
#include "engine/draw/paint_sprite.h"

#include <cmath>

#include "engine/draw/shape_masks.h"

namespace engine {
namespace {

// Where a sprite lies. Points in it are given in pixels from its top left corner, along its own edges.
struct Frame {
    // In the order bottom left, top left, top right, bottom right, as the sprite itself sees them.
    // On the screen, y grows downwards.
    Corners corners;
    float width, height;
    bool upright;

    explicit Frame(const Corners& c) : corners(c) {
        constexpr float kAxisTolerance = 0.01f;
        width = Length(c[2] - c[1]);
        height = Length(c[0] - c[1]);
        // Mirrored frames and half turns count as upright too, because just the direction of the
        // edges is compared. The snapping methods therefore have to cope with a left edge that
        // lies to the right.
        upright = std::abs(c[0].x - c[1].x) < kAxisTolerance && std::abs(c[2].x - c[3].x) < kAxisTolerance &&
                  std::abs(c[1].y - c[2].y) < kAxisTolerance && std::abs(c[0].y - c[3].y) < kAxisTolerance;
    }

    Vec2 At(float x, float y) const {
        // Points outside the frame are allowed and continue its edges in a straight line; shadows
        // and soft rims rely on this.
        const float across = x / width, down = y / height;
        const Vec2 top = LerpUnclamped(corners[1], corners[2], across);
        return LerpUnclamped(top, LerpUnclamped(corners[0], corners[3], across), down);
    }

    void SetUpright(float left, float top, float right, float bottom) {
        *this = Frame({Vec2{left, bottom}, {left, top}, {right, top}, {right, bottom}});
    }

    // Moves its edges to whole pixels, so that they are sharp and neighbours touch.
    void SnapEdges() {
        if (!upright) return;
        const auto snap = [](float a, float b, float& from, float& to) {
            from = std::round(a), to = std::round(b);
            // A thin sprite would vanish if both edges were rounded to the same pixel: 10.2 to
            // 10.4 becomes 10 to 11. The extra pixel goes in the direction in which the frame
            // runs, so a mirrored one stays mirrored.
            if (from == to && std::abs(b - a) > 0.1f) to += b > a ? 1 : -1;
        };
        float left, right, top, bottom;
        snap(corners[1].x, corners[2].x, left, right);
        snap(corners[1].y, corners[0].y, top, bottom);
        SetUpright(left, top, right, bottom);
    }

    // Like SnapEdges, but the rounded size doesn't depend on the place: a picture keeps its size while it moves.
    void SnapSize() {
        if (!upright) return;
        const auto snap = [](float a, float b, float& from, float& to) {
            // The size is rounded by itself, then placed around the old middle. 10.4 to 20.6
            // becomes 11 to 21, and after a move by 0.3 it is still 10 wide; rounding the edges
            // would give 11 first and 10 later.
            const float size = std::max(std::round(std::abs(b - a)), 1.0f);
            const float low = std::round((a + b - size) / 2);
            from = a <= b ? low : low + size;
            to = a <= b ? low + size : low;
        };
        float left, right, top, bottom;
        snap(corners[1].x, corners[2].x, left, right);
        snap(corners[1].y, corners[0].y, top, bottom);
        SetUpright(left, top, right, bottom);
    }
};

// The four positions that divide a nine-sliced picture along one axis: in the rectangle that it fills (`place`), and on
// its texture (`texel`).
struct Stops {
    std::array<float, 4> place, texel;
    std::array<float, 2> middle;  // texels of the stretched part

    // The corners keep their size. If there isn't enough room, they are cut off where they meet. `enlarged`: pixels per
    // texel.
    Stops(float size, float spread, float corner, float texels, float enlarged = 1) {
        const float whole = size + 2 * spread;
        // Rounding the first half down and giving the rest to the last leaves no gap. For a size
        // of 21 without spread and a corner of 16, they get 10 and 11, and the middle is empty.
        const float first = std::min(corner, std::floor(whole / 2)), last = std::min(corner, whole - first);
        place = {-spread, first - spread, size + spread - last, size + spread};
        texel = {0, first / enlarged, texels - last / enlarged, texels};
        // With a corner of 0, this is the whole texture, and the middle is the only part with any
        // size. Masks and sliced bitmaps put in their own values afterwards.
        middle = {first, texels - last};
    }

    // Returns half a pixel outwards for the two outermost positions, and 0 for the others.
    float Outward(size_t i) const { return place[i] == place[0] ? -0.5f : place[i] == place[3] ? 0.5f : 0; }
};

// A nine-sliced picture ready to be drawn: the stops on both axes, and the colours between which
// it fades from the frame's top to its bottom.
struct Stretch {
    Stops x, y;
    SDL_Color top{}, bottom{};
    bool hollow = false;  // the middle is empty or covered, and is skipped
};

uint8_t Mixed(uint8_t a, uint8_t b, float t) {
    // `t` is clamped, so a rim outside the frame keeps the colour of the nearer end. The half
    // added makes the conversion round instead of cutting off.
    return uint8_t(float(a) + float(b - a) * Clamp01(t) + 0.5f);
}

void AddStretched(DrawBatch& batch, const Region& region, const Frame& frame, const Stretch& s) {
    if (!region.texture) return;
    const float w = float(region.texture->width), h = float(region.texture->height);
    for (int row = 0; row < 3; ++row) {
        // Skips parts without extent, such as the middle when the corners meet, or the corners of
        // a picture that isn't sliced.
        if (s.y.place[size_t(row) + 1] <= s.y.place[size_t(row)]) continue;
        for (int column = 0; column < 3; ++column) {
            if (s.x.place[size_t(column) + 1] <= s.x.place[size_t(column)]) continue;
            if (s.hollow && row == 1 && column == 1) continue;
            const auto vertex = [&](int right, int below) -> SDL_Vertex {
                const size_t i = size_t(column + right), j = size_t(row + below);
                float x = s.x.place[i], y = s.y.place[j];
                // The middle has texels of its own, which needn't join those of the corners. That
                // is how a single texel, or a part well inside the picture, can be stretched.
                float u = column == 1 ? s.x.middle[size_t(right)] : s.x.texel[i];
                float v = row == 1 ? s.y.middle[size_t(below)] : s.y.texel[j];
                if (!frame.upright) {  // rotated edges include half of the transparent rim, which makes them smooth
                    // Outward() compares places and not indices. If the corner is 0, the first two
                    // stops coincide and both move, so the middle part, the one that is drawn,
                    // gets its soft rim too.
                    const float out_x = s.x.Outward(i), out_y = s.y.Outward(j);
                    x += out_x, u += out_x, y += out_y, v += out_y;
                }
                const float down = y / frame.height;
                const Vec2 at = frame.At(x, y);
                return {{at.x, at.y},
                        {Mixed(s.top.r, s.bottom.r, down), Mixed(s.top.g, s.bottom.g, down),
                         Mixed(s.top.b, s.bottom.b, down), Mixed(s.top.a, s.bottom.a, down)},
                        {(float(region.x) + u) / w, (float(region.y) + v) / h}};
            };
            batch.Add(region.texture, {vertex(0, 1), vertex(0, 0), vertex(1, 0), vertex(1, 1)});
        }
    }
}

void PaintMask(DrawBatch& batch, ShapeMask mask, const Frame& frame, const Gradient& color, const Paint& paint,
               bool hollow = false) {
    // Wide shadows and glows are made from a small mask that is scaled up.
    constexpr float kMaxFadeWidth = 24;  // texels
    // The masks carry no colour: it comes with the vertices. So shapes of different colours and
    // sizes can share a mask that has the same kind, radius and width.
    const bool is_soft = mask.Spread() > 0;
    const float enlarged = is_soft ? std::max(mask.width / kMaxFadeWidth, 1.0f) : 1;
    // A shadow with a width of 60 and a radius of 20 is enlarged 2.5 times, from a mask with a
    // width of 24 and a radius of 8. Quarter steps for the radius let similar shapes share a mask.
    if (enlarged > 1) mask = {mask.kind, std::round(mask.radius / enlarged * 4) / 4, kMaxFadeWidth};

    // Rounded as in the key. Otherwise two masks could share a picture, but expect it in different sizes.
    constexpr float kStepsPerTexel = 8;
    mask.radius = std::round(mask.radius * kStepsPerTexel) / kStepsPerTexel;
    mask.width = std::round(mask.width * kStepsPerTexel) / kStepsPerTexel;
    // Both values are whole numbers of eighths after the rounding above. The radius takes the
    // upper 32 bits and the width the lower ones: 8 and 24 are stored as 64 and 192.
    const PictureKey key{uint64_t(mask.kind),
                         uint64_t(mask.radius * kStepsPerTexel) << 32 | uint64_t(mask.width * kStepsPerTexel)};
    const Region region = batch.cache.Get(key, [&] { return Raster{mask.Draw()}; });
    // A mask consists of two corners and one texel between them. The corner is in texels, while
    // the spread is turned into pixels here, as the stops expect.
    const float corner = float(mask.Corner()), texels = 2 * corner + 1, spread = float(mask.Spread()) * enlarged;
    Stretch stretch{Stops(frame.width, spread, corner * enlarged, texels, enlarged),
                    Stops(frame.height, spread, corner * enlarged, texels, enlarged),
                    DeviceColor(color.top * paint.tint, paint.additive),
                    DeviceColor(color.bottom * paint.tint, paint.additive), hollow};
    // The coordinate is the centre of that texel, where smooth scaling takes in nothing of its
    // neighbours: with corners of 12 there are 25 texels, and the centre is at 12.5.
    stretch.x.middle = stretch.y.middle = {texels / 2, texels / 2};  // one texel is stretched over the middle
    AddStretched(batch, region, frame, stretch);
}

Gradient Whitened(const Gradient& gradient, float white) {
    // Each colour turns towards a white with its own alpha, so transparent parts don't become
    // visible.
    const auto turn = [white](Color color) { return Lerp(color, Color(1, 1, 1, color.a), white); };
    return {turn(gradient.top), turn(gradient.bottom)};
}

void PaintShape(DrawBatch& batch, const Shape& shape, Frame frame, float scale, const Paint& paint) {
    frame.SnapEdges();
    // Whitening is done on the colours, then the shape is painted as an ordinary one. Clearing
    // `white` ends the recursion. Shadow and glow keep their colours.
    if (paint.white > 0) {
        Shape turned = shape;
        turned.fill = Whitened(shape.fill, paint.white);
        turned.border = Whitened(shape.border, paint.white);
        turned.lip = Whitened(shape.lip, paint.white).top;
        Paint rest = paint;
        rest.white = 0;
        return PaintShape(batch, turned, frame, scale, rest);
    }
    // A shape with a lip is painted as two shapes without one: the edge in the lip's colour, and
    // the face over it. Setting both lip heights to 0 ends the recursion.
    if (const float lip = std::round(shape.lip_height * scale); lip > 0 && lip < frame.height) {
        Shape edge = shape, face = shape;
        edge.fill = shape.lip;
        edge.border_width = 0;
        // The edge has cast the shadow and the glow already; a second one would fall on the lip.
        face.shadow = face.glow = Color(0, 0, 0, 0);
        edge.lip_height = face.lip_height = 0;
        // One pixel downwards in the sprite's own direction, so the lip turns with it.
        const Vec2 down = (frame.At(0, 1) - frame.At(0, 0));
        // How far the face is pushed down, at most to the bottom of the lip. With a height of 60,
        // a lip of 8 and a depth of 3, the edge covers 3 to 60 and the face 3 to 55: the face
        // keeps its height of 52, and 5 pixels of the lip still show.
        const float depth = std::clamp(std::round(paint.depth * scale), 0.0f, lip);
        const auto cut = [&](float above, float below) {
            const auto& corners = frame.corners;
            return Frame({corners[0] - down * below, corners[1] + down * above, corners[2] + down * above,
                          corners[3] - down * below});
        };
        // The edge has to be painted before `frame` is replaced, since cut() always measures from
        // the current frame.
        PaintShape(batch, edge, cut(depth, 0), scale, paint);
        frame = cut(depth, lip - depth);
        return PaintShape(batch, face, frame, scale, paint);
    }
    // Neither corners nor border can take more than half of the shorter side. A border that is
    // wanted at all gets at least one pixel, however small the scale.
    const float most = std::min(frame.width, frame.height) / 2;
    const float radius = std::min(shape.radius * scale, most);
    const float border = std::min(shape.border_width > 0 ? std::max(shape.border_width * scale, 1.0f) : 0, most);
    // Tells whether the fill hides what is painted underneath it, which allows the shadow's middle
    // to be skipped.
    const bool solid = shape.fill.top.a >= 1 && shape.fill.bottom.a >= 1 && paint.tint.a >= 1 && !paint.additive;

    if (shape.shadow.a > 0 && shape.shadow_blur > 0) {
        const ShapeMask mask{MaskKind::Shadow, radius, std::max(shape.shadow_blur * scale, 1.0f)};
        const float drop = std::round(shape.shadow_drop * scale);
        Frame below = frame;
        // The drop follows the sprite's own downward direction, so the shadow of a turned shape
        // turns with it.
        for (Vec2& corner : below.corners) corner += frame.At(0, drop) - frame.At(0, 0);
        // The hole in the shadow moves down with it. It begins Corner() - Spread() inside the
        // shadow's edge, so the shape still covers it as long as the drop isn't greater: with 10
        // and a drop of 6, it ends 4 pixels above the shape's lower edge.
        PaintMask(batch, mask, below, shape.shadow, paint, solid && drop <= float(mask.Corner() - mask.Spread()));
    }
    if (shape.glow.a > 0 && shape.glow_size > 0)
        PaintMask(batch, {MaskKind::Glow, radius, std::max(shape.glow_size * scale, 1.0f)}, frame, shape.glow, paint,
                  true);

    if (shape.fill.top.a > 0 || shape.fill.bottom.a > 0) {
        // Corners this sharp need no mask once the edges lie on whole pixels. A turned shape still
        // goes through the mask, whose transparent rim smooths its edges.
        if (radius < 0.25f && frame.upright) {
            batch.AddPlain(frame.corners, DeviceColor(shape.fill.top * paint.tint, paint.additive),
                           DeviceColor(shape.fill.bottom * paint.tint, paint.additive));
        } else {
            // The fill ends underneath the middle of the border. Otherwise it would show at the border's soft edges.
            Frame inner = frame;
            // Half the border, rounded down: 5 gives 2. The radius shrinks by the same amount
            // below, so the fill's corners stay concentric with the border's. A frame too small
            // for the inset keeps its full size.
            const float inset = std::floor(border / 2);
            if (inset > 0 && frame.width > 2 * inset && frame.height > 2 * inset)
                inner =
                    Frame({frame.At(inset, frame.height - inset), frame.At(inset, inset),
                           frame.At(frame.width - inset, inset), frame.At(frame.width - inset, frame.height - inset)});
            PaintMask(batch, {MaskKind::Area, std::max(radius - inset, 0.0f)}, inner, shape.fill, paint);
        }
    }
    // Comes last, over the rim of the fill. Its middle is empty anyway, so it is skipped.
    if (border > 0) PaintMask(batch, {MaskKind::Border, radius, border}, frame, shape.border, paint, true);
}

void PaintBitmap(DrawBatch& batch, const Sprite& sprite, Frame frame, float scale, const Paint& paint) {
    const Sprite::Picture& picture = *sprite.Content();
    const float presence = batch.rasters.Presence(picture), slice = sprite.Slice();
    if (presence <= 0) return;
    // Sliced pictures often adjoin others, so their edges matter more; a plain picture keeps its
    // size and proportions better with SnapSize().
    if (slice > 0)
        frame.SnapEdges();
    else if (paint.between_pixels)
        frame.upright = false;  // so that it is drawn with soft edges, like a rotated picture
    else
        frame.SnapSize();
    const auto fit = slice > 0 ? Rasters::Fit::Halved : frame.upright ? Rasters::Fit::Exact : Rasters::Fit::Near;
    // The corners of a sliced picture grow with the scale and not with the frame, so it is fetched
    // at its own scaled size. A plain one has to fill the frame.
    const Vec2 shown = slice > 0 ? picture.size * scale : Vec2{frame.width, frame.height};

    const auto add = [&](Rasters::Version version, Color tint) {
        tint.a *= presence;
        const auto [region, size] = batch.rasters.Get(picture, shown.x, shown.y, fit, version);
        Stretch stretch{Stops(frame.width, 0, slice * scale, float(size.x)),
                        Stops(frame.height, 0, slice * scale, float(size.y))};
        if (slice > 0) {
            // The edges are scaled like the texture, which may be smaller than the picture. The stretched middle keeps
            // up to two texels away from them, because smooth scaling spreads their colours.
            const float edge = slice * float(size.x) / picture.size.x;
            for (Stops* stops : {&stretch.x, &stretch.y}) {
                // Keeps the middle from turning inside out when the corners nearly meet. For 32
                // texels and an edge of 10, the inset is 2 and the middle runs from 12 to 20; for
                // an edge of 15, the inset is 1 and both ends are at 16.
                const float last = stops->texel[3], inset = std::clamp(last / 2 - edge, 0.0f, 2.0f);
                stops->texel = {0, edge, last - edge, last};
                stops->middle = {edge + inset, last - edge - inset};
            }
        }
        stretch.top = stretch.bottom = DeviceColor(tint, paint.additive);
        AddStretched(batch, region, frame, stretch);
    };
    // A partly white picture is drawn twice: itself at full strength, then its silhouette over it
    // with `white` as a factor of the alpha. Once fully white, the silhouette is enough.
    if (paint.white < 1) add(Rasters::Version::Own, paint.tint);
    if (paint.white > 0) add(Rasters::Version::Silhouette, paint.tint.WithAlpha(paint.tint.a * paint.white));
}

void PaintWhole(DrawBatch& batch, const Sprite& sprite, const Frame& frame, float scale, const Paint& paint) {
    if (sprite.Content()->IsShape())
        PaintShape(batch, sprite.Content()->shape, frame, scale, paint);
    else
        PaintBitmap(batch, sprite, frame, scale, paint);
}

// Two edges through the centre cut out a sector of up to half a turn. A larger one is drawn as two sectors.
void PaintSector(DrawBatch& batch, const Sprite& sprite, const Frame& frame, float scale, const Paint& paint) {
    const Vec2 center = frame.At(frame.width / 2, frame.height / 2);
    const auto on_circle = [&](float degrees) {
        // Width plus height reaches beyond the corners from the centre. The sine is subtracted
        // because y grows downwards while angles run counter-clockwise.
        const float angle = degrees * 0.0174532925f, reach = frame.width + frame.height;
        return frame.At(frame.width / 2 + std::cos(angle) * reach, frame.height / 2 - std::sin(angle) * reach);
    };
    const float turn = paint.fill.clockwise ? -1 : 1, whole = paint.fill.amount * 360;
    // An amount of 0.75 makes 270 degrees, drawn as one sector of 180 and another of 90.
    for (float done = 0; done < whole; done += 180) {
        const float from = paint.fill.start + turn * done, to = paint.fill.start + turn * std::min(done + 180, whole);
        // The third point lies a quarter turn into the sector and tells which side of the edge
        // stays visible. For the second edge it is found by going back from the end.
        batch.PushEdge(center, on_circle(from), on_circle(from + turn * 90));
        batch.PushEdge(center, on_circle(to), on_circle(to - turn * 90));
        PaintWhole(batch, sprite, frame, scale, paint);
        // One for each edge. Both have to go before the next sector, or it would be clipped by
        // this one as well.
        batch.PopClip();
        batch.PopClip();
    }
}

}  // namespace

void PaintSprite(DrawBatch& batch, const Sprite& sprite, const Corners& corners, float scale, const Paint& paint) {
    const Frame frame(corners);
    const FillAmount& fill = paint.fill;
    constexpr float kMinVisibleAlpha = 0.5f / 255;
    // An alpha below half a step of 1/255 would round to 0. The sizes are tested with a negated
    // comparison so that NaN is refused too; it also keeps Frame::At() from dividing by 0 here.
    if (!sprite || paint.tint.a < kMinVisibleAlpha || !(frame.width > 0.01f) || !(frame.height > 0.01f)) return;
    if (fill.kind == FillAmount::Whole || fill.amount >= 1) return PaintWhole(batch, sprite, frame, scale, paint);
    if (!(fill.amount > 0)) return;
    if (fill.kind == FillAmount::Radial) return PaintSector(batch, sprite, frame, scale, paint);

    const float w = frame.width, h = frame.height;
    const bool across = fill.kind == FillAmount::FromLeft || fill.kind == FillAmount::FromRight;
    const bool from_end = fill.kind == FillAmount::FromRight || fill.kind == FillAmount::FromBottom;
    // `at` is where the cut lies and `inside` the end that stays, both as shares of the frame.
    // FromRight with an amount of 0.3 cuts at 0.7 and keeps the part from there to 1. The sprite
    // is clipped, not squeezed.
    const float at = from_end ? 1 - fill.amount : fill.amount, inside = from_end ? 1 : 0;
    if (across)
        batch.PushEdge(frame.At(w * at, 0), frame.At(w * at, h), frame.At(w * inside, h / 2));
    else
        batch.PushEdge(frame.At(0, h * at), frame.At(w, h * at), frame.At(w / 2, h * inside));
    PaintWhole(batch, sprite, frame, scale, paint);
    batch.PopClip();
}

namespace {

// Interpolates between four corners, which are in the order of a Piece.
template <class Value>
Value LerpCorners(const std::array<Value, 4>& corners, float across, float up) {
    // Corners 0 and 1 are the left edge from bottom to top, 3 and 2 the right one. Each edge is
    // followed upwards first, then the two points are joined across.
    return LerpUnclamped(LerpUnclamped(corners[0], corners[1], up), LerpUnclamped(corners[3], corners[2], up), across);
}
SDL_Vertex LerpCorners(const Piece& piece, float across, float up) {
    const auto mix = [&](auto part) {
        return LerpCorners(std::array{part(piece[0]), part(piece[1]), part(piece[2]), part(piece[3])}, across, up);
    };
    const auto channel = [&](uint8_t SDL_Color::* of) {
        return uint8_t(mix([of](const SDL_Vertex& v) { return float(v.color.*of); }) + 0.5f);
    };
    return {
        {mix([](const SDL_Vertex& v) { return v.position.x; }), mix([](const SDL_Vertex& v) { return v.position.y; })},
        {channel(&SDL_Color::r), channel(&SDL_Color::g), channel(&SDL_Color::b), channel(&SDL_Color::a)},
        {mix([](const SDL_Vertex& v) { return v.tex_coord.x; }),
         mix([](const SDL_Vertex& v) { return v.tex_coord.y; })}};
}

// Devices draw a piece as two triangles. In a piece that narrows, straight lines would have a kink where the triangles
// meet, so it is split into parts that are small enough to hide it.
void AddBent(DrawBatch& batch, const Texture* texture, const Piece& piece) {
    const auto& [a, b, c, d] = piece;
    // The distance between the sums of opposite corners is 0 for a parallelogram, which two
    // triangles show without a kink.
    const float bend = std::hypot(a.position.x + c.position.x - b.position.x - d.position.x,
                                  a.position.y + c.position.y - b.position.y - d.position.y);
    // Splitting each side into n parts divides the bend by n * n, so its square root brings it
    // down to a pixel or less: 9 pixels need 3 x 3 parts. The limit of 16 is reached at 256
    // pixels; beyond it, more of the bend remains.
    const int parts = std::clamp(int(std::ceil(std::sqrt(bend))), 1, 16);
    if (parts == 1) return batch.Add(texture, piece);
    for (int i = 0; i < parts; ++i)
        for (int j = 0; j < parts; ++j) {
            const auto at = [&](int x, int y) {
                return LerpCorners(piece, float(i + x) / float(parts), float(j + y) / float(parts));
            };
            batch.Add(texture, {at(0, 0), at(0, 1), at(1, 1), at(1, 0)});
        }
}

void PaintPieces(DrawBatch& batch, const Sprite& sprite, Rasters::Version version, std::span<const MeshPiece> pieces,
                 const Affine& to_pixels, Color tint, bool additive) {
    const Sprite::Picture& picture = *sprite.Content();
    const Color present(1, 1, 1, batch.rasters.Presence(picture));
    if (present.a <= 0) return;
    const float width = picture.size.x, height = picture.size.y;
    const auto area = [](const std::array<Vec2, 4>& at) {
        const Vec2 a = at[2] - at[0], b = at[3] - at[1];
        // The cross product of the diagonals is twice the area. The factor cancels out, as just
        // the ratio of two areas is used.
        return std::abs(a.x * b.y - a.y * b.x);
    };
    for (const MeshPiece& piece : pieces) {
        std::array<Vec2, 4> place, texels;
        for (size_t i = 0; i < 4; ++i) {
            place[i] = to_pixels * piece[i].at;
            // `part` counts upwards from the bottom of the picture, texels count downwards from
            // the top.
            texels[i] = Vec2{piece[i].part.x * width, (1 - piece[i].part.y) * height};
        }
        // Each piece uses the picture in about the size at which the player sees it.
        constexpr float kRelativeSize = 0.9f;
        // The root of the ratio of areas is the scale of a side. A piece shown at a quarter of its
        // area has a scale of 0.5, times 0.9 makes 0.45. The lower bound avoids a division by 0
        // when a piece uses no area of the picture.
        const float shown = std::sqrt(area(place) / std::max(area(texels), 1e-6f)) * kRelativeSize;
        const auto [region, size] =
            batch.rasters.Get(picture, width * shown, height * shown, Rasters::Fit::Halved, version);
        if (!region.texture) return;

        // Leads from the picture's own units to shares of the texture: first to the size of the
        // fetched version, then to its part of the texture, where `origin` adds the place of the
        // region.
        const Vec2 scale{float(size.x) / width / float(region.texture->width),
                         float(size.y) / height / float(region.texture->height)};
        const Vec2 origin{float(region.x) / float(region.texture->width),
                          float(region.y) / float(region.texture->height)};
        Piece out;
        for (size_t i = 0; i < 4; ++i) {
            const Vec2 at = texels[i] * scale + origin;
            out[i] = {{place[i].x, place[i].y}, DeviceColor(piece[i].tint * tint * present, additive), {at.x, at.y}};
        }
        AddBent(batch, region.texture, out);
    }
}

}  // namespace

void PaintMesh(DrawBatch& batch, const Sprite& sprite, std::span<const MeshPiece> pieces, const Affine& to_pixels,
               const Paint& paint) {
    // A shape has no bitmap from which pieces could be cut, so nothing is drawn for it.
    if (!sprite || sprite.Content()->IsShape()) return;
    const auto add = [&](Rasters::Version version, Color tint) {
        PaintPieces(batch, sprite, version, pieces, to_pixels, tint, paint.additive);
    };
    // The silhouettes come after the pieces in their own colours, so the white lies over the whole
    // mesh, even where pieces overlap.
    if (paint.white < 1) add(Rasters::Version::Own, paint.tint);
    if (paint.white > 0) add(Rasters::Version::Silhouette, paint.tint.WithAlpha(paint.tint.a * paint.white));
}

}  // namespace engine
