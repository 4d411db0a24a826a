#pragma once

#include <memory>
#include <optional>
#include <string>

#include "simulation/model/MessageComponents.h"
#include "simulation/scripts/runtime/Listeners.h"

namespace simulation {

/// The questions that scripts can ask the client. Unless the client overrides them, all answers are
/// false.
class ITutorialQueryAdapter {
public:
    virtual ~ITutorialQueryAdapter() = default;
    virtual bool IsTutorialComplete(const std::string& /*name*/) const { return false; }
    virtual bool IsInGameState(const std::string& /*name*/) const { return false; }
    virtual bool IsScreenShowing(const std::string& /*name*/) const { return false; }
};

/// Informs scripts about the client's tutorials, state and screens. The client sends a
/// `CommandTutorialMessage` when an answer may have changed.
class TutorialService : public ListenersService<TutorialListenerComponent> {
public:
    void SendTutorialMessage(Frame& f, TutorialMessageType type) {
        Notify(f, {.MessageType = type});
    }
    const ITutorialQueryAdapter& Query() const { return *_query; }
    void SetQueryAdapter(std::unique_ptr<const ITutorialQueryAdapter> adapter) {
        _query = std::move(adapter);
    }

private:
    std::unique_ptr<const ITutorialQueryAdapter> _query = std::make_unique<ITutorialQueryAdapter>();
};

using TutorialListenerSystem = ListenersSystem<TutorialListenerComponent, TutorialService>;

/// Starts the scripts of the front end immediately, because there is no match to wait for.
class FESystem : public System {
public:
    void OnInit(Frame& f) override;
};

class IsInGameStateNode : public TrovValueNode {
public:
    std::string StateName;
    OBJECT_FIELDS(IsInGameStateNode, TrovValueNode, StateName)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

class IsTutorialCompleteNode : public TrovValueNode {
public:
    std::string TutorialName;
    OBJECT_FIELDS(IsTutorialCompleteNode, TrovValueNode, TutorialName)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

namespace TutorialScriptVariables {

/// Returns the ID of the tutorial that the script was started for, or nothing if there is none.
std::optional<std::string> TryGetTutorialID(const Frame& f, EntityRef scriptEntity);

}  // namespace TutorialScriptVariables

}  // namespace simulation
