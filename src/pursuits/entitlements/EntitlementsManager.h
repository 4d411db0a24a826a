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

/// The server's flags: what of the game is there for the player. It tells of them at each login and
/// whenever one changes; config data and flags that only the server knows are followed alike. What
/// the player doesn't have, and what nobody knows, is off. Main thread.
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
    /// Now and whenever it changes.
    base::Observable<bool> ObserveEntitlementIsActive(const std::string& id) const;

    using List = std::vector<EntitlementPtr>;
    /// All that are known, by their ids.
    List Entitlements() const { return _published.Value(); }
    /// The entitlements; comes again when one more is known.
    base::Observable<List> EntitlementsAsObservable() const { return _published; }
    /// The ids of all entitlements of the config data.
    base::Observable<std::vector<std::string>> AllEntitlementsIDsAsObservable() const;

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;

    // For developers. Null where the client has no manager for this.
    base::Task<economy::ExchangeResultPtr> DebugGrantEntitlement(
        const std::string& id, std::optional<base::Ticks> expiresIn = {});
    base::Task<economy::ExchangeResultPtr> DebugRevokeEntitlement(const std::string& id);

private:
    using Asset = player::assets::entitlements::client::Entitlement;
    using Assets = platform::EntityState<std::string, Asset>;
    using Info = player::services::entitlements::common::v1::EntitlementInfo;

    /// Makes those that aren't known yet.
    void Know(const std::vector<std::string>& ids);
    /// What the server tells of some, or of all that the player has: then the others end.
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
