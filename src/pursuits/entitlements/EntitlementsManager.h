#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "economy/brokerage/ExchangeResult.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "player/assets/entitlements/client/entitlements.fwd.h"
#include "player/services/entitlements/common/v1/entitlements.fwd.h"
#include "player/services/entitlements/game/v1/entitlements.client.h"
#include "pursuits/entitlements/EntitlementWithState.h"

namespace pursuits {

/// The server's flags, which determine what parts of the game are available to the player. The
/// server sends them at each login and after each change. They can be observed whether they are in
/// the config data or known only to the server. Flags that the player doesn't have, and unknown
/// ones, are off. Main thread.
class EntitlementsManager : public platform::Manager,
                            public platform::LoginCallbacks,
                            public economy::IBrokeragePresentationProvider {
public:
    static constexpr const char* EntitlementBrokerType = "ent";

    explicit EntitlementsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    bool IsEntitlementActive(const std::string& id) const;
    /// Emits the current value and every change.
    base::Observable<bool> ObserveEntitlementIsActive(const std::string& id) const;

    using List = std::vector<EntitlementPtr>;
    /// All known entitlements, sorted by id.
    List Entitlements() const { return _published.Value(); }
    /// Emits again whenever another entitlement becomes known.
    base::Observable<List> EntitlementsAsObservable() const { return _published; }
    /// The ids of all entitlements in the config data.
    base::Observable<std::vector<std::string>> AllEntitlementsIDsAsObservable() const;

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;

    // For developers. Return null if the client lacks the manager that they need.
    base::Task<economy::ExchangeResultPtr> DebugGrantEntitlement(
        const std::string& id, std::optional<base::Ticks> expiresIn = {});
    base::Task<economy::ExchangeResultPtr> DebugRevokeEntitlement(const std::string& id);

private:
    using Asset = player::assets::entitlements::client::Entitlement;
    using Assets = platform::EntityState<std::string, Asset>;
    using Info = player::services::entitlements::common::v1::EntitlementInfo;

    /// Creates the entitlements that aren't known yet.
    void Know(const std::vector<std::string>& ids);
    /// Applies the server's data. With `areAll`, all entitlements that it doesn't contain end.
    void Apply(const std::vector<Info>& infos, bool areAll);
    void Forget();

    const player::services::entitlements::game::v1::EntitlementsServiceClient _client;
    std::optional<platform::TypedAssetBehaviorSubject<Asset>> _assets;
    const base::BehaviorSubject<Assets> _config;
    std::map<std::string, std::shared_ptr<EntitlementWithState>> _entitlements;
    const base::BehaviorSubject<List> _published;
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};
    base::DisposableCollection _subs;
};

}  // namespace pursuits
