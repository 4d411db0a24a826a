#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "localserver/objectives.pb.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/assets/objectives/client/objectives.fwd.h"
#include "zek/assets/objectives/common/objectives.fwd.h"
#include "zek/assets/proto2any/common/any.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class Player;
class Server;

/// The players' objectives, by the config data. Scheduled categories are issued at midnight, as
/// many at once as they have slots: in a rotation others each day, else only where slots are free.
/// Objectives of immediate categories count from the start.
///
/// An entry of the type "obj" issues an objective, one of "objc" completes it.
class ObjectivesService {
public:
    using Any = zek::assets::proto2any::common::Any;
    using ClaimObjectivesResponse = zek::services::objectives::game::v1::ClaimObjectivesResponse;

    explicit ObjectivesService(Server& server);

    // Within a step of the player's.

    /// The player has done something that objectives of this type count, if their data means it.
    void Count(Player& player, const std::string& type,
               const std::function<bool(const Any& data)>& means);
    /// Pays for all of the category that can be claimed.
    ClaimObjectivesResponse ClaimCategory(Player& player, const std::string& category);
    /// Forgets how far the player is with those of the category.
    void BeginAnew(Player& player, const std::string& category);

private:
    using Objective = zek::assets::objectives::common::Objective;
    using Category = zek::assets::objectives::client::Category;
    using ObjectiveState = zek::services::objectives::game::v1::ObjectiveState;
    using IssueObjectivesResponse = zek::services::objectives::game::v1::IssueObjectivesResponse;
    using Definitions = std::map<std::string, std::shared_ptr<const Objective>>;

    void HandleDebug(Server& server);

    Definitions All() const;  ///< by the ids that clients know
    /// The player's objectives without what has expired.
    SavedObjectives& Of(Player& player);
    IssueObjectivesResponse Issue(Player& player);
    void IssueCategory(Player& player, const Category& category, const Definitions& all,
                       IssueObjectivesResponse& reply);
    /// The state of one that the player is at; null for any other.
    ObjectiveState* FindActive(Player& player, const std::string& id, const Definitions& all);
    void Advance(Player& player, const std::string& id, int32_t steps, const Definitions& all);
    ClaimObjectivesResponse Claim(Player& player, const std::vector<std::string>& ids);

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
};

}  // namespace localserver
