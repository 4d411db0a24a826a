/*
 * Runs one login with a listener that passes errors on as failed tasks, so the coroutine that
 * awaits `LogInOnce` gets them as exceptions.
 */
#include "devtools/launcher/LogInOnce.h"

#include "game/client/ZEK.h"
#include "game/login/TrovLoginListener.h"
#include "platform/login/LoginManager.h"

namespace devtools {
namespace {

class Listener final : public game::TrovLoginListener {
public:
    using TrovLoginListener::TrovLoginListener;
    base::Task<platform::SelectResult> SelectAuthenticator(
        std::vector<std::string> names, std::optional<platform::AuthError> previous) override {
        // A previous error means that an attempt has already failed, so it is returned instead of
        // another choice, which would start a retry.
        if (previous) return base::Task<platform::SelectResult>::FromError(previous->Error);
        return TrovLoginListener::SelectAuthenticator(std::move(names), std::move(previous));
    }
    base::Task<> OnLoginFailed(std::exception_ptr error) override {
        return base::Task<>::FromError(std::move(error));
    }
};

}  // namespace

base::Task<> LogInOnce(std::string authenticator) {
    const auto root = game::ZEK::Instance().Root();
    co_await root->MustGetManagerOfType<platform::LoginManager>().Login(
        std::make_shared<Listener>(*root, std::move(authenticator), true));
}

}  // namespace devtools
