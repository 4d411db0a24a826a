#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>

#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/ShapesTesting.h"

namespace ui {

/// Shows "<folder>/testing/<name>.xml", a folder of `src/`, and compares it with the picture of
/// that name beside it. `prepare` is given the document's instance, and so is `begin` once all its
/// pictures are there: for what never rests.
testing::AssertionResult LooksAsItShould(
    const std::string& folder, const std::string& name,
    const std::function<void(toolkit::Element& widgets)>& prepare = {}, float seconds = 0.5f,
    const std::function<void(toolkit::Element& widgets)>& begin = {});

}  // namespace ui
