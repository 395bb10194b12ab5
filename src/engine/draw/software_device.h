#pragma once
// Draws on a bitmap with the processor. Pieces that stand upright at their own size, which is nearly all of them, are
// copied row by row; the rest is sampled smoothly.

#include "engine/draw/device.h"

namespace engine {

class SoftwareDevice : public PixelDevice {
public:
    SoftwareDevice(int width, int height) { Resize(width, height); }

    SDL_Point Size() const override { return {canvas_.width, canvas_.height}; }
    void Resize(int width, int height) override;
    std::unique_ptr<Texture> MakeTexture(int width, int height) override;
    void Begin() override {}
    void Draw(const Texture& texture, std::span<const SDL_Vertex> pieces) override;
    void Show() override {}
    Bitmap Read() override { return canvas_; }

protected:
    Bitmap canvas_;

private:
    void DrawUpright(const Bitmap& picture, const SDL_Vertex* corners);
    void DrawTriangle(const Bitmap& picture, const SDL_Vertex& a, const SDL_Vertex& b, const SDL_Vertex& c);

    std::vector<uint32_t> row_, tints_;  // scratch: one row of sampled pixels, and their tints
};

}  // namespace engine
