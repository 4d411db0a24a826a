/*
 * Carries client requests into the menu and fight simulations as commands, and simulation events
 * back to client-side node handlers. Requests gather in one queue per runner id, and LateUpdate
 * sends what fits as a single compound command. In the other direction, the events subscribed to
 * in OnCreate run actions, maintain the handlers in _nodes and answer the callbacks in _waiting.
 * This state belongs to sessions, so Forget removes a session's share when it is destroyed. Init
 * has to come first, because it provides the instance and the content that Start and Send depend
 * on.
 */
#include "game/tutorials/FrontEndScriptingManager.h"

#include "engine/core/CreateKept.h"
#include "engine/device/Log.h"
#include "game/tutorials/FrontEndFeeds.h"
#include "simulation/model/Events.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/frontend/FrontEndEvents.h"
#include "simulation/setup/RuntimeConfig.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace game {

using simulation::FIGHT_RUNNER;
using simulation::MENU_RUNNER;
using simulation::Runners;
using simulation::Session;

namespace {

engine::Ref<FrontEndScriptingManager> instance;

}  // namespace

FrontEndScriptingManager* FrontEndScriptingManager::Instance() { return instance.Get(); }

// May be called repeatedly: each call loads and stores the content, but the component is created
// once and "FE" is started only if no such runner exists.
base::Task<> FrontEndScriptingManager::Init() {
    const auto content = co_await SimulationContent::Load();
    if (!instance) {
        engine::CreateKept<FrontEndScriptingManager>("FrontEndScriptingManager");
    }
    // Relies on OnCreate having set the instance during the creation above.
    instance->_content = content;
    if (!Runners::Instance().Find(MENU_RUNNER)) instance->Start();
}

void FrontEndScriptingManager::Start() {
    simulation::SessionArguments arguments = SimulationContent::ArgumentsFor(_content, MENU_RUNNER);
    const auto config = std::make_shared<simulation::RuntimeConfig>();
    config->PlayerCount = 1;
    config->SimulationConfig = simulation::AssetRef<simulation::SimulationConfigBase>(
        _content->Assets.IdOf("Lattix/DB/Configs/FESimulationConfig"));
    arguments.RuntimeConfig = config;
    Runners::Instance().Start(std::move(arguments));
    // The feeds are made anew for each menu session, because Forget drops them when that session
    // is destroyed.
    _feeds = std::make_unique<FrontEndFeeds>(*this);
}

void FrontEndScriptingManager::Restart() {
    Runners::Instance().Shutdown(MENU_RUNNER);
    Start();
}

void FrontEndScriptingManager::OnCreate() {
    instance = this;
    auto& runners = Runners::Instance();
    using namespace simulation;
    _subs.Add(runners.OnEvent<EventFrontEndNodeExecute>([](const auto& event, Session& session) {
        ExecuteFEAction(*event.Node, {&session, event.ScriptEntity});
    }));
    // The handler may be null if the node has none. The entry is stored even so, because the
    // update event below ignores states it can't find.
    _subs.Add(runners.OnEvent<EventFrontEndNodeBegin>([this](const auto& event, Session& session) {
        const ScriptInstance state{&session, event.StateEntity};
        _nodes[state] = MakeFEStateNode(*event.Node, state);
    }));
    _subs.Add(runners.OnEvent<EventFrontEndNodeUpdate>([this](const auto& event, Session& session) {
        const auto found = _nodes.find({&session, event.StateEntity});
        if (found == _nodes.end()) return;
        // An empty entry is filled again here, which is how a handler dropped by a pause comes
        // back once the simulation runs on.
        if (!found->second) found->second = MakeFEStateNode(*event.Node, found->first);
        if (found->second) found->second->Update();
    }));
    _subs.Add(
        runners.OnEvent<EventFrontEndNodeCleanup>([this](const auto& event, Session& session) {
            _nodes.erase({&session, event.StateEntity});
        }));
    _subs.Add(runners.OnEvent<EventCommandPlayScriptConfirmed>(
        [this](const auto& event, Session& session) {
            // Taking the entry out before calling it means that a callback runs at most once and
            // may itself call PlayScript.
            const auto waiting = _waiting.extract(event.CommandID);
            if (waiting) waiting.mapped().second({&session, event.ScriptEntity});
        }));
    _subs.Add(runners.GameDestroyed().Subscribe(
        [this](const Runners::Ended& ended) { Forget(*ended.Of); }));
}

// Subscriptions go first, so that the shutdown at the end no longer reaches Forget. Handlers are
// destroyed before the session that their keys point to.
void FrontEndScriptingManager::OnDestroy() {
    _subs.Clear();
    _feeds.reset();
    _nodes.clear();
    Runners::Instance().Shutdown(MENU_RUNNER);
}

void FrontEndScriptingManager::SetHomeExceptions(const ScriptInstance& script,
                                                 std::optional<std::vector<std::string>> names) {
    // Only the latest script is remembered as holder, so the home screen is freed when that one
    // ends, not when an earlier one does.
    _holdsHome = names ? std::optional(script) : std::nullopt;
    ui::GameUIManager::Instance().Store.Dispatch(ui::SetHomeDisabledExceptions(std::move(names)));
}

void FrontEndScriptingManager::FreeHome() {
    if (_holdsHome) SetHomeExceptions(*_holdsHome, std::nullopt);
}

// Nodes and the home screen are matched by session pointer, queues and waiting callbacks by runner
// id. Callbacks of scripts that weren't confirmed by then are discarded without being called.
void FrontEndScriptingManager::Forget(const Session& session) {
    if (_holdsHome && _holdsHome->Session == &session) FreeHome();
    std::erase_if(_nodes, [&](const auto& node) { return node.first.Session == &session; });
    std::erase_if(_waiting, [&](const auto& each) { return each.second.first == session.Id(); });
    _queues.erase(session.Id());
    if (session.Id() == MENU_RUNNER) _feeds.reset();
}

bool FrontEndScriptingManager::IsRunning(const char* runner) const {
    const auto session = Runners::Instance().Find(runner);
    return session && session->IsStarted();
}

// True means that the command was queued, not that the script runs; `confirmed` is called later,
// when the event with the same CommandID arrives.
bool FrontEndScriptingManager::PlayScript(const Graph& graph, const char* runner,
                                          Confirmed confirmed,
                                          simulation::AssetRef<simulation::VariableDef> variable,
                                          const simulation::SerializedTrovVariable& value) {
    const auto session = Runners::Instance().Find(runner);
    if (!session || !session->IsStarted()) return false;
    const auto command = std::make_shared<simulation::CommandPlayScript>();
    command->TargetEntity =
        session->PredictedFrame()->SingletonEntity<simulation::WorldComponent>();
    command->Script = graph;
    command->CommandID = ++_lastCommandID;
    command->VariableName = variable;
    command->VariableValue = value;
    _waiting[command->CommandID] = {runner, std::move(confirmed)};
    Queue(*session, command);
    // The screen message is queued behind the play command, so the new script is started before
    // the message about the current screen is handled.
    if (_feeds) Queue(*session, _feeds->PresentScreen());
    return true;
}

void FrontEndScriptingManager::StopScript(const ScriptInstance& script) {
    const auto command = std::make_shared<simulation::CommandStopScript>();
    command->ScriptEntity = script.Entity;
    command->CommandID = ++_lastCommandID;
    Queue(*script.Session, command);
}

void FrontEndScriptingManager::SendTutorialMessage(simulation::TutorialMessageType type) {
    const auto command = std::make_shared<simulation::CommandTutorialMessage>();
    command->MessageType = type;
    // Queued even when "FE" isn't running; Send then discards it.
    _queues[MENU_RUNNER].push_back(command);
}

void FrontEndScriptingManager::SetGlobalVariable(simulation::AssetRef<simulation::VariableDef> name,
                                                 const simulation::SerializedTrovVariable& value) {
    const auto command = std::make_shared<simulation::CommandTutorialSetVariable>();
    command->Name = name;
    command->Value = value;
    // Remove earlier values, because only the last one counts.
    auto& queue = _queues[MENU_RUNNER];
    // The new value also moves to the end of the queue. With A=1 and a message waiting, setting
    // A=2 leaves the message first and A=2 second.
    std::erase_if(queue, [&](const CommandPtr& earlier) {
        const auto* const set =
            dynamic_cast<const simulation::CommandTutorialSetVariable*>(earlier.get());
        return set && set->Name == name;
    });
    queue.push_back(command);
}

void FrontEndScriptingManager::SendGameMessage(
    simulation::AssetRef<simulation::GameMessage> message,
    std::vector<simulation::GameMessageArgument> arguments) {
    const auto command = std::make_shared<simulation::CommandGameMessage>();
    command->GameMessageType = message;
    command->Args = std::move(arguments);
    _queues[MENU_RUNNER].push_back(command);
}

void FrontEndScriptingManager::Queue(const Session& session, CommandPtr command) {
    // The id alone isn't enough, because after Restart the same id names another session, which
    // must not get commands meant for the former one.
    if (Runners::Instance().Find(session.Id()).get() == &session) {
        _queues[session.Id()].push_back(std::move(command));
    }
}

void FrontEndScriptingManager::Update() {
    const auto* const frame = _holdsHome ? _holdsHome->Session->PredictedFrame() : nullptr;
    // A script entity without its ScriptComponent has ended, so its hold on the home screen is
    // released. Without a predicted frame nothing can be told, and the hold stays.
    if (frame && !frame->TryGet<simulation::ScriptComponent>(_holdsHome->Entity)) FreeHome();
    const auto menus = Runners::Instance().Find(MENU_RUNNER);
    const bool wasPaused = std::exchange(_isPaused, menus && menus->IsUpdateDisabled);
    // Continues only in the frame in which the menus change from running to paused, so each
    // handler is asked to pause once per pause.
    if (wasPaused || !_isPaused) return;
    for (auto& [state, node] : _nodes) {
        // A handler that returns false from Pause is destroyed, but its entry stays for the update
        // event to refill.
        if (node && state.Session == menus.get() && !node->Pause()) node.reset();
    }
}

void FrontEndScriptingManager::LateUpdate() {
    for (const char* const runner : {MENU_RUNNER, FIGHT_RUNNER}) {
        const auto queue = _queues.find(runner);
        if (queue != _queues.end() && !queue->second.empty()) Send(runner, queue->second);
    }
}

void FrontEndScriptingManager::Send(const char* runner, std::vector<CommandPtr>& queue) {
    constexpr size_t maxBytes = 8192, maxCount = 255;
    const auto session = Runners::Instance().Find(runner);
    // Without a session the commands have no receiver and are dropped, whereas a paused session or
    // one without a frame keeps them for later.
    if (!session) return queue.clear();
    if (session->IsUpdateDisabled || !session->PredictedFrame()) return;
    const auto compound = std::make_shared<simulation::CompoundCommand>();
    size_t bytes = 0, taken = 0;
    for (; taken < queue.size() && compound->Commands.size() < maxCount; ++taken) {
        const size_t size = _content->Rules.Commands().Write(*queue[taken]).size();
        // A command above the limit could never be sent and would block those behind it. It still
        // counts as taken, so it leaves the queue.
        if (size > maxBytes) {
            engine::Log::Warning("[FrontEndScripting] Dropping oversized command " +
                                 std::string(queue[taken]->Class().Name));
            continue;
        }
        // The rest waits for a later frame, in order. With sizes of 5000, 3000 and 400 bytes, the
        // first two make 8000 and are sent; the third would make 8400, above 8192.
        if (bytes + size > maxBytes) break;
        bytes += size;
        compound->Commands.push_back(queue[taken]);
    }
    queue.erase(queue.begin(), queue.begin() + static_cast<std::ptrdiff_t>(taken));
    if (!compound->Commands.empty()) session->SendCommand(compound);
}

}  // namespace game
