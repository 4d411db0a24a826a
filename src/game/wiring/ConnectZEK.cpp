/*
 * Completes the given config with the game's managers, authenticators and keychain, initializes
 * the platform root with it, and then reports how long earlier loading phases took.
 */
#include "game/wiring/ConnectZEK.h"

#include "game/diagnostics/LoadTimeTelemetry.h"
#include "game/flow/GameStateContext.h"
#include "game/login/GooglePlayGamesAuthenticator.h"
#include "game/login/MarbolenAuthenticator.h"
#include "game/login/keychain/PrefStoreReset.h"
#include "game/wiring/ManagerTypes.h"
#include "game/wiring/ZEKOnInit.h"

namespace game {

std::shared_ptr<platform::Root> ConnectZEK(platform::Config config,
                                           const GameStateContext* context) {
    using platform::CreateAuthenticator;
    config.ManagerTypes.insert(config.ManagerTypes.end(), ManagerTypes().begin(),
                               ManagerTypes().end());
    // Replaces authenticators that the caller may have set, whereas the manager types above are
    // appended to the caller's.
    config.AdditionalAuthenicatorTypes = {CreateAuthenticator<GooglePlayGamesAuthenticator>,
                                          CreateAuthenticator<MarbolenAuthenticator>};
    // Has to happen before the config is moved into `InitRoot`, which receives the keychain with
    // it.
    config.Keychain = OpenKeychain(config.PrefStoreValuePrefix);
    const auto root = ZEK::GetOrCreateInstance().InitRoot(std::move(config), ZEKOnInits());

    LoadTimeTelemetry::CaptureBuildContext();
    // Without a context there are no times to report, but the root is set up all the same.
    if (context) {
        const std::pair<const char*, base::Ticks> times[] = {
            {"boot", context->BootLoadTime},
            {"wait_for_boot_dependencies", context->WaitForBootDependenciesLoadTime},
            {"wait_for_ui_material_residency", context->WaitForUiMaterialResidencyLoadTime}};
        for (const auto& [type, time] : times) {
            // Phases with a time of zero are left out.
            if (time > base::Ticks::zero()) LoadTimeTelemetry::SendLoadTimeTelemetry(type, time);
        }
    }
    return root;
}

}  // namespace game
