#pragma once

#include <vector>

#include "missions/campaigns/CampaignWithState.h"

namespace ui::BookUtils {

/// The books of all campaigns of that type, volume by volume: once for each volume that has them.
std::vector<missions::campaigns::BookPtr> GetCampaignBooks(
    missions::campaigns::CampaignType campaignType, bool includeDebug);

}  // namespace ui::BookUtils
