#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/DisposableCollection.h"
#include "engine/assets/AssetHandle.h"
#include "engine/assets/ReadAsset.h"
#include "game/flow/GameState.h"
#include "game/frontstage/FrontEndStage.h"

namespace fight {
class TimelineController;
}

namespace game {

/// Manages the stages behind the menus: the default stage of the home scene, stages that are loaded
/// temporarily, and an empty dummy stage for the time until another one is available. Stages are
/// identified by their name, their address, or the file name in the address. Main thread only.
class FrontEndStageManager final : public IGameStateComponent {
public:
    /// Returns null outside the home state.
    static FrontEndStageManager* Instance();

    /// Registers the stage of the home scene without switching to it.
    void RegisterDefaultStage(FrontEndStage& stage);
    /// Loads a stage, unless it is already loaded. `completion` is called when the load has ended,
    /// even if it has failed.
    void LoadStage(const std::string& address, std::function<void()> completion = {});
    /// Switches to the stage once it is loaded, unless the default stage has been selected in the
    /// meantime.
    void LoadAndSwitchToStage(const std::string& address, std::function<void()> completion = {});
    /// Switches to a stage. If it is still loading, it is shown once it is loaded, unless another
    /// one is selected first.
    void SwitchStage(const std::string& nameOrAddress);
    void SwitchToDefaultStage() { SwitchStage(_defaultStageName); }
    /// Unloads a stage. If it is the current one, the default stage is shown. The default stage
    /// itself can't be unloaded.
    void UnloadStage(const std::string& nameOrAddress);
    void UnloadGachaStages();

    FrontEndStage& CurrentStage();
    /// Returns a place on the current stage; −1 stands for the first free one. Logs an error and
    /// returns null if there is no such place.
    FrontEndStageLocator* TryGetLocator(int index);
    /// Returns null if the hero isn't on the current stage.
    FrontEndStageLocator* TryGetLocatorForCharacter(const FrontEndCharacterController& hero);
    std::vector<FrontEndCharacterController*> GetStagedCharacters();

    /// Plays a scripted sequence of the current stage. `completion` is called when it has stopped,
    /// or at once if it can't be played.
    void PlayTimeline(const std::string& event, std::function<void()> completion = {});
    void StopTimeline(const std::string& event);

    bool IsInitializing() const override { return false; }
    bool IsUnInitializing() const override { return false; }
    void Initialize(GameState& state) override;
    void UnInitialize(GameState& state) override;
    void Update(GameState& state, GameStateContext& context) override {}

private:
    struct LoadedStage {
        std::string Address;  ///< empty for the default stage
        engine::AssetHandle<engine::NodeAsset> LoadHandle;
        engine::Ref<FrontEndStage> Stage;
        std::vector<std::function<void()>> Waiting;  ///< callbacks for the end of the load

        std::string Name() const { return Stage ? Stage->Name() : std::string(); }
        bool Matches(std::string_view nameOrAddress) const;
        /// Returns false for the default stage, which can't be unloaded.
        bool Unload();
    };
    using StagePtr = std::shared_ptr<LoadedStage>;

    StagePtr Find(std::string_view nameOrAddress) const;
    void TakeIn(LoadedStage& loaded, engine::NodeAsset* asset);
    fight::TimelineController* Timelines(const char* operation);

    std::vector<StagePtr> _loadedStages;
    StagePtr _currentLoadedStage;  // may still be loading
    std::string _defaultStageName;
    engine::Ref<FrontEndStage> _dummyStage;
    base::Subscription _screenStateSubscription;
    bool _isInitialized = false;
};

}  // namespace game
