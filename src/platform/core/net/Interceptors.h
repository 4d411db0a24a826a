#pragma once

#include <chrono>
#include <cstdint>
#include <exception>
#include <string>

#include "base/Observable.h"
#include "base/Task.h"
#include "platform/core/net/Metadata.h"

namespace platform {

/// Adds headers to every call before it is sent, including each retry. An error fails the attempt;
/// a `CustomException` fails the whole call.
class IOutgoingCallInterceptor {
public:
    virtual ~IOutgoingCallInterceptor() = default;
    /// `headers` stays valid until the task has completed. Called on any thread.
    virtual base::Task<> InterceptOutgoing(const std::string& service, const std::string& method,
                                           Metadata& headers) = 0;

    /// Returns the current login session, or an empty string. It is read when a call starts and
    /// passed on to all its attempts (see `OutgoingCall::IsOf`), because another player may log in
    /// between them.
    virtual std::string CurrentSession() const { return ""; }
};

/// Reads the reply headers of every successful unary call.
class IIncomingCallInterceptor {
public:
    virtual ~IIncomingCallInterceptor() = default;
    /// Called on any thread. Errors are logged and don't affect the reply.
    virtual void InterceptIncoming(const std::string& service, const std::string& method,
                                   const Metadata& headers) = 0;
};

/// Converts a failed call's `RpcException` into the error that the caller receives.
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
    /// Publishes on worker threads.
    virtual base::Observable<RequestTiming> RequestTimings() const = 0;
};

}  // namespace platform
