#pragma once
// A picture to be drawn: a colour emoji, a rounded shape that is sharp at any size, a PNG or JPEG, or one painted by
// code. Sprites are small values that share their picture; a default one is "none" and draws nothing.
//
// Assets name a sprite in a short text: the kind, its fill colour or vertical gradient, then options in any order.
//
//   emoji:🔥                               a colour emoji
//   emoji:🔥+▲ #7be06b                     with a small sign at its corner
//   letters:7 #ffe9b0 border:#40200c,6     a word without spaces, as a picture
//   round:24 #1b2a4a..#101a30 border:#e8b64a,4    rounded by 24 units, border 4 units wide
//   circle:#e8b64a shadow:#00000080,12,6   shadow: colour, blur, how far down
//   ring:8 #ffffff glow:#ffd66b,20         glow: colour, how far out
//   round:36 #ffeb9c..#f2a92e lip:#a8590c,9    a thick button: its lowest 9 units are its edge, in this colour
//   gradient:#0d1530..#1b2a4a              a rectangle without round corners
//   file:images/x.png slice:24             edges of 24 pixels keep their size when it is stretched
//   painted:lantern                        painted by code (see painting.h); painted:gem,fire also passes it "fire"
//
// Pictures (emoji, file, painted) can have an outline and other colours:
//
//   emoji:🐉 outline:#1a0a33,5 hue:140     outline: colour, width; hue: how far its colours turn, in degrees
//
// Options for all: pivot:0.5,0 (the default is the centre), size:200x80 (in units). To draw a sprite as light or as a
// white shape, see Paint in painter.h.

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/draw/bitmap.h"
#include "engine/draw/paint_queue.h"

namespace engine {

struct Gradient {
    Color top, bottom;
    Gradient(Color plain = {}) : top(plain), bottom(plain) {}
    Gradient(Color top, Color bottom) : top(top), bottom(bottom) {}
    bool operator==(const Gradient&) const = default;
};

// All lengths in units.
struct Shape {
    float radius = 0;  // of the corners; more than half the shorter side makes a pill or a circle
    Gradient fill;
    float border_width = 0;
    Gradient border;
    Color shadow{0, 0, 0, 0};
    float shadow_blur = 0, shadow_drop = 0;
    Color glow{0, 0, 0, 0};
    float glow_size = 0;
    Color lip{0, 0, 0, 0};
    float lip_height = 0;
    bool operator==(const Shape&) const = default;
};

class Sprite {
public:
    Sprite() = default;

    // Makes a sprite from the text form above. If the text has an error, logs it and returns an empty sprite.
    static Sprite Parse(std::string_view text);

    static Sprite Emoji(std::string_view characters);
    static Sprite Of(const Shape& shape, Vec2 size = {100, 100});
    static Sprite Of(Bitmap bitmap, std::string name);
    static Sprite Of(PaintQueue::Job pixels, Vec2 size, std::string name);  // a window shows it when `pixels` is done
    static Sprite Decode(std::span<const std::byte> png_or_jpeg, std::string name);

    // Returns a placeholder for a picture that comes later. Until Arrive(), it and all its copies are empty.
    static Sprite Placeholder();
    void Arrive(const Sprite& sprite) const;  // only for a sprite from Placeholder()

    // Frees cached pictures that no sprite uses, if the cache has grown large. Called between two screens.
    static void FreeUnused();

    // Sets how "file:" finds its files: `find` returns the path on this machine. Default: paths in the working folder.
    static void SetFiles(std::function<std::string(const std::string& name)> find);

    explicit operator bool() const { return Content() != nullptr; }
    bool operator==(const Sprite&) const = default;

    // The name that the sprite was given, or the text that it was parsed from. For a picture whose look isn't changed,
    // only the first word of that, such as "painted:lantern".
    const std::string& Name() const;
    Vec2 Size() const { return Now().size_; }
    Vec2 Pivot() const { return Now().pivot_; }   // as parts of the size, from the bottom left
    float Slice() const { return Now().slice_; }  // pixels: the width of the edges that keep their size, or 0

    Sprite WithSlice(float pixels) const;
    Sprite WithColorsOf(const Sprite& table) const;  // a lookup table, see LookedUp() in picture_look.h

    // Returns the alpha at a point (parts of the size, from the bottom left), for taps. A shape counts as opaque.
    float AlphaAt(Vec2 point) const;

    struct Picture {
        uint64_t id = 0;
        std::string name;
        Vec2 size;  // in units; a sprite can have another size
        Shape shape;
        PaintQueue::Job pixels;  // none for a shape
        // A version with fewer details, used where the picture is shown no larger than this version.
        std::shared_ptr<const Picture> small;

        bool IsShape() const { return !pixels; }
        bool IsReady() const { return IsShape() || pixels.IsDone(); }
        const Bitmap& Pixels() const;  // waits until the pixels are done
    };
    const Picture* Content() const { return Now().picture_.get(); }  // null for an empty sprite

private:
    Sprite(std::shared_ptr<const Picture> picture, Vec2 size) : picture_(std::move(picture)), size_(size) {}

    const Sprite& Now() const { return awaited_ ? awaited_->Now() : *this; }

    std::shared_ptr<const Picture> picture_;
    std::shared_ptr<Sprite> awaited_;  // only for Placeholder(): what has arrived; the other members don't count then
    Vec2 size_, pivot_{0.5f, 0.5f};
    float slice_ = 0;
};

}  // namespace engine
