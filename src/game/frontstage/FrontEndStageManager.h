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

/// Knows all stages that the menus can show, and which one they do: that of the home scene, those
/// that are loaded for a while, and an empty one where there is no other. Stages are found by their
/// names, or by their addresses with or without the folder. Main thread.
class FrontEndStageManager final : public IGameStateComponent {
public:
    /// Null outside of the home state.
    static FrontEndStageManager* Instance();

    /// For as long as its scene lives; it isn't shown by that.
    void RegisterDefaultStage(FrontEndStage& stage);
    /// Unless it is there. Calls back in the end, whether that has worked or not, but not once it
    /// is unloaded.
    void LoadStage(const std::string& address, std::function<void()> completion = {});
    /// It takes its place once it is there, unless the default stage has been chosen meanwhile.
    void LoadAndSwitchToStage(const std::string& address, std::function<void()> completion = {});
    /// One that still loads is shown once it is there, unless another one is chosen before.
    void SwitchStage(const std::string& nameOrAddress);
    void SwitchToDefaultStage() { SwitchStage(_defaultStageName); }
    /// In place of the present one comes the default stage, which itself stays.
    void UnloadStage(const std::string& nameOrAddress);
    void UnloadGachaStages();

    FrontEndStage& CurrentStage();
    /// −1 is the first one that is free. Null, after an error in the log, where there is none.
    FrontEndStageLocator* TryGetLocator(int index);
    /// Null for a hero who isn't on the present stage.
    FrontEndStageLocator* TryGetLocatorForCharacter(const FrontEndCharacterController& hero);
    std::vector<FrontEndCharacterController*> GetStagedCharacters();

    /// A scripted sequence of the present stage. Calls back when it has stopped, or can't be
    /// played.
    void PlayTimeline(const std::string& event, std::function<void()> completion = {});
    void StopTimeline(const std::string& event);

    bool IsInitializing() const override { return false; }
    bool IsUnInitializing() const override { return false; }
    void Initialize(GameState& state) override;
    void UnInitialize(GameState& state) override;
    void Update(GameState& state, GameStateContext& context) override {}

private:
    struct LoadedStage {
        std::string Address;  ///< none: the default stage
        engine::AssetHandle<engine::NodeAsset> LoadHandle;
        engine::Ref<FrontEndStage> Stage;
        std::vector<std::function<void()>> Waiting;  ///< for it to be loaded

        std::string Name() const { return Stage ? Stage->Name() : std::string(); }
        bool Matches(std::string_view nameOrAddress) const;
        /// False for the default stage.
        bool Unload();
    };
    using StagePtr = std::shared_ptr<LoadedStage>;

    StagePtr Find(std::string_view nameOrAddress) const;
    void TakeIn(LoadedStage& loaded, engine::NodeAsset* asset);
    fight::TimelineController* Timelines(const char* operation);

    std::vector<StagePtr> _loadedStages;
    StagePtr _currentLoadedStage;  // may still load
    std::string _defaultStageName;
    engine::Ref<FrontEndStage> _dummyStage;
    base::Subscription _screenStateSubscription;
    bool _isInitialized = false;
};

}  // namespace game
