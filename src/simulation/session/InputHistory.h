#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "simulation/core/FrameContext.h"

namespace simulation {

/// One player's part of a tick, as it is sent and recorded.
struct InputRecord {
    static constexpr uint8_t kNotPresent = 0x80;

    uint8_t Buttons = 0;  // a mask of `InputButtons`, or kNotPresent
    std::optional<std::vector<uint8_t>> Command;
    std::optional<std::string> Player;  // the data of a player who joins, as JSON
    FIELDS(InputRecord, Buttons, Command, Player)

    bool operator==(const InputRecord&) const = default;
};

/// What each player did in each tick, and guesses for what isn't known yet. Whatever a peer sent
/// that makes no sense counts as nothing. A player joins once: who brings more data later is out.
class InputHistory {
public:
    explicit InputHistory(const GameRules& rules) : _rules(rules) {}

    /// How many ticks are known.
    int Count(PlayerRef player) const {
        return _dropped + static_cast<int>(_players.at(player).size());
    }
    /// What the player will have brought, as JSON, whatever its device says.
    void SetPlayer(PlayerRef player, std::string data) { _given.at(player) = std::move(data); }
    /// Adds the input for the tick after the last known one.
    void Add(PlayerRef player, InputRecord record);
    const InputRecord& RecordOf(PlayerRef player, int tick) const {
        return _players.at(player)[tick - 1 - _dropped].Record;
    }
    /// What came before the tick isn't needed any more.
    void Forget(int tick);

    /// Ticks count from 1. Beyond what is known a player goes on holding the same buttons.
    TickInput InputOf(int tick, int playerCount) const;
    /// Whether `guess` was what really happened.
    static bool IsSame(const TickInput& guess, const TickInput& truth);

private:
    struct Known {
        InputRecord Record;
        TickInput::Player Input;
    };

    std::shared_ptr<const RuntimePlayerBase> ReadPlayer(const std::string& data) const;

    const GameRules& _rules;
    std::array<std::vector<Known>, PLAYER_COUNT> _players;  // from the same tick on
    std::array<std::optional<std::string>, PLAYER_COUNT> _given;
    std::array<bool, PLAYER_COUNT> _hasJoined{};
    std::array<bool, PLAYER_COUNT> _isOut{};
    int _dropped = 0;  // ticks before that
};

}  // namespace simulation
