#pragma once

#include <string>

#include "missions/services/campaigns/game/v1/campaigns.fwd.h"

namespace localserver {

class AssetsService;
class MissionsService;
class Player;
class Server;

/// Stores which volumes and books the players have selected, and reports how often they have
/// completed a book's missions. New players start with the first volume selected.
class CampaignsService {
public:
    explicit CampaignsService(Server& server);

private:
    using CampaignState = missions::services::campaigns::game::v1::CampaignState;
    using BookStatus = missions::services::campaigns::game::v1::BookStatus;

    CampaignState& Of(Player& player, const std::string& campaignId);
    /// Returns the status without missions if the book doesn't exist.
    BookStatus StatusOf(Player& player, const std::string& bookId);

    AssetsService& _assets;
    MissionsService& _missions;
};

}  // namespace localserver
