#pragma once

#include <map>
#include <mutex>
#include <string>
#include <utility>

#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"
#include "zek/services/brokerage/game/choices.pb.h"

namespace localserver {

class NotificationsService;
class Server;

/// Keeps what the player has of each thing, and the rewards to choose from; one purse for all
/// players. Any thread.
class BrokerageService {
public:
    using BrokerageChoice = zek::services::brokerage::game::BrokerageChoice;

    BrokerageService(Server& server, NotificationsService& notifications);

    /// Lets the player choose, until the picks are made.
    void Offer(const BrokerageChoice& choice);

private:
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;
    using ResolveChoiceRequest = zek::services::brokerage::game::ResolveChoiceRequest;

    /// Fails with the entry that there is too little of.
    void Check(const Entries& costs) const;
    ExchangeResult Exchange(const Entries& entries, int sign);
    ExchangeResult Resolve(const ResolveChoiceRequest& request);

    NotificationsService& _notifications;
    std::mutex _lock;
    std::map<std::pair<std::string, std::string>, double> _balances;  ///< by type and id
    std::map<std::string, BrokerageChoice> _choices;
    int _lastTransaction = 0;
};

}  // namespace localserver
