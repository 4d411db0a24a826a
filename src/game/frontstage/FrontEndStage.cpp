/*
 * Keeps heroes at fixed places by parenting their nodes under a pivot that each locator creates on
 * first use. Occupancy isn't stored but read from the children of that pivot, so moving a hero's
 * node is what fills or frees a place. A stage builds its locators from its nodes on request,
 * takes over heroes from another stage by index, and hands its own to the director's cache when it
 * is disabled.
 */
#include "game/frontstage/FrontEndStage.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "engine/device/Log.h"
#include "fight/timelines/TimelineController.h"
#include "game/frontstage/FrontEndCharacterController.h"
#include "game/frontstage/FrontEndDirector.h"

namespace game {

using engine::Node;
using engine::Log::Information;

bool FrontEndStageLocator::IsOccupied() const {
    return _characterPivot && !_characterPivot->Children().empty();
}

FrontEndCharacterController* FrontEndStageLocator::Character() const {
    return IsOccupied()
               ? _characterPivot->Children().front()->GetComponent<FrontEndCharacterController>()
               : nullptr;
}

Node& FrontEndStageLocator::GetOrCreateCharacterPivot() {
    if (!_characterPivot) {
        _characterPivot = Node::Create(_transform->Name() + "_CharacterPivot", _transform.Get());
    }
    return *_characterPivot;
}

bool FrontEndStageLocator::TryStageCharacter(FrontEndCharacterController& hero,
                                             StagedCallback callback) {
    if (IsOccupied()) {
        engine::Log::Error(
            base::CompositeFormat("TryStageCharacter: IsOccupied ({0})", _transform->Name()));
        return false;
    }
    Information(base::CompositeFormat("TryStageCharacter: stage {0} at {1}", hero.Name(),
                                      _transform->Name()));
    Node& node = hero.SceneNode();
    node.SetParent(&GetOrCreateCharacterPivot(), false);
    node.SetLocalPosition({});
    node.SetLocalRotation({});
    // The hero is told last, when his node already hangs on the pivot with its local position and
    // rotation reset.
    hero.OnAddedToStage(std::move(callback));
    return true;
}

void FrontEndStageLocator::UnstageCharacter() {
    FrontEndCharacterController* const hero = Character();
    if (!hero) return;
    Information(base::CompositeFormat("TryUnstageCharacter: unstage {0} from {1}", hero->Name(),
                                      _transform->Name()));
    hero->SceneNode().SetParent(nullptr);
    hero->OnRemovedFromStage();
}

// The hero gets neither OnRemovedFromStage nor OnAddedToStage here, because he stays staged and
// just changes his parent. The interactions are created again from their types, since each one is
// made for a particular locator.
void FrontEndStageLocator::TakeOver(FrontEndStageLocator& other) {
    FrontEndCharacterController* const hero = other.Character();
    if (!hero || IsOccupied()) return;
    hero->SceneNode().SetParent(&GetOrCreateCharacterPivot(), false);
    SetInteractions(other.Interactions());
    other.ClearInteractions();
}

void FrontEndStageLocator::AddInteraction(const std::string& type) {
    if (std::ranges::find(_interactions, type, &Interaction::Type) != _interactions.end()) return;
    if (auto added = FrontEndCharacterInteraction::TryCreateInstance(type, *this)) {
        _interactions.push_back({type, std::move(added)});
    }
}

void FrontEndStageLocator::SetInteractions(const std::vector<std::string>& types) {
    ClearInteractions();
    for (const std::string& type : types) AddInteraction(type);
}

std::vector<std::string> FrontEndStageLocator::Interactions() const {
    std::vector<std::string> types;
    for (const Interaction& each : _interactions) types.push_back(each.Type);
    return types;
}

// Null nodes are skipped, so an index counts usable nodes: with nodes A, null, B, place 1 is B.
// Once the list has entries it is kept, and later changes to `LocatorNodes` have no effect.
const FrontEndStage::LocatorList& FrontEndStage::Locators() {
    if (_locators.empty()) {
        for (const auto& node : LocatorNodes) {
            if (node) _locators.push_back(std::make_unique<FrontEndStageLocator>(*node));
        }
    }
    return _locators;
}

void FrontEndStage::TakeOver(FrontEndStage& other) {
    const auto &places = Locators(), &from = other.Locators();
    // Places without a counterpart are left alone: with 3 here and 5 there, heroes at 3 and 4 stay
    // behind.
    for (size_t i = 0; i < std::min(places.size(), from.size()); ++i) places[i]->TakeOver(*from[i]);
}

fight::TimelineController* FrontEndStage::Timelines() {
    if (!_timelines) {
        _timelines = SceneNode().GetComponent<fight::TimelineController>();
        if (_timelines) _timelines->Init(nullptr);
    }
    return _timelines.Get();
}

void FrontEndStage::OnDisable() {
    for (const auto& locator : _locators) {
        locator->ClearInteractions();
        // Fetch the hero before unstaging, because Character() no longer finds him once his node
        // has left the pivot.
        FrontEndCharacterController* const hero = locator->Character();
        locator->UnstageCharacter();
        if (hero) FrontEndDirector::CacheCharacter(*hero);
    }
}

}  // namespace game
