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

/// Plays scripts in the menus' simulation "FE", which it runs, and in that of the fight, "GP". What
/// their nodes ask of the client it gives to the `FEScriptNodes`. It sends each simulation one
/// command a frame. A component of a node that outlives all scenes; there is one. Main thread.
class FrontEndScriptingManager final : public engine::Component {
public:
    using Graph = simulation::AssetRef<simulation::TrovGraph>;
    /// Is given the script, once it runs.
    using Confirmed = std::function<void(const ScriptInstance& script)>;

    /// Null until `Init` has ended once.
    static FrontEndScriptingManager* Instance();
    /// Starts "FE" unless it runs.
    static base::Task<> Init();
    /// "FE" begins anew, without any scripts.
    void Restart();

    SimulationContent& Content() { return *_content; }
    bool IsRunning(const char* runner) const;

    /// Plays the graph, which learns the present screen first. The variable may be null. False
    /// without such a simulation.
    bool PlayScript(const Graph& graph, const char* runner, Confirmed confirmed,
                    simulation::AssetRef<simulation::VariableDef> variable = {},
                    const simulation::SerializedTrovVariable& value = {});
    /// Nothing if its simulation has ended.
    void StopScript(const ScriptInstance& script);
    void SendTutorialMessage(simulation::TutorialMessageType type);

    /// What of home can still be pressed; all for none. It holds until the script ends.
    void SetHomeExceptions(const ScriptInstance& script,
                           std::optional<std::vector<std::string>> names);

    // To the menus' simulation.
    void SetGlobalVariable(simulation::AssetRef<simulation::VariableDef> name,
                           const simulation::SerializedTrovVariable& value);
    void SendGameMessage(simulation::AssetRef<simulation::GameMessage> message,
                         std::vector<simulation::GameMessageArgument> arguments);

    /// To the simulation that is the session's, unless it has ended.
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
    std::map<std::string, std::vector<CommandPtr>> _queues;  ///< by their runners
    /// By their states. Null while the simulation is paused, and for those that ask for nothing.
    std::map<ScriptInstance, std::unique_ptr<FEScriptStateNode>> _nodes;
    std::map<uint32_t, std::pair<std::string, Confirmed>> _waiting;  ///< by their commands' ids
    uint32_t _lastCommandID = 0;
    std::optional<ScriptInstance> _holdsHome;  ///< the script that has disabled parts of home
    bool _isPaused = false;
    std::unique_ptr<FrontEndFeeds> _feeds;
    base::DisposableCollection _subs;
};

}  // namespace game
