#pragma once

#include "ui/drawers/SideDrawerBaseOverlay.h"

namespace ui {

class StandardButton;

struct SideDrawerProfileData : SideDrawerBaseOverlayData {
    SideDrawerProfileData() { SetContentAddressable("SideDrawerProfileContent"); }
};

/// The menu of home: to the player's profile, mails and settings. Its body has a
/// `StandardButtonRow`.
class SideDrawerProfile final : public SideDrawerBaseOverlay<SideDrawerProfileData> {
protected:
    void OnSideDrawerContentLoaded() override;

private:
    StandardButton* AddButton(const char* label, std::function<void()> go);
};

}  // namespace ui
