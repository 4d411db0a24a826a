#pragma once

#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "zek/services/brokerage/common/brokerage.client.h"

namespace economy {

/// The time and amount of the next increase of a balance that grows by itself.
struct BrokerageGrowth {
    base::UtcTime NextGrowth;
    double NextGrowthAmount = 0;
};

/// The player's balance of the goods that an entry stands for.
struct SimpleBrokerageBalance {
    double Balance = 0;
    std::optional<BrokerageGrowth> Growth;
};

/// The player's balance together with the amount that an entry would take from it.
struct SimpleBrokerageTakeBalance : SimpleBrokerageBalance {
    SimpleBrokerageTakeBalance(const IBrokerageEntry& entry, double balance,
                               std::optional<BrokerageGrowth> growth = {})
        : SimpleBrokerageBalance{balance, growth}, Requested(entry.Q()) {}

    double Remaining() const { return Balance - Requested; }
    /// Non-sufficient funds: true if the player has less than the entry requests.
    bool NSF() const { return Remaining() < 0; }

    double Requested;
};

/// Knows the player's balances for some types of entries. Features implement this interface and
/// register with the `BrokerageManager`.
class IBrokerageEntryTakeVerifier {
public:
    struct Answer {
        bool CanTake = false;
        std::optional<SimpleBrokerageTakeBalance> Balance;
    };

    virtual ~IBrokerageEntryTakeVerifier() = default;
    virtual std::optional<SimpleBrokerageBalance> GetBalance(const IBrokerageEntry& entry) = 0;
    virtual Answer CanTake(const IBrokerageEntry& entry) = 0;
};

/// Thrown when the server refuses an operation because the player can't pay for it.
class NonSufficientFundsException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    using NsfErrorDetails = zek::assets::brokerage::common::NsfErrorDetails;

    NonSufficientFundsException(const NsfErrorDetails& details, const std::string& message);
    const NsfErrorDetails& Details() const { return *_details; }

private:
    std::shared_ptr<const NsfErrorDetails> _details;
};

class MissingVerifierException : public base::Exception {
public:
    using Base = base::Exception;
    explicit MissingVerifierException(std::set<std::string> types);

    std::set<std::string> MissingVerifiers;
};

/// Tells whether the player can pay a cost, as far as the client knows, and what the player's
/// balances are. Adds the balance to the presentation of each entry.
class BrokerageManager : public platform::Manager, public IBrokerageEntryPresentableEnricher {
public:
    // Reserved types for entries that stand for nothing. No feature may use them.
    static constexpr const char* NilBrokerType = "nil";
    static constexpr const char* NilNextBrokerType = "nil_next";

    struct TakeResult {
        bool CanTake = true;
        /// One balance for each entry that was checked; nullopt where only the server knows it.
        std::vector<std::optional<SimpleBrokerageTakeBalance>> Balances;
    };

    explicit BrokerageManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    /// Throws if one of the types already has a verifier. The verifier must live as long as the
    /// root.
    void RegisterVerifier(IBrokerageEntryTakeVerifier& verifier,
                          std::initializer_list<std::string> types);
    /// Returns null if the type has no verifier.
    IBrokerageEntryTakeVerifier* GetVerifier(const std::string& type) const;

    /// Checks whether the player can pay for `list`. If one of the types has no verifier, the
    /// server decides on the whole list; without `allowServiceCall`, a `MissingVerifierException`
    /// is thrown instead.
    base::Task<TakeResult> CanTake(BrokerageListPtr list, bool allowServiceCall);

    /// Returns nullopt if the type has no verifier or the balance is unknown.
    std::optional<SimpleBrokerageBalance> GetBalance(const IBrokerageEntry& entry) const;

    base::Task<int> AddPresentablesForEntry(
        std::shared_ptr<platform::WithPresentablesContainer> container,
        BrokerageEntryPtr entry) override;

private:
    const zek::services::brokerage::common::BrokerageValidationServiceClient _client;
    std::map<std::string, IBrokerageEntryTakeVerifier*> _verifiers;
};

/// Converts a list to the message that the server expects. Lists from the config data are sent
/// unchanged, others with types, ids and quantities only.
BrokerageListAsset::Message BrokerageListFrom(const BrokerageList& list);

}  // namespace economy
