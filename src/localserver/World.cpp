#include "localserver/World.h"

#include <google/protobuf/timestamp.pb.h>

#include "base/Files.h"
#include "localserver/Server.h"

namespace localserver {

World::World(const Server& server) : _server(server), _began(server.Now()) {}

void World::Open(const std::filesystem::path& folder) {
    const base::FileLock alone(folder / "lock");
    const std::filesystem::path file = folder / "began";
    google::protobuf::Timestamp began;
    const auto kept = base::ReadFileIfThere(file);
    if (!kept || !began.ParseFromString(*kept)) {
        began = base::ToTimestamp(_server.Now());
        base::WriteFile(file, began.SerializeAsString(), 0600);
    }
    _began = base::ToUtcTime(began);
}

base::UtcTime World::TurnOf(base::Ticks span, base::Ticks after) const {
    const base::UtcTime now = _server.Now();
    const base::UtcTime first = _began + after;
    if (_began <= now && now < first) return first;
    const int64_t turns = (now - first) / span;
    const base::UtcTime turn = first + turns * span;
    return turn <= now ? turn : turn - span;
}

}  // namespace localserver
