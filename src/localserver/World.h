#pragma once

#include <filesystem>

#include "base/UtcTime.h"

namespace localserver {

class Server;

/// The server's time, and the time since which there have been players. Recurring events are
/// scheduled relative to the latter, so that they continue after a restart.
class World {
public:
    /// The world begins now, unless `Open` finds an earlier time.
    explicit World(Server& server);

    /// Continues the world that is stored in this folder, which several servers may share.
    ///
    /// From then on, the server's time goes on evenly, even if the device's time is changed. It
    /// also never goes back from one server to the next. If the device's clock was ahead and has
    /// been corrected, the next server keeps that lead, unless the device has caught up meanwhile.
    void Open(const std::filesystem::path& folder);

    /// Stores the current time for the next server. Call it regularly.
    void StoreTime() const;

    /// Returns when an event that recurs every `span` last occurred. The first occurrence is
    /// `after` the world's beginning; it is also returned before that time.
    base::UtcTime TurnOf(base::Ticks span, base::Ticks after = {}) const;

private:
    Server& _server;
    std::filesystem::path _folder;
    base::UtcTime _began;
};

}  // namespace localserver
