#pragma once

#include <string>

#include "base/Fields.h"
#include "platform/core/Config.h"

namespace game {

/// How to reach the platform and to log in to it.
struct ZEKConfig {
    /// For configs that name no server: the one that runs beside the program. `main` may set it.
    static inline std::string DefaultDevUrl = "https://localhost:50026";

    std::string Url;  ///< empty for the default one
    std::string Cert;
    std::string Namespace;
    std::string Authenticator = "guest";
    std::string Signature;
    std::string Language = "en-US";
    std::string SnapshotID;
    /// The service of the maker's accounts, unless the server names it: where it is, and the word
    /// by which it knows the game.
    std::string AccountUrl, AccountSecret;
    FIELDS(ZEKConfig, Url, Cert, Namespace, Authenticator, Signature, Language, SnapshotID,
           AccountUrl, AccountSecret)

    const std::string& ServerUrl() const { return Url.empty() ? DefaultDevUrl : Url; }
    platform::Config ToZekSDKConfig() const;
};

}  // namespace game
