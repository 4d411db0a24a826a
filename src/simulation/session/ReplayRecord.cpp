/*
 * Packs a session's inputs, as a bit stream, and its runtime config, as JSON, into compressed
 * Base64 text, and unpacks them again.
 */
#include "simulation/session/ReplayRecord.h"

#include "base/Encoding.h"
#include "base/FieldsJson.h"
#include "base/Gzip.h"
#include "base/Json.h"
#include "simulation/core/BitStream.h"
#include "simulation/core/Rules.h"

namespace simulation {

// `LastTick` must be set first. The stream has no counts, only records by tick and then by player:
// 2 players and a `LastTick` of 3 give six. `AddInputsTo` relies on this order, so `playerCount`
// must equal `SessionSettings.PlayerCount`.
void ReplayRecord::SetInputs(const InputHistory& history, int playerCount) {
    BitStream stream;
    for (int tick = 1; tick <= LastTick; ++tick) {
        for (PlayerRef player = 0; player < playerCount; ++player) {
            InputRecord record = history.RecordOf(player, tick);
            stream.Serialize(record);
        }
    }
    const auto& bytes = stream.Bytes();
    Inputs =
        base::ToBase64(base::Gzip({reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
}

void ReplayRecord::AddInputsTo(InputHistory& history) const {
    const std::string bytes = base::Gunzip(base::FromBase64(Inputs));
    BitStream stream({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    for (int tick = 1; tick <= LastTick; ++tick) {
        for (PlayerRef player = 0; player < SessionSettings.PlayerCount; ++player) {
            InputRecord record;
            stream.Serialize(record);
            // No tick is passed, only the order tells it, so the history should be empty at the
            // start.
            history.Add(player, std::move(record));
        }
    }
}

void ReplayRecord::SetRuntimeConfig(const RuntimeConfigBase& config) {
    RuntimeConfig =
        base::ToBase64(base::Gzip(base::WriteJson(base::ToJson(config.Class(), &config))));
}

std::shared_ptr<RuntimeConfigBase> ReplayRecord::ReadRuntimeConfig(const GameRules& rules) const {
    // The rules choose the class, and its field list then controls what is read.
    std::shared_ptr<RuntimeConfigBase> config = rules.CreateRuntimeConfig();
    base::ReadJson(base::ParseJson(base::Gunzip(base::FromBase64(RuntimeConfig))), config->Class(),
                   config.get());
    return config;
}

}  // namespace simulation
