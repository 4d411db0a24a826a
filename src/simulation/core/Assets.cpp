/*
 * Stores assets by identifier and path and builds those from content when they are first looked
 * up. AddContent checks and keeps the JSON; FindObject later calls Load, which creates the object,
 * reads its fields and lets it finish in Loaded. Objects made by code go in ready-made. A
 * simulation's database searches itself first and then its parent, so shared assets are loaded
 * once, in the parent. The parent counts these databases and refuses to unload while there are
 * any.
 */
#include "simulation/core/Assets.h"

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Json.h"
#include "simulation/core/Prototypes.h"

namespace simulation {

struct AssetDatabase::Entry {
    AssetGuid Id;
    std::string Path;
    // Kept after loading, so that an unloaded asset can be built again.
    base::Json Content;  // null for an asset made by code
    std::unique_ptr<AssetObject> Asset;
    bool IsLoading = false;
};

AssetDatabase::AssetDatabase(std::span<const AssetClass> classes, const ComponentTable& components)
    : _components(components) {
    // The keys are views of the type names, which therefore have to outlive the database.
    for (const AssetClass& each : classes) _classes.emplace(each.Type->Name, each);
}

AssetDatabase::AssetDatabase(AssetDatabase& parent)
    : _components(parent._components), _parent(&parent) {
    // The parent must outlive this database, which uses its components and lowers the count again
    // at the end. The list of classes stays empty here, so content has to be added to the parent.
    ++_parent->_simulations;
}

AssetDatabase::~AssetDatabase() {
    if (_parent) --_parent->_simulations;
}

AssetGuid AssetDatabase::IdOf(std::string_view path) const {
    const auto found = _paths.find(std::string(path));
    if (found != _paths.end()) return found->second;
    return _parent ? _parent->IdOf(path) : AssetGuid();
}

void AssetDatabase::AddContent(std::string_view text) {
    for (base::Json& content : base::ParseJson(text)) {
        auto entry = std::make_unique<Entry>();
        // Removes the member as well as returning it, so that Load doesn't meet "path" and "id"
        // among the asset's fields. "class" stays, because Load needs it to choose what to make.
        const auto take = [&content](const char* member) {
            const auto found = content.find(member);
            std::string value = found == content.end() ? "" : found->get<std::string>();
            if (found != content.end()) content.erase(found);
            return value;
        };
        entry->Path = take("path");
        const std::string id = take("id");
        entry->Id = id.empty() ? AssetGuid::FromPath(entry->Path) : AssetGuid::Parse(id);
        if (entry->Path.empty() || !entry->Id) {
            throw base::FormatError("An asset has no path or no valid id: " + entry->Path + id);
        }
        // Checked now so that a wrong class is reported when content is added, and Load can rely
        // on finding it.
        if (!_classes.contains(content.value("class", ""))) {
            throw base::FormatError("Asset " + entry->Path + " has an unknown class");
        }
        entry->Content = std::move(content);
        const AssetGuid guid = entry->Id;
        if (!_paths.emplace(entry->Path, guid).second || _entries.contains(guid.Value)) {
            throw base::FormatError("Asset " + entry->Path + " is defined twice");
        }
        _entries.emplace(guid.Value, std::move(entry));
    }
}

void AssetDatabase::AddObject(std::unique_ptr<AssetObject> asset, std::string path) {
    if (!asset->Guid) asset->Guid = AssetGuid::FromPath(path);
    asset->Path = path;
    // Both lookups include the parent, so a simulation can't replace a shared asset with one of
    // its own under the same path or identifier.
    if (IdOf(path) || FindObject(asset->Guid)) {
        throw base::ArgumentError("Asset " + path + " already exists");
    }
    auto entry = std::make_unique<Entry>();
    entry->Id = asset->Guid;
    entry->Path = path;
    entry->Asset = std::move(asset);
    _paths.emplace(std::move(path), entry->Id);
    Entry& added = *_entries.emplace(entry->Id.Value, std::move(entry)).first->second;
    // By now the asset is in both tables, so Loaded can look it up in the database.
    added.Asset->Loaded(*this);
}

const AssetObject* AssetDatabase::FindObject(AssetGuid id) {
    if (!id) return nullptr;
    const auto found = _entries.find(id.Value);
    if (found == _entries.end()) return _parent ? _parent->FindObject(id) : nullptr;
    if (!found->second->Asset) Load(*found->second);
    return found->second->Asset.get();
}

void AssetDatabase::Load(Entry& entry) {
    // Reached when loading this asset led to a lookup of the same asset. Mere references don't
    // cause that: ReadReference resolves a path to an identifier without loading, so two assets
    // may refer to each other. The flag is left set for the outer call, which clears it when the
    // error passes through.
    if (entry.IsLoading) {
        throw base::InvalidOperationError("Asset " + entry.Path + " depends on itself");
    }
    entry.IsLoading = true;
    try {
        auto asset = _classes.at(entry.Content["class"].get<std::string>()).Make();
        asset->Guid = entry.Id;
        asset->Path = entry.Path;
        base::ReadJson(entry.Content, asset->Class(), asset.get(),
                       [this](const base::TypeInfo& type, const base::Json& json, void* value) {
                           if (&type != base::TypeOf<ComponentPrototypes>) {
                               // For false, the reader goes on with its usual handling, where the
                               // text is parsed as an identifier.
                               return ReadReference(type, json, value);
                           }
                           static_cast<ComponentPrototypes*>(value)->Read(json, *this);
                           return true;
                       });
        asset->Loaded(*this);
        // Stored last, so a failure leaves no half-built asset behind and the next lookup tries
        // again.
        entry.Asset = std::move(asset);
    } catch (const std::exception& error) {
        entry.IsLoading = false;
        // Each level adds its path, so an error in a nested asset shows the chain that led to it.
        throw base::FormatError("Asset " + entry.Path + ": " + error.what(),
                                std::current_exception());
    }
    entry.IsLoading = false;
}

bool AssetDatabase::ReadReference(const base::TypeInfo& type, const base::Json& json,
                                  void* value) const {
    if (type.Name != kAssetRefName || !json.is_string()) return false;
    const AssetGuid id = IdOf(json.get_ref<const std::string&>());
    if (id) *static_cast<AssetGuid*>(value) = id;
    return static_cast<bool>(id);
}

void AssetDatabase::Unload() {
    if (_simulations) return;
    for (auto& [id, entry] : _entries) {
        // Assets made by code have no content to be rebuilt from and must stay.
        if (!entry->Asset || entry->Content.is_null()) continue;
        entry->Asset->Disposed(*this);
        entry->Asset.reset();
    }
}

void AssetDatabase::AddReferences(const base::TypeInfo& type, const void* value,
                                  std::vector<AssetGuid>& references) {
    // Walk takes a mutable pointer, but the callback only reads. Null references are skipped and
    // repeated ones are kept. Prototypes are asked one by one for the references that they
    // contain.
    base::Walk(type, const_cast<void*>(value), [&](const base::TypeInfo& inner, void* part) {
        if (inner.Name == kAssetRefName) {
            const AssetGuid id = *static_cast<const AssetGuid*>(part);
            if (id) references.push_back(id);
        } else if (&inner == base::TypeOf<ComponentPrototypes>) {
            for (const auto& item : static_cast<const ComponentPrototypes*>(part)->Items) {
                item.AddReferences(references);
            }
        }
        return true;
    });
}

}  // namespace simulation
