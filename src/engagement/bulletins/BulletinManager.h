#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/ExchangeResult.h"
#include "engagement/bulletins/BulletinWithState.h"
#include "messaging/services/bulletin/game/v1/bulletin.client.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"

namespace platform {
class ClockManager;
}  // namespace platform

namespace engagement {

/// The player's inbox. Main thread.
class BulletinManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using Ids = std::vector<std::string>;

    explicit BulletinManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The mails that can be displayed and haven't expired, in the order of their arrival.
    std::vector<BulletinPtr> Bulletins() const { return _published.Value(); }
    base::Observable<std::vector<BulletinPtr>> BulletinsAsObservable() const { return _published; }

    // Leave out mails that are already marked. If no others remain, nothing is sent.
    base::Task<> SetReadBulletins(Ids ids);
    base::Task<> SetClickedOnBulletins(Ids ids);
    /// Grants the player the mails' rewards. Fails if any of the mails is already claimed. Leaves
    /// out expired mails, and fails if no others remain. The server pushes the mails' new state.
    base::Task<economy::ExchangeResultPtr> ClaimBulletins(Ids ids);
    /// Fails if any of the mails has unclaimed rewards.
    base::Task<> DeleteBulletins(Ids ids);

    // Return null if the root lacks the manager that they need.
    base::Task<economy::ExchangeResultPtr> Debug_SendBulletin(std::string subtemplateId);
    base::Task<economy::ExchangeResultPtr> Debug_DeleteBulletin(std::string bulletinId);

private:
    using Bulletin = BulletinWithState::Bulletin;
    using BulletinTemplate = BulletinWithState::BulletinTemplate;
    using BulletinSubtemplate = BulletinWithState::BulletinSubtemplate;
    using Held = std::vector<std::shared_ptr<BulletinWithState>>;

    Held::iterator Find(const std::string& id);
    /// Returns the mails with these ids, in the order of the inbox.
    Held Among(const Ids& ids) const;
    void Add(const Bulletin& bulletin);
    void OnPush(const Bulletin& bulletin);
    void Resolve(BulletinWithState& bulletin) const;
    void ResolveAll();
    void Publish();

    const messaging::services::bulletin::game::v1::BulletinServiceClient _client;
    const platform::ClockManager* _clock = nullptr;
    std::optional<platform::TypedAssetBehaviorSubject<BulletinTemplate>> _templateAssets;
    std::optional<platform::TypedAssetBehaviorSubject<BulletinSubtemplate>> _subtemplateAssets;
    platform::EntityState<std::string, BulletinTemplate> _templates;
    platform::EntityState<std::string, BulletinSubtemplate> _subtemplates;
    std::optional<std::string> _playerName;
    /// All mails, including those that can't be displayed.
    Held _bulletins;
    const base::BehaviorSubject<std::vector<BulletinPtr>> _published;
    base::Subscription _expiry;
    platform::PlayerFeed _feed;
    base::DisposableCollection _subs;
};

}  // namespace engagement
