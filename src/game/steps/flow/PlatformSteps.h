#pragma once

#include <memory>
#include <string>

#include "game/flow/TrovBehaviour.h"
#include "game/services/LocalStoreLanguageSelection.h"
#include "platform/core/Config.h"

namespace game {

class TrovLoginListener;

/// Determines the player's language, stores it in the config and loads the texts packed with the
/// program. If no language has been chosen yet, the player is asked.
class Behaviour_SelectLanguage : public TrovAsyncBehaviour {
public:
    /// With `selectDefault`, the player isn't asked: without an earlier choice, the default
    /// language is used.
    Behaviour_SelectLanguage(LocalStoreLanguageSelection& languages,
                             std::shared_ptr<platform::Config> config, bool selectDefault);

    base::Ticks InteractiveTime() const override { return ElapsedTime(); }

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    static base::Task<> Select(LocalStoreLanguageSelection& languages,
                               std::shared_ptr<platform::Config> config, bool selectDefault);

    LocalStoreLanguageSelection& _languages;
    const std::shared_ptr<platform::Config> _config;
    const bool _selectDefault;
};

/// Creates the platform's client if it doesn't exist yet.
class Behaviour_SetupZEK : public TrovAsyncBehaviour {
public:
    explicit Behaviour_SetupZEK(std::shared_ptr<platform::Config> config);

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    const std::shared_ptr<platform::Config> _config;
};

/// Logs the player in, unless somebody is logged in already. After a failure, the player can try
/// again any number of times. If the session has ended since the step was created, the player is
/// asked first, because the new session would end that of another device.
class Behaviour_LoginZEK : public TrovAsyncBehaviour {
public:
    /// With `skipLoginScreens`, the player sees a screen only after a failure.
    Behaviour_LoginZEK(std::string authenticator, bool skipLoginScreens);

    base::Ticks InteractiveTime() const override;

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    static base::Task<> LogIn(std::shared_ptr<platform::Root> root,
                              std::shared_ptr<TrovLoginListener> listener, bool isLoggedOut);

    const std::string _authenticator;
    const bool _skipLoginScreens;
    const bool _wasLoggedIn;
    std::shared_ptr<TrovLoginListener> _loginListener;  ///< null as long as no login was necessary
};

/// Preloads the config assets of fights. They stay in memory, so only the first run takes time.
class Behaviour_ZEKToLattix : public TrovAsyncBehaviour {
public:
    Behaviour_ZEKToLattix() : TrovAsyncBehaviour("Behaviour_ZEKToLattix") {}

protected:
    base::AnyTask DoTask(GameStateContext& context) override;
};

}  // namespace game
