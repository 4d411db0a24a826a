#pragma once

#include <filesystem>
#include <set>
#include <string>

namespace devtools {

/// Saves a run in a folder of its own on the device: the configuration, and a replay and a combat
/// log of each fight. Errors are logged; they don't end the run.
class FightSimFiles {
public:
    /// Creates the folder in `parent`, named after the current time.
    explicit FightSimFiles(const std::filesystem::path& parent);

    const std::filesystem::path& Folder() const { return _folder; }

    void SaveConfig(const std::string& yaml) const;
    /// Assigns the fights saved from now on to this matchup. Several matchups may have the same
    /// name.
    void BeginMatchup(const std::string& name);
    /// `fight` is the fight's index within the matchup. Saves nothing if `json` is empty.
    void SaveReplay(const std::string& json, int fight) const { Save("replay", json, fight); }
    void SaveCombatLog(const std::string& json, int fight) const { Save("combatlog", json, fight); }

private:
    void Save(const std::string& what, const std::string& json, int fight) const;

    std::filesystem::path _folder;
    std::set<std::string> _matchups;  // as used in file names
    std::string _matchup;
};

}  // namespace devtools
