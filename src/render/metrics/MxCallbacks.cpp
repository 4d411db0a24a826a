/*
 * Runs registered functions in either order for as long as their owners exist, and logs each
 * distinct failure once.
 */
#include "render/metrics/MxCallbacks.h"

#include "engine/device/Log.h"

namespace render {

void MxFailures::Report(const char* name, const std::exception& error) {
    // Must be called from a catch block, as `std::current_exception` is null elsewhere.
    if (_reported.insert(std::string(name) + ": " + error.what()).second) {
        engine::Log::Exception(std::current_exception(), name);
    }
}

MxCallbacks MxCallbacks::BeginFrame, MxCallbacks::EndFrame;

void MxCallbacks::Register(std::weak_ptr<const void> owner, std::function<void()> action) {
    _callbacks.push_back(std::make_shared<Callback>(std::move(owner), std::move(action)));
}

void MxCallbacks::Invoke(bool reverse) {
    // The size is taken up front, so functions registered by an action wait for the next call.
    const size_t count = _callbacks.size();
    for (size_t i = 0; i < count; ++i) {
        // The action may register others and destroy its owner, so keep both alive.
        const auto callback = _callbacks[reverse ? count - 1 - i : i];
        const auto owner = callback->Owner.lock();
        if (!owner) continue;
        try {
            callback->Action();
        } catch (const std::exception& error) {
            _failures.Report("Frame callback", error);
        }
    }
    // Removal waits until the loop is over, as it would shift the indices.
    std::erase_if(_callbacks, [](const auto& callback) { return callback->Owner.expired(); });
}

}  // namespace render
