/*
 * Checks the way of a text from markup to pixels. Markup is split into runs with styles, a
 * TextLayout places the characters of these runs in a box, and a Painter draws the placed pieces.
 * Most tests lay out a short text and compare its size, line count or pieces with those of another
 * text, so that they don't depend on exact font metrics. The last one changes the fontconfig setup
 * of the whole process and has to restore it.
 */
#include <fontconfig/fontconfig.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/draw/painter.h"

using namespace engine;

namespace {

// Without a box the text is free in both directions, so lines end only where the text itself
// breaks them.
TextLayout Laid(std::string_view text, const TextStyle& style = {}, Vec2 box = {TextLayout::kFree, TextLayout::kFree}) {
    TextLayout layout;
    layout.Set(text, style, box);
    return layout;
}

// Returns the text of each run, followed by {how its style differs from the default}.
std::string Told(std::string_view text) {
    std::string told;
    for (const TextRun& run : ParseMarkup(text, TextStyle{.size = 40})) {
        // Sprites are told in square brackets, since they have a name instead of text.
        told += run.sprite.empty() ? run.text : "[" + run.sprite + "]";
        std::string marks;
        if (run.style.bold) marks += "b";
        if (run.style.italic) marks += "i";
        if (run.underlined) marks += "u";
        // 40 is the size that the markup was parsed with, so only sizes changed by a tag are told.
        if (run.style.size != 40) marks += std::to_string(int(run.style.size));
        // The cases use only red and yellow, and these differ in their green channel.
        if (run.style.color != Color()) marks += run.style.color.g > 0 ? "yellow" : "red";
        if (run.style.align_x != AlignX::Left) marks += "center";
        if (run.line_height > 0) marks += "/" + std::to_string(int(run.line_height));
        if (!marks.empty()) told += "{" + marks + "}";
    }
    return told;
}

}  // namespace

TEST(Markup, KnownTagsAreAppliedAndOthersAreShown) {
    // A closing tag goes back to the value before its opening tag, also when tags are nested.
    // Sizes can be absolute, relative to the current size (50 and +10 give 60) or a percentage
    // (50% of 40 gives 20). Tags with an unknown name or value remain in the text, but a closing
    // tag without an opening one vanishes.
    const struct {
        const char *text, *told;
    } cases[] = {
        {"plain", "plain"},
        {"a<b>b</b>c", "ab{b}c"},
        {"<b>x<i>y</b>z", "x{b}y{bi}z{i}"},  // b is closed before i, which is never closed
        {"<size=50>x<size=+10>y</size>z</size>w", "x{50}y{60}z{50}w"},
        {"<size=50%>x", "x{20}"},
        {"<color=#ff0000>x<color=yellow>y</color>z", "x{red}y{yellow}z{red}"},
        {"<#ff0000>x</color>y", "x{red}y"},
        {"<align=\"center\"><line-height=30>x", "x{center/30}"},
        {"<sprite=coin> 5 <sprite name=\"egg\"><sprite index=3>", "[coin] 5 [egg][3]"},
        {"<u>x</u></b>", "x{u}"},
        {"1 < 2 > 0 <hello> <color=nocolour> <b", "1 < 2 > 0 <hello> <color=nocolour> <b"},
        {"two\\nlines", "two\nlines"},
        {"two\r\nlines", "two\nlines"},
    };
    for (const auto& c : cases) EXPECT_EQ(Told(c.text), c.told) << c.text;
}

TEST(Markup, VerbatimTextIsShownWithItsTags) {
    // The name holds tags, a backslash followed by n, and a real line break. The first two have to
    // appear as they are, while the line break becomes a space. The bold style around the name
    // still applies to it.
    const std::string name = "<b>Bob\\n</b>\n<size=900>";
    EXPECT_EQ(Told("<b>" + Verbatim(name) + "</b> wins"), "<b>Bob\\n</b> <size=900>{b} wins");
}

TEST(Text, SizeFollowsContentAndStyle) {
    const Vec2 size = Laid("Level").RenderedSize();
    EXPECT_GT(size.x, 60);
    EXPECT_LT(size.x, 140);
    EXPECT_NEAR(Laid("Level", {.size = 80}).RenderedSize().x, size.x * 2, 0.01f);
    EXPECT_NEAR(Laid("Level\nLevel").RenderedSize().y, size.y * 2, 0.01f);
    // The spacing counts for the step to the second line but not for the first: 1 + 1.5 = 2.5
    // heights.
    EXPECT_NEAR(Laid("Level\nLevel", {.line_spacing = 1.5f}).RenderedSize().y, size.y * 2.5f, 0.01f);
    EXPECT_NEAR(Laid("Level  ").RenderedSize().x, size.x, 0.01f) << "trailing spaces have no width";
    EXPECT_GT(Laid("<b>Level</b>").RenderedSize().x, size.x);
    EXPECT_EQ(Laid("").RenderedSize().x, 0);
}

TEST(Text, WrapsAtSpacesAndInsideWordsThatAreTooLong) {
    const float word = Laid("word").RenderedSize().x;
    // Two words and a space fit into the width of 2.5 words, so only the third word moves down.
    EXPECT_EQ(Laid("word word word", {}, {word * 2.5f, 500}).LineCount(), 2);
    EXPECT_EQ(Laid("word word word", {}, {word, 500}).LineCount(), 3);
    // There is no space to break at, so the text, three words wide, is split between letters: 1.6
    // in the first line and the rest in the second.
    EXPECT_EQ(Laid("wordwordword", {}, {word * 1.6f, 500}).LineCount(), 2);
    EXPECT_EQ(Laid("word word word", {.wrap = false}, {word, 500}).LineCount(), 1);
    // At about 40 for a character, three fit into 130, and the six characters can be split without
    // any space.
    EXPECT_EQ(Laid("日本語日本語", {}, {130, 500}).LineCount(), 2);
    const TextLayout layout = Laid("word word word");
    // Asking for the size at a given width wraps the text for that question only, although the
    // layout itself has a single line.
    EXPECT_NEAR(layout.PreferredSize(word).y, layout.PreferredSize().y * 3, 0.01f);
}

// "\u00ad" is a soft hyphen. It shows only where a line ends with it.
TEST(Text, SplitsLongWordsAtSoftHyphens) {
    const std::string long_word = "Lamp\u00adstones";
    const Vec2 whole = Laid("Lampstones").RenderedSize();
    EXPECT_EQ(Laid(long_word).RenderedSize(), whole);
    // The soft hyphen isn't counted, whether or not it shows.
    EXPECT_EQ(Laid(long_word).CharacterCount(), 10);
    const float narrow = Laid("stones").RenderedSize().x;
    const TextLayout parted = Laid(long_word, {}, {narrow, 500});
    EXPECT_EQ(parted.LineCount(), 2);
    EXPECT_EQ(parted.Pieces().size(), 11u) << "ten letters and a hyphen";
    EXPECT_LE(parted.PreferredSize(narrow).x, narrow);
    // The whole word fits into a line of its own. That gives one piece for the "a" and ten for the
    // letters, as spaces have no pieces. A split word would add a hyphen and make it twelve.
    EXPECT_EQ(Laid("a " + long_word, {}, {whole.x, 500}).Pieces().size(), 11u) << "no hyphen in the second line";
}

TEST(Text, ShortTextsDontEndWithASingleWordInALine) {
    // Rebuilds the lines from the placed pieces, with " / " for each line break. Pieces refer to
    // characters by their index in the laid out text, so the texts below must not contain tags,
    // which would shift the indexes.
    const auto lines = [](const std::string& text, const TextStyle& style, float width) {
        const std::u32string characters = ToCharacters(text);
        std::u32string told;
        float y = 0;
        const TextLayout layout = Laid(text, style, {width, 500});
        for (const TextLayout::Piece& piece : layout.Pieces()) {
            // y points up, so a lower piece begins a new line. An empty line has no pieces and
            // leaves no trace here.
            if (!told.empty() && piece.at.y < y) told += U" / ";
            // Spaces have no pieces either. One is put back if the character before this piece is
            // a space and the line hasn't changed.
            if (!told.empty() && piece.at.y == y && characters[size_t(piece.character) - 1] == ' ') told += ' ';
            told += characters[size_t(piece.character)];
            y = piece.at.y;
        }
        return ToUtf8(told);
    };
    const TextStyle left, centred{.align_x = AlignX::Center}, typed{.markup = false};
    // Filling each line as far as possible would leave "map." alone in the last one. The layout
    // moves "the" down as well, except for text without markup, which is simply filled. The room
    // is given as words, so the widths follow from the font.
    const struct {
        TextStyle style;
        const char *text, *room, *told;  // the box is as wide as the words in `room`
    } cases[] = {
        {left, "Defeat 12 creatures on the map.", "Defeat 12 creatures on the", "Defeat 12 creatures on / the map."},
        {typed, "Defeat 12 creatures on the map.", "Defeat 12 creatures on the", "Defeat 12 creatures on the / map."},
        {left, "Use something from your bag in a battle.", "Use something from your",
         "Use something from your / bag in a battle."},
        {left, "just about to fit", "just about to fit", "just about to fit"},
        {left, "The lamp has just about room for itself and a moth", "The lamp has just about",
         "The lamp has just / about room for itself / and a moth"},
        {left, "Its own end\nstays", "Its own end", "Its own end / stays"},
        {left, "Each paragraph:\n\nDefeat 12 creatures on the map.\n\nDefeat 12 creatures on the map.",
         "Defeat 12 creatures on the",
         "Each paragraph: / Defeat 12 creatures on / the map. / Defeat 12 creatures on / the map."},
        {left, "Listen:\n\nAn errand is done. The list can't believe it.", "An errand is done. The list can't",
         "Listen: / An errand is done. / The list can't believe it."},
        {centred, "one two three four five six seven", "one two three four five",
         "one two three / four five six seven"},
        // The line breaks after a sentence. The full stop of a number or an abbreviation doesn't end one.
        {left, "An errand is done. The list can't believe it.", "An errand is done. The list can't",
         "An errand is done. / The list can't believe it."},
        {left, "“Really?” he asked the twelve sheep beside him.", "“Really?” he asked the twelve",
         "“Really?” he asked the twelve / sheep beside him."},
        {left, "On the evening of the 12. December it snowed a bit.", "On the evening of the 12. December",
         "On the evening of the 12. December / it snowed a bit."},
        {left, "Sheep eat nearly anything, z. B. letters from abroad.", "Sheep eat nearly anything, z. B. letters",
         "Sheep eat nearly anything, z. B. letters / from abroad."},
        // A long word is split where the line is full. Scripts without spaces break earlier, for a longer last line.
        {left, "Donaudampfschiff", "Donaudampfschi", "Donaudampfschi / ff"},
        {left, "日本語日本語日", "日本語日本語", "日本語日 / 本語日"},
    };
    // The extra 1 keeps rounding from pushing out the last word that should just fit.
    for (const auto& c : cases) EXPECT_EQ(lines(c.text, c.style, Laid(c.room).RenderedSize().x + 1), c.told) << c.text;
}

TEST(Text, EllipsisCutsTextThatDoesNotFit) {
    const Vec2 word = Laid("word").RenderedSize();
    const TextStyle cut{.ellipsis = true};
    // The two words take a line each, and the box is two lines high, so nothing has to be cut.
    EXPECT_FALSE(Laid("word word", cut, {word.x, word.y * 2}).IsTruncated());
    const TextLayout two = Laid("word word word word", cut, {word.x, word.y * 2});
    EXPECT_TRUE(two.IsTruncated());
    EXPECT_EQ(two.LineCount(), 2);
    // The ellipsis has to fit into the width too, so it takes the place of letters instead of
    // being added after them.
    EXPECT_LE(two.RenderedSize().x, word.x + 0.1f);
    EXPECT_TRUE(Laid("word word", {.wrap = false, .ellipsis = true}, {word.x * 1.5f, word.y}).IsTruncated());
    // Without the ellipsis style nothing is cut, even though three lines don't fit into a box of
    // one.
    EXPECT_FALSE(Laid("word word word", {}, word).IsTruncated());
}

TEST(Text, CountsCharactersAsReadersSeeThem) {
    // Four letters, the space and the exclamation mark make 6. The tags and the sprite add
    // nothing.
    EXPECT_EQ(Laid("<b>fire</b> <sprite=none>!").CharacterCount(), 6);
    // The astronaut consists of three code points and the heart of two, yet each counts as one
    // character.
    EXPECT_EQ(Laid("👩‍🚀é❤️").CharacterCount(), 3);
    EXPECT_EQ(Laid("a\nb").CharacterCount(), 3);
}

TEST(Text, AlignsInsideItsBox) {
    const auto first = [](AlignX x, AlignY y) {
        return Laid("o", {.align_x = x, .align_y = y}, {400, 200}).Pieces().front().at;
    };
    // The box is 400 wide and 200 high with y pointing up, so a piece at the top has the larger y.
    const Vec2 high = first(AlignX::Left, AlignY::Top), low = first(AlignX::Right, AlignY::Bottom);
    const Vec2 middle = first(AlignX::Center, AlignY::Middle);
    EXPECT_EQ(high.x, 0);
    // The position is the left end of the letter, so at the right edge it is still one letter away
    // from 400.
    EXPECT_GT(low.x, 360);
    EXPECT_NEAR(middle.x, (high.x + low.x) / 2, 0.01f);
    EXPECT_GT(high.y, 150);
    EXPECT_LT(low.y, 20);
    EXPECT_NEAR(middle.y, (high.y + low.y) / 2, 0.01f);
}

TEST(Text, RightToLeftWordsRunToTheLeft) {
    // Pieces are ordered as they are seen from left to right, but their indexes follow the order
    // of reading. The Hebrew letters have the indexes 2 to 5, with spaces at 1 and 6, so they
    // appear as 5, 4, 3, 2.
    const TextLayout layout = Laid("a שלום b");
    const auto& pieces = layout.Pieces();
    ASSERT_EQ(pieces.size(), 6u);
    EXPECT_EQ(pieces[0].character, 0);
    EXPECT_EQ(pieces[1].character, 5) << "the last letter of the Hebrew word is its leftmost";
    EXPECT_EQ(pieces[4].character, 2);
    EXPECT_EQ(pieces[5].character, 7);
}

TEST(Text, ShowsOnlyTheVisibleCharacters) {
    // Four equal letters have equal amounts of ink, so half of them should give about half of the
    // pixels.
    const TextLayout text = Laid("HHHH", {.size = 50, .bold = true});
    const auto inked = [&](int visible) {
        const auto painter = Painter::Offscreen(200, 60);
        painter->Begin();
        painter->Draw(text, Affine::Moved({0, 55}), {}, visible);
        painter->End();
        int count = 0;
        // Whatever isn't opaque black counts as ink, including the soft edges of letters.
        for (const uint32_t pixel : painter->Read().pixels) count += pixel != 0xff000000;
        return count;
    };
    EXPECT_EQ(inked(0), 0);
    EXPECT_NEAR(inked(2), inked(4) / 2, 40);
    EXPECT_GT(inked(4), 500);
}

TEST(Text, UsesOtherFontsWhenSomeAreMissing) {
    // The link leads to the running test program, and the second case takes its fonts from a
    // folder next to it.
    const std::filesystem::path build = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    // The first case loses its font and has to log an error. The second finds it in the given
    // folder instead. In the third, other fonts have to step in for Cyrillic letters without any
    // error.
    const struct {
        const char *missing, *text;  // fontconfig 2.15 rejects no fonts by patterns that don't begin with a slash
        int errors;
        std::filesystem::path folder = "";
    } cases[] = {
        {"<glob>/*Quicksand*</glob>", "Level", 1},
        {"<glob>/*Quicksand*</glob>", "Level", 0, build / "fonts"},
        {"<glob>/*NotoSans*</glob><glob>/*wqy*</glob>", "Жук", 0},
    };
    // The process number keeps tests that run at the same time from overwriting each other's file.
    const std::string file = testing::TempDir() + "fonts" + std::to_string(getpid()) + ".conf";
    for (const auto& c : cases) {
        // The stream is a temporary object, so the file is written and closed at the end of this
        // statement, before fontconfig reads it.
        std::ofstream(file) << "<fontconfig><include>/etc/fonts/fonts.conf</include><selectfont><rejectfont>"
                            << c.missing << "</rejectfont></selectfont></fontconfig>";
        setenv("FONTCONFIG_FILE", file.c_str(), 1);
        FcInitReinitialize();
        // The folder is shared by all Fonts objects, so it has to be set before the next one is
        // made. The log capture comes first as well, to catch errors from the constructor.
        Fonts::folder = c.folder;
        LogCapture log;
        Fonts fonts;
        std::vector<ShapedGlyph> glyphs;
        for (const bool bold : {false, true}) fonts.Shape(c.text, bold, glyphs);
        // Both passes append to one list, and each letter of these texts gives one glyph: 2 * 5
        // for "Level".
        EXPECT_EQ(glyphs.size(), 2 * ToCharacters(c.text).size());
        for (const ShapedGlyph& glyph : glyphs) {
            // Glyph 0 stands for a missing character in a font.
            EXPECT_NE(glyph.glyph, 0u) << c.text << " is shown as boxes";
            EXPECT_TRUE(fonts.Draw(glyph.face, glyph.glyph, {.size = 40}).bitmap) << c.text;
        }
        EXPECT_EQ(log.Count(LogLevel::Error), c.errors) << c.missing;
        EXPECT_EQ(log.Has("apt install fonts-quicksand"), c.errors > 0);
    }
    std::filesystem::remove(file);
    // The folder, the variable and the loaded configuration belong to the whole process. The
    // variable has to go before fontconfig starts again, or it would look for the deleted file.
    Fonts::folder.clear();
    unsetenv("FONTCONFIG_FILE");
    FcInitReinitialize();
}
