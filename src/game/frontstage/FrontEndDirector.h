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

/// Puts heroes on the stage behind the menus and films them. It loads and builds one hero at a
/// time, in the order in which they are asked for, tells the interface how far each is, and keeps a
/// few who have left the stage. A hero's address is also the name of his template. Main thread.
///
/// The static operations need the home state: elsewhere they do nothing, or have nothing.
class FrontEndDirector final : public IGameStateComponent {
public:
    using CharacterCallback = std::function<void(FrontEndCharacterController*)>;

    /// Null outside of the home state.
    static FrontEndDirector* Instance();

    struct CharacterRequest {
        std::string Address;
        int LocatorIndex = -1;  ///< −1: the first free place
        /// Called once the character stands there, or with null if he can't. Never called when all
        /// have been sent away meanwhile, or he isn't wanted any more.
        CharacterCallback OnCharacterInitialized;
        /// Asked when he has been loaded: whether he is still wanted.
        std::function<bool()> ConfirmLoadStagedCharacter;
        /// With the number by which `HeroModelStatus` tells of this request, when it begins.
        std::function<void(int)> OnModelLoadRequestId;
    };
    /// Puts a character on the stage, in place of whoever stands there.
    static void LoadAndStageCharacter(CharacterRequest request);
    /// False when nobody stood there.
    static bool UnstageCharacterAtLocator(int locatorIndex);
    static void RemoveCharacterFromStage(FrontEndCharacterController& hero);
    /// Sends all away, those too who are still on their way.
    static void UnstageCharacters();
    static std::vector<FrontEndCharacterController*> GetStagedCharacters();
    /// Null for an empty stage.
    static FrontEndCharacterController* TryGetFirstCharacter();

    /// Keeps a loaded hero who isn't on the stage, for as long as there is room.
    static void CacheCharacter(FrontEndCharacterController& hero);
    static void ClearCache();

    /// The picture that the home screen shows in place of a hero; empty for none.
    static void SetFallbackCharacter(const std::string& fallback);

    // Camera shots. These give the shot's id, empty when there is none.
    /// The one that the first hero's preset has for the event; without one, for his own last event.
    static std::string SetCameraShotFromFirstCharacter(const std::string& eventId = {});
    static std::string SetCameraShotFromEventId(const std::string& eventId,
                                                const std::string& presetId);
    static void SnapCameraToShot();
    static std::string GetActiveCameraShotName();

    /// Null while, or if, it can't be loaded.
    const FrontEndDirectorConfigs* Configs() const { return _configs.Result(); }
    /// False unless they are still loaded: then `wish` follows, in place of an earlier one, unless
    /// all are sent away meanwhile.
    bool KeepUntilReady(std::function<void()> wish);
    std::string FallbackCharacter() const { return _fallbackCharacterSubject.Value(); }
    base::Observable<std::string> FallbackCharacterAsObservable() const {
        return _fallbackCharacterSubject.DebounceFrame();
    }
    std::vector<std::string> LoadedCharacterAddresses() const;
    /// The characters who aren't on the stage, the last one who left it first.
    std::vector<std::string> LruCharacterAddresses() const;

    /// While it loads what it films with, but not for too long.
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
    /// Tells the camera where the heroes are.
    void Aim();
    void HandleNext();
    void Start(CharacterRequest request);
    void LoadCharacter(const std::string& address, CharacterCallback completion);
    /// False once home is being left.
    bool IsCurrent(const RunningPtr& running) const;
    void OnLoaded(const RunningPtr& running, FrontEndCharacterController* hero);
    void OnStaged(const RunningPtr& running, FrontEndCharacterController* hero);
    /// Of every request that has begun, whatever happened.
    void End(const RunningPtr& running, Outcome outcome,
             FrontEndCharacterController* hero = nullptr);
    void AddToLruAndEvict(FrontEndCharacterController& hero);
    void UnloadCharacter(FrontEndCharacterController& hero);

    engine::AssetHandle<FrontEndDirectorConfigs> _configs;
    bool _isLoadingConfigs = false;
    base::Stopwatch _waiting;              // for them
    std::function<void()> _wish;           // that waits for them
    engine::Ref<engine::Node> _container;  // from `Initialize` to `UnInitialize`
    engine::Ref<FrontEndCameraController> _frontEndCamera;

    std::deque<CharacterRequest> _queuedCharacterLoads;
    RunningPtr _loadingCharacter;  // one at most
    int _stageEpoch = 0;           // counts how often all have been sent away
    int _requestId = 0;            // the next one's

    std::map<std::string, HeroRef> _loadedCharacters;  // by address
    std::list<HeroRef> _lruCache;                      // the last one who left the stage first
    const base::BehaviorSubject<std::string> _fallbackCharacterSubject;
};

}  // namespace game
