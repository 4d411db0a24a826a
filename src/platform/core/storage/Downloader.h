#pragma once

#include <chrono>
#include <memory>
#include <string>

#include "base/Task.h"

namespace platform {

/// Downloads whole files by URL. Thread-safe.
class IDownloader {
public:
    virtual ~IDownloader() = default;
    virtual base::Task<std::string> Download(std::string url) = 0;
};

class HttpDownloader : public IDownloader {
public:
    base::Task<std::string> Download(std::string url) override;
};

/// The downloader that the game uses. Its errors include the URL.
class NorvuDownloader : public IDownloader {
public:
    base::Task<std::string> Download(std::string url) override;
};

/// Retries a download after connection and server errors, with a fixed delay.
class RetryDownloader : public IDownloader {
public:
    explicit RetryDownloader(std::shared_ptr<IDownloader> inner, int maxRetries = 5,
                             base::Ticks delay = std::chrono::milliseconds(500))
        : _inner(std::move(inner)), _maxRetries(maxRetries), _delay(delay) {}

    base::Task<std::string> Download(std::string url) override;

private:
    const std::shared_ptr<IDownloader> _inner;
    const int _maxRetries;
    const base::Ticks _delay;
};

}  // namespace platform
