#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>

#include "engine/graphics/Image.h"

namespace ui {

/// Compares an image of 1280 × 720 with the reference image at `path`, which is relative to the
/// source folder and has no extension. `picture` renders the image for a given width. If the
/// environment variable MORE_PICTURES is set, the images for the aspect ratios 4:3 and 20:9 are
/// also written to build/pictures, for review.
testing::AssertionResult LooksInEachShape(const std::string& path,
                                          const std::function<engine::Image(float width)>& picture);

}  // namespace ui
