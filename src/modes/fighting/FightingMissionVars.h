#pragma once

#include <google/protobuf/map.h>

#include <optional>
#include <string>
#include <vector>

#include "base/FP.h"
#include "zek/assets/fixedpoint/common/q4816.fwd.h"

namespace modes {

// `All` matches every value. It is only used in queries.
enum class VariableType { Fight, Team, Character, All };
enum class TeamPosition { None, Left, Right, All };
enum class CharacterPosition { None, Main, Bench, All };

/// A numeric variable that a mission sets for its fights.
struct FightingMissionVar {
    std::string VariableID;
    /// Not set if the variable applies to all fights of the mission.
    std::optional<std::string> EncounterID;
    base::FP Value;
    VariableType Type = VariableType::Fight;
    modes::TeamPosition TeamPosition = modes::TeamPosition::None;
    modes::CharacterPosition CharacterPosition = modes::CharacterPosition::None;
};

/// The variables that a mission sets for its fights. Their names have this format:
///     fighting:fight:<encounter, or "global">[:<side>[:<position>]]:<variable>
class FightingMissionVars {
public:
    using Vars = google::protobuf::Map<std::string, zek::assets::fixedpoint::common::Fixed>;
    using List = std::vector<FightingMissionVar>;

    /// Throws a `FormatError` if a side or a position is unknown.
    explicit FightingMissionVars(const Vars& vars);

    /// Returns the variables, sorted by name.
    const List& Variables() const { return _variables; }
    List GetEncounterVariables(const std::string& encounterID, VariableType type,
                               TeamPosition teamPosition, CharacterPosition characterPosition,
                               bool includeGlobal) const;
    List GetGlobalVariables(VariableType type, TeamPosition teamPosition,
                            CharacterPosition characterPosition) const;

private:
    List _variables;
};

}  // namespace modes
