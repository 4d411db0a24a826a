#pragma once

#include <memory>

#include "base/Observable.h"
#include "base/Task.h"
#include "engine/core/GameServices.h"

namespace game {

/// Adds the latest log messages to crash reports. Exceptions in the log are also reported
/// individually.
class CrashReportInitializer : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "CrashReportInitializer";

    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override;

private:
    base::Task<> Start();

    std::shared_ptr<base::Subscription> _log;  ///< exists while the service is running
};

}  // namespace game
