#pragma once
// Between the painter and the device: clips four-corner pieces and hands them on in long rows of one texture. Works in
// pixels counted from the top left.

#include <array>
#include <vector>

#include "engine/draw/texture_cache.h"

namespace engine {

using Corners = std::array<Vec2, 4>;  // bottom left, top left, top right, bottom right
using Piece = std::array<SDL_Vertex, 4>;

// As the device wants it: multiplied by alpha, and without alpha when it is to add its light.
inline SDL_Color DeviceColor(const Color& color, bool additive) {
    const float alpha = Clamp01(color.a) * 255;
    const auto part = [alpha](float value) { return uint8_t(Clamp01(value) * alpha + 0.5f); };
    return {part(color.r), part(color.g), part(color.b), additive ? uint8_t(0) : uint8_t(alpha + 0.5f)};
}

class Sheet {
public:
    explicit Sheet(std::unique_ptr<PixelDevice> owned)
        : device(std::move(owned)), cache(*device, [this] { Flush(); }) {}

    void Begin();
    void End();

    void Add(const Texture* texture, const Piece& piece);
    // A plain area.
    void AddPlain(const Corners& corners, SDL_Color top, SDL_Color bottom);

    void PushClip(const Corners& corners);
    // Shows only what lies on the same side of a line as `inside`.
    void PushEdge(Vec2 from, Vec2 to, Vec2 inside);
    void PopClip();

    const std::unique_ptr<PixelDevice> device;
    TextureCache cache;

private:
    struct Edge {  // shows where x * p.x + y * p.y >= least
        float x, y, least;
    };
    struct Clip {
        float left, top, right, bottom;
        size_t edges;  // how many there were when it was pushed, itself included
    };

    void Narrow(Clip& clip, Vec2 from, Vec2 to, Vec2 inside);
    void AddCropped(const Piece& piece, const Clip& clip);
    void AddCut(const Piece& piece, const Clip& clip);
    void Flush();

    std::vector<Clip> clips_;
    std::vector<Edge> edges_;
    const Texture* texture_ = nullptr;
    std::vector<SDL_Vertex> waiting_;  // four a piece, all of texture_
    std::vector<SDL_Vertex> polygon_, cut_;
};

}  // namespace engine
