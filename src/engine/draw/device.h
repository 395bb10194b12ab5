#pragma once
// A PixelDevice draws textured pieces with four corners. In a window, it uses the graphics card through SDL. Off screen
// and where there is no card, it uses our own rasteriser, because SDL's can't scale smoothly and is too slow for a full
// screen. Other code draws with a Painter.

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

    virtual SDL_Point Size() const = 0;  // of the frame, in pixels
    virtual void Resize(int width, int height) {}
    virtual SDL_Window* Window() const { return nullptr; }

    virtual std::unique_ptr<Texture> MakeTexture(int width, int height) = 0;  // transparent at first

    virtual void Begin() = 0;
    // Each piece has four vertices, in order around it. Positions are in pixels from the top left. Colours are
    // premultiplied by alpha; a piece with alpha 0 is added to what is behind it, like light.
    virtual void Draw(const Texture& texture, std::span<const SDL_Vertex> pieces) = 0;
    virtual void Show() = 0;
    virtual Bitmap Read() = 0;  // the current frame, as far as it is drawn
};

std::unique_ptr<PixelDevice> MakeSoftwareDevice(int width, int height);
// Returns null, and logs it, if no window can be opened.
std::unique_ptr<PixelDevice> MakeWindowDevice(const std::string& title, int width, int height);

}  // namespace engine
