#pragma once

#include "economy/brokerage/BrokerageSequence.h"

namespace economy {
struct ChoiceEntry;
}

namespace ui {

/// The steps in which a `BrokerageScreen` shows an exchange.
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

/// Shows the rewards, including the contents of the mails with rewards that went to the inbox.
struct RewardsStep : BrokerageTransactionList {
    RewardsStep(const Lines& rewards, const Lines& overflow);
};

/// Tells the player that rewards went to the inbox because the inventory was full.
struct InventoryOverflowStep : BrokerageTransactionList {
    explicit InventoryOverflowStep(const Lines& overflow);
};

struct CostsStep : BrokerageTransactionList {
    using BrokerageTransactionList::BrokerageTransactionList;
};

/// Lets the player pick some of the step's entries.
struct ChoiceStep : BrokerageTransactionList {
    ChoiceStep(const LedgerResultPtr& line, const economy::ChoiceEntry& choice);
    const int32_t NumPicks;
    const std::string ChoiceID;
};

}  // namespace BrokerageSequenceSteps

/// Decides which results of an exchange are shown, and in which steps.
namespace BrokerageSequenceBuilder {

using Filter = std::function<bool(const economy::LedgerResult&)>;

struct Options {
    bool ShowTakes = false;
    Filter EntryFilter;  ///< if unset, all entries are shown
};

/// Returns one step for each kind of entry in the group, but a separate step for each level-up and
/// each choice.
std::vector<economy::BrokerageStepPtr> CreateStepsFromGroup(const economy::BrokerageGroup& group,
                                                            const Options& options = {});
base::Task<std::shared_ptr<economy::BrokerageSequence>> CreateSequence(
    economy::ExchangeResultPtr transaction, Options options,
    std::vector<economy::BrokerageStepPtr> presteps = {});

/// True if the entry is a plain reward, not a cost, a level-up, an unlock, an overflow or a choice.
bool IsStandardReward(const economy::LedgerResult& line);

/// True if there is anything to show to the player. False if `transaction` is null.
base::Task<bool> HasPresentableContent(economy::ExchangeResultPtr transaction, Options options);

}  // namespace BrokerageSequenceBuilder
}  // namespace ui
