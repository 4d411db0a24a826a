/*
 * Keeps a map of teams by id and one observable slot for each side, which registering fills and
 * unregistering clears.
 */
#include "fight/visuals/VisualTeamManager.h"

#include "base/CompositeFormat.h"
#include "engine/device/Log.h"
#include "fight/visuals/VisualTeam.h"

namespace fight {

void VisualTeamManager::RegisterTeam(VisualTeam& team) {
    if (!_teams.try_emplace(team.ID(), &team).second) {
        engine::Log::Error(base::CompositeFormat("Team {0} is already registered!", team.ID()));
        return;
    }
    (team.Side() == PlayerSide::Left ? _leftTeam : _rightTeam).OnNext(&team);
}

void VisualTeamManager::UnregisterTeam(VisualTeam& team) {
    // A team that was refused as a duplicate has the id of another one. Comparing the pointers
    // keeps it from removing that other team.
    if (GetVisualTeamById(team.ID()) != &team) return;
    _teams.erase(team.ID());
    for (const auto* side : {&_leftTeam, &_rightTeam}) {
        if (side->Value() == &team) side->OnNext(nullptr);
    }
}

VisualTeam* VisualTeamManager::GetVisualTeamById(std::uint32_t id) const {
    const auto found = _teams.find(id);
    return found == _teams.end() ? nullptr : found->second;
}

}  // namespace fight
