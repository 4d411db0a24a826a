/*
 * Turns the player's Play Games sign-in into a login token: it signs the player in if necessary,
 * requests a server access code and packs this code with the app's id into a Base64 text. A
 * missing web client id or a failed sign-in gives an empty token, whereas a missing access code
 * throws. The silent flag has no effect, and there is nothing to set up or log out.
 */
#include "game/login/GooglePlayGamesAuthenticator.h"

#include <google/protobuf/struct.pb.h>

#include "base/Encoding.h"
#include "base/MainThread.h"
#include "engine/device/Device.h"
#include "engine/services/PlayGames.h"
#include "platform/core/Root.h"
#include "zek/assets/googleplaygames/common/googleplaygames.pb.h"

namespace game {

using platform::LogLevel;

GooglePlayGamesAuthenticator::GooglePlayGamesAuthenticator(platform::Root& root)
    : _logger(root.LoggerFactory().CreateLogger("gpg")) {}

base::Task<> GooglePlayGamesAuthenticator::Init(google::protobuf::Struct) { co_return; }
base::Task<> GooglePlayGamesAuthenticator::Logout() { co_return; }

base::Task<std::string> GooglePlayGamesAuthenticator::Authenicate(bool) {
    // The coroutine uses this copy instead of the member, so it doesn't touch the authenticator
    // after a suspension.
    const auto logger = _logger;
    logger->Log(LogLevel::Info, "Google Play Games authenticating");
    co_await base::SwitchToMainThread();
    engine::PlayGames& service = engine::PlayGames::Current();
    if (service.WebClientId().empty()) {
        logger->Log(LogLevel::Info, "Google Play Games stopped, no web client id");
        co_return "";
    }
    logger->Logf(LogLevel::Info, "Google Play Games Ready {0}, {1}", service.ApplicationId(),
                 service.WebClientId());
    if (!service.IsAuthenticated()) {
        if (co_await service.Authenticate()) {
            logger->Log(LogLevel::Info, "Google Play Games authenticated");
        } else {
            logger->Log(LogLevel::Error, "Google Play Games failed to authenticate");
        }
        // The service's state decides, not the result of the attempt above, which is only logged.
        if (!service.IsAuthenticated()) co_return "";
    }
    logger->Log(LogLevel::Info, "Google Play Games requesting server side access");
    const std::string code = co_await service.RequestServerSideAccess();
    if (code.empty()) throw base::InvalidOperationError("Google Play Games gave no access code");
    logger->Log(LogLevel::Info, "Google Play Games granted server side access");

    zek::assets::googleplaygames::common::GooglePlayGamesAuthRequest request;
    request.set_bundle_i_d(engine::Device::Current().AppId);
    request.set_code(code);
    // The serialized message is binary, so it is encoded to fit in a text token.
    co_return base::ToBase64(request.SerializeAsString());
}

}  // namespace game
