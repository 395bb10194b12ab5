#pragma once
// The land of a chapter or of the town: sky, ground, water, plants and mist, as seen through MapLens. It is generated
// from the paths and nodes of the scene, a few colours, and a list of what grows there, and always comes out the same.
//
// What the player hasn't reached yet lies in the mist, which begins beyond the last node that is lit (see
// map_section_reveal_controller.h).

#include <array>

#include "engine/view/renderer.h"
#include "map/land/ground_painter.h"
#include "map/land/ground_picture.h"
#include "map/land/planting.h"

namespace game {

class Node;

class Land final : public engine::Renderer {
public:
    // ---- Set in the scene ----
    int seed = 1;
    LandForm form;
    LandColors colors;
    std::vector<Plant> plants;
    engine::Sprite sky;
    float mist_height = 300;
    std::vector<std::vector<engine::Vec2>> ways;  // for a land without nodes, as in the town: its ways, in land units
    bool is_open = false;                         // there is no mist
    std::string water;                            // material of the scum on the water; empty: clear water

    static const Land* Now() { return now_; }  // null if no land is loaded
    // Returns how visible something is at a place, from 0 to 1: less in the mist, and not at all beyond the horizon.
    static float VisibilityAt(engine::Vec3 place);
    bool IsWater(engine::Vec3 place) const { return plan_ && plan_->HeightAt(InLand(place)) < -0.07f; }
    static engine::Vec2 InLand(engine::Vec3 place) { return engine::Vec2{place.x, place.z} * MapLens::kLandUnits; }

    void Draw(engine::Painter& painter, const DrawContext& context) const override;
    void OnStart() override;
    void LateUpdate() override;
    void OnDestroy() override;

    DESCRIBE(Land, base(Renderer), fields(seed, form, colors, plants, sky, mist_height, ways, is_open, water))

private:
    struct Frame;
    void LayOut();
    void Blow();
    float MistStart() const;
    const engine::Sprite& Strip(int number, engine::PaintQueue::Priority priority) const;
    void DrawSky(const Frame& frame) const;
    void DrawGround(const Frame& frame) const;
    void DrawScum(const Frame& frame) const;
    void DrawGlints(const Frame& frame) const;
    void DrawProp(const Frame& frame, const Prop& prop) const;
    void DrawFloating(const Frame& frame, const Prop& prop) const;
    void DrawMist(const Frame& frame, int row) const;
    void DrawHaze(const Frame& frame, float from, float to, float below, float above) const;

    std::shared_ptr<const LandPlan> plan_;
    std::vector<Prop> props_;
    std::vector<engine::Vec3> glints_;      // z: phase of the glint
    std::vector<engine::Ref<Node>> nodes_;  // on the main path, in order
    mutable std::vector<engine::Sprite> strips_;
    uint32_t ground_ = 0;   // hash of everything that the strips show
    double time_ = 0;       // clock for plants, water, lamps and mist
    float breeze_ = 1;      // 0: time_ stands still; 1: it has its full speed
    float since_step_ = 0;  // seconds
    int step_ = 0;
    std::array<float, 2> shown_{};  // time_ at the last even step, and at the last odd one
    float mist_from_ = 0;
    bool is_misty_ = false;  // mist_from_ has been set, and only changes gradually from then on

    static inline engine::Ref<Land> now_;
};

}  // namespace game
