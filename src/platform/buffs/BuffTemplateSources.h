#pragma once

#include <google/protobuf/message.h>

#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace platform {

/// The sources to which a template's payload refers, as pairs of type and key.
using BuffTemplateSources = std::vector<std::pair<std::string, std::string>>;

/// Returns all sources in the payload that have a type and a key, in the order of the fields.
BuffTemplateSources FindBuffTemplateSources(const google::protobuf::Message& payload);

/// Caches the sources of payloads, whichever templates contain them. Thread-safe.
class BuffTemplateSourcesCache {
public:
    using Sources = std::shared_ptr<const BuffTemplateSources>;

    /// Returns null if the payload isn't in the cache.
    Sources Find(const std::string& buffType, const std::string& payload) const;
    void Add(const std::string& buffType, const std::string& payload, Sources sources);

private:
    struct Key {
        std::string Type, Payload;
        bool operator==(const Key&) const = default;
    };
    struct KeyView {
        const std::string &Type, &Payload;
    };
    struct Hash {
        using is_transparent = void;
        size_t operator()(const KeyView& key) const {
            return std::hash<std::string>()(key.Payload) * 31 + std::hash<std::string>()(key.Type);
        }
        size_t operator()(const Key& key) const { return (*this)(KeyView{key.Type, key.Payload}); }
    };
    struct Equal {
        using is_transparent = void;
        template <class A, class B>
        bool operator()(const A& a, const B& b) const {
            return a.Type == b.Type && a.Payload == b.Payload;
        }
    };

    mutable std::mutex _lock;
    std::unordered_map<Key, Sources, Hash, Equal> _known;
};

}  // namespace platform
