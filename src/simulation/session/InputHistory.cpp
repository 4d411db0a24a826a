/*
 * Stores for each player the received records next to the input read from them, and guesses the
 * input beyond the last known tick. No tick number is stored: Add appends one tick per call, and
 * the position plus _dropped gives the tick. InputOf builds the input of a tick from these lists,
 * and IsSame tells whether an earlier guess still holds.
 */
#include "simulation/session/InputHistory.h"

#include <algorithm>

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Json.h"
#include "simulation/core/Commands.h"
#include "simulation/core/Rules.h"

namespace simulation {

/// If the data can't be read, the player joins with default values.
std::shared_ptr<const RuntimePlayerBase> InputHistory::ReadPlayer(const std::string& data) const {
    constexpr ptrdiff_t kMostMembers = 5000;
    std::shared_ptr<RuntimePlayerBase> player = _rules.CreateRuntimePlayer();
    // Further members need a comma, so this bounds the size before anything is parsed. Commas
    // inside strings count too.
    if (std::ranges::count(data, ',') > kMostMembers) return player;
    try {
        base::ReadJson(base::ParseJson(data), player->Class(), player.get());
        return player;
    } catch (const base::FormatError&) {
        // The failed read may have filled some fields already, so a new object is returned.
        return _rules.CreateRuntimePlayer();
    }
}

void InputHistory::Add(PlayerRef player, InputRecord record) {
    TickInput::Player input;
    input.IsConnected = !(record.Buttons & InputRecord::kNotPresent);
    if (input.IsConnected) input.Buttons = static_cast<InputButtons>(record.Buttons);
    if (record.Command) input.Command = _rules.Commands().TryRead(*record.Command);
    if (record.Player && std::exchange(_hasJoined.at(player), true)) {
        _isOut[player] = true;
    } else if (record.Player) {
        if (_given[player]) record.Player = _given[player];
        input.Added = ReadPlayer(*record.Player);
    }
    // This also drops the buttons and command read above, while the record is stored as usual.
    if (_isOut.at(player)) input = {.IsConnected = false};
    _players.at(player).push_back({std::move(record), std::move(input)});
}

TickInput InputHistory::InputOf(int tick, int playerCount) const {
    TickInput input;
    for (PlayerRef player = 0; player < playerCount; ++player) {
        const auto& known = _players[player];
        if (tick <= Count(player)) {
            // With 256 ticks dropped, tick 300 is at index 43. The tick must be later than the
            // dropped ones.
            input.Players[player] = known[tick - 1 - _dropped].Input;
        } else if (!known.empty()) {
            input.Players[player].Buttons = known.back().Input.Buttons;
            input.Players[player].IsConnected = known.back().Input.IsConnected;
        }
    }
    return input;
}

void InputHistory::Forget(int tick) {
    constexpr int kAtOnce = 256;  // erasing moves everything that follows, so do it rarely
    const int gone = tick - 1 - _dropped;
    // With nothing dropped yet, Forget(256) does nothing, and Forget(257) discards ticks 1 to 256.
    if (gone < kAtOnce) return;
    for (auto& known : _players) {
        known.erase(known.begin(), known.begin() + std::min<ptrdiff_t>(gone, std::ssize(known)));
    }
    _dropped += gone;
}

bool InputHistory::IsSame(const TickInput& guess, const TickInput& truth) {
    for (PlayerRef player = 0; player < PLAYER_COUNT; ++player) {
        const TickInput::Player& a = guess.Players[player];
        const TickInput::Player& b = truth.Players[player];
        // A join in the true input counts as a difference whatever the guess was.
        if (a.Buttons != b.Buttons || a.IsConnected != b.IsConnected || a.Command != b.Command ||
            b.Added) {
            return false;
        }
    }
    return true;
}

}  // namespace simulation
