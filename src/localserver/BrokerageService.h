#pragma once

#include <google/protobuf/map.h>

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

namespace google::protobuf {
class Value;
}

namespace localserver {

class Player;
class Server;

/// A feature's implementation of the brokerage entries with its type codes. All functions run
/// within a step of the player; if one throws, the whole exchange is undone.
struct Broker {
    using Entry = zek::assets::brokerage::common::BrokerageEntryAsset;
    using LedgerResult = zek::services::brokerage::common::LedgerResult;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;

    /// Returns how much the player has of the entry's item.
    std::function<double(Player&, const Entry&)> Balance;
    /// Gives the player `line.q()` of the entry's item, or takes it if negative. The balance has
    /// been checked. May add details to the ledger line and give further rewards, which the ledger
    /// lists as children of this entry.
    std::function<void(Player&, const Entry&, LedgerResult& line)> Apply;
    /// Optional. Called after each exchange that involved such entries, to push the changes to
    /// clients.
    std::function<void(Player&, const ExchangeResult&)> Changed;
};

/// Exchanges items that players own. Each feature registers a broker for its type codes; for all
/// other types, this service keeps the balances itself. It also stores the players' open choices
/// between rewards. An entry of the type "nofm" gives such a choice: its ID is the list to choose
/// from in the clients' JSON format, and its optional extras are "picks", the number of entries to
/// pick, and "trigger", the place where clients offer a choice that is still open.
class BrokerageService {
public:
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;
    using BrokerageChoice = zek::services::brokerage::game::BrokerageChoice;

    /// What a purchase is for, such as the id of a hero.
    using Context = google::protobuf::Map<std::string, std::string>;

    explicit BrokerageService(Server& server);

    /// Registers the broker for these type codes. Call it from a feature's constructor.
    void Register(const std::vector<std::string>& types, Broker broker);
    /// Registers a parameter on which the quantities of entries can depend, such as the level of a
    /// hero. `parameter` gets an entry whose extras include the context. Call it from a feature's
    /// constructor.
    void RegisterParameter(const std::string& name,
                           std::function<double(Player&, const Broker::Entry&)> parameter) {
        _parameters[name] = std::move(parameter);
    }
    /// Sets the function that returns how much the player receives in addition to a reward. The
    /// ledger doesn't include this bonus, because clients add it to all rewards that they show.
    void SetBonus(std::function<double(Player&, const Broker::Entry&)> bonus) {
        _bonus = std::move(bonus);
    }
    /// Adds a callback that runs after each exchange, within the same step. Call it from a
    /// feature's constructor.
    void Follow(std::function<void(Player&, const ExchangeResult&)> follower) {
        _followers.push_back(std::move(follower));
    }

    // Call the following only within a step of the player.

    double Balance(Player& player, const std::string& type, const std::string& id);
    /// Calculates the quantities that depend on a parameter.
    Entries ResolveQuantities(Player& player, Entries list, const Context& context) const;
    /// Takes the costs, then gives the rewards. If the player can't afford the costs, throws an
    /// error that names the first missing entry.
    ExchangeResult Exchange(Player& player, const Entries& costs, const Entries& rewards);
    ExchangeResult Give(Player& player, const Entries& rewards);
    ExchangeResult Take(Player& player, const Entries& costs);
    /// Stores a choice between rewards until the player has made the picks.
    void Offer(Player& player, const BrokerageChoice& choice);

private:
    using ResolveChoiceRequest = zek::services::brokerage::game::ResolveChoiceRequest;

    const Broker& BrokerOf(const std::string& type) const;
    void Check(Player& player, const Entries& costs) const;
    void Apply(Player& player, const Entries& entries, int sign);
    void Offer(Player& player, const Broker::Entry& entry, Broker::LedgerResult& line);
    ExchangeResult Resolve(Player& player, const ResolveChoiceRequest& request);

    std::map<std::string, std::shared_ptr<const Broker>> _brokers;  ///< by type code
    std::map<std::string, std::function<double(Player&, const Broker::Entry&)>> _parameters;
    std::function<double(Player&, const Broker::Entry&)> _bonus;
    const Broker _purse;
    std::vector<std::function<void(Player&, const ExchangeResult&)>> _followers;
    // The exchange in progress.
    ExchangeResult* _result = nullptr;
    std::vector<std::string> _parents;
};

/// Returns the entry's quantity, or 0 if its text isn't a number.
double QuantityOf(const Broker::Entry& entry);
/// Returns null if the entry has no such extra.
const google::protobuf::Value* ExtraOf(const Broker::Entry& entry, const std::string& key);
/// Adds the context to the entry's extras.
void AddContext(Broker::Entry& entry, const BrokerageService::Context& context);
/// Parses a time span such as "1h 30m".
base::Ticks ParseSpan(const std::string& text);
/// Returns the entry's extra with this name as a time span, or none if there is no such extra.
std::optional<base::Ticks> SpanOf(const Broker::Entry& entry, const std::string& extra);
/// Returns the list with all quantities multiplied by `factor`.
BrokerageService::Entries Times(const BrokerageService::Entries& list, double factor);

}  // namespace localserver
