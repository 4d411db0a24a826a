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

    /// The mails that can be shown, in the order of their coming, until they expire.
    std::vector<BulletinPtr> Bulletins() const { return _published.Value(); }
    base::Observable<std::vector<BulletinPtr>> BulletinsAsObservable() const { return _published; }

    // Mails that are so already are left out; without others nothing is sent.
    base::Task<> SetReadBulletins(Ids ids);
    base::Task<> SetClickedOnBulletins(Ids ids);
    /// Gives the player what is in them. None may be claimed yet; expired ones are left out, unless
    /// that leaves none. The server tells by a push that they are claimed.
    base::Task<economy::ExchangeResultPtr> ClaimBulletins(Ids ids);
    /// None may have rewards that the player hasn't claimed.
    base::Task<> DeleteBulletins(Ids ids);

    // Null where the root has no such manager.
    base::Task<economy::ExchangeResultPtr> Debug_SendBulletin(std::string subtemplateId);
    base::Task<economy::ExchangeResultPtr> Debug_DeleteBulletin(std::string bulletinId);

private:
    using Bulletin = BulletinWithState::Bulletin;
    using BulletinTemplate = BulletinWithState::BulletinTemplate;
    using BulletinSubtemplate = BulletinWithState::BulletinSubtemplate;
    using Held = std::vector<std::shared_ptr<BulletinWithState>>;

    Held::iterator Find(const std::string& id);
    /// The mails with these ids that are in the inbox, as they stand there.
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
    /// All mails, also those that can't be shown.
    Held _bulletins;
    const base::BehaviorSubject<std::vector<BulletinPtr>> _published;
    base::Subscription _expiry;
    platform::PlayerFeed _feed;
    base::DisposableCollection _subs;
};

}  // namespace engagement
