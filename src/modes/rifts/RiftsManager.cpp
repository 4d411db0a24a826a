/*
 * Keeps the player's active rifts and the time of the next one, as the server last reported them.
 * A login or BackfillRifts asks the server, and both pass the reply through _feed to OnBackfilled,
 * which fills the two subjects. Local notifications are derived from these values and from the
 * missions' own state. Separately, the class supplies title, description and icon when a brokerage
 * entry opens a rift.
 */
#include "modes/rifts/RiftsManager.h"

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "missions/state/MissionManager.h"
#include "platform/core/Root.h"
#include "platform/localization/ClientStringsAssetManager.h"
#include "platform/push/PushNotificationsManager.h"
#include "trov/services/rifts/game/v1/rifts.pb.h"

namespace modes {

using missions::MissionManager;

RiftsManager::RiftsManager(platform::Root& root)
    : Manager(root, "rifts"), _client{root.CallInvoker()} {}

void RiftsManager::Init() {
    // Without the presentation manager, rifts still work but this class isn't asked for their
    // presentation.
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        presentation->RegisterBrokeragePresentationProvider(
            MissionManager::MissionActivationBrokerType, *this);
    }
}

base::Task<> RiftsManager::Shut() { return OnLogout(); }

base::Task<> RiftsManager::OnLogin() {
    // Notifications are rescheduled at the end of each login anyway. Don't wait for that here,
    // because it needs config data, which may arrive late.
    return _feed.Fetch(_client.BackfillRifts({}).Response(),
                       [this](const BackfillRiftsResponse& reply) { OnBackfilled(reply); });
}

base::Task<> RiftsManager::OnLogout() {
    _feed.End();
    co_return;
}

// Unlike OnLogin, this reschedules the notifications itself, after the new values are in place.
// The response is kept so that it can also be returned.
base::Task<RiftsManager::BackfillRiftsResponse> RiftsManager::BackfillRifts() {
    const auto hold = Hold();
    const auto response = _client.BackfillRifts({}).Response();
    co_await _feed.Ask(response,
                       [this](const BackfillRiftsResponse& reply) { OnBackfilled(reply); });
    co_await Reschedule();
    co_return response.Get();
}

void RiftsManager::OnBackfilled(const BackfillRiftsResponse& reply) {
    const auto& ids = reply.active_rift_mission_ids();
    // Observers of the ids are notified before the time below is updated, so they may still read
    // the previous time.
    _activeRiftMissionIDs.OnNext({ids.begin(), ids.end()});
    // A missing time must become an empty optional, because an unset protobuf timestamp reads as
    // the start of 1970.
    _nextRiftAvailableAt.OnNext(reply.has_next_rift_available_at()
                                    ? std::optional(base::ToUtcTime(reply.next_rift_available_at()))
                                    : std::nullopt);
}

// An empty reply has no ids and no time, so it resets both subjects.
void RiftsManager::Forget() { OnBackfilled(BackfillRiftsResponse()); }

base::Task<> RiftsManager::Reschedule() {
    const auto hold = Hold();
    auto* const notifications = Root().GetManagerOfType<platform::PushNotificationsManager>();
    if (!notifications) co_return;
    // A failure is only logged, so that BackfillRifts still returns the server's reply.
    try {
        co_await notifications->RescheduleLocalNotifications();
    } catch (const base::Exception& error) {
        Logger().Logf(platform::LogLevel::Error, "Failed to reschedule local notifications: {0}",
                      error);
    }
}

base::Task<> RiftsManager::GetLocalNotificationMetadata(
    std::map<std::string, platform::LocalNotificationMetadata>& triggers) {
    if (const auto next = NextRiftAvailableAt()) triggers[NextRiftTrigger] = {*next, {}};
    const auto* const missions = Root().GetManagerOfType<MissionManager>();
    if (!missions) co_return;
    // All active rifts share one trigger, so only the earliest end counts: with ends at 14:00 and
    // 12:00, it is set to 12:00.
    std::optional<base::UtcTime> earliest;
    for (const std::string& id : ActiveRiftMissionIDs()) {
        const auto mission = missions->GetMission(id);
        const auto end = mission->ExpiresAt();
        // Rifts without an end, not yet started or already complete have nothing to warn about.
        if (!end || !mission->IsStarted() || mission->IsComplete()) continue;
        if (!earliest || *end < *earliest) earliest = end;
    }
    if (earliest) triggers[RiftExpiryTrigger] = {*earliest, {}};
}

base::Task<std::optional<economy::PresentationEntries>> RiftsManager::TryGetPresentationEntry(
    economy::BrokerageEntryPtr entry, double quantity) {
    const auto hold = Hold();
    // Other missions use the same broker type, so the ID must also contain "_rifts_". An empty
    // result means that the entry isn't handled here.
    if (entry->Type() != MissionManager::MissionActivationBrokerType ||
        entry->ID().find("_rifts_") == std::string::npos) {
        co_return std::nullopt;
    }
    const auto& strings = platform::ClientStringsManager::Get();
    std::string title = strings.GetStringForID(DefaultRiftActivationTitle);
    std::string description = strings.GetStringForID(DefaultRiftActivationDescription);
    if (auto* const missions = Root().GetManagerOfType<MissionManager>()) {
        // If the refresh fails, the presentation goes on with what is known of the mission.
        try {
            co_await missions->RefreshMission(entry->ID());
        } catch (const base::Exception& error) {
            Logger().Logf(platform::LogLevel::Warn, "Could not refresh the rift {0}: {1}",
                          entry->ID(), error);
        }
        const auto mission = missions->GetMission(entry->ID());
        // Title and description are read after the mission's asset has arrived. The wait is tied
        // to the app's closing.
        co_await base::FirstAsync(mission->AssetObservable(), Root().Closing());
        // Each text is replaced separately, so a mission with a title but no description keeps the
        // default description.
        if (!mission->Title().empty()) title = mission->Title();
        if (!mission->Description().empty()) description = mission->Description();
    }
    co_return economy::PresentationEntries{std::make_shared<economy::StandardPresentationEntry>(
        entry, DefaultRiftActivationIcon, quantity, title, description)};
}

}  // namespace modes
