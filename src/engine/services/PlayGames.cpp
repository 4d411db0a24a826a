/*
 * Hands out one shared game service, which signs nobody in until `SetCurrent` supplies another.
 */
#include "engine/services/PlayGames.h"

namespace engine {
namespace {

class NoPlayGames : public PlayGames {
public:
    std::string ApplicationId() const override { return ""; }
    std::string WebClientId() const override { return ""; }
    bool IsAuthenticated() const override { return false; }
    // A refusal is a normal result, not an exception: callers get false here, and an empty code
    // from the method below.
    base::Task<bool> Authenticate() override { co_return false; }
    base::Task<std::string> RequestServerSideAccess() override { co_return ""; }
};

std::shared_ptr<PlayGames>& Instance() {
    // Created on first use, so `Current` works even while other statics are being initialized.
    static std::shared_ptr<PlayGames> instance = std::make_shared<NoPlayGames>();
    return instance;
}

}  // namespace

PlayGames& PlayGames::Current() { return *Instance(); }
void PlayGames::SetCurrent(std::shared_ptr<PlayGames> service) {
    Instance() = service ? std::move(service) : std::make_shared<NoPlayGames>();
}

}  // namespace engine
