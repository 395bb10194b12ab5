/*
 * Checks that painted pictures are kept on disk and come back unchanged. Each test points the
 * shared disk cache at a new temporary folder, then asks for pictures with a paint function that
 * records whether it was called. That flag tells a picture from the cache apart from a new one.
 * The tests change keys, damage the stored file and overfill the cache to see when painting
 * happens again.
 */
#include "engine/draw/picture_cache.h"

#include <gtest/gtest.h>
#include <stdlib.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <thread>
#include <vector>

#include "engine/base/disk_cache.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

constexpr uintmax_t kMostBytes = 48 << 20;

class PictureCacheTest : public testing::Test {
protected:
    PictureCacheTest() {
        // mkdtemp replaces the six X in place, so the name has to be a string of its own that can
        // be written to.
        std::string name = (fs::temp_directory_path() / "pictures-XXXXXX").string();
        folder_ = mkdtemp(name.data());
        SharedDiskCache().Open(folder_, kMostBytes, 0);
    }
    ~PictureCacheTest() override {
        // The shared cache outlives the test, so it is taken off the folder before the folder is
        // deleted.
        SharedDiskCache().Open({});
        fs::remove_all(folder_);
    }

    // Gets a picture, and returns whether it had to be painted.
    bool Paints(const PictureCache::Key& wanted) {
        bool paints = false;
        const Bitmap picture = PictureCache::Get(wanted, [&] {
            paints = true;
            std::this_thread::sleep_for(std::chrono::milliseconds(25));  // faster pictures aren't cached
            Bitmap painted(wanted.width, wanted.height);
            // The colour depends on the content hash, so an outdated picture with the right size
            // would still fail the comparison of pixels below.
            std::ranges::fill(painted.pixels, 0xff102030u + wanted.content_hash);
            return painted;
        });
        EXPECT_EQ(picture.width, wanted.width);
        EXPECT_EQ(picture.height, wanted.height);
        for (const uint32_t pixel : picture.pixels) EXPECT_EQ(pixel, 0xff102030u + wanted.content_hash);
        return paints;
    }

    // The expectation doesn't stop the test, but with no file at all, at(0) throws instead of
    // returning a bad path.
    fs::path OnlyFile() const {
        std::vector<fs::path> files;
        for (const auto& entry : fs::recursive_directory_iterator(folder_))
            if (entry.is_regular_file()) files.push_back(entry.path());
        EXPECT_EQ(files.size(), 1u);
        return files.at(0);
    }

    fs::path folder_;
};

}  // namespace

TEST_F(PictureCacheTest, PaintsAgainOnlyAfterTheContentOrTheSizeHasChanged) {
    EXPECT_TRUE(Paints({"lake", 8, 4, 1}));
    EXPECT_FALSE(Paints({"lake", 8, 4, 1}));
    EXPECT_TRUE(Paints({"lake", 8, 4, 2}));
    EXPECT_FALSE(Paints({"lake", 8, 4, 2}));
    EXPECT_TRUE(Paints({"lake", 4, 8, 2}));
    OnlyFile();  // checks that the outdated versions are gone
}

TEST_F(PictureCacheTest, PaintsAgainWhenTheFileIsDamaged) {
    const PictureCache::Key lake{"lake", 8, 4};
    EXPECT_TRUE(Paints(lake));
    // Only the end is missing, so the beginning of the file still looks intact.
    fs::resize_file(OnlyFile(), fs::file_size(OnlyFile()) - 5);
    EXPECT_TRUE(Paints(lake)) << "the file was cut off";
    {
        // The block closes the file, which writes the changed byte to disk before the cache reads
        // it again.
        std::fstream file(OnlyFile(), std::ios::in | std::ios::out | std::ios::binary);
        file.seekp(-9, std::ios::end);
        file.put('\0');
    }
    EXPECT_TRUE(Paints(lake)) << "the file is complete, but one of its bytes is wrong";
    EXPECT_FALSE(Paints(lake));
}

TEST_F(PictureCacheTest, CompressesWithoutLoss) {
    Bitmap painted(301, 97);
    for (int y = 0; y < painted.height; ++y)
        for (int x = 0; x < painted.width; ++x) {
            // The wave stays between 30 and 210, and the noise adds at most 2, so no channel
            // exceeds 255 and spills into the next one.
            const auto wave = uint32_t(120 + 90 * std::sin(float(x) / 30) * std::cos(float(y) / 17));
            // Three bands: opaque, partly transparent with alpha from 100 to 199, and empty.
            // Colours are multiplied by alpha, so the empty band is all zeros.
            const uint32_t alpha = x < 100   ? 255
                                   : x < 200 ? uint32_t(x)
                                             : 0,
                           noise = uint32_t(x * 7919 + y * 104729) % 3;
            painted.Row(y)[x] = alpha << 24 | (wave * alpha / 255) << 16 | ((wave / 2 + noise) * alpha / 255) << 8 |
                                (y == 50 ? alpha : 0);
        }
    const auto paint = [&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(25));
        return painted;
    };
    PictureCache::Get({"wave", 301, 97}, paint);
    // This paint function would give an empty picture, so equal pixels can only have come from the
    // cache.
    const Bitmap kept = PictureCache::Get({"wave", 301, 97}, [] { return Bitmap(); });
    EXPECT_EQ(kept.pixels, painted.pixels);
    // A pixel takes 4 bytes, so the file must be at least a quarter smaller than the raw 116788
    // bytes.
    EXPECT_LT(fs::file_size(OnlyFile()), painted.pixels.size() * 3);
}

TEST_F(PictureCacheTest, DeletesTheLeastRecentlyUsedWhenFull) {
    const auto fill = [&](const std::string& name) {  // noise, which can't be compressed
        return PictureCache::Get({name, 1400, 1050}, [] {
            std::this_thread::sleep_for(std::chrono::milliseconds(25));
            Bitmap noise(1400, 1050);
            uint32_t seed = 1;
            for (uint32_t& pixel : noise.pixels) pixel = seed = seed * 1664525 + 1013904223;
            return noise;
        });
    };
    EXPECT_TRUE(Paints({"lake", 8, 4}));
    // Each picture has 1400 * 1050 * 4 = 5.88 million bytes. Eight fit into the 50.3 million
    // allowed, the ninth doesn't. Asking for the lake after the sixth makes it more recent than
    // those six, so they have to go first.
    for (int i = 0; i < 9; ++i) {
        fill("noise " + std::to_string(i));
        if (i == 5) EXPECT_FALSE(Paints({"lake", 8, 4})) << "the lake should still be cached";
    }
    uintmax_t all = 0;
    for (const auto& entry : fs::recursive_directory_iterator(folder_))
        if (entry.is_regular_file()) all += entry.file_size();
    EXPECT_LT(all, kMostBytes);
    EXPECT_FALSE(Paints({"lake", 8, 4}));
}
