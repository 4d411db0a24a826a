#pragma once

#include <google/protobuf/wrappers.pb.h>
#include <gtest/gtest.h>

#include <string>

#include "base/Files.h"
#include "base/TestFolder.h"
#include "base/WorkerPool.h"
#include "economy/objectives/ObjectivesManager.h"
#include "economy/testing/EconomyTest.h"
#include "localserver/CampaignsService.h"
#include "localserver/MissionsService.h"
#include "localserver/PackConfig.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/ClockManager.h"

namespace missions {

/// The map in one line: the nodes by "*" where the player stands, "!" what he may choose, "-" what
/// he can't reach, "x" what is locked, "+" what he has completed, "o" what he has in earlier tries;
/// then closed gates, and attachments with their anchors.
inline std::string Dump(const MapWithState& map) {
    std::string text;
    for (const NodePtr& node : map.Nodes()) {
        text += (text.empty() ? "" : " ") + node->ID();
        if (node == map.HereNode()) text += "*";
        if (node->IsHere() != (node == map.HereNode())) text += "?";
        if (node->Reachability() == MapElementReachability::Choosable) text += "!";
        if (node->Reachability() == MapElementReachability::Unreachable) text += "-";
        if (node->IsLocked()) text += "x";
        if (node->Complete() == MapElementComplete::Completed) text += "+";
        if (node->Complete() == MapElementComplete::PreviouslyCompleted) text += "o";
    }
    for (const GatePtr& gate : map.Gates()) {
        if (!gate->IsOpened()) text += " [" + gate->ID() + "]";
    }
    for (const auto& attachment : map.Attachments()) {
        if (attachment->IsVisible()) {
            text += " " + attachment->ID() + "@" +
                    (attachment->Anchor() ? attachment->Anchor()->ID() : "nowhere");
        }
    }
    return text;
}

/// Clients of a server that has the program's own missions and campaigns.
class MissionsTest : public economy::EconomyTest {
protected:
    using CampaignManager = campaigns::CampaignManager;

    /// With `more` managers than the missions'.
    explicit MissionsTest(const ManagerTypes& more = {}) : EconomyTest(Managers(more)) {
        client.Server.Get<localserver::BuffsService>();
        client.Server.Get<localserver::CampaignsService>();
    }

    void LoadContent() {
        const base::TestFolder folder;
        for (const char* name : {"missions", "campaigns", "leaderboards", "server-missions"}) {
            const auto config = base::ReadFile("content/config/" + std::string(name) + ".json");
            base::WriteFile(folder / (std::string(name) + ".chunk"),
                            localserver::ReadConfig(config).SerializeAsString());
        }
        client.Assets.Load(folder / "");
        client.LoadAssets();
        Give("rss", "energy/mission", 100);
        Give("rss", "currency/sc", 1000);
    }

    void Login(const platform::TestPlayer& player) {
        player.Get<platform::NotificationsManager>().OnLogin().Get();
        player.Get<economy::InventoryManager>().OnLogin().Get();
        const auto campaigns = player.Get<CampaignManager>().OnLogin();
        player.Get<MissionManager>().OnLogin().Get();
        campaigns.Get();
        // What they read of the config data from now on.
        const auto idle = player.Get<platform::AssetManager>().WaitUntilIdle(1);
        platform::RunFramesUntil([&] {
            player.Root->Update();
            return idle.IsDone();
        });
    }
    void Login() { Login(client); }

    /// The mission with its map, once its definition has come.
    MissionPtr Open(const std::string& id) {
        const MissionPtr mission = missions.GetMission(id);
        _opened.Add(mission->AssetObservable().Subscribe([](const auto&) {}));
        platform::RunFramesUntil([&] {
            client.Root->Update();
            return mission->Map() != nullptr;
        });
        return mission;
    }

    /// Until the client has taken what was pushed.
    void AwaitPushes() {
        bool isThere = false;
        const auto sub = client.Get<platform::NotificationsManager>()
                             .ObserveNotification<google::protobuf::StringValue>()
                             .ObserveOnMainThread()
                             .Subscribe([&] { isThere = true; });
        client.Pushes.Push(google::protobuf::StringValue());
        WaitFor([&] { return isThere; });
    }

    MissionManager& missions = client.Get<MissionManager>();
    CampaignManager& campaigns = client.Get<CampaignManager>();

private:
    static ManagerTypes Managers(const ManagerTypes& more) {
        using platform::CreateManager;
        ManagerTypes all = {CreateManager<platform::BuffsManager>,
                            CreateManager<economy::objectives::ObjectivesManager>,
                            CreateManager<CampaignManager>, CreateManager<MissionManager>};
        all.insert(all.end(), more.begin(), more.end());
        return all;
    }

    base::DisposableCollection _opened;
};

}  // namespace missions
