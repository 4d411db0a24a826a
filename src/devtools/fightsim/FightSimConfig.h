#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <random>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Fields.h"
#include "trov/services/fighting/diagnostic/fighting.fwd.h"

namespace heroes {
class CharactersManager;
}

namespace devtools {

// All ids refer to config data, which the server has too.

struct FightSimCharacter {
    std::string TemplateId;
    uint32_t Level = 1;
    uint32_t SigAbilityLevel = 1;  ///< level of the Oversurge
    std::string Cosmetic;
    std::string SpecialMove1;
    uint32_t SpecialMove1Level = 1;
    std::string SpecialMove2;
    uint32_t SpecialMove2Level = 1;
    std::vector<std::string> BuffTemplateIds;
    FIELDS(FightSimCharacter, TemplateId, Level, SigAbilityLevel, Cosmetic, SpecialMove1,
           SpecialMove1Level, SpecialMove2, SpecialMove2Level, BuffTemplateIds)
};

struct FightSimTeam {
    std::string AiProfileId = "proficient";
    std::optional<FightSimCharacter> Main, Bench;
    FIELDS(FightSimTeam, AiProfileId, Main, Bench)
};

struct FightSimMatchup {
    std::string Name;
    FightSimTeam LeftTeam, RightTeam;
    FIELDS(FightSimMatchup, Name, LeftTeam, RightTeam)
};

/// The fighters that may start and those that may sit on the bench for one side. An empty `Bench`
/// entry stands for a team without a bench fighter.
struct FightSimMatrixTeam {
    std::string AiProfileId = "proficient";
    std::vector<FightSimCharacter> Main;
    std::vector<std::optional<FightSimCharacter>> Bench;
    FIELDS(FightSimMatrixTeam, AiProfileId, Main, Bench)
};

struct FightSimMatrix {
    FightSimMatrixTeam LeftTeam, RightTeam;
    FIELDS(FightSimMatrix, LeftTeam, RightTeam)
};

/// The fights of a batch, and what to save of them.
struct FightSimConfig {
    uint32_t NumFightsPerMatchup = 15;
    bool SaveLocal = false;
    bool UploadToServer = true;
    bool RandomizeSpecials = false;  ///< draws new special moves for each fight
    std::vector<FightSimMatchup> Fights;
    std::optional<FightSimMatrix> Matrix;  ///< each team of one side against each of the other
    FIELDS(FightSimConfig, NumFightsPerMatchup, SaveLocal, UploadToServer, RandomizeSpecials,
           Fights, Matrix)

    /// Throws an error that names the file and the problem.
    static FightSimConfig Load(const std::filesystem::path& file);
};

/// Returns the single matchups, followed by those of the matrix. Throws if a matchup lacks a
/// fighter.
std::vector<FightSimMatchup> ExpandMatchups(const FightSimConfig& config);

/// Returns the request that asks the server for the fight.
trov::services::fighting::diagnostic::DebugStartFightRequest BuildFightRequest(
    const FightSimMatchup& matchup);

/// The special moves available to each character, collected from all of its templates.
class SpecialsByCharacter {
public:
    SpecialsByCharacter() = default;
    explicit SpecialsByCharacter(const heroes::CharactersManager& heroes);

    size_t Count() const { return _specials.size(); }
    /// Draws two special moves for each fighter. Fighters of unknown characters keep theirs.
    void Randomize(FightSimMatchup& matchup);

private:
    void Randomize(std::optional<FightSimCharacter>& character);

    std::unordered_map<std::string, std::vector<std::string>> _specials;
    std::mt19937 _random{std::random_device()()};
};

}  // namespace devtools
