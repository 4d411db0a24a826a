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
                auto reply = co_await _call.Next();
                if (!reply) _ended.TrySetResult();
                co_return reply;
            } catch (const base::FormatError& error) {
                _logger.Logf(LogLevel::Error, "Skipping malformed message: {0}", error);
            } catch (...) {
                _ended.TrySetResult();
                throw;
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
    /// call. What was written last may be lost by that, unless this waits for the server to end the
    /// stream, too; then somebody must read until the end.
    base::Task<> Close(bool awaitServer = false) {
        const auto self = this->shared_from_this();
        co_await base::SwitchToWorker();
        base::CancellationSource waiting;
        const auto complete = [](std::shared_ptr<StreamConnection> c, bool await) -> base::Task<> {
            {
                const auto permit = co_await c->_oneWrite.Acquire();
                co_await c->_call.CompleteWriting();
            }
            if (await) co_await c->_ended.Task();
        };
        co_await base::WhenAny(complete(self, awaitServer),
                               base::Delay(std::chrono::seconds(1), waiting.Token()));
        waiting.Cancel();
        _call.Dispose();
        _ended.TrySetResult();
    }

private:
    const StreamCall<Request, Reply> _call;
    platform::Logger& _logger;
    base::AsyncSemaphore _oneWrite;
    const base::TaskCompletionSource<> _ended;  ///< as the reader sees it
};

}  // namespace platform
