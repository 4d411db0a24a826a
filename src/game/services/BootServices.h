#pragma once

#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/core/Component.h"
#include "engine/core/GameServices.h"

namespace engine {
class AddressableManager;
}

// Small services that are created at startup.
namespace game {

class AddressableService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "AddressableService";

    void Initialize(engine::IGameServiceProvider&) override {}
    void Shutdown() override {}
    engine::AddressableManager& Manager() const;
};

/// Creates the audio system, which outlives all scenes.
class AudioService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "AudioService";

    void Initialize(engine::IGameServiceProvider&) override;
    void Shutdown() override {}
};

/// Creates the table of localized client texts.
class ClientStringsService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "ClientStringsService";

    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override {}
};

/// Loads the materials that all screens need and holds them for the whole session.
class UiMaterialResidencyService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "UiMaterialResidencyService";

    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override;

    /// Returns true as soon as loading has ended, even if it failed or there was nothing to load.
    bool IsResident() const { return _load && _load.IsDone(); }

private:
    using Handles = std::vector<engine::AssetHandle<engine::Object>>;
    static base::Task<> Load(std::shared_ptr<Handles> handles);

    std::shared_ptr<Handles> _heldAssets;
    base::Task<> _load;
};

/// Adds the current memory usage to crash reports once a second.
class MemoryMonitorService : public engine::Component, public engine::IGameService {
public:
    static constexpr const char* ServiceName = "MemoryMonitorService";

    static MemoryMonitorService& Create();
    void Initialize(engine::IGameServiceProvider&) override {}
    void Shutdown() override;
    void Update() override;

private:
    float _nextCrashKeyRefresh = 0;
    int64_t _lastUsedMB = -1;
    int64_t _lastSystemMB = -1;
};

/// Checks the game mode that the user has chosen on the phone. The game behaves the same in all
/// modes; unknown ones are logged.
class AndroidGameModeService : public engine::Component, public engine::IGameService {
public:
    static constexpr const char* ServiceName = "AndroidGameModeService";

    static AndroidGameModeService& Create();
    void Initialize(engine::IGameServiceProvider&) override { CheckGameMode(); }
    void Shutdown() override;
    void OnFocus(bool focused) override {
        if (focused) CheckGameMode();
    }

private:
    static void CheckGameMode();
};

}  // namespace game
