#pragma once
// Paints what the player sees, in a window or off screen. For each frame call Begin, set the view (how units become
// pixels), draw from back to front, and call End.
//
//   auto painter = Painter::ForWindow("Title", 540, 960);
//   painter->Begin(Color(0.05f, 0.08f, 0.19f));
//   painter->SetView(FitView({1080, 1920}, painter->PixelSize()));
//   painter->Draw(Sprite::Parse("round:24 #1b2a4a"), Rect{100, 100, 880, 300});
//   painter->End();
//
// Everything is rasterised at about the size at which it is shown, and cached: the next frame of the same things is
// cheap.

#include <array>
#include <memory>
#include <span>
#include <string>

#include "engine/draw/affine.h"
#include "engine/draw/sprite.h"
#include "engine/draw/text_layout.h"

struct SDL_Window;

namespace engine {

class DrawBatch;
class PixelDevice;

// The part of a sprite that is shown, for example in a health bar or a cool-down.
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
    bool additive = false;  // adds the colours to what is behind, like light
    FillAmount fill;
    float white = 0;              // 1: only the shape is left, in the colour of the tint
    float depth = 0;              // units by which a button's face is pressed down into its lip (see sprite.h)
    bool between_pixels = false;  // for things that move slowly: smoother, but not as sharp

    Paint(Color tint = {}, bool additive = false) : tint(tint), additive(additive) {}
    Paint(Color tint, FillAmount fill) : tint(tint), fill(fill) {}
};

// A piece of a picture, stretched over any four corners: for a ground that leans away, or a trail. `part` is a point of
// the picture: (0, 0) is its lower left corner, (1, 1) the upper right one.
//
//   const MeshPiece road{{{{300, 0}, {0, 0}}, {{500, 900}, {0, 1}}, {{580, 900}, {1, 1}}, {{780, 0}, {1, 0}}}};
//   painter->Draw(ground, {&road, 1});
struct MeshPoint {
    Vec2 at, part;
    Color tint;
};
using MeshPiece = std::array<MeshPoint, 4>;  // bottom left, top left, top right, bottom right

// How a letter is moved, scaled (about its own centre) and rotated from its normal place in the text: for letters that
// fall in one by one.
struct LetterPose {
    Vec2 moved;
    float scale = 1, angle = 0, alpha = 1;
    bool operator==(const LetterPose&) const = default;
};

// The edges of a clip. Lengths are in units.
struct ClipEdges {
    float round = 0;  // radius of the corners
    Vec2 fade;  // width of the strips that fade out: at the left and right edge (x), at the upper and lower one (y)
};

class Painter {
public:
    // The window is hidden until SDL_ShowWindow() is called. Returns null, and logs it, if there is no display.
    static std::unique_ptr<Painter> ForWindow(const std::string& title, int width, int height);
    static std::unique_ptr<Painter> Offscreen(int width, int height);
    ~Painter();

    SDL_Window* Window() const;  // null off screen
    Vec2 PixelSize() const;      // follows the window
    void Resize(int width, int height);
    // Converts the window system's position of the mouse to pixels from the lower left corner. View().Inverse()
    // converts those to units.
    Vec2 FromWindow(Vec2 point) const;

    void Begin(const Gradient& ground = Color(0, 0, 0));
    void End();
    Bitmap Read() const;  // the current frame, as far as it is drawn
    bool SavePng(const std::string& path) const { return engine::SavePng(Read(), path); }

    // The view leads from units to pixels, both from the lower left corner. Begin sets it to one pixel per unit.
    void SetView(const Affine& view);
    const Affine& View() const { return view_; }

    // Draws a sprite at its own size, with its pivot on the origin of `place`.
    void Draw(const Sprite& sprite, const Affine& place, const Paint& paint = {});
    // Stretches a sprite over a rectangle in the space of `place`.
    void Draw(const Sprite& sprite, const Rect& rect, const Affine& place = {}, const Paint& paint = {});
    // Stretches a sprite over four corners: bottom left, top left, top right, bottom right.
    void Draw(const Sprite& sprite, const std::array<Vec2, 4>& corners, const Paint& paint = {});
    // Draws pieces of a sprite. Does nothing for a shape.
    void Draw(const Sprite& sprite, std::span<const MeshPiece> pieces, const Paint& paint = {});
    // Draws a text; the lower left corner of its box is on the origin of `place`, or the upper left one if the box has
    // no limit in height. Characters past the given count stay hidden. `letters` may have fewer poses than the text has
    // letters.
    void Draw(const TextLayout& text, const Affine& place, const Paint& paint = {}, int visible_characters = 1 << 30,
              std::span<const LetterPose> letters = {});

    // Until the matching PopClip, nothing shows outside of this rectangle, nor outside of those pushed before.
    void PushClip(const Rect& rect, const Affine& place = {}, const ClipEdges& edges = {});
    void PopClip();

private:
    explicit Painter(std::unique_ptr<PixelDevice> device);
    std::array<Vec2, 4> Corners(const Rect& rect, const Affine& place) const;

    std::unique_ptr<DrawBatch> batch_;
    Affine view_, to_pixels_;
};

}  // namespace engine
