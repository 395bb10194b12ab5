/*
 * Holds the size and density as shared state; the setters raise anything below 1 to 1, so neither
 * becomes zero or negative.
 */
#include "engine/ui/screen.h"

namespace engine::Screen {
namespace {

Vec2 size{1080, 1920};
float pixels_per_inch = 200;

}  // namespace

Vec2 Size() {
    return size;
}

void SetSize(Vec2 pixels) {
    size = {std::max(pixels.x, 1.0f), std::max(pixels.y, 1.0f)};
}

float PixelsPerInch() {
    return pixels_per_inch;
}

void SetPixelsPerInch(float pixels) {
    pixels_per_inch = std::max(pixels, 1.0f);
}

}  // namespace engine::Screen
