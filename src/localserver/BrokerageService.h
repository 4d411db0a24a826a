#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"
#include "zek/services/brokerage/game/choices.fwd.h"

namespace localserver {

class Player;
class Server;

/// What a feature does for the brokerage entries of its type codes. All within a step of the
/// player's: what throws undoes the whole exchange.
struct Broker {
    using Entry = zek::assets::brokerage::common::BrokerageEntryAsset;
    using LedgerResult = zek::services::brokerage::common::LedgerResult;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;

    /// How much the player has of it.
    std::function<double(Player&, const Entry&)> Balance;
    /// Gives `line.q()` of it, or takes it if that is negative; there is enough. May add to the
    /// ledger's line, and give more: that is listed as what came of this entry.
    std::function<void(Player&, const Entry&, LedgerResult& line)> Apply;
    /// May be left out. Runs once an exchange with such entries is complete: pushes what it has
    /// changed.
    std::function<void(Player&, const ExchangeResult&)> Changed;
};

/// Exchanges what players own. Each feature registers a broker for its type codes; of all else the
/// service keeps the balances itself. Also keeps the rewards that players choose from.
class BrokerageService {
public:
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;
    using BrokerageChoice = zek::services::brokerage::game::BrokerageChoice;

    explicit BrokerageService(Server& server);

    /// From a feature's constructor.
    void Register(const std::vector<std::string>& types, Broker broker);
    /// From a feature's constructor: hears of each exchange once it is complete, within the step.
    void Follow(std::function<void(Player&, const ExchangeResult&)> follower) {
        _followers.push_back(std::move(follower));
    }

    // Within a step of the player's.

    double Balance(Player& player, const std::string& type, const std::string& id);
    /// Takes the costs, then gives the rewards. Fails with the first entry that there is too little
    /// of.
    ExchangeResult Exchange(Player& player, const Entries& costs, const Entries& rewards);
    ExchangeResult Give(Player& player, const Entries& rewards);
    ExchangeResult Take(Player& player, const Entries& costs);
    /// Lets the player choose, until the picks are made.
    void Offer(Player& player, const BrokerageChoice& choice);

private:
    using ResolveChoiceRequest = zek::services::brokerage::game::ResolveChoiceRequest;

    const Broker& BrokerOf(const std::string& type) const;
    void Check(Player& player, const Entries& costs) const;
    void Apply(Player& player, const Entries& entries, int sign);
    ExchangeResult Resolve(Player& player, const ResolveChoiceRequest& request);

    std::map<std::string, std::shared_ptr<const Broker>> _brokers;  ///< by type codes
    const Broker _purse;
    std::vector<std::function<void(Player&, const ExchangeResult&)>> _followers;
    // Of the exchange under way.
    ExchangeResult* _result = nullptr;
    std::vector<std::string> _parents;
};

/// An entry's quantity; 0 where the text isn't a number.
double QuantityOf(const Broker::Entry& entry);
/// A span of time such as "1h 30m".
base::Ticks ParseSpan(const std::string& text);
/// The entry's extra of that name as a span of time; none where there is no such extra.
std::optional<base::Ticks> SpanOf(const Broker::Entry& entry, const std::string& extra);
/// The list with all quantities multiplied.
BrokerageService::Entries Times(const BrokerageService::Entries& list, double factor);

}  // namespace localserver
