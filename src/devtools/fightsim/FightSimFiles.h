#pragma once

#include <filesystem>
#include <set>
#include <string>

namespace devtools {

/// What a run leaves behind on the device, in a folder of its own: its config, and of each fight a
/// replay and what has happened. What can't be saved of a fight is logged.
class FightSimFiles {
public:
    /// Makes the folder in `parent`, named after the present moment.
    explicit FightSimFiles(const std::filesystem::path& parent);

    const std::filesystem::path& Folder() const { return _folder; }

    void SaveConfig(const std::string& yaml) const;
    /// The fights that are saved from now on belong to that matchup, which may have the name of an
    /// earlier one.
    void BeginMatchup(const std::string& name);
    /// `fight` counts those of the matchup from 0. Without a text nothing is saved.
    void SaveReplay(const std::string& json, int fight) const { Save("replay", json, fight); }
    void SaveCombatLog(const std::string& json, int fight) const { Save("combatlog", json, fight); }

private:
    void Save(const std::string& what, const std::string& json, int fight) const;

    std::filesystem::path _folder;
    std::set<std::string> _matchups;  // as they stand in files' names
    std::string _matchup;
};

}  // namespace devtools
