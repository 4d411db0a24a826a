#pragma once

#include <memory>
#include <string_view>
#include <vector>

namespace engine {

/// A registry of classes derived from `Root` that content can refer to by name. Each module
/// registers its classes at startup; tests register the ones that they use.
template <class Root>
class ClassTable {
public:
    template <class T>
    static void Add() {
        if (!Find(T::kTypeName)) Entries().push_back({T::kTypeName, &Make<T>});
    }
    template <class... T>
    requires(sizeof...(T) > 1) static void Add() { (Add<T>(), ...); }

    /// Returns null if no class of that name is registered.
    static std::unique_ptr<Root> Create(std::string_view name) {
        const Entry* entry = Find(name);
        return entry ? entry->Make() : nullptr;
    }

private:
    struct Entry {
        std::string_view Name;
        std::unique_ptr<Root> (*Make)();
    };
    template <class T>
    static std::unique_ptr<Root> Make() {
        return std::make_unique<T>();
    }
    static std::vector<Entry>& Entries() {
        static std::vector<Entry> entries;
        return entries;
    }
    static const Entry* Find(std::string_view name) {
        for (const Entry& entry : Entries()) {
            if (entry.Name == name) return &entry;
        }
        return nullptr;
    }
};

}  // namespace engine
