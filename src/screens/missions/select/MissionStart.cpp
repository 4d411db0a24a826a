/*
 * Takes the player from choosing a mission to selecting a team. CheckPlayerCurrencyForMissionStart
 * first asks whether the mission's category still has room. If another mission occupies it, a
 * modal offers to resume that one or to abandon it, and abandoning leads back into the same path
 * through startNew. Next comes the check whether the player can pay for the rewards, with a
 * warning if not, and finally the message that opens the team selection. The steps are linked by
 * callbacks, so they hold the mission by shared pointer.
 */
#include "screens/missions/select/MissionStart.h"

#include <algorithm>

#include "base/Operators.h"
#include "engine/device/Log.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/state/MissionManager.h"
#include "pursuits/activities/ActivitiesManager.h"
#include "screens/fightsetup/MissionStartHelper.h"
#include "screens/missions/select/MissionDrawers.h"
#include "screens/missions/select/MissionInProgressModal.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/LabelFormat.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/modals/ModalUtils.h"

namespace ui {

using missions::MissionPtr;
using missions::campaigns::CampaignManager, missions::campaigns::MissionType;
using pursuits::ActivitiesManager, pursuits::ActivityWithState;

namespace {

// The last step of each path. The message is also sent without a campaign manager, with null for
// the details.
void SelectTeam(const MissionPtr& mission) {
    const auto* const campaigns = GameUIManager::ManagerOfType<CampaignManager>();
    GameUIManager::SendUIMessage(TrovTeamSelectMessage(
        mission, campaigns ? campaigns->TryGetMissionDetails(mission->ID()) : nullptr));
}

/// Warns the player, who can still play the mission without its rewards.
void ShowNotEnoughCurrencyModal(const MissionPtr& mission,
                                const economy::BrokerageManager::TakeResult& missing) {
    const auto data = std::make_shared<ModalConfirmationScreenData>();
    data->Title = MissionStrings::MissionRewards;
    data->Description = MissionStrings::InsufficientClaimDesc;
    data->CancelButtonText = CommonStrings::BackText;
    data->ConfirmButtonText = BootStrings::Confirm;
    data->BlurBackground = true;
    data->ConfirmCosts = mission->CostForRewards();
    // The balances come from the failed check, so the modal can set them against the costs without
    // asking again.
    data->BrokerageBalances = missing.Balances;
    data->BottomDescriptionText =
        StringUtils::Format(std::string(MissionStrings::InsufficientCurrencyToClaim.Id),
                            mission->Subtitle(), mission->Title());
    // Confirming skips the currency check, which would only bring up this modal again. Going back
    // sends nothing.
    data->OnConfirmClicked = [mission] { SelectTeam(mission); };
    ModalUtils::Ask(data);
}

void CheckCurrencyAndSelectTeam(const MissionPtr& mission) {
    // A mission without costs needs no check and goes straight to the team selection.
    if (!mission->CostForRewards()) return SelectTeam(mission);
    // The answer arrives through the callback, possibly after this function has returned, so the
    // callback holds its own pointer to the mission.
    GameUIManager::SendUIMessage(TrovCheckBrokerageCanTake(
        mission->CostForRewards(), [mission](const economy::BrokerageManager::TakeResult& result) {
            result.CanTake ? SelectTeam(mission) : ShowNotEnoughCurrencyModal(mission, result);
        }));
}

/// Returns the kind of mission, followed by the volume if it belongs to a campaign.
std::string HeadingOf(const ActivityWithState& activity, const std::string& volume) {
    // The manager is used without a check here. ShowInProgress, the only caller, has made sure
    // that it exists.
    const auto details =
        GameUIManager::ManagerOfType<CampaignManager>()->TryGetMissionDetails(activity.ID);
    // A mission without details has no type, and an empty optional equals none of the types below.
    // Such a mission is then judged by its category alone.
    const auto type = details ? details->MissionType() : std::nullopt;
    if (type == MissionType::Event)
        return std::string(MissionStrings::MissionTypeEvent) + " " + volume;
    if (type == MissionType::Campaign) {
        return std::string(MissionStrings::MissionTypeStory) + " " + volume;
    }
    // Either sign is enough: a grindable mission in any category, or the category "rifts" even
    // when the details are unknown. These headings leave out the volume; anything else shows the
    // volume alone.
    return type == MissionType::Grindable || activity.Category == "rifts"
               ? std::string(MissionStrings::DailyRifts)
               : volume;
}

// The parameters are taken by value because a coroutine keeps them in its frame. References to the
// caller's variables would dangle after the first co_await, as the caller doesn't wait.
base::Task<> ShowInProgress(MissionPtr running, ActivityWithState activity,
                            std::function<void()> startNew) {
    // The texts are only available once the mission's definition has been requested.
    co_await base::FirstAsync(running->AssetObservable());
    auto* const campaigns = GameUIManager::ManagerOfType<CampaignManager>();
    auto* const screens = ScreenManager::Instance();
    if (!campaigns || !screens) co_return;
    // Capturing by reference is fine here, since activity lives in the coroutine's frame until the
    // modal is shown. A mission that isn't in the map gets an empty title.
    const auto titleIn = [&activity](const auto& places) {
        const auto place = places.find(activity.ID);
        return place == places.end() ? std::string() : place->second->Title();
    };
    const auto data = std::make_shared<MissionInProgressData>();
    data->Title = MissionStrings::MissionInProgressTitle;
    data->Description = MissionStrings::MissionInProgressDesc;
    data->VolumeTitle = StringUtils::ToUpper(HeadingOf(
        activity,
        titleIn(co_await base::FirstAsync(campaigns->MissionIDToVolumeMapAsObservable()))));
    data->BookTitle =
        titleIn(co_await base::FirstAsync(campaigns->MissionIDToBookMapAsObservable()));
    const std::string subtitle = running->Subtitle();
    // The subtitle serves as the label of the title. Without one the title stands alone, so no
    // empty label appears.
    data->MissionTitle = subtitle.empty() ? running->Title() : Labeled(subtitle, running->Title());
    // Both callbacks run after this coroutine has ended, when the player presses a button, so they
    // own copies of what they need.
    data->StartCallback = [activity, startNew] {
        // startNew travels with the message and is called by whoever handles it, so the new
        // mission doesn't begin before the old one has been dealt with.
        GameUIManager::SendUIMessage(TrovAbandonMissionMessage(activity.ID, "", false, startNew));
        // The team chosen for this category belonged to the abandoned mission, so the selection is
        // emptied.
        GameUIManager::Instance().Store.Dispatch(SetSelectedCharacterIds(activity.Category, {}));
    };
    data->ResumeCallback = [activity] {
        // The mission drawer is closed first, as it would otherwise stay open over the mission
        // that the player returns to.
        ScreenManager::Instance()->CloseOverlay<SideDrawerMissionSelect>();
        GameUIManager::SendUIMessage(TrovGoToMissionMessage(activity.ID));
    };
    screens->ShowOverlay<MissionInProgressModal>(data);
}

}  // namespace

// Returns true as soon as a running mission is found, before the modal is visible, because the
// texts are still being awaited.
bool MissionStartHelper::ShowMissionInProgressModal(const std::string& inspectedMissionId,
                                                    const std::string& activityCategory,
                                                    std::function<void()> startNew) {
    const auto* const activities = GameUIManager::ManagerOfType<ActivitiesManager>();
    const auto* const missions = GameUIManager::ManagerOfType<missions::MissionManager>();
    if (!activities || !missions) return false;
    const auto running = activities->Activities();
    // The inspected mission doesn't stand in its own way. If "harbor-lights" runs in "prg", asking
    // for "reef-run" in "prg" finds it, while asking for "harbor-lights" finds nothing. With
    // several matches the first one is offered.
    const auto other = std::ranges::find_if(running, [&](const ActivityWithState& activity) {
        return activity.Category == activityCategory && activity.ID != inspectedMissionId;
    });
    if (other == running.end()) return false;
    // Nobody awaits the task, so an exception from it would be lost without the handler that logs
    // it.
    base::FireAndForget(
        ShowInProgress(missions->GetMission(other->ID), *other, std::move(startNew)),
        [](const std::exception_ptr& error) {
            engine::Log::Exception(error, "Asking about the mission in progress");
        });
    return true;
}

void MissionStartHelper::CheckPlayerCurrencyForMissionStart(const MissionPtr& mission) {
    const auto* const activities = GameUIManager::ManagerOfType<ActivitiesManager>();
    const std::string category = GetActivityCategory(*mission);
    // Without an activities manager the category counts as free, and the start goes on.
    const bool isFull = activities && !activities->CanStartActivity(category, mission->ID());
    // If no other mission is running, the server explains why this one can't start.
    if (isFull && ShowMissionInProgressModal(mission->ID(), category,
                                             [mission] { CheckCurrencyAndSelectTeam(mission); })) {
        return;
    }
    // Reached if there is room, or if the category is full but no other mission of it was found.
    CheckCurrencyAndSelectTeam(mission);
}

}  // namespace ui
