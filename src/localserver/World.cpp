#include "localserver/World.h"

#include <google/protobuf/timestamp.pb.h>

#include <algorithm>
#include <iostream>

#include "base/Clock.h"
#include "base/Files.h"
#include "localserver/Server.h"
#include "localserver/players.pb.h"

namespace localserver {

World::World(Server& server) : _server(server), _began(server.Now()) {}

void World::Open(const std::filesystem::path& folder) {
    _folder = folder;
    const base::FileLock alone(folder / "lock");
    const auto read = [&folder](const char* file, google::protobuf::Message& message) {
        const auto bytes = base::ReadFileIfThere(folder / file);
        return bytes && message.ParseFromString(*bytes);
    };
    google::protobuf::Timestamp began;
    if (!read("began", began)) {
        began = base::ToTimestamp(base::Clock::Now());
        base::WriteFile(folder / "began", began.SerializeAsString(), 0600);
    }
    _began = base::ToUtcTime(began);

    SavedTime last;
    read("time", last);
    const base::UtcTime reached = std::max(base::ToUtcTime(last.now()), _began);
    base::UtcTime now = base::Clock::Now();
    if (now < reached) {
        // If the device's clock was behind when the time was stored, the lead is far too long. So
        // assume that the server was off for at most a week.
        constexpr base::Ticks longestBreak = std::chrono::weeks(1);
        now = std::clamp(now + base::ToTicks(last.lead()), reached, reached + longestBreak);
    }
    const base::UtcTime booted = now - base::Clock::UptimeWithSleep();
    _server.SetClock([booted] { return booted + base::Clock::UptimeWithSleep(); });
    StoreTime();  // this server may crash before the first regular call
}

void World::StoreTime() const {
    if (_folder.empty()) return;
    SavedTime time;
    *time.mutable_now() = base::ToTimestamp(_server.Now());
    *time.mutable_lead() = base::ToDuration(_server.Now() - base::Clock::Now());
    try {
        base::WriteFile(_folder / "time", time.SerializeAsString(), 0600);
    } catch (const base::IoError& error) {  // the disk may be full for a while
        std::cerr << error.what() << "\n";
    }
}

base::UtcTime World::TurnOf(base::Ticks span, base::Ticks after) const {
    const base::UtcTime now = _server.Now();
    const base::UtcTime first = _began + after;
    return now < first ? first : first + (now - first) / span * span;
}

}  // namespace localserver
