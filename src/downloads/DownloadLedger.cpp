/*
 * Keeps the outcomes of downloads in sets and the retry counts in a map, by key and not by job, so
 * jobs that share a key share its history.
 */
#include "downloads/DownloadLedger.h"

#include <algorithm>

namespace downloads {

bool DownloadLedger::AreDownloaded(Keys keys) const {
    return std::all_of(keys.begin(), keys.end(),
                       [&](const std::string& key) { return _downloaded.contains(key); });
}

bool DownloadLedger::AnyFailed(Keys keys) const {
    return std::any_of(keys.begin(), keys.end(),
                       [&](const std::string& key) { return _failed.contains(key); });
}

void DownloadLedger::BeginFreshAttempt(Keys keys) {
    for (const std::string& key : keys) {
        _failed.erase(key);
        _retries.erase(key);
    }
}

void DownloadLedger::MarkDownloaded(Keys keys) {
    for (const std::string& key : keys) {
        _downloaded.insert(key);
        _failed.erase(key);
    }
}

void DownloadLedger::MarkFailed(Keys keys, std::string detail) {
    _failed.insert(keys.begin(), keys.end());
    _lastFailureDetail = std::move(detail);
}

bool DownloadLedger::TryConsumeRetry(Keys keys, int maxRetries) {
    bool granted = false;
    // `|=` doesn't short-circuit, so each key is counted even after another has granted the retry.
    // With a limit of 1, {a, b} gets true and then false; {a, c} still gets true, through c.
    for (const std::string& key : keys) granted |= _retries[key]++ < maxRetries;
    return granted;
}

}  // namespace downloads
