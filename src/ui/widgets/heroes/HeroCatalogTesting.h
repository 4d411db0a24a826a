#pragma once

#include <string>

#include "economy/testing/EconomyTest.h"

namespace ui {

/// The interface knows the program's own heroes, none of whom the player has.
class HeroCatalogTest : public economy::EconomyTest {
protected:
    /// One of them has the cosmetic "cosmetic/<hero>", with that portrait.
    HeroCatalogTest(const std::string& hero, const std::string& portrait);
    ~HeroCatalogTest() override;
};

}  // namespace ui
