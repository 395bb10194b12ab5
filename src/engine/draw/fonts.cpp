/*
 * Finds font files with Fontconfig, turns text into positioned glyphs with HarfBuzz, and draws
 * single glyphs with FreeType. Fonts::Shape cuts a text into runs that share a face, and the
 * glyphs it appends carry that face's index, which the caller hands back to Draw. Both work on one
 * Faces object, whose shaping buffer, stroker and FreeType sizes are reused from call to call
 * without a lock. Faces for rare characters are searched for on demand and remembered. Emoji()
 * shares none of this state: it keeps its own library, face and buffer behind a mutex.
 */
#include "engine/draw/fonts.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include <hb-ft.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <mutex>
#include <set>
#include <span>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/base/text.h"

// Builds with sanitizers call this. Fontconfig leaks some memory when it reads Debian's configuration.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig";
}

namespace engine {
namespace {

// Each weight may be a family of its own, or belong to the family Quicksand.
constexpr const char* kRegular = "Quicksand Medium,Quicksand:medium";
constexpr const char* kBold = "Quicksand Bold,Quicksand:bold";
constexpr const char* kEmoji = "Noto Color Emoji";
// Fallbacks for characters that neither the family nor the emoji font has. Those that are open already come first, then
// the others in this order, then all other faces of Noto Sans, then whatever the system would use. These are PostScript
// names: names of families may be translated.
constexpr std::string_view kFallbackFaces[] = {"NotoSans-Regular", "NotoSansCJKjp-Regular", "WenQuanYiMicroHei"};

// Stands for "no face" wherever an index into Faces::open is expected. Has() accepts it, but code
// that indexes `open` must rule it out first.
constexpr uint16_t kNoFace = 0xffff;
constexpr float kEmojiScale = 0.86f;  // size of emoji in text: about as tall as a capital with its accents
constexpr float kEmojiDrop = 0.03f;   // ems by which emoji are moved down

// Identifies a font by file and position. The comparison goes by path, then index: Open() uses it
// to recognise a face that is already open, and the set of closed fallbacks to sort them.
struct FontFile {
    std::string path;
    int index = 0;  // a file may contain several fonts

    explicit FontFile(const FcPattern* font) {
        if (!font) return;  // there are no fonts at all
        FcChar8* file = nullptr;
        // The string belongs to the pattern, so it is copied into `path`. That lets callers
        // destroy the pattern right after the constructor.
        if (FcPatternGetString(font, FC_FILE, 0, &file) == FcResultMatch) path = reinterpret_cast<char*>(file);
        FcPatternGetInteger(font, FC_INDEX, 0, &index);
    }
    auto operator<=>(const FontFile&) const = default;
};

// Returns the installed font that fits a description best, like the program fc-match. If the family isn't installed,
// this is the system's default font. If there are any fonts in `own`, only they are considered. Thread-safe.
FontFile FindFont(const char* description, FcFontSet* own = nullptr) {
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>(description));
    FcPatternAddBool(wanted, FC_VARIABLE, false);  // of a variable font, this finds the instance with the right weight
    // Both substitutions must come before the match: they add the configured aliases and the
    // default values that Fontconfig's matching relies on.
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* found = own && own->nfont > 0 ? FcFontSetMatch(nullptr, &own, 1, wanted, &result)
                                             : FcFontMatch(nullptr, wanted, &result);
    const FontFile file(found);
    FcPatternDestroy(found);
    FcPatternDestroy(wanted);
    return file;
}

// Owns a FreeType face and the HarfBuzz font made from it. If the file can't be opened, `ft` and
// `hb` stay null, Has() is false for every character, and the destructor has nothing to free.
struct Face {
    FontFile file;
    FT_Face ft = nullptr;
    hb_font_t* hb = nullptr;
    bool colored = false, bold = false;
    float em = 1000;  // size of an em in font units

    Face(FT_Library library, const FontFile& from) : file(from) {
        if (FT_New_Face(library, file.path.c_str(), file.index, &ft) != 0) {
            ft = nullptr;
            return;
        }
        // Only fonts with ready-made pictures in fixed sizes count as coloured. Draw() scales
        // those pictures itself, so choosing the first size here is enough.
        colored = FT_HAS_COLOR(ft) && FT_HAS_FIXED_SIZES(ft);
        bold = ft->style_flags & FT_STYLE_FLAG_BOLD;
        if (colored) FT_Select_Size(ft, 0);
        // HarfBuzz takes its own reference to the FreeType face, so the two can be released one
        // after the other in the destructor.
        hb_face_t* shapes = hb_ft_face_create_referenced(ft);
        hb = hb_font_create(shapes);  // measures in font units, whatever size is drawn
        em = float(hb_face_get_upem(shapes));
        hb_face_destroy(shapes);
    }
    Face(const Face&) = delete;
    ~Face() {
        hb_font_destroy(hb);
        FT_Done_Face(ft);
    }
    bool Has(char32_t c) const { return ft && FT_Get_Char_Index(ft, c) != 0; }
};

constexpr char32_t kJoiner = 0x200d, kEmojiStyle = 0xfe0f;

// Accents, joiners and skin tones belong to the character before them.
bool BelongsToPrevious(char32_t c) {
    // A shortcut for the bulk of Latin text, as combining marks start at 0x300. It also keeps the
    // soft hyphen, 0xad, from counting as a joiner, though its category is FORMAT.
    if (c < 0x300) return false;
    // Skin tones need a test of their own because Unicode files them under symbols, not under
    // marks.
    if (c >= 0x1f3fb && c <= 0x1f3ff) return true;
    switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), c)) {
        case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
        case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK:
        case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK:
        case HB_UNICODE_GENERAL_CATEGORY_FORMAT:
            return true;
        default:
            return false;
    }
}

// Turns coverage into white, premultiplied by alpha, by repeating the byte in all four channels:
// 0x80 becomes 0x80808080. Rows are `pitch` bytes apart, which may be more than the width.
Bitmap FromCoverage(const FT_Bitmap& coverage) {
    Bitmap bitmap(int(coverage.width), int(coverage.rows));
    for (int y = 0; y < bitmap.height; ++y)
        for (int x = 0; x < bitmap.width; ++x) bitmap.Row(y)[x] = coverage.buffer[y * coverage.pitch + x] * 0x01010101u;
    return bitmap;
}

// FreeType's colour bitmaps are premultiplied already, with four bytes per pixel. `pitch` counts
// bytes, so it is applied before the cast to pixels.
Bitmap FromColors(const FT_Bitmap& colors) {
    Bitmap bitmap(int(colors.width), int(colors.rows));
    for (int y = 0; y < bitmap.height; ++y)
        std::copy_n(reinterpret_cast<const uint32_t*>(colors.buffer + y * colors.pitch), bitmap.width, bitmap.Row(y));
    return bitmap;
}

// Three passes of a moving average come close to a Gaussian blur.
void Blur(Raster& raster, float radius) {
    // Each pass spreads a pixel by `reach`, so a rim of three times that holds the whole blur. A
    // radius of 4 gives a reach of 2, a window of 5 pixels and a rim of 6.
    const int reach = std::max(1, int(std::lround(radius / 2))), rim = reach * 3;
    Bitmap wide(raster.bitmap.width + 2 * rim, raster.bitmap.height + 2 * rim);
    for (int y = 0; y < raster.bitmap.height; ++y)
        std::copy_n(raster.bitmap.Row(y), raster.bitmap.width, wide.Row(y + rim) + rim);

    std::vector<int> line;
    // Averages one row (step 1) or column (step = width) in place. It reads the alpha byte alone
    // and writes it to all channels, so it suits white rasters, not coloured ones. The values are
    // copied to `line` first, since the window still needs pixels that have been overwritten.
    const auto smooth = [&](uint32_t* first, int count, int step) {
        line.resize(size_t(count));
        for (int i = 0; i < count; ++i) line[size_t(i)] = int(first[i * step] >> 24);
        int sum = 0;
        // Starting at -reach fills the window before the first pixel is written. Beyond the ends,
        // pixels count as 0 while the divisor stays the same, so the blur fades out there.
        for (int i = -reach; i < count; ++i) {
            if (i + reach < count) sum += line[size_t(i + reach)];
            if (i - reach - 1 >= 0) sum -= line[size_t(i - reach - 1)];
            if (i >= 0) first[i * step] = uint32_t(sum / (2 * reach + 1)) * 0x01010101u;
        }
    };
    for (int pass = 0; pass < 3; ++pass) {
        for (int y = 0; y < wide.height; ++y) smooth(wide.Row(y), wide.width, 1);
        for (int x = 0; x < wide.width; ++x) smooth(wide.Row(0) + x, wide.height, wide.width);
    }
    raster.bitmap = std::move(wide);
    // The picture grew on all sides, so its corner moves left and up. `top` is measured upwards
    // from the baseline, hence the plus.
    raster.left -= rim;
    raster.top += rim;
}

}  // namespace

// Owns the faces and the tools they share. `open` only grows until destruction, so the indices
// stored in glyphs, `others` and `answers` stay valid.
struct Fonts::Faces {
    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    hb_buffer_t* buffer = hb_buffer_create();
    std::vector<std::unique_ptr<Face>> open;
    uint16_t regular = kNoFace, bold = kNoFace, emoji = kNoFace;
    std::set<std::pair<size_t, FontFile>> closed;    // fallbacks that aren't open yet, in their order
    std::vector<uint16_t> others;                    // fallbacks that are open
    std::unordered_map<char32_t, uint16_t> answers;  // cached faces for characters that the family lacks

    Faces() {
        FT_Init_FreeType(&library);
        FT_Stroker_New(library, &stroker);
        FcFontSet* own = FcFontSetCreate();
        FcDirScan(own, nullptr, nullptr, nullptr, reinterpret_cast<const FcChar8*>(folder.c_str()), true);
        // The family is looked for in `folder` first, and among the installed fonts if that has
        // none. Emoji below always come from the installed fonts.
        regular = Open(FindFont(kRegular, own));
        bold = Open(FindFont(kBold, own));
        FcFontSetDestroy(own);
        emoji = Open(FindFont(kEmoji));
        if (regular == kNoFace)
            LogError("There are no fonts, so no text can be shown. On Debian: apt install fonts-quicksand");
        else if (!std::string_view(open[regular]->ft->family_name).starts_with("Quicksand"))
            LogError("The font Quicksand is missing, so texts look different. On Debian: apt install fonts-quicksand");
        // Fontconfig returns some other font if the wanted one is missing, so finding a face
        // proves little. Without pictures it is not used as the emoji face.
        if (emoji == kNoFace || !open[emoji]->colored) {
            emoji = kNoFace;
            LogError("No font has emoji as pictures. On Debian: apt install fonts-noto-color-emoji");
        }
        ListFallbacks();
    }
    ~Faces() {
        // The faces must go before their library, because FT_Done_FreeType() frees the faces that
        // are left. Members would be destroyed only after this body, which is too late.
        open.clear();
        hb_buffer_destroy(buffer);
        FT_Stroker_Done(stroker);
        FT_Done_FreeType(library);
    }

    // Returns the index of a face, opening it only if it isn't open yet. Regular and bold may thus
    // share an index, if both searches find the same font.
    uint16_t Open(const FontFile& file) {
        const auto same = std::ranges::find(open, file, [](const auto& face) { return face->file; });
        if (same != open.end()) return uint16_t(same - open.begin());
        auto face = std::make_unique<Face>(library, file);
        if (!face->ft) return kNoFace;
        open.push_back(std::move(face));
        return uint16_t(open.size() - 1);
    }
    bool Has(uint16_t face, char32_t c) const { return face != kNoFace && open[face]->Has(c); }

    void ListFallbacks() {
        FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>(":regular:width=100:slant=0:variable=false"));
        FcObjectSet* properties = FcObjectSetBuild(FC_POSTSCRIPT_NAME, FC_FILE, FC_INDEX, nullptr);
        FcFontSet* fonts = FcFontList(nullptr, wanted, properties);
        for (const FcPattern* font : std::span(fonts->fonts, size_t(fonts->nfont))) {
            FcChar8* text = nullptr;
            if (FcPatternGetString(font, FC_POSTSCRIPT_NAME, 0, &text) != FcResultMatch) continue;
            const std::string_view name = reinterpret_cast<char*>(text);
            // A name that isn't in the table gets the place after its end. "NotoSansCJKjp-Regular"
            // gets 1, while other faces of Noto Sans get 3 and are ordered by path.
            const auto place = size_t(std::ranges::find(kFallbackFaces, name) - kFallbackFaces);
            if (place < std::size(kFallbackFaces) || name.starts_with("NotoSans")) closed.emplace(place, font);
        }
        FcFontSetDestroy(fonts);
        FcObjectSetDestroy(properties);
        FcPatternDestroy(wanted);
    }

    // Prefers the emoji font if a picture is wanted, then the right weight, then the other weight.
    // Draw() can thicken a regular glyph, so the family's own shape goes before a fallback.
    uint16_t FaceFor(char32_t c, bool want_bold, bool want_emoji) {
        if (want_emoji && Has(emoji, c)) return emoji;
        const uint16_t first = want_bold ? bold : regular, second = want_bold ? regular : bold;
        if (Has(first, c)) return first;
        if (Has(second, c)) return second;
        // The key leaves out the weight, as FindFallback() doesn't depend on it. Failures are
        // cached too, as `regular`, so a missing character costs one search.
        const auto [answer, is_new] = answers.try_emplace(c, kNoFace);
        if (is_new) answer->second = FindFallback(c);
        return answer->second;
    }

    uint16_t FindFallback(char32_t c) {
        if (Has(emoji, c)) return emoji;
        for (const uint16_t face : others)
            if (Has(face, c)) return face;
        for (auto next = closed.begin(); next != closed.end(); ++next) {
            // Opens the font just for this test and closes it again, so that fonts without the
            // character don't pile up in memory. Open() then loads the one that has it for good.
            if (!Face(library, next->second).Has(c)) continue;
            others.push_back(Open(next->second));
            // Invalidates `next`, which is harmless only because the loop is left right after it.
            closed.erase(next);
            return others.back();
        }
        char wanted[40];
        std::snprintf(wanted, sizeof wanted, "sans-serif:charset=%x", unsigned(c));
        const uint16_t last = Open(FindFont(wanted));
        // The system's best match may still lack the character, so it is checked like the others.
        return Has(last, c) ? last : regular;  // `regular` shows the box of a missing character
    }

    // Shapes the bytes from `from` to `to` with one face and appends the glyphs, with lengths in
    // ems. With 1000 units per em, an advance of 500 becomes 0.5.
    void ShapeRun(std::string_view text, size_t from, size_t to, uint16_t index, std::vector<ShapedGlyph>& out) {
        const Face& face = *open[index];
        const float scale = (face.colored ? kEmojiScale : 1) / face.em;
        hb_buffer_clear_contents(buffer);
        hb_buffer_set_flags(buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
        // HarfBuzz gets the whole text and the range within it. Letters at the edges of a run can
        // so join according to their neighbours, and clusters are byte positions in the whole
        // text, as ShapedGlyph::byte needs.
        hb_buffer_add_utf8(buffer, text.data(), int(text.size()), unsigned(from), int(to - from));
        hb_buffer_guess_segment_properties(buffer);
        const bool backwards = HB_DIRECTION_IS_BACKWARD(hb_buffer_get_direction(buffer));
        // A text that appears letter by letter needs a glyph for each character.
        static constexpr hb_feature_t kNoLigatures[] = {
            {HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
            {HB_TAG('c', 'l', 'i', 'g'), 0, 0, HB_FEATURE_GLOBAL_END},
        };
        hb_shape(face.hb, buffer, kNoLigatures, 2);

        unsigned count = 0;
        const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* place = hb_buffer_get_glyph_positions(buffer, &count);
        for (unsigned i = 0; i < count; ++i) {
            // HarfBuzz returns right-to-left glyphs from left to right, so they are read from the
            // end: of three glyphs, the first taken is number 2.
            const unsigned at = backwards ? count - 1 - i : i;
            out.push_back({info[at].codepoint, index, backwards, info[at].cluster, float(place[at].x_advance) * scale,
                           Vec2{float(place[at].x_offset), float(place[at].y_offset)} * scale});
        }
    }
};

Fonts& Fonts::Instance() {
    static Fonts fonts;
    return fonts;
}

Fonts::Fonts() : faces_(std::make_unique<Faces>()) {}
Fonts::~Fonts() = default;

bool Fonts::IsColored(uint16_t face) const {
    return faces_->open[face]->colored;
}

void Fonts::Shape(std::string_view text, bool bold, std::vector<ShapedGlyph>& to) {
    size_t start = 0;
    uint16_t face = kNoFace;
    char32_t previous = 0;
    // Shapes the run that ends here and starts the next one. Without any face the stretch yields
    // no glyphs.
    const auto finish = [&](size_t end) {
        if (end > start && face != kNoFace) faces_->ShapeRun(text, start, end, face, to);
        start = end;
    };
    for (size_t at = 0; at < text.size();) {
        const size_t here = at;
        const char32_t c = NextCharacter(text, at);
        // Such a character stays in the current run whatever its face, because HarfBuzz can only
        // combine what it shapes together. A family emoji, with joiners between its people, thus
        // remains one run.
        if (here > 0 && (BelongsToPrevious(c) || previous == kJoiner)) {
            previous = c;
            continue;
        }
        size_t after = at;
        // Looks ahead through a copy of the position. A heart, 0x2764, is drawn as text on its
        // own, but as a picture if 0xfe0f follows.
        const char32_t next = at < text.size() ? NextCharacter(text, after) : 0;
        const uint16_t wanted = faces_->FaceFor(c, bold, c >= 0x1f000 || next == kEmojiStyle);
        if (wanted != face) finish(here);
        face = wanted;
        previous = c;
    }
    finish(text.size());
}

Raster Fonts::Draw(uint16_t index, uint32_t glyph, const GlyphLook& look) {
    const Face& face = *faces_->open[index];
    Raster raster;
    if (face.colored) {
        if (FT_Load_Glyph(face.ft, glyph, FT_LOAD_COLOR) != 0) return raster;
        const FT_GlyphSlot slot = face.ft->glyph;
        // Pictures come in a fixed size. At size 32 and 109 pixels per em the scale is about 0.25,
        // so a picture 136 pixels wide shrinks to 34.
        const float scale = look.size * kEmojiScale / float(face.ft->size->metrics.y_ppem);
        const auto scaled = [&](int length) { return int(std::lround(float(length) * scale)); };
        raster.bitmap =
            Resized(FromColors(slot->bitmap), scaled(int(slot->bitmap.width)), scaled(int(slot->bitmap.rows)));
        raster.left = scaled(slot->bitmap_left);
        raster.top = scaled(slot->bitmap_top) - int(std::lround(look.size * kEmojiDrop));
        return raster;
    }

    // FreeType counts in 64ths of a point, and at 72 dpi a point is a pixel: size 20.5 becomes
    // 1312.
    FT_Set_Char_Size(face.ft, 0, std::lround(look.size * 64), 72, 72);
    // Light hinting adjusts shapes only vertically, so the sideways shift by a part of a pixel
    // keeps its effect.
    if (FT_Load_Glyph(face.ft, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return raster;
    const FT_GlyphSlot slot = face.ft->glyph;
    // Spaces have no outline and give an empty raster.
    if (slot->format != FT_GLYPH_FORMAT_OUTLINE || slot->outline.n_points == 0) return raster;
    // Thickens by 1/28 of the size, so by one pixel at size 28, unless the face is bold by itself.
    if (look.bold && !face.bold) FT_Outline_Embolden(&slot->outline, std::lround(look.size * 64 / 28));
    if (look.italic) {
        // In 16.16 fixed point, 0x3800 is about 0.22: a point 16 pixels above the baseline moves
        // 3.5 pixels to the right.
        const FT_Matrix slant{0x10000, 0x3800, 0, 0x10000};
        FT_Outline_Transform(&slot->outline, &slant);
    }
    FT_Outline_Translate(&slot->outline, std::lround(look.shift * 64), 0);

    FT_Glyph picture = nullptr;
    // Copies the outline out of the slot, so all changes to the slot's outline must come before
    // this.
    if (FT_Get_Glyph(slot, &picture) != 0) return raster;
    if (look.outline > 0) {
        FT_Stroker_Set(faces_->stroker, std::lround(look.outline * 64), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        // Replaces the glyph by its outer border. Filled, that is the whole enlarged shape and not
        // a ring.
        FT_Glyph_StrokeBorder(&picture, faces_->stroker, false, true);
    }
    // On success `picture` becomes the bitmap and the outline is freed; on failure it stays as it
    // was. Either way there is one glyph to release below.
    if (FT_Glyph_To_Bitmap(&picture, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(picture);
        raster = {FromCoverage(drawn->bitmap), drawn->left, drawn->top};
    }
    FT_Done_Glyph(picture);
    if (look.blur > 0 && raster.bitmap) Blur(raster, look.blur);
    return raster;
}

// Has a face of its own, and a lock, so that any thread may call it. The other faces are for the main thread only.
Bitmap Fonts::Emoji(std::string_view characters) {
    struct Pictures {
        std::mutex mutex;
        FT_Library library = nullptr;
        std::unique_ptr<Face> face;
        hb_buffer_t* buffer = hb_buffer_create();
        Pictures() {
            FT_Init_FreeType(&library);
            face = std::make_unique<Face>(library, FindFont(kEmoji));
        }
    };
    static Pictures& pictures = *new Pictures;  // never destroyed: a thread may still use them when the program ends
    const std::lock_guard lock(pictures.mutex);
    const FT_Face ft = pictures.face->ft;
    if (!ft) return {};

    hb_buffer_clear_contents(pictures.buffer);
    hb_buffer_set_flags(pictures.buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
    hb_buffer_add_utf8(pictures.buffer, characters.data(), int(characters.size()), 0, int(characters.size()));
    hb_buffer_guess_segment_properties(pictures.buffer);
    hb_shape(pictures.face->hb, pictures.buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(pictures.buffer, &count);
    // Exactly one glyph must remain. Several mean that the font can't join the sequence or that
    // there was more than one emoji, and glyph 0 means that it lacks the character.
    if (count != 1 || glyphs[0].codepoint == 0) return {};
    if (FT_Load_Glyph(ft, glyphs[0].codepoint, FT_LOAD_COLOR) != 0 || ft->glyph->bitmap.width == 0) return {};

    const Bitmap whole = FromColors(ft->glyph->bitmap);
    // Crops a wide picture evenly on both sides: 136 by 128 pixels gives a square of 128 and skips
    // 4 on the left. A tall one loses its lowest rows.
    const int size = std::min(whole.width, whole.height), skip = (whole.width - size) / 2;
    Bitmap square(size, size);
    for (int y = 0; y < size; ++y) std::copy_n(whole.Row(y) + skip, size, square.Row(y));
    return square;
}

}  // namespace engine
