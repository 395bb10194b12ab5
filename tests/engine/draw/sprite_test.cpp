/*
 * Checks how sprites are made from their text form, from emoji and from encoded bytes. A valid
 * text gives a sprite whose content holds the shape or the pixels, and an invalid one gives an
 * empty sprite and a logged error. Further tests compare contents to see which sprites share one
 * picture, and look at pixels to see what outline, hue and transparency do.
 */
#include "engine/draw/sprite.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

using namespace engine;

TEST(Sprite, ParsesItsTextForm) {
    const Sprite panel = Sprite::Parse("round:24 #102030..#405060 border:#e8b64a,4 shadow:#00000080,12,6 size:200x80");
    ASSERT_TRUE(panel);
    const Shape& shape = panel.Content()->shape;
    EXPECT_EQ(shape.radius, 24);
    // Channels are hexadecimal bytes divided by 255: 0x10 is 16 and 0x60 is 96.
    EXPECT_EQ(shape.fill.top.r, 16 / 255.0f);
    EXPECT_EQ(shape.fill.bottom.b, 96 / 255.0f);
    EXPECT_EQ(shape.border_width, 4);
    EXPECT_EQ(shape.shadow_blur, 12);
    EXPECT_EQ(shape.shadow_drop, 6);
    EXPECT_EQ(panel.Size(), Vec2(200, 80));

    for (const char* good :
         {"emoji:🔥", "emoji:👩‍🚀 pivot:0.5,0", "emoji:❤️", "circle:#fff", "ring:8 orange glow:#ffd66b",
          "gradient:#000..#fff", "emoji:🐉 hue:90 outline:#000,3", "painted:arrow,left", "painted:tick outline:#fff",
          "round:9 #fff lip:#000,4", "emoji:🔥+▲ #fff border:#000,4"})
        EXPECT_TRUE(Sprite::Parse(good)) << good;
}

TEST(Sprite, AnInvalidTextIsLoggedAndGivesNoSprite) {
    for (const std::string bad :
         {"", "emoji:", "emoji:x", "emoji:x+1", "square:3", "round:x #fff", "round:-1 #fff", "circle:#12",
          "ring:8 #fff size:0x3", "circle:#fff border:", "circle:#fff border:#fff,3,4", "circle:#fff colour:#fff",
          "file:no/such.png", "painted:nothing", "circle:#fff hue:3", "emoji:🐉 lip:#fff",
          "emoji:🐉 outline:#fff,-1"}) {
        LogCapture log;
        EXPECT_FALSE(Sprite::Parse(bad)) << bad;
        // Exactly one error is expected, so a text that fails in one place must not be reported
        // again further up.
        EXPECT_EQ(log.Count(LogLevel::Error), 1) << bad;
        // For a file the message has to name only the path, so the five characters of "file:" are
        // cut off before the search.
        EXPECT_TRUE(log.Has(bad.starts_with("file:") ? bad.substr(5) : bad)) << bad;
    }
}

TEST(Sprite, ABrokenPictureIsLoggedAndGivesNoSprite) {
    LogCapture log;
    const std::byte junk[] = {std::byte{1}, std::byte{2}, std::byte{3}};
    EXPECT_FALSE(Sprite::Decode(junk, "portrait of somebody"));
    EXPECT_TRUE(log.Has("portrait of somebody"));
}

TEST(Sprite, SpritesOfOneEmojiShareItsPicture) {
    const Sprite one = Sprite::Emoji("🐉"), two = Sprite::Parse("emoji:🐉 pivot:0,0");
    // The pivot belongs to the sprite and not to its content, so the picture is shared although
    // the two sprites differ.
    EXPECT_EQ(one.Content(), two.Content());
    EXPECT_NE(one, two);
    EXPECT_EQ(one, Sprite::Emoji("🐉"));
}

TEST(Sprite, AllDigitsGivePicturesOfTheSameHeight) {
    const Sprite one = Sprite::Parse("letters:1 #fff"), two = Sprite::Parse("letters:2 #f00 border:#000,6"),
                 wide = Sprite::Parse("letters:22 #f00 border:#000,6");
    EXPECT_EQ(one.Size().y, Sprite::Parse("letters:7 #fff").Size().y);
    EXPECT_GT(wide.Size().x, two.Size().x * 1.5f);
    // The height doesn't depend on which digits or how many there are, so numbers don't jump while
    // they count.
    EXPECT_EQ(wide.Size().y, two.Size().y);
    // The colour is part of the picture, so the same digit in another colour can't share it.
    EXPECT_NE(one.Content(), Sprite::Parse("letters:1 #f00").Content());
}

TEST(Sprite, OutlineAndHueChangeThePicture) {
    const Sprite heart = Sprite::Emoji("❤️"), blue = Sprite::Parse("emoji:❤️ hue:240 outline:#00ff00,6");
    const Bitmap &before = heart.Content()->Pixels(), &after = blue.Content()->Pixels();
    // The outline makes the picture larger by the same amount on both sides. Half of the
    // difference is therefore the offset by which a pixel of the plain heart has moved in the
    // outlined one.
    const int rim = (after.width - before.width) / 2, middle = before.width / 2;
    EXPECT_GE(rim, 6);
    EXPECT_EQ(blue.Size(), Vec2(float(after.width), float(after.height)));
    const Color old_color = before.At(middle, middle), new_color = after.At(middle + rim, middle + rim);
    // The margin of 0.3 asks for a heart that is clearly red before and clearly blue after the
    // change of hue, whatever the exact shades of the font are.
    EXPECT_GT(old_color.r, old_color.b + 0.3f);
    EXPECT_GT(new_color.b, new_color.r + 0.3f);
    int row = 0;  // the first opaque pixel from the top belongs to the outline
    while (after.At(after.width / 2, row).a < 1) ++row;
    EXPECT_EQ(after.At(after.width / 2, row), Color(0, 1, 0));
    EXPECT_EQ(Sprite::Parse("emoji:❤️ hue:240 outline:#00ff00,6").Content(), blue.Content());
}

TEST(Sprite, AlphaIsZeroInTransparentPartsAndOutside) {
    const Sprite fox = Sprite::Emoji("🦊");
    EXPECT_GT(fox.AlphaAt({0.5f, 0.4f}), 0.9f);
    EXPECT_EQ(fox.AlphaAt({0.02f, 0.98f}), 0);
    // Positions are fractions of the size, so 1.5 lies to the right of the picture. It has to give
    // 0 instead of reading beyond the pixels.
    EXPECT_EQ(fox.AlphaAt({1.5f, 0.5f}), 0);
}
