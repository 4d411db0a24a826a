#pragma once

#include <string>
#include <vector>

#include "platform/services/Discovery.h"
#include "ui/core/messages/FightMessages.h"

namespace devtools {

/// Where to start: on the home screen, or in a fight in an arena.
struct SceneInfo {
    std::string SceneName;
    std::string EnvironmentID;  ///< the arena's; empty for home

    static constexpr const char* HomeSceneName = "Home";

    static SceneInfo Home() { return {HomeSceneName, {}}; }
    static SceneInfo NewArenaSceneInfo(const std::string& sceneName, std::string environmentId) {
        return {"PvE - " + sceneName, std::move(environmentId)};
    }
    /// False for home.
    bool NeedsTeams() const { return !EnvironmentID.empty(); }
    bool operator==(const SceneInfo&) const = default;
};

/// A saved account state to log in with.
struct SnapshotOption {
    std::string ID;  ///< empty for the developer's own account
    std::string Label;

    static SnapshotOption None() { return {{}, "None"}; }
    bool operator==(const SnapshotOption&) const = default;
};

/// Everything selected in the launcher. Strings are empty where nothing is selected.
struct LauncherPicks {
    platform::Discovery::Server Server;
    std::string Namespace;
    std::string LanguageCode;
    SnapshotOption Snapshot;
    std::string Authenticator;
    std::string LoginQueue;    ///< maximum time in the login queue, such as "1m20s"
    std::string FocusTimeout;  ///< such as "00:01:00"
    std::string TelemetryTag;
    bool SkipAllTutorials = false;

    // Available only after the login.
    SceneInfo Scene;
    ui::TrovStartDebugFightMessage::DebugFightTeam LeftTeam, RightTeam;
    bool ShowsReplay = false;
    std::string JumpToTutorial;  ///< the tutorial's full asset id
    bool HideHUD = false;
};

}  // namespace devtools
