#pragma once
// What finally puts textured four-corner pieces on pixels: the graphics card through SDL, or our own rasteriser where
// there is none (SDL's has no smooth scaling and is too slow for a full screen). Only the painter uses this.

#include <SDL_render.h>

#include <memory>
#include <span>
#include <string>

#include "engine/draw/bitmap.h"

namespace engine {

class Texture {
public:
    Texture(int width, int height) : width(width), height(height) {}
    virtual ~Texture() = default;
    virtual void Write(int x, int y, const Bitmap& bitmap) = 0;
    const int width, height;
};

class PixelDevice {
public:
    virtual ~PixelDevice() = default;

    virtual SDL_Point Size() const = 0;  // of the picture, in pixels
    virtual void Resize(int width, int height) {}
    virtual SDL_Window* Window() const { return nullptr; }

    virtual std::unique_ptr<Texture> MakeTexture(int width, int height) = 0;  // transparent

    virtual void Begin() = 0;
    // Four vertices a piece, around it. Pixels run from the top left; colours are multiplied by alpha, and a piece
    // whose alpha is 0 adds its light to what is there.
    virtual void Draw(const Texture& texture, std::span<const SDL_Vertex> pieces) = 0;
    virtual void Show() = 0;
    virtual Bitmap Read() = 0;  // the picture as far as it is drawn
};

std::unique_ptr<PixelDevice> MakeSoftwareDevice(int width, int height);
std::unique_ptr<PixelDevice> MakeWindowDevice(const std::string& title, int width, int height);  // or none: no display

}  // namespace engine
