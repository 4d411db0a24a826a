/*
 * Fills the menu of a mission and carries out the two ways to leave it. The texts are set with the
 * data, the status effects and rewards in OnInit. Leaving for now is a single call, while
 * abandoning goes through AskToAbandon, which shows a confirmation dialog, to GiveUp, which ends
 * the mission and then closes both overlays.
 */
#include "screens/missions/map/MissionMapMenu.h"

#include "screens/fightsetup/MissionInfoElements.h"
#include "screens/fightsetup/MissionStartHelper.h"
#include "screens/missions/map/LeavingMissions.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/SimpleDialog.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

MenuData::MenuData(missions::MissionPtr mission) : Mission(std::move(mission)) {
    SetBuffsHeading(MissionStrings::MissionModifiers);
    SetRewardsHeading(MissionStrings::MissionCompletionRewards);
    // The headings don't depend on the mission, so they are set even without one.
    if (!Mission) return;
    SetMissionTitle(Mission->Title());
    SetMissionSubtitleLocID(Mission->Subtitle());
}

void MissionMapMenu::OnInit() {
    const missions::MissionPtr& mission = Data()->Mission;
    if (!mission) return;
    Data()->SetStatusEffects(
        toolkit::MakeItems(MissionStatusEffectElementData::ListFromMission(*mission)));
    // The cards arrive through a callback, which captures the data and not the menu. Until it
    // runs, no reward cards are set.
    BrokerageCardDataManager::Get().ConvertToBrokerageItemCardData(
        mission->AccumulatedDeferredAwards(), [data = Data()](const BrokerageItemCards& cards) {
            data->SetRewardCards(toolkit::MakeItems(cards));
        });
}

void MissionMapMenu::Bind() {
    DialogWithCloseTemplate::Bind();
    MustQFromInstance<StandardButton>(*this, "mission-map-menu__exit-mission-button")
        .SetUp(StandardButtonStyle::Primary, CommonStrings::LeaveText, LeaveMissionMap,
               StandardButtonSize::Medium);
    MustQFromInstance<StandardButton>(*this, "mission-map-menu__abandon-mission-button")
        .SetUp(
            StandardButtonStyle::Tertiary, MissionStrings::Abandon, [this] { AskToAbandon(); },
            StandardButtonSize::Medium);
}

/// The task ends once the player has left the mission.
static base::Task<> GiveUp(missions::MissionPtr mission, bool isWon) {
    // A won mission is completed, not abandoned. The mission is taken by value, so the coroutine
    // keeps it alive while it waits, even if the button that started it is gone.
    if (isWon) {
        co_await CompleteAndLeaveMissionMap(mission, false);
    } else {
        co_await GameUIManager::Ask(
            TrovAbandonMissionMessage(mission->ID(), mission->MissionType()));
    }
    // Runs after the wait, so the team stays selected until the request has finished. Only the
    // selection for this mission's category is emptied.
    GameUIManager::Instance().Store.Dispatch(
        SetSelectedCharacterIds(MissionStartHelper::GetMissionCategory(*mission), {}));
    auto* const screens = ScreenManager::Instance();
    // Checked again here because the user interface may have been torn down during the wait.
    if (!screens) co_return;
    screens->CloseOverlay<SimpleDialog>();
    screens->CloseOverlay<MissionMapMenu>();
}

bool MissionMapMenu::OnDataSourceChanged(MenuData* data) {
    if (data) {
        // An empty subtitle hides its label. Without data the visibility stays as it was.
        SetVisible(Q("mission-map-menu__subtitle"), !data->MissionSubtitleLocID().empty());
    }
    return DialogWithCloseTemplate::OnDataSourceChanged(data);
}

void MissionMapMenu::AskToAbandon() {
    const missions::MissionPtr mission = Data()->Mission;
    if (!mission) return;
    // Decided once, for both the dialog's text and the action. If the mission's state changes
    // while the dialog is open, confirming still does what the text announced.
    const bool isWon = mission->IsReadyToComplete();
    const auto dialog = std::make_shared<SimpleDialogData>();
    dialog->SetTitle(isWon ? MissionStrings::LeaveMission : MissionStrings::AbandonMission);
    dialog->SetMessage(isWon ? MissionStrings::LeaveMissionDesc
                             : MissionStrings::AbandonMissionDesc);
    const auto cancel = std::make_shared<StandardButtonData>(
        CommonStrings::CancelText, StandardButtonStyle::Secondary,
        [] { ScreenManager::Instance()->CloseOverlay<SimpleDialog>(); });
    const auto confirm = std::make_shared<StandardButtonData>(
        MissionStrings::Abandon, StandardButtonStyle::Destructive,
        [=] { return GiveUp(mission, isWon); });
    confirm->SetIcon("icon_warning");
    dialog->SetButtons({cancel, confirm});
    ScreenManager::Instance()->ShowOverlay<SimpleDialog>(dialog);
}

}  // namespace ui
