#pragma once

#include <string>

#include "base/Fields.h"
#include "platform/core/Config.h"

namespace game {

/// How to connect and log in to the platform.
struct ZEKConfig {
    /// Used by configs without a `Url`. By default a server on this device; `main` may change it.
    static inline std::string DefaultDevUrl = "https://localhost:50026";

    std::string Url;  ///< empty for `DefaultDevUrl`
    std::string Cert;
    std::string Namespace;
    std::string Authenticator = "guest";
    std::string Signature;
    std::string Language = "en-US";
    std::string SnapshotID;
    /// URL of the account service and the client secret that identifies the game there. Used unless
    /// the server provides them.
    std::string AccountUrl, AccountSecret;
    FIELDS(ZEKConfig, Url, Cert, Namespace, Authenticator, Signature, Language, SnapshotID,
           AccountUrl, AccountSecret)

    const std::string& ServerUrl() const { return Url.empty() ? DefaultDevUrl : Url; }
    platform::Config ToZekSDKConfig() const;
};

}  // namespace game
