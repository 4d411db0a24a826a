#pragma once

#include "base/Exception.h"
#include "engine/assets/Catalog.h"
#include "engine/assets/WebRequest.h"

namespace engine {

/// No key of a request is in the catalog.
class InvalidKeyException : public base::Exception {
public:
    using Base = base::Exception;
    explicit InvalidKeyException(const std::string& keys)
        : Exception("InvalidKeyException: no asset has the key " + keys) {}
};

/// An asset or bundle was found but can't be given.
class ProviderException : public base::Exception {
public:
    using Base = base::Exception;
    ProviderException(std::string message, LocationPtr location, std::exception_ptr inner = nullptr)
        : Exception(std::move(message), std::move(inner)), Location(std::move(location)) {}

    const LocationPtr Location;
};

/// A bundle or catalog couldn't be fetched, or arrived damaged: another attempt may succeed.
class RemoteProviderException : public ProviderException {
public:
    using Base = ProviderException;
    /// `what` is "asset bundle NAME". A catalog has no location.
    RemoteProviderException(const std::string& what, LocationPtr location, WebRequestResult result)
        : ProviderException("RemoteProviderException: Unable to load " + what + ": " + result.Error,
                            std::move(location)),
          Result(std::move(result)) {}

    const WebRequestResult Result;
};

}  // namespace engine
