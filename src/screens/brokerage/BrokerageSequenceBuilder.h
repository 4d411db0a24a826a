#pragma once

#include "economy/brokerage/BrokerageSequence.h"

namespace economy {
struct ChoiceEntry;
}

namespace ui {

/// The steps by which a `BrokerageScreen` shows an exchange.
namespace BrokerageSequenceSteps {

using economy::BrokerageTransactionList, economy::LedgerResultPtr;
using Lines = std::vector<LedgerResultPtr>;

struct TitleStep : BrokerageTransactionList {
    explicit TitleStep(std::string title, std::string subTitle = {})
        : Title(std::move(title)), SubTitle(std::move(subTitle)) {}
    const std::string Title, SubTitle;
};

struct LevelUpStep : BrokerageTransactionList {
    explicit LevelUpStep(const LedgerResultPtr& line);
    const int32_t Level;
};

struct FeatureUnlockStep : BrokerageTransactionList {
    using BrokerageTransactionList::BrokerageTransactionList;
};

/// Also what has gone to the inbox, as the things that are in the mail.
struct RewardsStep : BrokerageTransactionList {
    RewardsStep(const Lines& rewards, const Lines& overflow);
};

/// What had no room has gone to the inbox.
struct InventoryOverflowStep : BrokerageTransactionList {
    explicit InventoryOverflowStep(const Lines& overflow);
};

struct CostsStep : BrokerageTransactionList {
    using BrokerageTransactionList::BrokerageTransactionList;
};

/// The player picks some of the step's entries.
struct ChoiceStep : BrokerageTransactionList {
    ChoiceStep(const LedgerResultPtr& line, const economy::ChoiceEntry& choice);
    const int32_t NumPicks;
    const std::string ChoiceID;
};

}  // namespace BrokerageSequenceSteps

/// Decides what the player is shown of an exchange, and how.
namespace BrokerageSequenceBuilder {

using Filter = std::function<bool(const economy::LedgerResult&)>;

struct Options {
    bool ShowTakes = false;
    Filter EntryFilter;  ///< none takes them all
};

/// A step of each kind that there is something for, level-ups and choices each in one of their own.
std::vector<economy::BrokerageStepPtr> CreateStepsFromGroup(const economy::BrokerageGroup& group,
                                                            const Options& options = {});
base::Task<std::shared_ptr<economy::BrokerageSequence>> CreateSequence(
    economy::ExchangeResultPtr transaction, Options options,
    std::vector<economy::BrokerageStepPtr> presteps = {});

/// Whether it is no more than a thing that the player has got.
bool IsStandardReward(const economy::LedgerResult& line);

/// Whether there is anything for the player to see. None has nothing.
base::Task<bool> HasPresentableContent(economy::ExchangeResultPtr transaction, Options options);

}  // namespace BrokerageSequenceBuilder
}  // namespace ui
