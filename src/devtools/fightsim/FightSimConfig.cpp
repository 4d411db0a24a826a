/*
 * Reads a batch's settings from YAML, expands them into a flat list of checked matchups and turns
 * a matchup into a request for the server. ExpandMatchups has to come before BuildFightRequest,
 * which dereferences `Main` without a test and so relies on the checks made there.
 * SpecialsByCharacter gathers each character's moves once, then overwrites the moves of a matchup
 * in place, so a draw only shows in requests built after it.
 */
#include "devtools/fightsim/FightSimConfig.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/Files.h"
#include "base/Text.h"
#include "devtools/fightsim/Yaml.h"
#include "heroes/roster/CharactersManager.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/services/fighting/diagnostic/fighting.pb.h"

namespace devtools {
namespace {

namespace diagnostic = trov::services::fighting::diagnostic;

/// Returns the part of a template id that all templates of a character share.
std::string CharacterOf(const std::string& templateId) {
    // An id without a slash is returned whole, since `find` then gives `npos`: "aska/x" and "aska"
    // both become "aska".
    return templateId.substr(0, templateId.find('/'));
}

// Appends a matchup for each pair of a left and a right team, with the right team changing
// fastest. Two left and three right teams give six matchups. A side without `Main` entries forms
// no teams, so the matrix then adds nothing.
void AddMatrix(const FightSimMatrix& matrix, std::vector<FightSimMatchup>& matchups) {
    const auto nameOf = [](const FightSimTeam& team) {
        const auto each = [](const FightSimCharacter& fighter) {
            return base::CompositeFormat("{0}(L{1})", fighter.TemplateId, fighter.Level);
        };
        // `Main` is set here because teamsOf fills it from a list of plain fighters. A team with a
        // bench reads like "c(L1)+d(L1)".
        return each(*team.Main) + (team.Bench ? "+" + each(*team.Bench) : "");
    };
    const auto teamsOf = [](const FightSimMatrixTeam& side) {
        auto benches = side.Bench;
        // With an empty list the inner loop would form no teams at all. One entry without a
        // fighter makes each main fighter a team of its own.
        if (benches.empty()) benches.emplace_back();
        std::vector<FightSimTeam> teams;
        for (const FightSimCharacter& main : side.Main) {
            for (const auto& bench : benches) teams.push_back({side.AiProfileId, main, bench});
        }
        return teams;
    };
    const auto rightTeams = teamsOf(matrix.RightTeam);
    for (const FightSimTeam& left : teamsOf(matrix.LeftTeam)) {
        for (const FightSimTeam& right : rightTeams) {
            matchups.push_back({nameOf(left) + " vs " + nameOf(right), left, right});
        }
    }
}

diagnostic::FightCharacter BuildCharacter(const FightSimCharacter& character) {
    diagnostic::FightCharacter message;
    message.set_template_i_d(character.TemplateId);
    message.set_level(character.Level);
    message.set_sig_ability_level(character.SigAbilityLevel);
    message.set_cosmetic(character.Cosmetic);
    message.mutable_super_move1()->set_i_d(character.SpecialMove1);
    message.mutable_super_move1()->set_level(character.SpecialMove1Level);
    message.mutable_super_move2()->set_i_d(character.SpecialMove2);
    message.mutable_super_move2()->set_level(character.SpecialMove2Level);
    message.mutable_buff_template_i_ds()->Assign(character.BuffTemplateIds.begin(),
                                                 character.BuffTemplateIds.end());
    return message;
}

diagnostic::FightTeam BuildTeam(const FightSimTeam& team) {
    diagnostic::FightTeam message;
    message.set_a_i_profile_id(team.AiProfileId);
    *message.mutable_main() = BuildCharacter(*team.Main);
    // Without a bench fighter the field stays unset, rather than holding an empty character.
    if (team.Bench) *message.mutable_bench() = BuildCharacter(*team.Bench);
    return message;
}

}  // namespace

FightSimConfig FightSimConfig::Load(const std::filesystem::path& file) {
    const std::string text = base::ReadFile(file);
    // Errors of the reader don't name the file, so its path is put in front of their text.
    try {
        return ReadYaml<FightSimConfig>(text);
    } catch (const base::FormatError& error) {
        throw base::FormatError(file.string() + ", " + error.what());
    }
}

std::vector<FightSimMatchup> ExpandMatchups(const FightSimConfig& config) {
    std::vector<FightSimMatchup> matchups = config.Fights;
    if (config.Matrix) AddMatrix(*config.Matrix, matchups);
    // Tested after the matrix is added, so either source of fights is enough.
    if (matchups.empty()) {
        throw base::FormatError("Neither \"fights\" nor \"matrix\" lists any fights");
    }
    // `fail` throws, so the first problem ends the check and the later tests may dereference
    // `Main`. Whether the ids exist in the config data isn't tested here.
    for (const FightSimMatchup& matchup : matchups) {
        for (const auto& [side, team] :
             {std::pair("left", &matchup.LeftTeam), std::pair("right", &matchup.RightTeam)}) {
            const auto fail = [&](const char* what) {
                throw base::FormatError("\"" + matchup.Name + "\": the " + side + " team " + what);
            };
            if (!team->Main || team->Main->TemplateId.empty()) fail("has no \"main\" hero");
            if (team->Bench && team->Bench->TemplateId.empty())
                fail("has a \"bench\" without a hero");
            if (team->AiProfileId.empty())
                fail("has no \"aiProfileId\", which chooses the AI opponent");
        }
    }
    return matchups;
}

diagnostic::DebugStartFightRequest BuildFightRequest(const FightSimMatchup& matchup) {
    diagnostic::DebugStartFightRequest request;
    request.set_environment("blank");
    request.set_skip_intros(true);
    request.set_hide_h_u_d(true);
    *request.mutable_left_team() = BuildTeam(matchup.LeftTeam);
    *request.mutable_right_team() = BuildTeam(matchup.RightTeam);
    return request;
}

SpecialsByCharacter::SpecialsByCharacter(const heroes::CharactersManager& heroes) {
    const auto templates = heroes.TemplateMap();
    for (const std::string& templateID : templates.Ids()) {
        std::vector<std::string>& specials = _specials[CharacterOf(templateID)];
        for (const auto& special : templates.Find(templateID)->special_moves()) {
            const std::string& id = special.special_move_i_d();
            // Templates of one character may share a move. Listing it once gives all moves the
            // same chance and keeps Randomize from drawing it twice.
            if (std::ranges::count(specials, id) == 0) specials.push_back(id);
        }
    }
}

void SpecialsByCharacter::Randomize(FightSimMatchup& matchup) {
    for (FightSimTeam* const team : {&matchup.LeftTeam, &matchup.RightTeam}) {
        Randomize(team->Main);
        Randomize(team->Bench);
    }
}

void SpecialsByCharacter::Randomize(std::optional<FightSimCharacter>& character) {
    if (!character) return;
    const auto found = _specials.find(CharacterOf(character->TemplateId));
    // This also protects `front()` below, which needs at least one move.
    if (found == _specials.end() || found->second.empty()) return;
    // Taking the first two of a shuffled copy draws without repetition, so the moves differ. If
    // only one is known, it fills both slots. The configured move levels stay.
    std::vector<std::string> drawn = found->second;
    std::ranges::shuffle(drawn, _random);
    character->SpecialMove1 = drawn.front();
    character->SpecialMove2 = drawn.size() > 1 ? drawn[1] : drawn.front();
}

}  // namespace devtools
