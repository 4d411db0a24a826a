#pragma once

#include "economy/testing/EconomyTest.h"

namespace ui {

/// The interface knows the program's own heroes with their looks, none of whom the player has, and
/// all things there are.
class HeroCatalogTest : public economy::EconomyTest {
protected:
    /// With `more` managers, and the config of more systems.
    explicit HeroCatalogTest(const ManagerTypes& more = {}, std::vector<std::string> config = {});
    ~HeroCatalogTest() override;
};

}  // namespace ui
