/*
 * Turns drawing calls in view units, with y upwards, into pixel coordinates, with y downwards, and
 * passes them to a DrawBatch between Begin and End. The calls share to_pixels_, which SetView
 * computes and which is combined with the caller's place where there is one. Begin resets the
 * view, so a frame's own view has to be set after it.
 */
#include "engine/draw/painter.h"

#include "engine/draw/paint_sprite.h"
#include "engine/draw/paint_text.h"

namespace engine {

Painter::Painter(std::unique_ptr<PixelDevice> device) : batch_(std::make_unique<DrawBatch>(std::move(device))) {}
Painter::~Painter() = default;

std::unique_ptr<Painter> Painter::ForWindow(const std::string& title, int width, int height) {
    auto device = MakeWindowDevice(title, width, height);
    if (!device) return nullptr;
    std::unique_ptr<Painter> painter(new Painter(std::move(device)));
    // Allows PaintText to rasterise text of changing size at a few fixed sizes and stretch it.
    painter->batch_->rasters.patient = false;
    return painter;
}

std::unique_ptr<Painter> Painter::Offscreen(int width, int height) {
    return std::unique_ptr<Painter>(new Painter(MakeSoftwareDevice(width, height)));
}

SDL_Window* Painter::Window() const {
    return batch_->device->Window();
}

Vec2 Painter::PixelSize() const {
    const SDL_Point size = batch_->device->Size();
    return {float(size.x), float(size.y)};
}

// to_pixels_ contains the height, so it follows the new size only at the next SetView or Begin.
void Painter::Resize(int width, int height) {
    batch_->device->Resize(width, height);
}

Vec2 Painter::FromWindow(Vec2 point) const {
    const Vec2 pixels = PixelSize();
    int width = 0, height = 0;
    if (Window()) SDL_GetWindowSize(Window(), &width, &height);
    // Window units can be coarser than pixels. In a window of 800 by 600 with 1600 by 1200 pixels,
    // (100, 50) becomes (200, 100) and, once y is flipped, (200, 1100).
    if (width > 0 && height > 0) point = point * Vec2{pixels.x / float(width), pixels.y / float(height)};
    return {point.x, pixels.y - point.y};
}

void Painter::Begin(const Gradient& ground) {
    PaintQueue::Open();
    batch_->Begin();
    SetView({});
    const Vec2 size = PixelSize();
    batch_->AddPlain({Vec2{0, size.y}, {0, 0}, {size.x, 0}, size}, DeviceColor(ground.top.WithAlpha(1), false),
                     DeviceColor(ground.bottom.WithAlpha(1), false));
}

void Painter::End() {
    batch_->End();
}

Bitmap Painter::Read() const {
    return batch_->Read();
}

void Painter::SetView(const Affine& view) {
    view_ = view;
    // The view applies first, then y is flipped: at a height of 600, a y of 100 ends at 500.
    to_pixels_ = Affine({1, 0}, {0, -1}, {0, PixelSize().y}) * view;
}

std::array<Vec2, 4> Painter::Corners(const Rect& rect, const Affine& place) const {
    const Affine to_pixels = to_pixels_ * place;
    return {to_pixels * Vec2{rect.x, rect.y}, to_pixels * Vec2{rect.x, rect.Top()},
            to_pixels * Vec2{rect.Right(), rect.Top()}, to_pixels * Vec2{rect.Right(), rect.y}};
}

void Painter::Draw(const Sprite& sprite, const Affine& place, const Paint& paint) {
    // Puts the pivot at the origin of `place`: a size of 40 by 20 with a pivot of (0.5, 0) gives a
    // corner of (-20, 0).
    const Vec2 size = sprite.Size(), corner = -(size * sprite.Pivot());
    Draw(sprite, Rect{corner.x, corner.y, size.x, size.y}, place, paint);
}

void Painter::Draw(const Sprite& sprite, const Rect& rect, const Affine& place, const Paint& paint) {
    PaintSprite(*batch_, sprite, Corners(rect, place), Length((to_pixels_ * place).up), paint);
}

void Painter::Draw(const Sprite& sprite, const std::array<Vec2, 4>& corners, const Paint& paint) {
    std::array<Vec2, 4> pixels;
    for (size_t i = 0; i < 4; ++i) pixels[i] = to_pixels_ * corners[i];
    PaintSprite(*batch_, sprite, pixels, Length(to_pixels_.up), paint);
}

void Painter::Draw(const Sprite& sprite, std::span<const MeshPiece> pieces, const Paint& paint) {
    PaintMesh(*batch_, sprite, pieces, to_pixels_, paint);
}

void Painter::Draw(const TextLayout& text, const Affine& place, const Paint& paint, int visible_characters,
                   std::span<const LetterPose> letters) {
    PaintText(*batch_, text, to_pixels_ * place, paint, visible_characters, letters);
}

void Painter::PushClip(const Rect& rect, const Affine& place, const ClipEdges& edges) {
    const Affine to_pixels = to_pixels_ * place;
    // The axes can differ in scale, so each fade is converted with its own; `round` is a single
    // number and follows the up axis.
    const float across = Length(to_pixels.right), up = Length(to_pixels.up);
    batch_->PushClip(Corners(rect, place), edges.round * up, {edges.fade.x * across, edges.fade.y * up});
}
void Painter::PopClip() {
    batch_->PopClip();
}

}  // namespace engine
