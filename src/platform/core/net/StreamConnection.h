#pragma once

#include "base/AsyncSemaphore.h"
#include "base/Clock.h"
#include "base/WorkerPool.h"
#include "platform/core/Logger.h"
#include "platform/core/net/ServiceClient.h"

namespace platform {

/// An open stream that may be written to at any time: writes are queued. Only one read may be
/// pending at a time. The logger must outlive the connection and its pending operations.
/// Thread-safe.
template <class Request, class Reply>
class StreamConnection : public std::enable_shared_from_this<StreamConnection<Request, Reply>> {
public:
    StreamConnection(StreamCall<Request, Reply> call, platform::Logger& logger)
        : _call(std::move(call)), _logger(logger) {}

    /// Returns the next message, or nullopt at the end of the stream. Malformed messages are logged
    /// and skipped.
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

    /// Fails if the stream has ended. The reason is reported to the reader.
    base::Task<> Write(Request request) {
        const auto self = this->shared_from_this();
        const auto permit = co_await _oneWrite.Acquire();
        co_await _call.Write(std::move(request));
    }

    /// Ends the client's side of the stream and returns the reply of a server that replies only
    /// once.
    base::Task<std::optional<Reply>> Complete() {
        const auto self = this->shared_from_this();
        {
            const auto permit = co_await _oneWrite.Acquire();
            co_await _call.CompleteWriting();
        }
        co_return co_await Next();
    }

    /// Cancels the call immediately.
    void Dispose() { _call.Dispose(); }

    /// Ends the client's side of the stream after all pending writes, then cancels the call. This
    /// takes a second at most. The last messages may be lost unless `awaitServer` is set, which
    /// also waits for the server to end the stream; somebody must then keep reading until the end.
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
    /// Completed when the reader reaches the end of the stream.
    const base::TaskCompletionSource<> _ended;
};

}  // namespace platform
