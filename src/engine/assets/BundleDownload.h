#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/assets/AssetSystem.h"

namespace engine {

/// Fetches bundles into the cache, a few at a time, and stops at the first failure. Destroying the
/// object cancels the transfers that are under way and keeps the finished bundles. Main thread
/// only.
class BundleDownload {
public:
    explicit BundleDownload(std::vector<LocationPtr> bundles);
    ~BundleDownload();
    BundleDownload(const BundleDownload&) = delete;

    std::int64_t TotalBytes() const { return _totalBytes; }
    std::int64_t DownloadedBytes() const;
    float Percent() const;

    bool IsDone() const { return _done.IsDone(); }
    std::exception_ptr Error() const { return _done.Error(); }

private:
    struct State;
    static base::Task<> FetchSome(std::shared_ptr<State> state);

    std::int64_t _totalBytes = 0;
    std::shared_ptr<State> _state;
    base::Task<> _done;
};

}  // namespace engine
