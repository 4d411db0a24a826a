#pragma once

#include <map>

#include "base/Observable.h"
#include "engine/core/Component.h"
#include "fight/core/Frames.h"

namespace fight {

class VisualTeam;

/// The registry of the fight's teams, by index and side. It belongs to the node of `GameBehaviour`.
class VisualTeamManager final : public engine::Component {
public:
    OBJECT_FIELDS(VisualTeamManager, Component)

    void RegisterTeam(VisualTeam& team);
    void UnregisterTeam(VisualTeam& team);

    // These return null if there is no such team.
    VisualTeam* GetVisualTeamById(std::uint32_t id) const;
    VisualTeam* LeftTeam() const { return _leftTeam.Value(); }
    VisualTeam* RightTeam() const { return _rightTeam.Value(); }
    const base::Observable<VisualTeam*>& LeftTeamAsObservable() const { return _leftTeam; }
    const base::Observable<VisualTeam*>& RightTeamAsObservable() const { return _rightTeam; }

private:
    std::map<std::uint32_t, VisualTeam*> _teams;
    base::BehaviorSubject<VisualTeam*> _leftTeam, _rightTeam;
};

}  // namespace fight
