#include "map/land/land.h"

#include "engine/base/cipher.h"
#include "engine/base/noise.h"
#include "engine/base/random.h"
#include "engine/core/clock.h"
#include "engine/data/formats.h"
#include "engine/draw/outlines.h"
#include "engine/draw/picture_cache.h"
#include "engine/view/material_values.h"
#include "map/fx/map_section_reveal_controller.h"
#include "map/node.h"
#include "map/path/path_controller.h"
#include "tutorial/dialogue/dialogue_system.h"

namespace game {

using engine::Clamp01;
using engine::Paint;
using engine::Sprite;
using engine::Vec2;
using engine::Vec3;
using engine::outlines::Ease;
using engine::PaintQueue::Priority;
using GroundPicture::kLength;

REGISTER(Land)

namespace {

constexpr float kNear = -820, kFar = MapLens::kFarthest;  // depths between which the ground is drawn
constexpr float kHaze = 0.96f;                            // opacity of the haze that hides where land and sky meet
constexpr float kTreetops = 2500;                         // depth up to which treetops show behind the horizon
// Land units from the last lit node to where the mist begins, from there to where it is thickest, and between its rows.
constexpr float kMistBegins = 330, kMistGrows = 420, kMistRow = 230;
constexpr int kMistRows = 13;

Vec3 InWorld(Vec2 land) {
    return {land.x / MapLens::kLandUnits, 0, land.y / MapLens::kLandUnits};
}

struct Planted {
    std::string from;  // everything that the planting depends on, as the key of the cache
    std::shared_ptr<const LandPlan> plan;
    std::vector<Prop> props;
    std::vector<Vec3> glints;
};

Planted Planting(const std::vector<Plant>& plants, const std::shared_ptr<LandPlan>& plan, std::string from) {
    Planted land{std::move(from), plan, PlantLand(plants, *plan), {}};
    engine::Random chance(plan->Seed());
    constexpr int kGlints = 2200, kTries = 5;
    const float low = plan->Near() - 300, high = plan->Far() + 700;
    for (int i = 0; i < kGlints * kTries && land.glints.size() < kGlints; ++i) {
        const Vec2 at{chance.NextFloat(-1000, 1000), chance.NextFloat(low, high)};
        const LandPlan::Spot spot = plan->At(at);
        if (spot.height < -0.07f && spot.way > 60) land.glints.push_back({at.x, at.y, chance.NextFloat(0, 20)});
    }
    std::ranges::sort(land.glints, std::greater(), &Vec3::y);
    return land;
}

}  // namespace

// ---- Layout ----

void Land::OnStart() {
    now_ = this;
    LayOut();
}

void Land::OnDestroy() {
    if (now_ == this) now_ = nullptr;
}

void Land::LayOut() {
    const engine::Object* root = GetObject();
    while (root->Parent()) root = root->Parent();
    const auto plan = std::make_shared<LandPlan>(form, seed);
    for (const Node* node : root->GetAllInChildren<Node>(true)) plan->AddPlace(InLand(node->GetObject()->Position()));
    bool is_main = ways.empty();
    for (const auto& way : ways) plan->AddWay(way);
    for (Spline* spline : root->GetAllInChildren<Spline>(true)) {
        if (!spline->IsInitialised()) continue;
        constexpr float kStep = 0.6f;
        std::vector<Vec2> way;
        for (float at = 0; at < spline->Length() + kStep; at += kStep) way.push_back(InLand(spline->At(at)));
        if (is_main) {  // the main path continues beyond its first and last node
            const Vec2 first = way.front(), last = way.back();
            for (const Vec2 lead : {Vec2{-90, -300}, Vec2{-60, -620}, Vec2{180, -1300}, Vec2{220, -1800}})
                way.insert(way.begin(), {first.x * 0.5f + lead.x, first.y + lead.y});
            for (const Vec2 lead : {Vec2{70, 260}, Vec2{140, 570}, Vec2{-120, 1000}, Vec2{-200, 1500}, Vec2{60, 2200}})
                way.push_back({last.x * 0.5f + lead.x, last.y + lead.y});
            for (const SplinePoint* point : spline->Points())
                if (Node* node = NodeAt(*point)) nodes_.emplace_back(node);
        }
        plan->AddWay(std::move(way));
        is_main = false;
    }
    if (is_main) return;
    plan->Finish();

    // After a battle the map usually shows the same land again, so the latest planting is cached.
    static Planted last;
    if (std::string from = plan->Contents() + engine::ToJson(plants); from != last.from)
        last = Planting(plants, plan, std::move(from));
    plan_ = last.plan;
    props_ = last.props;
    glints_ = last.glints;
    ground_ = engine::Fnv1a32(plan_->Contents() + engine::ToJson(colors));
    strips_.resize(size_t((plan_->Far() - plan_->Near() + 2 * kLength) / kLength) + 1);
}

// During a conversation, the wind dies down. The land is dimmed then, so the wind would hardly be seen, but nearly the
// whole picture would have to be drawn again for it.
void Land::Blow() {
    constexpr float kDiesDown = 2;  // seconds
    const DialogueSystem* dialogues = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
    const bool is_dimmed = dialogues && dialogues->Veil && dialogues->Veil->Alpha() > 0;
    breeze_ = engine::MoveTowards(breeze_, is_dimmed ? 0.0f : 1.0f, engine::Clock::Delta() / kDiesDown);
    time_ += double(engine::Clock::Delta() * Ease(0, 1, breeze_));

    // Only changed parts of the picture are drawn again, but swaying trees change nearly all of it. So they move in
    // twenty steps a second at most. This looks smooth as long as all steps take the same number of frames.
    constexpr float kNearlyThreeFrames = 0.042f;
    since_step_ += engine::Clock::Delta();
    if (since_step_ < kNearlyThreeFrames) return;
    since_step_ = 0;
    shown_[size_t(++step_ % 2)] = float(time_);
}

// ---- Mist ----

float Land::MistStart() const {
    if (is_open) return 1e6f;
    float lit = nodes_.empty() ? 0 : InLand(nodes_.front()->GetObject()->Position()).y;
    for (const engine::Ref<Node>& node : nodes_) {
        if (!node) return lit;
        const auto& reveal = node->LightingRevealController;
        const float part = reveal ? Clamp01(reveal->CurrentLightmapBlend) : 1,
                    at = InLand(node->GetObject()->Position()).y;
        lit = engine::Lerp(lit, at, part);
        if (part < 1) return lit + kMistBegins;
    }
    return lit + 2 * kMistBegins;
}

void Land::LateUpdate() {
    Blow();
    const float start = MistStart();
    mist_from_ = is_misty_ ? engine::Lerp(mist_from_, start, 1 - std::exp(-2.2f * engine::Clock::Delta())) : start;
    is_misty_ = true;
}

float Land::VisibilityAt(Vec3 place) {
    constexpr float kHidden = 0.75f, kFades = 300;
    const MapLens* lens = MapLens::Now();
    const float near = lens ? Clamp01((MapLens::kFarthest - 60 - lens->See(place).depth) / kFades) : 1;
    return now_ ? near * (1 - kHidden * Ease(now_->mist_from_, now_->mist_from_ + kMistGrows, InLand(place).y)) : near;
}

// ---- Drawing ----

struct Land::Frame {
    const GroundPainter& ground;
    const MapLens& lens;
    float time;
    float focus, reach;  // y of the land at depth 0, and by how much y grows for one unit of depth

    float Depth(float y) const { return (y - focus) / reach; }
    float At(float depth) const { return focus + depth * reach; }
};

void Land::Draw(engine::Painter& painter, const DrawContext&) const {
    const GroundPainter ground(painter);
    if (!ground || !plan_) return;
    const MapLens& lens = ground.Lens();
    const float focus = InLand(lens.Ground(0, 0)).y;
    const float time = shown_[size_t(step_ % 2)];
    const Frame frame{ground, lens, time, focus, std::max((InLand(lens.Ground(0, 1000)).y - focus) / 1000, 0.1f)};

    DrawSky(frame);
    auto prop =
        std::ranges::lower_bound(props_, frame.At(kTreetops), std::greater(), [](const Prop& p) { return p.at.y; });
    for (; prop != props_.end() && frame.Depth(prop->at.y) > kFar - 10; ++prop)
        if (prop->height > 120) DrawProp(frame, *prop);
    const float horizon = lens.Horizon();
    DrawHaze(frame, horizon - 40, horizon, kHaze, kHaze);
    DrawHaze(frame, horizon, horizon + 190, kHaze, 0);
    DrawGround(frame);
    DrawScum(frame);
    DrawGlints(frame);
    DrawHaze(frame, horizon - 470, horizon + 8, 0, kHaze);

    // From back to front: the things that stand on the land, and between them the banks of mist.
    const float first = std::floor(std::max(mist_from_, frame.At(kNear)) / kMistRow);
    int row = kMistRows;
    const auto mist_beyond = [&](float y) {
        for (; row > 0 && (first + float(row - 1)) * kMistRow >= y; --row) DrawMist(frame, int(first) + row - 1);
    };
    for (; prop != props_.end() && frame.Depth(prop->at.y) > kNear - 200; ++prop) {
        mist_beyond(prop->at.y);
        const float depth = frame.Depth(prop->at.y);
        const bool is_seen = prop->height > 60 || (depth < 1250 && prop->at.y < mist_from_ + kMistGrows);
        if (is_seen) DrawProp(frame, *prop);
    }
    mist_beyond(-INFINITY);
}

void Land::DrawSky(const Frame& frame) const {
    constexpr float kWidth = 1180, kFoot = 60;
    const float low = frame.lens.Horizon() - kFoot, side = -frame.lens.Ground(0, 0).x * 2;
    const float high = std::max(MapLens::Height() - low, kWidth * 620 / 1080);
    frame.ground.Draw().Draw(sky, engine::Rect{-kWidth / 2 + std::clamp(side, -48.0f, 48.0f), low, kWidth, high});
}

void Land::DrawHaze(const Frame& frame, float from, float to, float below, float above) const {
    const Sprite haze = Sprite::Of({.fill = {colors.haze.WithAlpha(above), colors.haze.WithAlpha(below)}});
    frame.ground.Draw().Draw(haze, engine::Rect{-540, from, 1080, to - from});
}

// Returns the strip of the ground with this number, counted from where the land begins. It is painted when it is first
// needed. Those of the town and of the chapter that was shown last are also cached on disk, because the next start
// usually shows one of them.
const Sprite& Land::Strip(int number, Priority priority) const {
    Sprite& strip = strips_[size_t(number)];
    if (!strip) {
        const float near = plan_->Near() + float(number) * kLength;
        const std::string name = (ways.empty() ? "ground " : "town ground ") + std::to_string(number);
        const Vec2 size = GroundPicture::Size();
        const engine::PictureCache::Key wanted{name, int(size.x), int(size.y), ground_};
        const auto paint = [plan = plan_, colors = colors, near] { return GroundPicture::Paint(*plan, colors, near); };
        const auto get = [=] { return engine::PictureCache::Get(wanted, paint); };
        strip = Sprite::Of(engine::PaintQueue::Make(get, priority), size, name);
    }
    return strip;
}

void Land::DrawGround(const Frame& frame) const {
    constexpr int kColumns = 4;
    static std::vector<engine::MeshPiece> pieces;
    const float margin = GroundPicture::kMargin, whole = kLength + 2 * margin;
    const int first = std::max(int((frame.At(kNear) - plan_->Near()) / kLength), 0);
    const int last = std::min(int((frame.At(kFar) - plan_->Near()) / kLength), int(strips_.size()) - 1);
    for (int number = last; number >= first; --number) {
        const float low = plan_->Near() + float(number) * kLength;
        pieces.clear();
        const auto corner = [&](float part, float y) {
            const float depth = frame.Depth(y), half = 552 / frame.lens.See(InWorld({0, y})).scale;
            const Vec2 middle = InLand(frame.lens.Ground(0, depth));
            const float x = middle.x + part * half;
            return engine::MeshPoint{frame.lens.See(InWorld({x, y})).at,
                                     {x / GroundPicture::kWidth + 0.5f, (y - low + margin) / whole}};
        };
        const float from = std::max(low, frame.At(kNear)), to = std::min(low + kLength, frame.At(kFar));
        const int rows = std::max(int(std::ceil((to - from) / 60)), 1);
        for (int row = 0; row < rows; ++row) {
            const float y = engine::Lerp(from, to, float(row) / float(rows)),
                        next = engine::Lerp(from, to, float(row + 1) / float(rows));
            for (int i = 0; i < kColumns; ++i) {
                const float left = float(i) / kColumns * 2 - 1, right = float(i + 1) / kColumns * 2 - 1;
                pieces.push_back({corner(left, y), corner(left, next), corner(right, next), corner(right, y)});
            }
        }
        frame.ground.Draw().Draw(Strip(number, Priority::Now), pieces);
    }
    // The player can move the land quickly, so strips are painted before they come into view. IsReady() marks them as
    // used, so that they aren't unloaded. In a chapter, these are the strips below the screen; those beyond the horizon
    // can be late, as they come out of the haze. In the town, a single drag leads from one end to the other. So all
    // strips beyond the horizon are painted there, and those that the player has seen are kept.
    constexpr int kNeighbours = 2;
    const bool is_town = !ways.empty();
    for (int i = 0; i < int(strips_.size()); ++i) {
        const bool is_near = i >= first - kNeighbours && i <= last + kNeighbours;
        if (is_town ? i > last || strips_[size_t(i)] : is_near && i < first)
            Strip(i, Priority::Later).Content()->IsReady();
        else if (!is_town && !is_near)
            strips_[size_t(i)] = {};
    }
}

void Land::DrawScum(const Frame& frame) const {
    if (water.empty()) return;
    constexpr int kEvery = 2;
    const engine::Color color = engine::MaterialValues::Shared(water).GetColor("_ScumColor", {0, 0, 0, 0});
    if (color.a < 0.01f) return;
    static const Sprite patch = Sprite::Parse("painted:glow");
    auto spot = std::ranges::lower_bound(glints_, frame.At(1500), std::greater(), &Vec3::y);
    for (; spot != glints_.end() && spot->y > frame.At(kNear); ++spot)
        if (int(spot->z * 100) % kEvery == 0)
            frame.ground.Flat(patch, InWorld({spot->x + 10 * std::sin(frame.time * 0.2f + spot->z), spot->y}),
                              120 + 6 * spot->z, Paint(color));
}

void Land::DrawGlints(const Frame& frame) const {
    static const Sprite glow = Sprite::Parse("painted:glow");
    auto glint = std::ranges::lower_bound(glints_, frame.At(1500), std::greater(), &Vec3::y);
    for (; glint != glints_.end() && glint->y > frame.At(kNear); ++glint) {
        const float wave = std::sin(frame.time * 1.1f + glint->z * 5), shine = wave * wave * wave * wave * wave;
        if (shine < 0.04f) continue;
        const MapLens::Spot spot =
            frame.lens.See(InWorld({glint->x + 14 * std::sin(frame.time * 0.5f + glint->z), glint->y}));
        frame.ground.Box(glow, spot.at, Vec2{62, 7} * spot.scale, Paint(colors.glint.WithAlpha(shine * 0.75f), true));
    }
}

void Land::DrawProp(const Frame& frame, const Prop& prop) const {
    const Plant& plant = plants[prop.plant];
    if (plant.drift > 0) return DrawFloating(frame, prop);
    const Sprite& picture = plant.pictures[prop.picture];
    const float wind = plant.sway * (0.05f * std::sin(frame.time * 1.3f + prop.at.x / 130 + prop.at.y / 170) +
                                     0.02f * std::sin(frame.time * 3.1f + prop.at.x));
    const engine::Color tone = engine::Color(prop.bright, prop.bright, prop.bright) * colors.tint;
    const Vec3 place = InWorld(prop.at);
    frame.ground.Stand(picture, place, prop.height, Paint(tone), {.up = -prop.height * 0.02f, .lean = wind});
    if (plant.lamp <= 0) return;
    static const Sprite glow = Sprite::Parse("painted:glow");
    const float flicker = 0.9f + 0.1f * engine::SmoothNoise(frame.time * 5, prop.at.y, 3), size = 240 * flicker;
    frame.ground.Stand(glow, place + Vec3(0.5f, 0, 0), size, Paint(colors.lamp.WithAlpha(0.6f), true),
                       {.up = prop.height * plant.lamp - size / 2});
}

// Draws a thing that floats on the water, and its reflection.
void Land::DrawFloating(const Frame& frame, const Prop& prop) const {
    static const Sprite glow = Sprite::Parse("painted:glow"), wave = Sprite::Parse("painted:wave");
    const Plant& plant = plants[prop.plant];
    const Sprite& picture = plant.pictures[prop.picture];
    const float own = prop.at.x * 0.37f + prop.at.y * 0.11f, slow = frame.time * 0.16f + own;
    const Vec3 place =
        InWorld(prop.at + Vec2{plant.drift * std::sin(slow), plant.drift * 0.3f * std::sin(slow * 1.4f + own)});
    const float bob = 3 * std::sin(frame.time * 1.4f + own), way = std::cos(slow) > 0 ? -1.0f : 1.0f;
    if (plant.lamp > 0) {
        const float flicker = 0.85f + 0.15f * engine::SmoothNoise(frame.time * 4, own, 8);
        const auto shine = [&](float size, float up, float alpha, Vec2 stretch) {
            frame.ground.Stand(glow, place, size, Paint(colors.lamp.WithAlpha(alpha * flicker), true),
                               {.up = up, .stretch = stretch});
        };
        shine(prop.height * 4.6f, -prop.height * 3.1f, 0.42f, {0.33f, 1});
        frame.ground.Flat(glow, place, 260, Paint(colors.lamp.WithAlpha(0.5f * flicker), true));
        frame.ground.Stand(picture, place, prop.height, {}, {.up = bob, .lean = 0.03f * std::sin(frame.time + own)});
        shine(prop.height * 2.4f, -prop.height * 0.6f + bob, 0.5f, {1, 1});
        return;
    }
    frame.ground.Flat(wave, place, prop.height * (1.8f + 0.14f * std::sin(frame.time * 2 + own)),
                      Paint(colors.glint.WithAlpha(0.3f), true));
    frame.ground.Stand(picture, place, prop.height, Paint(colors.tint.WithAlpha(0.25f)),
                       {.up = prop.height * 0.1f, .stretch = {way, -0.8f}});
    frame.ground.Stand(picture, place, prop.height, Paint(colors.tint),
                       {.up = bob - prop.height * 0.06f, .stretch = {way, 1}});
}

void Land::DrawMist(const Frame& frame, int row) const {
    static const std::array<Sprite, 3> banks{Sprite::Parse("painted:mist,0"), Sprite::Parse("painted:mist,1"),
                                             Sprite::Parse("painted:mist,2")};
    const float y = float(row) * kMistRow, thick = Ease(mist_from_, mist_from_ + kMistGrows, y);
    if (thick <= 0.01f || frame.Depth(y) > 1900) return;
    constexpr float kWidth = 470;
    const float middle = InLand(frame.lens.Ground(0, frame.Depth(y))).x;
    const float time = shown_[size_t(std::abs(row) % 2)];  // mist is slow, so each step only moves every other row
    for (int i = int(std::floor((middle - 1000) / kWidth)); i <= int(std::ceil((middle + 1000) / kWidth)); ++i) {
        const float own = float(row * 3 + i);
        const float x = float(i) * kWidth + (row % 2 ? kWidth / 2 : 0) + 60 * std::sin(time * 0.13f + own);
        frame.ground.Stand(banks[size_t((row + i + 3000) % 3)], InWorld({x, y}), mist_height,
                           Paint(colors.fog.WithAlpha(thick * 0.9f)), {.up = -70 + 10 * std::sin(time * 0.3f + own)});
    }
}

}  // namespace game
