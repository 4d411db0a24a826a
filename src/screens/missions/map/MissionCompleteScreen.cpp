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
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using missions::MissionPtr;

namespace {

/// Null for none.
economy::BrokerageListPtr RewardsOf(const missions::MissionWithState& mission) {
    const auto end = mission.MissionResolved();
    const auto rewards = end ? ResolveRewards(*end) : nullptr;
    return rewards && !rewards->BrokerageEntries().empty() ? rewards : nullptr;
}

/// Offers the first thing that the player lacks.
void GetMore(const economy::BrokerageList& costs,
             const economy::BrokerageManager::TakeResult& result) {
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

base::Task<> MissionCompleteScreen::Claim() {
    const MissionPtr& mission = Data()->Mission;
    if (!mission) return base::Task<>::FromResult();
    const economy::BrokerageListPtr costs = mission->CostForRewards();
    const bool hasRewards = RewardsOf(*mission) != nullptr;
    if (!hasRewards || !costs || costs->BrokerageEntries().empty()) {
        return CompleteAndLeaveMissionMap(mission, hasRewards);
    }
    return GameUIManager::Ask(TrovCheckBrokerageCanTake(
        costs, [mission](const auto& result) { AskToPay(mission, result); }));
}

}  // namespace ui
