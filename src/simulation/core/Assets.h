#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/AssetGuid.h"
#include "base/Text.h"
#include "simulation/core/Types.h"

namespace simulation {

class AssetDatabase;
class AssetObject;
class ComponentTable;

using base::AssetGuid;

/// A reference to an asset of class `T`, or to an asset of any class. It holds only the identifier
/// and doesn't keep the asset loaded.
template <class T = AssetObject>
struct AssetRef {
    AssetGuid Id;

    constexpr AssetRef() = default;
    constexpr explicit AssetRef(AssetGuid id) : Id(id) {}
    AssetRef(const T* asset) : Id(asset ? asset->Guid : AssetGuid()) {}
    template <class Other>
    constexpr AssetRef(AssetRef<Other> other) : Id(other.Id) {}

    explicit constexpr operator bool() const { return static_cast<bool>(Id); }
    std::string ToString() const { return Id.ToString(); }
};
template <class A, class B>
constexpr bool operator==(AssetRef<A> a, AssetRef<B> b) {
    return a.Id == b.Id;
}

/// The base class of the assets that content defines. Assets are immutable while simulations run,
/// and all simulations share them. An asset class lists its fields with OBJECT_FIELDS(Self, Parent,
/// ...).
class AssetObject {
public:
    virtual ~AssetObject() = default;
    virtual const base::TypeInfo& Class() const = 0;
    /// Called after the fields are set and before the asset can be found.
    virtual void Loaded(AssetDatabase&) {}
    virtual void Disposed(AssetDatabase&) {}

    AssetGuid Guid;
    std::string Path;
    FIELDS(AssetObject)
};

struct AssetClass {
    const base::TypeInfo* Type;
    std::unique_ptr<AssetObject> (*Make)();
};
template <class T>
constexpr AssetClass AssetClassOf() {
    return {base::TypeOf<T>,
            []() -> std::unique_ptr<AssetObject> { return std::make_unique<T>(); }};
}

/// Finds assets by identifier or path. One database holds the assets shared by all simulations;
/// each simulation has its own on top of it, for the assets that it creates itself. Must be used on
/// the thread that runs the simulations.
class AssetDatabase {
public:
    /// `components` lists the components that prototypes may have.
    AssetDatabase(std::span<const AssetClass> classes, const ComponentTable& components);
    /// Creates a simulation's own database. Assets that it doesn't have are looked up in `parent`.
    explicit AssetDatabase(AssetDatabase& parent);
    ~AssetDatabase();
    AssetDatabase(const AssetDatabase&) = delete;

    /// Adds the assets of a JSON array. Each element has "class", "path", optionally "id", and the
    /// asset's fields. A reference is written as an identifier or a path. An asset is loaded when
    /// it is first looked up.
    void AddContent(std::string_view json);
    /// Adds an asset created by code. If it has no identifier, it gets one derived from its path.
    template <class T>
    T& Add(std::unique_ptr<T> asset, std::string path) {
        T& added = *asset;
        AddObject(std::move(asset), std::move(path));
        return added;
    }

    /// Returns null for a null or unknown reference, and if the asset is of another class.
    template <class T>
    const T* Find(AssetRef<T> reference) {
        return As<T>(FindObject(reference.Id));
    }
    template <class T = AssetObject>
    const T* FindByPath(std::string_view path) {
        return As<T>(FindObject(IdOf(path)));
    }
    /// Returns the asset that an identifier in configuration data refers to. The server writes
    /// identifiers in decimal and content writes them in hexadecimal. Since some hexadecimal ones
    /// contain no letter, both readings are tried.
    template <class T>
    const T* FindByGuid(std::string_view guid) {
        const AssetGuid decimal{base::ParseNumber<int64_t>(guid).value_or(0)};
        const T* const asset = Find(AssetRef<T>(decimal));
        return asset ? asset : Find(AssetRef<T>(AssetGuid::Parse(guid)));
    }
    /// Returns the identifier of the asset at `path`, or a null one if there is none. Doesn't load
    /// the asset.
    AssetGuid IdOf(std::string_view path) const;

    /// Unloads the assets that come from content; each is loaded again when it is next looked up.
    /// Does nothing while a simulation exists, because it may hold pointers to assets. The
    /// simulation of the menus, for example, exists during a fight and after it.
    void Unload();

    /// Appends all asset references that the value contains to `references`.
    static void AddReferences(const base::TypeInfo& type, const void* value,
                              std::vector<AssetGuid>& references);

    const ComponentTable& Components() const { return _components; }
    /// Reads a reference that is given as a path. Returns false for other types and unknown paths.
    bool ReadReference(const base::TypeInfo& type, const nlohmann::ordered_json& json,
                       void* value) const;

private:
    struct Entry;

    template <class T>
    static const T* As(const AssetObject* asset) {
        return asset && base::IsA(asset->Class(), *base::TypeOf<T>) ? static_cast<const T*>(asset)
                                                                    : nullptr;
    }
    const AssetObject* FindObject(AssetGuid id);
    void AddObject(std::unique_ptr<AssetObject> asset, std::string path);
    void Load(Entry& entry);

    const ComponentTable& _components;
    AssetDatabase* _parent = nullptr;
    int _simulations = 0;
    std::unordered_map<std::string_view, AssetClass> _classes;
    std::unordered_map<int64_t, std::unique_ptr<Entry>> _entries;
    std::unordered_map<std::string, AssetGuid> _paths;
};

inline constexpr char kAssetRefName[] = "AssetRef";

}  // namespace simulation

template <>
struct base::TypeInfoOf<simulation::AssetGuid> {
    static constexpr TypeInfo Value{
        .Kind = TypeInfo::Kinds::Text,
        .IsPlain = true,
        .Size = 8,
        .Name = simulation::kAssetRefName,
        .GetText =
            [](const void* id) {
                return static_cast<const simulation::AssetGuid*>(id)->ToString();
            },
        .SetText =
            [](void* id, std::string_view text) {
                auto& guid = *static_cast<simulation::AssetGuid*>(id);
                guid = simulation::AssetGuid::Parse(text);
                return guid || text.empty() || text == "0";
            }};
};
template <class T>
struct base::TypeInfoOf<simulation::AssetRef<T>> : TypeInfoOf<simulation::AssetGuid> {};
