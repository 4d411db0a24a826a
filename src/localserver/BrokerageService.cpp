/*
 * Moves items in and out of players' possession and records each step in a ledger. An exchange
 * checks the costs, takes them and then gives the rewards, handing each entry to the broker
 * registered for its type or else to the built-in purse. A broker may call back into the service
 * to give further rewards; these join the running exchange through `_result` and `_parents`, so
 * they share its transaction and ledger. Brokers and followers hear of the changes only when the
 * outermost exchange is complete. Choices between rewards wait in the player's state until
 * `Resolve` turns the picks into another exchange.
 */
#include "localserver/BrokerageService.h"

#include <algorithm>
#include <set>

#include "base/CompositeFormat.h"
#include "base/Guid.h"
#include "base/Json.h"
#include "base/ScopeGuard.h"
#include "base/Text.h"
#include "localserver/Server.h"
#include "localserver/XP.h"
#include "localserver/players.pb.h"
#include "zek/services/brokerage/common/brokerage.methods.h"
#include "zek/services/brokerage/diagnostic/brokerage.methods.h"
#include "zek/services/brokerage/game/choices.methods.h"

namespace localserver {

using namespace zek::assets::brokerage::common;
using namespace zek::services::brokerage;

namespace {

// Returns a reference so that the purse can both read and change the balance. `operator[]` adds a
// missing key with 0, so an item that the player never had counts as 0 instead of failing.
double& BalanceIn(Player& player, const BrokerageEntryAsset& entry) {
    return (*player.State<Purse>().mutable_balances())[entry.type() + " " + entry.i_d()];
}

/// Parses the ID of a choice entry, which contains the list to choose from as JSON.
BrokerageListAsset ParseChoices(const std::string& id) {
    BrokerageListAsset list;
    // Any standard exception from parsing or reading becomes a `BadRequest`. The list {"entries":
    // [{"t": "bpx", "id": "a", "q": "5"}]} yields one entry; "q" is read as text because entries
    // hold their quantity as text.
    try {
        const base::Json json = base::ParseJson(id);
        for (const base::Json& each : json.at("entries")) {
            auto& entry = *list.add_entries();
            entry.set_type(each.at("t").get<std::string>());
            entry.set_i_d(each.at("id").get<std::string>());
            entry.set_quantity(each.at("q").get<std::string>());
        }
    } catch (const std::exception&) {
        throw BadRequest("not a list to choose from: " + id);
    }
    return list;
}

/// Returns the requested items with their context, such as the gear they belong to, as extras.
BrokerageListAsset InContext(const diagnostic::DebugItemRequest& request) {
    BrokerageListAsset items = request.items();
    // Context fields go behind the item's own extras. `ExtraOf` returns the first match, so it
    // prefers an item's own extra to a context field with the same key.
    for (BrokerageEntryAsset& entry : *items.mutable_entries()) {
        for (const auto& [key, value] : request.context_data().fields()) {
            ExtraData& extra = *entry.add_extras();
            extra.set_key(key);
            *extra.mutable_value() = value;
        }
    }
    return items;
}

}  // namespace

// The purse adds `line.q()`, which is negative for costs, so one function serves both giving and
// taking.
BrokerageService::BrokerageService(Server& server)
    : _purse{&BalanceIn,
             [](Player& player, const BrokerageEntryAsset& entry,
                const common::LedgerResult& line) { BalanceIn(player, entry) += line.q(); }} {
    // A choice is never owned as an item: its balance is 0, so `Check` refuses it as a cost of 1
    // or more.
    Register({"nofm"},
             {.Balance = [](Player&, const auto&) { return 0.0; },
              .Apply = [this](Player& player, const BrokerageEntryAsset& entry,
                              common::LedgerResult& line) { Offer(player, entry, line); }});

    server.Handle(common::BrokerageValidationServiceMethods::CanTake,
                  [this](const common::CanTakeRequest& request, Player& player) {
                      common::CanTakeResult result;
                      // Runs the same test as an exchange but takes nothing. If it throws an
                      // `Error`, `can_take` keeps its default, false.
                      try {
                          Check(player, request.list());
                          result.set_can_take(true);
                      } catch (const Error&) {
                          // The player has too little of something.
                      }
                      return result;
                  });

    const std::string choices = "zek.services.brokerage.game.BrokerageChoicesService";
    server.Handle(game::BrokerageChoicesServiceMethods::GetUnresolvedChoices,
                  [](const auto&, Player& player) {
                      game::GetUnresolvedChoicesResponse response;
                      const auto& open = player.State<Purse>().choices();
                      // The iteration order of a protobuf map is unspecified; copying to a sorted
                      // map gives clients the same order each time.
                      const std::map<std::string, BrokerageChoice> byId(open.begin(), open.end());
                      for (const auto& [id, choice] : byId) *response.add_choices() = choice;
                      return response;
                  });
    server.Handle(game::BrokerageChoicesServiceMethods::ResolveChoice,
                  [this](const game::ResolveChoiceRequest& request, Player& player) {
                      game::ResolveChoiceResponse response;
                      response.set_choice_i_d(request.choice_i_d());
                      *response.mutable_exchange_result() = Resolve(player, request);
                      return response;
                  });

    server.Handle(diagnostic::DebugBrokerageServiceMethods::DebugGiveItems,
                  [this](const diagnostic::DebugItemRequest& request, Player& player) {
                      return Give(player, InContext(request));
                  });
    server.Handle(diagnostic::DebugBrokerageServiceMethods::DebugTakeItems,
                  [this](const diagnostic::DebugItemRequest& request, Player& player) {
                      return Take(player, InContext(request));
                  });
    server.Handle(diagnostic::DebugBrokerageServiceMethods::DebugExchangeItems,
                  [this](const diagnostic::DebugExchangeItemsRequest& request, Player& player) {
                      return Exchange(player, request.exchange().take(), request.exchange().give());
                  });
}

// The types share one broker object, which lets `Exchange` recognize it by its address and notify
// it once. Registering a type again replaces its broker for that type.
void BrokerageService::Register(const std::vector<std::string>& types, Broker broker) {
    const auto shared = std::make_shared<const Broker>(std::move(broker));
    for (const std::string& type : types) _brokers[type] = shared;
}

// An unregistered type isn't an error: it falls back to the purse, so a misspelled type code
// silently becomes a balance of its own.
const Broker& BrokerageService::BrokerOf(const std::string& type) const {
    const auto found = _brokers.find(type);
    return found == _brokers.end() ? _purse : *found->second;
}

double BrokerageService::Balance(Player& player, const std::string& type, const std::string& id) {
    BrokerageEntryAsset entry;
    entry.set_type(type);
    entry.set_i_d(id);
    return BrokerOf(type).Balance(player, entry);
}

BrokerageService::Entries BrokerageService::ResolveQuantities(Player& player, Entries list,
                                                              const Context& context) const {
    for (BrokerageEntryAsset& entry : *list.mutable_entries()) {
        // Entries with a fixed quantity stay as they are, including their extras.
        if (!entry.has_quantity_curve() || entry.parameter_provider().empty()) continue;
        const auto parameter = _parameters.find(entry.parameter_provider());
        if (parameter == _parameters.end()) {
            throw Error(grpc::INTERNAL, "unknown parameter: " + entry.parameter_provider());
        }
        // Must precede the call of the parameter function, which finds the context in the entry's
        // extras.
        AddContext(entry, context);
        const double quantity = ValueAt(entry.quantity_curve(), parameter->second(player, entry));
        entry.set_quantity(base::FormatOne(quantity, "G15"));
        // The extras only told the parameter what to refer to.
        entry.clear_extras();
        // Without its curve, the entry now counts as fixed, so resolving the list a second time
        // leaves it unchanged.
        entry.clear_quantity_curve();
        entry.clear_parameter_provider();
    }
    return list;
}

common::ExchangeResult BrokerageService::Give(Player& player, const Entries& rewards) {
    return Exchange(player, {}, rewards);
}

common::ExchangeResult BrokerageService::Take(Player& player, const Entries& costs) {
    return Exchange(player, costs, {});
}

common::ExchangeResult BrokerageService::Exchange(Player& player, const Entries& costs,
                                                  const Entries& rewards) {
    // All costs are checked before the first one is taken, so brokers can rely on a sufficient
    // balance when they apply a cost.
    Check(player, costs);
    // A nested call skips the notifications below, because the outermost exchange sends them for
    // the whole ledger. It returns a copy of that ledger so far, including the lines of the outer
    // entries.
    if (_result) {  // a broker gives further rewards
        Apply(player, costs, -1);
        Apply(player, rewards, 1);
        return *_result;
    }
    common::ExchangeResult result;
    result.set_transaction_i_d(base::NewGuid());
    {
        _result = &result;
        // Also runs when a broker throws. Otherwise `_result` would point to a dead local
        // variable, and `_parents` would keep the entries whose `pop_back` was skipped, giving the
        // next exchange wrong layers.
        const base::ScopeGuard end([this] {
            _result = nullptr;
            _parents.clear();
        });
        Apply(player, costs, -1);
        Apply(player, rewards, 1);
    }
    // The ledger includes nested rewards, so their brokers are notified too. The set holds each
    // broker once, even if several of its types changed. `_result` is already null here, so an
    // exchange made by a callback is a new one with its own transaction.
    std::set<const Broker*> brokers;
    for (const common::LedgerResult& line : result.ledger()) brokers.insert(&BrokerOf(line.type()));
    for (const Broker* broker : brokers) {
        if (broker->Changed) broker->Changed(player, result);
    }
    for (const auto& follower : _followers) follower(player, result);
    return result;
}

void BrokerageService::Check(Player& player, const Entries& costs) const {
    // Tracks what is left per item, so that repeated entries add up. With a balance of 50 and two
    // costs of 30, the first leaves 20 and the second fails, reporting 20 as the balance.
    std::map<std::pair<std::string, std::string>, double> left;
    for (const BrokerageEntryAsset& entry : costs.entries()) {
        const auto [known, isNew] = left.try_emplace({entry.type(), entry.i_d()});
        double& balance = known->second;
        if (isNew) balance = BrokerOf(entry.type()).Balance(player, entry);
        const double remaining = balance - QuantityOf(entry);
        if (remaining < 0) {
            NsfErrorDetails details;
            *details.mutable_broker() = entry;
            details.set_balance(balance);
            throw Error(grpc::FAILED_PRECONDITION, "not sufficient funds").With(details);
        }
        balance = remaining;
    }
}

// Needs a running exchange, since it writes to `_result`. It recurses when a broker gives further
// rewards: `Give` calls `Exchange`, which returns here with the current entry in `_parents`.
void BrokerageService::Apply(Player& player, const Entries& entries, int sign) {
    constexpr size_t deepest = 10;
    // `_parents` holds one ID per enclosing entry, so layers 0 to 10 pass and layer 11 throws.
    // This ends the otherwise endless recursion of a reward that contains itself.
    if (_parents.size() > deepest) throw Error(grpc::INTERNAL, "a reward contains itself");
    for (const BrokerageEntryAsset& entry : entries.entries()) {
        const Broker& broker = BrokerOf(entry.type());
        // The reference stays valid while nested calls add more lines, because protobuf stores
        // repeated messages behind pointers.
        common::LedgerResult& line = *_result->add_ledger();
        line.set_entity_i_d(player.Id());
        line.set_type(entry.type());
        line.set_i_d(entry.i_d());
        line.set_op(sign > 0 ? common::OP_GIVE : common::OP_TAKE);
        // The broker receives the bonus, but the ledger's quantity leaves it out. For a purse
        // reward of 100 with a bonus of 20 and a previous balance of 50, the broker applies 120;
        // the line ends with quantity 100 and balance 170.
        const double bonus = sign > 0 && _bonus ? _bonus(player, entry) : 0;
        line.set_q(sign * QuantityOf(entry) + bonus);
        line.set_previous(broker.Balance(player, entry));
        // The line is already in the ledger, so the IDs count from "1" and are unique within the
        // transaction.
        line.set_exchange_entry_i_d(std::to_string(_result->ledger_size()));
        line.set_layer(static_cast<int32_t>(_parents.size()));
        if (!_parents.empty()) line.add_parents(_parents.back());
        for (const ExtraData& extra : entry.extras()) {
            (*line.mutable_extra()->mutable_fields())[extra.key()] = extra.value();
        }
        *line.mutable_presentables() = entry.presentables();

        _parents.push_back(line.exchange_entry_i_d());
        broker.Apply(player, entry, line);
        // Subtracts the bonus instead of restoring the entry's quantity, so that a change the
        // broker made to `q` is kept.
        line.set_q(line.q() - bonus);
        _parents.pop_back();
        line.set_balance(broker.Balance(player, entry));
    }
}

// Storing a choice under an ID that is already open replaces the earlier one.
void BrokerageService::Offer(Player& player, const BrokerageChoice& choice) {
    (*player.State<Purse>().mutable_choices())[choice.choice_i_d()] = choice;
    player.Push(choice);
}

void BrokerageService::Offer(Player& player, const BrokerageEntryAsset& entry,
                             common::LedgerResult& line) {
    // `q` includes the sign and any bonus, so this refuses a quantity of 2, a choice taken as a
    // cost, and a choice that gets a bonus.
    if (line.q() != 1) throw BadRequest("choices can only be given one at a time");
    const auto* const picks = ExtraOf(entry, "picks");
    const auto* const trigger = ExtraOf(entry, "trigger");
    BrokerageChoice choice;
    choice.set_choice_i_d(base::NewGuid());
    *choice.mutable_from() = ParseChoices(entry.i_d());
    // "picks" must be a number: protobuf returns 0 for a value of another kind.
    choice.set_num_picks(picks ? static_cast<int32_t>(picks->number_value()) : 1);
    if (trigger) choice.set_trigger_location(trigger->string_value());
    (*line.mutable_extra()->mutable_fields())["choiceID"].set_string_value(choice.choice_i_d());
    Offer(player, choice);
}

common::ExchangeResult BrokerageService::Resolve(Player& player,
                                                 const ResolveChoiceRequest& request) {
    auto& choices = *player.State<Purse>().mutable_choices();
    const auto found = choices.find(request.choice_i_d());
    if (found == choices.end()) throw BadRequest("there is no such choice");
    // The choice leaves the player's state before the rewards are given, because these may contain
    // new choices that change the same map and could invalidate `found`. A rejected selection
    // below therefore relies on the player's step being undone.
    BrokerageChoice choice = std::move(found->second);
    choices.erase(found);

    const std::set<int> picks(request.choices().begin(), request.choices().end());
    const auto isOffered = [&choice](int pick) {
        return pick >= 0 && pick < choice.from().entries_size();
    };
    // Comparing both sizes rules out duplicates. For two picks, "1, 1" fails because the set has
    // one element, and "0, 1, 1" fails because the request has three. The range check keeps the
    // indexes valid for the loop below.
    if (static_cast<int>(picks.size()) != choice.num_picks() ||
        request.choices_size() != choice.num_picks() || !std::ranges::all_of(picks, isOffered)) {
        throw BadRequest("this selection isn't allowed");
    }
    Entries picked;
    // Goes through the request rather than the set, to give the rewards in the order in which they
    // were picked.
    for (const int pick : request.choices()) {
        *picked.add_entries() = choice.from().entries(pick);
    }
    const common::ExchangeResult result = Give(player, picked);
    *choice.mutable_choices() = request.choices();
    player.Push(choice);
    return result;
}

double QuantityOf(const BrokerageEntryAsset& entry) {
    return base::ParseNumber<double>(entry.quantity()).value_or(0);
}

// Sums the parts, so their order doesn't matter: "1h 30m" and "30m 1h" are both 90 minutes. Signs
// and fractions are refused, since "-5h" and "1.5h" leave the unknown units "-5h" and ".5h".
base::Ticks ParseSpan(const std::string& text) {
    using namespace std::chrono;
    static const std::map<std::string_view, base::Ticks> units = {
        {"w", weeks(1)}, {"d", days(1)}, {"h", hours(1)}, {"m", minutes(1)}, {"s", seconds(1)}};
    base::Ticks span{};
    for (const std::string_view part : base::Split(text, ' ')) {
        // For a part without a unit, such as "30", the search returns `npos`; `min` turns it into
        // 2, so that the unit is empty and the part is refused as a bad request.
        const size_t digits = std::min(part.find_first_not_of("0123456789"), part.size());
        const auto unit = units.find(part.substr(digits));
        const auto number = base::ParseNumber<int64_t>(part.substr(0, digits));
        if (unit == units.end() || !number) throw BadRequest("not a duration: " + text);
        span += unit->second * *number;
    }
    return span;
}

// The pointer refers into `entry`, so it must not be used after the entry is gone or its extras
// are changed.
const google::protobuf::Value* ExtraOf(const BrokerageEntryAsset& entry, const std::string& key) {
    const auto found = std::ranges::find(entry.extras(), key, &ExtraData::key);
    return found == entry.extras().end() ? nullptr : &found->value();
}

void AddContext(BrokerageEntryAsset& entry, const BrokerageService::Context& context) {
    for (const auto& [key, value] : context) {
        ExtraData& extra = *entry.add_extras();
        extra.set_key(key);
        extra.mutable_value()->set_string_value(value);
    }
}

// Only a missing extra gives none; one whose text isn't a duration throws a `BadRequest`.
std::optional<base::Ticks> SpanOf(const BrokerageEntryAsset& entry, const std::string& extra) {
    const auto* const span = ExtraOf(entry, extra);
    return span ? std::optional(ParseSpan(span->string_value())) : std::nullopt;
}

// Works on a copy, so the caller's list keeps its quantities. With a factor of 1.5, "2" becomes
// "3"; text that isn't a number counts as 0.
BrokerageService::Entries Times(const BrokerageService::Entries& list, double factor) {
    BrokerageService::Entries result = list;
    for (BrokerageEntryAsset& entry : *result.mutable_entries()) {
        entry.set_quantity(base::FormatOne(QuantityOf(entry) * factor, "G15"));
    }
    return result;
}

}  // namespace localserver
