#pragma once

#include <map>
#include <memory>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Task.h"
#include "engine/core/Component.h"
#include "game/fight/SimulationContent.h"
#include "game/tutorials/FEScriptNodes.h"
#include "simulation/scripts/commands/ScriptCommands.h"
#include "simulation/session/Runners.h"

namespace game {

class FrontEndFeeds;

/// Runs the simulation of the menus, "FE", and plays scripts in it and in the simulation of the
/// fight, "GP". Nodes that involve the client are passed on to the `FEScriptNodes`. Commands are
/// combined, so that each simulation gets one per frame. There is one instance, whose node outlives
/// all scenes. Main thread only.
class FrontEndScriptingManager final : public engine::Component {
public:
    using Graph = simulation::AssetRef<simulation::TrovGraph>;
    /// Called when the script is running.
    using Confirmed = std::function<void(const ScriptInstance& script)>;

    /// Returns null until `Init` has completed for the first time.
    static FrontEndScriptingManager* Instance();
    /// Starts "FE" if it isn't running.
    static base::Task<> Init();
    /// Restarts "FE" without any scripts.
    void Restart();

    SimulationContent& Content() { return *_content; }
    bool IsRunning(const char* runner) const;

    /// Plays a graph after informing it about the current screen. `variable` may be null. Returns
    /// false if the simulation isn't running.
    bool PlayScript(const Graph& graph, const char* runner, Confirmed confirmed,
                    simulation::AssetRef<simulation::VariableDef> variable = {},
                    const simulation::SerializedTrovVariable& value = {});
    /// Does nothing if the script's simulation has ended.
    void StopScript(const ScriptInstance& script);
    void SendTutorialMessage(simulation::TutorialMessageType type);

    /// Disables all elements of the home screen except the named ones, until the script ends.
    /// `nullopt` enables all again.
    void SetHomeExceptions(const ScriptInstance& script,
                           std::optional<std::vector<std::string>> names);

    // These are sent to the simulation of the menus.
    void SetGlobalVariable(simulation::AssetRef<simulation::VariableDef> name,
                           const simulation::SerializedTrovVariable& value);
    void SendGameMessage(simulation::AssetRef<simulation::GameMessage> message,
                         std::vector<simulation::GameMessageArgument> arguments);

    /// Queues a command for a simulation. Does nothing if the session has ended.
    void Queue(const simulation::Session& session, std::shared_ptr<simulation::Command> command);

    void OnCreate() override;
    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    using CommandPtr = std::shared_ptr<simulation::Command>;
    void Start();
    void Forget(const simulation::Session& session);
    void Send(const char* runner, std::vector<CommandPtr>& queue);
    void FreeHome();

    std::shared_ptr<SimulationContent> _content;
    std::map<std::string, std::vector<CommandPtr>> _queues;  ///< by runner id
    /// By state. Null while the simulation is paused, and for nodes without a handler.
    std::map<ScriptInstance, std::unique_ptr<FEScriptStateNode>> _nodes;
    std::map<uint32_t, std::pair<std::string, Confirmed>> _waiting;  ///< by command id
    uint32_t _lastCommandID = 0;
    /// The script that has disabled parts of the home screen.
    std::optional<ScriptInstance> _holdsHome;
    bool _isPaused = false;
    std::unique_ptr<FrontEndFeeds> _feeds;
    base::DisposableCollection _subs;
};

}  // namespace game
