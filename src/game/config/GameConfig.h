#pragma once

#include <memory>
#include <string>

#include "base/Fields.h"
#include "engine/core/DataAsset.h"
#include "game/config/GameplayConfig.h"
#include "game/config/ZEKConfig.h"

namespace game {

/// Debug switches for developers.
struct DebugConfig {
    bool ResetPlayer = false;
    std::string JumpToTutorial;  ///< asset id
    bool SkipTutorials = false;
    FIELDS(DebugConfig, ResetPlayer, JumpToTutorial, SkipTutorials)
};

/// The start-up config of the program.
struct GameConfig {
    static constexpr const char* DEFAULT_BUILD_VERSION = "0.2.6";

    std::string Version = DEFAULT_BUILD_VERSION;
    /// Name of the state that follows the boot.
    std::string FirstGameState = "GameStateHome";
    ZEKConfig ZEK;
    GameplayConfig Gameplay;
    DebugConfig Debug;
    FIELDS(GameConfig, Version, FirstGameState, ZEK, Gameplay, Debug)

    /// Name of the file from which the config was loaded.
    std::string ID;
    /// The version that ran last on this device.
    std::string LastSessionVersion = DEFAULT_BUILD_VERSION;

    bool IsNewVersionSinceLastSession() const { return LastSessionVersion != Version; }
    /// Reads the version of the last session and saves the current one for the next.
    void ValidateAndSaveVersion();
};

/// Asset that holds a start-up config.
class GameConfigScriptObj : public engine::DataAsset {
public:
    GameConfig Config;
    OBJECT_FIELDS(GameConfigScriptObj, DataAsset, Config)

    virtual void OnLoaded() { Config.ID = Name(); }
};

/// A config with which developers override the release config.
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

/// Load start-up configs from the files packed with the program. All functions return null if there
/// is no such file, and throw `FormatError` if it is damaged.
namespace GameConfigLoader {

std::shared_ptr<GameConfig> LoadConfig(const std::string& path);
/// Returns the first enabled override, or else the config at `path`.
std::shared_ptr<GameConfig> LoadGameConfigWithOverride(const std::string& path);
std::shared_ptr<GameConfig> LoadFirstConfigOverride();
/// Loads an override by its name, even if it is disabled.
std::shared_ptr<GameConfig> TryLoadOverrideConfig(const std::string& name);

}  // namespace GameConfigLoader
}  // namespace game
