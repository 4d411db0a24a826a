#pragma once

#include <google/protobuf/repeated_field.h>

#include <functional>
#include <string>
#include <vector>

#include "messaging/services/bulletin/common/v1/bulletin.fwd.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class Player;
class Server;

/// Stores the players' mails. Giving a player a brokerage entry of the type "bul" sends a mail made
/// from the subtemplate with the entry's id; the optional extra "expires" is the mail's lifetime.
/// Taking such an entry deletes the mail whose id is the entry's.
class BulletinService {
public:
    using Entry = zek::assets::brokerage::common::BrokerageEntryAsset;
    using Bulletin = messaging::services::bulletin::common::v1::Bulletin;
    using Bulletins = google::protobuf::RepeatedPtrField<Bulletin>;

    explicit BulletinService(Server& server);

    /// Sends a mail and assigns its id. Call within a step.
    void Send(Player& player, Bulletin bulletin);
    /// Adds a callback that sends the mails that are due. It runs at each login, within a step.
    /// Call it from a feature's constructor.
    void BeforeLogin(std::function<void()> send) { _beforeLogin.push_back(std::move(send)); }

    /// Returns an entry that sends a reward by mail, because the player has no room for it.
    static Entry MailOf(const Entry& reward, int quantity);
    /// True if the player is claiming the reward from a mail.
    static bool IsFromMail(const Entry& reward);

private:
    using BrokerageList = zek::assets::brokerage::common::BrokerageListAsset;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;
    using Ids = google::protobuf::RepeatedPtrField<std::string>;

    /// Returns the player's mails, after deleting the expired ones.
    Bulletins& Of(Player& player);
    Bulletin& Find(Player& player, const std::string& id);
    Bulletin Make(const Entry& entry) const;
    BrokerageList RewardsOf(const Bulletin& bulletin) const;
    /// Marks the mail as read. Unless it has unclaimed rewards, it expires a week later, so that
    /// old mails don't push new ones out of view.
    void SetRead(Bulletin& bulletin) const;
    ExchangeResult Claim(Player& player, const Ids& ids);
    void Remove(Player& player, const std::string& id);

    Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    std::vector<std::function<void()>> _beforeLogin;
};

}  // namespace localserver
