#pragma once

#include <gtest/gtest.h>

#include <string>

namespace engine {

struct Image;

/// Compares a picture with the file at a path below src/. Drivers round differently, so the color
/// channels may differ by up to 12 of 255, averaged over each tile of 16 by 16 pixels. A picture
/// that fails is written to build/failed; with UPDATE_PICTURES=1, it replaces the file.
testing::AssertionResult LooksLike(const Image& image, const std::string& path);

}  // namespace engine
