/*
 * Shows one campaign mission as a card that can be pressed. Two sources feed it: the campaign
 * details, which are there from the start, and the mission's state, which is requested and arrives
 * later. A change in either one runs ShowMission, which works out the whole look again from both.
 * The press methods only animate and play a sound, and OnClick hands both objects to OnSelected.
 */
#include "screens/missions/select/MissionCard.h"

#include <algorithm>

#include "missions/campaigns/CampaignManager.h"
#include "missions/state/MissionManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/items/IconRow.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

using namespace missions::campaigns;

namespace {

// Indexed by the numeric value of MissionType, so the order must follow that enum and a new type
// needs an entry here. Value 1, for example, gives "card-type-hero".
constexpr const char* typeClasses[] = {"card-type-mission", "card-type-hero", "card-type-side",
                                       "card-type-mission", "card-type-mission"};

}  // namespace

// Prefers the text written for the requirements as a whole. Without one, it names the first
// mission that is missing for the first unsatisfied requirement, and otherwise falls back to the
// general locked text.
std::string LockedTextOf(const missions::campaigns::MissionWithState& mission) {
    const auto& requirements = *mission.MissionRequirements();
    if (requirements.Presentable) {
        const auto& text = requirements.Presentable->description_localized().translated();
        if (!text.empty()) return text;
    }
    const auto* const campaigns = GameUIManager::ManagerOfType<CampaignManager>();
    for (const auto& requirement : requirements.Requirements) {
        if (requirement->IsSatisfied()) continue;
        const auto* const others = dynamic_cast<const MissionProgressRequirement*>(&*requirement);
        const auto missing = others ? others->MissingMissions() : std::vector<std::string>();
        const MissionPtr first =
            campaigns && !missing.empty() ? campaigns->TryGetMissionDetails(missing[0]) : nullptr;
        // The first unsatisfied requirement decides: if it can't name a mission, later ones aren't
        // tried.
        if (!first || first->Title().empty()) break;
        return StringUtils::Format(MissionStrings::CompleteMissionUnlock, first->Title());
    }
    return CommonStrings::Locked;
}

void MissionCard::SetData(MissionPtr mission) {
    // The old state goes before the new details are subscribed to, so ShowMission can't combine
    // two different missions.
    _mission = nullptr;
    _missionChange = {};
    _refresh.Drop();
    _details = std::move(mission);
    _detailsChange = _details->Changed().Subscribe([this] { ShowMission(); });
    auto* const missions = GameUIManager::ManagerOfType<missions::MissionManager>();
    if (!missions || _details->MissionID().empty()) return;
    base::FireAndForget<missions::MissionPtr>(
        missions->RefreshMission(_details->MissionID()), {},
        WhileLatest(*this, _refresh, [this](const missions::MissionPtr& now) {
            _mission = now;
            _missionChange = now->Changed().Subscribe([this] { ShowMission(); });
        }));
}

void MissionCard::ShowMission() {
    const bool isLocked = _details->IsLocked();
    // Being locked outranks the other states: a locked card counts as neither complete nor
    // running.
    const bool isComplete = !isLocked && _details->HasEverBeenCompleted();
    const bool isRunning = !isLocked && _mission && _mission->IsStarted();
    WriteText(*this, "mission-title", StringUtils::ToUpper(_details->Title()));
    WriteText(*this, "mission-subtitle", StringUtils::ToUpper(_details->Subtitle()));
    WriteText(*this, "locked-text", StringUtils::ToUpper(LockedTextOf(*_details)));
    const auto type = static_cast<size_t>(_details->MissionType().value_or(MissionType::Campaign));
    // The card may have shown a mission of another type before, so its class has to go first.
    for (const char* const each : typeClasses) RemoveClass(each);
    AddClass(typeClasses[type]);
    EnableClass("locked", isLocked);
    isLocked ? UnregisterCallbacks() : RegisterCallbacks();
    SetVisible(Q("progress-bar"), !isLocked);
    MustQ(*this, "progress-fill")
        .InlineStyle()
        .SetWidth(toolkit::Length::Percent(100 * _details->Progress()));
    SetVisible(Q("checkmark"), isComplete);
    // Needs the server's state, because until then a running mission would look new.
    SetVisible(Q("is-new-badge"), _mission && !isLocked && !isComplete && !isRunning);
    SetVisible(Q("bookmark"), isRunning);
    auto& icons = MustQ<IconRow>(*this);
    icons.ClearIcons();
    if (!isLocked && !_details->Icon().empty()) icons.AddIcon(_details->Icon());
    SetVisible(&icons, icons.IconCount() > 0);
}

void MissionCard::OnAnimatePress() {
    _press.Begin()->Append(MarbolenTween::ScaleFromTo(*this, 0.25f, 1, 0.85f));
    PlayAudioEvent(AudioEvents::Select);
}

void MissionCard::OnAnimateRelease(bool isCancelled) {
    // A cancelled press eases back from the current scale, while a click springs from 0.85 to
    // slightly beyond 1 before it settles.
    _press.Begin()->Append(
        isCancelled ? MarbolenTween::Scale(*this, 1, 0.15f)
                    : MarbolenTween::ScaleFromTo(*this, 0.25f, 0.85f, 1, engine::Ease::OutBack));
}

void MissionCard::OnClick() {
    OnAnimateRelease(false);
    // Calls a copy, so the handler may replace OnSelected or remove the card while it runs.
    if (const auto selected = OnSelected) selected(_mission, _details);
}

}  // namespace ui
