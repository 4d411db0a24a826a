/*
 * Compares a rendered picture with a stored one, tile by tile, and judges it by the worst tile
 * alone. A small but strong error thus fails, though it would vanish in an average over the whole
 * picture. Failed pictures are written out before the result is returned.
 */
#include "engine/graphics/PictureTesting.h"

#include <algorithm>
#include <cstdlib>

#include "base/Files.h"
#include "engine/graphics/Image.h"

namespace engine {

namespace {

constexpr int kTile = 16;          // pixels
constexpr double kTolerance = 12;  // of 255

struct Tile {
    int X = 0, Y = 0;
    double Difference = 0;  // average of the color channels
};

/// Returns the tile in which two pictures of the same size differ most.
Tile WorstTile(const Image& a, const Image& b) {
    Tile worst;
    for (int y = 0; y < a.Height; y += kTile) {
        for (int x = 0; x < a.Width; x += kTile) {
            // Tiles at the right and bottom edges may be smaller: a width of 40 gives tiles of 16,
            // 16 and 8.
            const int right = std::min(x + kTile, a.Width), bottom = std::min(y + kTile, a.Height);
            int sum = 0;
            for (int row = y; row < bottom; ++row) {
                for (int column = x; column < right; ++column) {
                    for (int channel = 0; channel < 3; ++channel) {
                        sum += std::abs(a.At(column, row)[channel] - b.At(column, row)[channel]);
                    }
                }
            }
            // Dividing by the real size treats cut tiles like full ones. For 8 x 16 pixels, a sum
            // of 4,608 over 384 channel values gives 12, which still passes.
            const double difference = sum / (3.0 * (right - x) * (bottom - y));
            if (difference > worst.Difference) worst = {x, y, difference};
        }
    }
    return worst;
}

}  // namespace

testing::AssertionResult LooksLike(const Image& image, const std::string& path) {
    const std::string file = "src/" + path;
    // Any value of the variable counts, even 0. The file is replaced before it is read, so the
    // picture is then compared with itself.
    if (std::getenv("UPDATE_PICTURES")) base::WriteFile(file, EncodePng(image));
    const Image expected = DecodeImage(base::ReadFile(file));
    const std::string failed = "build/failed/" + path;
    constexpr const char* advice = ". If it is right, run the test with UPDATE_PICTURES=1.";
    // `WorstTile` uses the size of the first picture for both, so sizes have to match before it is
    // called.
    if (image.Width != expected.Width || image.Height != expected.Height) {
        base::WriteFile(failed, EncodePng(image));
        return testing::AssertionFailure() << "has another size, see " << failed << advice;
    }
    const Tile worst = WorstTile(image, expected);
    if (worst.Difference <= kTolerance) return testing::AssertionSuccess();
    base::WriteFile(failed, EncodePng(image));
    return testing::AssertionFailure()
           << "differs by " << worst.Difference << " around (" << worst.X << ", " << worst.Y
           << "), see " << failed << advice;
}

}  // namespace engine
