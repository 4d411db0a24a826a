/*
 * Reduces the set and stacked priorities to one order of four layers. Each change ends in
 * `Refresh`, which works out the whole order from the top of each stack and hands it to the
 * renderer's static layer mask.
 */
#include "fight/visuals/RenderingPriorityManager.h"

namespace fight {

RenderingPriorityManager::~RenderingPriorityManager() {
    // The layer mask outlives this object, so the emptied stacks have to be applied once more.
    _teams = {};
    _fighters = {};
    Refresh();
}

void RenderingPriorityManager::SetTeamPriority(PlayerSide side) {
    _teams.Base = side;
    Refresh();
}

void RenderingPriorityManager::SetFighterPriority(PlayerSide side, FighterPriority priority) {
    FightersOf(side).Base = priority;
    Refresh();
}

int RenderingPriorityManager::StackTeamPriority(PlayerSide side) {
    _teams.Entries.push_back({side, _nextPriorityHandle});
    Refresh();
    // Teams and fighters of both sides share this counter, so a handle fits one stack only and
    // can't pop an entry from another.
    return _nextPriorityHandle++;
}

int RenderingPriorityManager::StackFighterPriority(PlayerSide side, FighterPriority priority) {
    FightersOf(side).Entries.push_back({priority, _nextPriorityHandle});
    Refresh();
    return _nextPriorityHandle++;
}

bool RenderingPriorityManager::PopTeamPriority(int handle) {
    if (!_teams.Pop(handle)) return false;
    Refresh();
    return true;
}

bool RenderingPriorityManager::PopFighterPriority(PlayerSide side, int handle) {
    if (!FightersOf(side).Pop(handle)) return false;
    Refresh();
    return true;
}

void RenderingPriorityManager::Refresh() const {
    using enum render::MxRenderingLayerIndex;
    using Layers = std::array<render::MxRenderingLayerIndex, 2>;  // the lower one first
    // Takes a side's primary layer first and swaps the two if the primary fighter has priority,
    // since the later layer is drawn on top.
    const auto order = [this](PlayerSide side, Layers layers) {
        const bool isPrimary =
            _fighters[static_cast<size_t>(side)].Top() == FighterPriority::Primary;
        return isPrimary ? Layers{layers[1], layers[0]} : layers;
    };
    const Layers left = order(PlayerSide::Left, {LeftPrimary, LeftSecondary});
    const Layers right = order(PlayerSide::Right, {RightPrimary, RightSecondary});
    const auto& [below, above] =
        _teams.Top() == PlayerSide::Right ? std::pair(left, right) : std::pair(right, left);
    // With the left team and both primary fighters on top, the order is RightSecondary,
    // RightPrimary, LeftSecondary, LeftPrimary.
    render::MxRenderingLayerMask::SetPrioritizedFighterLayers(below[0], below[1], above[0],
                                                              above[1]);
}

}  // namespace fight
