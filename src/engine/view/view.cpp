#include "engine/view/view.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "engine/view/renderer.h"

namespace engine {
namespace {

// A canvas, or one thing in the scene.
struct Item {
    const Canvas* canvas = nullptr;  // itself; of a renderer, the one that it is on
    const Renderer* renderer = nullptr;
    int layer = 0, order = 0;
    uint64_t age = 0;    // of the canvas: its things come right after it, and those of the world before all
    float distance = 0;  // from the camera
    size_t number = 0;   // as it was found: the older first

    auto Key() const { return std::tuple(layer, order, age, renderer != nullptr, -distance, number); }
};

// The space that a thing lies in: that of a camera, or the screen.
Affine Place(const Camera* camera, const Matrix& world) {
    return camera ? camera->OnScreen(world) : Affine(world);
}

// The canvas that a thing is drawn with; none in the open.
const Canvas* SheetOf(const Object* object) {
    const Canvas* canvas = Canvas::Of(object);
    while (canvas && !canvas->IsDrawnAlone()) canvas = Canvas::Of(canvas->GetObject()->Parent());
    return canvas;
}

void DrawItem(Painter& painter, const Camera* camera, const Item& item) {
    if (!item.renderer) return item.canvas->Draw(painter);
    const Matrix world = item.renderer->StaysInWorld() ? Matrix() : item.renderer->GetObject()->WorldMatrix();
    item.renderer->Draw(painter, Place(camera, world));
}

// What a camera sees; without one, what lies on the screen.
void Collect(const Camera* camera, std::vector<Item>& items) {
    items.clear();
    uint64_t age = 0;
    for (const Canvas* canvas : Canvas::InOrder())
        if (canvas->WorldCamera() == camera && (!camera || camera->Sees(canvas->GetObject())))
            items.push_back(
                {canvas, nullptr, SortingLayerIndex(canvas->SortingLayer()), canvas->SortingOrder(), ++age});
    const size_t canvases = items.size();
    for (const Renderer* renderer : Renderer::Active()) {
        const Object* object = renderer->GetObject();
        const Canvas* canvas = SheetOf(object);
        const bool on_screen = canvas && !canvas->WorldCamera();
        if (on_screen != !camera || (camera && !camera->Sees(object))) continue;
        Item item{canvas, renderer, renderer->SortingLayerIndex(), renderer->SortingOrder()};
        for (size_t i = 0; i < canvases; ++i)
            if (items[i].canvas == canvas) item.age = items[i].age;
        if (camera) {
            item.distance = camera->WorldToScreen(object->Position()).z;
            if (!camera->Orthographic() && item.distance <= 0) continue;
        }
        item.number = items.size();
        items.push_back(item);
    }
    std::ranges::sort(items, {}, &Item::Key);
}

void DrawFor(const Camera* camera, Painter& painter) {
    static std::vector<Item> items;
    Collect(camera, items);
    for (const Item& item : items) DrawItem(painter, camera, item);
}

// One unit is a pixel of the device's screen, which stands in the middle of the picture.
void BeginScreen(Painter& painter) {
    Canvas::UpdateAll();
    const Vec2 screen = Device().screen_size;
    Affine view = FitView(screen, painter.PixelSize());
    view.origin = {std::round(view.origin.x), std::round(view.origin.y)};  // letters stay sharp
    painter.SetView(view);
    painter.PushClip({0, 0, screen.x, screen.y});
}

}  // namespace

void View::Draw(Painter& painter) {
    BeginScreen(painter);
    for (const Camera* camera : Camera::InOrder()) DrawFor(camera, painter);
    DrawFor(nullptr, painter);
    painter.PopClip();
}

Bitmap View::Picture(const Camera* camera) {
    const Vec2 size = Device().screen_size;
    const auto painter = Painter::Offscreen(int(size.x), int(size.y));
    painter->Begin();
    if (camera) {
        BeginScreen(*painter);
        DrawFor(camera, *painter);
        painter->PopClip();
    } else {
        Draw(*painter);
    }
    painter->End();
    return painter->Read();
}

}  // namespace engine
