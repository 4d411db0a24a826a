/*
 * Keeps a mailbox for each player and connects it to the brokerage in both directions: entries of
 * the mail type create or delete mails, and claiming a mail gives its rewards through the
 * brokerage. The request handlers and the brokerage callbacks reach the mailbox through Of, which
 * fills it on first use and drops expired mails. Since Of can erase elements, a reference to a
 * mail must not be used after a later call that goes through Of. Changes to a mail's state are
 * pushed to the clients.
 */
#include "localserver/BulletinService.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/Server.h"
#include "localserver/bulletins.pb.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/services/bulletin/game/v1/bulletin.methods.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace messaging::services::bulletin::game::v1;
using messaging::assets::bulletin::client::BulletinSubtemplate;
using zek::services::brokerage::common::LedgerResult;

namespace {

constexpr const char* brokerType = "bul";
constexpr base::Ticks TimeAfterReading = std::chrono::weeks(1);
// Extras of entries: the mail's rewards, and the mail from which a reward is claimed.
constexpr const char* rewardsExtra = "rew";
constexpr const char* mailExtra = "mail";

/// Sends the mail's current state to the player's clients.
void PushState(Player& player, const BulletinService::Bulletin& bulletin) {
    // Carries just the id and the state, so the mail's definition isn't sent again.
    BulletinService::Bulletin push;
    push.set_bulletin_i_d(bulletin.bulletin_i_d());
    *push.mutable_state() = bulletin.state();
    player.Push(push);
}

/// Converts the list to its format in the ledger.
google::protobuf::Value InLedger(const zek::assets::brokerage::common::BrokerageListAsset& list) {
    // The result is a list of structs with string fields, such as id "", t "coin", q "3". Other
    // parts of an entry, such as its extras, aren't kept.
    google::protobuf::Value value;
    for (const auto& entry : list.entries()) {
        auto& fields =
            *value.mutable_list_value()->add_values()->mutable_struct_value()->mutable_fields();
        fields["id"].set_string_value(entry.i_d());
        fields["t"].set_string_value(entry.type());
        fields["q"].set_string_value(entry.quantity());
    }
    return value;
}

// Reverses InLedger. It needs the three keys in each struct, because at() doesn't tolerate a
// missing one.
zek::assets::brokerage::common::BrokerageListAsset FromLedger(
    const google::protobuf::Value& value) {
    zek::assets::brokerage::common::BrokerageListAsset list;
    for (const auto& each : value.list_value().values()) {
        const auto& fields = each.struct_value().fields();
        auto& entry = *list.add_entries();
        entry.set_i_d(fields.at("id").string_value());
        entry.set_type(fields.at("t").string_value());
        entry.set_quantity(fields.at("q").string_value());
    }
    return list;
}

// Appends an extra without looking for an existing one with the same key, and returns its value
// for the caller to fill in.
google::protobuf::Value& AddExtra(BulletinService::Entry& entry, const char* key) {
    auto& extra = *entry.add_extras();
    extra.set_key(key);
    return *extra.mutable_value();
}

}  // namespace

BulletinService::BulletinService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()) {
    _brokerage.Register(
        {brokerType},
        {.Balance = [this](Player& player, const Entry& entry) -> double {
             // An entry's id has two meanings. Here and when taking, it is the id of a single
             // mail, so the balance is 1 while that mail exists; when giving, it names the
             // subtemplate.
             return std::ranges::count(Of(player), entry.i_d(), &Bulletin::bulletin_i_d);
         },
         .Apply =
             [this](Player& player, const Entry& entry, LedgerResult& line) {
                 // A negative quantity in the ledger line means that the entry is taken from the
                 // player.
                 if (line.q() < 0) return Remove(player, entry.i_d());
                 const Bulletin bulletin = Make(entry);
                 const BrokerageList rewards = RewardsOf(bulletin);
                 if (rewards.entries_size() > 0) {
                     (*line.mutable_extra()->mutable_fields())[rewardsExtra] = InLedger(rewards);
                 }
                 // Send gets its own copy and assigns an id to it, so a quantity of 3 yields three
                 // separate mails.
                 for (int i = 0; i < line.q(); ++i) Send(player, bulletin);
             }});

    server.Handle(BulletinServiceMethods::GetBulletinsAtLogin, [this](const auto&, Player& player) {
        // Must run before the mailbox is read, so that mails sent by the callbacks are part of
        // this reply.
        for (const auto& send : _beforeLogin) send();
        GetBulletinsAtLoginResponse response;
        auto& bulletins = *response.mutable_bulletins();
        bulletins = Of(player);
        // Show unread mails first. The inbox keeps this order.
        const auto isRead = [](const Bulletin& bulletin) { return bulletin.state().read(); };
        // Sorts the copy in the reply and leaves the stored order alone. False sorts before true,
        // and the stable sort keeps the stored order within the unread and the read mails.
        std::ranges::stable_sort(bulletins, {}, isRead);
        return response;
    });
    server.Handle(BulletinServiceMethods::GetBulletins, [this](const auto&, Player& player) {
        GetBulletinsResponse response;
        *response.mutable_bulletins() = Of(player);
        return response;
    });
    server.Handle(BulletinServiceMethods::ClaimBulletins,
                  [this](const ClaimBulletinsRequest& request, Player& player) {
                      return Claim(player, request.bulletin_i_ds());
                  });
    server.Handle(BulletinServiceMethods::SetReadBulletins,
                  [this](const SetReadBulletinsRequest& request, Player& player) {
                      for (const std::string& id : request.bulletin_i_ds()) {
                          Bulletin& bulletin = Find(player, id);
                          SetRead(bulletin);
                          PushState(player, bulletin);
                      }
                      return SetReadBulletinsResponse();
                  });
    server.Handle(BulletinServiceMethods::SetClickedOnBulletins,
                  [this](const SetClickedOnBulletinsRequest& request, Player& player) {
                      for (const std::string& id : request.bulletin_i_ds()) {
                          Bulletin& bulletin = Find(player, id);
                          SetRead(bulletin);
                          // SetRead came first, so a clicked mail also counts as read.
                          bulletin.mutable_state()->set_clicked_on(true);
                          PushState(player, bulletin);
                      }
                      return SetClickedOnBulletinsResponse();
                  });
    server.Handle(
        BulletinServiceMethods::DeleteBulletins,
        [this](const DeleteBulletinsRequest& request, Player& player) {
            for (const std::string& id : request.bulletin_i_ds()) {
                const Bulletin& bulletin = Find(player, id);
                // Rewards would be lost with the mail, so it must be claimed first. Mails without
                // rewards can be deleted at once.
                if (!bulletin.state().claimed() && RewardsOf(bulletin).entries_size() > 0) {
                    throw BadRequest("the mail isn't claimed: " + id);
                }
                Remove(player, id);
            }
            return DeleteBulletinsResponse();
        });
}

BulletinService::Bulletins& BulletinService::Of(Player& player) {
    auto& saved = player.State<SavedBulletins>();
    auto& bulletins = *saved.mutable_bulletins();
    if (!saved.has_begun()) {
        // Remembers that the starting mails were handed out. An empty mailbox wouldn't do as a
        // sign, since the player can delete them all.
        saved.set_has_begun(true);
        if (const auto start = _assets.Find<BrokerageList>("new-player")) {
            for (const Entry& entry : start->entries()) {
                if (entry.type() != brokerType) continue;
                *bulletins.Add() = Make(entry);
                // Make leaves the id empty. These mails are stored directly instead of through
                // Send, so nothing is pushed for them.
                bulletins.rbegin()->set_bulletin_i_d(base::NewGuid());
            }
        }
    }
    const auto isExpired = [now = _server.Now()](const Bulletin& bulletin) {
        const auto& definition = bulletin.definition();
        return definition.has_expires_at() && base::ToUtcTime(definition.expires_at()) <= now;
    };
    // Expiry takes effect here, on access. No deletion is pushed to the clients for these mails.
    bulletins.erase(std::remove_if(bulletins.begin(), bulletins.end(), isExpired), bulletins.end());
    return bulletins;
}

BulletinService::Bulletin& BulletinService::Find(Player& player, const std::string& id) {
    auto& bulletins = Of(player);
    const auto found = std::ranges::find(bulletins, id, &Bulletin::bulletin_i_d);
    if (found == bulletins.end()) throw BadRequest("there is no such mail: " + id);
    return *found;
}

BulletinService::Bulletin BulletinService::Make(const Entry& entry) const {
    // Rejects an unknown subtemplate before anything is sent. The mail stores just the
    // subtemplate's id, and RewardsOf looks it up again later.
    if (!_assets.Find<BulletinSubtemplate>(entry.i_d())) {
        throw BadRequest("there are no such mails: " + entry.i_d());
    }
    Bulletin bulletin;
    auto& definition = *bulletin.mutable_definition();
    definition.set_subtemplate_i_d(entry.i_d());
    if (const auto span = SpanOf(entry, "expires")) {
        *definition.mutable_expires_at() = base::ToTimestamp(_server.Now() + *span);
    }
    if (const auto* const rewards = ExtraOf(entry, rewardsExtra)) {
        *definition.mutable_rewards() = FromLedger(*rewards);
    }
    // Creates an empty state, so that a new mail has one and is neither read nor claimed.
    bulletin.mutable_state();
    return bulletin;
}

BulletinService::BrokerageList BulletinService::RewardsOf(const Bulletin& bulletin) const {
    const auto& definition = bulletin.definition();
    // Rewards set on the mail itself replace those of the subtemplate, even if the list is empty.
    if (definition.has_rewards()) return definition.rewards();
    const auto subtemplate = _assets.Find<BulletinSubtemplate>(definition.subtemplate_i_d());
    return subtemplate ? subtemplate->rewards() : BrokerageList();
}

void BulletinService::SetRead(Bulletin& bulletin) const {
    bulletin.mutable_state()->set_read(true);
    // Claim has to set the claimed flag before calling this, or a mail with rewards would return
    // here and get no new expiry.
    if (!bulletin.state().claimed() && RewardsOf(bulletin).entries_size() > 0) return;
    auto& definition = *bulletin.mutable_definition();
    const base::UtcTime end = _server.Now() + TimeAfterReading;
    // Keeps an earlier expiry. For a mail read on day 0, an end on day 3 stays, while one on day
    // 30 moves to day 7. Reading it again on day 2 doesn't extend that, as day 7 is before day 9.
    if (definition.has_expires_at() && base::ToUtcTime(definition.expires_at()) < end) return;
    *definition.mutable_expires_at() = base::ToTimestamp(end);
}

void BulletinService::Send(Player& player, Bulletin bulletin) {
    bulletin.set_bulletin_i_d(base::NewGuid());
    *Of(player).Add() = bulletin;
    player.Push(bulletin);
}

BulletinService::Entry BulletinService::MailOf(const Entry& reward, int quantity) {
    BrokerageList rewards;
    *rewards.add_entries() = reward;
    // The given quantity replaces the reward's own, so a mail can carry just the part that the
    // player has no room for. The mail entry itself has the quantity 1.
    rewards.mutable_entries(0)->set_quantity(std::to_string(quantity));
    Entry mail;
    mail.set_type(brokerType);
    mail.set_i_d("full-inventory");
    mail.set_quantity("1");
    // Make reads this extra back and turns it into the mail's own rewards.
    AddExtra(mail, rewardsExtra) = InLedger(rewards);
    return mail;
}

bool BulletinService::IsFromMail(const Entry& reward) {
    return ExtraOf(reward, mailExtra) != nullptr;
}

BulletinService::ExchangeResult BulletinService::Claim(Player& player, const Ids& ids) {
    BrokerageList rewards;
    for (const std::string& id : ids) {
        Bulletin& bulletin = Find(player, id);
        // This also catches an id that is listed twice in one request, because the first pass has
        // set the flag.
        if (bulletin.state().claimed()) throw BadRequest("the mail is claimed already: " + id);
        bulletin.mutable_state()->set_claimed(true);
        SetRead(bulletin);
        BrokerageList own = RewardsOf(bulletin);
        for (Entry& reward : *own.mutable_entries()) {
            // Marks the reward with its mail, which is what IsFromMail looks for. The list is a
            // copy, so the stored mail stays unmarked.
            AddExtra(reward, mailExtra).set_string_value(id);
        }
        rewards.MergeFrom(own);
        PushState(player, bulletin);
    }
    // The rewards of the claimed mails are given in a single call, so the reply is one result for
    // the whole request.
    return _brokerage.Give(player, rewards);
}

void BulletinService::Remove(Player& player, const std::string& id) {
    auto& bulletins = Of(player);
    const auto found = std::ranges::find(bulletins, id, &Bulletin::bulletin_i_d);
    // A missing mail isn't an error here; it may just have expired in the call to Of above.
    if (found == bulletins.end()) return;
    bulletins.erase(found);
    Bulletin push;
    // The id is still needed after the mail is erased, so callers must not pass a reference to the
    // mail's own id field.
    push.set_bulletin_i_d(id);
    push.set_deleted(true);
    player.Push(push);
}

}  // namespace localserver
