#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Node.h"
#include "game/frontstage/FrontEndCharacterInteraction.h"

namespace fight {
class TimelineController;
}

namespace game {

class FrontEndCharacterController;

/// A place for one hero on a stage, and what touches do with whoever stands there.
class FrontEndStageLocator {
public:
    explicit FrontEndStageLocator(engine::Node& node) : _transform(node) {}

    /// Null once the stage is gone.
    engine::Node* Transform() const { return _transform.Get(); }
    bool IsOccupied() const;
    /// Null when nobody stands here.
    FrontEndCharacterController* Character() const;

    using StagedCallback = std::function<void(FrontEndCharacterController*)>;
    /// Calls back once the hero can be seen, with null if he can't be built. False, and no call, if
    /// somebody stands here.
    bool TryStageCharacter(FrontEndCharacterController& hero, StagedCallback callback);
    void UnstageCharacter();
    /// Whoever stands on another place comes here, if this one is free, and touches do the same.
    void TakeOver(FrontEndStageLocator& other);
    /// The node that a touch turns, with the hero as its child.
    engine::Node& GetOrCreateCharacterPivot();
    engine::Node* CharacterPivot() const { return _characterPivot.Get(); }

    /// One of each class at most.
    void AddInteraction(const std::string& type);
    void SetInteractions(const std::vector<std::string>& types);
    void ClearInteractions() { _interactions.clear(); }
    std::vector<std::string> Interactions() const;

private:
    struct Interaction {
        std::string Type;
        std::unique_ptr<FrontEndCharacterInteraction> Running;
    };

    const engine::Ref<engine::Node> _transform;
    engine::Ref<engine::Node> _characterPivot;
    std::vector<Interaction> _interactions;
};

/// A set in the menus with places for heroes. Whoever stands there when it is switched off goes
/// into the director's cache.
class FrontEndStage final : public engine::Component {
public:
    std::vector<engine::Ref<engine::Node>> LocatorNodes;
    OBJECT_FIELDS(FrontEndStage, Component, LocatorNodes)

    using LocatorList = std::vector<std::unique_ptr<FrontEndStageLocator>>;
    const LocatorList& Locators();
    /// All on another stage come to the same places on this one.
    void TakeOver(FrontEndStage& other);
    /// Ready to play the scripted sequences; null for a stage without any.
    fight::TimelineController* Timelines();

    void OnDisable() override;

private:
    LocatorList _locators;  // of `LocatorNodes`, in their order
    engine::Ref<fight::TimelineController> _timelines;
};

}  // namespace game
