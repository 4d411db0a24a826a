#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engagement/reddots/RedDotKey.h"

namespace platform {
class Logger;
}  // namespace platform

namespace engagement {

/// An item that the player has seen, and the time. In the record of mutes, the id is a pattern.
struct RedDotAcknowledgement {
    std::string ID;
    int64_t AcknowledgedAtUnix = 0;

    bool operator==(const RedDotAcknowledgement&) const = default;
};

/// The names of the records: "zek.reddot.1.", the player's id, a period, and the dot's key. All
/// players without an id, or with a period in it, share the same records.
namespace RedDotStoreKeys {

inline constexpr const char* MutesRecord = "~mutes";

/// `record` is a dot's key or `MutesRecord`.
std::string Compose(const std::string& playerID, const std::string& record);
std::string PlayerSegment(const std::string& playerID);
bool IsOurs(std::string_view storeKey);
struct Parsed {
    std::string PlayerID;
    std::string Record;
};
std::optional<Parsed> TryParse(std::string_view storeKey);
/// Reserved names can't be the key of a dot.
inline bool IsReserved(std::string_view record) { return record.starts_with('~'); }

}  // namespace RedDotStoreKeys

/// Saves what players have seen and muted in the device's preferences. Unreadable records are
/// logged and treated as missing.
class RedDotStorePrefStore {
public:
    static constexpr const char* IndexKey = "zek.reddot.index";
    using Record = std::vector<RedDotAcknowledgement>;

    explicit RedDotStorePrefStore(platform::Logger& logger);

    /// Returns an empty record if there is none.
    Record Load(const std::string& storeKey) const;
    /// Saves the record. An empty record is deleted instead.
    void Save(const std::string& storeKey, const Record& record);
    void Delete(const std::string& storeKey);
    /// The keys of all records.
    std::vector<std::string> Keys() const { return {_index.begin(), _index.end()}; }
    /// Writes changes to disk.
    void Flush();

private:
    template <class T>
    T Read(const std::string& key) const;

    platform::Logger& _logger;
    std::set<std::string> _index;
    bool _isDirty = false;
};

}  // namespace engagement
