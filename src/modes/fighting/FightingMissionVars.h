#pragma once

#include <google/protobuf/map.h>

#include <optional>
#include <string>
#include <vector>

#include "base/FP.h"
#include "zek/assets/fixedpoint/common/q4816.fwd.h"

namespace modes {

// `All` stands for any of the others, in questions.
enum class VariableType { Fight, Team, Character, All };
enum class TeamPosition { None, Left, Right, All };
enum class CharacterPosition { None, Main, Bench, All };

/// A number that a mission has for its fights.
struct FightingMissionVar {
    std::string VariableID;
    std::optional<std::string> EncounterID;  ///< none for all fights of the mission
    base::FP Value;
    VariableType Type = VariableType::Fight;
    modes::TeamPosition TeamPosition = modes::TeamPosition::None;
    modes::CharacterPosition CharacterPosition = modes::CharacterPosition::None;
};

/// Those of a mission's variables that are meant for its fights, by their names:
///     fighting:fight:<encounter, or "global">[:<side>[:<position>]]:<variable>
class FightingMissionVars {
public:
    using Vars = google::protobuf::Map<std::string, zek::assets::fixedpoint::common::Fixed>;
    using List = std::vector<FightingMissionVar>;

    /// Throws a `FormatError` for a side or a position that there isn't.
    explicit FightingMissionVars(const Vars& vars);

    /// The variables by their names.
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
