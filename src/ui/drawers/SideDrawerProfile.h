#pragma once

#include "ui/drawers/SideDrawerBaseOverlay.h"

namespace ui {

class StandardButton;

struct SideDrawerProfileData : SideDrawerBaseOverlayData {
    SideDrawerProfileData() { SetContentAddressable("SideDrawerProfileContent"); }
};

/// The menu of the home screen, which leads to the player's profile, mail and settings. Its body
/// contains a `StandardButtonRow`.
class SideDrawerProfile final : public SideDrawerBaseOverlay<SideDrawerProfileData> {
protected:
    void OnSideDrawerContentLoaded() override;

private:
    StandardButton* AddButton(const char* label, std::function<void()> go);
};

}  // namespace ui
