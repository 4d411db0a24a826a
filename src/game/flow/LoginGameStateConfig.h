#pragma once

#include <memory>
#include <string>

#include "game/config/GameConfig.h"
#include "game/flow/GameState.h"
#include "platform/core/Config.h"

namespace game {

struct GameStateTutorialConfig {
    std::string JumpToTutorial;  ///< asset id, or empty
    bool SkipTutorialsOnInit = false;
};

/// The config of all states that set up the platform's client or log in. Each passes it on to the
/// next.
class LoginGameStateConfig : public IGameStateConfig {
public:
    /// Connects to the default development server.
    explicit LoginGameStateConfig(GameStateTutorialConfig tutorialConfig = {})
        : LoginGameStateConfig(std::make_shared<platform::Config>(ZEKConfig().ToZekSDKConfig()),
                               ZEKConfig().Authenticator, std::move(tutorialConfig)) {}
    LoginGameStateConfig(std::shared_ptr<platform::Config> zekConfig, std::string authenticator,
                         GameStateTutorialConfig tutorialConfig)
        : ZekConfig(std::move(zekConfig)),
          Authenticator(std::move(authenticator)),
          TutorialConfig(std::move(tutorialConfig)) {}

    /// Completed by the steps that run before the client is created.
    const std::shared_ptr<platform::Config> ZekConfig;
    const std::string Authenticator;
    const GameStateTutorialConfig TutorialConfig;
};

}  // namespace game
