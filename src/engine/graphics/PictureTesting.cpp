#include "engine/graphics/PictureTesting.h"

#include <cstdlib>

#include "base/Files.h"
#include "engine/graphics/Image.h"

namespace engine {

testing::AssertionResult LooksLike(const Image& image, const std::string& path) {
    const std::string file = "src/" + path;
    if (std::getenv("UPDATE_PICTURES")) base::WriteFile(file, EncodePng(image));
    const double difference = Difference(image, DecodeImage(base::ReadFile(file)));
    if (difference <= 2) return testing::AssertionSuccess();
    const std::string failed = "build/failed/" + path;
    base::WriteFile(failed, EncodePng(image));
    return testing::AssertionFailure() << "differs by " << difference << ", see " << failed;
}

}  // namespace engine
