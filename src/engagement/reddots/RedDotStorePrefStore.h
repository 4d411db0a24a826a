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

/// Something that the player has seen, and when. In the record of mutes, a pattern.
struct RedDotAcknowledgement {
    std::string ID;
    int64_t AcknowledgedAtUnix = 0;

    bool operator==(const RedDotAcknowledgement&) const = default;
};

/// The names of the records: "zek.reddot.1.", the player, a dot and the dots' key. Players without
/// an id, and with one that has a dot in it, share one place.
namespace RedDotStoreKeys {

inline constexpr const char* MutesRecord = "~mutes";

/// `record` is a dots' key or `MutesRecord`.
std::string Compose(const std::string& playerID, const std::string& record);
std::string PlayerSegment(const std::string& playerID);
bool IsOurs(std::string_view storeKey);
struct Parsed {
    std::string PlayerID;
    std::string Record;
};
std::optional<Parsed> TryParse(std::string_view storeKey);
/// No dots' key is called so.
inline bool IsReserved(std::string_view record) { return record.starts_with('~'); }

}  // namespace RedDotStoreKeys

/// Keeps what players have seen, and muted, in the device's preferences. What can't be read there
/// is logged and counts as none.
class RedDotStorePrefStore {
public:
    static constexpr const char* IndexKey = "zek.reddot.index";
    using Record = std::vector<RedDotAcknowledgement>;

    explicit RedDotStorePrefStore(platform::Logger& logger);

    /// Empty where there is none.
    Record Load(const std::string& storeKey) const;
    /// Stores a record; an empty one is deleted.
    void Save(const std::string& storeKey, const Record& record);
    void Delete(const std::string& storeKey);
    /// The keys of all records.
    std::vector<std::string> Keys() const { return {_index.begin(), _index.end()}; }
    /// Writes what has changed to the disk.
    void Flush();

private:
    template <class T>
    T Read(const std::string& key) const;

    platform::Logger& _logger;
    std::set<std::string> _index;
    bool _isDirty = false;
};

}  // namespace engagement
