#pragma once

#include <vector>

#include "missions/campaigns/CampaignWithState.h"

namespace ui::BookUtils {

/// Returns the books of all campaigns of that type, volume by volume. A book that belongs to
/// several volumes is included once for each of them.
std::vector<missions::campaigns::BookPtr> GetCampaignBooks(
    missions::campaigns::CampaignType campaignType, bool includeDebug);

}  // namespace ui::BookUtils
