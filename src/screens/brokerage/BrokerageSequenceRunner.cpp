/*
 * Plays a sequence step by step: the sequence calls StartStep, which shows a title or level-up at
 * once and converts other steps to cards first. Each way forward ends in OnNextStep, which reports
 * the step as complete. `_step` counts these advances, and callbacks wrapped by InThisStep compare
 * it with the number they were made with, so a late press or reply can't advance a later step.
 */
#include "screens/brokerage/BrokerageSequenceRunner.h"

#include <algorithm>

#include "economy/brokerage/SimpleBrokerage.h"
#include "engine/device/Log.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/FightStrings.h"
#include "ui/core/utils/HeroUtils.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/InventoryFullModal.h"
#include "ui/widgets/banners/Banner.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

namespace ui {

using economy::BrokerageStepPtr, economy::PresentationEntries;
using namespace BrokerageSequenceSteps;

namespace {

// The player can continue sooner, since both banners also get a continue button.
constexpr int TitleMilliseconds = 2000, LevelUpMilliseconds = 4000;

// Gives null for a step of another type, which lets StartStep test and use the result in one
// condition.
template <class Step>
std::shared_ptr<const Step> As(const BrokerageStepPtr& step) {
    return std::dynamic_pointer_cast<const Step>(step);
}

// One entry of another type is enough to make a choice use the layout for rewards. An empty list
// counts as heroes.
bool AreHeroes(const economy::BrokerageList& list) {
    return std::ranges::all_of(list.BrokerageEntries(),
                               [](const auto& entry) { return entry->Type() == "chr"; });
}

}  // namespace

// The timer's callback holds a bare `this`, so it must not fire after the runner is gone.
BrokerageSequenceRunner::~BrokerageSequenceRunner() {
    if (_advance) _advance->Pause();
}

void BrokerageSequenceRunner::Start(economy::BrokerageSequence::OnComplete done) {
    _sequence->Start([this](int, const BrokerageStepPtr& step) { StartStep(step); },
                     std::move(done));
}

void BrokerageSequenceRunner::StartStep(const BrokerageStepPtr& step) {
    if (const auto title = As<TitleStep>(step)) {
        _banner.ShowTitle(NewData(), title->Title, title->SubTitle);
        AdvanceAfter(TitleMilliseconds);
    } else if (const auto levelUp = As<LevelUpStep>(step)) {
        _banner.ShowLevelUp(NewData(), levelUp->Level);
        AdvanceAfter(LevelUpMilliseconds);
    } else if (const auto choice = As<ChoiceStep>(step)) {
        // The first showing has no continue button, so the player must claim. Only a failed claim
        // brings the button.
        Convert(step, [this, choice](const auto& choices) { ShowChoice(choice, choices, false); });
    } else if (As<InventoryOverflowStep>(step)) {
        Convert(step, [this](const auto& overflow) { ShowOverflow(overflow); });
    } else {
        // Steps that are neither unlocks nor costs get the title for rewards.
        const Text& title = As<FeatureUnlockStep>(step) ? CommonStrings::FeatureUnlockedText
                            : As<CostsStep>(step)       ? CommonStrings::CostsText
                                                        : CommonStrings::RewardsText;
        Convert(step, [this, &title, step](const auto&) {
            // Made only once the cards are ready, so GoBack does nothing while they are loading.
            BannerData data = NewData();
            data.Title = StringUtils::FormatTitleCase(std::string(title));
            // The same reward may come from several sources, such as levels of the battle pass.
            data.Rewards = economy::MergeBrokerageLists({step});
            _banner.ShowRewards(data);
        });
    }
}

void BrokerageSequenceRunner::Convert(const BrokerageStepPtr& step,
                                      std::function<void(const PresentationEntries&)> show) {
    // Shared and still empty here. The callbacks must be wrapped before the conversion starts, to
    // remember the step that asked for it, and the entries are filled in later.
    const auto entries = std::make_shared<PresentationEntries>();
    const auto goOn = InThisStep([this] { OnNextStep(); });
    const auto showThem = InThisStep([entries, show = std::move(show)] { show(*entries); });
    base::FireAndForget<BrokerageItemCards>(
        BrokerageCardDataManager::Get().ConvertToBrokerageItemCardDataAsync(step),
        [goOn](const std::exception_ptr& error) {
            // A failed conversion skips the step, so that the sequence doesn't get stuck on it.
            engine::Log::Exception(error, "Showing the result of an exchange");
            goOn();
        },
        [=](const BrokerageItemCards& cards) {
            for (const auto& card : cards) entries->push_back(card->Presentation);
            cards.empty() ? goOn() : showThem();
        });
}

void BrokerageSequenceRunner::OnNextStep() {
    // If the player continues 500 ms into a title, the timer would otherwise fire 1500 ms later
    // and cut the following step short.
    if (_advance) std::exchange(_advance, nullptr)->Pause();
    _canContinue = false;
    // Must change before StepComplete, which may start the next step at once. Callbacks made in
    // step 3 then find 4 and do nothing, while new ones remember 4.
    ++_step;
    _sequence->StepComplete();
}

void BrokerageSequenceRunner::GoBack() {
    if (_canContinue) OnNextStep();
}

void BrokerageSequenceRunner::AdvanceAfter(int milliseconds) {
    _advance = _banner.Schedule([this](auto) { OnNextStep(); })->StartingIn(milliseconds);
}

// Also enables GoBack, so call it only for a banner that the player may leave.
BannerData BrokerageSequenceRunner::NewData() {
    _canContinue = true;
    BannerData data;
    data.Buttons.push_back({.Style = StandardButtonStyle::Primary,
                            .Label = CommonStrings::ContinueText,
                            .Callback = InThisStep([this] { OnNextStep(); })});
    return data;
}

void BrokerageSequenceRunner::ShowOverflow(const PresentationEntries& overflow) {
    auto* const screens = ScreenManager::Instance();
    // Without a screen manager the modal can't be shown, so the sequence moves on.
    if (!screens) return OnNextStep();
    const auto data = std::make_shared<InventoryFullModalData>(
        InventoryOverflowType::OverflowWithWarning, overflow);
    // If closing and redirecting both report, the second call finds another step and has no
    // effect.
    data->OnModalClosed = data->OnModalRedirect = InThisStep([this] { OnNextStep(); });
    data->IgnoreDuplicates = false;  // another exchange may have overflowed too
    screens->ShowOverlay<InventoryFullModal>(data);
}

void BrokerageSequenceRunner::ShowChoice(const ChoiceStepPtr& step,
                                         const PresentationEntries& choices, bool canLeave) {
    BannerData data = canLeave ? NewData() : BannerData();
    // Only a continue button can be here yet. It steps back in favor of the claim button.
    for (auto& button : data.Buttons) button.Style = StandardButtonStyle::Secondary;
    data.Buttons.push_back(
        {.Style = StandardButtonStyle::Primary,
         .Label = CommonStrings::ClaimText,
         .Callback = InThisStep([this, step, choices] { return Claim(step, choices); })});
    data.Title = BannerStrings::SelectRewards;
    data.SubTitle = BannerStrings::SelectRewardsDescription;
    data.MaxSelections = step->NumPicks;
    data.OnSelectionChanged =
        WhileAlive(*this, [this](const auto& selected, auto) { _selected = selected; });
    // A new showing starts without picks, so those of an earlier choice or a failed claim aren't
    // sent again.
    _selected.clear();
    if (AreHeroes(*step)) {
        // Heroes are built from the step's own entries. The converted cards serve only the other
        // layout.
        for (const auto& entry : step->BrokerageEntries()) {
            data.Heroes.push_back(HeroUtils::GetCharacterFromTemplateID(entry->ID()));
        }
        _banner.ShowChooseHero(data);
    } else {
        data.Choices = choices;
        _banner.ShowChooseRewards(data);
    }
}

base::Task<> BrokerageSequenceRunner::Claim(const ChoiceStepPtr& step,
                                            const PresentationEntries& choices) {
    // With nothing selected, no request is sent and the choice stays open.
    if (_selected.empty()) return {};
    // The runner advances through the callback in the message, not when this method returns.
    const auto claimed = GameUIManager::Ask(
        TrovResolveChoiceMessage(step->ChoiceID, _selected, InThisStep([this] { OnNextStep(); })));
    // If the request fails, let the player try again or leave the choice for later.
    const auto again = InThisStep([this, step, choices] { ShowChoice(step, choices, true); });
    base::FireAndForget(claimed, [again](const auto&) { again(); });
    return claimed;
}

}  // namespace ui
