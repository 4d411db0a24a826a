/*
 * Presents the end of a mission: an opening animation, the reward cards and a button to claim
 * them. OnInit has the mission's rewards converted into cards, and ShowSequence animates the parts
 * and calls PopRewards for the cards. The button leads to Claim, which completes the mission at
 * once if nothing has to be paid. Otherwise the balances are checked, and a dialog offers to pay
 * or to get what is missing.
 */
#include "screens/missions/map/MissionCompleteScreen.h"

#include "missions/state/MissionMessages.h"
#include "screens/missions/map/LeavingMissions.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using missions::MissionPtr;

namespace {

/// Returns null if there are no rewards.
economy::BrokerageListPtr RewardsOf(const missions::MissionWithState& mission) {
    // An unresolved mission and an empty list both give null, so callers need a single check.
    const auto end = mission.MissionResolved();
    const auto rewards = end ? ResolveRewards(*end) : nullptr;
    return rewards && !rewards->BrokerageEntries().empty() ? rewards : nullptr;
}

/// Offers the player the first missing resource.
void GetMore(const economy::BrokerageList& costs,
             const economy::BrokerageManager::TakeResult& result) {
    // The balances must run parallel to the entries of the costs, as one index serves both. A
    // Remaining() of -30 is passed on as 30.
    for (size_t i = 0; i < result.Balances.size(); ++i) {
        const auto& balance = result.Balances[i];
        if (!balance || !balance->NSF()) continue;
        const auto& cost = costs.BrokerageEntries()[i];
        return GameUIManager::SendUIMessage(
            TrovZEKMessageShowNsf(cost->Type(), cost->ID(), -balance->Remaining()));
    }
}

void AskToPay(const MissionPtr& mission, const economy::BrokerageManager::TakeResult& result) {
    const auto question = std::make_shared<ModalConfirmationScreenData>();
    question->Title = MissionStrings::ClaimRewards;
    question->Description =
        result.CanTake ? MissionStrings::ClaimDesc : MissionStrings::InsufficientClaimDesc;
    question->ConfirmButtonText =
        result.CanTake ? CommonStrings::ClaimText : CommonStrings::GetMoreText;
    question->BlurBackground = true;
    question->ConfirmCosts = mission->CostForRewards();
    question->BrokerageBalances = result.Balances;
    // The copies keep the mission and the balances until the player answers.
    question->OnConfirmClicked = [mission, result] {
        if (result.CanTake) {
            base::FireAndForget(CompleteAndLeaveMissionMap(mission, true));
        } else {
            GetMore(*mission->CostForRewards(), result);
        }
    };
    ModalUtils::Ask(question);
}

}  // namespace

MissionCompleteScreenData::MissionCompleteScreenData(MissionPtr mission)
    : Mission(std::move(mission)) {
    HeaderState = TrovHeaderState::SHOW_BACK;
    OnBackOverride = LeaveMissionMap;
    // The parameter has been moved from by now, so only the member can be read here.
    if (Mission) HeaderTitle = Mission->Title();
}

void MissionCompleteScreen::OnInit() {
    if (!Data()->Mission) return;
    BrokerageCardDataManager::Get().ConvertToBrokerageItemCardData(
        RewardsOf(*Data()->Mission), [data = Data()](const BrokerageItemCards& cards) {
            data->SetRewardCards(toolkit::MakeItems(cards));
        });
}

void MissionCompleteScreen::Bind() {
    MustQFromInstance<StandardButton>(*this, "mission-complete-screen__claim-button")
        .SetUp(
            StandardButtonStyle::Primary, MissionStrings::ClaimRewards, [this] { return Claim(); },
            StandardButtonSize::Large);
}

std::shared_ptr<engine::Sequence> MissionCompleteScreen::ShowSequence(Callback done, Direction) {
    using engine::Ease, toolkit::Length;
    // These loop without end and thus need their own sequence; within the other one they would
    // keep it from completing and calling done.
    const auto rays = _rays.Begin();
    rays->Loops = -1;
    rays->LoopType = engine::LoopType::BackAndForth;
    rays->Insert(0, MarbolenTween::Rotation(MustQ(*this, {}, "mission-complete__ground"), -4, 4, 12,
                                            Ease::InOutSine));
    // Hidden until PopRewards runs, or the cards would be seen at full size before their turn.
    MustQ(*this, "mission-complete-screen__rewards").InlineStyle().SetOpacity(0);
    const auto show = _show.Begin();
    show->OnComplete = std::move(done);
    show->FillsBackwards = true;
    const auto pop = [&](float at, toolkit::Element& part) {
        show->Insert(at, MarbolenTween::ScaleFromTo(part, 0.3f, 0, 1, Ease::OutBack));
    };
    show->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, 0.15f));
    show->Insert(0, MarbolenTween::TranslateXFromTo(MustQ(*this, {}, "mission-complete__band"),
                                                    Length::Percent(-100), {}, 0.35f));
    pop(0.25f, MustQ(*this, {}, "mission-complete__badge"));
    // The badge, which grows from 0.25 to 0.55, is still moving when the cards start. They are
    // looked up at that moment, so cards added since the sequence was built are included.
    show->InsertCallback(0.45f, [this] { PopRewards(); });
    pop(0.75f, MustQ(*this, "mission-complete-screen__claim-button"));
    return show;
}

/// Scales the rewards up, one after the other.
void MissionCompleteScreen::PopRewards() {
    auto& rewards = MustQ(*this, "mission-complete-screen__rewards");
    rewards.InlineStyle().SetOpacity(1);
    const auto pop = _rewards.Begin();
    pop->FillsBackwards = true;
    float at = 0;
    // Each card takes 0.3 and starts 0.08 after the one before, so three cards need 2 * 0.08 + 0.3
    // = 0.46 in all.
    for (auto* const card : rewards.All<BrokerageItemCard>()) {
        pop->Insert(at, MarbolenTween::ScaleFromTo(*card, 0.3f, 0, 1, engine::Ease::OutBack));
        at += 0.08f;
    }
}

base::Task<> MissionCompleteScreen::Claim() {
    const MissionPtr& mission = Data()->Mission;
    if (!mission) return base::Task<>::FromResult();
    const economy::BrokerageListPtr costs = mission->CostForRewards();
    const bool hasRewards = RewardsOf(*mission) != nullptr;
    // With no rewards or no costs there is nothing to confirm. Passing hasRewards on means that a
    // mission without rewards is completed without claiming them.
    if (!hasRewards || !costs || costs->BrokerageEntries().empty()) {
        return CompleteAndLeaveMissionMap(mission, hasRewards);
    }
    // Only checks the balances and opens the dialog; the mission is completed later, from the
    // confirm button.
    return GameUIManager::Ask(TrovCheckBrokerageCanTake(
        costs, [mission](const auto& result) { AskToPay(mission, result); }));
}

}  // namespace ui
