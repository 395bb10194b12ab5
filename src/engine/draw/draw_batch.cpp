/*
 * Clips textured pieces on the CPU and gathers them in `waiting_`, so that neighbours with the
 * same texture reach the device in one call. Begin starts a frame with a single clip, the whole
 * frame; clips are then pushed and popped around calls of Add, and End or Read sends what is left.
 * Each clip is a narrowed copy of the one below it: `area` is its upright limit, `clear` the part
 * where no edge has an effect. Slanted and soft edges lie in `edges_`, shared by the whole stack.
 * Pieces are cut when they are added, so a change of clip needs no flush.
 */
#include "engine/draw/draw_batch.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/picture_memory.h"

namespace engine {
namespace {

// Mixes position, colour and texture coordinates alike, so a cut leaves the picture on the
// remaining part in place. `t` must be from 0 to 1, or a colour could leave the range of a byte.
SDL_Vertex Between(const SDL_Vertex& a, const SDL_Vertex& b, float t) {
    const auto mix = [t](float from, float to) { return from + (to - from) * t; };
    const auto part = [&](uint8_t from, uint8_t to) { return uint8_t(mix(from, to) + 0.5f); };
    return {{mix(a.position.x, b.position.x), mix(a.position.y, b.position.y)},
            {part(a.color.r, b.color.r), part(a.color.g, b.color.g), part(a.color.b, b.color.b),
             part(a.color.a, b.color.a)},
            {mix(a.tex_coord.x, b.tex_coord.x), mix(a.tex_coord.y, b.tex_coord.y)}};
}

uint8_t ScaleByte(uint8_t of, float part) {
    return uint8_t(float(of) * part + 0.5f);
}

// Compares exactly, without a tolerance. Corners 0 and 1 must share one vertical side, 2 and 3 the
// other. Mirrored pieces pass, too.
bool IsUpright(const Piece& v) {
    return v[0].position.x == v[1].position.x && v[2].position.x == v[3].position.x &&
           v[1].position.y == v[2].position.y && v[0].position.y == v[3].position.y;
}

}  // namespace

void DrawBatch::Begin() {
    device->Begin();
    cache.NextFrame();
    PaintQueue::EvictUnseen();
    const SDL_Point size = device->Size();
    if (size.x != size_.x || size.y != size_.y) cache.Clear();  // everything is drawn in another size now
    size_ = size;
    const Bounds all{0, 0, float(size.x), float(size.y)};
    // Also drops clips left from the last frame. The counter 0 matches the emptied `edges_`, and
    // from here on there is a last clip to read.
    clips_.assign(1, {all, all, 0});
    edges_.clear();
}

void DrawBatch::End() {
    Flush();
    device->Show();
}

Bitmap DrawBatch::Read() {
    Flush();
    return device->Read();
}

// Forgets the texture as well, so the next Add sets it anew. Pieces can only be waiting while
// `texture_` is set.
void DrawBatch::Flush() {
    if (!waiting_.empty()) device->Draw(*texture_, waiting_);
    waiting_.clear();
    texture_ = nullptr;
}

// Takes the cheapest way that suffices: the piece as it is, cropped to a rectangle, or cut as a
// polygon. The corners run lower left, upper left, upper right, lower right.
void DrawBatch::Add(const Texture* texture, const Piece& piece) {
    const Clip& clip = clips_.back();
    const auto [left, right] =
        std::minmax({piece[0].position.x, piece[1].position.x, piece[2].position.x, piece[3].position.x});
    const auto [top, bottom] =
        std::minmax({piece[0].position.y, piece[1].position.y, piece[2].position.y, piece[3].position.y});
    const Bounds seen = Bounds{left, top, right, bottom}.Within(clip.area);
    // Comes before the change of texture, so that a hidden piece doesn't split a batch. It also
    // drops pieces without width or height, by which AddCropped would divide zero.
    if (seen.right <= seen.left || seen.bottom <= seen.top) return;

    // Sending the old pieces first keeps the order of drawing, on which overlaps depend.
    if (texture != texture_) {
        Flush();
        texture_ = texture;
    }
    if (clip.clear.Holds({left, top, right, bottom})) {
        waiting_.insert(waiting_.end(), piece.begin(), piece.end());
    } else if (clip.clear.Holds(seen) && IsUpright(piece)) {
        AddCropped(piece, clip.area);
    } else {
        Polygon polygon;
        for (const SDL_Vertex& corner : piece) polygon.Add(corner);
        const Bounds& area = clip.area;
        // Each side is an edge whose depth counts pixels inward. For a right side at 100, a corner
        // at 120 has depth -20 and is cut off.
        for (const Edge& side :
             {Edge{1, 0, area.left, 0}, {-1, 0, -area.right, 0}, {0, 1, area.top, 0}, {0, -1, -area.bottom, 0}})
            polygon = Beyond(polygon, side);
        AddCut(polygon, 0);
    }
}

void DrawBatch::AddPlain(const Corners& corners, SDL_Color top, SDL_Color bottom) {
    // Plain areas are drawn with a white spot of a texture, so they can join a batch of pictures
    // if the cache returns the current one. After a flush `texture_` is null here.
    const Texture* texture = cache.WithWhite(texture_);
    // All corners use the same point, the middle of the white square, so filtering doesn't pick up
    // its neighbours.
    const SDL_FPoint white{TextureCache::kWhite / 2.0f / float(texture->width),
                           TextureCache::kWhite / 2.0f / float(texture->height)};
    const auto at = [&](int i) { return SDL_FPoint{corners[size_t(i)].x, corners[size_t(i)].y}; };
    Add(texture, {{{at(0), bottom, white}, {at(1), top, white}, {at(2), top, white}, {at(3), bottom, white}}});
}

// Crops an upright piece to a rectangle. It stays upright, which SoftwareDevice draws faster.
void DrawBatch::AddCropped(const Piece& piece, const Bounds& area) {
    const float x0 = piece[1].position.x, x1 = piece[3].position.x, y0 = piece[1].position.y, y1 = piece[3].position.y;
    // Gives the place of a cropped side as a share of the full length: for a piece from 0 to 100
    // in an area from 20 to 60, left is 0.2 and right 0.6. Mirrored pieces work, since the signs
    // cancel.
    const auto part = [](float value, float from, float to, float low, float high) {
        return (std::clamp(value, low, high) - from) / (to - from);
    };
    const float left = part(x0, x0, x1, area.left, area.right), right = part(x1, x0, x1, area.left, area.right);
    const float top = part(y0, y0, y1, area.top, area.bottom), bottom = part(y1, y0, y1, area.top, area.bottom);
    for (const auto [across, down] : {std::pair{left, bottom}, {left, top}, {right, top}, {right, bottom}}) {
        SDL_Vertex vertex = Between(Between(piece[1], piece[2], across), Between(piece[0], piece[3], across), down);
        // Sets the position from the limits themselves, because interpolation could round two
        // corners of one side differently, and IsUpright compares exactly.
        vertex.position = {std::clamp(across == left ? x0 : x1, area.left, area.right),
                           std::clamp(down == top ? y0 : y1, area.top, area.bottom)};
        waiting_.push_back(vertex);
    }
}

// Returns the part of a polygon that lies at least `depth` pixels on the visible side of an edge.
DrawBatch::Polygon DrawBatch::Beyond(const Polygon& polygon, const Edge& edge, float depth) {
    Polygon result;
    for (int i = 0; i < polygon.count; ++i) {
        const SDL_Vertex &here = polygon.corners[size_t(i)], &next = polygon.corners[size_t((i + 1) % polygon.count)];
        // A corner at depth 0 is kept and isn't counted as a crossing, which would add it twice.
        // For depths 3 and -1 the new corner lies at 3 / 4 of the way.
        const float a = edge.Depth(here) - depth, b = edge.Depth(next) - depth;
        if (a >= 0) result.Add(here);
        if ((a > 0 && b < 0) || (a < 0 && b > 0)) result.Add(Between(here, next, a / (a - b)));
    }
    return result;
}

// Cuts off the hidden side of each edge in turn. Along a soft edge, the strip that fades becomes a polygon of its own.
void DrawBatch::AddCut(const Polygon& polygon, size_t first_edge) {
    // Edges before `first_edge` are already dealt with. The list holds just the edges of the
    // current clip and those below it, because PopClip removes the others.
    for (size_t i = first_edge; i < edges_.size(); ++i) {
        const Edge& edge = edges_[i];
        // An empty polygon keeps these start values and so counts as hidden.
        float least = 1e9f, most = -1e9f;
        for (int corner = 0; corner < polygon.count; ++corner) {
            const float depth = edge.Depth(polygon.corners[size_t(corner)]);
            least = std::min(least, depth);
            most = std::max(most, depth);
        }
        if (most <= 0) return;
        if (least >= edge.soft) continue;
        if (edge.soft > 0) {
            // The reversed edge keeps depths up to `soft`, the next cut those from 0. With soft
            // 10, a polygon from -5 to 30 gives a strip from 0 to 10 and a rest from 10 to 30.
            Polygon strip = Beyond(polygon, {-edge.x, -edge.y, -edge.least, 0}, -edge.soft);
            strip = Beyond(strip, edge);
            for (int corner = 0; corner < strip.count; ++corner) {
                SDL_Vertex& v = strip.corners[size_t(corner)];
                // Fading scales all four channels, as the colours are premultiplied. Scaling the
                // corners is enough, since colours are interpolated between them.
                const float part = Clamp01(edge.Depth(v) / edge.soft);
                v.color = {ScaleByte(v.color.r, part), ScaleByte(v.color.g, part), ScaleByte(v.color.b, part),
                           ScaleByte(v.color.a, part)};
            }
            // The strip still has to pass the later edges, where it may fade further.
            AddCut(strip, i + 1);
        }
        return AddCut(Beyond(polygon, edge, edge.soft), i + 1);
    }
    AddWhole(polygon);
}

void DrawBatch::AddWhole(const Polygon& polygon) {
    const auto corner = [&](int i) -> const SDL_Vertex& { return polygon.corners[size_t(i % polygon.count)]; };
    const auto add = [this](std::initializer_list<SDL_Vertex> piece) { waiting_.insert(waiting_.end(), piece); };
    if (polygon.count == 4)  // SoftwareDevice draws an upright piece faster if it begins at its lower left corner
        for (int i = 0; i < 4; ++i) {
            const Piece piece{corner(i), corner(i + 1), corner(i + 2), corner(i + 3)};
            if (piece[0].position.y > piece[1].position.y && piece[1].position.x < piece[2].position.x &&
                IsUpright(piece))
                return add({piece[0], piece[1], piece[2], piece[3]});
        }
    // Splits the polygon into a fan around corner 0, two triangles per piece. Five corners give 0
    // 1 2 3 and 0 3 4 4; the repeated corner makes the second triangle empty. Fewer than three
    // give nothing.
    for (int i = 1; i + 1 < polygon.count; i += 2)
        add({corner(0), corner(i), corner(i + 1), corner(std::min(i + 2, polygon.count - 1))});
}

// ---- Clips ----

void DrawBatch::PushClip(const Corners& corners, float round, Vec2 soft) {
    Clip clip = clips_.back();
    // Tells Narrow which side of each line is inside, so the direction in which the corners run
    // doesn't matter.
    const Vec2 middle = (corners[0] + corners[1] + corners[2] + corners[3]) / 4;
    for (size_t i = 0; i < 4; ++i) Narrow(clip, corners[i], corners[(i + 1) % 4], middle);

    const Vec2 across = Normalized(corners[3] - corners[0]), up = Normalized(corners[1] - corners[0]);
    if (soft.x > 0) {
        // Corner 0 lies on the left and lower sides, corner 2 on the two others, so these two
        // serve for all four edges.
        AddEdge(clip, corners[0], across, soft.x);
        AddEdge(clip, corners[2], -across, soft.x);
    }
    if (soft.y > 0) {
        AddEdge(clip, corners[0], up, soft.y);
        AddEdge(clip, corners[2], -up, soft.y);
    }
    const float most = std::min(Distance(corners[0], corners[1]), Distance(corners[0], corners[3])) / 2;
    // A radius above half the shorter side would make the arcs overlap. Below 1 pixel, the corners
    // stay square.
    if (round = std::min(round, most); round >= 1) {
        // Saved because the slanted edges below empty `clip.clear`.
        Bounds clear = clip.clear;
        // Each corner is cut off along a few tangents to its circle, enough to look round.
        const int lines = std::clamp(int(std::sqrt(round)), 2, 8);
        // The signs turn `across` and `up` inward at each corner, towards the centre of its
        // circle.
        for (const auto [corner, x, y] : {std::tuple{0, 1, 1}, {1, 1, -1}, {2, -1, -1}, {3, -1, 1}}) {
            const Vec2 side = across * float(x), rise = up * float(y);
            const Vec2 center = corners[size_t(corner)] + (side + rise) * round;
            for (int i = 0; i < lines; ++i) {
                const float angle = (float(i) + 0.5f) / float(lines) * kPi / 2;
                const Vec2 inward = side * std::cos(angle) + rise * std::sin(angle);
                // The fade is one pixel wide and begins half a pixel outside the circle, so its
                // middle lies on the line and smooths it.
                AddEdge(clip, center - inward * (round + 0.5f), inward, 1);
            }
        }
        // If the clip is upright, what lies in a slightly smaller rectangle needs no clipping.
        if (std::abs(across.x) + std::abs(up.y) > 1.999f) {
            // On the diagonal, a circle cuts off about 0.293 of its radius in x and y. For radius
            // 10 the inset is 4, which also leaves room for the fade.
            const float inset = round * 0.3f + 1;
            const auto [left, right] = std::minmax(corners[0].x, corners[2].x);
            const auto [top, bottom] = std::minmax(corners[0].y, corners[2].y);
            clip.clear = clear.Within({left + inset, top + inset, right - inset, bottom - inset});
        }
    }
    clips_.push_back(clip);
}

// Shows only the side of the line through `from` and `to` on which `inside` lies. Like PushClip,
// it needs a PopClip later.
void DrawBatch::PushEdge(Vec2 from, Vec2 to, Vec2 inside) {
    Clip clip = clips_.back();
    Narrow(clip, from, to, inside);
    clips_.push_back(clip);
}

void DrawBatch::Narrow(Clip& clip, Vec2 from, Vec2 to, Vec2 inside) {
    constexpr float kAxisTolerance = 0.01f;
    Bounds& area = clip.area;
    if (std::abs(from.x - to.x) < kAxisTolerance && std::abs(from.y - to.y) < kAxisTolerance) {
        area.right = area.left;  // a line without a length hides everything
    } else if (std::abs(from.x - to.x) < kAxisTolerance) {
        // Upright sides snap to whole pixels, so 10.4 becomes 10, and pieces can still be cropped
        // as rectangles.
        const float x = std::round(from.x);
        if (inside.x > from.x)
            area.left = std::max(area.left, x);
        else
            area.right = std::min(area.right, x);
    } else if (std::abs(from.y - to.y) < kAxisTolerance) {
        const float y = std::round(from.y);
        if (inside.y > from.y)
            area.top = std::max(area.top, y);
        else
            area.bottom = std::min(area.bottom, y);
    } else {
        // The normal is turned to the side of `inside`, whichever way the line runs.
        const Vec2 way = Normalized(to - from), side{-way.y, way.x};
        AddEdge(clip, from, Dot(inside - from, side) < 0 ? -side : side, 0);
    }
    // `clear` must never exceed `area`, because Add leaves pieces inside it uncut.
    clip.clear = clip.clear.Within(area);
}

// Hides what lies outside of an edge through the point `on`. Inside, things fade in over the first `soft` pixels.
void DrawBatch::AddEdge(Clip& clip, Vec2 on, Vec2 inward, float soft) {
    constexpr float kMinAxisCosine = 0.99999f;
    // Stores the edge so that its depth is 0 at `on`. `inward` must have length 1, or depths
    // wouldn't be in pixels.
    edges_.push_back({inward.x, inward.y, Dot(on, inward), soft});
    ++clip.edges;
    Bounds& clear = clip.clear;
    // Clear begins only where the fade ends: a left edge at 10 with soft 8 moves it to 18.
    const Vec2 full = on + inward * soft;
    if (inward.x > kMinAxisCosine)
        clear.left = std::max(clear.left, full.x);
    else if (inward.x < -kMinAxisCosine)
        clear.right = std::min(clear.right, full.x);
    else if (inward.y > kMinAxisCosine)
        clear.top = std::max(clear.top, full.y);
    else if (inward.y < -kMinAxisCosine)
        clear.bottom = std::min(clear.bottom, full.y);
    else
        clear.right = clear.left - 1;  // a slanted edge may cross any rectangle, so none counts as clear
}

void DrawBatch::PopClip() {
    if (clips_.size() < 2) return;  // the first clip is the whole frame, and stays
    // The counters include the edges of the outer clips. If the inner one has 6 and the outer 2,
    // the last 4 edges go.
    const size_t inner = clips_.back().edges;
    clips_.pop_back();
    edges_.resize(edges_.size() - (inner - clips_.back().edges));
}

}  // namespace engine
