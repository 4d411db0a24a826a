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

/// A method of one of the platform's services.
struct Method {
    /// The service's name with its package, such as "zek.services.clock.common.v1.ClockService".
    const char* Service;
    const char* Name;

    std::string FullName() const { return std::string("/") + Service + "/" + Name; }
};

/// Optional settings of a call.
struct CallOptions {
    Metadata Headers;
    /// An absolute time in terms of `Clock::Uptime`.
    std::optional<base::Ticks> Deadline;
    base::CancellationToken Token;
    /// Sends the call without the player's credentials.
    bool SkipAuth = false;
    /// The caller handles a missing response itself, for example by repeating the call later with
    /// the same nonce. Otherwise the player may be asked what to do.
    bool HandlesNoResponse = false;
    /// The login session in which the call was started, even if it is sent later. Set by the
    /// channel.
    std::string Session;
};

/// How a call ended.
struct CallOutcome {
    grpc::StatusCode Code = grpc::OK;
    std::string Detail;
    Metadata Headers;
    Metadata Trailers;
};

/// Controls a unary call in progress, whatever its message types. Thread-safe.
class CallControl {
public:
    virtual ~CallControl() = default;

    /// Throws if the call hasn't ended yet; the error then names `what` the caller asked for.
    virtual CallOutcome Outcome(const char* what) const = 0;
    /// Cancels the call if it is still running.
    virtual void Dispose() = 0;
};

struct UnaryHandle {
    /// Completes when the reply has been written to the message that was passed for it.
    base::Task<> Response;
    std::shared_ptr<CallControl> Control;
};

/// A streaming call in progress. Only one write and one read may be pending at a time. Thread-safe.
class MessageStream {
public:
    virtual ~MessageStream() = default;

    virtual base::Task<> Write(std::shared_ptr<const google::protobuf::MessageLite> message) = 0;
    /// Tells the server that no more messages will come.
    virtual base::Task<> CompleteWriting() = 0;
    /// Returns false at the end of the stream. Fails with an `RpcException` if the server failed
    /// the call, and with a `FormatError` for a malformed message, after which the next one may be
    /// read.
    virtual base::Task<bool> Read(std::shared_ptr<google::protobuf::MessageLite> message) = 0;
    /// Cancels the call if it is still running.
    virtual void Dispose() = 0;
};

/// Starts calls. Service clients are built on it: `UnaryMethod` and similar classes add the message
/// types. Thread-safe.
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
