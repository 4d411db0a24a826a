/*
 * Creates a folder for a run and writes its files there, under names that can't collide.
 * BeginMatchup chooses the name that later calls of Save put into their file names, so it has to
 * be called before a matchup's first fight is saved.
 */
#include "devtools/fightsim/FightSimFiles.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "base/Files.h"
#include "base/LocalTime.h"
#include "engine/device/Log.h"

namespace devtools {
namespace {

/// Calls `take` with "name", "name (2)", "name (3)" and so on, until it returns true.
template <class Take>
void TakeName(const std::string& name, Take take) {
    // Ends only when `take` succeeds or throws.
    for (int i = 2, taken = take(name); !taken; ++i) {
        taken = take(name + " (" + std::to_string(i) + ")");
    }
}

}  // namespace

FightSimFiles::FightSimFiles(const std::filesystem::path& parent) {
    base::CreateFolders(parent);
    const base::UtcTime now = base::ToLocalTime(base::Clock::Now());
    // `create_directory` returns false if the folder exists, so a second run within the same
    // second gets " (2)".
    TakeName(base::CompositeFormat("{0:yyyy-MM-dd_HH-mm-ss}", now), [&](const std::string& name) {
        _folder = parent / name;
        return std::filesystem::create_directory(_folder);
    });
    engine::Log::Information("FightSim: Output directory: " + _folder.string());
}

void FightSimFiles::SaveConfig(const std::string& yaml) const {
    base::WriteFile(_folder / "config.yaml", yaml);
}

void FightSimFiles::BeginMatchup(const std::string& name) {
    std::string sanitized = name;
    // A slash would point into a subfolder. "a/b" and "a_b" both become "a_b" here, so uniqueness
    // is tested on the replaced name.
    std::ranges::replace(sanitized, '/', '_');
    std::ranges::replace(sanitized, '\0', '_');
    TakeName(sanitized, [this](const std::string& each) {
        _matchup = each;
        return _matchups.insert(each).second;
    });
}

void FightSimFiles::Save(const std::string& what, const std::string& json, int fight) const {
    if (json.empty()) return;
    const std::string name = what + "_" + _matchup + "_" + std::to_string(fight) + ".json";
    try {
        base::WriteFile(_folder / name, json);
    } catch (const std::exception& error) {
        engine::Log::Warning("FightSim: Failed to save " + name + ": " + error.what());
    }
}

}  // namespace devtools
