#pragma once

#include <string>

#include "economy/testing/EconomyTest.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/state/MissionManager.h"

namespace missions {

/// Describes the map in one line. First come the nodes, with marks: "*" has the player, "!" can be
/// chosen, "-" is unreachable, "x" is locked, "+" is completed, "o" was completed in an earlier
/// attempt. Closed gates follow, and attachments with their anchors.
std::string Dump(const MapWithState& map);

/// A fixture with clients of a test server, which can load the game's own missions and campaigns.
class MissionsTest : public economy::EconomyTest {
protected:
    using CampaignManager = campaigns::CampaignManager;

    /// Creates the clients with the managers of missions and those in `more`.
    explicit MissionsTest(const ManagerTypes& more = {});

    void LoadContent();

    void Login(const platform::TestPlayer& player);
    void Login() { Login(client); }

    /// Returns the mission after its definition and its map have been loaded.
    MissionPtr Open(const std::string& id);

    /// Waits until the client has processed everything pushed so far.
    void AwaitPushes();

    MissionManager& missions = client.Get<MissionManager>();
    CampaignManager& campaigns = client.Get<CampaignManager>();

private:
    base::DisposableCollection _opened;
};

}  // namespace missions
