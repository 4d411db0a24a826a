#pragma once

#include "economy/testing/EconomyTest.h"

namespace ui {

/// For tests: provides all items and all of the game's heroes with their images. The player owns
/// none of them.
class HeroCatalogTest : public economy::EconomyTest {
protected:
    /// `more` adds managers, and `config` the config of further systems.
    explicit HeroCatalogTest(const ManagerTypes& more = {}, std::vector<std::string> config = {});
    ~HeroCatalogTest() override;
};

}  // namespace ui
