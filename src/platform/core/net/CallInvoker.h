#pragma once

#include <google/protobuf/message_lite.h>
#include <grpcpp/impl/codegen/status_code_enum.h>

#include <memory>
#include <optional>
#include <string>

#include "base/Cancellation.h"
#include "base/Task.h"
#include "base/UtcTime.h"
#include "platform/core/net/Metadata.h"

namespace platform {

/// A method of a service of the platform.
struct Method {
    /// The service with its package: "zek.services.clock.common.v1.ClockService".
    const char* Service;
    const char* Name;

    std::string FullName() const { return std::string("/") + Service + "/" + Name; }
};

/// What a caller may add to a call.
struct CallOptions {
    Metadata Headers;
    /// By `Clock::Uptime`.
    std::optional<base::Ticks> Deadline;
    base::CancellationToken Token;
    /// The call goes out without the player's credentials.
    bool SkipAuth = false;
    /// In which the call begins, whenever it is sent. The channel fills it in.
    std::string Session;
};

/// How a call ended.
struct CallOutcome {
    grpc::StatusCode Code = grpc::OK;
    std::string Detail;
    Metadata Headers;
    Metadata Trailers;
};

/// A unary call under way, seen without its messages. Any thread.
class CallControl {
public:
    virtual ~CallControl() = default;

    /// Fails before the call has ended; the error then names `what` the caller asked for.
    virtual CallOutcome Outcome(const char* what) const = 0;
    /// Cancels what still runs.
    virtual void Dispose() = 0;
};

struct UnaryHandle {
    /// Ends when the reply has arrived in the message given for it.
    base::Task<> Response;
    std::shared_ptr<CallControl> Control;
};

/// A streaming call under way. It takes one write and one read at a time. Any thread.
class MessageStream {
public:
    virtual ~MessageStream() = default;

    virtual base::Task<> Write(std::shared_ptr<const google::protobuf::MessageLite> message) = 0;
    /// Tells the server that no more messages will come.
    virtual base::Task<> CompleteWriting() = 0;
    /// False at the stream's end; a stream that the server failed gives an `RpcException`. After a
    /// malformed message, which gives a `FormatError`, the next one may be read.
    virtual base::Task<bool> Read(std::shared_ptr<google::protobuf::MessageLite> message) = 0;
    /// Cancels the call if it still runs.
    virtual void Dispose() = 0;
};

/// Starts calls. Service clients stand on it: `UnaryMethod` and its like add the messages' types.
/// Any thread.
class CallInvoker {
public:
    using ConstMessage = std::shared_ptr<const google::protobuf::MessageLite>;
    using MutableMessage = std::shared_ptr<google::protobuf::MessageLite>;

    virtual ~CallInvoker() = default;

    virtual UnaryHandle StartUnary(Method method, ConstMessage request, MutableMessage reply,
                                   CallOptions options) = 0;
    virtual std::shared_ptr<MessageStream> StartStream(Method method, CallOptions options) = 0;
};

}  // namespace platform
