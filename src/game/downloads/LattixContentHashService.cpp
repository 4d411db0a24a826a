#include "game/downloads/LattixContentHashService.h"

#include "engine/assets/AddressableManager.h"
#include "engine/device/Log.h"
#include "engine/services/CrashReporter.h"
#include "game/diagnostics/CrashReportKeys.h"

namespace game::LattixContentHashService {
namespace {

std::string currentHash = PendingHash;

base::Task<std::string> ReadHash() {
    engine::DataAssetClasses::Add<LattixContentManifest>();
    const auto manifest =
        engine::AddressableManager::Instance().LoadManagedAssetAsync<LattixContentManifest>(
            LattixContentManifest::Address);
    const LattixContentManifest* const loaded = co_await manifest.Task();
    co_return loaded ? loaded->ShortHash : "";
}

base::Task<std::string> Load() {
    currentHash = co_await ReadHash();
    if (currentHash.empty()) {
        engine::Log::Warning(
            "[LattixContentHash] Manifest load failed - hash unavailable this session.");
        currentHash = FailedHash;
    }
    engine::CrashReporter::Current().SetCustomKey(CrashReportKeys::LattixContentHash, currentHash);
    co_return currentHash;
}

}  // namespace

base::Task<std::string> LoadAsync() {
    static const base::Task<std::string> load = Load();
    return load;
}

std::string CurrentHash() { return currentHash; }

}  // namespace game::LattixContentHashService
