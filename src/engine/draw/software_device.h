#pragma once
// Draws on a bitmap with the processor. What comes in is only noted; when the picture is to be shown, it is drawn in
// tiles, and only where something differs from the last picture. What lies below everything that moves is kept, and
// copied. So a still screen costs nearly nothing, a swaying tree no more than itself, and a busy picture is shared
// among as many cores as it needs.

#include <algorithm>
#include <array>

#include "engine/draw/device.h"

namespace engine {

class SoftwareDevice : public PixelDevice {
public:
    SoftwareDevice(int width, int height) { SoftwareDevice::Resize(width, height); }

    SDL_Point Size() const override { return {canvas_.width, canvas_.height}; }
    void Resize(int width, int height) override;
    std::unique_ptr<Texture> MakeTexture(int width, int height) override;
    void Begin() override;
    void Draw(const Texture& texture, std::span<const SDL_Vertex> pieces) override;
    void Show() override;
    Bitmap Read() override;

protected:
    struct Area {  // in pixels, without the right and lower edge
        int left, top, right, bottom;
        bool IsEmpty() const { return left >= right || top >= bottom; }
        bool Holds(const Area& other) const {
            return left <= other.left && top <= other.top && right >= other.right && bottom >= other.bottom;
        }
        Area Within(const Area& other) const {
            return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                    std::min(bottom, other.bottom)};
        }
        void Include(const Area& other) {
            if (other.IsEmpty()) return;
            *this = IsEmpty() ? other
                              : Area{std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
                                     std::max(bottom, other.bottom)};
        }
    };
    // Parts that have changed since the last picture; in any order.
    std::span<const Area> Changed() const { return changed_; }

    Bitmap canvas_;

private:
    // The pixels of a texture, kept until the picture is drawn even when the texture goes before.
    struct Pixels;
    class PixelTexture;

    // How a value changes from pixel to pixel.
    struct Slope {
        float at = 0, dx = 0, dy = 0;
        float operator()(float x, float y) const { return at + x * dx + y * dy; }
    };
    using Corners = std::span<const SDL_Vertex>;

    // What is drawn in one go: upright, as nearly all is, or any three or four corners without a dent.
    struct Piece {
        const Pixels* pixels = nullptr;
        uint64_t mark = 0;          // two pieces with the same one look the same
        Area area{};                // no pixel outside it is touched
        Slope u, v;                 // the texel at a place
        std::array<Slope, 4> tint;  // blue, green, red, alpha
        uint32_t first_tint = 0;    // of all of it, when it has one color
        bool one_color = false, upright = false;
        bool opaque = false, shines = false;  // its tint: without transparency; only adding light
        uint8_t corners = 0;                  // of one that isn't upright
        std::array<SDL_FPoint, 4> around{};

        uint32_t TintAt(float x, float y) const;
        bool OneColorInRow() const {  // as far as eyes can tell, in a tile
            constexpr float kSame = 0.004f;
            return one_color || std::ranges::all_of(tint, [](const Slope& s) { return std::abs(s.dx) < kSame; });
        }
    };

    struct Shown {  // a piece that the canvas shows
        uint64_t mark;
        Area area;
    };
    struct Tile {
        Area area;
        std::vector<uint32_t> pieces;
        uint64_t mark = 0;  // of all its pieces
        static constexpr uint64_t kNever = ~0ull;
        uint64_t shown_mark = kNever;
        std::vector<Shown> shown;
        Area changed{};  // since the last picture

        // The lowest pieces lie ready as one picture, when they have stood still a few times that it was drawn.
        static constexpr int kOften = 4;
        Bitmap ground;
        size_t in_ground = 0, still = SIZE_MAX;
        int times = 0;
    };

    void Note(Corners corners, const Pixels& pixels);
    void Spread(const Piece& piece);
    void DrawTiles();
    void DrawTile(Tile& tile);
    Area NoteShown(Tile& tile);
    void GrowGround(Tile& tile, size_t pieces);
    void DrawPieces(const Tile& tile, size_t from, size_t to, const Area& area);
    static void Copy(const Bitmap& from, const Area& from_place, Bitmap& to, const Area& to_place, const Area& part);
    static bool Hides(const Piece& piece, const Area& part);
    static bool IsSolid(const Piece& piece, const Area& part);
    void DrawUpright(const Piece& piece, const Area& part);
    void DrawTurned(const Piece& piece, const Area& part);
    void FillRow(const Piece& piece, int y, int from, int count);
    void BlendRow(const Piece& piece, int y, int from, int count, const uint32_t* source);  // with its tint

    std::vector<std::shared_ptr<const Pixels>> held_;
    std::vector<Piece> pieces_;
    std::vector<Tile> tiles_;
    int columns_ = 0;
    std::vector<Tile*> to_draw_;
    std::vector<Area> changed_;
};

}  // namespace engine
