/*
 * Loads heroes by address, places them on the stage's locators one at a time, caches those who
 * leave, and steers the camera of the menus. A request waits in `_queuedCharacterLoads` and then
 * passes through `Start`, `LoadCharacter`, `OnLoaded` and `OnStaged` to `End`, which starts the
 * next one. `_loadingCharacter` marks the request in progress, and `_stageEpoch` reveals whether
 * the stage was cleared in the meantime. The static methods reach this state through `Instance()`,
 * which is null unless the current game state has an initialized director.
 */
#include "game/frontstage/FrontEndDirector.h"

#include <algorithm>

#include "engine/assets/AddressableManager.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "game/flow/GameStateManager.h"
#include "game/frontstage/FrontEndCharacterController.h"
#include "game/frontstage/FrontEndStageManager.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/frontstage/BackgroundAnimator.h"

namespace game {

using engine::Node;
using engine::Log::Error;
using ui::HeroModelStatus;

namespace {

constexpr const char* ConfigsAddress = "home/Director";
// After this time `IsInitializing` returns false even if the configs are still loading, so whoever
// waits for it isn't held up forever.
constexpr std::chrono::seconds LongestWait(5);

void DispatchModelStatus(const std::string& address, HeroModelStatus status, int requestId) {
    ui::GameUIManager::Instance().Store.Dispatch(
        ui::SetHeroModelStatus({address, status, requestId}));
}

}  // namespace

FrontEndDirector* FrontEndDirector::Instance() {
    const auto* const game = GameStateManager::Instance();
    auto* const director =
        game ? game->CurrentState().GetStateComponent<FrontEndDirector>() : nullptr;
    // The container exists from `Initialize` to `UnInitialize` and so marks the director as
    // usable, even while its configs are still loading.
    return director && director->_container ? director : nullptr;
}

bool FrontEndDirector::IsInitializing() const {
    return _isLoadingConfigs && _waiting.Elapsed() < LongestWait;
}

void FrontEndDirector::Initialize(GameState&) {
    if (_container) return;
    _container = Node::Create("FE Director");
    engine::World::Current().KeepAcrossLoads(*_container);
    // Set before the load begins: if the callback ran at once, setting it afterwards would leave
    // it true.
    _isLoadingConfigs = true;
    _waiting.Restart();
    _configs = engine::AddressableManager::Instance().LoadAssetAsync<FrontEndDirectorConfigs>(
        ConfigsAddress);
    _configs.OnDone([this](FrontEndDirectorConfigs* configs) {
        _isLoadingConfigs = false;
        if (configs) SetUp(*configs);
        // The wish runs after `SetUp`, so that it finds the camera, and it runs even if the
        // configs failed to load.
        if (const auto wish = std::exchange(_wish, nullptr)) wish();
    });
}

bool FrontEndDirector::KeepUntilReady(std::function<void()> wish) {
    // There is room for one wish, so a later one replaces it. If this returns false, nothing was
    // kept and the caller has to act itself.
    if (_isLoadingConfigs) _wish = std::move(wish);
    return _isLoadingConfigs;
}

void FrontEndDirector::SetUp(const FrontEndDirectorConfigs& configs) {
    const auto make = [&](const engine::Ref<engine::NodeAsset>& tmpl) {
        Node& node = engine::Instantiate(tmpl->Tree(), _container.Get());
        node.SetName(tmpl->Tree().Name());
        return &node;
    };
    // Without a camera rig, the background isn't created either.
    if (!configs.CameraRig) return Error("Failed to load camera object_template");
    _frontEndCamera = make(configs.CameraRig)->GetComponentInChildren<FrontEndCameraController>();
    if (!configs.HeroBackground) return Error("Failed to load hero bg object_template");
    make(configs.HeroBackground);
    if (auto* const background = ui::BackgroundAnimator::Instance();
        background && _frontEndCamera) {
        background->TargetCamera = _frontEndCamera->Camera;
    }
}

void FrontEndDirector::UnInitialize(GameState&) {
    if (!_container) return;
    // Destroy the node now, because another frame is drawn after its assets have been released.
    engine::DestroyNow(*_container);
    // From here on `Instance()` no longer returns this director, so results of loads still in
    // progress are dropped by `IsCurrent`.
    _container = nullptr;
    _frontEndCamera = nullptr;
    // The heroes are destroyed with the state.
    _queuedCharacterLoads.clear();
    _loadingCharacter = nullptr;
    _loadedCharacters.clear();
    _lruCache.clear();
    _isLoadingConfigs = false;
    _wish = nullptr;
    _configs.Release();
}

void FrontEndDirector::Update(GameState&, GameStateContext&) { Aim(); }

void FrontEndDirector::Aim() {
    if (!_frontEndCamera) return;
    std::vector<engine::Vector3> targets;
    for (const auto* const hero : GetStagedCharacters()) {
        // Heroes whose model is still loading have no part in the framing yet.
        if (!hero->IsModelLoaded()) continue;
        for (const auto bone : {fight::Bones::Head, fight::Bones::Hips}) {
            if (const Node* const node = hero->GetBoneTransform(bone)) {
                targets.push_back(node->Position());
            }
        }
    }
    _frontEndCamera->UpdateTargetBounds(targets);
}

// Requests

void FrontEndDirector::LoadAndStageCharacter(CharacterRequest request) {
    if (auto* const director = Instance()) {
        director->_queuedCharacterLoads.push_back(std::move(request));
        // Does nothing while another request is in progress; `End` will get to this one.
        director->HandleNext();
    } else if (request.OnCharacterInitialized) {
        request.OnCharacterInitialized(nullptr);
    }
}

void FrontEndDirector::HandleNext() {
    // `Start` may finish at once, for example if the hero is already in place, so this goes on
    // until a request has to wait or the queue is empty.
    while (!_loadingCharacter && !_queuedCharacterLoads.empty()) {
        CharacterRequest next = std::move(_queuedCharacterLoads.front());
        // Removed before `Start`, which can come back here through `End` and would otherwise start
        // the same request twice.
        _queuedCharacterLoads.pop_front();
        Start(std::move(next));
    }
}

void FrontEndDirector::Start(CharacterRequest request) {
    auto* const stages = FrontEndStageManager::Instance();
    const auto* const locator = stages ? stages->TryGetLocator(request.LocatorIndex) : nullptr;
    auto* const present = locator ? locator->Character() : nullptr;
    // The hero's name has to equal its address, here as in `UnloadCharacter`. A hero already in
    // place is reported without a request id or a status.
    if (present && present->Name() == request.Address) {
        if (request.OnCharacterInitialized) request.OnCharacterInitialized(present);
        return;
    }
    const auto running =
        std::make_shared<const Running>(Running{std::move(request), _requestId++, _stageEpoch});
    // Set before the callbacks and the dispatch below, so that a request they add waits in the
    // queue.
    _loadingCharacter = running;
    const CharacterRequest& asked = running->Request;
    // Passed on before the first status is dispatched, so that the receiver can recognize its own
    // request.
    if (asked.OnModelLoadRequestId) asked.OnModelLoadRequestId(running->Id);
    DispatchModelStatus(asked.Address, HeroModelStatus::Loading, running->Id);
    // The hero may no longer be wanted after waiting in the queue.
    if (asked.ConfirmLoadStagedCharacter && !asked.ConfirmLoadStagedCharacter()) {
        return End(running, Outcome::Unwanted);
    }
    LoadCharacter(asked.Address,
                  [this, running](FrontEndCharacterController* hero) { OnLoaded(running, hero); });
}

void FrontEndDirector::LoadCharacter(const std::string& address, CharacterCallback completion) {
    if (const auto known = _loadedCharacters.find(address);
        known != _loadedCharacters.end() && known->second) {
        // Once out of the list, the hero can't be evicted while it is being staged or stands on
        // the stage.
        _lruCache.remove(known->second);
        return completion(known->second.Get());
    }
    GameStateManager::LoadAndInstantiateAsset(address, [=, this](Node* node) {
        auto* const hero = node ? node->GetComponent<FrontEndCharacterController>() : nullptr;
        // If the director was uninitialized during the load, its map has been cleared and must not
        // receive the hero.
        if (hero && _container) {
            _loadedCharacters[address] = *hero;
        } else if (node) {
            Error("Failed to get FrontEndCharacterController from loaded character: " + address);
            engine::Destroy(*node);
        } else {
            Error("Failed to load character with addressableKey: " + address);
        }
        completion(hero);
    });
}

bool FrontEndDirector::IsCurrent(const RunningPtr& running) const {
    // Each request has its own pointer, so comparing pointers also rules out a later request for
    // the same address. Results that fail this test are dropped without a report.
    return _loadingCharacter == running && Instance() == this;
}

void FrontEndDirector::OnLoaded(const RunningPtr& running, FrontEndCharacterController* hero) {
    if (!IsCurrent(running)) return;
    if (!hero) return End(running, Outcome::Failed);
    // A hero who was loaded but can't be staged goes to the cache, so that the load isn't wasted.
    const auto leave = [&](Outcome outcome) {
        CacheCharacter(*hero);
        End(running, outcome);
    };
    // `UnstageCharacters` was called after this request had started.
    if (running->Epoch != _stageEpoch) return leave(Outcome::Superseded);
    const CharacterRequest& asked = running->Request;
    // Asked a second time, because the answer may have changed during the load.
    if (asked.ConfirmLoadStagedCharacter && !asked.ConfirmLoadStagedCharacter()) {
        return leave(Outcome::Unwanted);
    }
    auto* const stages = FrontEndStageManager::Instance();
    auto* const locator = stages ? stages->TryGetLocator(asked.LocatorIndex) : nullptr;
    if (!locator) {
        Error(stages ? "!stageManager.TryGetLocator " + std::to_string(asked.LocatorIndex)
                     : "!FrontEndStageManager.TryGetInstance");
        return leave(Outcome::Failed);
    }
    // This may evict a hero from the cache, but not the new one, which isn't in the list at this
    // point.
    if (auto* const present = locator->Character()) RemoveCharacterFromStage(*present);
    // The callback may come much later, so it holds a reference that can be tested rather than the
    // bare pointer.
    const bool isTaken = locator->TryStageCharacter(
        *hero, [this, running, hero = HeroRef(*hero)](FrontEndCharacterController* staged) {
            // A hero without a model must free the locator for others.
            if (!staged && hero && IsCurrent(running)) RemoveCharacterFromStage(*hero);
            OnStaged(running, staged);
        });
    if (!isTaken) leave(Outcome::Failed);
}

void FrontEndDirector::OnStaged(const RunningPtr& running, FrontEndCharacterController* hero) {
    // A hero taken off by `UnstageCharacters` before it is ready arrives here as null. The epoch
    // tells this apart from a real failure, which would be reported to the requester.
    const bool isLate = running->Epoch != _stageEpoch;
    End(running, isLate ? Outcome::Superseded : hero ? Outcome::Staged : Outcome::Failed, hero);
}

void FrontEndDirector::End(const RunningPtr& running, Outcome outcome,
                           FrontEndCharacterController* hero) {
    if (!IsCurrent(running)) return;
    // Cleared before the report, so that a request made by the callback can start right away.
    // `running` must therefore not refer to `_loadingCharacter` itself.
    _loadingCharacter = nullptr;
    // Unwanted and failed requests both appear as cancelled, while a superseded hero counts as
    // loaded, since it is in memory but not on the stage.
    const HeroModelStatus status = outcome == Outcome::Staged       ? HeroModelStatus::Staged
                                   : outcome == Outcome::Superseded ? HeroModelStatus::Loaded
                                                                    : HeroModelStatus::Cancelled;
    DispatchModelStatus(running->Request.Address, status, running->Id);
    const CharacterCallback& report = running->Request.OnCharacterInitialized;
    // Unwanted and superseded requests end without a report, so a requester can't count on being
    // called.
    if (report && (outcome == Outcome::Staged || outcome == Outcome::Failed)) report(hero);
    HandleNext();
}

// Heroes on the stage

std::vector<FrontEndCharacterController*> FrontEndDirector::GetStagedCharacters() {
    auto* const stages = FrontEndStageManager::Instance();
    return stages ? stages->GetStagedCharacters() : std::vector<FrontEndCharacterController*>();
}

FrontEndCharacterController* FrontEndDirector::TryGetFirstCharacter() {
    const auto staged = GetStagedCharacters();
    return staged.empty() ? nullptr : staged.front();
}

bool FrontEndDirector::UnstageCharacterAtLocator(int locatorIndex) {
    auto* const stages = FrontEndStageManager::Instance();
    const auto* const locator = stages ? stages->TryGetLocator(locatorIndex) : nullptr;
    auto* const hero = locator ? locator->Character() : nullptr;
    if (hero) RemoveCharacterFromStage(*hero);
    return hero;
}

void FrontEndDirector::RemoveCharacterFromStage(FrontEndCharacterController& hero) {
    auto* const stages = FrontEndStageManager::Instance();
    if (auto* const locator = stages ? stages->TryGetLocatorForCharacter(hero) : nullptr) {
        locator->UnstageCharacter();
    }
    // Also done for a hero who stands at no locator.
    CacheCharacter(hero);
}

void FrontEndDirector::UnstageCharacters() {
    auto* const director = Instance();
    if (!director) return;
    // The epoch and the queue come before the removals: taking off an unfinished hero can lead to
    // `End`, which must see the request as superseded and find no old request to start.
    ++director->_stageEpoch;
    director->_queuedCharacterLoads.clear();
    director->_wish = nullptr;
    // The list is a copy, so removing heroes doesn't disturb the loop.
    for (auto* const hero : GetStagedCharacters()) RemoveCharacterFromStage(*hero);
    SetFallbackCharacter({});
}

void FrontEndDirector::SetFallbackCharacter(const std::string& fallback) {
    if (auto* const director = Instance()) director->_fallbackCharacterSubject.OnNext(fallback);
}

// Cache

void FrontEndDirector::CacheCharacter(FrontEndCharacterController& hero) {
    // Without a director, the hero is just hidden and not entered in any list.
    hero.SceneNode().SetActive(false);
    if (auto* const director = Instance()) director->AddToLruAndEvict(hero);
}

void FrontEndDirector::AddToLruAndEvict(FrontEndCharacterController& hero) {
    const HeroRef added = hero;
    // Removing it first keeps a hero from being listed twice; it moves to the front, and the one
    // cached longest ago is at the back.
    _lruCache.remove(added);
    _lruCache.push_front(added);
    const auto* const configs = Configs();
    const int wanted = configs ? configs->MaxCachedCharacters : 0;
    // Staged heroes don't count, because they aren't in the list. With a limit of 3, caching a
    // fourth hero unloads the one at the back.
    const auto most = static_cast<size_t>(wanted > 0 ? wanted : DEFAULT_MAX_CACHED_CHARACTERS);
    while (_lruCache.size() > most) {
        const HeroRef last = _lruCache.back();
        _lruCache.pop_back();
        if (last) UnloadCharacter(*last);
    }
}

void FrontEndDirector::UnloadCharacter(FrontEndCharacterController& hero) {
    // A copy, because the address is still needed after the hero has been destroyed.
    const std::string address = hero.Name();
    if (!_loadedCharacters.erase(address)) {
        return Error("Failed to unload character: " + address +
                     ". Character not found in loaded characters.");
    }
    GameStateManager::Instance()->CurrentState().DestroyInstantiatedAsset(
        hero.SceneNode().InstanceId());
    // The asset is released after the instance made from it has been destroyed.
    GameStateManager::UnloadAsset(address);
}

void FrontEndDirector::ClearCache() {
    auto* const director = Instance();
    if (!director) return;
    // The list is emptied before the first hero is unloaded. Staged heroes aren't in it and stay
    // loaded.
    for (const HeroRef& hero : std::exchange(director->_lruCache, {})) {
        if (hero) director->UnloadCharacter(*hero);
    }
}

std::vector<std::string> FrontEndDirector::LoadedCharacterAddresses() const {
    std::vector<std::string> addresses;
    // Includes the heroes on the stage, unlike `LruCharacterAddresses`.
    for (const auto& [address, hero] : _loadedCharacters) addresses.push_back(address);
    return addresses;
}

std::vector<std::string> FrontEndDirector::LruCharacterAddresses() const {
    std::vector<std::string> addresses;
    // The hero cached last comes first, and the next to be evicted comes last.
    for (const HeroRef& hero : _lruCache) {
        if (hero) addresses.push_back(hero->Name());
    }
    return addresses;
}

// Camera

std::string FrontEndDirector::SetCameraShotFromFirstCharacter(const std::string& eventId) {
    const auto* const hero = TryGetFirstCharacter();
    if (!hero) return {};
    return SetCameraShotFromEventId(
        eventId.empty()
            ? FrontEndDirectorConfigs::GetCharacterConfig(hero->LastEventId()).CameraShotEventId
            : eventId,
        hero->PresetId);
}

std::string FrontEndDirector::SetCameraShotFromEventId(const std::string& eventId,
                                                       const std::string& presetId) {
    const auto* const director = Instance();
    const auto* const configs = director ? director->Configs() : nullptr;
    if (!configs) return {};
    const auto find = [](const auto& presets, const std::string& name) {
        // The lists may contain empty references, which are skipped. Presets are found by the name
        // of their asset.
        const auto found = std::ranges::find_if(
            presets, [&](const auto& preset) { return preset && preset->Name() == name; });
        return found == presets.end() ? nullptr : found->Get();
    };
    const auto* const preset = find(configs->CharacterPresets, presetId);
    if (!preset) {
        Error("Failed to get animation preset: " + presetId +
              ". Is it setup on the AnimationPreset object?");
        return {};
    }
    // The hero's preset translates the event into the name of a shot, so the same event can lead
    // to different shots for different heroes.
    const std::string shotId = preset->GetCameraShot(eventId);
    if (shotId.empty()) {
        Error("Failed to get camera shot for animation ID: " + eventId +
              " from preset: " + presetId);
        return {};
    }
    auto* const shot = find(configs->CameraShotPresets, shotId);
    if (!shot) {
        Error("Failed to load camera shot preset: " + shotId);
    } else if (director->_frontEndCamera) {
        director->_frontEndCamera->ChangeShot(*shot);
    }
    // The id is returned even if its preset or the camera is missing, so a result doesn't prove
    // that the camera has changed its shot.
    return shotId;
}

void FrontEndDirector::SnapCameraToShot() {
    auto* const director = Instance();
    if (!director || !director->_frontEndCamera) return;
    // Refreshes the box first; otherwise the camera would jump to where the heroes were at the
    // last update.
    director->Aim();
    director->_frontEndCamera->SnapToTarget();
}

std::string FrontEndDirector::GetActiveCameraShotName() {
    const auto* const director = Instance();
    const auto* const shot =
        director && director->_frontEndCamera ? director->_frontEndCamera->Shot() : nullptr;
    // Empty without a director or a camera, and before the first shot.
    return shot ? shot->Name() : std::string();
}

}  // namespace game
