/*
 * Clips four-corner pieces against the innermost clip and gathers what remains until the device
 * gets it. A clip is a rectangle, already narrowed by the clips around it, and a count of slanted
 * edges; edges_ holds the slanted edges of all open clips together. Add() drops a piece, takes it
 * whole, crops it or cuts it, and calls Flush() when the texture changes. Begin() has to come
 * first, as it puts the whole picture on the clip stack, and each push needs its own PopClip().
 */
#include "engine/draw/sheet.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// `t` runs from 0 at a to 1 at b. Colours are rounded: halfway between 0 and 255 is 127.5, which
// becomes 128.
SDL_Vertex Between(const SDL_Vertex& a, const SDL_Vertex& b, float t) {
    const auto mix = [t](float from, float to) { return from + (to - from) * t; };
    const auto part = [&](uint8_t from, uint8_t to) { return uint8_t(mix(from, to) + 0.5f); };
    return {{mix(a.position.x, b.position.x), mix(a.position.y, b.position.y)},
            {part(a.color.r, b.color.r), part(a.color.g, b.color.g), part(a.color.b, b.color.b),
             part(a.color.a, b.color.a)},
            {mix(a.tex_coord.x, b.tex_coord.x), mix(a.tex_coord.y, b.tex_coord.y)}};
}

bool IsUpright(const Piece& v) {
    return v[0].position.x == v[1].position.x && v[2].position.x == v[3].position.x &&
           v[1].position.y == v[2].position.y && v[0].position.y == v[3].position.y;
}

}  // namespace

void Sheet::Begin() {
    device->Begin();
    cache.NextPicture();
    const SDL_Point size = device->Size();
    // Also drops clips left from the last picture. This one stays at the bottom, so clips_.back()
    // can be read from here on.
    clips_.assign(1, {0, 0, float(size.x), float(size.y), 0});
    edges_.clear();
}

void Sheet::End() {
    Flush();
    device->Show();
}

void Sheet::Flush() {
    if (!waiting_.empty()) device->Draw(*texture_, waiting_);
    waiting_.clear();
    // The next Add() then sets its texture afresh. The cache can call this, too, through the
    // function it got in the constructor.
    texture_ = nullptr;
}

void Sheet::Add(const Texture* texture, const Piece& piece) {
    const Clip& clip = clips_.back();
    // Needed although the overlap is tested below: with a clip from 5 to 5, a piece from 0 to 10
    // would pass that test.
    if (clip.right <= clip.left || clip.bottom <= clip.top) return;
    const auto [left, right] =
        std::minmax({piece[0].position.x, piece[1].position.x, piece[2].position.x, piece[3].position.x});
    const auto [top, bottom] =
        std::minmax({piece[0].position.y, piece[1].position.y, piece[2].position.y, piece[3].position.y});
    if (right <= clip.left || left >= clip.right || bottom <= clip.top || top >= clip.bottom) return;

    // Comes after the tests above, so that a piece outside the clip doesn't break up the row of
    // the current texture.
    if (texture != texture_) {
        Flush();
        texture_ = texture;
    }
    if (!edges_.empty()) return AddCut(piece, clip);
    const bool inside = left >= clip.left && right <= clip.right && top >= clip.top && bottom <= clip.bottom;
    if (inside)
        waiting_.insert(waiting_.end(), piece.begin(), piece.end());
    else if (IsUpright(piece))
        AddCropped(piece, clip);
    else
        AddCut(piece, clip);
}

void Sheet::AddPlain(const Corners& corners, SDL_Color top, SDL_Color bottom) {
    const Texture* texture = cache.WithWhite(texture_);
    // All four corners get the same point of the texture, so only their colours vary across the
    // piece.
    const SDL_FPoint white{TextureCache::kWhite / 2.0f / float(texture->width),
                           TextureCache::kWhite / 2.0f / float(texture->height)};
    const auto at = [&](int i) { return SDL_FPoint{corners[size_t(i)].x, corners[size_t(i)].y}; };
    Add(texture, {{{at(0), bottom, white}, {at(1), top, white}, {at(2), top, white}, {at(3), bottom, white}}});
}

// An upright piece stays one.
void Sheet::AddCropped(const Piece& piece, const Clip& clip) {
    const float x0 = piece[1].position.x, x1 = piece[3].position.x, y0 = piece[1].position.y, y1 = piece[3].position.y;
    // Tells how far along the piece a clipped side lies: for a piece from 0 to 100 and a clip from
    // 25 to 80, left is 0.25 and right is 0.8.
    const auto part = [](float value, float from, float to, float low, float high) {
        return (std::clamp(value, low, high) - from) / (to - from);
    };
    const float left = part(x0, x0, x1, clip.left, clip.right), right = part(x1, x0, x1, clip.left, clip.right);
    const float top = part(y0, y0, y1, clip.top, clip.bottom), bottom = part(y1, y0, y1, clip.top, clip.bottom);
    for (const auto [across, down] : {std::pair{left, bottom}, {left, top}, {right, top}, {right, bottom}}) {
        SDL_Vertex vertex = Between(Between(piece[1], piece[2], across), Between(piece[0], piece[3], across), down);
        // Set from the sides themselves: rounding in Between() could leave two corners of a side
        // slightly apart, and the software device compares them exactly.
        vertex.position = {std::clamp(across == left ? x0 : x1, clip.left, clip.right),
                           std::clamp(down == top ? y0 : y1, clip.top, clip.bottom)};
        waiting_.push_back(vertex);
    }
}

// Cuts off what lies beyond each edge in turn; what remains is a polygon without dents, drawn as a fan.
void Sheet::AddCut(const Piece& piece, const Clip& clip) {
    const Edge sides[] = {{1, 0, clip.left}, {-1, 0, -clip.right}, {0, 1, clip.top}, {0, -1, -clip.bottom}};
    polygon_.assign(piece.begin(), piece.end());
    const auto cut = [this](const Edge& edge) {
        const auto depth = [&](const SDL_Vertex& v) {
            return v.position.x * edge.x + v.position.y * edge.y - edge.least;
        };
        cut_.clear();
        for (size_t i = 0; i < polygon_.size(); ++i) {
            const SDL_Vertex &here = polygon_[i], &next = polygon_[(i + 1) % polygon_.size()];
            const float a = depth(here), b = depth(next);
            // A corner on the line stays, and adds no crossing. With depths of 3 and -1, the
            // crossing is 3/4 of the way along. Only the ratio counts, so depths needn't be in
            // pixels.
            if (a >= 0) cut_.push_back(here);
            if ((a > 0 && b < 0) || (a < 0 && b > 0)) cut_.push_back(Between(here, next, a / (a - b)));
        }
        polygon_.swap(cut_);
    };
    for (const Edge& side : sides) cut(side);
    for (const Edge& edge : edges_) cut(edge);
    // Of five corners, the first piece gets 0, 1, 2, 3 and the second 0, 3, 4, 4, a triangle with
    // one corner repeated. Fewer than three corners add nothing.
    for (size_t i = 1; i + 1 < polygon_.size(); i += 2)
        for (const size_t corner : {size_t(0), i, i + 1, std::min(i + 2, polygon_.size() - 1)})
            waiting_.push_back(polygon_[corner]);
}

void Sheet::PushClip(const Corners& corners) {
    Clip clip = clips_.back();
    const Vec2 middle = (corners[0] + corners[1] + corners[2] + corners[3]) / 4;
    for (size_t i = 0; i < 4; ++i) Narrow(clip, corners[i], corners[(i + 1) % 4], middle);
    clips_.push_back(clip);
}

void Sheet::PushEdge(Vec2 from, Vec2 to, Vec2 inside) {
    Clip clip = clips_.back();
    Narrow(clip, from, to, inside);
    clips_.push_back(clip);
}

void Sheet::Narrow(Clip& clip, Vec2 from, Vec2 to, Vec2 inside) {
    constexpr float kStraight = 0.01f;
    if (std::abs(from.x - to.x) < kStraight && std::abs(from.y - to.y) < kStraight) {
        clip.right = clip.left;  // an empty rectangle shows nothing
    } else if (std::abs(from.x - to.x) < kStraight) {
        // Upright sides move to whole pixels, so 10.4 becomes 10.
        const float x = std::round(from.x);
        if (inside.x > from.x)
            clip.left = std::max(clip.left, x);
        else
            clip.right = std::min(clip.right, x);
    } else if (std::abs(from.y - to.y) < kStraight) {
        const float y = std::round(from.y);
        if (inside.y > from.y)
            clip.top = std::max(clip.top, y);
        else
            clip.bottom = std::min(clip.bottom, y);
    } else {
        // The line's direction, turned by a right angle. From (0, 0) to (10, 10) it is (-10, 10),
        // and least is 0. If `inside` is (10, 0), the sum is -100, so all signs are flipped.
        Edge edge{from.y - to.y, to.x - from.x, 0};
        edge.least = edge.x * from.x + edge.y * from.y;
        if (edge.x * inside.x + edge.y * inside.y < edge.least) edge = {-edge.x, -edge.y, -edge.least};
        edges_.push_back(edge);
        ++clip.edges;
    }
}

void Sheet::PopClip() {
    if (clips_.size() < 2) return;  // the picture itself
    // The count includes the outer clips' edges: with 5 here and 1 outside, the last 4 are
    // removed.
    const size_t inner = clips_.back().edges;
    clips_.pop_back();
    edges_.resize(edges_.size() - (inner - clips_.back().edges));
}

}  // namespace engine
