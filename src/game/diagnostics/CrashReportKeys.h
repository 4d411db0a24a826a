#pragma once

#include <array>

/// Keys of the custom values in crash reports.
namespace game::CrashReportKeys {

inline constexpr const char *GameMode = "GameMode", *Map = "Map", *LeftMain = "LeftMain",
                            *LeftBench = "LeftBench", *RightMain = "RightMain",
                            *RightBench = "RightBench", *FightID = "FightID",
                            *LoadStep = "LoadStep", *GCSite = "GCSite", *GCPhase = "GCPhase",
                            *UsedMemoryMB = "UsedMemoryMB", *SystemMemoryMB = "SystemMemoryMB",
                            *LattixContentHash = "LattixContentHash", *PlayerName = "PlayerName";

inline constexpr const char *DesyncTick = "DesyncTick", *DesyncChecksums = "DesyncChecksums",
                            *DesyncLocalActorId = "DesyncLocalActorId",
                            *DesyncRoomId = "DesyncRoomId";

/// The values that are cleared after a fight. The fight's id is kept.
inline constexpr std::array All = {GameMode, Map, LeftMain, LeftBench, RightMain, RightBench};

}  // namespace game::CrashReportKeys
