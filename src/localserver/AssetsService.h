#pragma once

#include <google/protobuf/message.h>

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/UtcTime.h"
#include "zek/assets/data/common/chunker.pb.h"
#include "zek/services/data/game/v1/assets.pb.h"

namespace localserver {

class ContentServer;
class Server;
class World;

/// Puts an asset into a chunk, in the place of one of the same type and id.
void PutAsset(zek::assets::data::common::Chunk& chunk, const std::string& typeId,
              const std::string& id, const std::string& bytes);

/// The config data: one chunk for each system, which is named after the manager that reads it.
/// Other features read the definitions in it. Systems whose names begin with "server-" are for them
/// alone. Any thread.
class AssetsService {
public:
    using GetAssetsResponse = zek::services::data::game::v1::GetAssetsResponse;

    /// Clients download the chunks from `content`; without it the service gives them out itself.
    explicit AssetsService(Server& server, ContentServer* content = nullptr);

    void Put(const std::string& system, const std::string& id,
             const google::protobuf::Message& asset);
    /// Takes the files "<system>.chunk" of the folder, and those for other languages below it.
    /// "<system>@53h.chunk" has more for that system, which is there for so long, and again with
    /// the next server that starts.
    void Load(const std::filesystem::path& folder);

    /// The definition of that type and id, in whatever system; null when there is none. With a
    /// language its texts are in that one, where they are there.
    template <class Asset>
    std::shared_ptr<const Asset> Find(const std::string& id, const std::string& language = {}) {
        return std::static_pointer_cast<const Asset>(Find(Asset::default_instance(), id, language));
    }
    /// All definitions of that type, by their ids.
    template <class Asset>
    std::map<std::string, std::shared_ptr<const Asset>> All(const std::string& language = {}) {
        std::map<std::string, std::shared_ptr<const Asset>> all;
        for (const std::string& id : Ids(Asset::default_instance())) {
            all[id] = Find<Asset>(id, language);
        }
        return all;
    }

    /// Changes the definition in every language.
    template <class Asset>
    void Change(const std::string& id, const std::function<void(Asset&)>& change) {
        Change(Asset::default_instance(), id,
               [&change](google::protobuf::Message& asset) { change(static_cast<Asset&>(asset)); });
    }

    /// Calls `change` once that time has come, before any definition is read from then on. Clients
    /// ask for the index anew then.
    void ChangeAt(base::UtcTime time, std::function<void()> change);

    /// When the asset is gone; none where it stays.
    template <class Asset>
    std::optional<base::UtcTime> EndOf(const std::string& id) {
        return EndOf(Asset::default_instance(), id);
    }

    /// What a client in that language is to have now. A changed chunk has a new id.
    GetAssetsResponse Index(const std::string& language = {});

private:
    using MessagePtr = std::shared_ptr<const google::protobuf::Message>;
    void ForgetWhatIsOver();
    /// Not under the lock.
    void ChangeWhatIsDue();
    MessagePtr Find(const google::protobuf::Message& type, const std::string& id,
                    const std::string& language);
    void Change(const google::protobuf::Message& type, const std::string& id,
                const std::function<void(google::protobuf::Message&)>& change);
    std::optional<base::UtcTime> EndOf(const google::protobuf::Message& type,
                                       const std::string& id);
    std::vector<std::string> Ids(const google::protobuf::Message& type);
    /// The system's data in the language, or else as they are.
    const zek::assets::data::common::Chunk& ChunkIn(const std::string& language,
                                                    const std::string& system) const;

    const Server& _server;
    const World& _world;
    ContentServer* const _content;
    std::mutex _lock;
    std::map<std::string, zek::assets::data::common::Chunk> _systems;
    std::map<std::string, base::UtcTime> _ends;  ///< of those that don't stay
    std::multimap<base::UtcTime, std::function<void()>> _changes;
    /// Those that say something else in a language, by that and their names.
    std::map<std::pair<std::string, std::string>, zek::assets::data::common::Chunk> _translated;
    std::map<std::string, zek::assets::data::common::Chunk> _indexed;  ///< by their ids
    /// By types, ids and languages.
    std::map<std::tuple<std::string, std::string, std::string>, MessagePtr> _read;
};

}  // namespace localserver
