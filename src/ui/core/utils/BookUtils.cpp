/*
 * Gathers the books of one campaign type into a flat list, keeping the order of the campaigns and
 * their volumes.
 */
#include "ui/core/utils/BookUtils.h"

#include "missions/campaigns/CampaignManager.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {

std::vector<missions::campaigns::BookPtr> BookUtils::GetCampaignBooks(
    missions::campaigns::CampaignType campaignType, bool includeDebug) {
    std::vector<missions::campaigns::BookPtr> books;
    const auto* const manager =
        GameUIManager::ManagerOfType<missions::campaigns::CampaignManager>();
    // Without a campaign manager the result is empty, just as if no campaign matched.
    if (!manager) return books;
    for (const auto& campaign : manager->Campaigns()) {
        if (campaign->Type() != campaignType) continue;
        for (const auto& volume : campaign->Volumes()) {
            // Debug volumes are skipped as a whole, with their books, unless the caller asks for
            // them.
            if (volume->IsDebug() && !includeDebug) continue;
            const auto& own = volume->BooksDetails();
            books.insert(books.end(), own.begin(), own.end());
        }
    }
    return books;
}

}  // namespace ui
