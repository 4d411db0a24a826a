#pragma once

#include <chrono>
#include <cstdint>
#include <exception>
#include <string>

#include "base/Observable.h"
#include "base/Task.h"
#include "platform/core/net/Metadata.h"

namespace platform {

/// Adds headers to every call before it is sent, each attempt of a repeated one included. An error
/// fails the attempt; a `CustomException` fails the whole call.
class IOutgoingCallInterceptor {
public:
    virtual ~IOutgoingCallInterceptor() = default;
    /// `headers` lives until the task has ended. Any thread.
    virtual base::Task<> InterceptOutgoing(const std::string& service, const std::string& method,
                                           Metadata& headers) = 0;

    /// The one that lasts now, for a call that begins: all its attempts are told of it, by
    /// `OutgoingCall::IsOf`, since another player may have logged in between them.
    virtual std::string CurrentSession() const { return ""; }
};

/// Reads the reply headers of every unary call that succeeded.
class IIncomingCallInterceptor {
public:
    virtual ~IIncomingCallInterceptor() = default;
    /// Any thread. An error is logged and keeps nobody from the reply.
    virtual void InterceptIncoming(const std::string& service, const std::string& method,
                                   const Metadata& headers) = 0;
};

/// Turns a failed call's `RpcException` into the error that the caller is to see.
class IExceptionHandler {
public:
    virtual ~IExceptionHandler() = default;
    virtual std::exception_ptr ConvertException(const std::exception_ptr& rpcException) = 0;
};

class IQueryInflight {
public:
    virtual ~IQueryInflight() = default;
    virtual int64_t RequestsInFlight() const = 0;
};

/// How long one unary call took to be answered.
struct RequestTiming {
    std::string ServiceName;
    std::string MethodName;
    base::Ticks RequestTime;
};

class IRequestTimingObservable {
public:
    virtual ~IRequestTimingObservable() = default;
    /// Publishes on workers.
    virtual base::Observable<RequestTiming> RequestTimings() const = 0;
};

}  // namespace platform
