/*
 * Sorts the ledger lines of an exchange by kind and turns them into the steps that are shown.
 * CreateSequence passes a factory to BrokerageSequence, through which groups come back to
 * CreateStepsFromGroup. The step constructors settle which ledger lines and which entries a step
 * carries. KindOf alone classifies a line, so IsStandardReward agrees with the steps.
 * HasPresentableContent builds the same sequence and stops at the first step that counts as
 * content.
 */
#include "screens/brokerage/BrokerageSequenceBuilder.h"

#include <algorithm>

#include "economy/brokerage/BrokerageChoicesManager.h"
#include "engagement/bulletins/BulletinTexts.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

namespace ui {

using economy::BrokerageStepPtr, economy::LedgerResult, economy::LedgerResultPtr;
using namespace BrokerageSequenceSteps;

namespace {

// Serves only as a map key. The order of the steps comes from CreateStepsFromGroup, not from the
// order here.
enum class Shown { Not, LevelUp, Choice, Unlock, Overflow, Take, Reward };

// Lines of kind `Not` are collected like the others, but no step reads them.
Shown KindOf(const LedgerResult& line) {
    static const std::map<std::string, Shown> kinds = {
        {"plu", Shown::LevelUp},
        {"mission-complete", Shown::Not},
        {"objclaim", Shown::Not},
        {economy::BrokerageChoicesManager::NofMChoiceBrokerType, Shown::Choice},
        {"ent", Shown::Unlock},
        {"bul", Shown::Overflow}};
    // The type is looked up before IsTake, so a line with a listed type keeps that kind even if it
    // is a take.
    if (const auto kind = kinds.find(line.Type()); kind != kinds.end()) return kind->second;
    return line.IsTake() ? Shown::Take : Shown::Reward;
}

// Puts the direct rewards first and the contents of the mails after them. With empty `rewards`,
// only the mailed entries remain.
std::vector<economy::BrokerageEntryPtr> InMail(const Lines& rewards, const Lines& overflow) {
    std::vector<economy::BrokerageEntryPtr> all(rewards.begin(), rewards.end());
    const auto mailed = engagement::MessagingUtil::GetBulletinRewardsFromLedger(overflow);
    all.insert(all.end(), mailed.begin(), mailed.end());
    return all;
}

Lines Together(Lines first, const Lines& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

}  // namespace

// Without a readable level in the line, `Level` is 0.
LevelUpStep::LevelUpStep(const LedgerResultPtr& line)
    : BrokerageTransactionList({line}),
      Level(economy::WholeQuantity(line->TryGetExtraAsNumber("level").value_or(0))) {}

// The ledger lines include the overflow lines themselves, while the entries hold what those mails
// contain.
RewardsStep::RewardsStep(const Lines& rewards, const Lines& overflow)
    : BrokerageTransactionList(Together(rewards, overflow), InMail(rewards, overflow)) {}

InventoryOverflowStep::InventoryOverflowStep(const Lines& overflow)
    : BrokerageTransactionList(overflow, InMail({}, overflow)) {}

// The entries are the options on offer, while the only ledger line is the choice itself. A missing
// ID becomes an empty string.
ChoiceStep::ChoiceStep(const LedgerResultPtr& line, const economy::ChoiceEntry& choice)
    : BrokerageTransactionList({line}, choice.Choices->BrokerageEntries()),
      NumPicks(choice.NumPicks),
      ChoiceID(line->TryGetExtraAsString(economy::BrokerageChoicesManager::ExtraDataChoiceID)
                   .value_or("")) {}

std::vector<BrokerageStepPtr> BrokerageSequenceBuilder::CreateStepsFromGroup(
    const economy::BrokerageGroup& group, const Options& options) {
    std::map<Shown, Lines> lines;
    // The filter runs before the sorting by kind, so a rejected line is missing from all steps.
    // Within a kind, lines keep the order of the group.
    for (const LedgerResultPtr& line : group.Entries) {
        if (!options.EntryFilter || options.EntryFilter(*line)) {
            lines[KindOf(*line)].push_back(line);
        }
    }
    std::vector<BrokerageStepPtr> steps;
    // `Step` can't be deduced from the arguments, so the calls below name it through `operator()`.
    const auto add = [&steps]<class Step>(auto&&... content) {
        steps.push_back(std::make_shared<const Step>(content...));
    };
    // Looking up an absent kind adds an empty list. The references stay valid when later lookups
    // add more kinds, because a `std::map` doesn't move its elements.
    const Lines &unlocks = lines[Shown::Unlock], &rewards = lines[Shown::Reward],
                &overflow = lines[Shown::Overflow], &takes = lines[Shown::Take];
    for (const auto& line : lines[Shown::LevelUp]) add.operator()<LevelUpStep>(line);
    if (!unlocks.empty()) add.operator()<FeatureUnlockStep>(unlocks);
    // Overflow lines feed two steps: an exchange with nothing but overflow still gets a rewards
    // step, followed by the notice about the inbox.
    if (!rewards.empty() || !overflow.empty()) add.operator()<RewardsStep>(rewards, overflow);
    if (!overflow.empty()) add.operator()<InventoryOverflowStep>(overflow);
    if (!takes.empty() && options.ShowTakes) add.operator()<CostsStep>(takes);
    for (const auto& line : lines[Shown::Choice]) {
        // Skip choices that can't be parsed.
        const auto choice = economy::TryAsChoiceEntry(*line);
        if (choice) add.operator()<ChoiceStep>(line, *choice);
    }
    return steps;
}

base::Task<std::shared_ptr<economy::BrokerageSequence>> BrokerageSequenceBuilder::CreateSequence(
    economy::ExchangeResultPtr transaction, Options options,
    std::vector<BrokerageStepPtr> presteps) {
    struct Factory : economy::IBrokerageSequenceStepFactory {
        Options Chosen;
        base::Task<std::vector<BrokerageStepPtr>> CreateStepsFromGroup(
            int, economy::BrokerageGroup group) override {
            // The int is ignored, so a group yields the same steps whatever its value.
            co_return BrokerageSequenceBuilder::CreateStepsFromGroup(group, Chosen);
        }
    };
    const auto factory = std::make_shared<Factory>();
    factory->Chosen = std::move(options);
    return economy::BrokerageSequence::CreateBrokerageSequence(std::move(transaction), factory,
                                                               std::move(presteps));
}

bool BrokerageSequenceBuilder::IsStandardReward(const LedgerResult& line) {
    return KindOf(line) == Shown::Reward;
}

base::Task<bool> BrokerageSequenceBuilder::HasPresentableContent(
    economy::ExchangeResultPtr transaction, Options options) {
    // No presteps are passed, so a title that a caller would put in front doesn't count as
    // content.
    const auto sequence = co_await CreateSequence(std::move(transaction), std::move(options));
    if (!sequence) co_return false;
    for (const BrokerageStepPtr& step : sequence->Steps()) {
        // These steps count by their type alone. The others count only if their conversion gives
        // at least one card.
        if (dynamic_cast<const LevelUpStep*>(step.get()) ||
            dynamic_cast<const ChoiceStep*>(step.get()) ||
            dynamic_cast<const InventoryOverflowStep*>(step.get())) {
            co_return true;
        }
        const auto cards =
            co_await BrokerageCardDataManager::Get().ConvertToBrokerageItemCardDataAsync(step);
        if (!cards.empty()) co_return true;
    }
    co_return false;
}

}  // namespace ui
