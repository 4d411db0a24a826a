#pragma once

#include "ui/foundation/screens/Screen.h"

namespace ui {

struct BattlePassSideMenuData : ScreenData {
    BattlePassSideMenuData();
};

/// A menu beside the season's screens that switches between them. It closes when the player leaves
/// them for any other screen.
class BattlePassSideMenu final : public Screen<BattlePassSideMenuData> {
public:
    /// Opens the menu if it isn't open yet. Each of the season's screens calls this.
    static void Open();

protected:
    void Bind() override;

private:
    void Highlight(const std::string& screen);
};

}  // namespace ui
