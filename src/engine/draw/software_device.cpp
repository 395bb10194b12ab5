/*
 * Turns vertices into pixels in two stages. Draw() and Note() make pieces with linear formulas for
 * texel and tint, and Spread() lists each in the tiles it touches and mixes its hash into theirs.
 * Show() and Read() then have DrawTiles() redraw the tiles whose hash differs from the one last
 * shown: NoteShown() finds the changed part, and DrawPieces() repaints it. The canvas and the
 * tiles' notes on what it shows outlive a frame, so Begin() clears only what was recorded, and has
 * to be called before each new frame.
 */
#include "engine/draw/software_device.h"

#include <bit>
#include <cmath>
#include <cstring>
#include <utility>

#include "engine/base/thread_pool.h"
#include "engine/draw/pixel_rows.h"

namespace engine {
namespace {

// The width also limits the row buffers below: pieces are drawn tile by tile, so no row is longer
// than this.
constexpr int kTileWidth = 128, kTileHeight = 64;
constexpr float kTexelTolerance = 1.0f / 64;  // texels

// Alpha is in the highest byte, which is why opacity is tested with >> 24 elsewhere. Red 1, green
// 2, blue 3 and alpha 255 give 0xff010203.
uint32_t Pack(SDL_Color c) {
    return uint32_t(c.a) << 24 | uint32_t(c.r) << 16 | uint32_t(c.g) << 8 | c.b;
}

bool SameColor(SDL_Color a, SDL_Color b) {
    return Pack(a) == Pack(b);
}

// Returns whether the corners form an upright rectangle, in this order: bottom left, top left, top right, bottom right.
bool StandsUpright(std::span<const SDL_Vertex> v) {
    return v.size() == 4 && v[0].position.x == v[1].position.x && v[2].position.x == v[3].position.x &&
           v[1].position.y == v[2].position.y && v[0].position.y == v[3].position.y &&
           v[0].position.x < v[3].position.x && v[1].position.y < v[0].position.y;
}

// Returns the first pixel whose centre lies on the edge or past it.
int FirstCenter(float edge) {
    // An edge at 2.5 gives pixel 2, whose centre is just there, and 2.6 gives 3. Used for both
    // ends, with the second one exclusive, it makes neighbours meet without a gap or an overlap.
    // The clamp keeps the value within the range of int.
    return int(std::ceil(std::clamp(edge, -1e6f, 1e6f) - 0.5f));
}

// The order of the values matters, so the same pieces in another order give another hash. The
// shift brings high bits down, as multiplying only carries upwards.
uint64_t Mixed(uint64_t hash, uint64_t with) {
    hash = (hash ^ with) * 0x9e3779b97f4a7c15u;
    return hash ^ (hash >> 29);
}

uint64_t HashOf(std::span<const SDL_Vertex> corners, uint64_t hash) {
    for (const SDL_Vertex& corner : corners) {
        // Zeroed first, so that bytes which the corner doesn't fill are the same each time.
        uint64_t words[3] = {};
        static_assert(sizeof corner <= sizeof words);
        std::memcpy(words, &corner, sizeof corner);
        for (const uint64_t word : words) hash = Mixed(hash, word);
    }
    return hash;
}

}  // namespace

struct SoftwareDevice::Pixels {
    Bitmap bitmap;
    // Starts the hash of every piece that shows this texture, so equal corners with different
    // textures differ.
    uint64_t id;
    std::vector<SDL_Rect> solid;  // parts in which every pixel is opaque; only of large pictures

    // Returns whether everything between these texels is known to be opaque.
    bool IsSolid(float left, float top, float right, float bottom) const {
        if (right - left < kTexelTolerance && bottom - top < kTexelTolerance) return IsSolidAround(int(left), int(top));
        // Smooth scaling at a texel's centre reads that texel alone, hence the half. A part with x
        // = 1 and w = 126 holds texels from 1.5 to 126.5. One part has to hold the whole range;
        // two that adjoin don't count.
        return std::ranges::any_of(solid, [&](const SDL_Rect& part) {
            return left >= float(part.x) + 0.5f && top >= float(part.y) + 0.5f &&
                   right <= float(part.x + part.w) - 0.5f && bottom <= float(part.y + part.h) - 0.5f;
        });
    }

private:
    // For plain areas, which show a single texel. Smooth scaling may also read the texels around it.
    bool IsSolidAround(int x, int y) const {
        // Without a full ring of neighbours the answer is no. That only costs some drawing, while
        // a wrong yes would drop pieces that can be seen.
        if (x < 1 || y < 1 || x + 1 >= bitmap.width || y + 1 >= bitmap.height) return false;
        for (int row = y - 1; row <= y + 1; ++row)
            for (int column = x - 1; column <= x + 1; ++column)
                if (bitmap.Row(row)[column] >> 24 != 255) return false;
        return true;
    }
};

class SoftwareDevice::PixelTexture final : public Texture {
public:
    PixelTexture(int width, int height) : Texture(width, height), pixels(std::make_shared<Pixels>()) {
        // Ids aren't reused, so a new texture can't be taken for one that was destroyed since the
        // last frame.
        static uint64_t next_id = 1;
        pixels->bitmap = Bitmap(width, height);
        pixels->id = next_id++;
    }
    // The part has to fit into the picture at x and y, as its rows are copied whole.
    void Write(int x, int y, const Bitmap& part) override {
        for (int row = 0; row < part.height; ++row)
            std::copy_n(part.Row(row), part.width, pixels->bitmap.Row(y + row) + x);
        NoteSolid(x, y, part);
    }
    const std::shared_ptr<Pixels> pixels;

private:
    // Leaves out the outermost pixels of the picture: smooth scaling mixes them with the transparent rim around it.
    void NoteSolid(int x, int y, const Bitmap& part) {
        const SDL_Rect inside{x + 1, y + 1, part.width - 2, part.height - 2};
        // Smaller parts aren't searched: at their own size, they couldn't hide a whole tile.
        if (part.width < kTileWidth || part.height < kTileHeight) return;
        for (int row = 1; row + 1 < part.height; ++row)
            for (int column = 1; column + 1 < part.width; ++column)
                if (part.Row(row)[column] >> 24 != 255) return;
        pixels->solid.push_back(inside);
    }
};

void SoftwareDevice::Resize(int width, int height) {
    canvas_ = Bitmap(std::max(width, 1), std::max(height, 1));
    // Rounded up: a canvas of 300 pixels has 3 columns, and the last is 44 wide.
    columns_ = (canvas_.width + kTileWidth - 1) / kTileWidth;
    // New tiles have kNoHash as their shown hash, so each is drawn in full the first time.
    tiles_.clear();
    // Row by row, as Spread() finds a tile at row * columns_ + column.
    for (int top = 0; top < canvas_.height; top += kTileHeight)
        for (int left = 0; left < canvas_.width; left += kTileWidth)
            tiles_.push_back(
                {{left, top, std::min(left + kTileWidth, canvas_.width), std::min(top + kTileHeight, canvas_.height)}});
    Begin();
}

std::unique_ptr<Texture> SoftwareDevice::MakeTexture(int width, int height) {
    return std::make_unique<PixelTexture>(width, height);
}

void SoftwareDevice::Begin() {
    // Pieces point to these pixels without owning them, so both lists are cleared together. The
    // tiles keep `shown` and `shown_hash`, with which the next frame is compared.
    held_.clear();
    pieces_.clear();
    for (Tile& tile : tiles_) {
        tile.pieces.clear();
        tile.hash = 0;
    }
}

// ---- Recording pieces ----

void SoftwareDevice::Draw(const Texture& texture, Corners corners) {
    // The texture has to come from MakeTexture() of this class, since the cast isn't checked.
    const std::shared_ptr<Pixels>& pixels = static_cast<const PixelTexture&>(texture).pixels;
    held_.push_back(pixels);
    for (size_t i = 0; i + 4 <= corners.size(); i += 4) Note(corners.subspan(i, 4), *pixels);
}

// Takes three or four corners. Four may be passed on as one or two triangles, and a triangle is
// never split again, so the calls end there.
void SoftwareDevice::Note(Corners v, const Pixels& pixels) {
    Piece piece;
    piece.pixels = &pixels;

    const auto [left, right] = std::minmax_element(
        v.begin(), v.end(), [](const SDL_Vertex& a, const SDL_Vertex& b) { return a.position.x < b.position.x; });
    const auto [top, bottom] = std::minmax_element(
        v.begin(), v.end(), [](const SDL_Vertex& a, const SDL_Vertex& b) { return a.position.y < b.position.y; });
    // Limited to the canvas, so that Spread() gets valid tile numbers. A piece that covers no
    // pixel's centre ends here.
    piece.area = {std::max(FirstCenter(left->position.x), 0), std::max(FirstCenter(top->position.y), 0),
                  std::min(FirstCenter(right->position.x), canvas_.width),
                  std::min(FirstCenter(bottom->position.y), canvas_.height)};
    if (piece.area.left >= piece.area.right || piece.area.top >= piece.area.bottom) return;

    // Three corners determine how all values change across the piece.
    const SDL_Vertex &a = v[0], &b = v[1], *c = &v[2];
    const float abx = b.position.x - a.position.x, aby = b.position.y - a.position.y;
    const auto area_with = [&](const SDL_Vertex& third) {
        return abx * (third.position.y - a.position.y) - aby * (third.position.x - a.position.x);
    };
    // Takes whichever corner spans the larger triangle with the first two. Dividing by a larger
    // area loses less precision, and a repeated corner, as at the end of a fan, does no harm.
    if (v.size() == 4 && std::abs(area_with(v[3])) > std::abs(area_with(*c))) c = &v[3];
    const float area = area_with(*c), acx = c->position.x - a.position.x, acy = c->position.y - a.position.y;
    if (std::abs(area) < 1e-6f) {
        if (v.size() == 4) Note(v.subspan(1), pixels);  // the first two corners may be in the same place
        return;
    }
    // Solves for the change per pixel from the differences along ab and ac. With corners (0, 10),
    // (0, 0) and (20, 0) and values 0, 0 and 40, area is 200, dx is 400 / 200 = 2 and dy is 0.
    // `at` is the value carried back to the canvas's origin.
    const auto slope = [&](auto value) -> Slope {
        const float at_a = value(a), ab = value(b) - at_a, ac = value(*c) - at_a;
        const float dx = (ab * acy - ac * aby) / area, dy = (ac * abx - ab * acx) / area;
        return {at_a - a.position.x * dx - a.position.y * dy, dx, dy};
    };
    const float width = float(pixels.bitmap.width), height = float(pixels.bitmap.height);
    const auto u = [width](const SDL_Vertex& corner) { return corner.tex_coord.x * width; };
    const auto w = [height](const SDL_Vertex& corner) { return corner.tex_coord.y * height; };
    piece.u = slope(u);
    piece.v = slope(w);
    piece.first_tint = Pack(a.color);
    // Colours are already multiplied by alpha, so a tint without alpha adds light and hides
    // nothing.
    piece.shines = std::ranges::all_of(v, [](const SDL_Vertex& corner) { return corner.color.a == 0; });
    piece.opaque = std::ranges::all_of(v, [](const SDL_Vertex& corner) { return corner.color.a == 255; });
    piece.one_color =
        std::ranges::all_of(v, [&](const SDL_Vertex& corner) { return SameColor(corner.color, a.color); });
    // In the order of the bytes from the lowest up, as TintAt() needs it.
    if (!piece.one_color)
        piece.tint = {slope([](const SDL_Vertex& corner) { return float(corner.color.b); }),
                      slope([](const SDL_Vertex& corner) { return float(corner.color.g); }),
                      slope([](const SDL_Vertex& corner) { return float(corner.color.r); }),
                      slope([](const SDL_Vertex& corner) { return float(corner.color.a); })};

    // If the fourth corner's texel or tint doesn't fit the slopes of the other three, two triangles are drawn.
    if (v.size() == 4) {
        constexpr float kMaxTexelError = 0.2f, kMaxTintError = 1.5f;
        const auto fits = [&](const SDL_Vertex& d) {
            const float x = d.position.x, y = d.position.y;
            if (std::abs(piece.u(x, y) - u(d)) > kMaxTexelError || std::abs(piece.v(x, y) - w(d)) > kMaxTexelError)
                return false;
            return piece.one_color || (std::abs(piece.tint[0](x, y) - float(d.color.b)) < kMaxTintError &&
                                       std::abs(piece.tint[1](x, y) - float(d.color.g)) < kMaxTintError &&
                                       std::abs(piece.tint[2](x, y) - float(d.color.r)) < kMaxTintError &&
                                       std::abs(piece.tint[3](x, y) - float(d.color.a)) < kMaxTintError);
        };
        // One of the two gave the slopes and fits anyway; the other is the real test. The
        // triangles share the diagonal from corner 0 to 2, and this piece itself isn't recorded.
        if (!fits(v[2]) || !fits(v[3])) {
            const SDL_Vertex other[] = {v[0], v[2], v[3]};
            Note(v.first(3), pixels);
            return Note(other, pixels);
        }
    }
    // A piece that was clipped may begin at any corner. So its outline can look upright although its picture is
    // rotated, and the texels have to be checked, too.
    const float wide = right->position.x - left->position.x, high = bottom->position.y - top->position.y;
    // The picture may drift by less than one texel over the piece's height or width.
    piece.upright = StandsUpright(v) && std::abs(piece.u.dy) * high < 1 && std::abs(piece.v.dx) * wide < 1;
    if (piece.upright) {
        // In an upright piece, u depends only on the column, and v only on the row. If u also changes slightly from row
        // to row, its value in the piece's middle row is used for all rows, and likewise for v. The value in the first
        // row of the screen could lie outside the picture.
        const float x = (v[0].position.x + v[3].position.x) / 2, y = (v[0].position.y + v[1].position.y) / 2;
        piece.u = {piece.u(0, y), piece.u.dx, 0};
        piece.v = {piece.v(x, 0), 0, piece.v.dy};
    } else {
        piece.corners = uint8_t(v.size());
        for (size_t i = 0; i < v.size(); ++i) piece.around[i] = v[i].position;
    }
    // Made from the exact corners, not from the area in pixels, so a shift by a fraction of a
    // pixel counts as a change.
    piece.hash = HashOf(v, pixels.id);
    Spread(piece);
}

// Adds a piece to all tiles that it touches. If it hides a whole tile, the pieces below it are removed from there.
void SoftwareDevice::Spread(const Piece& piece) {
    const auto index = uint32_t(pieces_.size());
    const Area& area = piece.area;
    // The ends are exclusive, hence the - 1: a piece that ends at 64 touches only the first row of
    // tiles, as 63 / 64 is 0.
    for (int row = area.top / kTileHeight; row <= (area.bottom - 1) / kTileHeight; ++row)
        for (int column = area.left / kTileWidth; column <= (area.right - 1) / kTileWidth; ++column) {
            Tile& tile = tiles_[size_t(row * columns_ + column)];
            // The hash starts again as well, so that a change in something hidden doesn't cause
            // the tile to be drawn.
            if (Hides(piece, tile.area)) {
                tile.pieces.clear();
                tile.hash = 0;
            }
            tile.pieces.push_back(index);
            // Depends on the order, too: two pieces that swap places change the tile.
            tile.hash = Mixed(tile.hash, piece.hash);
        }
    pieces_.push_back(piece);
}

// Returns whether a piece is known to hide everything below it in that part.
bool SoftwareDevice::Hides(const Piece& piece, const Area& part) {
    return piece.upright && piece.opaque && piece.area.Holds(part) && IsSolid(piece, part);
}

bool SoftwareDevice::IsSolid(const Piece& piece, const Area& part) {
    // Reads the texels at the centres of the outermost pixels. The 0 stands for the other
    // coordinate, which has no effect in an upright piece. A mirrored picture has u0 > u1, so the
    // ends are sorted below.
    const float u0 = piece.u(float(part.left) + 0.5f, 0), u1 = piece.u(float(part.right) - 0.5f, 0);
    const float v0 = piece.v(0, float(part.top) + 0.5f), v1 = piece.v(0, float(part.bottom) - 0.5f);
    return piece.pixels->IsSolid(std::min(u0, u1), std::min(v0, v1), std::max(u0, u1), std::max(v0, v1));
}

// ---- Drawing ----

void SoftwareDevice::Show() {
    DrawTiles();
    changed_.clear();
    // Emptied only here, so what Read() has drawn before is still reported by the next Show().
    for (Tile& tile : tiles_)
        if (const Area changed = std::exchange(tile.changed, {}); !changed.IsEmpty()) changed_.push_back(changed);
}

Bitmap SoftwareDevice::Read() {
    DrawTiles();
    return canvas_;
}

void SoftwareDevice::DrawTiles() {
    to_draw_.clear();
    for (Tile& tile : tiles_)
        if (tile.hash != tile.shown_hash) to_draw_.push_back(&tile);
    // Each call gets a tile of its own, with its own part of the canvas. The pieces are shared,
    // and only read meanwhile.
    ThreadPool::ParallelFor(
        int(to_draw_.size()), [this](int i) { DrawTile(*to_draw_[size_t(i)]); }, ThreadPool::Priority::Soon);
}

void SoftwareDevice::DrawTile(Tile& tile) {
    // Has to come first: it drops a ground that no longer holds, and counts this drawing.
    const Area changed = NoteShown(tile);
    tile.changed.Include(changed);
    if (tile.times >= Tile::kMinTimesDrawn) {
        tile.times = 0;
        // `still` is the smallest count since the last check. If the lowest 5, 7, 6 and 5 pieces
        // stayed the same, 5 go into the ground, unless it has that many already. A single piece
        // isn't worth it. The first round in a new tile starts with 0, so it never makes a ground.
        if (const size_t still = std::exchange(tile.still, SIZE_MAX); still > std::max<size_t>(tile.in_ground, 1))
            return GrowGround(tile, still);
    }
    // Begins with the highest piece that hides everything below it, or else with the cached ground.
    size_t first = tile.pieces.size();
    while (first > tile.in_ground && !Hides(pieces_[tile.pieces[first - 1]], changed)) --first;
    if (first > tile.in_ground)
        --first;
    else if (first > 0)
        Copy(tile.ground, tile.area, canvas_, {}, changed);
    DrawPieces(tile, first, tile.pieces.size(), changed);
}

// Compares the pieces of a tile with those that the canvas shows. Returns the part where they differ, and notes how
// many of the lowest have stayed the same.
SoftwareDevice::Area SoftwareDevice::NoteShown(Tile& tile) {
    const bool is_new = std::exchange(tile.shown_hash, tile.hash) == Tile::kNoHash;
    std::vector<Shown>& before = tile.shown;
    const size_t old_count = before.size(), count = tile.pieces.size(), fewer = std::min(old_count, count);
    const auto hash = [&](size_t i) { return pieces_[tile.pieces[i]].hash; };
    const auto area = [&](size_t i) { return pieces_[tile.pieces[i]].area.Within(tile.area); };
    // Counts equal pieces from below, then from above, without counting one twice. If A B C
    // becomes A X B C, one is the same below and two above, so only the area of X has changed.
    size_t same = 0, same_above = 0;
    while (same < fewer && before[same].hash == hash(same)) ++same;
    while (same + same_above < fewer && before[old_count - 1 - same_above].hash == hash(count - 1 - same_above))
        ++same_above;

    Area changed{};
    // With equal counts, pieces are compared place by place, so two that move far apart don't make
    // those between them count as changed.
    const bool in_pairs = old_count == count;
    // The old places count, too: what a piece has left must be drawn again.
    for (size_t i = same; i + same_above < old_count; ++i)
        if (!in_pairs || before[i].hash != hash(i)) changed.Include(before[i].area);
    for (size_t i = same; i + same_above < count; ++i)
        if (!in_pairs || before[i].hash != hash(i)) changed.Include(area(i));
    // Only now, since the old areas were needed above. Everything from the first difference is
    // written anew, as pieces further up may have moved to another index.
    before.resize(count);
    for (size_t i = same; i < count; ++i) before[i] = {hash(i), area(i)};

    // A piece within the ground has changed. The bitmap is kept for the next ground, but not used
    // until then.
    if (same < tile.in_ground) tile.in_ground = 0;
    tile.still = std::min(tile.still, same);
    ++tile.times;
    return is_new ? tile.area : changed;
}

void SoftwareDevice::GrowGround(Tile& tile, size_t pieces) {
    // What is in the ground already needn't be drawn again.
    if (tile.in_ground > 0) Copy(tile.ground, tile.area, canvas_, {}, tile.area);
    DrawPieces(tile, tile.in_ground, pieces, tile.area);
    if (!tile.ground) tile.ground = Bitmap(tile.area.right - tile.area.left, tile.area.bottom - tile.area.top);
    // Must come before the remaining pieces are drawn, or those that move would end up in the
    // ground.
    Copy(canvas_, {}, tile.ground, tile.area, tile.area);
    tile.in_ground = pieces;
    DrawPieces(tile, pieces, tile.pieces.size(), tile.area);
}

// Copies a part of the frame. `from_place` and `to_place` tell where in the frame the two bitmaps begin.
void SoftwareDevice::Copy(const Bitmap& from, const Area& from_place, Bitmap& to, const Area& to_place,
                          const Area& part) {
    const int count = part.right - part.left;
    for (int y = part.top; y < part.bottom; ++y) {
        // For a ground that begins at (128, 64), pixel (130, 65) of the frame is column 2 of row
        // 1.
        const uint32_t* source = from.Row(y - from_place.top) + part.left - from_place.left;
        uint32_t* target = to.Row(y - to_place.top) + part.left - to_place.left;
        rows::Prefetch(source + from.width, count);
        rows::Prefetch(target + to.width, count);
        std::copy_n(source, count, target);
    }
}

void SoftwareDevice::DrawPieces(const Tile& tile, size_t from, size_t to, const Area& area) {
    for (size_t i = from; i < to; ++i) {
        const Piece& piece = pieces_[tile.pieces[i]];
        // From the lowest piece to the highest, as each is laid over those before it.
        const Area part = piece.area.Within(area);
        if (part.IsEmpty()) continue;
        if (piece.upright)
            DrawUpright(piece, part);
        else
            DrawTurned(piece, part);
    }
}

void SoftwareDevice::DrawUpright(const Piece& piece, const Area& part) {
    const Bitmap& picture = piece.pixels->bitmap;
    const int count = part.right - part.left;
    const float width = float(piece.area.right - piece.area.left), middle = float(part.left) + 0.5f;
    // The index of the texel under the first pixel: u = 10.5 is the centre of texel 10.
    const float column = piece.u(middle, 0) - 0.5f;
    const bool one_texel = std::abs(piece.u.dx) * width < kTexelTolerance && piece.OneColorInRow() && !piece.shines;
    // One texel for each pixel, so the picture's own rows can be read without sampling. The drift
    // is measured over the whole piece's width, and the columns have to stay inside the picture:
    // with 64 of them, 4 pixels may start at 60, but not at 61.
    const bool own_size = std::abs(piece.u.dx - 1) * width < kTexelTolerance &&
                          std::abs(column - std::round(column)) < kTexelTolerance && column > -0.5f &&
                          column + float(count) < float(picture.width) + 0.5f;
    uint32_t sampled[kTileWidth + rows::kSparePixels];
    float sampled_at = -1e9f;
    // White leaves the colours as they are and opaque pixels let nothing through, so blending
    // would give the same result as copying.
    const bool copied = own_size && piece.one_color && piece.first_tint == rows::kWhite && IsSolid(piece, part);
    for (int y = part.top; y < part.bottom; ++y) {
        uint32_t* target = canvas_.Row(y) + part.left;
        const float v = piece.v(0, float(y) + 0.5f), row = v - 0.5f;
        if (one_texel) {
            FillRow(piece, y, part.left, count);
        } else if (own_size && std::abs(row - std::round(row)) < kTexelTolerance && row > -0.5f &&
                   row < float(picture.height) - 0.5f) {  // in a very flat piece, the row can lie outside the picture
            const uint32_t* source = picture.Row(int(std::round(row))) + int(std::round(column));
            rows::Prefetch(source + picture.width, count);
            if (copied)
                std::copy_n(source, count, target);
            else
                BlendRow(piece, y, part.left, count, source);
        } else {
            // Rows that show the same texels, as in a stretched part, are sampled once.
            if (std::abs(v - sampled_at) > kTexelTolerance) {
                rows::Sample(picture, piece.u(middle, 0), v, piece.u.dx, 0, count, sampled);
                // Holds the v that was sampled, not that of the row before, so small steps add up:
                // at 0.001 texels a row, every 16th row is sampled anew.
                sampled_at = v;
            }
            BlendRow(piece, y, part.left, count, sampled);
        }
    }
}

void SoftwareDevice::DrawTurned(const Piece& piece, const Area& part) {
    const bool one_texel = std::max(std::abs(piece.u.dx), std::abs(piece.v.dx)) * kTileWidth < kTexelTolerance &&
                           piece.OneColorInRow() && !piece.shines;
    for (int y = part.top; y < part.bottom; ++y) {
        const float middle = float(y) + 0.5f;
        // If no side crosses the row, these give a negative count, and the row is skipped.
        float left = 1e9f, right = -1e9f;
        for (size_t i = 0; i < piece.corners; ++i) {
            SDL_FPoint from = piece.around[i], to = piece.around[(i + 1) % piece.corners];
            if (from.y > to.y) std::swap(from, to);  // so that both neighbours of a shared edge get the same points
            // The upper end belongs to a side and the lower one doesn't, so a corner between two
            // sides counts once. Level sides are always skipped, which also keeps the division
            // below from dividing by zero.
            if (middle < from.y || middle >= to.y) continue;
            const float x = from.x + (to.x - from.x) * ((middle - from.y) / (to.y - from.y));
            left = std::min(left, x);
            right = std::max(right, x);
        }
        // A row from 3.2 to 7.5 gets pixels 3 to 6. The centre of pixel 7 lies on the edge and
        // belongs to the neighbour.
        const int first = std::max(FirstCenter(left), part.left),
                  count = std::min(FirstCenter(right), part.right) - first;
        if (count <= 0) continue;
        if (one_texel) {
            FillRow(piece, y, first, count);
            continue;
        }
        const float x = float(first) + 0.5f;
        uint32_t sampled[kTileWidth + rows::kSparePixels];
        rows::Sample(piece.pixels->bitmap, piece.u(x, middle), piece.v(x, middle), piece.u.dx, piece.v.dx, count,
                     sampled);
        BlendRow(piece, y, first, count, sampled);
    }
}

// Fills a row of a plain area.
void SoftwareDevice::FillRow(const Piece& piece, int y, int from, int count) {
    // The middle of the row stands for all of it: callers have checked that texel and tint hardly
    // change along it.
    const float x = float(from) + float(count) / 2, middle = float(y) + 0.5f;
    uint32_t texel[1 + rows::kSparePixels];
    rows::Sample(piece.pixels->bitmap, piece.u(x, middle), piece.v(x, middle), 0, 0, 1, texel);
    rows::Fill(canvas_.Row(y) + from, count, rows::Tinted(texel[0], piece.TintAt(x, middle)));
}

void SoftwareDevice::BlendRow(const Piece& piece, int y, int from, int count, const uint32_t* source) {
    uint32_t* target = canvas_.Row(y) + from;
    const float x = float(from) + 0.5f, middle = float(y) + 0.5f;
    if (piece.OneColorInRow())
        return rows::Blend(target, source, count, piece.TintAt(float(from) + float(count) / 2, middle));
    // The tint changes along the row, so each pixel gets its own, and the tint for the whole row
    // is white.
    uint32_t tints[kTileWidth + rows::kSparePixels];
    for (int i = 0; i < count; ++i) tints[i] = piece.TintAt(x + float(i), middle);
    rows::Blend(target, source, count, rows::kWhite, tints);
}

uint32_t SoftwareDevice::Piece::TintAt(float x, float y) const {
    if (one_color) return first_tint;
    using Floats = float __attribute__((vector_size(16)));
    using Bytes = uint8_t __attribute__((vector_size(4)));
    Floats at{tint[0](x, y), tint[1](x, y), tint[2](x, y), tint[3](x, y)};
    // Rounding, or a fourth corner that fits only roughly, can carry a tint beyond 0 to 255, which
    // a byte can't hold.
    at = at < Floats{} ? Floats{} : at;
    at = at > 255 ? Floats{} + 255 : at;
    // Adding 0.5 rounds to the nearest, and 255.5 still becomes 255. Blue comes first and lands in
    // the lowest byte, so the result is laid out as by Pack().
    return std::bit_cast<uint32_t>(__builtin_convertvector(at + 0.5f, Bytes));
}

std::unique_ptr<PixelDevice> MakeSoftwareDevice(int width, int height) {
    return std::make_unique<SoftwareDevice>(width, height);
}

}  // namespace engine
