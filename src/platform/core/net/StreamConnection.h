#pragma once

#include "base/AsyncSemaphore.h"
#include "base/Clock.h"
#include "base/WorkerPool.h"
#include "platform/core/Logger.h"
#include "platform/core/net/ServiceClient.h"

namespace platform {

/// One open stream, for whoever writes at any time: the writes wait for each other. It takes one
/// read at a time. The logger must outlive it and what it has begun. Any thread.
template <class Request, class Reply>
class StreamConnection : public std::enable_shared_from_this<StreamConnection<Request, Reply>> {
public:
    StreamConnection(StreamCall<Request, Reply> call, platform::Logger& logger)
        : _call(std::move(call)), _logger(logger) {}

    /// None at the end. What is malformed is logged and skipped.
    base::Task<std::optional<Reply>> Next() {
        const auto self = this->shared_from_this();
        while (true) {
            try {
                co_return co_await _call.Next();
            } catch (const base::FormatError& error) {
                _logger.Logf(LogLevel::Error, "Skipping malformed message: {0}", error);
            }
        }
    }

    /// Fails where the stream has ended. Why it has is told to the reader.
    base::Task<> Write(Request request) {
        const auto self = this->shared_from_this();
        const auto permit = co_await _oneWrite.Acquire();
        co_await _call.Write(std::move(request));
    }

    /// For a server that answers once, after all that was written: gives its answer.
    base::Task<std::optional<Reply>> Complete() {
        const auto self = this->shared_from_this();
        {
            const auto permit = co_await _oneWrite.Acquire();
            co_await _call.CompleteWriting();
        }
        co_return co_await Next();
    }

    /// Ends the call at once.
    void Dispose() { _call.Dispose(); }

    /// Says good-bye to the server after all that was written, if that takes no time, and ends the
    /// call.
    base::Task<> Close() {
        const auto self = this->shared_from_this();
        co_await base::SwitchToWorker();
        base::CancellationSource waiting;
        const auto complete = [](std::shared_ptr<StreamConnection> c) -> base::Task<> {
            const auto permit = co_await c->_oneWrite.Acquire();
            co_await c->_call.CompleteWriting();
        };
        co_await base::WhenAny(complete(self),
                               base::Delay(std::chrono::seconds(1), waiting.Token()));
        waiting.Cancel();
        _call.Dispose();
    }

private:
    const StreamCall<Request, Reply> _call;
    platform::Logger& _logger;
    base::AsyncSemaphore _oneWrite;
};

}  // namespace platform
