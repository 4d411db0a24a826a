#pragma once

#include <filesystem>

#include "base/UtcTime.h"

namespace localserver {

class Server;

/// Since when there have been players. What comes and goes counts from then, so that it goes on
/// over restarts.
class World {
public:
    /// It begins now.
    explicit World(const Server& server);

    /// Keeps the moment in that folder, which several servers may share.
    void Open(const std::filesystem::path& folder);

    /// When that which comes again every `span` came last, or will come first: `after` the world's
    /// beginning.
    base::UtcTime TurnOf(base::Ticks span, base::Ticks after = {}) const;

private:
    const Server& _server;
    base::UtcTime _began;
};

}  // namespace localserver
