#pragma once

#include <memory>

#include "base/Observable.h"
#include "base/Task.h"
#include "engine/core/GameServices.h"

namespace game {

/// Lets crash reports bring along what the log said before. An error in the log is reported by
/// itself.
class CrashReportInitializer : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "CrashReportInitializer";

    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override;

private:
    base::Task<> Start();

    std::shared_ptr<base::Subscription> _log;  ///< while it is started
};

}  // namespace game
