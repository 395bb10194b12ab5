/*
 * Checks the short forms in which curves, gradients, sprites and sounds may be written in asset
 * files, and that curves and gradients survive being turned into JSON and back.
 */
#include "engine/scene/fields.h"

#include "engine/data/formats.h"
#include "scene_test.h"

using namespace engine;

namespace {

struct Fields {
    Curve height;
    Curve plain;
    ColorGradient glow, timed;
    Sprite icon;
    std::shared_ptr<SoundClip> sound;
    DESCRIBE(Fields, fields(height, plain, glow, timed, icon, sound))
};

}  // namespace

TEST(FieldsTest, CurvesGradientsAndSpritesHaveShortForms) {
    LogCapture log;
    const auto fields = FromAsset<Fields>(R"({
        "height": [[0, 0], [2, 4], [3, 0, 0, 0]], "plain": 5, "icon": "circle:#ffffff", "sound": "no such sound",
        "glow": ["#ff0000", "#0000ff00"], "timed": [[0, "#ff0000"], [0.25, "#00ff00"], [1, "#0000ff"]]
    })",
                                          "test.json");
    ASSERT_TRUE(fields);
    // Keys with only a time and a value are joined by a straight line. From (0, 0) to (2, 4) it
    // rises by 2 per unit: 1 at 0.5 and 3 at 1.5.
    EXPECT_FLOAT_EQ(fields->height.At(0.5f), 1);
    EXPECT_FLOAT_EQ(fields->height.At(1.5f), 3);
    EXPECT_EQ(fields->plain.At(7), 5);
    // Halfway between opaque red and transparent blue, alpha is mixed like the colours.
    EXPECT_EQ(fields->glow.At(0.5f), Color(0.5f, 0, 0.5f, 0.5f));
    EXPECT_EQ(fields->timed.At(0.25f), Color(0, 1, 0));
    EXPECT_TRUE(fields->icon);
    // A missing sound doesn't make the whole asset fail; the message names the file and the field.
    EXPECT_TRUE(log.Has("test.json: sound: there is no sound 'no such sound'"));

    const auto again = FromJson<Fields>(ToJson(*fields));
    EXPECT_EQ(again->height, fields->height);
    EXPECT_EQ(again->timed, fields->timed);
}
