#pragma once

#include <memory>
#include <optional>
#include <string>

#include "simulation/model/MessageComponents.h"
#include "simulation/scripts/runtime/Listeners.h"

namespace simulation {

/// What scripts may ask the client. Without the client's own answers, everything is false.
class ITutorialQueryAdapter {
public:
    virtual ~ITutorialQueryAdapter() = default;
    virtual bool IsTutorialComplete(const std::string& /*name*/) const { return false; }
    virtual bool IsInGameState(const std::string& /*name*/) const { return false; }
    virtual bool IsScreenShowing(const std::string& /*name*/) const { return false; }
};

/// Lets scripts know how far the client is with its tutorials, states and screens. The client says
/// with a `CommandTutorialMessage` when an answer may have changed.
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

/// The front end has no match that would begin: its scripts start at once.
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

/// The id of the tutorial that the script was started for; none if there is none.
std::optional<std::string> TryGetTutorialID(const Frame& f, EntityRef scriptEntity);

}  // namespace TutorialScriptVariables

}  // namespace simulation
