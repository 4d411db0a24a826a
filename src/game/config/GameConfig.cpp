/*
 * Loads the start-up config from packed assets and prepares it for use. An enabled override from
 * the overrides folder wins over the config at the given path. The returned pointers refer to the
 * config inside the loaded asset and keep that asset alive. Apart from loading, the code
 * translates the client's part into the platform's own config and keeps track of the version that
 * ran last.
 */
#include "game/config/GameConfig.h"

#include <algorithm>

#include "base/Files.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "game/config/PackedData.h"
#include "game/login/MarbolenAuthenticator.h"

namespace game {
namespace {

constexpr const char* VersionKey = "game_version";

/// Returns null if the file doesn't exist or holds an object of another class.
template <class T>
std::shared_ptr<T> Load(const std::string& path) {
    // Done on each load, so no other start-up step has to come first.
    engine::DataAssetClasses::Add<GameConfigScriptObj, OverrideGameConfigScriptObj>();
    return std::dynamic_pointer_cast<T>(LoadPackedData(path));
}

std::shared_ptr<GameConfig> Use(const std::shared_ptr<GameConfigScriptObj>& asset) {
    if (!asset) return nullptr;
    asset->OnLoaded();
    // Shares ownership with the asset but points to its member, so nothing is copied.
    return {asset, &asset->Config};
}

}  // namespace

platform::Config ZEKConfig::ToZekSDKConfig() const {
    platform::Config config;
    config.URL = ServerUrl();
    config.Cert = Cert;
    config.Namespace = Namespace;
    config.Signature = Signature;
    config.Language = Language;
    config.SnapshotID = SnapshotID;
    // The authenticator's settings travel as custom data, under keys that it defines itself.
    config.CustomData[MarbolenAuthenticator::BaseUrlSetting] = AccountUrl;
    config.CustomData[MarbolenAuthenticator::ClientSecretSetting] = AccountSecret;
    return config;
}

void GameConfig::ValidateAndSaveVersion() {
    // If nothing is stored, "0.2.6" counts as the last version. Version "0.3.0" would then be new
    // and saved, and the next start would find it unchanged. `LastSessionVersion` keeps the old
    // value for the whole session, so a second call would make the version look known.
    LastSessionVersion = engine::Preferences::GetString(VersionKey, DEFAULT_BUILD_VERSION);
    if (!IsNewVersionSinceLastSession()) return;
    engine::Preferences::SetString(VersionKey, Version);
    engine::Preferences::Save();
    engine::Log::Information("Version mismatch. Last Version(" + LastSessionVersion +
                             ") -> New Version(" + Version + ")");
}

void OverrideGameConfigScriptObj::OnLoaded() {
    GameConfigScriptObj::OnLoaded();
    if (OverrideType == OverrideTypes::EnabledAndDisableAfterUse) {
        OverrideType = OverrideTypes::Disabled;
    }
}

namespace GameConfigLoader {

std::shared_ptr<GameConfig> LoadConfig(const std::string& path) {
    return Use(Load<GameConfigScriptObj>(path));
}

std::shared_ptr<GameConfig> LoadGameConfigWithOverride(const std::string& path) {
    const auto config = LoadFirstConfigOverride();
    return config ? config : LoadConfig(path);
}

std::shared_ptr<GameConfig> LoadFirstConfigOverride() {
    const std::string folder = GameConfigPaths::OverrideConfigFolderPath;
    const auto path = engine::Device::Current().ContentPath / folder;
    if (!std::filesystem::exists(path)) return nullptr;
    std::vector<std::string> names;
    for (const auto& file : base::ListFiles(path)) {
        const std::string name = file.Path.filename();
        // Cuts off the extension, because `Load` takes paths without it.
        if (name.ends_with(PackedDataExtension))
            names.push_back(name.substr(0, name.size() - PackedDataExtension.size()));
    }
    // The order in which a folder is listed isn't fixed; sorting makes the choice repeatable. If
    // "A" is disabled and "B" and "C" are enabled, "B" is used.
    std::ranges::sort(names);
    for (const std::string& name : names) {
        const auto asset = Load<OverrideGameConfigScriptObj>(folder + name);
        // Checks before `Use`, whose `OnLoaded` sets a one-time override to `Disabled`. Files of
        // another class give null and are passed over.
        if (asset && asset->IsEnabled()) return Use(asset);
    }
    return nullptr;
}

std::shared_ptr<GameConfig> TryLoadOverrideConfig(const std::string& name) {
    const auto asset =
        Load<OverrideGameConfigScriptObj>(GameConfigPaths::OverrideConfigFolderPath + name);
    // Doesn't go through `Use`, so `OnLoaded` isn't called and the override type stays as loaded.
    return asset ? std::shared_ptr<GameConfig>(asset, &asset->Config) : nullptr;
}

}  // namespace GameConfigLoader
}  // namespace game
