#include <SDL.h>

#include <algorithm>
#include <filesystem>
#include <utility>

#include "engine/base/log.h"
#include "engine/draw/software_device.h"

namespace engine {
namespace {

struct Closer {
    void operator()(SDL_Window* window) const { SDL_DestroyWindow(window); }
    void operator()(SDL_Renderer* renderer) const { SDL_DestroyRenderer(renderer); }
    void operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }
};
template <class T>
using Owned = std::unique_ptr<T, Closer>;

class CardTexture final : public Texture {
public:
    CardTexture(SDL_Renderer* renderer, int width, int height, SDL_BlendMode blend)
        : Texture(width, height),
          texture(SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height)) {
        constexpr int kRows = 64;  // cleared in strips, because an empty bitmap of the whole size would take too long
        const Bitmap empty(width, std::min(height, kRows));
        for (int y = 0; y < height; y += empty.height) Write(0, std::min(y, height - empty.height), empty);
        SDL_SetTextureBlendMode(texture.get(), blend);
        SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
    }
    void Write(int x, int y, const Bitmap& part) override {
        const SDL_Rect place{x, y, part.width, part.height};
        SDL_UpdateTexture(texture.get(), &place, part.pixels.data(), part.width * 4);
    }
    Owned<SDL_Texture> texture;
};

// Draws into a texture on the graphics card and copies that to the window, so that the last frame can be read back.
class CardDevice final : public PixelDevice {
public:
    CardDevice(Owned<SDL_Window> window, Owned<SDL_Renderer> renderer, SDL_BlendMode blend)
        : window_(std::move(window)), renderer_(std::move(renderer)), blend_(blend) {}

    SDL_Point Size() const override {
        SDL_Point size{};
        SDL_GetRendererOutputSize(renderer_.get(), &size.x, &size.y);
        return size;
    }
    void Resize(int width, int height) override { SDL_SetWindowSize(window_.get(), width, height); }
    SDL_Window* Window() const override { return window_.get(); }

    std::unique_ptr<Texture> MakeTexture(int width, int height) override {
        return std::make_unique<CardTexture>(renderer_.get(), width, height, blend_);
    }

    void Begin() override {
        const SDL_Point size = Size();
        if (!picture_ || size.x != size_.x || size.y != size_.y) {
            picture_.reset(
                SDL_CreateTexture(renderer_.get(), SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, size.x, size.y));
            size_ = size;
        }
        SDL_SetRenderTarget(renderer_.get(), picture_.get());
    }

    void Draw(const Texture& texture, std::span<const SDL_Vertex> pieces) override {
        const int count = int(pieces.size() / 4);
        for (int i = int(indices_.size()) / 6; i < count; ++i)
            for (int corner : {0, 1, 2, 0, 2, 3}) indices_.push_back(i * 4 + corner);
        SDL_RenderGeometry(renderer_.get(), static_cast<const CardTexture&>(texture).texture.get(), pieces.data(),
                           int(pieces.size()), indices_.data(), count * 6);
    }

    void Show() override {
        SDL_SetRenderTarget(renderer_.get(), nullptr);
        SDL_RenderCopy(renderer_.get(), picture_.get(), nullptr, nullptr);
        SDL_RenderPresent(renderer_.get());
    }

    Bitmap Read() override {
        Bitmap bitmap(size_.x, size_.y);
        SDL_Texture* target = SDL_GetRenderTarget(renderer_.get());
        SDL_SetRenderTarget(renderer_.get(), picture_.get());
        SDL_RenderReadPixels(renderer_.get(), nullptr, SDL_PIXELFORMAT_ARGB8888, bitmap.pixels.data(), size_.x * 4);
        SDL_SetRenderTarget(renderer_.get(), target);
        return bitmap;
    }

private:
    Owned<SDL_Window> window_;
    Owned<SDL_Renderer> renderer_;
    Owned<SDL_Texture> picture_;
    SDL_BlendMode blend_;
    SDL_Point size_{};
    std::vector<int> indices_;
};

// A window on a machine without a usable graphics card.
class PlainWindowDevice final : public SoftwareDevice {
public:
    explicit PlainWindowDevice(Owned<SDL_Window> window) : SoftwareDevice(1, 1), window_(std::move(window)) {
        SDL_AddEventWatch(Watch, this);
        PlainWindowDevice::Begin();
    }
    ~PlainWindowDevice() override { SDL_DelEventWatch(Watch, this); }

    void Resize(int width, int height) override { SDL_SetWindowSize(window_.get(), width, height); }
    SDL_Window* Window() const override { return window_.get(); }
    void Begin() override {
        const SDL_Surface* surface = SDL_GetWindowSurface(window_.get());
        if (surface && (surface->w != canvas_.width || surface->h != canvas_.height))
            SoftwareDevice::Resize(surface->w, surface->h);
        SoftwareDevice::Begin();
    }
    // Copies to the window what has changed, or the whole frame if Watch() asked for it.
    void Show() override {
        SoftwareDevice::Show();
        SDL_Surface* surface = SDL_GetWindowSurface(window_.get());
        if (!surface) return;
        parts_.clear();
        for (const Area& area : Changed())
            parts_.push_back({area.left, area.top, area.right - area.left, area.bottom - area.top});
        if (std::exchange(uncovered_, false)) parts_.assign(1, {0, 0, canvas_.width, canvas_.height});
        // Most windows have the same format, but ignore alpha. Then ours is ignored, too, which saves a conversion.
        const uint32_t theirs = surface->format->format;
        const uint32_t ours = theirs == SDL_PIXELFORMAT_RGB888 ? theirs : uint32_t(SDL_PIXELFORMAT_ARGB8888);
        for (SDL_Rect& part : parts_) {
            part.w = std::min(part.w, surface->w - part.x);
            part.h = std::min(part.h, surface->h - part.y);
            if (part.w <= 0 || part.h <= 0) continue;
            const int bytes = surface->format->BytesPerPixel;
            SDL_ConvertPixels(part.w, part.h, ours, canvas_.Row(part.y) + part.x, canvas_.width * 4, theirs,
                              static_cast<uint8_t*>(surface->pixels) + part.y * surface->pitch + part.x * bytes,
                              surface->pitch);
        }
        if (!parts_.empty()) SDL_UpdateWindowSurfaceRects(window_.get(), parts_.data(), int(parts_.size()));
    }

private:
    // Another window may have covered this one, so after most window events the whole frame is copied again.
    static int Watch(void* self, SDL_Event* event) {
        auto* device = static_cast<PlainWindowDevice*>(self);
        const bool is_ours =
            event->type == SDL_WINDOWEVENT && event->window.windowID == SDL_GetWindowID(device->window_.get());
        if (is_ours && event->window.event != SDL_WINDOWEVENT_MOVED) device->uncovered_ = true;
        return 0;
    }

    Owned<SDL_Window> window_;
    std::vector<SDL_Rect> parts_;
    bool uncovered_ = true;
};

// Without a card, the graphics driver draws with the processor, several times slower than SoftwareDevice.
bool HasCard() {
    std::error_code ignored;
    for (const char* path : {"/dev/dri", "/dev/nvidiactl", "/dev/dxg"})
        if (std::filesystem::exists(path, ignored)) return true;
    return false;
}

bool IsRealCard() {
    using GetString = const char* (*)(unsigned name);
    constexpr unsigned kRenderer = 0x1f01;  // GL_RENDERER
    const auto get = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
    const char* text = get ? get(kRenderer) : nullptr;
    const std::string name = text ? text : "";
    for (const char* software : {"llvmpipe", "softpipe", "swrast", "SwiftShader", "Software"})
        if (name.find(software) != name.npos) return false;
    return true;
}

}  // namespace

std::unique_ptr<PixelDevice> MakeWindowDevice(const std::string& title, int width, int height) {
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    // The click that brings the player back to the window may count: see Deliberate.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        LogError(std::string("No window: ") + SDL_GetError());
        return nullptr;
    }
    const auto open = [&] {
        Owned<SDL_Window> window(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                                                  height,
                                                  SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
        if (!window) LogError(std::string("No window: ") + SDL_GetError());
        return window;
    };
    if (HasCard()) {
        Owned<SDL_Window> window = open();
        if (!window) return nullptr;
        // Colours are premultiplied by alpha. SDL's own software renderer doesn't support this blend mode.
        const SDL_BlendMode blend = SDL_ComposeCustomBlendMode(
            SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
            SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
        Owned<SDL_Renderer> renderer(
            SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC));
        if (renderer && IsRealCard()) {
            const Owned<SDL_Texture> probe(
                SDL_CreateTexture(renderer.get(), SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, 4, 4));
            if (probe && SDL_SetTextureBlendMode(probe.get(), blend) == 0)
                return std::make_unique<CardDevice>(std::move(window), std::move(renderer), blend);
        }
        // SDL doesn't allow plain pixels in a window that had a renderer. So another window is opened below.
    }
    LogInfo("No usable graphics card: drawing with the processor");
    // Otherwise SDL would send the pixels through the driver after all. On Wayland there is no other way.
    if (std::string_view(SDL_GetCurrentVideoDriver()) != "wayland") SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    Owned<SDL_Window> window = open();
    return window ? std::make_unique<PlainWindowDevice>(std::move(window)) : nullptr;
}

}  // namespace engine
