#include "game/steps/flow/PlatformSteps.h"

#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/login/TrovLoginListener.h"
#include "game/util/Screens.h"
#include "game/wiring/ConnectZEK.h"
#include "modes/fighting/FightingAssetManager.h"
#include "platform/core/Root.h"
#include "platform/data/EmbeddedAddressableLoader.h"
#include "platform/localization/ClientStringsManager.h"
#include "platform/login/LoginErrors.h"
#include "platform/login/LoginManager.h"
#include "screens/boot/GameLoadingScreen.h"
#include "screens/boot/LanguageSelectScreen.h"

namespace game {
namespace {

/// Path of the texts that are packed with the program.
constexpr const char* AssetPrefix = "Packages/com.marbolen.zek-trov.sdk-embedded";

/// Lets the player choose a language. Only the screen's data own the pending answer, so the wait
/// ends if the screen is destroyed.
base::Task<std::string> AskForLanguage(std::vector<std::string> codes) {
    const auto data = std::make_shared<ui::LanguageSelectScreenData>(std::move(codes));
    data->OnBackOverride = [] {};  // there is no screen to go back to
    // Close the loading screen only now, because fetching the list of languages may take a while.
    if (Screens().StackContains<ui::GameLoadingScreen>()) {
        Screens().CloseScreen<ui::GameLoadingScreen>();
    }
    Screens().ShowScreen<ui::LanguageSelectScreen>(data);
    return data->SelectLanguageCompletion.Task();
}

}  // namespace

Behaviour_SelectLanguage::Behaviour_SelectLanguage(LocalStoreLanguageSelection& languages,
                                                   std::shared_ptr<platform::Config> config,
                                                   bool selectDefault)
    : TrovAsyncBehaviour("Behaviour_SelectLanguage", ""),
      _languages(languages),
      _config(std::move(config)),
      _selectDefault(selectDefault) {}

base::AnyTask Behaviour_SelectLanguage::DoTask(GameStateContext&) {
    return Select(_languages, _config, _selectDefault);
}

base::Task<> Behaviour_SelectLanguage::Select(LocalStoreLanguageSelection& languages,
                                              std::shared_ptr<platform::Config> config,
                                              bool selectDefault) {
    auto code = selectDefault ? languages.GetCurrentOrDefaultLanguageCode()
                              : languages.GetCurrentLanguageCode();
    if (!code) {
        auto codes = co_await languages.GetAvailableLanguageCodes();
        const bool isDefault = codes == std::vector{languages.GetCurrentOrDefaultLanguageCode()};
        code = codes.size() == 1 ? codes.front() : co_await AskForLanguage(std::move(codes));
        // Without a connection, the default is the only language. Don't store it, so that the
        // player can choose one at the next start.
        if (!isDefault) languages.SetCurrentLanguage(*code);
    }
    config->Language = *code;
    co_await platform::ClientStringsManager::InitializeAndLoadEmbeddedStringBanks(
        std::make_shared<platform::EmbeddedAddressableLoader>(), AssetPrefix, *code);
}

Behaviour_SetupZEK::Behaviour_SetupZEK(std::shared_ptr<platform::Config> config)
    : TrovAsyncBehaviour("Behaviour_SetupZEK", "ID_COMMON_BOSS_BASE_INITIALIZATION"),
      _config(std::move(config)) {}

base::AnyTask Behaviour_SetupZEK::DoTask(GameStateContext& context) {
    if (ZEK::CurrentRoot()) return {};
    // Verify the server's certificate with the certificate authorities of the device.
    if (!_config->URL.empty()) _config->Cert.clear();
    try {
        ConnectZEK(*_config, &context);
        return {};
    } catch (...) {
        ZEK::DestoryIfInitialized();  // allows another attempt
        return base::Task<>::FromError(std::current_exception());
    }
}

Behaviour_LoginZEK::Behaviour_LoginZEK(std::string authenticator, bool skipLoginScreens)
    : TrovAsyncBehaviour("Behaviour_LoginZEK", "ID_COMMON_BOOT_BASE_LOGIN"),
      _authenticator(std::move(authenticator)),
      _skipLoginScreens(skipLoginScreens),
      _wasLoggedIn(ZEK::IsInitialized() && ZEKUtils::IsLoggedIn()) {}

base::Ticks Behaviour_LoginZEK::InteractiveTime() const {
    return _loginListener ? _loginListener->InteractionTime() : base::Ticks::zero();
}

base::AnyTask Behaviour_LoginZEK::DoTask(GameStateContext&) {
    const auto root = ZEK::Instance().Root();
    if (!root) {
        return base::Task<>::FromError(
            std::make_exception_ptr(base::InvalidOperationError("ZEK root is null!")));
    }
    if (!root->MustGetManagerOfType<platform::LoginManager>().LocalPlayerID().empty()) return {};
    _loginListener = std::make_shared<TrovLoginListener>(*root, _authenticator, _skipLoginScreens);
    return LogIn(root, _loginListener, _wasLoggedIn);
}

base::Task<> Behaviour_LoginZEK::LogIn(std::shared_ptr<platform::Root> root,
                                       std::shared_ptr<TrovLoginListener> listener,
                                       bool isLoggedOut) {
    auto& manager = root->MustGetManagerOfType<platform::LoginManager>();
    while (true) {
        try {
            if (std::exchange(isLoggedOut, false)) {
                co_await listener->OnLoginFailed(std::make_exception_ptr(
                    platform::LoginException_LoggedOut("the session ended during a state change")));
            }
            co_await manager.Login(listener);
            co_return;
        } catch (const LoginRetryRequestedException&) {
        }
        // The login may have failed after the player was logged in, and the next attempt may be for
        // another player.
        if (manager.IsLoggedIn()) co_await manager.Logout();
    }
}

base::AnyTask Behaviour_ZEKToLattix::DoTask(GameStateContext&) {
    return [](std::shared_ptr<platform::Root> root) -> base::Task<> {
        auto& assets = root->MustGetManagerOfType<modes::FightingAssetManager>();
        if (!assets.IsPreloaded()) co_await assets.PreloadAll();
    }(ZEK::Instance().Root());
}

}  // namespace game
