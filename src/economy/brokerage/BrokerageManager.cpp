/*
 * Answers whether the player can pay for a list of entries, using verifiers on the client where
 * there are some and the server otherwise. `Init` connects the manager to error handling,
 * presentation and buffs, and `Shut` removes the buff provider again. Features fill the map of
 * verifiers through `RegisterVerifier`; `CanTake` and `GetBalance` consult it through
 * `GetVerifier`. `AddPresentablesForEntry` turns a known balance into something to show, and
 * `BrokerageListFrom` prepares a list for the service call.
 */
#include "economy/brokerage/BrokerageManager.h"

#include "base/ClassName.h"
#include "base/Text.h"
#include "economy/brokerage/BrokerageBuffs.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace economy {

NonSufficientFundsException::NonSufficientFundsException(const NsfErrorDetails& details,
                                                         const std::string& message)
    : CustomException(message), _details(std::make_shared<const NsfErrorDetails>(details)) {}

// The base class is initialized before the member, so the message is joined while `types` still
// has its contents; only then is the set moved.
MissingVerifierException::MissingVerifierException(std::set<std::string> types)
    : Exception("Missing verifiers for: " + base::Join(types, ", ")),
      MissingVerifiers(std::move(types)) {}

BrokerageManager::BrokerageManager(platform::Root& root)
    : Manager(root, "brokerage"), _client{root.CallInvoker()} {}

void BrokerageManager::Init() {
    using zek::assets::brokerage::common::NsfErrorDetails;
    Root().RegisterException<NsfErrorDetails>(
        [](const auto& status, const NsfErrorDetails& details) {
            return NonSufficientFundsException(details, status.message());
        });
    // The presentation and buffs managers are optional: a root without one of them just skips that
    // registration.
    if (auto* const presentation = Root().GetManagerOfType<BrokeragePresentationManager>()) {
        presentation->RegisterPresentableEnricher(*this);
    }
    if (auto* const buffs = Root().GetManagerOfType<platform::BuffsManager>()) {
        buffs->TryRegisterBuffProvider(BrokerageBrokerBuffProvider::ProviderType,
                                       std::make_shared<BrokerageBrokerBuffProvider>());
    }
}

base::Task<> BrokerageManager::Shut() {
    if (auto* const buffs = Root().GetManagerOfType<platform::BuffsManager>()) {
        buffs->TryUnregisterBuffProvider(BrokerageBrokerBuffProvider::ProviderType);
    }
    co_return;
}

void BrokerageManager::RegisterVerifier(IBrokerageEntryTakeVerifier& verifier,
                                        std::initializer_list<std::string> types) {
    for (const std::string& type : types) {
        // `try_emplace` leaves an existing verifier in place and returns its position, which the
        // message below needs. Types that come before the duplicate stay registered when this
        // throws.
        const auto [known, isNew] = _verifiers.try_emplace(type, &verifier);
        if (!isNew) {
            const IBrokerageEntryTakeVerifier& first = *known->second;
            // `typeid` on a reference looks at the object behind it, so the message names the
            // implementing class and not the interface.
            throw base::InvalidOperationError(base::ClassName(typeid(first)) +
                                              " already registered as verifier for " + type);
        }
    }
}

IBrokerageEntryTakeVerifier* BrokerageManager::GetVerifier(const std::string& type) const {
    const auto found = _verifiers.find(type);
    return found == _verifiers.end() ? nullptr : found->second;
}

base::Task<BrokerageManager::TakeResult> BrokerageManager::CanTake(BrokerageListPtr list,
                                                                   bool allowServiceCall) {
    TakeResult result;
    if (!list) co_return result;
    for (const auto& entry : list->BrokerageEntries()) {
        if (auto* const verifier = GetVerifier(entry->Type())) {
            const auto answer = verifier->CanTake(*entry);
            // A refusal sticks, but the loop goes on, so that later entries still get their
            // balances.
            result.CanTake = result.CanTake && answer.CanTake;
            result.Balances.push_back(answer.Balance);
            continue;
        }
        // Names just the first type without a verifier, since the check ends here.
        if (!allowServiceCall) throw MissingVerifierException({entry->Type()});

        zek::services::brokerage::common::CanTakeRequest request;
        *request.mutable_list() = BrokerageListFrom(*list);
        const auto reply = co_await _client.CanTake(std::move(request));
        // Replaces the local answer instead of adding to it, because the request holds the whole
        // list, including entries already checked above.
        result.CanTake = reply.can_take();
        result.Balances.emplace_back();
        // The server has judged the remaining entries too, so `Balances` ends with this nullopt
        // and can be shorter than the list.
        break;
    }
    co_return result;
}

std::optional<SimpleBrokerageBalance> BrokerageManager::GetBalance(
    const IBrokerageEntry& entry) const {
    auto* const verifier = GetVerifier(entry.Type());
    return verifier ? verifier->GetBalance(entry) : std::nullopt;
}

base::Task<int> BrokerageManager::AddPresentablesForEntry(
    std::shared_ptr<platform::WithPresentablesContainer> container, BrokerageEntryPtr entry) {
    const auto balance = GetBalance(*entry);
    if (!balance) co_return 0;
    zek::assets::brokerage::common::presentables::BrokerageBalancePresentable shown;
    shown.set_balance(balance->Balance);
    // For a balance that doesn't grow, the message field stays unset, which differs from a growth
    // of 0.
    if (balance->Growth) {
        auto& growth = *shown.mutable_growth();
        *growth.mutable_next_growth() = base::ToTimestamp(balance->Growth->NextGrowth);
        growth.set_next_growth_amount(balance->Growth->NextGrowthAmount);
    }
    co_return container->AddPresentables(shown);
}

BrokerageListAsset::Message BrokerageListFrom(const BrokerageList& list) {
    if (const auto* const asset = dynamic_cast<const BrokerageListAsset*>(&list)) {
        return asset->Asset();
    }
    // Rebuilding the entries keeps their quantity curve as well, but not their extras.
    BrokerageListAsset::Message message;
    for (const auto& entry : list.BrokerageEntries()) {
        *message.add_entries() = zek::assets::brokerage::common::NewBrokerageEntry(
            entry->Type(), entry->ID(), entry->Quantity(), entry->QCurve());
    }
    return message;
}

}  // namespace economy
