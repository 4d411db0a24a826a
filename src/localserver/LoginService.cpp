/*
 * Leads a device from its signed token to a session. `LoginInit` seals the language into a queue
 * token, `LoginToken` checks the device's signature, derives the player from its public key and
 * issues a login token, and `Login` redeems that for a new session. `RefreshToken` then renews the
 * tokens as long as no other login has replaced the session. Between these calls, the client
 * carries the player's and session's ids in sealed tickets, while the player's `Account` keeps the
 * age, consent, language and latest session id.
 */
#include "localserver/LoginService.h"

#include <openssl/decoder.h>
#include <openssl/evp.h>

#include <algorithm>

#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Guid.h"
#include "base/Json.h"
#include "base/Text.h"
#include "localserver/AssetsService.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "localserver/players.pb.h"
#include "zek/assets/login/common/login.pb.h"
#include "zek/assets/login/common/login_errors.pb.h"
#include "zek/services/errors/common/v1/errors.pb.h"
#include "zek/services/login/game/v1/login.methods.h"

namespace localserver {

using namespace std::chrono_literals;
namespace v1 = zek::services::login::game::v1;
using zek::assets::login::common::LegalDocument, zek::assets::login::common::LegalNotice;

namespace {

// `Answer` reports this to the client as the expiry of the session token. The refresh token's
// expiry is reported as much later, so that a client can renew the session in time.
constexpr base::Ticks tokenLifetime = 10min;

/// Returns an error with details, which keep clients from retrying.
Error Refusal(const std::string& message) {
    return Error(grpc::UNAUTHENTICATED, message)
        .With(zek::services::errors::common::v1::AuthenticationErrorDetails());
}

// OpenSSL expects unsigned bytes. The pointer is valid only while `text` exists and stays
// unchanged.
const unsigned char* Bytes(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

/// True if the text was signed with the private key that belongs to `key`, an RSAPublicKey in DER
/// format.
bool IsSigned(const std::string& text, const std::string& signature, const std::string& key) {
    // The decoder stores the key through this pointer, so it must be declared before the decoder.
    // It stays null if the data can't be decoded.
    EVP_PKEY* read = nullptr;
    const std::unique_ptr<OSSL_DECODER_CTX, decltype(&OSSL_DECODER_CTX_free)> decoder(
        OSSL_DECODER_CTX_new_for_pkey(&read, "DER", nullptr, "RSA", EVP_PKEY_PUBLIC_KEY, nullptr,
                                      nullptr),
        &OSSL_DECODER_CTX_free);
    // The decoder advances the pointer and reduces the size as it reads, so it needs variables of
    // its own.
    const unsigned char* data = Bytes(key);
    size_t size = key.size();
    OSSL_DECODER_from_data(decoder.get(), &data, &size);
    // Takes ownership of the key, while `read` remains usable below. A failed decoding shows up
    // here as null, which is why the decoder's result isn't needed.
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> publicKey(read, &EVP_PKEY_free);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(),
                                                                          &EVP_MD_CTX_free);
    // The null check must come first. OpenSSL returns 1 for a valid signature, but 0 or a negative
    // number otherwise, so testing for nonzero would accept errors.
    return publicKey &&
           EVP_DigestVerifyInit(context.get(), nullptr, EVP_sha256(), nullptr, read) == 1 &&
           EVP_DigestVerify(context.get(), Bytes(signature), signature.size(), Bytes(text),
                            text.size()) == 1;
}

/// Returns the public key of the device that signed the token. Throws if the token is invalid.
std::string ReadDeviceToken(const std::string& token, base::UtcTime now) {
    try {
        // For "aa.bb.cc" the dots are at 2 and 5, and the claims are the 2 characters from
        // position 3. Without a dot both searches return npos, and with a single dot they return
        // the same position, so one comparison rejects both cases.
        const size_t first = token.find('.');
        const size_t last = token.rfind('.');
        if (first == last) throw base::FormatError("not a token of three parts");
        const base::Json claims =
            base::ParseJson(base::FromBase64Url(token.substr(first + 1, last - first - 1)));
        const std::string key = claims.at("Pub");
        // The signature covers everything before the last dot, in its encoded form. It proves that
        // the sender holds the private key for `Pub`, and `LoginToken` identifies the player by
        // this key.
        if (base::UtcTime::FromUnix(claims.at("Exp").at("Seconds")) > now &&
            IsSigned(token.substr(0, last), base::FromBase64Url(token.substr(last + 1)),
                     base::FromBase64(key))) {
            return key;
        }
    } catch (const base::FormatError&) {
    } catch (const base::Json::exception&) {
    }
    // Reached by malformed, expired and wrongly signed tokens alike, so the client gets the same
    // refusal for all of them.
    throw Refusal("The device's token is not valid");
}

/// Converts a time such as "1m20s". Returns zero if the text is empty or malformed.
base::Ticks ToWait(std::string_view text) {
    // For "1m20s", the first pass adds 1 minute and leaves "20s", and the second adds 20 seconds,
    // which makes 80 seconds.
    base::Ticks wait = 0s;
    while (!text.empty()) {
        const size_t unit = text.find_first_of("ms");
        const auto number = base::ParseNumber<uint16_t>(text.substr(0, unit));
        // Discards what was added so far, so "1m20" gives zero rather than one minute. The check
        // also has to precede the use of `unit` as an index.
        if (unit == std::string_view::npos || !number) return 0s;
        wait += *number * base::Ticks(text[unit] == 'm' ? 1min : 1s);
        text.remove_prefix(unit + 1);
    }
    return wait;
}

/// Adds a document that new players have to accept.
void AddDocument(v1::LoginTokenResponse& response, const std::string& id, AssetsService& assets) {
    auto& document = *response.add_docs();
    // Copies the asset first, because the assignment replaces the whole message, including the
    // fields set below. A document without an asset is still sent, with just these fields.
    if (const auto known = assets.Find<LegalDocument>(id)) document = *known;
    document.set_id(id);
    document.set_version("1");
    document.set_requires_acceptance(true);
}

}  // namespace

LoginService::LoginService(Server& server, IndexOf index)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _notifications(server.Get<NotificationsService>()),
      _index(std::move(index)) {
    server.Handle(v1::GameLoginServiceMethods::LoginInit,
                  [this](const v1::LoginInitRequest& request, Call& call) {
                      v1::LoginInitResponse response;
                      // No player is known yet at this point, so the language travels in the token
                      // until `LoginToken` stores it in the account.
                      response.mutable_queue_info()->set_queue_token(
                          _server.Players.Seal("queue", {request.language()}));
                      // Nobody has to wait, except developers who test the login queue.
                      *response.mutable_queue_info()->mutable_estimated_time() = base::ToTimestamp(
                          _server.Now() + ToWait(call.Header("x-zek-login-queue-wait")));
                      // Creates the empty message, so that the client sees the field as present.
                      response.mutable_auth_data();
                      return response;
                  });
    server.Handle(zek::services::login::game::v1::GameLoginServiceMethods::LoginToken,
                  [this](const LoginTokenRequest& request, Call&) { return LoginToken(request); });
    server.Handle(zek::services::login::game::v1::GameLoginServiceMethods::Login,
                  [this](const LoginRequest& request, Call& call) {
                      // These accounts are for developers and have plenty of everything.
                      if (!request.snapshot_i_d().empty() && !call.IsFromThisMachine) {
                          throw Refusal("Snapshots are only available on the server's machine");
                      }
                      return Login(request);
                  });
    server.Handle(v1::GameLoginServiceMethods::RefreshToken,
                  [this](const v1::RefreshTokenRequest& request, Call&) {
                      const Ticket ticket = Redeem(request.refresh_token());
                      return _server.Players.Run(ticket.PlayerId, [&](Player& player) {
                          // `Login` stores the id of the newest session in the account, so tickets
                          // of earlier sessions fail here.
                          if (player.State<Account>().session_id() != ticket.SessionId) {
                              throw Refusal("The session was replaced by another login");
                          }
                          return Answer(player, ticket, request.fetch_assets());
                      });
                  });
}

bool LoginService::IsTooYoung(Player& player, base::UtcTime now) {
    const auto& account = player.State<Account>();
    if (!account.age()) return false;  // the player hasn't stated it yet
    // Someone who stated 12 and first logged in 18 months ago counts as 13. The lower limit of 0
    // keeps a clock that was set back from reducing the age.
    int64_t age = account.age();
    if (account.has_installed_at()) {
        // The birthday isn't known, so count only full years since the first login.
        using std::chrono::years;
        const auto since = std::chrono::floor<years>(now - base::ToUtcTime(account.installed_at()));
        age += std::max<int64_t>(since.count(), 0);
    }
    return age < GrownUp;
}

v1::LoginTokenResponse LoginService::LoginToken(const LoginTokenRequest& request) {
    const std::string key = ReadDeviceToken(request.device_token(), _server.Now());
    // The id follows from the key alone, so the same device comes back to the same player without
    // a stored mapping.
    return _server.Players.Run(base::GuidOf("player" + key), [&](Player& player) {
        if (BeforeLogin) BeforeLogin(player);
        auto& account = player.State<Account>();
        // An age of 0 means that none was given, so a request without an answer keeps the stored
        // age.
        if (request.age_gate_response()) account.set_age(request.age_gate_response());
        if (request.accepted_docs().contains("terms")) account.set_has_accepted_terms(true);
        // Without a valid queue token the account keeps its previous language.
        const auto queued = _server.Players.Unseal("queue", request.queue_token());
        if (queued) account.set_language(queued->front());

        LoginTokenResponse response;
        // `Login` sets the installation time, so a device counts as new until its first login is
        // complete.
        response.set_is_new_device(!account.has_installed_at());
        response.set_install_country("US");
        for (const auto& [id, notice] : _assets.All<LegalNotice>(account.language())) {
            *response.add_notices() = *notice;
            response.mutable_notices()->rbegin()->set_id(id);
        }
        // Accepting "terms" settles both documents; no separate consent is stored for "privacy".
        if (!account.has_accepted_terms()) {
            AddDocument(response, "terms", _assets);
            AddDocument(response, "privacy", _assets);
        }
        if (!account.age()) {
            auto& ages = *response.add_age_range_options();
            ages.set_min_age(5);
            ages.set_max_age(99);
            ages.set_add_over_max(true);
        }
        // `IsTooYoung` returns false for an unknown age, so that case has to be added here to
        // restrict the player.
        response.set_age_restricted(!account.age() || IsTooYoung(player, _server.Now()));
        // The session id is empty because the session begins only with `Login`.
        response.set_login_token(Issue({player.Id(), ""}));
        return response;
    });
}

v1::LoginResponse LoginService::Login(const LoginRequest& request) {
    Ticket ticket = Redeem(request.login_token());
    // Guests have no credentials of their own and repeat the login token instead.
    if (request.auth().auth_type() != "guest" ||
        request.auth().auth_token() != request.login_token()) {
        throw Refusal("The login token is not valid");
    }
    // Kept separately, because a snapshot replaces the player's id in the ticket below.
    const std::string deviceId = ticket.PlayerId;
    ticket.SessionId = base::NewGuid();
    if (const std::string& snapshot = request.snapshot_i_d(); !snapshot.empty()) {
        ticket.PlayerId = PlayerOf(snapshot, deviceId);
    }
    return _server.Players.Run(ticket.PlayerId, [&](Player& player) {
        auto& account = player.State<Account>();
        if (!account.has_installed_at()) {
            *account.mutable_installed_at() = base::ToTimestamp(_server.Now());
        }
        LoginResponse response = Answer(player, ticket, true);
        *response.mutable_installed_at() = account.installed_at();
        response.set_local_time_offset(request.local_time_offset());
        // Derived from the device rather than the player, so the key stays the same when a device
        // switches between its own player and snapshots.
        response.set_cache_encryption_key(base::Sha256("cache" + deviceId));
        response.set_marketing_opt_in(account.marketing_opt_in());
        response.mutable_server_info()->set_deployment("local");
        // From here on, refresh tokens of the previous session are refused.
        account.set_session_id(ticket.SessionId);
        // A client that is still connected for this player learns from the new id that its session
        // was replaced.
        if (_notifications.IsConnected(player.Id())) {
            zek::assets::login::common::LoggedOutNotification push;
            push.set_new_session_id(ticket.SessionId);
            player.Push(push);
        }
        return response;
    });
}

std::string LoginService::PlayerOf(const std::string& snapshotId, const std::string& deviceId) {
    // Combines both ids, so each device has its own player per snapshot and finds it again at
    // later logins.
    const std::string id = base::GuidOf("snapshot" + snapshotId + deviceId);
    // Returns a copy of the account, so that the device's step is over before the one for the
    // snapshot's player begins.
    const auto gates =
        _server.Players.Run(deviceId, [](Player& device) { return device.State<Account>(); });
    _server.Players.Run(id, [&](Player& player) {
        auto& account = player.State<Account>();
        // `LoginToken` stores the answers with the device's player. They are copied at every
        // login, before the early return, so that later changes arrive too.
        account.set_age(gates.age());
        account.set_has_accepted_terms(gates.has_accepted_terms());
        account.set_language(gates.language());
        // The installation time marks a player whose snapshot was loaded. It is set only after
        // success, so a failed attempt is repeated at the next login.
        if (account.has_installed_at()) return;
        if (!BeginWithSnapshot || !BeginWithSnapshot(player, snapshotId)) {
            throw Refusal("There is no snapshot " + snapshotId);
        }
        *account.mutable_installed_at() = base::ToTimestamp(_server.Now());
    });
    return id;
}

/// Every answer contains new tokens for the session. The previous ones stay valid, because the
/// answer may get lost.
v1::LoginResponse LoginService::Answer(Player& player, const Ticket& ticket, bool withAssets) {
    const base::UtcTime now = _server.Now();
    LoginResponse response;
    response.set_account_i_d(base::GuidOf("account" + player.Id()));
    response.set_player_i_d(player.Id());
    response.set_session_id(ticket.SessionId);
    response.set_token(_server.Players.Admit(player.Id(), ticket.SessionId));
    // Seals the same ticket again, so a refresh keeps the session's id.
    response.set_refresh_token(Issue(ticket));
    *response.mutable_token_expiry() = base::ToTimestamp(now + tokenLifetime);
    *response.mutable_refresh_token_expiry() = base::ToTimestamp(now + 24h);
    if (withAssets) {  // a login or a relogin
        // Captures the id by value, so the callback doesn't depend on the `player` reference.
        _server.Players.Then([this, id = player.Id()] { _notifications.Forget(id); });
        // The index is optional. Without one, the client gets only an expiry time, one hour ahead.
        if (_index) {
            *response.mutable_assets() = _index(player.State<Account>().language());
        } else {
            *response.mutable_assets()->mutable_expires_at() = base::ToTimestamp(now + 1h);
        }
    }
    return response;
}

LoginService::Ticket LoginService::Redeem(const std::string& token) const {
    const auto words = _server.Players.Unseal("login", token);
    if (!words) throw Refusal("The token is not valid");
    // The order must match the one in `Issue`: first the player, then the session.
    return {words->at(0), words->at(1)};
}

std::string LoginService::Issue(const Ticket& ticket) const {
    return _server.Players.Seal("login", {ticket.PlayerId, ticket.SessionId});
}

}  // namespace localserver
