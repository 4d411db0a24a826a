#pragma once

#include <memory>
#include <string>

#include "base/Fields.h"
#include "engine/core/DataAsset.h"
#include "game/config/GameplayConfig.h"
#include "game/config/ZEKConfig.h"

namespace game {

/// Switches for developers.
struct DebugConfig {
    bool ResetPlayer = false;
    std::string JumpToTutorial;  ///< an asset id
    bool SkipTutorials = false;
    FIELDS(DebugConfig, ResetPlayer, JumpToTutorial, SkipTutorials)
};

/// What the program is started with.
struct GameConfig {
    static constexpr const char* DEFAULT_BUILD_VERSION = "0.2.6";

    std::string Version = DEFAULT_BUILD_VERSION;
    /// The one that follows the boot.
    std::string FirstGameState = "GameStateHome";
    ZEKConfig ZEK;
    GameplayConfig Gameplay;
    DebugConfig Debug;
    FIELDS(GameConfig, Version, FirstGameState, ZEK, Gameplay, Debug)

    /// The name of the file that it comes from.
    std::string ID;
    /// That of the program's last run.
    std::string LastSessionVersion = DEFAULT_BUILD_VERSION;

    bool IsNewVersionSinceLastSession() const { return LastSessionVersion != Version; }
    /// Looks up the version of the last run and keeps this one for the next.
    void ValidateAndSaveVersion();
};

/// A config as a file of the content.
class GameConfigScriptObj : public engine::DataAsset {
public:
    GameConfig Config;
    OBJECT_FIELDS(GameConfigScriptObj, DataAsset, Config)

    virtual void OnLoaded() { Config.ID = Name(); }
};

/// One that developers put in the place of the program's own.
class OverrideGameConfigScriptObj : public GameConfigScriptObj {
public:
    enum class OverrideTypes { Disabled, Enabled, EnabledAndDisableAfterUse };

    OverrideTypes OverrideType = OverrideTypes::Disabled;
    OBJECT_FIELDS(OverrideGameConfigScriptObj, GameConfigScriptObj, OverrideType)

    bool IsEnabled() const { return OverrideType != OverrideTypes::Disabled; }
    void OnLoaded() override;
};
ENUM_NAMES(OverrideGameConfigScriptObj::OverrideTypes, Disabled, Enabled, EnabledAndDisableAfterUse)

namespace GameConfigPaths {

inline constexpr const char *ConfigFilePathRelease =
                                "Core/Initialization/Config/GameConfig_Release",
                            *ConfigFilePathDebug = "Core/Initialization/Config/GameConfig_Debug",
                            *OverrideConfigFolderPath = "Core/Initialization/Config/Overrides/";

}  // namespace GameConfigPaths

/// Reads configs out of what came with the program. All give null where there is none, and throw
/// `FormatError` for one that is damaged.
namespace GameConfigLoader {

std::shared_ptr<GameConfig> LoadConfig(const std::string& path);
/// The first override that is enabled, or the config at the path.
std::shared_ptr<GameConfig> LoadGameConfigWithOverride(const std::string& path);
std::shared_ptr<GameConfig> LoadFirstConfigOverride();
/// Whether it is enabled or not.
std::shared_ptr<GameConfig> TryLoadOverrideConfig(const std::string& name);

}  // namespace GameConfigLoader
}  // namespace game
