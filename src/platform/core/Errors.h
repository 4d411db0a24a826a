#pragma once

#include <grpcpp/impl/codegen/status_code_enum.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "platform/core/net/Metadata.h"
#include "zek/assets/proto2any/common/any.fwd.h"
#include "zek/services/errors/common/v1/errors.fwd.h"
#include "zek/services/framework/common/richerror.fwd.h"

namespace platform {

/// Returns the code's name, such as "NotFound" for `grpc::NOT_FOUND`, or its number if it has no
/// name.
std::string NameOf(grpc::StatusCode code);

/// A failed call, as reported by the connection.
class RpcException : public base::Exception {
public:
    using Base = base::Exception;
    RpcException(grpc::StatusCode code, const std::string& detail, Metadata trailers = {});

    grpc::StatusCode Code() const { return _code; }
    const std::string& Detail() const { return _detail; }
    const Metadata& Trailers() const { return _trailers; }

private:
    grpc::StatusCode _code;
    std::string _detail;
    Metadata _trailers;
};

/// A call that the client abandoned before sending it. Such a call isn't retried.
class UnsentException : public RpcException {
public:
    using Base = RpcException;
    using RpcException::RpcException;
};

/// Base class of the errors that the server describes in a call's details. Such a call isn't
/// retried.
class CustomException : public base::Exception {
public:
    using Base = base::Exception;
    explicit CustomException(std::string message) : Exception(std::move(message)) {}
};

/// An error detail of a type that has no registered exception class.
class GenericErrorException : public base::Exception {
public:
    using Base = base::Exception;
    using Status = zek::services::framework::common::Status;
    using Any = zek::assets::proto2any::common::Any;
    GenericErrorException(const Status& status, const Any& details);

    const Status& ErrorStatus() const { return *_status; }
    const Any& ErrorDetails() const { return *_details; }

private:
    std::shared_ptr<const Status> _status;
    std::shared_ptr<const Any> _details;
};

/// A call that failed with two or more error details.
class MultiErrorException : public CustomException {
public:
    using Base = CustomException;
    explicit MultiErrorException(std::vector<std::exception_ptr> errors);

    const std::vector<std::exception_ptr>& Errors() const { return _errors; }

private:
    std::vector<std::exception_ptr> _errors;
};

/// An error whose text is meant for the player.
class LocalizedErrorException : public CustomException {
public:
    using Base = CustomException;
    explicit LocalizedErrorException(const std::string& localizedMessage);
    explicit LocalizedErrorException(
        const zek::services::errors::common::v1::LocalizedErrorDetails& details);

    std::string LocalizedMessage;
    std::optional<std::string> LocalizedTitle;
    std::string CtaLink;
    std::string CtaLocalizedText;
    bool Expected = false;
};

/// Thrown when an item arrives although none is expected.
template <class T>
class UnexpectedItemException : public base::Exception {
public:
    using Base = base::Exception;
    explicit UnexpectedItemException(T item)
        : Exception(base::CompositeFormat("Received unexpected item: {0}", item)),
          Item(std::move(item)) {}

    T Item;
};

namespace ErrorFormatting {

/// Formats a connection error for developers: the status code and the details, wrapped at
/// whitespace into lines of at most `targetLineLength` characters.
std::string ConvertRpcExceptionToError(const std::string& prefix, const RpcException& error,
                                       int targetLineLength);

}  // namespace ErrorFormatting

}  // namespace platform
