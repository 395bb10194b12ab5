#include "engine/view/view.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "engine/view/renderer.h"
#include "engine/view/still_background.h"

namespace engine {
namespace {

// Something to draw: a canvas, or a renderer that isn't drawn by a canvas.
struct Item {
    const Camera* camera = nullptr;  // the one that sees it; null: it lies on the screen itself
    const Canvas* canvas = nullptr;  // the canvas itself, or the one that the renderer is on
    const Renderer* renderer = nullptr;
    int layer = 0, order = 0;
    uint64_t age = 0;    // rank of the canvas, or of the one that the renderer is on; 0 for renderers in the world
    float distance = 0;  // from the camera
    size_t number = 0;   // in the order of Renderer::Active

    auto Key() const { return std::tuple(layer, order, age, renderer != nullptr, -distance, number); }
};

// Returns the transform to the screen, through a camera or directly.
Affine ScreenTransform(const Camera* camera, const Matrix& world) {
    return camera ? camera->OnScreen(world) : Affine(world);
}

// Returns the canvas that an object is drawn with, or null if it is in the world.
const Canvas* CanvasOf(const Object* object) {
    const Canvas* canvas = Canvas::Of(object);
    while (canvas && !canvas->IsDrawnAlone()) canvas = Canvas::Of(canvas->GetObject()->Parent());
    return canvas;
}

// Returns whether a renderer is drawn by its canvas, at its place in the hierarchy.
bool IsDrawnByCanvas(const Renderer& renderer, const Canvas& canvas) {
    const bool is_default = renderer.SortingLayerIndex() == 0 && renderer.SortingOrder() == 0;
    return is_default || (renderer.SortingLayerIndex() == SortingLayerIndex(canvas.SortingLayer()) &&
                          renderer.SortingOrder() == canvas.SortingOrder());
}

// A renderer that its canvas draws.
struct Guest {
    const Object* object;
    const Renderer* renderer;
};

Renderer::DrawContext ContextOf(const Renderer& renderer, const Camera* camera, const Canvas* canvas) {
    const float unit = canvas ? Length(canvas->Root()->GetObject()->WorldMatrix().up) : 1;
    return {ScreenTransform(camera, renderer.GetObject()->WorldMatrix()), ScreenTransform(camera, Matrix()), unit};
}

void DrawItem(Painter& painter, const Item& item, std::span<const Guest> guests) {
    if (!item.renderer && guests.empty()) return item.canvas->Draw(painter);
    if (!item.renderer)
        return item.canvas->Draw(painter, [&](const Object& object, const Affine& place, float alpha) {
            for (auto guest = std::ranges::lower_bound(guests, &object, {}, &Guest::object);
                 guest != guests.end() && guest->object == &object; ++guest) {
                Renderer::DrawContext context = ContextOf(*guest->renderer, item.camera, item.canvas);
                context.place = place;
                context.alpha = alpha;
                guest->renderer->Draw(painter, context);
            }
        });
    Renderer::DrawContext context = ContextOf(*item.renderer, item.camera, item.canvas);
    const Canvas::MaskScope around(painter, item.renderer->GetObject());
    context.alpha = around.alpha;
    item.renderer->Draw(painter, context);
}

// Everything to draw, from back to front.
class Collection {
public:
    // Adds everything that the camera sees, or without a camera everything that lies on the screen itself.
    void Add(const Camera* camera) {
        const size_t first = items_.size();
        uint64_t age = 0;
        for (const Canvas* canvas : Canvas::InOrder())
            if (canvas->WorldCamera() == camera && (!camera || camera->Sees(canvas->GetObject())))
                items_.push_back({camera, canvas, nullptr, SortingLayerIndex(canvas->SortingLayer()),
                                  canvas->SortingOrder(), ++age});
        const size_t canvas_end = items_.size();
        for (size_t number = 0; number < canvases_.size(); ++number) {
            const Renderer* renderer = Renderer::Active()[number];
            const Object* object = renderer->GetObject();
            const Canvas* canvas = canvases_[number];
            const bool on_screen = canvas && !canvas->WorldCamera();
            if (on_screen != !camera || (camera && !camera->Sees(object))) continue;
            if (canvas && IsDrawnByCanvas(*renderer, *canvas)) {
                guests_.push_back({object, renderer});
                continue;
            }
            Item item{camera, canvas, renderer, renderer->SortingLayerIndex(), renderer->SortingOrder()};
            for (size_t i = first; i < canvas_end; ++i)
                if (items_[i].canvas == canvas) item.age = items_[i].age;
            if (camera) {
                item.distance = camera->WorldToScreen(object->Position()).z;
                if (!camera->Orthographic() && item.distance <= 0) continue;
            }
            item.number = items_.size();
            items_.push_back(item);
        }
        std::ranges::sort(items_.begin() + std::ptrdiff_t(first), items_.end(), {}, &Item::Key);
    }

    // Items on the screen itself with the lowest layer and an order below 0 lie behind everything that cameras see.
    void PutGroundFirst() {
        std::ranges::stable_partition(
            items_, [](const Item& item) { return !item.camera && item.layer == 0 && item.order < 0; });
    }

    void Draw(Painter& painter) {
        std::ranges::sort(guests_, {}, [](const Guest& guest) { return std::pair(guest.object, guest.renderer); });
        for (size_t i = DrawStill(painter); i < items_.size(); ++i) DrawItem(painter, items_[i], guests_);
    }

    void Begin() {
        items_.clear();
        guests_.clear();
        canvases_.clear();
        for (const Renderer* renderer : Renderer::Active()) canvases_.push_back(CanvasOf(renderer->GetObject()));
    }

private:
    // Draws everything behind a StillBackground, from a cached picture if possible. Returns the index of the next item.
    size_t DrawStill(Painter& painter) {
        size_t end = items_.size();
        const StillBackground* still = nullptr;
        while (end > 0 && !still) {
            const Item& item = items_[--end];
            if (!item.renderer) still = item.canvas->GetObject()->Get<StillBackground>();
            if (still && !still->IsDue()) still = nullptr;
        }
        static Sprite kept;
        static std::vector<const void*> kept_for;
        if (!still) {
            kept = {};
            kept_for.clear();
            return 0;
        }
        std::vector<const void*>& now = below_;
        now.assign(1, still);
        for (size_t i = 0; i < end; ++i)
            now.push_back(items_[i].renderer ? static_cast<const void*>(items_[i].renderer) : items_[i].canvas);
        const Vec2 pixels = painter.PixelSize();
        static double kept_since = 0;
        if (!kept || now != kept_for || kept.Size() != pixels || kept_since != still->Since()) {
            for (size_t i = 0; i < end; ++i) DrawItem(painter, items_[i], guests_);
            kept = Sprite::Of(painter.Read(), "still background");
            kept_for = now;
            kept_since = still->Since();
            return end;
        }
        const Affine view = painter.View();
        painter.SetView({});
        painter.Draw(kept, Rect{0, 0, pixels.x, pixels.y});
        painter.SetView(view);
        return end;
    }

    std::vector<Item> items_;
    std::vector<Guest> guests_;            // sorted by object
    std::vector<const Canvas*> canvases_;  // for each active renderer, its canvas or null
    std::vector<const void*> below_;       // used by DrawStill; a member, so that its memory is reused
};

Collection& NewCollection() {
    static Collection collection;
    collection.Begin();
    return collection;
}

// Makes one unit a pixel of the device's screen, and centres that screen in the picture.
void BeginScreen(Painter& painter) {
    Canvas::UpdateAll();
    const Vec2 screen = Device().screen_size;
    Affine view = FitView(screen, painter.PixelSize());
    view.origin = {std::round(view.origin.x), std::round(view.origin.y)};  // whole pixels, so that letters stay sharp
    painter.SetView(view);
    painter.PushClip({0, 0, screen.x, screen.y});
}

}  // namespace

void View::Draw(Painter& painter) {
    BeginScreen(painter);
    Collection& all = NewCollection();
    for (const Camera* camera : Camera::InOrder()) all.Add(camera);
    all.Add(nullptr);
    all.PutGroundFirst();
    all.Draw(painter);
    painter.PopClip();
}

Bitmap View::Picture(const Camera* camera) {
    const Vec2 size = Device().screen_size;
    const auto painter = Painter::Offscreen(int(size.x), int(size.y));
    painter->Begin();
    if (camera) {
        BeginScreen(*painter);
        Collection& seen = NewCollection();
        seen.Add(camera);
        seen.Draw(*painter);
        painter->PopClip();
    } else {
        Draw(*painter);
    }
    painter->End();
    return painter->Read();
}

}  // namespace engine
