#pragma once
// Sits between the painter and the device. It clips pieces with four corners, and passes them on in long batches that
// share a texture. Positions are in pixels from the top left.

#include <algorithm>
#include <array>
#include <vector>

#include "engine/draw/rasters.h"
#include "engine/draw/texture_cache.h"

namespace engine {

using Corners = std::array<Vec2, 4>;  // bottom left, top left, top right, bottom right
using Piece = std::array<SDL_Vertex, 4>;

// Converts a colour for the device: premultiplied by alpha, and with alpha 0 if it is to be added like light.
inline SDL_Color DeviceColor(const Color& color, bool additive) {
    const float alpha = Clamp01(color.a) * 255;
    const auto part = [alpha](float value) { return uint8_t(Clamp01(value) * alpha + 0.5f); };
    return {part(color.r), part(color.g), part(color.b), additive ? uint8_t(0) : uint8_t(alpha + 0.5f)};
}

class DrawBatch {
public:
    explicit DrawBatch(std::unique_ptr<PixelDevice> owned)
        : device(std::move(owned)), cache(*device, [this] { Flush(); }) {}

    void Begin();
    void End();
    Bitmap Read();

    void Add(const Texture* texture, const Piece& piece);
    // Adds an area without a picture, whose colour changes evenly from `top` to `bottom`.
    void AddPlain(const Corners& corners, SDL_Color top, SDL_Color bottom);

    // `round`: radius of the corners. `soft`: width of the strips that fade out, along the left and right edge (x), and
    // along the upper and lower one (y).
    void PushClip(const Corners& corners, float round = 0, Vec2 soft = {});
    // Until PopClip(), shows only what lies on the same side of a line as `inside`.
    void PushEdge(Vec2 from, Vec2 to, Vec2 inside);
    void PopClip();

    const std::unique_ptr<PixelDevice> device;
    TextureCache cache;
    Rasters rasters{cache};

private:
    // A point p is visible if x * p.x + y * p.y >= least, and fully visible if the sum is greater by `soft`.
    struct Edge {
        float x, y, least, soft;
        float Depth(const SDL_Vertex& at) const { return at.position.x * x + at.position.y * y - least; }
    };
    struct Bounds {
        float left, top, right, bottom;
        bool Holds(const Bounds& other) const {
            return other.left >= left && other.right <= right && other.top >= top && other.bottom <= bottom;
        }
        Bounds Within(const Bounds& other) const {
            return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                    std::min(bottom, other.bottom)};
        }
    };
    struct Clip {
        Bounds area;   // nothing shows outside
        Bounds clear;  // what lies in here needs no clipping
        size_t edges;  // number of edges that apply: its own, and those of the clips around it
    };
    struct Polygon {  // convex
        static constexpr int kMaxCorners = 48;
        std::array<SDL_Vertex, kMaxCorners> corners;
        int count = 0;
        void Add(const SDL_Vertex& corner) {
            if (count < kMaxCorners) corners[size_t(count++)] = corner;
        }
    };

    void Narrow(Clip& clip, Vec2 from, Vec2 to, Vec2 inside);
    void AddEdge(Clip& clip, Vec2 on, Vec2 inward, float soft);
    static Polygon Beyond(const Polygon& polygon, const Edge& edge, float depth = 0);
    void AddCropped(const Piece& piece, const Bounds& area);
    void AddCut(const Polygon& polygon, size_t first_edge);
    void AddWhole(const Polygon& polygon);
    void Flush();

    std::vector<Clip> clips_;
    std::vector<Edge> edges_;
    SDL_Point size_{};
    const Texture* texture_ = nullptr;
    std::vector<SDL_Vertex> waiting_;  // the corners of pieces that will be drawn together, with texture_
};

}  // namespace engine
