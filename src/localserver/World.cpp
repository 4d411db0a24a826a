#include "localserver/World.h"

#include <google/protobuf/timestamp.pb.h>

#include "base/Files.h"
#include "localserver/Server.h"

namespace localserver {

World::World(const Server& server) : _server(server), _began(server.Now()) {}

void World::Open(const std::filesystem::path& folder) {
    const base::FileLock alone(folder / "lock");
    const std::filesystem::path file = folder / "began";
    const base::UtcTime now = _server.Now();
    google::protobuf::Timestamp began;
    const auto kept = base::ReadFileIfThere(file);
    // A time in the future comes from a wrong clock. Ignore it, or else nothing would open until
    // then.
    if (!kept || !began.ParseFromString(*kept) || base::ToUtcTime(began) > now) {
        began = base::ToTimestamp(now);
        base::WriteFile(file, began.SerializeAsString(), 0600);
    }
    _began = base::ToUtcTime(began);
}

base::UtcTime World::TurnOf(base::Ticks span, base::Ticks after) const {
    const base::UtcTime now = _server.Now();
    const base::UtcTime first = _began + after;
    return now < first ? first : first + (now - first) / span * span;
}

}  // namespace localserver
