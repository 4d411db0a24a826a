#pragma once

#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/core/Component.h"
#include "engine/core/GameServices.h"

namespace engine {
class AddressableManager;
}

// The small services that are there from the start.
namespace game {

class AddressableService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "AddressableService";

    void Initialize(engine::IGameServiceProvider&) override {}
    void Shutdown() override {}
    engine::AddressableManager& Manager() const;
};

/// Keeps the program's sounds across scenes.
class AudioService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "AudioService";

    void Initialize(engine::IGameServiceProvider&) override;
    void Shutdown() override {}
};

/// Makes the table of the client's texts.
class ClientStringsService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "ClientStringsService";

    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override {}
};

/// Loads the assets that all screens need, once, and holds them.
class UiMaterialResidencyService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "UiMaterialResidencyService";

    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override;

    /// Also when there are none or they couldn't be loaded.
    bool IsResident() const { return _load && _load.IsDone(); }

private:
    using Handles = std::vector<engine::AssetHandle<engine::Object>>;
    static base::Task<> Load(std::shared_ptr<Handles> handles);

    std::shared_ptr<Handles> _heldAssets;
    base::Task<> _load;
};

/// Tells crash reports once a second how much memory is in use.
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

/// Looks at the mode for games that the phone's user has chosen. The game treats all alike; one
/// that it doesn't know is logged.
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
