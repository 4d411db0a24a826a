#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "simulation/core/FrameContext.h"

namespace simulation {

/// The input of one player for one tick, as it is sent and recorded.
struct InputRecord {
    static constexpr uint8_t kNotPresent = 0x80;

    uint8_t Buttons = 0;  // a mask of `InputButtons`, or kNotPresent
    std::optional<std::vector<uint8_t>> Command;
    std::optional<std::string> Player;  // the data of a player who joins, as JSON
    FIELDS(InputRecord, Buttons, Command, Player)

    bool operator==(const InputRecord&) const = default;
};

/// The input of all players, with guesses for the ticks whose input isn't known yet. Invalid data
/// from a peer is ignored. A player can join only once: one who sends player data again counts as
/// disconnected from then on.
class InputHistory {
public:
    explicit InputHistory(const GameRules& rules) : _rules(rules) {}

    /// Returns the number of ticks for which the player's input is known.
    int Count(PlayerRef player) const {
        return _dropped + static_cast<int>(_players.at(player).size());
    }
    /// Sets the data with which the player will join, as JSON. It replaces the data that the
    /// player's device sends.
    void SetPlayer(PlayerRef player, std::string data) { _given.at(player) = std::move(data); }
    /// Adds the input for the tick after the last known one.
    void Add(PlayerRef player, InputRecord record);
    const InputRecord& RecordOf(PlayerRef player, int tick) const {
        return _players.at(player)[tick - 1 - _dropped].Record;
    }
    /// Allows the input of all ticks before this one to be discarded.
    void Forget(int tick);

    /// Returns the input for a tick; the first tick is 1. If a player's input isn't known yet, the
    /// player is assumed to keep holding the same buttons.
    TickInput InputOf(int tick, int playerCount) const;
    /// Returns whether a tick that was predicted with `guess` is still right, now that the true
    /// input is known.
    static bool IsSame(const TickInput& guess, const TickInput& truth);

private:
    struct Known {
        InputRecord Record;
        TickInput::Player Input;
    };

    std::shared_ptr<const RuntimePlayerBase> ReadPlayer(const std::string& data) const;

    const GameRules& _rules;
    std::array<std::vector<Known>, PLAYER_COUNT> _players;  // all start at the same tick
    std::array<std::optional<std::string>, PLAYER_COUNT> _given;
    std::array<bool, PLAYER_COUNT> _hasJoined{};
    std::array<bool, PLAYER_COUNT> _isOut{};
    int _dropped = 0;  // the number of ticks that were discarded
};

}  // namespace simulation
