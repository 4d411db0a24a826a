/*
 * Loads the content manifest once, keeps its short hash in a variable of this file and passes it
 * to the crash reporter. Until the load ends, `CurrentHash` returns the pending text, and after a
 * failure the failed one.
 */
#include "game/downloads/LattixContentHashService.h"

#include "base/Unhandled.h"
#include "engine/assets/AddressableManager.h"
#include "engine/device/Log.h"
#include "engine/services/CrashReporter.h"
#include "game/diagnostics/CrashReportKeys.h"

namespace game::LattixContentHashService {
namespace {

std::string currentHash = PendingHash;

base::Task<std::string> Load() {
    engine::DataAssetClasses::Add<LattixContentManifest>();
    const auto manifest =
        engine::AddressableManager::Instance().LoadManagedAssetAsync<LattixContentManifest>(
            LattixContentManifest::Address);
    const LattixContentManifest* const loaded = co_await manifest.Task();
    // A manifest without a short hash counts as a failed load. It has no error to report, so the
    // log says "no result".
    if (loaded && !loaded->ShortHash.empty()) {
        currentHash = loaded->ShortHash;
    } else {
        const auto error = manifest.Handle().Error();
        engine::Log::Warning("[LattixContentHash] Manifest load failed (" +
                             (error ? base::MessageOf(error) : "no result") +
                             ") - hash unavailable this session.");
        currentHash = FailedHash;
    }
    engine::CrashReporter::Current().SetCustomKey(CrashReportKeys::LattixContentHash, currentHash);
    co_return currentHash;
}

}  // namespace

base::Task<std::string> LoadAsync() {
    // The static task is started by the first call and shared by later ones, so a failure isn't
    // retried.
    static const base::Task<std::string> load = Load();
    return load;
}

std::string CurrentHash() { return currentHash; }

}  // namespace game::LattixContentHashService
