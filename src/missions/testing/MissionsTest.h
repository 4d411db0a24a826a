#pragma once

#include <string>

#include "economy/testing/EconomyTest.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/state/MissionManager.h"

namespace missions {

/// The map in one line: the nodes by "*" where the player stands, "!" what he may choose, "-" what
/// he can't reach, "x" what is locked, "+" what he has completed, "o" what he has in earlier tries;
/// then closed gates, and attachments with their anchors.
std::string Dump(const MapWithState& map);

/// Clients of a server that has the program's own missions and campaigns.
class MissionsTest : public economy::EconomyTest {
protected:
    using CampaignManager = campaigns::CampaignManager;

    /// With `more` managers than the missions'.
    explicit MissionsTest(const ManagerTypes& more = {});

    void LoadContent();

    void Login(const platform::TestPlayer& player);
    void Login() { Login(client); }

    /// The mission with its map, once its definition has come.
    MissionPtr Open(const std::string& id);

    /// Waits until the client has taken what was pushed.
    void AwaitPushes();

    MissionManager& missions = client.Get<MissionManager>();
    CampaignManager& campaigns = client.Get<CampaignManager>();

private:
    base::DisposableCollection _opened;
};

}  // namespace missions
