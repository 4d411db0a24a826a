#pragma once

#include <gtest/gtest.h>

#include <string>

namespace engine {

struct Image;

/// Compares a picture with the file at a path below src/. Drivers round differently, so in each
/// tile of 16 by 16 pixels the colour channels may differ by some of 255 on average. A picture that
/// fails is left beside the build; with UPDATE_PICTURES=1 it becomes the file.
testing::AssertionResult LooksLike(const Image& image, const std::string& path);

}  // namespace engine
