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

/// A place for one hero on a stage, with the touch interactions for that hero.
class FrontEndStageLocator {
public:
    explicit FrontEndStageLocator(engine::Node& node) : _transform(node) {}

    /// Returns null once the stage has been destroyed.
    engine::Node* Transform() const { return _transform.Get(); }
    bool IsOccupied() const;
    /// Returns null if the locator is free.
    FrontEndCharacterController* Character() const;

    using StagedCallback = std::function<void(FrontEndCharacterController*)>;
    /// Places a hero here. `callback` is called once the hero is visible, or with null if he can't
    /// be created. If the locator is occupied, returns false and doesn't call `callback`.
    bool TryStageCharacter(FrontEndCharacterController& hero, StagedCallback callback);
    void UnstageCharacter();
    /// Moves the hero and the interactions of another locator here, if this one is free.
    void TakeOver(FrontEndStageLocator& other);
    /// Returns the parent node of the hero, which interactions can rotate.
    engine::Node& GetOrCreateCharacterPivot();
    engine::Node* CharacterPivot() const { return _characterPivot.Get(); }

    /// Adds an interaction, unless there is already one of that class.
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

/// A stage in the menus with places for heroes. When it is disabled, its heroes move to the
/// director's cache.
class FrontEndStage final : public engine::Component {
public:
    std::vector<engine::Ref<engine::Node>> LocatorNodes;
    OBJECT_FIELDS(FrontEndStage, Component, LocatorNodes)

    using LocatorList = std::vector<std::unique_ptr<FrontEndStageLocator>>;
    const LocatorList& Locators();
    /// Moves the heroes of another stage to the same places on this one.
    void TakeOver(FrontEndStage& other);
    /// Returns the initialized controller of the scripted sequences, or null if the stage has none.
    fight::TimelineController* Timelines();

    void OnDisable() override;

private:
    LocatorList _locators;  // in the order of `LocatorNodes`
    engine::Ref<fight::TimelineController> _timelines;
};

}  // namespace game
