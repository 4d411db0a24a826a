/*
 * Prepares the player's tutorials and starts single ones on request. `Prepare` runs one of three
 * coroutines, chosen from the config: jump to one tutorial, complete all that are open, or fail
 * those still in progress. `CanStart` combines the progress and completion maps of
 * `TutorialsManager` with the local sets `_asked` and `_refused`, which `Start` updates around its
 * call. Members are written after a wait only if the manager still exists and still serves the
 * same player.
 */
#include <algorithm>

#include "base/Operators.h"
#include "engine/device/Log.h"
#include "game/tutorials/GameTutorialsManager.h"
#include "platform/assets/Presentables.h"
#include "platform/core/Root.h"
#include "platform/data/AssetManager.h"
#include "pursuits/assets/tutorials/client/tutorials.pb.h"
#include "pursuits/assets/tutorials/common/presentables/presentables.pb.h"
#include "pursuits/tutorials/DebugTutorialsManager.h"

namespace game {

using pursuits::DebugTutorialsManager;
using pursuits::TutorialAssetID;
using pursuits::TutorialsManager;
using pursuits::assets::tutorials::common::presentables::TutorialCompletionRequirementsPresentable;
using zek::assets::presentables::common::TryGetPresentable;
using Tutorial = TutorialsManager::Tutorial;

namespace {

std::vector<std::string> RequirementsOf(const Tutorial& tutorial) {
    const auto required =
        TryGetPresentable<TutorialCompletionRequirementsPresentable>(tutorial.presentables());
    // A tutorial without this presentable has no prerequisites. Only direct ones are returned;
    // `CompletePrerequisites` follows the indirect ones.
    if (!required) return {};
    return {required->tutorial_i_ds().begin(), required->tutorial_i_ds().end()};
}

/// Completes when the tutorials are available: their config data arrives shortly after the login.
base::Task<> WaitForTutorials(std::shared_ptr<platform::Root> root) {
    const auto& tutorials = root->MustGetManagerOfType<TutorialsManager>();
    const auto areThere = [&tutorials](base::Unit) { return !tutorials.TutorialsAssets().empty(); };
    // `StartWith` triggers one check at once. Without it, data that had already arrived would go
    // unnoticed until the next change.
    co_await base::FirstAsync(tutorials.Changed().StartWith({}).Where(areThere), root->Closing());
}

/// Completes all tutorials that this one requires, directly or indirectly, in the right order.
base::Task<> CompletePrerequisites(std::shared_ptr<platform::Root> root, TutorialAssetID id) {
    const auto& assets = root->MustGetManagerOfType<TutorialsManager>().TutorialsAssets();
    // The list is both the queue of tutorials to examine and the record of those already found, so
    // a shared or circular requirement is added once and the loop ends.
    std::vector<TutorialAssetID> ids = {id};
    // Uses an index because `push_back` in the body may reallocate the list, which would
    // invalidate iterators.
    for (size_t i = 0; i < ids.size(); ++i) {
        const auto tutorial = assets.find(ids[i]);
        if (tutorial == assets.end()) continue;
        for (const std::string& required : RequirementsOf(*tutorial->second)) {
            // Requirements name a plain `TutorialID`, but the assets are keyed by the whole
            // `TutorialAssetID`, hence the search. A requirement without an asset is skipped.
            const auto found = std::ranges::find_if(
                assets, [&](const auto& each) { return each.first.TutorialID == required; });
            if (found != assets.end() && std::ranges::find(ids, found->first) == ids.end()) {
                ids.push_back(found->first);
            }
        }
    }
    // Works from the back and stops before the first entry, the target itself, which `JumpTo`
    // starts instead. If c requires b and b requires a, the list is c, b, a, and a is completed
    // before b.
    for (; ids.size() > 1; ids.pop_back()) {
        co_await root->MustGetManagerOfType<DebugTutorialsManager>().Debug_CompleteTutorial(
            ids.back());
    }
}

base::Task<> JumpTo(std::shared_ptr<platform::Root> root, std::string assetId) {
    const auto id = TutorialAssetID::FromAssetID(assetId);
    // The reset has to come first, as it would otherwise undo the prerequisites completed below.
    co_await root->MustGetManagerOfType<DebugTutorialsManager>().Debug_ResetAllTutorials();
    co_await WaitForTutorials(root);
    co_await CompletePrerequisites(root, id);
    co_await root->MustGetManagerOfType<TutorialsManager>().StartTutorial(id, true);
}

base::Task<> SkipAll(std::shared_ptr<platform::Root> root) {
    co_await WaitForTutorials(root);
    const auto& tutorials = root->MustGetManagerOfType<TutorialsManager>();
    // A set, because a tutorial in progress is usually also an uncompleted asset and should be
    // completed once. The progress map adds those that have no asset.
    std::set<TutorialAssetID> open;
    for (const auto& [id, progress] : tutorials.TutorialProgressMap()) {
        open.insert(progress->AssetID());
    }
    for (const auto& [id, tutorial] : tutorials.TutorialsAssets()) {
        if (!tutorials.CompletedTutorialsMap().contains(id)) open.insert(id);
    }
    for (const TutorialAssetID& id : open) {
        const auto call =
            root->MustGetManagerOfType<DebugTutorialsManager>().Debug_CompleteTutorial(id);
        // `Ended` waits without throwing, so the error can be examined here. The first failure
        // ends the whole loop.
        co_await call.Ended();
        if (!call.Error()) continue;
        // Servers on other machines refuse the call. `_isSkipping` still prevents tutorials from
        // starting in this session.
        engine::Log::Error("failed to complete the tutorial " + id.FullAssetID);
        co_return;
    }
    if (open.size() > 1) root->MustGetManagerOfType<platform::AssetManager>().ForceRefresh();
}

/// Marks the tutorials that are left over from the last session as failed.
base::Task<> FailAll(std::shared_ptr<platform::Root> root) {
    auto& tutorials = root->MustGetManagerOfType<TutorialsManager>();
    // Iterates over a copy, since the manager's map may change while a call is awaited.
    const auto left = tutorials.TutorialProgressMap();
    for (const auto& [id, progress] : left) {
        const auto call = tutorials.FailTutorial(progress->AssetID(), false);
        co_await call.Ended();
        // Unlike in `SkipAll`, a failure is only logged and the next tutorial still gets its turn.
        if (!call.Error()) continue;
        engine::Log::Error("failed to call FailTutorial(" + progress->AssetID().FullAssetID + ")");
    }
}

}  // namespace

base::Task<> GameTutorialsManager::Prepare() {
    const engine::Ref<GameTutorialsManager> self = this;
    const auto root = _root.lock();
    const std::string player = _player;
    // A jump takes precedence: with both options set, this is false and `JumpTo` runs.
    _isSkipping = _config.SkipTutorialsOnInit && _config.JumpToTutorial.empty();
    const auto preparing = !_config.JumpToTutorial.empty() ? JumpTo(root, _config.JumpToTutorial)
                           : _isSkipping                   ? SkipAll(root)
                                                           : FailAll(root);
    // Waits without throwing, so that the manager also becomes initialized after a failure.
    // `Behaviour_InitGameTutorialsManager` would otherwise wait for its timeout.
    co_await preparing.Ended();
    if (self && self->_player == player) {
        self->_isInitialized = self->_hasChanged = true;
        // The progress may arrive after the response, so treat the tutorial as requested.
        if (!_config.JumpToTutorial.empty() && !preparing.Error()) {
            self->_asked.insert(TutorialAssetID::FromAssetID(_config.JumpToTutorial).TutorialID);
        }
    }
    // Passes a failure on to the caller, now that the state is updated.
    preparing.Get();
}

base::Task<> GameTutorialsManager::Start(TutorialAssetID id) {
    const engine::Ref<GameTutorialsManager> self = this;
    const std::string player = _player;
    // Recorded before the call, so that `CanStart` rejects the same tutorial while the response is
    // pending.
    _asked.insert(id.TutorialID);
    const auto call =
        _root.lock()->MustGetManagerOfType<TutorialsManager>().StartTutorial(id, true);
    co_await call.Ended();
    const bool isRefused = call.Error() && self && self->_player == player;
    // `erase` returns 0 if the entry has disappeared during the wait; the refusal is then not
    // recorded.
    if (isRefused && self->_asked.erase(id.TutorialID)) {
        const bool isRepeated = self->RepeatLater(call.Error());
        // `CanStart` only looks for the key, so the tutorial is blocked with either value while
        // the entry exists.
        self->_refused[id.TutorialID] = isRepeated;
        // A start that will be repeated once there is a connection isn't an error for the caller.
        // Other failures are rethrown below.
        if (isRepeated && self->_isWaitingForConnection) co_return;
    }
    call.Get();
}

// Compares plain IDs, so completing one variant of a tutorial counts for all that share its
// `TutorialID`.
bool GameTutorialsManager::IsCompleted(const std::string& tutorialId) const {
    const auto root = _root.lock();
    const auto& all = root->MustGetManagerOfType<TutorialsManager>().CompletedTutorialsMap();
    return std::ranges::any_of(
        all, [&](const auto& each) { return each.second->TutorialID() == tutorialId; });
}

bool GameTutorialsManager::CanStart(const TutorialAssetID& id, const Tutorial& tutorial) const {
    // A tutorial in progress may have no step here, because its variant may no longer exist in the
    // config data.
    const auto& progresses =
        _root.lock()->MustGetManagerOfType<TutorialsManager>().TutorialProgressMap();
    const auto progress = progresses.find(id.TutorialID);
    const bool isInProgress = progress != progresses.end() && progress->second->IsInProgress();
    // Each requirement must be completed; being in progress isn't enough. With no requirements,
    // `all_of` is true.
    return !id.TutorialID.starts_with("debug_") && !isInProgress &&
           !_asked.contains(id.TutorialID) && !_refused.contains(id.TutorialID) &&
           !IsCompleted(id.TutorialID) &&
           std::ranges::all_of(RequirementsOf(tutorial),
                               [this](const std::string& each) { return IsCompleted(each); });
}

}  // namespace game
