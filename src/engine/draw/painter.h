#pragma once
// Paints the picture that the player sees, on a window or off screen: the same either way. Call Begin, set the view
// (how units become pixels), draw from back to front, call End.
//
//   auto painter = Painter::ForWindow("Title", 540, 960);
//   painter->Begin(Color(0.05f, 0.08f, 0.19f));
//   painter->SetView(FitView({1080, 1920}, painter->PixelSize()));
//   painter->Draw(Sprite::Parse("round:24 #1b2a4a"), Rect{100, 100, 880, 300});
//   painter->End();
//
// Everything is rasterised at the pixel size it is shown at, and kept: the next picture of the same things is cheap.

#include <array>
#include <memory>
#include <span>
#include <string>

#include "engine/draw/affine.h"
#include "engine/draw/sprite.h"
#include "engine/draw/text_layout.h"

struct SDL_Window;

namespace engine {

class Sheet;
class PixelDevice;

// The part of a sprite that is shown: a health bar, a cool-down.
struct FillAmount {
    enum Kind { Whole, FromLeft, FromRight, FromBottom, FromTop, Radial };
    Kind kind = Whole;
    float amount = 1;
    float start = 90;  // radial: where it begins, in degrees counter-clockwise from the right
    bool clockwise = true;
};

// How a thing is drawn.
//
//   painter->Draw(fox, place, red);               its colours multiplied by red
//   painter->Draw(halo, place, Paint(red, true))  as red light
//   Paint hit;
//   hit.white = 0.7f;
//   painter->Draw(fox, place, hit);               nearly a white shape
struct Paint {
    Color tint;
    bool additive = false;  // adds its light to what is there
    FillAmount fill;
    float white = 0;              // 1: the shape alone, in the colour of the tint
    float depth = 0;              // units that the face of a shape is pressed down into its lip
    bool between_pixels = false;  // for what moves slowly or breathes: smooth, but not as sharp

    Paint(Color tint = {}, bool additive = false) : tint(tint), additive(additive) {}
    Paint(Color tint, FillAmount fill) : tint(tint), fill(fill) {}
};

// A piece of a picture that is stretched over any four corners: a ground that leans away, a trail. The part of the
// picture counts from its lower left corner, (1, 1) is the upper right one.
//
//   const MeshPiece road{{{{300, 0}, {0, 0}}, {{500, 900}, {0, 1}}, {{580, 900}, {1, 1}}, {{780, 0}, {1, 0}}}};
//   painter->Draw(ground, {&road, 1});
struct MeshPoint {
    Vec2 at, part;
    Color tint;
};
using MeshPiece = std::array<MeshPoint, 4>;  // bottom left, top left, top right, bottom right

// How one letter stands apart from its text, about its own middle: letters that fall in one by one.
struct LetterPose {
    Vec2 moved;
    float scale = 1, angle = 0, alpha = 1;
    bool operator==(const LetterPose&) const = default;
};

// What a clip does at its edges. Lengths are in units.
struct ClipEdges {
    float round = 0;  // how far its corners are rounded
    Vec2 fade;        // how far from its sides (x), and from below and above (y), things begin to fade
};

class Painter {
public:
    // Hidden, until SDL shows it. None, and a log line, when there is no display.
    static std::unique_ptr<Painter> ForWindow(const std::string& title, int width, int height);
    static std::unique_ptr<Painter> Offscreen(int width, int height);
    ~Painter();

    SDL_Window* Window() const;  // null off screen
    Vec2 PixelSize() const;      // follows the window
    void Resize(int width, int height);
    // Where the window system says the mouse is, in pixels: View().Inverse() makes units of them.
    Vec2 FromWindow(Vec2 point) const;

    void Begin(const Shade& ground = Color(0, 0, 0));
    void End();
    Bitmap Read() const;  // the picture as far as it is drawn
    bool SavePng(const std::string& path) const { return engine::SavePng(Read(), path); }

    // From units to pixels, both counted from the lower left corner. Begin sets it to one unit a pixel.
    void SetView(const Affine& view);
    const Affine& View() const { return view_; }

    // At its own size, its pivot on the origin of `place`.
    void Draw(const Sprite& sprite, const Affine& place, const Paint& paint = {});
    // Filling a rectangle that lies at `place`.
    void Draw(const Sprite& sprite, const Rect& rect, const Affine& place = {}, const Paint& paint = {});
    // Between four corners: bottom left, top left, top right, bottom right.
    void Draw(const Sprite& sprite, const std::array<Vec2, 4>& corners, const Paint& paint = {});
    // In pieces. Shapes can't be drawn so.
    void Draw(const Sprite& sprite, std::span<const MeshPiece> pieces, const Paint& paint = {});
    // Its box with the lower left corner on the origin of `place`. Characters past the given count stay hidden; poses
    // are for as many as there are.
    void Draw(const TextLayout& text, const Affine& place, const Paint& paint = {}, int visible_characters = 1 << 30,
              std::span<const LetterPose> letters = {});

    // Until the matching pop, nothing shows outside the rectangle, nor outside those around it.
    void PushClip(const Rect& rect, const Affine& place = {}, const ClipEdges& edges = {});
    void PopClip();

private:
    explicit Painter(std::unique_ptr<PixelDevice> device);
    std::array<Vec2, 4> Corners(const Rect& rect, const Affine& place) const;

    std::unique_ptr<Sheet> sheet_;
    Affine view_, to_pixels_;
};

}  // namespace engine
