#pragma once

#include <cstdint>
#include <cstring>
#include <new>
#include <type_traits>

#include "base/Fields.h"
#include "simulation/core/FrameHeap.h"

namespace simulation {

template <class T>
concept FrameValue = std::is_trivially_copyable_v<T> && alignof(T) <= 4 &&
                     (std::has_unique_object_representations_v<T> || std::is_empty_v<T>);

/// Handles of collections in the frame's heap; 0 is null. `Frame::Resolve` returns a view of the
/// collection.
template <class T>
struct QListPtr {
    uint32_t Handle = 0;
    explicit constexpr operator bool() const { return Handle != 0; }
    friend constexpr bool operator==(QListPtr, QListPtr) = default;
};
template <class K, class V>
struct QDictionaryPtr {
    uint32_t Handle = 0;
    explicit constexpr operator bool() const { return Handle != 0; }
    friend constexpr bool operator==(QDictionaryPtr, QDictionaryPtr) = default;
};
template <class T>
struct QHashSetPtr {
    uint32_t Handle = 0;
    explicit constexpr operator bool() const { return Handle != 0; }
    friend constexpr bool operator==(QHashSetPtr, QHashSetPtr) = default;
};

/// The part of a collection that doesn't depend on the element type. Freeing a collection clears it
/// to zero, so that a stale view of it reads as empty.
struct Collection {
    uint32_t NextFree;  // used only by the heap, while this block is free
    int32_t Count;
    int32_t Capacity;
    int32_t Used;  // dictionaries and sets: number of entries, including removed ones
    uint32_t Data;
    uint32_t DataSize;
    uint32_t Buckets;  // dictionaries and sets: for each bucket, the index + 1 of its first entry
    uint32_t Self;

    static uint32_t Create(FrameHeap& heap);
    static void Free(FrameHeap& heap, uint32_t handle);

    FrameHeap& Heap() {
        return *reinterpret_cast<FrameHeap*>(reinterpret_cast<char*>(this) - Self);
    }
    template <class T>
    T* At(int index) {
        return Heap().At<T>(Data) + index;
    }

    // Lists.
    void Reserve(int capacity, uint32_t elementSize);
    void* Insert(int index, uint32_t elementSize);
    void Remove(int index, uint32_t elementSize);

    // Dictionaries and sets. An entry starts with a link, followed by the key.
    struct Entry {
        static constexpr int32_t kRemoved = -1;
        int32_t Next;  // the index + 1 of the next entry in the bucket
        const void* Key() const { return this + 1; }
    };
    struct Layout {
        uint32_t EntrySize;
        uint32_t KeySize;
    };
    /// Rebuilds the tables with the new capacity, without the removed entries.
    void ReserveEntries(int capacity, Layout layout);
    /// Returns null if the key doesn't exist.
    Entry* Find(const void* key, Layout layout);
    /// The key must not exist yet.
    Entry* Add(const void* key, Layout layout);
    bool RemoveKey(const void* key, Layout layout);

    [[noreturn]] static void ThrowIndex(int index, int count);
    [[noreturn]] static void ThrowNull();
    [[noreturn]] static void ThrowExists();
};

/// The common base of list, dictionary and set views. A null handle reads as an empty collection.
class CollectionView {
public:
    explicit CollectionView(Collection* collection) : _collection(collection) {}

    int Count() const { return _collection ? _collection->Count : 0; }
    bool IsEmpty() const { return Count() == 0; }

protected:
    Collection& Existing() const {
        if (!_collection) Collection::ThrowNull();
        return *_collection;
    }

    Collection* _collection;
};

/// A view of a list in the frame. Adding elements can move the others in memory, so look an element
/// up again after a signal. Elements may be added and removed during a range-based `for` loop.
template <FrameValue T>
class QList : public CollectionView {
public:
    using CollectionView::CollectionView;

    T& operator[](int index) const {
        if (static_cast<uint32_t>(index) >= static_cast<uint32_t>(Count())) {
            Collection::ThrowIndex(index, Count());
        }
        return *_collection->At<T>(index);
    }
    T& Add(const T& value) const { return Insert(Existing().Count, value); }
    T& Insert(int index, const T& value) const {
        const T copy = value;  // `value` may refer to an element of this list
        return *new (Existing().Insert(index, sizeof(T))) T(copy);
    }
    void RemoveAt(int index) const { Existing().Remove(index, sizeof(T)); }
    /// Removes the element by moving the last one into its place.
    void RemoveAtUnordered(int index) const {
        (*this)[index] = (*this)[Count() - 1];
        RemoveAt(Count() - 1);
    }
    int IndexOf(const T& value) const {
        for (int i = 0; i < Count(); ++i) {
            if (std::memcmp(_collection->At<T>(i), &value, sizeof(T)) == 0) return i;
        }
        return -1;
    }
    bool Contains(const T& value) const { return IndexOf(value) >= 0; }
    /// Removes the first element that is equal to `value`. Returns false if there is none.
    bool Remove(const T& value) const {
        const int index = IndexOf(value);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    void Clear() const {
        while (Count()) RemoveAt(Count() - 1);
    }

    struct End {};
    struct Iterator {
        const QList* List;
        int Index;
        T& operator*() const { return (*List)[Index]; }
        void operator++() { ++Index; }
        bool operator!=(End) const { return Index < List->Count(); }
    };
    Iterator begin() const { return {this, 0}; }
    End end() const { return {}; }
};

/// The common base of dictionary and set views. Iteration follows the order in which the keys were
/// added.
template <class Entry>
class EntryView : public CollectionView {
public:
    using CollectionView::CollectionView;

    struct End {};
    struct Iterator {
        Collection* Of;
        int Index;

        Entry& At() const { return *Of->At<Entry>(Index); }
        decltype(auto) operator*() const { return At().Item(); }
        bool operator!=(End) const { return Of && Index < Of->Used; }
        void operator++() {
            ++Index;
            SkipRemoved();
        }
        void SkipRemoved() {
            while (*this != End{} && At().Next == Collection::Entry::kRemoved) ++Index;
        }
    };
    Iterator begin() const {
        Iterator first{_collection, 0};
        first.SkipRemoved();
        return first;
    }
    End end() const { return {}; }

protected:
    Entry* Find(const void* key, Collection::Layout layout) const {
        return _collection ? reinterpret_cast<Entry*>(_collection->Find(key, layout)) : nullptr;
    }
    Entry* Insert(const void* key, Collection::Layout layout) const {
        return reinterpret_cast<Entry*>(Existing().Add(key, layout));
    }
};

template <FrameValue K, FrameValue V>
struct DictionaryEntry {
    int32_t Next;
    K Key;
    V Value;
    FIELDS(DictionaryEntry, Key, Value)

    DictionaryEntry& Item() { return *this; }
};

template <FrameValue T>
struct HashSetEntry {
    int32_t Next;
    T Value;
    FIELDS(HashSetEntry, Value)

    const T& Item() const { return Value; }
};

/// A view of a dictionary in the frame. Adding a key can move the values in memory.
template <FrameValue K, FrameValue V>
class QDictionary : public EntryView<DictionaryEntry<K, V>> {
public:
    static constexpr Collection::Layout kLayout{sizeof(DictionaryEntry<K, V>), sizeof(K)};
    using EntryView<DictionaryEntry<K, V>>::EntryView;

    /// Returns null if the key doesn't exist.
    V* TryGet(const K& key) const {
        auto* entry = this->Find(&key, kLayout);
        return entry ? &entry->Value : nullptr;
    }
    bool Contains(const K& key) const { return TryGet(key) != nullptr; }
    /// Throws if the key already exists.
    V& Add(const K& key, const V& value) const {
        if (Contains(key)) Collection::ThrowExists();
        return this->Insert(&key, kLayout)->Value = value;
    }
    V& Set(const K& key, const V& value) const { return GetOrAdd(key) = value; }
    /// Returns the value of the key. If the key doesn't exist, it is added with a value of zero.
    V& GetOrAdd(const K& key) const {
        V* value = TryGet(key);
        return value ? *value : this->Insert(&key, kLayout)->Value;
    }
    bool Remove(const K& key) const {
        return this->_collection && this->_collection->RemoveKey(&key, kLayout);
    }
};

/// A view of a set in the frame.
template <FrameValue T>
class QHashSet : public EntryView<HashSetEntry<T>> {
public:
    static constexpr Collection::Layout kLayout{sizeof(HashSetEntry<T>), sizeof(T)};
    using EntryView<HashSetEntry<T>>::EntryView;

    bool Contains(const T& value) const { return this->Find(&value, kLayout) != nullptr; }
    /// Returns false if the set already contained the value.
    bool Add(const T& value) const {
        if (Contains(value)) return false;
        this->Insert(&value, kLayout);
        return true;
    }
    bool Remove(const T& value) const {
        return this->_collection && this->_collection->RemoveKey(&value, kLayout);
    }
};

/// The type names by which field lists recognize collection handles. The element type is in
/// `TypeInfo::Element`.
inline constexpr char kListName[] = "QListPtr";
inline constexpr char kDictionaryName[] = "QDictionaryPtr";
inline constexpr char kHashSetName[] = "QHashSetPtr";
inline bool IsCollection(const base::TypeInfo& type) {
    return type.Name == kListName || type.Name == kDictionaryName || type.Name == kHashSetName;
}

}  // namespace simulation

template <class T>
struct base::TypeInfoOf<simulation::QListPtr<T>> {
    static constexpr TypeInfo Value{.Kind = TypeInfo::Kinds::Integer,
                                    .IsPlain = true,
                                    .Size = 4,
                                    .Name = simulation::kListName,
                                    .Element = TypeOf<T>};
};
template <class K, class V>
struct base::TypeInfoOf<simulation::QDictionaryPtr<K, V>> {
    static constexpr TypeInfo Value{.Kind = TypeInfo::Kinds::Integer,
                                    .IsPlain = true,
                                    .Size = 4,
                                    .Name = simulation::kDictionaryName,
                                    .Element = TypeOf<simulation::DictionaryEntry<K, V>>};
};
template <class T>
struct base::TypeInfoOf<simulation::QHashSetPtr<T>> {
    static constexpr TypeInfo Value{.Kind = TypeInfo::Kinds::Integer,
                                    .IsPlain = true,
                                    .Size = 4,
                                    .Name = simulation::kHashSetName,
                                    .Element = TypeOf<simulation::HashSetEntry<T>>};
};
