/*
 * Turns a mission's flat map of variable names into records by splitting each name at its colons,
 * then answers queries by filtering those records. The constructor does all the parsing, and the
 * queries only read the list that it built. Both queries share the filter Select and differ in how
 * they treat the encounter. Their results are copies that keep the order of the full names.
 */
#include "modes/fighting/FightingMissionVars.h"

#include <map>
#include <string_view>

#include "base/Exception.h"
#include "base/Text.h"
#include "platform/assets/Fixed.h"
#include "zek/assets/fixedpoint/common/q4816.pb.h"

namespace modes {

namespace {

/// Parses a value of an enumeration whose values start at 0 and have these names.
template <class Position, size_t N>
Position Parse(std::string_view text, const char* const (&names)[N]) {
    // The index of the name becomes the enumeration's value, so names must follow the order of
    // declaration: "right" matches "Right" at index 2, which is TeamPosition::Right.
    for (size_t i = 0; i < N; ++i) {
        if (base::EqualsIgnoreCase(text, names[i])) return static_cast<Position>(i);
    }
    throw base::FormatError("Not a position in a fight: " + std::string(text));
}

// Only the asked side acts as a wildcard. A variable stored with All is found by asking for All,
// but not by asking for Left.
template <class Criterion>
bool Fits(Criterion asked, Criterion value) {
    return asked == Criterion::All || asked == value;
}

template <class F>
FightingMissionVars::List Select(const FightingMissionVars::List& variables, VariableType type,
                                 TeamPosition teamPosition, CharacterPosition characterPosition,
                                 F isInScope) {
    FightingMissionVars::List selected;
    for (const FightingMissionVar& variable : variables) {
        if (Fits(type, variable.Type) && Fits(teamPosition, variable.TeamPosition) &&
            Fits(characterPosition, variable.CharacterPosition) && isInScope(variable)) {
            selected.push_back(variable);
        }
    }
    return selected;
}

}  // namespace

FightingMissionVars::FightingMissionVars(const Vars& vars) {
    std::map<std::string_view, base::FP> sorted;
    // The ordered map gives a fixed order, which a protobuf map doesn't. Its keys are views into
    // vars, which outlives this constructor.
    for (const auto& [key, value] : vars) sorted.emplace(key, ToFP(value));
    for (const auto& [key, value] : sorted) {
        const auto parts = base::Split(key, ':');
        // Names of another shape are skipped without an error, such as "fighting:fight:rage" with
        // its three parts. The prefix is case-sensitive, unlike the sides and positions.
        if (parts.size() < 4 || parts.size() > 6 || parts[0] != "fighting" || parts[1] != "fight") {
            continue;
        }
        FightingMissionVar& variable = _variables.emplace_back();
        variable.VariableID = parts.back();
        if (parts[2] != "global") variable.EncounterID = parts[2];
        variable.Value = value;
        // Four parts give Fight, five Team and six Character, so this depends on the order of
        // VariableType.
        variable.Type = static_cast<VariableType>(parts.size() - 4);
        // Shorter names keep None for what they leave out, so a query for Left skips a Fight
        // variable even with VariableType::All.
        if (parts.size() > 4) {
            variable.TeamPosition =
                Parse<modes::TeamPosition>(parts[3], {"None", "Left", "Right", "All"});
        }
        if (parts.size() > 5) {
            variable.CharacterPosition =
                Parse<modes::CharacterPosition>(parts[4], {"None", "Main", "Bench", "All"});
        }
    }
}

FightingMissionVars::List FightingMissionVars::GetEncounterVariables(
    const std::string& encounterID, VariableType type, TeamPosition teamPosition,
    CharacterPosition characterPosition, bool includeGlobal) const {
    // Global variables aren't appended at the end but stay in name order, so they come before
    // those of an encounter named "z".
    return Select(_variables, type, teamPosition, characterPosition, [&](const auto& variable) {
        return variable.EncounterID ? *variable.EncounterID == encounterID : includeGlobal;
    });
}

FightingMissionVars::List FightingMissionVars::GetGlobalVariables(
    VariableType type, TeamPosition teamPosition, CharacterPosition characterPosition) const {
    return Select(_variables, type, teamPosition, characterPosition,
                  [](const auto& variable) { return !variable.EncounterID; });
}

}  // namespace modes
