#pragma once

#include "base/Exception.h"
#include "engine/assets/Catalog.h"
#include "engine/assets/WebRequest.h"

namespace engine {

/// Thrown if the catalog has none of the requested keys.
class InvalidKeyException : public base::Exception {
public:
    using Base = base::Exception;
    explicit InvalidKeyException(const std::string& keys)
        : Exception("InvalidKeyException: no asset has the key " + keys) {}
};

/// Thrown if an asset or bundle exists but can't be loaded.
class ProviderException : public base::Exception {
public:
    using Base = base::Exception;
    ProviderException(std::string message, LocationPtr location, std::exception_ptr inner = nullptr)
        : Exception(std::move(message), std::move(inner)), Location(std::move(location)) {}

    const LocationPtr Location;
};

/// Thrown if a bundle or catalog couldn't be fetched or arrived damaged. Another attempt may
/// succeed.
class RemoteProviderException : public ProviderException {
public:
    using Base = ProviderException;
    /// `what` names the request, as in "asset bundle NAME". `location` is null for a catalog.
    RemoteProviderException(const std::string& what, LocationPtr location, WebRequestResult result)
        : ProviderException("RemoteProviderException: Unable to load " + what + ": " + result.Error,
                            std::move(location)),
          Result(std::move(result)) {}

    const WebRequestResult Result;
};

}  // namespace engine
