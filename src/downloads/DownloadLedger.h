#pragma once

#include <map>
#include <set>
#include <span>
#include <string>

namespace downloads {

/// What has become of the keys of all jobs so far.
class DownloadLedger {
public:
    using Keys = std::span<const std::string>;

    bool AreDownloaded(Keys keys) const;
    bool AnyFailed(Keys keys) const;
    const std::string& LastFailureDetail() const { return _lastFailureDetail; }

    /// Forgets failures and retries, not downloads.
    void BeginFreshAttempt(Keys keys);
    void MarkDownloaded(Keys keys);
    void MarkFailed(Keys keys, std::string detail);

    /// Counts a retry of each key, and grants it when at least one of them had fewer than
    /// `maxRetries`.
    bool TryConsumeRetry(Keys keys, int maxRetries);

private:
    std::set<std::string> _downloaded, _failed;
    std::map<std::string, int> _retries;
    std::string _lastFailureDetail;
};

}  // namespace downloads
