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

/// A reference to an asset of class `T`, or to any asset. It names the asset and doesn't keep it.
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

/// What content defines: immutable while simulations run, and shared by all of them. An asset class
/// lists its fields with OBJECT_FIELDS(Self, Parent, ...).
class AssetObject {
public:
    virtual ~AssetObject() = default;
    virtual const base::TypeInfo& Class() const = 0;
    /// After the fields are set, before anyone finds it.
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

/// The assets of all simulations, or, above it, those that one simulation made for itself. Belongs
/// to the thread that runs the simulations.
class AssetDatabase {
public:
    /// `components` are those that prototypes may have.
    AssetDatabase(std::span<const AssetClass> classes, const ComponentTable& components);
    /// What isn't found here is looked for in `parent`.
    explicit AssetDatabase(AssetDatabase& parent);
    ~AssetDatabase();
    AssetDatabase(const AssetDatabase&) = delete;

    /// Takes a list of assets: objects with "class", "path", if it was authored "id", and the
    /// fields. Each is made when it is first looked for. A reference is an identifier or a path.
    void AddContent(std::string_view json);
    /// Takes one made by code; it gets the identifier of its path unless it has one.
    template <class T>
    T& Add(std::unique_ptr<T> asset, std::string path) {
        T& added = *asset;
        AddObject(std::move(asset), std::move(path));
        return added;
    }

    /// Null for a null or unknown reference and for an asset of another class.
    template <class T>
    const T* Find(AssetRef<T> reference) {
        return As<T>(FindObject(reference.Id));
    }
    template <class T = AssetObject>
    const T* FindByPath(std::string_view path) {
        return As<T>(FindObject(IdOf(path)));
    }
    /// The one that config data names. The server writes identifiers as decimal numbers, content as
    /// hexadecimal ones, some of which have no letter.
    template <class T>
    const T* FindByGuid(std::string_view guid) {
        const AssetGuid decimal{base::ParseNumber<int64_t>(guid).value_or(0)};
        const T* const asset = Find(AssetRef<T>(decimal));
        return asset ? asset : Find(AssetRef<T>(AssetGuid::Parse(guid)));
    }
    /// Of an asset that may not be loaded yet; null if there is none.
    AssetGuid IdOf(std::string_view path) const;

    /// Drops what was made from content; it is made again when it is looked for. Does nothing while
    /// a simulation runs, for it may hold on to assets: the menus' does so during a whole fight and
    /// after.
    void Unload();

    /// All references that the value contains.
    static void AddReferences(const base::TypeInfo& type, const void* value,
                              std::vector<AssetGuid>& references);

    const ComponentTable& Components() const { return _components; }
    /// Reads a reference given as a path; false for other types and for paths that aren't there.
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
