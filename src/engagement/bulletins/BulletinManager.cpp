/*
 * Keeps the player's mails in one list, which changes with the login reply, with pushes and with
 * the replies to its own requests. A mail names a subtemplate, which names a template, and Resolve
 * joins them to make the mail displayable. Changes to the list or the texts end in Publish, which
 * filters the mails and emits the rest. Claiming changes nothing here, as the new state comes as a
 * push. Init has to run first, because it sets the clock that Publish reads.
 */
#include "engagement/bulletins/BulletinManager.h"

#include <google/protobuf/struct.pb.h>

#include <algorithm>

#include "base/Operators.h"
#include "economy/brokerage/DebugBrokerageManager.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/services/bulletin/game/v1/bulletin.pb.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace engagement {

using namespace messaging::services::bulletin::game::v1;

namespace {

// The id that goes with this type is a subtemplate when giving and a single mail when taking.
constexpr const char* bulletinBrokerType = "bul";

template <class Request>
Request RequestFor(const std::vector<std::string>& ids) {
    Request request;
    request.mutable_bulletin_i_ds()->Assign(ids.begin(), ids.end());
    return request;
}

bool Has(const std::vector<std::string>& ids, const std::string& id) {
    return std::ranges::find(ids, id) != ids.end();
}

}  // namespace

// The callback empties the inbox and tells the observers. OnLogout depends on it, as it ends the
// feed and clears nothing itself.
BulletinManager::BulletinManager(platform::Root& root)
    : Manager(root, "bulletin"), _client{root.CallInvoker()}, _feed(*this, [this] {
          _bulletins.clear();
          Publish();
      }) {}

void BulletinManager::Init() {
    // Set before the subscriptions, because their callbacks lead through ResolveAll to Publish,
    // which dereferences it.
    _clock = &Root().MustGetManagerOfType<platform::ClockManager>();
    _feed.Follow<Bulletin>([this](const Bulletin& bulletin) { OnPush(bulletin); });
    _templateAssets.emplace(*this);
    _subtemplateAssets.emplace(*this);
    _subs.Add(_templateAssets->AllById().Subscribe([this](const auto& templates) {
        _templates = templates;
        ResolveAll();
    }));
    _subs.Add(_subtemplateAssets->AllById().Subscribe([this](const auto& subtemplates) {
        _subtemplates = subtemplates;
        ResolveAll();
    }));
    // Without a profile manager the name stays nullopt. With one, the placeholder stands in until
    // a profile with a name arrives.
    if (const auto* const profiles = Root().GetManagerOfType<platform::PlayerProfileManager>()) {
        _playerName = "PLAYERNAME";
        _subs.Add(profiles->LocalPlayer().Subscribe([this](const auto& profile) {
            const auto& details = profile->details().fields();
            const auto name = details.find("name");
            _playerName = name == details.end() ? "PLAYERNAME" : name->second.string_value();
            ResolveAll();
        }));
    }
}

base::Task<> BulletinManager::Shut() {
    _subs.Clear();
    _feed.End();
    co_return;
}

// Replaces the list instead of merging, so that a repeated login doesn't list mails twice.
// Publishes once, after the last Add.
base::Task<> BulletinManager::OnLogin() {
    return _feed.Fetch(_client.GetBulletinsAtLogin({}).Response(),
                       [this](const GetBulletinsAtLoginResponse& reply) {
                           _bulletins.clear();
                           for (const Bulletin& bulletin : reply.bulletins()) Add(bulletin);
                           Publish();
                       });
}

base::Task<> BulletinManager::OnLogout() {
    _feed.End();
    co_return;
}

BulletinManager::Held::iterator BulletinManager::Find(const std::string& id) {
    return std::ranges::find(_bulletins, id, [](const auto& held) { return held->ID(); });
}

BulletinManager::Held BulletinManager::Among(const Ids& ids) const {
    Held found;
    std::ranges::copy_if(_bulletins, std::back_inserter(found),
                         [&](const auto& bulletin) { return Has(ids, bulletin->ID()); });
    return found;
}

// Leaves publishing to the caller and doesn't look for duplicates: OnLogin clears the list first,
// and OnPush comes here just for ids that Find doesn't know.
void BulletinManager::Add(const Bulletin& bulletin) {
    // A push can report the deletion of a mail that has already been removed here.
    if (bulletin.deleted() || !bulletin.has_definition()) return;
    const auto added = std::make_shared<BulletinWithState>(bulletin);
    Resolve(*added);
    _bulletins.push_back(added);
}

// A held mail takes over the pushed state but keeps its definition and its place in the list.
void BulletinManager::OnPush(const Bulletin& bulletin) {
    const auto held = Find(bulletin.bulletin_i_d());
    if (held == _bulletins.end()) {
        Add(bulletin);
    } else if (bulletin.deleted()) {
        _bulletins.erase(held);
    } else if (bulletin.has_state()) {
        (*held)->SetState(bulletin.state());
    }
    Publish();
}

// If the subtemplate or its template is missing, the mail gets an empty Config but stays in the
// list, so that a later ResolveAll can complete it.
void BulletinManager::Resolve(BulletinWithState& bulletin) const {
    const auto subtemplate = _subtemplates.Find(bulletin.SubtemplateID());
    const auto shown = subtemplate ? _templates.Find(subtemplate->template_i_d()) : nullptr;
    bulletin.SetConfig(shown ? BulletinWithState::Config{shown, subtemplate, _playerName}
                             : BulletinWithState::Config());
}

void BulletinManager::ResolveAll() {
    // While one of the two is missing, mails keep their current texts.
    if (_templates.Entities().empty() || _subtemplates.Entities().empty()) return;
    for (const auto& bulletin : _bulletins) Resolve(*bulletin);
    Publish();
}

// Schedules its own next run for the earliest expiry among the published mails. With mails that
// end in 1 and 2 hours, the timer is set to 1 hour; that run drops the first mail and sets the
// timer for the second. Mails without an end don't affect it.
void BulletinManager::Publish() {
    _expiry.End();
    const base::UtcTime now = _clock->ServerNow();
    std::vector<BulletinPtr> shown;
    std::optional<base::UtcTime> next;
    for (const auto& bulletin : _bulletins) {
        if (!bulletin->IsReady() || bulletin->IsExpired(now)) continue;
        const auto end = bulletin->ExpiresAt();
        if (end && (!next || *end < *next)) next = end;
        shown.push_back(bulletin);
    }
    // Set before OnNext, because an observer may cause another Publish. If this came afterwards,
    // the outer call would replace the newer timer with one computed from an outdated list.
    if (next) _expiry = base::Timer(*next - now).Subscribe([this] { Publish(); });
    _published.OnNext(std::move(shown));
}

// The ids are taken by value, since a reference could dangle once the coroutine is suspended. Ids
// that aren't held are dropped along with the mails already read.
base::Task<> BulletinManager::SetReadBulletins(Ids ids) {
    const auto hold = Hold();
    std::erase_if(ids, [this](const std::string& id) {
        const auto held = Find(id);
        return held == _bulletins.end() || (*held)->Read();
    });
    if (ids.empty()) co_return;
    const auto call = _client.SetReadBulletins(RequestFor<SetReadBulletinsRequest>(ids)).Response();
    // The flags change only after the server has answered. Among looks the mails up again, as some
    // may have gone during the wait.
    co_await _feed.Ask(call, [this, ids](const SetReadBulletinsResponse&) {
        for (const auto& bulletin : Among(ids)) bulletin->SetRead();
        Publish();
    });
}

base::Task<> BulletinManager::SetClickedOnBulletins(Ids ids) {
    const auto hold = Hold();
    std::erase_if(ids, [this](const std::string& id) {
        const auto held = Find(id);
        return held == _bulletins.end() || (*held)->ClickedOn();
    });
    if (ids.empty()) co_return;
    const auto call =
        _client.SetClickedOnBulletins(RequestFor<SetClickedOnBulletinsRequest>(ids)).Response();
    co_await _feed.Ask(call, [this, ids](const SetClickedOnBulletinsResponse&) {
        for (const auto& bulletin : Among(ids)) bulletin->SetClickedOn();
        Publish();
    });
}

base::Task<economy::ExchangeResultPtr> BulletinManager::ClaimBulletins(Ids ids) {
    const auto hold = Hold();
    const base::UtcTime now = _clock->ServerNow();
    // Among returns a list of its own, so erasing from ids doesn't disturb the loop. The check for
    // claimed mails comes first, so a mail that is both claimed and expired fails the whole call.
    // An id that isn't held passes both checks and is sent, while an empty list ends in the
    // exception below.
    for (const auto& bulletin : Among(ids)) {
        if (bulletin->Claimed()) {
            throw base::InvalidOperationError("Cannot claim already claimed bulletins");
        }
        if (bulletin->IsExpired(now)) std::erase(ids, bulletin->ID());
    }
    if (ids.empty()) throw base::InvalidOperationError("Cannot claim expired bulletins");
    const auto result = co_await _client.ClaimBulletins(RequestFor<ClaimBulletinsRequest>(ids));
    co_return std::make_shared<const economy::ExchangeResult>(result);
}

// Checks just the mails that are held; other ids are sent too. The mails leave the list when the
// server has answered, and a push that removed one earlier does no harm.
base::Task<> BulletinManager::DeleteBulletins(Ids ids) {
    const auto hold = Hold();
    const auto isUnclaimed = [](const auto& bulletin) { return bulletin->HasUnclaimedRewards(); };
    if (std::ranges::any_of(Among(ids), isUnclaimed)) {
        throw base::InvalidOperationError("Cannot delete unclaimed bulletin");
    }
    const auto call = _client.DeleteBulletins(RequestFor<DeleteBulletinsRequest>(ids)).Response();
    co_await _feed.Ask(call, [this, ids](const DeleteBulletinsResponse&) {
        std::erase_if(_bulletins, [&](const auto& bulletin) { return Has(ids, bulletin->ID()); });
        Publish();
    });
}

// The result describes the exchange. The mail itself reaches the inbox as a push.
base::Task<economy::ExchangeResultPtr> BulletinManager::Debug_SendBulletin(
    std::string subtemplateId) {
    return economy::DebugGive(Root(), zek::assets::brokerage::common::NewBrokerageEntry(
                                          bulletinBrokerType, subtemplateId, 1));
}

base::Task<economy::ExchangeResultPtr> BulletinManager::Debug_DeleteBulletin(
    std::string bulletinId) {
    return economy::DebugTake(Root(), zek::assets::brokerage::common::NewBrokerageEntry(
                                          bulletinBrokerType, bulletinId, 1));
}

}  // namespace engagement
