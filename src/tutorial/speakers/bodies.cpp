// Those who speak and have a body, from the chest up: "painted:speaker,keeper_jade,Hurt".

#include "bodies/figure.h"

namespace game {
namespace {

void PaintSpeaker(engine::Painting& p, std::string_view which) {
    const size_t comma = which.find(',');
    const bodies::Recipe recipe = bodies::FindCreature(which.substr(0, comma));
    if (!recipe) return;
    const auto face = comma == std::string_view::npos ? bodies::Face::Calm
                                                      : engine::ParseEnum(which.substr(comma + 1), bodies::Face::Calm);
    bodies::Body body;
    recipe(body);
    // So far down as belongs to a bust, and all that he holds. His head is in the middle, if there is room for that.
    const auto& waist = body.Parts()[size_t(body.Find("Body"))];
    const auto& head = body.Parts()[size_t(body.Find("Head"))];
    const engine::Rect area = body.Area(), solid = body.Solid();
    const float low = engine::Lerp(waist.hung.at.y, head.hung.at.y, 0.42f), room = 10;
    const float scale =
        std::min(float(p.Height()) / (area.Top() - low), float(p.Width()) / std::max(solid.width + 2 * room, 560.0f));
    const float wide = float(p.Width()) / scale;
    const float left = std::clamp(head.area.Center().x - wide / 2, solid.Right() + room - wide, solid.x - room);
    p.Put(body.PaintWhole(scale, face), engine::Affine::Moved({std::round((area.x - left) * scale),
                                                               std::round(float(p.Height()) - area.height * scale)}));
}
PAINTED({"speaker", 720, 780, PaintSpeaker})

}  // namespace
}  // namespace game
