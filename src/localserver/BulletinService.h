#pragma once

#include <google/protobuf/repeated_field.h>

#include <string>

#include "messaging/services/bulletin/common/v1/bulletin.fwd.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class Player;
class Server;

/// Keeps the players' mails. Whoever gives a player an entry of the type "bul" sends one, made of
/// the subtemplate with the entry's id; an extra "expires" says after how long it is gone. Taken
/// are mails by their own ids.
class BulletinService {
public:
    using Bulletin = messaging::services::bulletin::common::v1::Bulletin;
    using Bulletins = google::protobuf::RepeatedPtrField<Bulletin>;

    explicit BulletinService(Server& server);

    /// Within a step of the player's: sends a mail, which gets an id.
    void Send(Player& player, Bulletin bulletin);

private:
    using Entry = zek::assets::brokerage::common::BrokerageEntryAsset;
    using BrokerageList = zek::assets::brokerage::common::BrokerageListAsset;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;
    using Ids = google::protobuf::RepeatedPtrField<std::string>;

    /// Those that haven't expired.
    Bulletins& Of(Player& player);
    Bulletin& Find(Player& player, const std::string& id);
    Bulletin Make(const Entry& entry) const;
    BrokerageList RewardsOf(const Bulletin& bulletin) const;
    ExchangeResult Claim(Player& player, const Ids& ids);
    void Remove(Player& player, const std::string& id);

    Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
};

}  // namespace localserver
