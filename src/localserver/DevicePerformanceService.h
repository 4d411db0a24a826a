#pragma once

namespace localserver {

class Server;

/// Tells what the players' devices bear: the same of all, as the config has it.
class DevicePerformanceService {
public:
    explicit DevicePerformanceService(Server& server);
};

}  // namespace localserver
