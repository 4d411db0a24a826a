#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "base/Cancellation.h"
#include "platform/core/net/CallInvoker.h"
#include "platform/core/net/Interceptors.h"

namespace grpc {
class ByteBuffer;
class Channel;
class ClientContext;
}  // namespace grpc

namespace platform {

struct Config;

using OutgoingInterceptors = std::vector<std::shared_ptr<IOutgoingCallInterceptor>>;

/// Parses a message. Returns false if the bytes are malformed or missing.
bool Parse(grpc::ByteBuffer& bytes, google::protobuf::MessageLite& message);

/// A TLS connection to the platform. By itself it sends each call once, for features that talk to
/// the server before or outside login; `Root::CallInvoker` adds retries and typed errors.
class Channel : public CallInvoker, public std::enable_shared_from_this<Channel> {
public:
    /// Throws an `ArgumentError` if the configured URL isn't an https URI or if an additional
    /// header can't be sent. `outgoing` may be null; otherwise it must live until the channel is
    /// closed, and each call uses the interceptors that it contains at that time.
    Channel(const Config& config, const OutgoingInterceptors* outgoing);
    ~Channel();

    UnaryHandle StartUnary(Method method, ConstMessage request, MutableMessage reply,
                           CallOptions options) override;
    std::shared_ptr<MessageStream> StartStream(Method method, CallOptions options) override;

    /// Refuses new calls, cancels pending ones and completes when the last of them has ended.
    base::Task<> Close();
    /// Cancelled by `Close`.
    base::CancellationToken Closing() const { return _closing.Token(); }

    /// Held by each call while it runs, so that `Close` can wait for it. `Enter` throws an
    /// `RpcException` once the channel is closed.
    class Running;
    std::shared_ptr<Running> Enter();

    /// The timeout of calls without their own deadline.
    base::Ticks AnswerTimeout() const { return _answerTimeout; }
    /// Returns the current login session, as known to the interceptor that signs calls.
    std::string CurrentSession() const;

    /// Writes the headers of a call, credentials included, and its other options into `context`.
    base::Task<> Prepare(Method method, CallOptions options, grpc::ClientContext& context);
    const std::shared_ptr<grpc::Channel>& Connection() const { return _connection; }

private:
    const std::shared_ptr<grpc::Channel> _connection;
    const base::Ticks _answerTimeout;
    const OutgoingInterceptors* const _outgoing;
    const Metadata _additionalHeaders;
    base::CancellationSource _closing;
    std::mutex _lock;
    std::shared_ptr<Running> _running;
};

}  // namespace platform
