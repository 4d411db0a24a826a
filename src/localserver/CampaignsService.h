#pragma once

#include <string>

#include "missions/services/campaigns/game/v1/campaigns.fwd.h"

namespace localserver {

class AssetsService;
class MissionsService;
class Player;
class Server;

/// Remembers which volumes and books the players have selected, and counts what they complete. A
/// new player finds the first volume open.
class CampaignsService {
public:
    explicit CampaignsService(Server& server);

private:
    using CampaignState = missions::services::campaigns::game::v1::CampaignState;
    using BookStatus = missions::services::campaigns::game::v1::BookStatus;

    CampaignState& Of(Player& player, const std::string& campaignId);
    /// Without missions where there is no such book.
    BookStatus StatusOf(Player& player, const std::string& bookId);

    AssetsService& _assets;
    MissionsService& _missions;
};

}  // namespace localserver
