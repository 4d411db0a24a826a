/*
 * Sets up clients with the managers of missions, feeds them converted game content and describes
 * maps as text for comparison in tests. `LoadContent` works on the fixture's own client, while
 * `Login` can take any player. The helpers that wait for loading run frames and update the
 * client's root in a loop, because they block the test until a condition holds.
 */
#include "missions/testing/MissionsTest.h"

#include <google/protobuf/wrappers.pb.h>

#include "base/Files.h"
#include "base/TestFolder.h"
#include "base/testing/Waiting.h"
#include "economy/objectives/ObjectivesManager.h"
#include "lattix/assets/visual_scripts/common/visual_scripts.pb.h"
#include "localserver/BuffsService.h"
#include "localserver/CampaignsService.h"
#include "localserver/PackConfig.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/data/AssetManager.h"
#include "platform/notifications/NotificationsManager.h"

namespace missions {

namespace {

// The managers of `more` come last, after those that each test of missions gets.
platform::TestPlayer::ManagerTypes Managers(const platform::TestPlayer::ManagerTypes& more) {
    using platform::CreateManager;
    platform::TestPlayer::ManagerTypes all = {CreateManager<platform::BuffsManager>,
                                              CreateManager<economy::objectives::ObjectivesManager>,
                                              CreateManager<campaigns::CampaignManager>,
                                              CreateManager<MissionManager>};
    all.insert(all.end(), more.begin(), more.end());
    return all;
}

}  // namespace

std::string Dump(const MapWithState& map) {
    // For example, "a*+ b! c-x [g] t@b" means that the player is on the completed node a, b can be
    // chosen, c is unreachable and locked, gate g is closed, and attachment t is visible at b.
    // Reachable and incomplete nodes get no mark for these states.
    std::string text;
    for (const NodePtr& node : map.Nodes()) {
        text += (text.empty() ? "" : " ") + node->ID();
        if (node == map.HereNode()) text += "*";
        // Marks a contradiction between the node's own flag and the map's current node, so that it
        // shows up in a comparison of the text.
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
        // Hidden attachments are left out; a visible one without an anchor is "nowhere".
        if (attachment->IsVisible()) {
            text += " " + attachment->ID() + "@" +
                    (attachment->Anchor() ? attachment->Anchor()->ID() : "nowhere");
        }
    }
    return text;
}

MissionsTest::MissionsTest(const ManagerTypes& more) : EconomyTest(Managers(more)) {
    client.Server.Get<localserver::BuffsService>();
    client.Server.Get<localserver::CampaignsService>();
}

void MissionsTest::LoadContent() {
    // Some missions contain this message type, which must be linked for parsing them.
    google::protobuf::LinkMessageReflection<
        lattix::assets::visual_scripts::common::LattixVariablesInstance>();
    const base::TestFolder folder;
    // Each JSON file becomes a serialized chunk of the same name, such as "missions.chunk". All of
    // them have to be written before the folder is loaded below.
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

void MissionsTest::Login(const platform::TestPlayer& player) {
    player.Get<platform::NotificationsManager>().OnLogin().Get();
    player.Get<economy::InventoryManager>().OnLogin().Get();
    // Started before the login of the missions but awaited after it, so the two can overlap.
    // Notifications and inventory are finished by then.
    const auto campaigns = player.Get<CampaignManager>().OnLogin();
    player.Get<MissionManager>().OnLogin().Get();
    campaigns.Get();
    // Wait for the config data that the managers load from now on.
    const auto idle = player.Get<platform::AssetManager>().WaitUntilIdle(1);
    base::RunFramesUntil([&] {
        // Updates the root of the given player, who needn't be the fixture's own client.
        player.Root->Update();
        return idle.IsDone();
    });
}

MissionPtr MissionsTest::Open(const std::string& id) {
    const MissionPtr mission = missions.GetMission(id);
    // The observer ignores the values; what counts is the subscription, which `_opened` keeps
    // beyond this call.
    _opened.Add(mission->AssetObservable().Subscribe([](const auto&) {}));
    base::RunFramesUntil([&] {
        client.Root->Update();
        return mission->Map() != nullptr;
    });
    return mission;
}

void MissionsTest::AwaitPushes() {
    bool isThere = false;
    // Subscribes before the push, so that the marker can't be missed. The empty message is pushed
    // behind the earlier ones, and its arrival on the main thread shows that they have had their
    // turn.
    const auto sub = client.Get<platform::NotificationsManager>()
                         .ObserveNotification<google::protobuf::StringValue>()
                         .ObserveOnMainThread()
                         .Subscribe([&] { isThere = true; });
    client.Pushes.Push(google::protobuf::StringValue());
    WaitFor([&] { return isThere; });
}

}  // namespace missions
