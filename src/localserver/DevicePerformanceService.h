#pragma once

namespace localserver {

class Server;

/// Serves the performance profile in the config data, which is the same for all devices.
class DevicePerformanceService {
public:
    explicit DevicePerformanceService(Server& server);
};

}  // namespace localserver
