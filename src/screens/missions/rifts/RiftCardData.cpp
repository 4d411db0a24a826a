/*
 * Turns the missions behind one rift into the properties that its card and details show.
 * SetDifficulties and StepDifficulty change the selection and then call Update, which derives the
 * properties from the selected mission. Only a step that moves the selection calls
 * OnDifficultyChanged.
 */
#include "screens/missions/rifts/RiftCardData.h"

#include <algorithm>

#include "presentation/assets/images/client/parallax.pb.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"

namespace ui {

using namespace std::chrono_literals;
using zek::assets::brokerage::common::presentables::BrokerageClaimedPresentable;

namespace {

// Indexed by RiftCardStatus, so the order must match the enum: Unknown is 0 and Complete is 3.
constexpr const char* statusTexts[] = {"ID_COMMON_TITLES_BASE_RIFT", "ID_COMMON_STATUS_BASE_READY",
                                       "ID_COMMON_STATUS_BASE_IN_PROGRESS",
                                       "ID_COMMON_STATUS_BASE_COMPLETE"};

/// Returns the share of the rewards that the player has claimed before.
float ClaimedShare(const economy::BrokerageList& rewards) {
    // The list must not be empty, as the count is the divisor. One claimed entry of four gives
    // 0.25.
    const auto& entries = rewards.BrokerageEntries();
    const auto claimed =
        std::ranges::count_if(entries, [](const economy::BrokerageEntryPtr& entry) {
            return entry->TryGetPresentable<BrokerageClaimedPresentable>().has_value();
        });
    return static_cast<float>(claimed) / static_cast<float>(entries.size());
}

}  // namespace

void RiftCardData::SetDifficulties(DifficultyList difficulties) {
    const auto find = [&](auto&& isWanted) {
        return static_cast<int>(std::ranges::find_if(difficulties, isWanted) -
                                difficulties.begin());
    };
    const int count = static_cast<int>(difficulties.size());
    // Mission() reads the old list, so this runs before the new one is moved in, and is skipped on
    // the first call, when there is no old list.
    int selected = _difficulties.empty() ? count : find([&](const RiftDifficultyOption& option) {
        return option.Mission == Mission();
    });
    if (selected == count) {
        selected =
            find([](const RiftDifficultyOption& option) { return option.Mission->IsStarted(); });
    }
    _selected = selected == count ? 0 : selected;
    _difficulties = std::move(difficulties);
    Update();
}

void RiftCardData::StepDifficulty(int step) {
    const int last = static_cast<int>(_difficulties.size()) - 1;
    // With four difficulties and the last selected, a step of 1 is clamped back to 3, so nothing
    // is updated or called.
    const int selected = std::clamp(_selected + step, 0, last);
    if (!CanChangeDifficulty() || selected == _selected) return;
    _selected = selected;
    Update();
    if (OnDifficultyChanged) OnDifficultyChanged();
}

void RiftCardData::Update() {
    const missions::MissionWithState& mission = *Mission();
    SetName(mission.Title());
    SetDescription(mission.Description());
    const auto rewards = mission.GetConsolidateFirstTimeRewards();
    const bool hasRewards = rewards && !rewards->BrokerageEntries().empty();
    const bool isOther = std::exchange(_shown, Mission()) != Mission();
    // The rewards are only rebuilt if the progress or the mission has changed.
    if (SetProgress(hasRewards             ? ClaimedShare(*rewards)
                    : mission.IsComplete() ? 1.f
                                           : 0.f) ||
        isOther) {
        const auto shown = std::make_shared<BrokerageListData>();
        shown->SetBrokerageList(rewards);
        SetRewards(shown);
    }
    // Three of three claimed rewards give exactly 1. A won mission with unclaimed rewards stays
    // below that, so it counts as in progress while it is started.
    SetStatus(Progress() == 1       ? RiftCardStatus::Complete
              : mission.IsStarted() ? RiftCardStatus::InProgress
                                    : RiftCardStatus::Ready);
    SetStatusText(statusTexts[static_cast<int>(Status())]);
    const Time end =
        SelectedDifficulty().ClosesAt ? SelectedDifficulty().ClosesAt : mission.ExpiresAt();
    SetEndDate(end);
    // Exactly four hours left counts as soon. This is only evaluated here, not as time passes.
    SetIsClosingSoon(end && *end - AvailabilityWindow::ServerNow() <= 4h);
    const auto image = mission.Image();
    if (image && !image->parallax_layers().empty()) {
        SetBackgroundImage(image->parallax_layers(0).image());
    }
    // Also possible after claiming the rewards, so that the other difficulties can be played.
    SetCanChangeDifficulty(!mission.IsStarted());
    SetDifficultyLabel(SelectedDifficulty().Label);
    // The list is no UI_PROP, so its change is announced by hand.
    Notify("Difficulties");
}

}  // namespace ui
