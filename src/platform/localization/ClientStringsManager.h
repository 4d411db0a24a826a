#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/ConcurrentMap.h"
#include "base/SingletonWithObservable.h"
#include "base/Task.h"
#include "zek/assets/client_strings/common/client_strings.fwd.h"

namespace platform {

class IEmbeddedAssetLoader;

/// The strings of the client's own screens in the player's language. Their ids start with "ID_" and
/// contain no lower-case letters. Any other text stands for itself, so callers can pass whatever
/// they want to show. Strings are available before there is a `Root`: those packed into the app,
/// which are later replaced by the server's.
///
/// The manager is created on the main thread. Strings may be read and added on any thread.
class ClientStringsManager : public base::SingletonWithObservable<ClientStringsManager> {
public:
    using StringForLookupBank = zek::assets::client_strings::common::StringForLookupBank;

    static bool IsClientStringID(std::string_view text);

    /// If there is no such string, returns "MISSING: " and the id, so that the error is visible on
    /// the screen.
    std::string GetStringForID(const std::string& id) const;
    /// Returns nullopt if there is no such string.
    std::optional<std::string> TryGetStringForID(const std::string& id) const;
    /// Calls `callback` immediately with the string. Creates the manager if necessary.
    static void GetLocalizedTextForID(const std::string& id,
                                      const std::function<void(const std::string&)>& callback);

    /// Adds strings, replacing those with the same ids.
    void AddStringsFromBank(const StringForLookupBank& bank);
    void Reset() { _stringsByID.Clear(); }

    /// Adds the strings that are packed into the app for this language. Once this has succeeded,
    /// further calls do nothing, whatever the language. Creates the manager if necessary.
    static base::Task<> InitializeAndLoadEmbeddedStringBanks(
        std::shared_ptr<IEmbeddedAssetLoader> loader, std::string assetPrefix,
        std::string language);

private:
    base::ConcurrentMap<std::string, std::string> _stringsByID;
    bool _embeddedStringLoaded = false;
};

}  // namespace platform
