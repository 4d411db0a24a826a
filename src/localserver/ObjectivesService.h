#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "localserver/objectives.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/assets/objectives/client/objectives.fwd.h"
#include "zek/assets/objectives/common/objectives.fwd.h"
#include "zek/assets/proto2any/common/any.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class BulletinService;
class Player;
class Server;

/// Manages the players' objectives, as defined in the config data. Scheduled categories issue
/// objectives at midnight (UTC), as many as they have slots: rotating ones replace all objectives
/// every day, the others only fill free slots. Objectives of immediate categories count from the
/// start. If an update adds one that counts the same as an older one, it begins with the older
/// one's progress.
///
/// If a player reaches an objective but doesn't claim it before it expires, its rewards are sent by
/// mail.
///
/// Brokerage entries of the type "obj" issue an objective, those of the type "objc" complete it.
class ObjectivesService {
public:
    using Any = zek::assets::proto2any::common::Any;
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;
    using ClaimObjectivesResponse = zek::services::objectives::game::v1::ClaimObjectivesResponse;

    explicit ObjectivesService(Server& server);

    /// Adds a callback that runs before objectives are issued, within a step. That happens at each
    /// login and every day. Call it from a feature's constructor.
    void BeforeIssue(std::function<void(Player&)> f) { _beforeIssue.push_back(std::move(f)); }

    // Call the following only within a step of the player.

    /// Advances the objectives of this type by the number of steps that `stepsFor` returns for
    /// their data. Call it when the player has done what they count.
    void Count(Player& player, const std::string& type,
               const std::function<int32_t(const Any& data)>& stepsFor);
    /// Advances the objectives that add up statistics of the player's team, such as its hits. Call
    /// it at the end of each fight, with the player's report.
    void CountFight(
        Player& player,
        const trov::assets::fighting::common::encounters::FightEncounterResolveData& report);
    /// Claims all claimable objectives of the category.
    ClaimObjectivesResponse ClaimCategory(Player& player, const std::string& category);
    /// Resets the player's progress in all objectives of the category. Returns the rewards that
    /// were unclaimed.
    Entries BeginAnew(Player& player, const std::string& category);

private:
    using Objective = zek::assets::objectives::common::Objective;
    using Category = zek::assets::objectives::client::Category;
    using ObjectiveState = zek::services::objectives::game::v1::ObjectiveState;
    using IssueObjectivesResponse = zek::services::objectives::game::v1::IssueObjectivesResponse;
    using Definitions = std::map<std::string, std::shared_ptr<const Objective>>;

    void HandleDebug(Server& server);

    Definitions All() const;  ///< by the ids that clients use
    /// Returns the player's objectives, after deleting the expired ones.
    SavedObjectives& Of(Player& player);
    /// Sends the rewards of objectives that the player didn't claim in time by mail.
    void SendUnclaimed(Player& player, const Entries& rewards);
    IssueObjectivesResponse Issue(Player& player);
    void IssueCategory(Player& player, const Category& category, const Definitions& all,
                       IssueObjectivesResponse& reply);
    /// Returns the state of an objective that the player can make progress in; null for any other.
    ObjectiveState* FindActive(Player& player, const std::string& id, const Definitions& all);
    void Advance(Player& player, const std::string& id, int32_t steps, const Definitions& all);
    ClaimObjectivesResponse Claim(Player& player, const std::vector<std::string>& ids);

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    BulletinService& _mails;
    std::vector<std::function<void(Player&)>> _beforeIssue;
};

}  // namespace localserver
