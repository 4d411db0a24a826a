#pragma once

#include <string>
#include <vector>

#include "platform/services/Discovery.h"
#include "ui/core/messages/FightMessages.h"

namespace devtools {

/// Where to start: at home, or with a fight in an arena.
struct SceneInfo {
    std::string SceneName;
    std::string EnvironmentID;  ///< the arena's; empty for home

    static constexpr const char* HomeSceneName = "Home";

    static SceneInfo Home() { return {HomeSceneName, {}}; }
    static SceneInfo NewArenaSceneInfo(const std::string& sceneName, std::string environmentId) {
        return {"PvE - " + sceneName, std::move(environmentId)};
    }
    /// Home needs none.
    bool NeedsTeams() const { return !EnvironmentID.empty(); }
    bool operator==(const SceneInfo&) const = default;
};

/// An account's state to log in with.
struct SnapshotOption {
    std::string ID;  ///< empty for an account of one's own
    std::string Label;

    static SnapshotOption None() { return {{}, "None"}; }
    bool operator==(const SnapshotOption&) const = default;
};

/// All that a developer has chosen in the launcher, as it is shown there. A text is empty where
/// nothing is chosen.
struct LauncherPicks {
    platform::Discovery::Server Server;
    std::string Namespace;
    std::string LanguageCode;
    SnapshotOption Snapshot;
    std::string Authenticator;
    std::string LoginQueue;    ///< how long to wait in it, as "1m20s"
    std::string FocusTimeout;  ///< "00:01:00"
    std::string TelemetryTag;
    bool SkipAllTutorials = false;

    // What can be chosen once he is logged in.
    SceneInfo Scene;
    ui::TrovStartDebugFightMessage::DebugFightTeam LeftTeam, RightTeam;
    bool ShowsReplay = false;
    std::string JumpToTutorial;  ///< a tutorial's whole asset id
    bool HideHUD = false;
};

}  // namespace devtools
