#pragma once

#include <filesystem>

#include "base/UtcTime.h"

namespace localserver {

class Server;

/// The time since which there have been players. Recurring events are scheduled relative to it, so
/// that they continue after a restart.
class World {
public:
    /// The world begins now, unless `Open` finds an earlier time.
    explicit World(const Server& server);

    /// Stores the beginning in this folder, which several servers may share, or reads it from
    /// there.
    void Open(const std::filesystem::path& folder);

    /// Returns when an event that recurs every `span` last occurred. The first occurrence is
    /// `after` the world's beginning; it is also returned before that time.
    ///
    /// If the clock is set to a time before the beginning, the same schedule applies there, so that
    /// nothing changes once the clock has been corrected.
    base::UtcTime TurnOf(base::Ticks span, base::Ticks after = {}) const;

private:
    const Server& _server;
    base::UtcTime _began;
};

}  // namespace localserver
