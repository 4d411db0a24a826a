/*
 * Holds the process-wide source of push messages, at first one that has no token and publishes
 * nothing.
 */
#include "engine/services/PushMessaging.h"

namespace engine {
namespace {

class NoPushMessaging : public PushMessaging {
public:
    base::Observable<Message> Received() const override { return {}; }
    // Completes normally, so callers have to check for an empty token rather than wait for an
    // exception.
    base::Task<std::string> GetToken() override { co_return ""; }
    base::Observable<std::string> TokenReceived() const override { return {}; }
};

std::shared_ptr<PushMessaging>& Instance() {
    static std::shared_ptr<PushMessaging> instance = std::make_shared<NoPushMessaging>();
    return instance;
}

}  // namespace

PushMessaging& PushMessaging::Current() { return *Instance(); }
void PushMessaging::SetCurrent(std::shared_ptr<PushMessaging> messaging) {
    Instance() = std::move(messaging);
}

}  // namespace engine
