/*
 * Finds the sources to which a protobuf message refers, by reflection, and keeps results by buff
 * type and payload. `Collect` descends only into the fields that `WaysToSources` lists for a
 * message type, so branches that can't hold a source are skipped. These lists depend on the type
 * alone and have their own lock. The cache doesn't search: callers add what they found.
 */
#include "platform/buffs/BuffTemplateSources.h"

#include <set>

#include "zek/assets/buffs/common/buffs.pb.h"

namespace platform {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using zek::assets::buffs::common::BuffTemplateSource;

namespace {

// A type that was already seen counts as a dead end: it was searched in vain, or a call further up
// is still searching it. This also ends the recursion for types that contain themselves.
bool LeadsToSource(const Descriptor& type, std::set<const Descriptor*>& seen) {
    if (&type == BuffTemplateSource::descriptor()) return true;
    if (!seen.insert(&type).second) return false;
    for (int i = 0; i < type.field_count(); ++i) {
        const Descriptor* const inner = type.field(i)->message_type();
        if (inner && LeadsToSource(*inner, seen)) return true;
    }
    return false;
}

/// Returns the fields through which a source can be reached. The result is cached for each type.
const std::vector<const FieldDescriptor*>& WaysToSources(const Descriptor& type) {
    static std::mutex lock;
    static std::unordered_map<const Descriptor*, std::vector<const FieldDescriptor*>> known;
    const std::lock_guard guard(lock);
    const auto [found, isNew] = known.try_emplace(&type);
    if (isNew) {
        for (int i = 0; i < type.field_count(); ++i) {
            // Each field needs a fresh set. With a shared one, a second field of the same type
            // would be left out.
            std::set<const Descriptor*> seen;
            const Descriptor* const inner = type.field(i)->message_type();
            if (inner && LeadsToSource(*inner, seen)) found->second.push_back(type.field(i));
        }
    }
    // The reference outlives the lock, since entries are never erased and rehashing doesn't move
    // them.
    return found->second;
}

void Collect(const Message& message, BuffTemplateSources& sources) {
    const Descriptor& type = *message.GetDescriptor();
    if (&type == BuffTemplateSource::descriptor()) {
        const auto& source = static_cast<const BuffTemplateSource&>(message);
        if (!source.source().empty() && !source.key().empty()) {
            sources.emplace_back(source.source(), source.key());
        }
        return;
    }
    const google::protobuf::Reflection& reflection = *message.GetReflection();
    for (const FieldDescriptor* field : WaysToSources(type)) {
        if (field->is_repeated()) {
            for (int i = 0; i < reflection.FieldSize(message, field); ++i) {
                Collect(reflection.GetRepeatedMessage(message, field, i), sources);
            }
        } else if (reflection.HasField(message, field)) {
            // An unset field would yield the default message, and a type that contains itself
            // could then be followed without end.
            Collect(reflection.GetMessage(message, field), sources);
        }
    }
}

constexpr size_t kMostKnown = 20000;

}  // namespace

BuffTemplateSources FindBuffTemplateSources(const Message& payload) {
    BuffTemplateSources sources;
    Collect(payload, sources);
    return sources;
}

BuffTemplateSourcesCache::Sources BuffTemplateSourcesCache::Find(const std::string& buffType,
                                                                 const std::string& payload) const {
    const std::lock_guard guard(_lock);
    const auto found = _known.find(KeyView{buffType, payload});
    return found == _known.end() ? nullptr : found->second;
}

void BuffTemplateSourcesCache::Add(const std::string& buffType, const std::string& payload,
                                   Sources sources) {
    const std::lock_guard guard(_lock);
    // At 20000 entries the cache starts over. Lists already handed out live on through their
    // shared pointers.
    if (_known.size() >= kMostKnown) _known.clear();
    _known.emplace(Key{buffType, payload}, std::move(sources));
}

}  // namespace platform
