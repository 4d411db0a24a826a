#pragma once

#include <memory>
#include <string>

#include "game/flow/TrovBehaviour.h"
#include "game/services/LocalStoreLanguageSelection.h"
#include "platform/core/Config.h"

namespace game {

class TrovLoginListener;

/// Settles the player's language, asking the player if need be, writes it into the config and loads
/// the texts that came with the program.
class Behaviour_SelectLanguage : public TrovAsyncBehaviour {
public:
    /// With `selectDefault` nobody is asked.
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

/// Makes the platform's client, unless there is one.
class Behaviour_SetupZEK : public TrovAsyncBehaviour {
public:
    explicit Behaviour_SetupZEK(std::shared_ptr<platform::Config> config);

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    const std::shared_ptr<platform::Config> _config;
};

/// Logs the player in, as often as the player wants to try again, unless somebody is.
class Behaviour_LoginZEK : public TrovAsyncBehaviour {
public:
    /// With `skipLoginScreens` the player is asked only after a failure.
    Behaviour_LoginZEK(std::string authenticator, bool skipLoginScreens);

    base::Ticks InteractiveTime() const override;

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    static base::Task<> LogIn(std::shared_ptr<platform::Root> root,
                              std::shared_ptr<TrovLoginListener> listener);

    const std::string _authenticator;
    const bool _skipLoginScreens;
    std::shared_ptr<TrovLoginListener> _loginListener;  ///< null while nobody had to log in
};

/// Has the config assets of fights in memory, from the first time on.
class Behaviour_ZEKToLattix : public TrovAsyncBehaviour {
public:
    Behaviour_ZEKToLattix() : TrovAsyncBehaviour("Behaviour_ZEKToLattix") {}

protected:
    base::AnyTask DoTask(GameStateContext& context) override;
};

}  // namespace game
