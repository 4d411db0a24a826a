/*
 * Loads the simulation's assets into a database that is shared for as long as it has owners, and
 * builds session arguments from it. The preloader walks the same database from a list of roots, so
 * that assets exist before a session asks for them.
 */
#include "game/fight/SimulationContent.h"

#include "base/Exception.h"
#include "base/MainThread.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/ReadAsset.h"
#include "screens/hud/StatusBadges.h"
#include "simulation/core/EntityView.h"
#include "simulation/fight/effects/PresentedEffects.h"

namespace game {
namespace {

// Being weak, this doesn't keep the content loaded. After the last owner lets go, the next Load
// reads the files again.
std::weak_ptr<SimulationContent> current;

}  // namespace

base::Task<std::shared_ptr<SimulationContent>> SimulationContent::Load() {
    using File = engine::DisposableOperationHandleWrapper<engine::BytesAsset>;
    if (const auto loaded = current.lock()) co_return loaded;
    const std::string label = "DownloadSim";
    std::vector<File> files;
    // Every file is requested before the first is awaited, so the loads can overlap.
    for (const auto& location : engine::AssetSystem::Current().Locate(std::span(&label, 1))) {
        files.push_back(
            engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::BytesAsset>(
                location->PrimaryKey()));
    }
    const auto content = std::make_shared<SimulationContent>();
    for (const File& file : files) {
        const engine::BytesAsset* const asset = co_await file.Task();
        if (!asset) throw base::InvalidOperationError("The simulation's assets can't be loaded");
        content->Assets.AddContent(asset->Bytes);
    }
    // A concurrent call may have finished first.
    if (const auto loaded = current.lock()) co_return loaded;
    // Set only after all files are added, so no other caller gets a partly filled database.
    current = content;
    co_return content;
}

simulation::SessionArguments SimulationContent::ArgumentsFor(
    const std::shared_ptr<SimulationContent>& content, std::string runnerId) {
    const auto* const config = content->Assets.FindByPath<simulation::SessionConfig>(
        "Lattix/DB/Configs/DeterministicConfig");
    if (!config) throw base::InvalidOperationError("The session's config is missing");
    // Rules and assets are given as pointers to members that share ownership of the whole content,
    // which therefore stays loaded as long as the session holds them.
    return {.Id = std::move(runnerId),
            .Rules = {content, &content->Rules},
            .Assets = {content, &content->Assets},
            .Settings = config->Settings};
}

base::Task<> LattixAssetsPreloader::PreloadFromRootsAsync(
    std::shared_ptr<LattixAssetsPreloader> self, std::shared_ptr<SimulationContent> content,
    std::vector<simulation::AssetGuid> roots, base::Ticks LattixAssetsPreloader::*part) {
    constexpr int AssetsPerFrame = 50;
    base::Stopwatch stopwatch;
    stopwatch.Restart();
    // The list doubles as the work queue: references found below are appended to it. This needs an
    // index and a copied id, because growth can move the elements.
    for (size_t i = 0; i < roots.size(); ++i) {
        const simulation::AssetGuid id = roots[i];
        // Skips invalid ids and those already walked, which also ends cycles: if A and B refer to
        // each other, the second A is skipped. The set outlives the call, so later calls skip the
        // same assets too.
        if (!id || !self->_walked.insert(id.Value).second) continue;
        if (const auto* asset = content->Assets.Find(simulation::AssetRef<>(id))) {
            simulation::AssetDatabase::AddReferences(asset->Class(), asset, roots);
            if (const auto* view = dynamic_cast<const simulation::EntityView*>(asset)) {
                self->Views.push_back(view->Template);
            }
            if (const auto* const badge =
                    dynamic_cast<const simulation::UIIconEffectData*>(asset)) {
                ui::StatusBadgeManager::Get().AddStatus(badge->Icon);
            }
        }
        // The count runs on across calls and includes ids that weren't found. If an earlier call
        // stopped at 49, the first new id here already waits for the next frame.
        if (++self->AssetsWalked % AssetsPerFrame == 0) co_await base::NextFrame();
    }
    self->PreloadElapsed += stopwatch.Elapsed();
    (*self).*part += stopwatch.Elapsed();
}

}  // namespace game
