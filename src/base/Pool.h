#pragma once

#include <functional>
#include <utility>
#include <vector>

namespace base {

/// A value that is passed to `dispose`, usually to return it to its pool, when the handle is
/// destroyed.
template <class T>
class DisposablePooledObject {
public:
    DisposablePooledObject(T value, std::function<void(T)> dispose)
        : _value(std::move(value)), _dispose(std::move(dispose)) {}
    DisposablePooledObject(DisposablePooledObject&& other) noexcept
        : _value(std::move(other._value)), _dispose(std::exchange(other._dispose, nullptr)) {}
    DisposablePooledObject& operator=(DisposablePooledObject other) noexcept {
        std::swap(_value, other._value);
        std::swap(_dispose, other._dispose);
        return *this;
    }
    ~DisposablePooledObject() {
        if (_dispose) {
            _dispose(std::move(_value));
        }
    }

    T& Value() { return _value; }

private:
    T _value;
    std::function<void(T)> _dispose;
};

/// Recycles objects to avoid an allocation for each event. The object released last is reused
/// first. Not thread-safe. Must outlive its handles.
template <class T>
class Pool {
public:
    /// Creates `capacity` objects in advance. `onReset` is called with each object that is
    /// released.
    Pool(int capacity, std::function<T()> onCreate, std::function<void(T&)> onReset = {})
        : _onCreate(std::move(onCreate)), _onReset(std::move(onReset)) {
        for (int i = 0; i < capacity; ++i) {
            _free.push_back(_onCreate());
        }
    }
    Pool(const Pool&) = delete;
    Pool& operator=(const Pool&) = delete;

    T Get() {
        if (_free.empty()) {
            return _onCreate();
        }
        T value = std::move(_free.back());
        _free.pop_back();
        return value;
    }

    void Release(T value) {
        if (_onReset) {
            _onReset(value);
        }
        _free.push_back(std::move(value));
    }

    /// Returns an object that is released when its handle is destroyed.
    DisposablePooledObject<T> GetDisposable() {
        return {Get(), [this](T value) { Release(std::move(value)); }};
    }

private:
    const std::function<T()> _onCreate;
    const std::function<void(T&)> _onReset;
    std::vector<T> _free;
};

}  // namespace base
