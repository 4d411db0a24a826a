#pragma once

#include <deque>
#include <functional>
#include <list>
#include <map>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "base/Stopwatch.h"
#include "engine/assets/AssetHandle.h"
#include "game/flow/GameState.h"
#include "game/frontstage/FrontEndDirectorConfigs.h"
#include "ui/core/store/RootState.h"

namespace game {

class FrontEndStageLocator;

/// Places heroes on the stage behind the menus and controls the camera. Requests are queued, and
/// one hero is loaded at a time; the interface is notified of the progress. Heroes who have left
/// the stage stay in a small cache. A hero's address is also the name of the template. Main thread
/// only.
///
/// The static functions require the home state. In other states they do nothing or return an empty
/// result.
class FrontEndDirector final : public IGameStateComponent {
public:
    using CharacterCallback = std::function<void(FrontEndCharacterController*)>;

    /// Returns null outside the home state.
    static FrontEndDirector* Instance();

    struct CharacterRequest {
        std::string Address;
        int LocatorIndex = -1;  ///< −1 for the first free locator
        /// Called with the hero once he is visible, or with null if he can't be shown. Not called
        /// if the request is canceled by `UnstageCharacters` or `ConfirmLoadStagedCharacter`.
        CharacterCallback OnCharacterInitialized;
        /// Called before and after loading. If it returns false, the request is canceled.
        std::function<bool()> ConfirmLoadStagedCharacter;
        /// Called when the request starts, with the id that `SetHeroModelStatus` uses for it.
        std::function<void(int)> OnModelLoadRequestId;
    };
    /// Requests a hero, who replaces the one at the same locator.
    static void LoadAndStageCharacter(CharacterRequest request);
    /// Returns false if the locator was free.
    static bool UnstageCharacterAtLocator(int locatorIndex);
    static void RemoveCharacterFromStage(FrontEndCharacterController& hero);
    /// Removes all heroes and cancels all requests.
    static void UnstageCharacters();
    static std::vector<FrontEndCharacterController*> GetStagedCharacters();
    /// Returns null if the stage is empty.
    static FrontEndCharacterController* TryGetFirstCharacter();

    /// Adds a hero who isn't on the stage to the cache, which may evict another one.
    static void CacheCharacter(FrontEndCharacterController& hero);
    static void ClearCache();

    /// Sets the picture that the home screen shows in place of a hero; empty for none.
    static void SetFallbackCharacter(const std::string& fallback);

    // Camera shots. These functions return the shot's id, or an empty string if there is none.
    /// Selects the shot that the first hero's preset defines for the event. Without an event, uses
    /// the one that the hero is playing.
    static std::string SetCameraShotFromFirstCharacter(const std::string& eventId = {});
    static std::string SetCameraShotFromEventId(const std::string& eventId,
                                                const std::string& presetId);
    static void SnapCameraToShot();
    static std::string GetActiveCameraShotName();

    /// Returns null until the configs are loaded, or if that has failed.
    const FrontEndDirectorConfigs* Configs() const { return _configs.Result(); }
    /// Returns false if loading the configs has ended. Otherwise stores `wish`, which replaces an
    /// earlier one and is called when they are loaded, unless `UnstageCharacters` is called first.
    bool KeepUntilReady(std::function<void()> wish);
    std::string FallbackCharacter() const { return _fallbackCharacterSubject.Value(); }
    base::Observable<std::string> FallbackCharacterAsObservable() const {
        return _fallbackCharacterSubject.DebounceFrame();
    }
    std::vector<std::string> LoadedCharacterAddresses() const;
    /// Returns the heroes in the cache, the most recently removed first.
    std::vector<std::string> LruCharacterAddresses() const;

    /// Returns true while the configs are loading, but for 5 seconds at most.
    bool IsInitializing() const override;
    bool IsUnInitializing() const override { return false; }
    void Initialize(GameState& state) override;
    void UnInitialize(GameState& state) override;
    void Update(GameState& state, GameStateContext& context) override;

private:
    static constexpr int DEFAULT_MAX_CACHED_CHARACTERS = 4;
    using HeroRef = engine::Ref<FrontEndCharacterController>;
    struct Running {
        CharacterRequest Request;
        int Id, Epoch;
    };
    using RunningPtr = std::shared_ptr<const Running>;

    enum class Outcome { Staged, Failed, Unwanted, Superseded };

    void SetUp(const FrontEndDirectorConfigs& configs);
    /// Passes the positions of the heroes to the camera.
    void Aim();
    void HandleNext();
    void Start(CharacterRequest request);
    void LoadCharacter(const std::string& address, CharacterCallback completion);
    /// Returns false if the request is no longer the current one or the home state is being left.
    bool IsCurrent(const RunningPtr& running) const;
    void OnLoaded(const RunningPtr& running, FrontEndCharacterController* hero);
    void OnStaged(const RunningPtr& running, FrontEndCharacterController* hero);
    /// Ends a request. Must be called for each one that has started, whatever its outcome.
    void End(const RunningPtr& running, Outcome outcome,
             FrontEndCharacterController* hero = nullptr);
    void AddToLruAndEvict(FrontEndCharacterController& hero);
    void UnloadCharacter(FrontEndCharacterController& hero);

    engine::AssetHandle<FrontEndDirectorConfigs> _configs;
    bool _isLoadingConfigs = false;
    base::Stopwatch _waiting;              // since loading the configs began
    std::function<void()> _wish;           // called when the configs are loaded
    engine::Ref<engine::Node> _container;  // exists between `Initialize` and `UnInitialize`
    engine::Ref<FrontEndCameraController> _frontEndCamera;

    std::deque<CharacterRequest> _queuedCharacterLoads;
    RunningPtr _loadingCharacter;  // the current request
    int _stageEpoch = 0;           // incremented by `UnstageCharacters`
    int _requestId = 0;            // id of the next request

    std::map<std::string, HeroRef> _loadedCharacters;  // by address
    std::list<HeroRef> _lruCache;                      // most recently removed first
    const base::BehaviorSubject<std::string> _fallbackCharacterSubject;
};

}  // namespace game
