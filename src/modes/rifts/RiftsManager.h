#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "platform/core/Manager.h"
#include "platform/notifications/PlayerFeed.h"
#include "platform/push/LocalNotifications.h"
#include "trov/services/rifts/game/v1/rifts.client.h"

namespace modes {

/// Rifts: missions that open one after the other for a limited time. The server updates them at
/// each login, and local notifications are scheduled for their times. Main thread.
class RiftsManager : public platform::Manager,
                     public platform::LoginCallbacks,
                     public platform::LocalNotificationMetadataProvider,
                     public economy::IBrokeragePresentationProvider {
public:
    using Ids = std::vector<std::string>;
    using BackfillRiftsResponse = trov::services::rifts::game::v1::BackfillRiftsResponse;

    // The triggers of the local notifications.
    static constexpr const char* NextRiftTrigger = "next_rift_available";
    static constexpr const char* RiftExpiryTrigger = "active_rift_mission_expiry";

    explicit RiftsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    Ids ActiveRiftMissionIDs() const { return _activeRiftMissionIDs.Value(); }
    base::Observable<Ids> ActiveRiftMissionIDsAsObservable() const { return _activeRiftMissionIDs; }
    /// Has no value if no further rift is planned. The time may have passed, because it is only
    /// updated at a login.
    std::optional<base::UtcTime> NextRiftAvailableAt() const {
        return _nextRiftAvailableAt.Value();
    }
    base::Observable<std::optional<base::UtcTime>> NextRiftAvailableAtAsObservable() const {
        return _nextRiftAvailableAt;
    }

    base::Task<BackfillRiftsResponse> BackfillRifts();

    base::Task<> GetLocalNotificationMetadata(
        std::map<std::string, platform::LocalNotificationMetadata>& triggers) override;
    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;

    // How an opening rift is presented. The texts are used if the rift's mission has none.
    std::string DefaultRiftActivationIcon = "icon_currency_rift";
    std::string DefaultRiftActivationTitle = "ID_RIFT_ACTIVATION_TITLE";
    std::string DefaultRiftActivationDescription = "ID_RIFT_ACTIVATION_DESCRIPTION";

private:
    void OnBackfilled(const BackfillRiftsResponse& reply);
    void Forget();
    base::Task<> Reschedule();

    const trov::services::rifts::game::v1::RiftsServiceClient _client;
    const base::BehaviorSubject<Ids> _activeRiftMissionIDs;
    const base::BehaviorSubject<std::optional<base::UtcTime>> _nextRiftAvailableAt;
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};
};

}  // namespace modes
