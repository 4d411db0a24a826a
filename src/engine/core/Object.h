#pragma once

#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

namespace engine {

/// Base class of everything that a `Ref` can point to: nodes, components and graphics resources.
/// Main thread only.
class Object {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    virtual const std::string& Name() const { return _name; }
    virtual void SetName(std::string name) { _name = std::move(name); }

    /// Unique among all objects of the process, never 0.
    int InstanceId() const { return _instanceId; }

    /// True once the object has been destroyed. Its memory is freed at the end of the frame.
    bool Destroyed() const { return !IsAlive(_slot, _generation); }

protected:
    /// Makes every `Ref` to this object read null from now on.
    void Invalidate();

private:
    template <class T>
    friend class Ref;

    static bool IsAlive(std::uint32_t slot, std::uint32_t generation) {
        return Generations()[slot] == generation;
    }
    static std::vector<std::uint32_t>& Generations();

    std::string _name;
    int _instanceId;
    std::uint32_t _slot;
    std::uint32_t _generation;
};

/// A pointer to an object that is owned elsewhere. It reads null once the object has been
/// destroyed. `T` may also be an interface that the object implements.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T& target) : Ref(&target) {}
    Ref(T* target) : _target(target) {
        if (!target) return;
        const Object* object;
        if constexpr (std::is_convertible_v<T*, const Object*>) {
            object = target;
        } else {
            object = dynamic_cast<const Object*>(target);
        }
        _slot = object->_slot;
        _generation = object->_generation;
    }
    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other)
        : Ref(static_cast<T*>(other.Get())) {}

    T* Get() const { return _target && Object::IsAlive(_slot, _generation) ? _target : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    /// True if the object that this reference pointed to has been destroyed.
    bool IsLost() const { return _target && !Get(); }
    bool operator==(const Ref& other) const { return Get() == other.Get(); }
    bool operator==(const T* other) const { return Get() == other; }
    bool operator==(std::nullptr_t) const { return !Get(); }

private:
    T* _target = nullptr;
    std::uint32_t _slot = 0;
    std::uint32_t _generation = 0;
};

}  // namespace engine
