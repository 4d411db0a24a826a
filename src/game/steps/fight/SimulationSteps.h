#pragma once

#include <memory>

#include "game/fight/SimulationContent.h"
#include "game/flow/TrovBehaviour.h"
#include "simulation/session/Runners.h"
#include "simulation/setup/FightData.h"

/// Start and end a fight's simulation, which runs beside that of the menus.
namespace game {

class GameState;

using simulation::FIGHT_RUNNER, simulation::MENU_RUNNER;

/// For a fight on the map of that path, with the tuning of all fights.
std::shared_ptr<simulation::RuntimeConfig> CreateConfig(SimulationContent& content,
                                                        const std::string& map);
/// What the simulation has to say from now on goes to the program's log, if it is an error.
void InitLogStream();

/// What a fight on this device alone is simulated with, on the map of that path.
std::shared_ptr<simulation::RuntimeConfig> LocalConfigOf(const simulation::FightData& fight,
                                                         SimulationContent& content,
                                                         const std::string& map);
/// Starts it, with both players.
std::shared_ptr<simulation::Session> StartLocally(
    const simulation::FightData& fight, const std::shared_ptr<SimulationContent>& content,
    std::shared_ptr<const simulation::RuntimeConfig> config);

/// What the ways to start a fight have in common. The step fails when the fight can't start.
class Behaviour_InitLattixBase : public TrovAsyncBehaviour {
protected:
    /// `fight` may be null.
    Behaviour_InitLattixBase(std::string name, FightDataPtr fight)
        : TrovAsyncBehaviour(std::move(name)), _fight(std::move(fight)) {}

    std::string TelemetryFightID() const override { return _fight ? _fight->FightID : ""; }
    std::map<std::string, std::string> BuildTelemetryMetadata() const override;

    using PreloaderPtr = std::shared_ptr<LattixAssetsPreloader>;
    using ContentPtr = std::shared_ptr<SimulationContent>;

    /// The map of the arena that is loaded; an error if there is none.
    static std::string MapOfScene();
    static base::Task<> PreloadConfig(PreloaderPtr preloader, ContentPtr content,
                                      simulation::AssetGuid config);
    static base::Task<> PreloadPlayer(PreloaderPtr preloader, ContentPtr content,
                                      simulation::RuntimePlayer player);
    /// Loads what shows all that has been preloaded, for as long as the state lasts.
    static base::Task<> LoadViews(PreloaderPtr preloader, GameState& state);

    const FightDataPtr _fight;
    const PreloaderPtr _preloader = std::make_shared<LattixAssetsPreloader>();
};

/// A fight on this device alone.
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

/// Lets no time pass in the menus' simulation, if there is one, or lets it go on.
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
