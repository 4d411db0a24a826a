/*
 * Holds a list of stage entries and a pointer to the current one, which may be selected before its
 * node exists. LoadStage adds an entry, waits for the asset and its figures, and lets TakeIn
 * create the node; callers queue in the entry's `Waiting` until then. SwitchStage moves the
 * pointer and changes which node is active. While the current entry has no node, CurrentStage
 * falls back to a dummy stage, and TakeIn later moves the heroes from there to the real one.
 * Initialize has to run before Instance returns the manager.
 */
#include "game/frontstage/FrontEndStageManager.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "engine/assets/AddressableManager.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "fight/figures/Figure.h"
#include "fight/timelines/TimelineController.h"
#include "game/flow/GameStateManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

using engine::Node;
using engine::Log::Error;
using engine::Log::Information;

namespace {

/// Calls `done` once the figures of a stage are ready. Without this, creating the stage would
/// generate them on the main thread, which takes some tenths of a second.
base::Task<> AfterFigures(const engine::NodeAsset* stage, std::function<void()> done) {
    if (stage) co_await fight::PrepareFigures(stage->Tree());
    done();
}

}  // namespace

FrontEndStageManager* FrontEndStageManager::Instance() {
    const auto* const game = GameStateManager::Instance();
    auto* const stages =
        game ? game->CurrentState().GetStateComponent<FrontEndStageManager>() : nullptr;
    return stages && stages->_isInitialized ? stages : nullptr;
}

void FrontEndStageManager::Initialize(GameState&) {
    if (std::exchange(_isInitialized, true)) return;
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) return;
    _screenStateSubscription =
        screens->ScreenState().Subscribe([this](const ui::ScreenStateInfo& info) {
            if (info.ScreenState == ui::ScreenStates::ShowingScreen &&
                info.ScreenId == "HomeMenuScreen") {
                UnloadGachaStages();
            }
        });
}

void FrontEndStageManager::UnInitialize(GameState&) {
    _isInitialized = false;
    _screenStateSubscription = {};
    _currentLoadedStage = nullptr;
    _defaultStageName.clear();
    // The default stage has no address, so Unload leaves its node alone and just its entry is
    // dropped below.
    for (const StagePtr& stage : _loadedStages) stage->Unload();
    _loadedStages.clear();
    if (_dummyStage) engine::Destroy(_dummyStage->SceneNode());
    _dummyStage = nullptr;
}

bool FrontEndStageManager::LoadedStage::Matches(std::string_view nameOrAddress) const {
    // An empty text must not match, because the default stage has an empty address and a stage
    // that is still loading has an empty name.
    if (nameOrAddress.empty()) return false;
    std::string_view file = Address;
    // For "Stages/Intro.prefab" this leaves "Intro.prefab", and the return below also accepts
    // "Intro". Without a slash, rfind gives npos, which wraps to 0 when 1 is added, so nothing is
    // removed.
    file.remove_prefix(file.rfind('/') + 1);
    return nameOrAddress == Address || nameOrAddress == Name() ||
           nameOrAddress == file.substr(0, file.rfind('.'));
}

bool FrontEndStageManager::LoadedStage::Unload() {
    if (Address.empty()) return false;
    // Destroy the node now, because the stage may be loaded again in this frame.
    if (Stage) engine::DestroyNow(Stage->SceneNode());
    Stage = nullptr;
    // Release the asset after the node made from it is gone. The invalid handle also tells a load
    // that is still preparing figures to give up.
    LoadHandle.Release();
    return true;
}

FrontEndStageManager::StagePtr FrontEndStageManager::Find(std::string_view nameOrAddress) const {
    const auto found = std::ranges::find_if(
        _loadedStages, [&](const StagePtr& stage) { return stage->Matches(nameOrAddress); });
    return found == _loadedStages.end() ? nullptr : *found;
}

void FrontEndStageManager::RegisterDefaultStage(FrontEndStage& stage) {
    if (Find(stage.Name())) return;
    _defaultStageName = stage.Name();
    _loadedStages.push_back(std::make_shared<LoadedStage>(LoadedStage{.Stage = stage}));
}

void FrontEndStageManager::LoadStage(const std::string& address, std::function<void()> completion) {
    StagePtr stage = Find(address);
    if (!stage) {
        stage = std::make_shared<LoadedStage>(LoadedStage{.Address = address});
        _loadedStages.push_back(stage);
    }
    // Even a caller without a callback must queue one, since the length of `Waiting` shows whether
    // a load is running.
    if (!completion) completion = [] {};
    if (stage->Stage) return completion();
    stage->Waiting.push_back(std::move(completion));
    // The first caller starts the load, and later ones just wait for it. After a failure the queue
    // is empty again, so the next call counts as the first and starts a new load.
    if (stage->Waiting.size() > 1) return;
    // Retry if an earlier load has failed.
    if (!stage->LoadHandle.Valid()) {
        stage->LoadHandle =
            engine::AddressableManager::Instance().LoadAssetAsync<engine::NodeAsset>(address);
    }
    stage->LoadHandle.OnDone([this, stage](engine::NodeAsset* asset) {
        base::FireAndForget(
            AfterFigures(asset, [this, asset, weak = std::weak_ptr<LoadedStage>(stage)] {
                const StagePtr loading = weak.lock();
                if (!loading || !loading->LoadHandle.Valid()) return;  // unloaded in the meantime
                TakeIn(*loading, asset);
                // Empty the queue before calling, because a callback may call LoadStage or
                // UnloadStage and change `Waiting` during the loop.
                for (const auto& loaded : std::exchange(loading->Waiting, {})) loaded();
            }));
    });
}

void FrontEndStageManager::TakeIn(LoadedStage& loaded, engine::NodeAsset* asset) {
    const std::string& address = loaded.Address;
    if (!asset) {
        Error("OnStageObjectTemplateLoaded: no object_template found at " + address);
        return loaded.LoadHandle.Release();
    }
    if (!asset->Tree().GetComponent<FrontEndStage>()) {
        Error("OnStageObjectTemplateLoaded: asset at " + address +
              " has no FrontEndStage component");
        return loaded.LoadHandle.Release();
    }
    Node& node = engine::Instantiate(asset->Tree());
    node.SetName(asset->Tree().Name());
    loaded.Stage = node.GetComponent<FrontEndStage>();
    const bool isCurrent = _currentLoadedStage.get() == &loaded;
    node.SetActive(isCurrent);
    if (isCurrent && _dummyStage) {
        // Take over the heroes who were staged while this stage was loading.
        loaded.Stage->TakeOver(*_dummyStage);
        // Hide the dummy after the takeover, because disabling it sends the heroes still on it to
        // the director's cache.
        _dummyStage->SceneNode().SetActive(false);
    }
    Information("OnStageObjectTemplateLoaded: " + address);
}

void FrontEndStageManager::LoadAndSwitchToStage(const std::string& address,
                                                std::function<void()> completion) {
    // This first call creates the entry that SwitchStage looks up. The callback is added after the
    // switch, because a stage that is already loaded calls it at once.
    LoadStage(address);
    SwitchStage(address);
    LoadStage(address, [this, address, completion = std::move(completion)] {
        // Another stage may have been shown in the meantime. Switch back to this one, unless the
        // default stage is current.
        if (_currentLoadedStage && !_currentLoadedStage->Address.empty() && Find(address)) {
            SwitchStage(address);
        }
        if (completion) completion();
    });
}

void FrontEndStageManager::SwitchStage(const std::string& nameOrAddress) {
    if (_currentLoadedStage && _currentLoadedStage->Matches(nameOrAddress)) {
        return Information("SwitchStage: '" + nameOrAddress + "' is already the current stage");
    }
    const StagePtr next = Find(nameOrAddress);
    if (!next) {
        return Error("SwitchStage: no loaded stage with name or address '" + nameOrAddress + "'");
    }
    const StagePtr previous = std::exchange(_currentLoadedStage, next);
    // If the previous stage has no node yet, the dummy was standing in for it and is the one to
    // hide. Disabling a stage caches its heroes, so they don't follow to the next one.
    const auto& left = previous && previous->Stage ? previous->Stage : _dummyStage;
    if (left) left->SceneNode().SetActive(false);
    if (next->Stage) next->Stage->SceneNode().SetActive(true);
    Information("SwitchStage: '" + nameOrAddress + "'");
}

void FrontEndStageManager::UnloadStage(const std::string& nameOrAddress) {
    const StagePtr stage = Find(nameOrAddress);
    if (!stage) return;
    if (!stage->Unload()) {
        return engine::Log::Warning("UnloadStage: couldn't unload (" + stage->Name() + ")");
    }
    Information("UnloadStage: " + nameOrAddress);
    // The local `stage` keeps the entry and its callbacks alive for the last loop. They run after
    // the erase, so the one from LoadAndSwitchToStage no longer finds this entry by its address.
    std::erase(_loadedStages, stage);
    if (_currentLoadedStage == stage) {
        // Clear the pointer first, so that the removed stage doesn't stay current if no default
        // stage is found.
        _currentLoadedStage = nullptr;
        SwitchToDefaultStage();
    }
    // Notify the callers that are still waiting for the stage to load.
    for (const auto& ended : std::exchange(stage->Waiting, {})) ended();
}

void FrontEndStageManager::UnloadGachaStages() {
    for (const char* const stage :
         {"Stage_Gacha_Reveal_Legendary_FE", "Stage_Gacha_Reveal_FE", "Stage_Gacha_Summoning_FE"}) {
        // These are names without a path, which Matches accepts. Stages that aren't loaded are
        // passed over without a log entry.
        UnloadStage(stage);
    }
}

FrontEndStage& FrontEndStageManager::CurrentStage() {
    if (_currentLoadedStage && _currentLoadedStage->Stage) return *_currentLoadedStage->Stage;
    if (_dummyStage) {
        _dummyStage->SceneNode().SetActive(true);
        return *_dummyStage;
    }
    // Turn the stage around, so that the heroes face the camera.
    Node& node = Node::Create("DummyStage");
    node.SetLocalRotation(engine::Quaternion::Euler(0, 180, 0));
    _dummyStage = node.AddComponent<FrontEndStage>();
    // The middle place comes first, so a search for a free place tries it before the sides.
    // Because of the half turn of the stage, local x -1 ends up at 1 and the reverse.
    for (const auto& [x, turn] : {std::pair(0.f, 0.f), {-1.f, -25.f}, {1.f, 25.f}}) {
        Node& locator = Node::Create("DummyLocator", &node);
        locator.SetLocalPosition({x, 0, 0});
        locator.SetLocalRotation(engine::Quaternion::Euler(0, turn, 0));
        _dummyStage->LocatorNodes.emplace_back(locator);
    }
    return *_dummyStage;
}

FrontEndStageLocator* FrontEndStageManager::TryGetLocator(int index) {
    const auto& locators = CurrentStage().Locators();
    if (index < 0) {
        const auto free = std::ranges::find_if(
            locators, [](const auto& locator) { return !locator->IsOccupied(); });
        if (free != locators.end()) return free->get();
        Error("TryStageCharacter: all locators are occupied");
        return nullptr;
    }
    // With 3 places, 2 is the last valid index and 3 logs the error. Negative values have returned
    // above, so the cast can't turn them into huge ones.
    if (static_cast<size_t>(index) < locators.size()) return locators[index].get();
    Error(base::CompositeFormat("TryStageCharacter: locatorIndex ({0}) is out of range ({1})",
                                index, static_cast<int>(locators.size())));
    return nullptr;
}

FrontEndStageLocator* FrontEndStageManager::TryGetLocatorForCharacter(
    const FrontEndCharacterController& hero) {
    for (const auto& locator : CurrentStage().Locators()) {
        if (locator->Character() == &hero) return locator.get();
    }
    return nullptr;
}

std::vector<FrontEndCharacterController*> FrontEndStageManager::GetStagedCharacters() {
    std::vector<FrontEndCharacterController*> heroes;
    for (const auto& locator : CurrentStage().Locators()) {
        if (auto* const hero = locator->Character()) heroes.push_back(hero);
    }
    return heroes;
}

// Reads the current entry directly instead of calling CurrentStage, which could create or show the
// dummy. A stage that is still loading counts as having no controller and is logged with an empty
// name.
fight::TimelineController* FrontEndStageManager::Timelines(const char* operation) {
    if (!_currentLoadedStage) {
        Error(std::string(operation) + ": _currentLoadedStage == null");
        return nullptr;
    }
    const engine::Ref<FrontEndStage>& stage = _currentLoadedStage->Stage;
    auto* const timelines = stage ? stage->Timelines() : nullptr;
    if (!timelines) {
        Error(base::CompositeFormat("{0}: !TryGetComponent TimelineController ({1})",
                                    std::string(operation), _currentLoadedStage->Name()));
    }
    return timelines;
}

void FrontEndStageManager::PlayTimeline(const std::string& event,
                                        std::function<void()> completion) {
    const auto done = [completion = std::move(completion)] {
        if (completion) completion();
    };
    auto* const timelines = Timelines("PlayTimeline");
    if (!timelines) return done();
    const auto run =
        timelines->Play(event, {.OnStopped = [done](fight::TimelinePlayer&) { done(); }});
    // A result that tests false means that nothing was started, so the end is reported here
    // instead of by `OnStopped`.
    if (!run) done();
}

void FrontEndStageManager::StopTimeline(const std::string& event) {
    if (auto* const timelines = Timelines("StopTimeline")) timelines->Stop(event);
}

}  // namespace game
