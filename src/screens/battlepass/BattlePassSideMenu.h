#pragma once

#include "ui/foundation/screens/Screen.h"

namespace ui {

struct BattlePassSideMenuData : ScreenData {
    BattlePassSideMenuData();
};

/// Leads from one of the season's screens to the other, beside them. It stays for as long as one of
/// them is on show.
class BattlePassSideMenu final : public Screen<BattlePassSideMenuData> {
public:
    /// What each of the season's screens does when it comes.
    static void Open();

protected:
    void Bind() override;

private:
    void Highlight(const std::string& screen);
};

}  // namespace ui
