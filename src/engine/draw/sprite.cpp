/*
 * Builds sprites from the short text form, from shapes, bitmaps and paint jobs, and lets sprites
 * with the same content share one picture. Parse() is the main path: the text is read into a
 * Description, the picture is loaded, drawn or queued for painting, its look is changed if asked,
 * and the result is kept in the Shared() map under a key. WithColorsOf() keeps its recoloured
 * pictures in the same map, and FreeUnused() thins it out, while the Of() functions bypass it. The
 * map and the id counter are used without a lock, so these calls belong on one thread.
 */
#include "engine/draw/sprite.h"

#include <unordered_map>

#include "engine/base/colors.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/draw/glyph_pictures.h"
#include "engine/draw/painting.h"
#include "engine/draw/picture_cache.h"
#include "engine/draw/picture_look.h"

namespace engine {
namespace {

// Made on first use: other files set it before main(), when the globals of this file may not exist yet.
std::function<std::string(const std::string&)>& FileFinder() {
    static auto* find = new std::function<std::string(const std::string&)>;
    return *find;
}
// Starts at 1, as 0 is the id of a picture that has no number yet. Ids must not repeat, because
// WithColorsOf() builds its keys from them.
uint64_t next_id = 1;

// Cached pictures by their text, so that a hundred coins share one.
std::unordered_map<std::string, std::shared_ptr<const Sprite::Picture>>& Shared() {
    static std::unordered_map<std::string, std::shared_ptr<const Sprite::Picture>> shared;
    return shared;
}

// Removes the text up to the mark, and the mark itself, from the front. Returns that text.
std::string_view Take(std::string_view& text, char mark) {
    // Without the mark, find() returns npos. The two minimums then take the whole text and leave
    // it empty, instead of cutting past its end.
    const size_t end = std::min(text.find(mark), text.size());
    const std::string_view part = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return part;
}

bool Read(std::string_view text, float& number) {
    const auto parsed = ParseNumber<float>(text);
    if (parsed) number = *parsed;
    return parsed.has_value();
}

bool Read(std::string_view text, Color& color) {
    const auto parsed = ParseColor(text);
    if (parsed) color = *parsed;
    return parsed.has_value();
}

bool Read(std::string_view text, Gradient& gradient) {
    const size_t dots = text.find("..");
    if (!Read(text.substr(0, dots), gradient.top)) return false;
    // A single colour fills both ends, so "#1b2a4a" is a plain fill and "#1b2a4a..#101a30" a
    // gradient.
    gradient.bottom = gradient.top;
    return dots == std::string_view::npos || Read(text.substr(dots + 2), gradient.bottom);
}

// Reads values with a mark between them. Those at the end may be missing, and keep their present value.
template <class... Values>
bool ReadList(std::string_view text, char mark, Values&... values) {
    // Goes from left to right and stops at the first wrong value. The last check refuses surplus
    // values: "#000000,4,7" fails where only a colour and a width are expected.
    return (... && (text.empty() || Read(Take(text, mark), values))) && text.empty();
}

// What the text form says: "painted:lantern" has the name "lantern", and "round:24" the name "24".
struct Description {
    std::string_view kind, name;
    bool is_picture = false, has_letters = false;  // neither for a shape
    Shape shape;
    PictureLook look;
    Vec2 size, pivot{0.5f, 0.5f};
    float slice = 0;
};

// Each option first sets its defaults, then lets the list overwrite those that the text gives.
// After a failure, `to` may be half changed, so the caller must drop it.
bool ReadOption(std::string_view name, std::string_view value, Description& to) {
    if (value.empty()) return false;
    Shape& shape = to.shape;
    if (name == "border") {
        // "ring:8" has already stored its 8 here, and a border option without a width must not
        // replace that.
        if (shape.border_width == 0) shape.border_width = 3;
        return ReadList(value, ',', shape.border, shape.border_width);
    }
    if (name == "shadow") {
        shape.shadow_blur = 16, shape.shadow_drop = 6;
        return ReadList(value, ',', shape.shadow, shape.shadow_blur, shape.shadow_drop);
    }
    if (name == "glow") {
        shape.glow_size = 20;
        return ReadList(value, ',', shape.glow, shape.glow_size);
    }
    if (name == "lip" && !to.is_picture) {
        shape.lip_height = 9;
        return ReadList(value, ',', shape.lip, shape.lip_height);
    }
    if (name == "outline" && to.is_picture) {
        to.look.outline_width = 5;
        return ReadList(value, ',', to.look.outline, to.look.outline_width) && to.look.outline_width >= 0;
    }
    if (name == "hue" && to.is_picture) return Read(value, to.look.hue);
    // Both sides are needed: "size:200" leaves the height at 0 and is refused. Parse() can
    // therefore take a width of 0 to mean that no size was given.
    if (name == "size") return ReadList(value, 'x', to.size.x, to.size.y) && to.size.x > 0 && to.size.y > 0;
    if (name == "pivot") return ReadList(value, ',', to.pivot.x, to.pivot.y);
    if (name == "slice") return Read(value, to.slice) && to.slice >= 0;
    return false;
}

constexpr float kWholeRound = 1e6f;  // a radius that always makes a circle or a pill

// Reads the first value of a shape, such as the 24 of "round:24". Its meaning depends on the kind. Returns false if
// there is no such kind, or the value is wrong.
bool ReadShape(std::string_view kind, std::string_view value, Shape& shape) {
    if (kind == "round") return Read(value, shape.radius) && shape.radius >= 0;
    if (kind == "gradient") return Read(value, shape.fill);
    // Only circles and rings get this far. "round" has read its own radius, and "gradient" keeps 0
    // for its square corners.
    shape.radius = kWholeRound;
    if (kind == "circle") return Read(value, shape.fill);
    if (kind == "ring") return Read(value, shape.border_width) && shape.border_width > 0;
    return false;
}

// Returns what is wrong with the text, or an empty string.
std::string Read(std::string_view text, Description& to) {
    // "round:24 #203050" is cut into "round:24" and the rest, then into "round" and "24". Without
    // a colon, the name stays empty and the text is refused. Kind and name point into the caller's
    // text, which must outlive the Description.
    to.name = Take(text, ' ');
    to.kind = Take(to.name, ':');
    to.is_picture = to.kind == "file" || to.kind == "emoji" || to.kind == "painted";
    // An emoji with a sign, such as "emoji:🔥+▲", is both: it takes an outline and a hue like a
    // picture, and a fill colour like letters.
    to.has_letters = to.kind == "letters" || (to.kind == "emoji" && to.name.find('+') != to.name.npos);
    if (to.name.empty()) return "expected something like \"emoji:...\", \"round:24 #203050\" or \"file:x.png\"";
    if (!to.is_picture && !to.has_letters && !ReadShape(to.kind, to.name, to.shape))
        return "unknown shape, or a wrong value";
    while (!text.empty()) {
        const std::string_view word = Take(text, ' ');
        if (word.empty()) continue;
        std::string_view value = word;
        const std::string_view option = Take(value, ':');
        // A word without a colon is a colour where a fill makes sense. For other pictures it goes
        // to ReadOption(), which refuses it because its value is empty.
        const bool is_color = (!to.is_picture || to.has_letters) && word.find(':') == word.npos;
        // A ring is a border around a transparent middle, so its plain colour belongs to the
        // border.
        Gradient& main = to.kind == "ring" ? to.shape.border : to.shape.fill;
        if (!(is_color ? Read(word, main) : ReadOption(option, value, to)))
            return "\"" + std::string(word) + "\" is not understood";
    }
    if (to.kind == "ring") to.shape.fill = Color(0, 0, 0, 0);
    return "";
}

Sprite::Picture Loaded(Bitmap bitmap) {
    if (!bitmap) return {};
    // Must be read before the bitmap is moved into the job.
    const Vec2 size{float(bitmap.width), float(bitmap.height)};
    return {.size = size, .pixels = PaintQueue::Done(std::move(bitmap))};
}

Sprite::Picture Painted(const PaintedPicture& picture, const std::string& which, int width, int height) {
    // The job may run after this function has returned, so it copies everything but the picture,
    // which has to outlive it.
    const auto paint = [=, &picture] {
        Painting painting(width, height);
        picture.paint(painting, which);
        return painting.Finished();
    };
    const char* size = width == picture.width ? "" : ",small";
    const uint32_t content_hash = picture.content_hash ? picture.content_hash(which) : 0;
    const PictureCache::Key wanted{std::string(picture.name) + "," + which + size, width, height, content_hash};
    return {.size = {float(width), float(height)},
            .pixels = PaintQueue::Make([=] { return PictureCache::Get(wanted, paint); })};
}

Sprite::Picture Painted(std::string_view name) {
    const std::string_view own_name = Take(name, ',');
    const PaintedPicture* painted = FindPainted(own_name);
    if (!painted) return {};
    const std::string which(name);
    std::shared_ptr<Sprite::Picture> small;
    if (painted->small > 0) {
        // Keeps the proportions: for a picture of 400x300 with a small width of 100, the height is
        // 300 * 100 / 400 = 75. The small version gets its id here, as Parse() numbers only the
        // large one.
        small = std::make_shared<Sprite::Picture>(
            Painted(*painted, which, painted->small, painted->height * painted->small / painted->width));
        small->id = next_id++;
    }
    Sprite::Picture picture = Painted(*painted, which, painted->width, painted->height);
    picture.small = std::move(small);
    return picture;
}

// Loads or paints the picture. Returns an empty one if that isn't possible.
Sprite::Picture Make(const Description& wanted) {
    const std::string name(wanted.name);
    if (wanted.kind == "file") return Loaded(LoadPicture(FileFinder() ? FileFinder()(name) : name));
    if (wanted.kind == "painted") return Painted(name);
    if (wanted.kind == "emoji") return Loaded(DrawEmoji(name, wanted.shape));
    if (wanted.kind == "letters") return Loaded(DrawLetters(name, wanted.shape));
    return {.size = {100, 100}};  // a shape
}

Sprite::Picture Changed(const Sprite::Picture& plain, const PictureLook& look) {
    constexpr float kMaxImmediateSize = 256;  // pixels; changing such a picture takes only a moment
    const float rim = float(2 * look.Rim());
    const Vec2 size = plain.size + Vec2{rim, rim};
    // Pixels that aren't ready would make the caller wait, so they are changed in a job, as are
    // large pictures. The rim counts too: 240 pixels with a rim of 10 make 260, which is over the
    // limit.
    if (plain.IsReady() && std::max(size.x, size.y) <= kMaxImmediateSize)
        return {.size = size, .pixels = PaintQueue::Done(look.Apply(plain.Pixels()))};
    return {.size = size,
            .pixels = PaintQueue::Make([pixels = plain.pixels, look] { return look.Apply(pixels.Get()); })};
}

Sprite Refuse(std::string_view text, std::string_view why) {
    LogError("Sprite \"" + std::string(text) + "\": " + std::string(why));
    return {};
}

}  // namespace

void Sprite::SetFiles(std::function<std::string(const std::string&)> find) {
    FileFinder() = std::move(find);
}

// Makes a new picture with each call, so two sprites of equal shapes don't compare equal. Those
// from Parse() with the same text do, while the picture stays cached.
Sprite Sprite::Of(const Shape& shape, Vec2 size) {
    return Sprite(std::make_shared<Picture>(Picture{.id = next_id++, .size = size, .shape = shape}), size);
}

Sprite Sprite::Of(Bitmap bitmap, std::string name) {
    if (!bitmap) return {};
    Picture picture = Loaded(std::move(bitmap));
    picture.id = next_id++;
    picture.name = std::move(name);
    const Vec2 size = picture.size;
    return Sprite(std::make_shared<Picture>(std::move(picture)), size);
}

Sprite Sprite::Of(PaintQueue::Job pixels, Vec2 size, std::string name) {
    Picture picture{.id = next_id++, .name = std::move(name), .size = size, .pixels = std::move(pixels)};
    return Sprite(std::make_shared<Picture>(std::move(picture)), size);
}

Sprite Sprite::Decode(std::span<const std::byte> png_or_jpeg, std::string name) {
    Bitmap bitmap = DecodePicture(png_or_jpeg, name);
    return Of(std::move(bitmap), std::move(name));
}

// Parse() also reads what follows a space, so options may be added after the characters.
Sprite Sprite::Emoji(std::string_view characters) {
    return Parse("emoji:" + std::string(characters));
}

Sprite Sprite::Parse(std::string_view text) {
    Description wanted;
    if (const std::string fault = Read(text, wanted); !fault.empty()) return Refuse(text, fault);
    // The key in the cache: the name alone for a picture whose look isn't changed, the whole text for everything else.
    const bool is_changed = !wanted.look.ChangesNothing();
    // Size, pivot and slice belong to the sprite and not to the picture, so "painted:lantern
    // size:200x80" shares its picture with "painted:lantern".
    const bool is_plain = wanted.is_picture && !wanted.has_letters && !is_changed;
    const std::string key(is_plain ? text.substr(0, text.find(' ')) : text);
    if (!Shared().contains(key)) {
        Picture made = Make(wanted);
        // Failures aren't cached, so the same text is tried again at the next call.
        if (made.size.x == 0 && wanted.kind == "file") return {};  // LoadPicture has logged the reason
        if (made.size.x == 0)
            return Refuse(text, wanted.kind == "painted" ? "there is no painted picture with this name"
                                                         : "no font has these characters");
        // The result is a new picture without id, name, shape or small version. That is why the
        // fields below are filled in afterwards.
        if (is_changed) made = Changed(made, wanted.look);
        made.id = next_id++;
        made.name = key;
        made.shape = wanted.shape;
        Shared()[key] = std::make_shared<Picture>(std::move(made));
    }

    const std::shared_ptr<const Picture> picture = Shared()[key];
    Sprite sprite(picture, wanted.size.x > 0 ? wanted.size : picture->size);
    sprite.pivot_ = wanted.pivot;
    sprite.slice_ = wanted.slice;
    return sprite;
}

Sprite Sprite::Placeholder() {
    Sprite sprite;
    // Copies share this pointer, so one Arrive() reaches them all.
    sprite.awaited_ = std::make_shared<Sprite>();
    return sprite;
}

void Sprite::Arrive(const Sprite& sprite) const {
    // The sprite must not be this placeholder or a copy of it, or Now() would follow itself
    // without end.
    if (awaited_) *awaited_ = sprite;
}

void Sprite::FreeUnused() {
    constexpr float kMaxCachedPixels = 50e6f;  // 200 MB
    float pixels = 0;
    for (const auto& [name, picture] : Shared())
        if (!picture->IsShape()) pixels += picture->size.x * picture->size.y;
    // A count of 1 means that only the map holds the picture. Unused shapes go too, though they
    // don't add to the sum. A text that is parsed again later gets a new picture with a new id.
    if (pixels > kMaxCachedPixels)
        std::erase_if(Shared(), [](const auto& entry) { return entry.second.use_count() == 1; });
}

const Bitmap& Sprite::Picture::Pixels() const {
    return pixels.Get();
}

const std::string& Sprite::Name() const {
    // The function returns a reference, so an empty sprite needs a string that outlives the call.
    static const std::string none;
    return Content() ? Content()->name : none;
}

Sprite Sprite::WithSlice(float pixels) const {
    // Copies what has arrived so far. Made from a placeholder that is still empty, the result
    // stays empty even after Arrive().
    Sprite sprite = Now();
    sprite.slice_ = pixels;
    return sprite;
}

Sprite Sprite::WithColorsOf(const Sprite& table) const {
    Sprite sprite = Now();
    if (!sprite.picture_ || !table || table.Content()->IsShape()) return sprite;
    const Picture& plain = *sprite.picture_;
    const std::string key = std::to_string(plain.id) + " in the colours of " + std::to_string(table.Content()->id);
    // Creates an empty entry if there is none, which is filled below. A shape needs the table's
    // pixels at once and waits for them, while a picture leaves that to its job.
    std::shared_ptr<const Picture>& changed = Shared()[key];
    if (!changed) {
        Picture made = plain;
        if (plain.IsShape())
            for (Color* color : {&made.shape.fill.top, &made.shape.fill.bottom, &made.shape.border.top,
                                 &made.shape.border.bottom, &made.shape.shadow, &made.shape.glow, &made.shape.lip})
                *color = LookedUp(*color, table.Content()->Pixels());
        else
            made.pixels = Changed(plain, {.colors = table.Content()->pixels}).pixels;
        made.id = next_id++;
        // The small version still has the old colours.
        made.small = nullptr;
        changed = std::make_shared<Picture>(std::move(made));
    }
    // The returned sprite doesn't switch by itself. A later call finds the same entry and uses it
    // once it is ready.
    if (changed->IsReady()) sprite.picture_ = changed;  // until then, it keeps its own colours
    return sprite;
}

float Sprite::AlphaAt(Vec2 point) const {
    if (!Content() || !Rect{0, 0, 1, 1}.Contains(point)) return 0;
    if (Content()->IsShape()) return 1;
    const Bitmap& bitmap = Content()->Pixels();
    // Points count from the bottom, rows from the top: in a bitmap of 200x100, the point (0.25,
    // 0.75) is column 50, row 25.
    return bitmap.At(int(point.x * float(bitmap.width)), int((1 - point.y) * float(bitmap.height))).a;
}

}  // namespace engine
