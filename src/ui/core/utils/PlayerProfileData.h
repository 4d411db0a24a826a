#pragma once

#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// The data of the screen "PlayerProfile".
struct PlayerProfileData : ScreenData {
    explicit PlayerProfileData(std::string playerId = {}) : PlayerId(std::move(playerId)) {
        BgType = TrovBackgroundType::PROFILE;
        HeaderState = TrovHeaderState::SHOW_BACK;
        HeaderTitle = PlayerProfileStrings::ProfileTitle;
    }

    std::string PlayerId;  ///< empty for the local player
    bool IsLocalPlayer() const { return PlayerId.empty(); }
};

}  // namespace ui
