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

/// When a balance that grows by itself grows next, and by how much.
struct BrokerageGrowth {
    base::UtcTime NextGrowth;
    double NextGrowthAmount = 0;
};

/// What the player has of an entry's thing.
struct SimpleBrokerageBalance {
    double Balance = 0;
    std::optional<BrokerageGrowth> Growth;
};

/// What would be left after the entry is paid.
struct SimpleBrokerageTakeBalance : SimpleBrokerageBalance {
    SimpleBrokerageTakeBalance(const IBrokerageEntry& entry, double balance,
                               std::optional<BrokerageGrowth> growth = {})
        : SimpleBrokerageBalance{balance, growth}, Requested(entry.Q()) {}

    double Remaining() const { return Balance - Requested; }
    /// Not sufficient funds: the player has less than is asked for.
    bool NSF() const { return Remaining() < 0; }

    double Requested;
};

/// Knows what the player has of some types of entries. Features implement it and register with the
/// `BrokerageManager`.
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

/// The server refused an operation that the player cannot pay.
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

/// Tells whether the player can pay, as far as the client knows, and what the player has. Adds the
/// balance to whatever is shown of an entry.
class BrokerageManager : public platform::Manager, public IBrokerageEntryPresentableEnricher {
public:
    // Types that no feature may take: entries of them stand for nothing.
    static constexpr const char* NilBrokerType = "nil";
    static constexpr const char* NilNextBrokerType = "nil_next";

    struct TakeResult {
        bool CanTake = true;
        /// One for each entry that was looked at; none where only the server knows.
        std::vector<std::optional<SimpleBrokerageTakeBalance>> Balances;
    };

    explicit BrokerageManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    /// Throws for a type that has a verifier already. The verifier lives as long as the root.
    void RegisterVerifier(IBrokerageEntryTakeVerifier& verifier,
                          std::initializer_list<std::string> types);
    /// Null if there is none.
    IBrokerageEntryTakeVerifier* GetVerifier(const std::string& type) const;

    /// Where a type has no verifier the server decides on the whole list or, without
    /// `allowServiceCall`, a `MissingVerifierException` tells of it.
    base::Task<TakeResult> CanTake(BrokerageListPtr list, bool allowServiceCall);

    /// None where the type has no verifier.
    std::optional<SimpleBrokerageBalance> GetBalance(const IBrokerageEntry& entry) const;

    base::Task<int> AddPresentablesForEntry(
        std::shared_ptr<platform::WithPresentablesContainer> container,
        BrokerageEntryPtr entry) override;

private:
    const zek::services::brokerage::common::BrokerageValidationServiceClient _client;
    std::map<std::string, IBrokerageEntryTakeVerifier*> _verifiers;
};

/// The list as the server takes it: that of config data itself, or one of types, ids and
/// quantities.
BrokerageListAsset::Message BrokerageListFrom(const BrokerageList& list);

}  // namespace economy
