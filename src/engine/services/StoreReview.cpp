/*
 * Gives access to one shared review service; until `SetCurrent` supplies another, both of its
 * steps fail with the same exception.
 */
#include "engine/services/StoreReview.h"

#include "base/Exception.h"

namespace engine {
namespace {

class NoStoreReview : public StoreReview {
public:
    base::Task<std::shared_ptr<void>> RequestReviewFlow() override {
        throw Unavailable();
        // Never reached, but `co_return` makes this method a coroutine, so the exception goes to
        // the task's promise. Without it, the exception would leave the call itself, before there
        // is a task to await.
        co_return nullptr;
    }
    base::Task<> LaunchReviewFlow(std::shared_ptr<void>) override {
        throw Unavailable();
        co_return;
    }

private:
    static base::InvalidOperationError Unavailable() {
        return base::InvalidOperationError("This device has no store for reviews");
    }
};

std::shared_ptr<StoreReview>& Instance() {
    static std::shared_ptr<StoreReview> instance = std::make_shared<NoStoreReview>();
    return instance;
}

}  // namespace

StoreReview& StoreReview::Current() { return *Instance(); }
void StoreReview::SetCurrent(std::shared_ptr<StoreReview> service) {
    Instance() = service ? std::move(service) : std::make_shared<NoStoreReview>();
}

}  // namespace engine
