/*
 * Implements the small services that run from startup on. Some only reach for a global system, so
 * that it exists early. The material service loads in the background and reports its end through
 * its task. The memory and game mode services are components on nodes of their own, made by
 * `Create` and destroyed by `Shutdown`, because they need frame updates or focus events.
 */
#include "game/services/BootServices.h"

#include <array>

#include "base/CompositeFormat.h"
#include "base/Operators.h"
#include "base/Unhandled.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetErrors.h"
#include "engine/assets/AssetSystem.h"
#include "engine/audio/AudioEngine.h"
#include "engine/core/CreateKept.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/device/Memory.h"
#include "engine/services/CrashReporter.h"
#include "game/diagnostics/CrashReportKeys.h"
#include "platform/localization/ClientStringsManager.h"

namespace game {
engine::AddressableManager& AddressableService::Manager() const {
    return engine::AddressableManager::Instance();
}

void AudioService::Initialize(engine::IGameServiceProvider&) {
    engine::AudioEngine::InitAudioInitializer();
}

void ClientStringsService::Initialize(engine::IGameServiceProvider&) {
    platform::ClientStringsManager::Get();
}

void UiMaterialResidencyService::Initialize(engine::IGameServiceProvider&) {
    // A repeated call keeps the first load. After `Shutdown` a new one can start.
    if (_load) return;
    _heldAssets = std::make_shared<Handles>();
    _load = Load(_heldAssets);
}

// `Load` shares ownership of the list, so dropping it here doesn't destroy it under a load that is
// still running.
void UiMaterialResidencyService::Shutdown() {
    if (_heldAssets) {
        for (const auto& handle : *_heldAssets) handle.Release();
    }
    _heldAssets = nullptr;
    _load = {};
}

// Works only on the list it is given and not on the service. Failures are logged and not passed
// on, so the task also ends normally without the materials, and startup can continue.
base::Task<> UiMaterialResidencyService::Load(std::shared_ptr<Handles> handles) {
    const std::array<std::string, 1> label = {"UIResidentMaterial"};
    try {
        auto& assets = engine::AddressableManager::Instance();
        // Assets can be located only after the manager has been initialized.
        co_await base::FirstAsync(assets.IsCorvaneInitializedAsObservable().Where(
            [](bool isInitialized) { return isInitialized; }));
        for (const auto& location : engine::AssetSystem::Current().Locate(label)) {
            handles->push_back(engine::AssetSystem::Current().Load(location));
        }
        // Loops over a copy, so that the loop doesn't depend on the shared list while it is
        // suspended. All loads have been started before the first wait.
        for (const auto& handle : Handles(*handles)) {
            co_await handle.Task();
            if (handle.Error()) std::rethrow_exception(handle.Error());
        }
        engine::Log::Information(base::CompositeFormat(
            "[UiResidency] {0} assets are held for the session under the label '{1}'",
            handles->size(), label[0]));
    } catch (const engine::InvalidKeyException&) {
        engine::Log::Warning("[UiResidency] No asset has the label '" + label[0] +
                             "': the interface's materials aren't held, and may look wrong when a "
                             "scene is entered again. The content's assets.json gives the labels.");
    } catch (const base::CancelledError&) {  // shut down in the meantime
    } catch (const std::exception& error) {
        engine::Log::Error("[UiResidency] Failed to load the '" + label[0] +
                           "' residency set: " + error.what());
    }
}

MemoryMonitorService& MemoryMonitorService::Create() {
    return engine::CreateKept<MemoryMonitorService>("MemoryMonitorService");
}

// Destroys this component along with its node, so the service must not be used afterwards.
void MemoryMonitorService::Shutdown() { engine::DestroyNow(SceneNode()); }

void MemoryMonitorService::Update() {
    // Unscaled time goes on even if the game is slowed down or paused.
    const float now = engine::Time().unscaledTime;
    if (now < _nextCrashKeyRefresh) return;
    // Set before reading, so that a failed read is repeated after a second and not in the next
    // frame.
    _nextCrashKeyRefresh = now + 1;
    const auto memory = engine::MemoryUse::Read();
    if (!memory) return;
    // Sends a value only when its whole megabytes have changed: 209715199 bytes count as 199, one
    // byte more as 200. The last values start at -1, so the first reading is sent even if it is 0.
    const auto report = [](const char* key, int64_t bytes, int64_t& last) {
        const int64_t megabytes = bytes / 1048576;
        if (std::exchange(last, megabytes) == megabytes) return;
        engine::CrashReporter::Current().SetCustomKey(key, std::to_string(megabytes));
    };
    report(CrashReportKeys::UsedMemoryMB, memory->Used, _lastUsedMB);
    report(CrashReportKeys::SystemMemoryMB, memory->System, _lastSystemMB);
}

AndroidGameModeService& AndroidGameModeService::Create() {
    return engine::CreateKept<AndroidGameModeService>("AndroidGameModeService");
}

void AndroidGameModeService::Shutdown() { engine::DestroyNow(SceneNode()); }

// Runs at startup and whenever the game regains the focus, since the user may have changed the
// mode in the meantime.
void AndroidGameModeService::CheckGameMode() {
    // The order gives the values 0 to 3, and the check below relies on the first and last name. A
    // mode of 4 would be logged.
    enum { Unsupported, Standard, Performance, Battery };
    const int mode = engine::Device::Current().GameMode;
    if (mode < Unsupported || mode > Battery) {
        engine::Log::Warning("The device has an unknown game mode: " + std::to_string(mode));
    }
}

}  // namespace game
