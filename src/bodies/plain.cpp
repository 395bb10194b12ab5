/*
 * Turns a text such as "fur #c89058, ears pointed, tail bushy" into a recipe for an upright
 * creature with two arms and two legs. PlainBody() checks the words against a table and stores
 * them as wishes; the filled Plain then becomes the recipe itself and draws when it is called with
 * a Body. Drawing calls name no part: they belong to the part begun last, so the order of the
 * calls decides both where a shape goes and what it covers. Parts on the far side therefore come
 * before the body, and the near arm comes last.
 */
#include "bodies/plain.h"

#include <map>
#include <optional>
#include <sstream>

#include "engine/base/contains.h"
#include "engine/base/disk_cache.h"
#include "engine/base/text.h"

namespace bodies {
namespace {

// What the text asks of one feature. Without a colour, the place that draws the feature uses its
// own default.
struct Wish {
    std::string kind;
    std::optional<Color> color;
};

// The features, each with the kinds it can have. An empty list means that the feature takes just a
// colour, so "fur" is accepted and "fur long" is refused. With a filled list a kind is required,
// so "ears" alone is refused.
const std::map<std::string, std::vector<std::string>, std::less<>> kKnown = {
    {"fur", {}},
    {"skin", {}},
    {"scales", {}},
    {"feathers", {}},
    {"belly", {}},
    {"socks", {}},
    {"spots", {}},
    {"eyes", {}},
    {"horns", {}},
    {"wings", {}},
    {"spikes", {}},
    {"whiskers", {}},
    {"glow", {}},
    {"ears", {"pointed", "round", "long", "floppy"}},
    {"tail", {"bushy", "long", "short"}},
    {"nose", {"dog", "beak", "snout"}},
};

class Plain {
public:
    // The presence of a key counts, even if its wish is empty: "wings" alone gives wings in the
    // default colour. The transparent comparison allows lookups by string_view.
    std::map<std::string, Wish, std::less<>> wishes;

    // Changes nothing in the wishes, so one recipe can draw many bodies, such as one for each
    // grade.
    void operator()(Body& b) const {
        const Cloth coat = Coat();
        // Without a wish for socks, paws, hands and the tip of the tail take the colour of the
        // coat and so don't stand out. The belly is painted in any case, by default 60% of the way
        // from the coat to white.
        const Color own = coat.color, socks = ColorOf("socks", own), belly = ColorOf("belly", Lerp(own, kWhite, 0.6f));
        const auto paw = [&](Vec2 at, float size) {
            b.Stuff(Ball(at, 46 * size, 24 * size),
                    {.color = socks, .hair = coat.hair * 0.6f, .thick = 6, .gloss = coat.gloss});
        };
        b.Aura(ColorOf("glow", Lerp(own, kWhite, 0.3f)));
        // Wings and tail come before the legs and the body, which cover the places where they are
        // attached.
        if (Has("wings")) Wings(b);
        Tail(b, coat, socks);

        b.Part("FarLeg", {.on = "Body", .at = {-42, 95}});
        b.Stuff(Tube({{-42, 105, 36}, {-48, 60, 30}, {-54, 30, 27}}), coat);
        paw({-70, 22}, 0.95f);
        b.Part("FarArm", {.on = "Body", .at = {-62, 252}});
        b.Stuff(Tube({{-58, 250, 22}, {-96, 214, 23}, {-112, 172, 25}}), coat);
        b.Tone({-116, 160}, 48, 52, socks, 1);
        b.Part("Body", {.at = {0, 70}});
        // Drawn before the coat of the same part, so that the coat hides the roots of the spikes.
        if (Has("spikes")) Spikes(b, {{84, 250}, {108, 200}, {112, 150}}, 0);
        b.Stuff(Around({{-6, 312},
                        {58, 284},
                        {96, 205},
                        {100, 120},
                        {46, 62},
                        {-48, 62},
                        {-102, 118},
                        {-94, 208},
                        {-62, 284}}),
                coat);
        b.Mark(Around({{-60, 300}, {14, 290}, {26, 200}, {-6, 96}, {-58, 88}, {-92, 150}, {-86, 230}}), belly, 6);
        if (Has("spots"))
            for (const Vec2 at : {Vec2{66, 230}, {84, 170}, {56, 116}})
                b.Mark(Ball(at, 17, 15), ColorOf("spots", kDark), 3);
        b.Part("Leg", {.on = "Body", .at = {50, 95}});
        b.Stuff(Tube({{50, 108, 46}, {58, 62, 36}, {46, 32, 30}}), coat);
        paw({28, 24}, 1.08f);
        Scarf(b);

        // The ears hang on the head but are begun before it, so that it covers their lower ends. A
        // part may name a parent that is begun later, as the far limbs do with the body.
        Ears(b, coat);
        b.Part("Head", {.on = "Body", .at = {0, 300}});
        if (Has("spikes")) Spikes(b, {{20, 524}, {84, 506}, {132, 460}, {158, 400}}, 1);
        if (Has("horns"))
            for (const float side : {-1.0f, 1.0f})
                b.Stuff(Tube({{-10 + side * 66, 486, 24}, {-10 + side * 106, 548, 18}, {-10 + side * 96, 604, 6}}),
                        {.color = ColorOf("horns", Rgb(0xffeccc)), .gloss = 0.5f});
        b.Stuff(Around({{-10, 528},
                        {92, 510},
                        {156, 440},
                        {160, 360},
                        {98, 288},
                        {-10, 272},
                        {-112, 288},
                        {-170, 360},
                        {-166, 440},
                        {-106, 510}}),
                coat);
        b.Tone({100, 344}, 48, 30, Rgb(0xff8f78), 0.6f);
        b.Tone({-158, 346}, 30, 24, Rgb(0xff8f78), 0.5f);
        if (Has("spots"))
            for (const Vec2 at : {Vec2{84, 476}, {120, 430}, {40, 500}})
                b.Mark(Ball(at, 15, 13), ColorOf("spots", kDark), 3);
        // Has to run while "Head" is the current part, because the whiskers and the noses other
        // than the beak are drawn into it. It also decides where the mouth goes.
        const Vec2 mouth = Nose(b, coat, belly);
        b.Eyes({.far = {-122, 412},
                .near = {26, 416},
                .radius = 45,
                .iris = ColorOf("eyes", Rgb(0xa8642a)),
                .lid = Lerp(own, kWhite, 0.15f)});
        // A beak brings its own open and closed shapes, and Nose() returns no usable place for it.
        if (KindOf("nose") != "beak") b.Mouth({.at = mouth, .width = 58, .smile = 14, .open = 40, .turned = 3});

        b.Part("Arm", {.on = "Body", .at = {62, 258}});
        b.Stuff(Tube({{60, 256, 26}, {96, 204, 26}, {90, 146, 29}}), coat);
        b.Tone({88, 134}, 54, 62, socks, 1);
        b.Slash(ColorOf("glow", kWhite));
    }

private:
    static constexpr Color kWhite{1, 1, 1}, kDark{0.25f, 0.13f, 0.2f};

    bool Has(std::string_view feature) const { return wishes.contains(feature); }
    // Empty if the feature is absent or has no kinds.
    std::string KindOf(std::string_view feature) const { return Has(feature) ? wishes.find(feature)->second.kind : ""; }
    // Falls back both when the feature is absent and when it was named without a colour.
    Color ColorOf(std::string_view feature, Color fallback) const {
        return Has(feature) ? wishes.find(feature)->second.color.value_or(fallback) : fallback;
    }

    // If the text names more than one covering, the first in this order wins: "fur #ff0000,
    // scales" gives scales in the usual colour, and the red is ignored. Fur is also the choice
    // when none is named.
    Cloth Coat() const {
        const Color usual = Rgb(0xc89058);
        if (Has("skin")) return {.color = ColorOf("skin", usual), .gloss = 0.5f, .mottled = 0.2f};
        if (Has("scales"))
            return {
                .color = ColorOf("scales", usual), .hair = 16, .thick = 17, .blunt = 4, .wild = 0.1f, .gloss = 0.4f};
        if (Has("feathers")) return {.color = ColorOf("feathers", usual), .hair = 26, .thick = 14, .blunt = 4};
        return {.color = ColorOf("fur", usual), .hair = 24, .thick = 6};
    }

    void Tail(Body& b, const Cloth& coat, Color tip) const {
        const std::string kind = KindOf("tail");
        if (kind.empty()) return;
        const bool is_short = kind == "short";
        b.Part("Tail", {.on = "Body",
                        .at = {60, 110},
                        .soft = is_short ? 0.3f : 1.0f,
                        .end = is_short ? Vec2{140, 150} : Vec2{196, 300}});
        // A short tail is a mere ball and ends here, without the coloured tip.
        if (is_short) return b.Stuff(Ball({122, 134}, 38, 34), coat);
        // Thins the middle of a long tail but not its two ends: the widest point goes from 56 to
        // about 20, while the root stays at 20 and the tip at 12.
        const float thick = kind == "bushy" ? 1.0f : 0.36f;
        b.Stuff(Tube({{50, 105, 20},
                      {135, 78, 40 * thick},
                      {206, 128, 56 * thick},
                      {226, 215, 54 * thick},
                      {204, 290, 36 * thick},
                      {184, 335, 12}}),
                coat);
        b.Tone({190, 330}, 80, 90, tip, 1);
    }

    void Ears(Body& b, const Cloth& coat) const {
        const std::string kind = KindOf("ears");
        if (kind.empty()) return;
        const Color inner = Lerp(coat.color, Rgb(0xff8a8a), 0.5f);
        for (const bool far : {true, false}) {
            const float side = far ? -1.0f : 1.0f, x = far ? -84.0f : 84.0f;
            // Mirrors the ear: a positive `right` points away from the head on both sides. p(34,
            // 606) is x = 118 for the near ear and x = -118 for the far one.
            const auto p = [&](float right, float y) { return Vec2{x + side * right, y}; };
            const float high = kind == "long" ? 690.0f : 606.0f;
            const bool hangs = kind == "floppy";
            b.Part(far ? "FarEar" : "Ear", {.on = "Head",
                                            .at = p(0, 476),
                                            .soft = kind == "long" || hangs ? 0.7f : 0.4f,
                                            .end = hangs ? p(96, 380) : p(34, high)});
            if (kind == "round") {
                b.Stuff(Ball(p(28, 520), 56, 56), coat);
                b.Mark(Ball(p(24, 516), 32, 33), inner, 4);
            } else if (kind == "pointed") {
                b.Stuff(Around({p(-70, 490), p(44, high), p(44, high), p(70, 440), p(0, 430)}), coat, 0.7f);
                b.Mark(Around({p(-34, 496), p(36, high - 36), p(36, high - 36), p(46, 464)}), inner, 3);
            } else if (hangs) {
                b.Stuff(Tube({{p(-10, 506).x, 506, 26},
                              {p(60, 500).x, 500, 36},
                              {p(96, 430).x, 430, 42},
                              {p(90, 372).x, 372, 30}}),
                        coat);
            } else {
                // Only "long" gets here, since PlainBody() accepts no kinds but the four in the
                // table. `high` is therefore 690.
                b.Stuff(Tube({{p(-14, 480).x, 480, 32}, {p(10, 580).x, 580, 38}, {p(32, high - 20).x, high - 20, 20}}),
                        coat);
                b.Mark(Tube({{p(-8, 500).x, 500, 12}, {p(10, 580).x, 580, 18}, {p(28, high - 40).x, high - 40, 8}}),
                       inner, 3);
            }
        }
    }

    // Paints the nose and the whiskers, and returns where the mouth belongs. A beak needs no mouth.
    Vec2 Nose(Body& b, const Cloth& coat, Color belly) const {
        const std::string kind = KindOf("nose");
        if (Has("whiskers"))
            for (const float side : {-1.0f, 1.0f})
                for (const float y : {352.0f, 334.0f})
                    b.Line({{-70 + side * 50, y, 2}, {-70 + side * 150, y + (y > 340 ? 16.0f : -8.0f), 1}},
                           ColorOf("whiskers", kWhite));
        if (kind == "beak") {
            const Cloth horn{.color = Rgb(0xffa03a), .gloss = 0.5f};
            // "Beak" and "Song" share one place and divide the faces between them: closed for Calm
            // and Asleep, open for the others. The second mask is the complement of the first, so
            // a face never shows both or neither.
            b.Part("Beak", {.on = "Head", .at = {-74, 366}, .faces = In(Face::Calm) | In(Face::Asleep), .shades = 0});
            b.Stuff(Around({{-78, 404}, {-30, 380}, {-56, 346}, {-132, 348}, {-132, 348}, {-112, 386}}), horn);
            b.Part("Song",
                   {.on = "Head", .at = {-74, 366}, .faces = ~(In(Face::Calm) | In(Face::Asleep)), .shades = 0});
            b.Stuff(Around({{-74, 366}, {-30, 364}, {-50, 306}, {-96, 292}, {-120, 318}}), horn);
            // The inside of the mouth goes over the lower half, and the upper half then covers its
            // top edge.
            b.Draw(Around({{-74, 380}, {-38, 370}, {-56, 322}, {-92, 308}, {-112, 334}}), Rgb(0x4a0f26), Rgb(0x9a2440));
            b.Stuff(Around({{-78, 416}, {-26, 382}, {-74, 370}, {-136, 384}, {-136, 384}, {-112, 408}}), horn);
            return {};
        }
        if (kind == "snout") {
            const Color pink = Lerp(coat.color, Rgb(0xff9a90), 0.6f);
            b.Stuff(Ball({-78, 358}, 52, 38), {.color = pink, .gloss = 0.4f});
            for (const float x : {-98.0f, -66.0f}) b.Draw(Ball({x, 358}, 8, 12), Lerp(pink, kDark, 0.7f));
            // Lower than for the other noses, because the snout reaches down to y = 358 - 38 = 320
            // and would lie behind a mouth at 328.
            return {-70, 304};
        }
        if (kind == "dog")
            b.Stuff(Ball({-62, 334}, 62, 40, 4),
                    {.color = belly, .hair = coat.hair * 0.5f, .thick = 6, .comb = {0, -0.4f}});
        // Reached for "dog" and when no nose was asked for, which gives a smaller one without the
        // muzzle.
        b.Stuff(
            Ball({-80, kind == "dog" ? 362.0f : 366.0f}, kind == "dog" ? 22.0f : 15.0f, kind == "dog" ? 16.0f : 11.0f),
            {.color = kDark, .gloss = 1});
        return {-70, 328};
    }

    void Wings(Body& b) const {
        const Cloth wing{
            .color = ColorOf("wings", Rgb(0xfff2e0)), .hair = 20, .thick = 16, .blunt = 4, .comb = {1, -0.4f}};
        b.Part("FarWing", {.on = "Body", .at = {-40, 240}, .soft = 0.4f, .end = {-230, 350}});
        b.Stuff(Around({{-30, 220}, {-110, 330}, {-250, 400}, {-250, 400}, {-226, 290}, {-130, 190}}), wing, 0.6f);
        b.Part("Wing", {.on = "Body", .at = {60, 240}, .soft = 0.4f, .end = {280, 350}});
        b.Stuff(Around({{40, 210}, {130, 340}, {306, 410}, {306, 410}, {286, 290}, {170, 180}}), wing, 0.6f);
    }

    // Draws a spike at each point, directed away from the middle of the head or, with 0, of the
    // trunk. For (112, 150) on the trunk, `out` is about (0.94, -0.34) and the tip lies near (170,
    // 129). The base is 48 wide and reaches 30 inwards, under the coat that is drawn next. A point
    // must not equal the middle, as it would have no direction.
    void Spikes(Body& b, const std::vector<Vec2>& on, int from_head) const {
        const Vec2 middle = from_head ? Vec2{0, 400} : Vec2{0, 190};
        for (const Vec2 at : on) {
            const Vec2 out = Normalized(at - middle), side = Vec2{-out.y, out.x} * 24;
            const Vec2 tip = at + out * 62;
            b.Stuff(Around({at + side, tip, tip, at - side, at - out * 30}),
                    {.color = ColorOf("spikes", Rgb(0xffd27a)), .gloss = 0.5f});
        }
    }

    // Doesn't depend on the wishes. The parts are added at each grade, but marked as grade 1, so
    // LimbsOf() has no pictures of them below that.
    static void Scarf(Body& b) {
        const Cloth wool{.color = Rgb(0x3f7fe0), .hair = 9, .thick = 7, .blunt = 2};
        b.Part("ScarfEnd", {.on = "Body", .at = {50, 268}, .soft = 0.8f, .end = {136, 170}, .grade = 1});
        b.Stuff(Tube({{50, 268, 18}, {100, 236, 20}, {140, 168, 24}}), wool);
        b.Part("Scarf", {.on = "Body", .at = {0, 280}, .grade = 1});
        b.Stuff(Tube({{-78, 286, 22}, {-20, 264, 27}, {48, 268, 26}, {84, 292, 20}}), wool);
    }
};

}  // namespace

// Returns an empty recipe if a word isn't understood, and stores that word in `fault` unless it is
// null. A text without features also gives an empty recipe, but leaves `fault` untouched. Words
// are case-sensitive, and empty entries between commas are skipped.
Recipe PlainBody(std::string_view text, std::string* fault) {
    Plain plain;
    const auto wrong = [&](const std::string& word) {
        if (fault) *fault = word;
        return Recipe();
    };
    std::istringstream parts{std::string(text)};
    for (std::string part; std::getline(parts, part, ',');) {
        std::istringstream words(part);
        std::string feature;
        if (!(words >> feature)) continue;
        const auto known = kKnown.find(feature);
        if (known == kKnown.end()) return wrong(feature);
        // A feature named twice shares one wish, so "ears long, ears #ff0000" gives long red ears.
        // Of two colours or two kinds, the later one stays.
        Wish& wish = plain.wishes[feature];
        for (std::string word; words >> word;) {
            // Demands exactly six hexadecimal digits before std::stoul() sees them, since it
            // throws if it can't read a number. "#12345" fails here and is then refused as an
            // unknown kind.
            if (word.starts_with('#') && word.size() == 7 &&
                word.find_first_not_of("0123456789abcdefABCDEF", 1) == std::string::npos)
                wish.color = Rgb(uint32_t(std::stoul(word.substr(1), nullptr, 16)));
            else if (engine::Contains(known->second, word))
                wish.kind = word;
            else
                return wrong(word);
        }
        if (wish.kind.empty() && !known->second.empty()) return wrong(feature);
    }
    if (plain.wishes.empty()) return {};
    // The recipe holds its own copy of the wishes, so it can outlive this call.
    Recipe recipe(plain);
    // Taken from the raw text: a different space changes the hash, and with it the key of the
    // cached pictures, even if the creature looks the same.
    recipe.content_hash = uint32_t(engine::HashOf(text));
    return recipe;
}

}  // namespace bodies
