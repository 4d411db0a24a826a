#pragma once

#include <array>

/// What crash reports say about the moment of the crash.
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

/// What is cleared after a fight. Its id stays.
inline constexpr std::array All = {GameMode, Map, LeftMain, LeftBench, RightMain, RightBench};

}  // namespace game::CrashReportKeys
