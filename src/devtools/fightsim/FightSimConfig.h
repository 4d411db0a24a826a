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

// Ids are those of the config data, which the server knows.

struct FightSimCharacter {
    std::string TemplateId;
    uint32_t Level = 1;
    uint32_t SigAbilityLevel = 1;  ///< of the Oversurge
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

/// Who may fight and who may wait on one side; none of the latter stands for nobody.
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

/// Which fights a batch consists of, and what is kept of them.
struct FightSimConfig {
    uint32_t NumFightsPerMatchup = 15;
    bool SaveLocal = false;
    bool UploadToServer = true;
    bool RandomizeSpecials = false;  ///< other special moves in each fight
    std::vector<FightSimMatchup> Fights;
    std::optional<FightSimMatrix> Matrix;  ///< all of them against each other
    FIELDS(FightSimConfig, NumFightsPerMatchup, SaveLocal, UploadToServer, RandomizeSpecials,
           Fights, Matrix)

    /// Throws an error that says which file and what is wrong with it.
    static FightSimConfig Load(const std::filesystem::path& file);
};

/// First the single ones, then those of the matrix. Throws for one in which nobody fights.
std::vector<FightSimMatchup> ExpandMatchups(const FightSimConfig& config);

/// What the server is asked for.
trov::services::fighting::diagnostic::DebugStartFightRequest BuildFightRequest(
    const FightSimMatchup& matchup);

/// The special moves that each character can have, in any of its templates.
class SpecialsByCharacter {
public:
    SpecialsByCharacter() = default;
    explicit SpecialsByCharacter(const heroes::CharactersManager& heroes);

    size_t Count() const { return _specials.size(); }
    /// Draws two for each fighter. Those of whom nothing is known keep their own.
    void Randomize(FightSimMatchup& matchup);

private:
    void Randomize(std::optional<FightSimCharacter>& character);

    std::unordered_map<std::string, std::vector<std::string>> _specials;
    std::mt19937 _random{std::random_device()()};
};

}  // namespace devtools
