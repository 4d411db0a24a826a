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

/// False where the bytes don't make such a message, or none have come.
bool Parse(grpc::ByteBuffer& bytes, google::protobuf::MessageLite& message);

/// One connection to the platform, over TLS. Alone it sends each call once, for features that talk
/// to the server before or outside login; `Root::CallInvoker` adds retries and typed errors.
class Channel : public CallInvoker, public std::enable_shared_from_this<Channel> {
public:
    /// Throws an `ArgumentError` for an address that isn't an https URI and
    /// for additional headers that cannot be sent. `outgoing` may be none;
    /// else it must live until the channel is closed, and each call reads the entries it then has.
    Channel(const Config& config, const OutgoingInterceptors* outgoing);
    ~Channel();

    UnaryHandle StartUnary(Method method, ConstMessage request, MutableMessage reply,
                           CallOptions options) override;
    std::shared_ptr<MessageStream> StartStream(Method method, CallOptions options) override;

    /// Refuses new calls, cancels those under way and ends once the last of them has.
    base::Task<> Close();
    /// Cancelled by `Close`.
    base::CancellationToken Closing() const { return _closing.Token(); }

    /// What a call holds while it runs. Throws an `RpcException` once the channel is closed.
    class Running;
    std::shared_ptr<Running> Enter();

    /// How long a call without a deadline of its own waits for its answer.
    base::Ticks AnswerTimeout() const { return _answerTimeout; }
    /// The session of the login, as the interceptor that signs calls knows it.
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
