#include "localserver/BrokerageService.h"

#include <algorithm>
#include <set>

#include "base/Text.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/diagnostic/brokerage.pb.h"

namespace localserver {

using namespace zek::assets::brokerage::common;
using namespace zek::services::brokerage;

namespace {

double QuantityOf(const BrokerageEntryAsset& entry) {
    return base::ParseNumber<double>(entry.quantity()).value_or(0);
}

}  // namespace

BrokerageService::BrokerageService(Server& server, NotificationsService& notifications)
    : _notifications(notifications) {
    server.Handle<common::CanTakeRequest, common::CanTakeResult>(
        "zek.services.brokerage.common.BrokerageValidationService", "CanTake",
        [this](const common::CanTakeRequest& request, Call&) {
            common::CanTakeResult result;
            const std::lock_guard lock(_lock);
            try {
                Check(request.list());
                result.set_can_take(true);
            } catch (const Error&) {
                // too little of something
            }
            return result;
        });

    const std::string choices = "zek.services.brokerage.game.BrokerageChoicesService";
    server.Handle<game::GetUnresolvedChoicesRequest, game::GetUnresolvedChoicesResponse>(
        choices, "GetUnresolvedChoices", [this](const auto&, Call&) {
            game::GetUnresolvedChoicesResponse response;
            const std::lock_guard lock(_lock);
            for (const auto& [id, choice] : _choices) *response.add_choices() = choice;
            return response;
        });
    server.Handle<game::ResolveChoiceRequest, game::ResolveChoiceResponse>(
        choices, "ResolveChoice", [this](const game::ResolveChoiceRequest& request, Call&) {
            game::ResolveChoiceResponse response;
            response.set_choice_i_d(request.choice_i_d());
            *response.mutable_exchange_result() = Resolve(request);
            return response;
        });

    const std::string debug = "zek.services.brokerage.diagnostic.DebugBrokerageService";
    server.Handle<diagnostic::DebugItemRequest, common::ExchangeResult>(
        debug, "DebugGiveItems", [this](const diagnostic::DebugItemRequest& request, Call&) {
            const std::lock_guard lock(_lock);
            return Exchange(request.items(), 1);
        });
    server.Handle<diagnostic::DebugItemRequest, common::ExchangeResult>(
        debug, "DebugTakeItems", [this](const diagnostic::DebugItemRequest& request, Call&) {
            const std::lock_guard lock(_lock);
            Check(request.items());
            return Exchange(request.items(), -1);
        });
}

void BrokerageService::Offer(const BrokerageChoice& choice) {
    {
        const std::lock_guard lock(_lock);
        _choices[choice.choice_i_d()] = choice;
    }
    _notifications.Push(choice);
}

void BrokerageService::Check(const Entries& costs) const {
    std::map<std::pair<std::string, std::string>, double> left = _balances;
    for (const BrokerageEntryAsset& entry : costs.entries()) {
        double& balance = left[{entry.type(), entry.i_d()}];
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

common::ExchangeResult BrokerageService::Exchange(const Entries& entries, int sign) {
    common::ExchangeResult result;
    result.set_transaction_i_d("transaction-" + std::to_string(++_lastTransaction));
    for (const BrokerageEntryAsset& entry : entries.entries()) {
        double& balance = _balances[{entry.type(), entry.i_d()}];
        common::LedgerResult& line = *result.add_ledger();
        line.set_type(entry.type());
        line.set_i_d(entry.i_d());
        line.set_op(sign > 0 ? common::OP_GIVE : common::OP_TAKE);
        line.set_q(sign * QuantityOf(entry));
        line.set_previous(balance);
        line.set_balance(balance += line.q());
        line.set_exchange_entry_i_d(std::to_string(result.ledger_size()));
        for (const ExtraData& extra : entry.extras()) {
            (*line.mutable_extra()->mutable_fields())[extra.key()] = extra.value();
        }
    }
    return result;
}

common::ExchangeResult BrokerageService::Resolve(const ResolveChoiceRequest& request) {
    BrokerageChoice choice;
    common::ExchangeResult result;
    {
        const std::lock_guard lock(_lock);
        const auto found = _choices.find(request.choice_i_d());
        if (found == _choices.end()) throw Error(grpc::NOT_FOUND, "there is no such choice");
        choice = found->second;

        const std::set<int> picks(request.choices().begin(), request.choices().end());
        const auto isOffered = [&choice](int pick) {
            return pick >= 0 && pick < choice.from().entries_size();
        };
        if (static_cast<int>(picks.size()) != choice.num_picks() ||
            request.choices_size() != choice.num_picks() ||
            !std::ranges::all_of(picks, isOffered)) {
            throw Error(grpc::INVALID_ARGUMENT, "these cannot be picked");
        }
        Entries picked;
        for (const int pick : request.choices()) {
            *picked.add_entries() = choice.from().entries(pick);
        }
        result = Exchange(picked, 1);
        _choices.erase(found);
    }
    *choice.mutable_choices() = request.choices();
    _notifications.Push(choice);
    return result;
}

}  // namespace localserver
