/*
 * Runs a second client for the player's alliance inside the player's client. `Init` builds it from
 * a copy of the player's configuration with its own managers, and `Update` and `Shut` drive it
 * from then on. When the player logs in, the server is asked for an alliance token, which logs the
 * second client in; without one, it is logged out. `_login` changes with each login, logout and
 * shutdown, so that late responses are dropped.
 */
#include "social/alliances/AlliancesManager.h"

#include <any>

#include "economy/brokerage/BrokerageManager.h"
#include "platform/core/ClockManager.h"
#include "platform/data/AssetManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "social/services/alliances/game/v1/alliances.pb.h"

namespace social {

using namespace services::alliances::game::v1;
using platform::CreateManager;

namespace {

/// Marks the messages of the alliance's client in the player's log.
class AllianceLogger : public platform::Logger {
public:
    explicit AllianceLogger(std::shared_ptr<platform::Logger> base) : _base(std::move(base)) {}

    bool IsOn(platform::LogLevel level) const override { return _base->IsOn(level); }
    void Log(platform::LogLevel level, std::string_view message) override {
        _base->Log(level, "(alliances): " + std::string(message));
    }

private:
    const std::shared_ptr<platform::Logger> _base;
};

// Wraps the loggers of all channels, so that "ready" appears as "(alliances): ready" in the
// player's log.
class AllianceLoggerFactory : public platform::LoggerFactory {
public:
    explicit AllianceLoggerFactory(std::shared_ptr<platform::LoggerFactory> base)
        : _base(std::move(base)) {}

    std::shared_ptr<platform::Logger> CreateLogger(const std::string& channel) override {
        return std::make_shared<AllianceLogger>(_base->CreateLogger(channel));
    }

private:
    const std::shared_ptr<platform::LoggerFactory> _base;
};

}  // namespace

// The calls of `_client` go through the player's client, so they don't depend on an alliance
// token.
AlliancesManager::AlliancesManager(platform::Root& root)
    : Manager(root, "alliances"), _client{root.CallInvoker()} {}

void AlliancesManager::Init() {
    platform::Config config = Root().Config();
    config.LoggerFactory = std::make_shared<AllianceLoggerFactory>(config.LoggerFactory);
    // Don't share the player's cache: its entries have the same names, but they are encrypted.
    config.CacheFactory = std::make_shared<platform::NullCacheFactory>();
    // The copied list names the player's managers, which the second client must not create again.
    config.ManagerTypes.clear();
    const auto extra = config.CustomData.find(CustomDataAllianceManagersKey);
    if (extra != config.CustomData.end()) {
        using Types = decltype(config.ManagerTypes);
        // Given a pointer, `any_cast` returns null for a value of another type instead of
        // throwing, so such an entry is ignored.
        if (const auto* types = std::any_cast<Types>(&extra->second)) config.ManagerTypes = *types;
    }
    for (const auto type :
         {CreateManager<AllianceLoginManager>, CreateManager<platform::ClockManager>,
          CreateManager<platform::AssetManager>, CreateManager<economy::BrokerageManager>,
          CreateManager<platform::NotificationsManager>}) {
        config.ManagerTypes.push_back(type);
    }
    _alliancesRoot = platform::Root::Create(std::move(config));
    // Has to follow the creation of the root, which creates the login manager.
    AllianceLogin().SetRenewal([this] { return GetAllianceToken(); });
}

base::Task<> AlliancesManager::Shut() {
    ++_login;
    return _alliancesRoot->Shutdown();
}

void AlliancesManager::Update() { _alliancesRoot->Update(); }

base::Task<> AlliancesManager::OnLogin() {
    const auto hold = Hold();
    const int login = ++_login;
    const LoginResponse response = co_await _client.Login({});
    // The player may have logged out or in again during the request, and this response would then
    // belong to an outdated login.
    if (login != _login) co_return;
    if (response.has_alliance_token()) {
        co_await OnLoginAlliance(response.alliance_token());
    } else {
        co_await AllianceLogin().Logout();
    }
}

base::Task<> AlliancesManager::OnLogout() {
    ++_login;
    return AllianceLogin().Logout();
}

base::Task<> AlliancesManager::OnLoginAlliance(Token token) {
    // The id comes from the player's root. In the alliance's root, the same interface gives the id
    // of the alliance.
    return AllianceLogin().Login(
        Root().MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID(),
        std::move(token));
}

base::Task<> AlliancesManager::CreateAlliance(std::string name, std::string tag,
                                              std::string description) {
    const auto hold = Hold();
    // Only remembers the number, since creating an alliance isn't a login of the player. If it
    // changes during the request, the new token isn't used.
    const int login = _login;
    CreateAllianceRequest request;
    request.set_name(std::move(name));
    request.set_tag(std::move(tag));
    request.set_description(std::move(description));
    const Token token = co_await _client.CreateAlliance(std::move(request));
    if (login == _login) co_await OnLoginAlliance(token);
}

// Serves as the renewal function of the alliance's login manager, which holds its permit while it
// waits. The request goes through the player's client and so doesn't need that permit itself.
base::Task<AllianceLoginManager::Token> AlliancesManager::GetAllianceToken() {
    // Cancel the request at shutdown. Otherwise, the alliance's calls would wait for the token, and
    // the shutdown of its client would wait for them.
    co_return co_await _client.GetAllianceToken({}, {.Token = Root().Closing()});
}

}  // namespace social
