#pragma once

#include <memory>

#include "game/fight/SimulationContent.h"
#include "game/flow/TrovBehaviour.h"
#include "simulation/session/Runners.h"
#include "simulation/setup/FightData.h"

/// Steps that start and end the simulation of a fight, which runs beside that of the menus.
namespace game {

class GameState;

using simulation::FIGHT_RUNNER, simulation::MENU_RUNNER;

/// Creates the config of a fight on the map with this path, including the settings that all fights
/// share.
std::shared_ptr<simulation::RuntimeConfig> CreateConfig(SimulationContent& content,
                                                        const std::string& map);
/// From now on, writes errors of the simulation to the program's log.
void InitLogStream();

/// Creates the config of an offline fight on the map with this path.
std::shared_ptr<simulation::RuntimeConfig> LocalConfigOf(const simulation::FightData& fight,
                                                         SimulationContent& content,
                                                         const std::string& map);
/// Starts an offline fight with both players.
std::shared_ptr<simulation::Session> StartLocally(
    const simulation::FightData& fight, const std::shared_ptr<SimulationContent>& content,
    std::shared_ptr<const simulation::RuntimeConfig> config);

/// Base class of the steps that start a fight. They fail if the fight can't start.
class Behaviour_InitLattixBase : public TrovAsyncBehaviour {
protected:
    /// `fight` may be null.
    Behaviour_InitLattixBase(std::string name, FightDataPtr fight)
        : TrovAsyncBehaviour(std::move(name)), _fight(std::move(fight)) {}

    std::string TelemetryFightID() const override { return _fight ? _fight->FightID : ""; }
    std::map<std::string, std::string> BuildTelemetryMetadata() const override;

    using PreloaderPtr = std::shared_ptr<LattixAssetsPreloader>;
    using ContentPtr = std::shared_ptr<SimulationContent>;

    /// Returns the map of the loaded arena. Throws if there is none.
    static std::string MapOfScene();
    static base::Task<> PreloadConfig(PreloaderPtr preloader, ContentPtr content,
                                      simulation::AssetGuid config);
    static base::Task<> PreloadPlayer(PreloaderPtr preloader, ContentPtr content,
                                      simulation::RuntimePlayer player);
    /// Loads the visual templates of all preloaded assets. They are released with the state.
    static base::Task<> LoadViews(PreloaderPtr preloader, GameState& state);

    const FightDataPtr _fight;
    const PreloaderPtr _preloader = std::make_shared<LattixAssetsPreloader>();
};

/// Starts an offline fight.
class Behaviour_InitLattixLocal : public Behaviour_InitLattixBase {
public:
    Behaviour_InitLattixLocal(FightDataPtr fight, bool isTraining);

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    static base::Task<> Start(FightDataPtr fight, bool isTraining, PreloaderPtr preloader,
                              GameState& state);

    const bool _isTraining;
};

class Behaviour_DeInitLattix : public TrovTimedBehaviour {
public:
    Behaviour_DeInitLattix() : TrovTimedBehaviour("Behaviour_DeInitLattix") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Pauses or resumes the simulation of the menus, if it is running.
class Behaviour_SetLattixFESimPaused : public TrovTimedBehaviour {
public:
    explicit Behaviour_SetLattixFESimPaused(bool paused)
        : TrovTimedBehaviour("Behaviour_SetLattixFESimPaused"), _paused(paused) {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    const bool _paused;
};

}  // namespace game
