#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

#include "base/Files.h"
#include "engine/graphics/Image.h"

namespace engine {

/// Compares a picture with the file at a path below src/. Drivers round differently, so the colour
/// channels may differ by 2 of 255 on average. A picture that fails is left beside the build; with
/// UPDATE_PICTURES=1 it becomes the file.
inline testing::AssertionResult LooksLike(const Image& image, const std::string& path) {
    const std::string file = "src/" + path;
    if (std::getenv("UPDATE_PICTURES")) base::WriteFile(file, EncodePng(image));
    const double difference = Difference(image, DecodeImage(base::ReadFile(file)));
    if (difference <= 2) return testing::AssertionSuccess();
    const std::string failed = "build/failed/" + path;
    base::WriteFile(failed, EncodePng(image));
    return testing::AssertionFailure() << "differs by " << difference << ", see " << failed;
}

}  // namespace engine
