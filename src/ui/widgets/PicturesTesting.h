#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>

#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/ShapesTesting.h"

namespace ui {

/// Shows the document "src/<folder>/testing/<name>.xml" and compares it with the picture of the
/// same name beside it. `prepare` is called with the document's instance. `begin` is called with it
/// when all images have loaded, to start endless animations. The picture is taken `seconds` later.
testing::AssertionResult LooksAsItShould(
    const std::string& folder, const std::string& name,
    const std::function<void(toolkit::Element& widgets)>& prepare = {}, float seconds = 0.5f,
    const std::function<void(toolkit::Element& widgets)>& begin = {});

}  // namespace ui
