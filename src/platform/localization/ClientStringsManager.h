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

/// The texts of the client's own screens in the player's language. Their ids begin with "ID_"; any
/// other text stands for itself, so that callers may hand in whatever they are to show. There are
/// texts before there is a `Root`: those packed into the app, which the server's later replace.
///
/// It is made on the main thread; the texts may be read and added on any.
class ClientStringsManager : public base::SingletonWithObservable<ClientStringsManager> {
public:
    using StringForLookupBank = zek::assets::client_strings::common::StringForLookupBank;

    static constexpr std::string_view ClientStringsPrefix = "ID_";
    static bool IsClientStringID(std::string_view id) {
        return id.starts_with(ClientStringsPrefix);
    }

    /// "MISSING: " and the id, for all to see, where there is no such text.
    std::string GetStringForID(const std::string& id) const;
    /// None where there is no such text.
    std::optional<std::string> TryGetStringForID(const std::string& id) const;
    /// Makes the manager if there is none yet.
    static void GetLocalizedTextForID(const std::string& id,
                                      const std::function<void(const std::string&)>& callback);

    /// A text replaces an earlier one of the same id.
    void AddStringsFromBank(const StringForLookupBank& bank);
    void Reset() { _stringsByID.Clear(); }

    /// Adds the texts that are packed into the app for the language; once this has succeeded it
    /// does nothing any more, whatever the language. Makes the manager if there is none yet.
    static base::Task<> InitializeAndLoadEmbeddedStringBanks(
        std::shared_ptr<IEmbeddedAssetLoader> loader, std::string assetPrefix,
        std::string language);

private:
    base::ConcurrentMap<std::string, std::string> _stringsByID;
    bool _embeddedStringLoaded = false;
};

}  // namespace platform
