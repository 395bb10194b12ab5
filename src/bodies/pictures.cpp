// Still pictures of creatures and people:
//
//   painted:tile,tindersnap                  the whole creature
//   painted:body,tindersnap+1,Fierce         the same, larger, with a grade and a face
//   painted:bust,tindersnap                  its head
//   painted:face,keeper_jade                 its head, cut out as a disc
//   painted:speaker,keeper_jade,Glad         as in a conversation

#include "bodies/figure.h"

namespace bodies {
namespace {

// Fills the picture with the light behind a creature of a higher grade.
void PaintLight(engine::Painting& p, const Body& body) {
    if (body.Grade() == 0) return;
    const Rect area = body.Area(Body::Of::Light);
    const float scale = std::min(float(p.Width()) / area.width, float(p.Height()) / area.height);
    const Vec2 corner = (Vec2{float(p.Width()), float(p.Height())} - area.Size() * scale) / 2;
    p.Put(body.PaintWhole(scale, Face::Calm, Body::Of::Light), engine::Affine::Moved(corner));
}

void PaintPart(engine::Painting& p, std::string_view which, Rect (*choose)(const Body&, float)) {
    const size_t comma = which.find(',');
    const std::string_view name = which.substr(0, comma);
    const Recipe recipe = FindCreature(name.substr(0, name.find('+')));
    if (!recipe) return;
    const Face face =
        comma == std::string_view::npos ? Face::Calm : engine::ParseEnum(which.substr(comma + 1), Face::Calm);
    Body body(GradeIn(name));
    recipe(body);
    PaintLight(p, body);
    const Rect area = body.Area(), part = choose(body, float(p.Width()) / float(p.Height()));
    const float scale = std::min(float(p.Width()) / part.width, float(p.Height()) / part.height);
    const Vec2 middle{float(p.Width()) / 2, float(p.Height()) / 2};
    const Vec2 corner = middle - (part.Center() - Vec2{area.x, area.y}) * scale;
    p.Put(body.PaintWhole(scale, face), engine::Affine::Moved({std::round(corner.x), std::round(corner.y)}));
}

void PaintBody(engine::Painting& p, std::string_view which) {
    PaintPart(p, which, [](const Body& body, float) { return body.Area(); });
}
Rect Both(const Rect& a, const Rect& b) {
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.x + a.width, b.x + b.width) - x, std::max(a.y + a.height, b.y + b.height) - y};
}
// Returns a square around the head and the eyes, which may be on stalks above it. A creature without a part "Head" is
// all head: its "Body" counts.
Rect AroundHead(const Body& body, float room, float low) {
    const int head = body.Find("Head") >= 0 ? body.Find("Head") : std::max(body.Find("Body"), 0);
    const Rect& face = body.Parts()[size_t(head)].area;
    const int eyes = body.Find("Eyes");
    const Rect around = eyes < 0 ? face : Both(face, body.Parts()[size_t(eyes)].area);
    const float side = std::max(around.width, around.height) * room;
    return {around.Center().x - side / 2, around.Center().y - side * low, side, side};
}
void PaintHead(engine::Painting& p, std::string_view which) {
    PaintPart(p, which, [](const Body& body, float) { return AroundHead(body, 1.05f, 0.44f); });
}
void PaintFace(engine::Painting& p, std::string_view which) {
    engine::Painting whole(p.Width(), p.Height());
    PaintPart(whole, which, [](const Body& body, float) { return AroundHead(body, 1.2f, 0.53f); });
    const float radius = float(p.Width()) / 2;
    p.FillAll([&](Vec2 at) {
        Color color = whole.At(int(at.x), int(at.y));
        color.a *= engine::Clamp01(radius - engine::Length(at - Vec2{radius, radius}));
        return color;
    });
}
void PaintSpeaker(engine::Painting& p, std::string_view which) {
    PaintPart(p, which, [](const Body& body, float aspect) { return body.UpperHalf(aspect); });
}
uint32_t HashOfWords(std::string_view which) {
    return FindCreature(which.substr(0, which.find_first_of("+,"))).content_hash;
}
PAINTED({"body", 640, 640, PaintBody, 0, HashOfWords}, {"tile", 320, 320, PaintBody, 0, HashOfWords},
        {"bust", 320, 320, PaintHead, 0, HashOfWords}, {"face", 320, 320, PaintFace, 0, HashOfWords},
        {"speaker", 720, 780, PaintSpeaker, 0, HashOfWords})

}  // namespace
}  // namespace bodies
