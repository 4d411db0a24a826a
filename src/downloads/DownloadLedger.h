#pragma once

#include <map>
#include <set>
#include <span>
#include <string>

namespace downloads {

/// Remembers for each key whether it was downloaded, failed or was retried, across all jobs.
class DownloadLedger {
public:
    using Keys = std::span<const std::string>;

    bool AreDownloaded(Keys keys) const;
    bool AnyFailed(Keys keys) const;
    const std::string& LastFailureDetail() const { return _lastFailureDetail; }

    /// Forgets the keys' failures and retries, but not that they were downloaded.
    void BeginFreshAttempt(Keys keys);
    void MarkDownloaded(Keys keys);
    void MarkFailed(Keys keys, std::string detail);

    /// Counts a retry of each key. Returns true if at least one of them had been retried fewer than
    /// `maxRetries` times before.
    bool TryConsumeRetry(Keys keys, int maxRetries);

private:
    std::set<std::string> _downloaded, _failed;
    std::map<std::string, int> _retries;
    std::string _lastFailureDetail;
};

}  // namespace downloads
