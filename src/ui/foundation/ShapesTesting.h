#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>

#include "engine/graphics/Image.h"

namespace ui {

/// Compares a picture on a screen of 1280 × 720 with the one at `path`, without its ending, in the
/// source folder. `picture` takes one for a width. With MORE_PICTURES=1 those at 4:3 and 20:9 are
/// left in build/pictures, to be looked at.
testing::AssertionResult LooksInEachShape(const std::string& path,
                                          const std::function<engine::Image(float width)>& picture);

}  // namespace ui
