#include "platform/core/storage/Downloader.h"

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "base/HttpClient.h"

namespace platform {

namespace {

bool IsTransient(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const base::IoError&) {
        return true;
    } catch (...) {
        return false;
    }
}

/// A free function, because the downloader may be destroyed before the download ends.
base::Task<std::string> DownloadWithRetries(std::shared_ptr<IDownloader> inner, int maxRetries,
                                            base::Ticks delay, std::string url) {
    for (int attempt = 1;; ++attempt) {
        std::exception_ptr error;
        try {
            co_return co_await inner->Download(url);
        } catch (...) {
            error = std::current_exception();
        }
        if (attempt > maxRetries || !IsTransient(error)) {
            throw base::Exception(
                base::CompositeFormat("Failed to download {0} after {1} attempts", url, attempt),
                error);
        }
        co_await base::Delay(delay);
    }
}

}  // namespace

base::Task<std::string> HttpDownloader::Download(std::string url) {
    base::HttpReply reply = co_await base::SendHttp({.Url = std::move(url)});
    co_return std::move(reply.Body);
}

base::Task<std::string> NorvuDownloader::Download(std::string url) {
    try {
        base::HttpReply reply = co_await base::SendHttp({.Url = url});
        co_return std::move(reply.Body);
    } catch (const base::HttpError& error) {
        throw base::HttpError(error.Failure, "Failed to download " + url + ": " + error.what(),
                              error.Status, error.Reason, error.Body);
    }
}

base::Task<std::string> RetryDownloader::Download(std::string url) {
    return DownloadWithRetries(_inner, _maxRetries, _delay, std::move(url));
}

}  // namespace platform
