#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "simulation/session/InputHistory.h"
#include "simulation/session/SessionSettings.h"

namespace simulation {

struct RecordedChecksum {
    int32_t Tick = 0;
    uint64_t Value = 0;
    FIELDS(RecordedChecksum, Tick, Value)
};

/// All data needed to play a session again. It is stored with `base::ToJson` and `base::ReadJson`.
struct ReplayRecord {
    std::string Inputs;         // compressed; of all players, with commands and join data
    std::string RuntimeConfig;  // compressed
    simulation::SessionSettings SessionSettings;
    int32_t LastTick = 0;
    int32_t InitialTick = 0;
    std::string InitialFrameData;  // compressed; empty if the record begins with the session
    std::vector<RecordedChecksum> Checksums;
    int32_t ActorNumber = 0;
    FIELDS(ReplayRecord, Inputs, RuntimeConfig, SessionSettings, LastTick, InitialTick,
           InitialFrameData, Checksums, ActorNumber)

    void SetInputs(const InputHistory& history, int playerCount);
    void AddInputsTo(InputHistory& history) const;
    void SetRuntimeConfig(const RuntimeConfigBase& config);
    /// Returns the runtime config as an object of the game's own class.
    std::shared_ptr<RuntimeConfigBase> ReadRuntimeConfig(const GameRules& rules) const;
};

}  // namespace simulation
