#pragma once
// Draws on a bitmap with the processor. Draw() only records the pieces. The frame is drawn when it is needed: in tiles,
// on as many cores as it takes, and only where it differs from the previous frame. What lies below everything that
// moves is cached, and copied. So a still screen costs nearly nothing, and a swaying tree little more than its area.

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
    struct Area {  // in pixels; right and bottom are exclusive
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
    // Returns the parts that have changed since the previous frame, in any order.
    std::span<const Area> Changed() const { return changed_; }

    Bitmap canvas_;

private:
    // The pixels of a texture. They live until the frame is drawn, even if the texture is destroyed before that.
    struct Pixels;
    class PixelTexture;

    // A value that changes evenly from pixel to pixel.
    struct Slope {
        float at = 0, dx = 0, dy = 0;
        float operator()(float x, float y) const { return at + x * dx + y * dy; }
    };
    using Corners = std::span<const SDL_Vertex>;

    // Something that is drawn in one go: nearly always an upright rectangle, otherwise any triangle or convex
    // quadrilateral.
    struct Piece {
        const Pixels* pixels = nullptr;
        uint64_t hash = 0;          // two pieces with the same hash look the same
        Area area{};                // no pixel outside it is touched
        Slope u, v;                 // the texel for a pixel
        std::array<Slope, 4> tint;  // blue, green, red, alpha
        uint32_t first_tint = 0;    // the tint of the whole piece, if it has one colour
        bool one_color = false, upright = false;
        bool opaque = false, shines = false;  // whether its tint is opaque; whether it only adds light
        uint8_t corners = 0;                  // the number of corners; 0 for an upright piece
        std::array<SDL_FPoint, 4> around{};

        uint32_t TintAt(float x, float y) const;
        bool OneColorInRow() const {  // or the tint changes too little within a tile to be seen
            constexpr float kMaxTintStep = 0.004f;
            return one_color || std::ranges::all_of(tint, [](const Slope& s) { return std::abs(s.dx) < kMaxTintStep; });
        }
    };

    struct Shown {  // a piece that the canvas shows
        uint64_t hash;
        Area area;
    };
    struct Tile {
        Area area;
        std::vector<uint32_t> pieces;
        uint64_t hash = 0;  // a hash of all pieces in the tile
        static constexpr uint64_t kNoHash = ~0ull;
        uint64_t shown_hash = kNoHash;
        std::vector<Shown> shown;
        Area changed{};  // the part that has changed since the previous frame

        // The lowest pieces are cached as one picture (`ground`), once they have stayed the same while the tile was
        // drawn a few times. `in_ground`: how many are in it; `still`: how many have stayed the same; `times`: how
        // often the tile was drawn meanwhile.
        static constexpr int kMinTimesDrawn = 4;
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
    void BlendRow(const Piece& piece, int y, int from, int count, const uint32_t* source);

    std::vector<std::shared_ptr<const Pixels>> held_;
    std::vector<Piece> pieces_;
    std::vector<Tile> tiles_;
    int columns_ = 0;
    std::vector<Tile*> to_draw_;
    std::vector<Area> changed_;
};

}  // namespace engine
