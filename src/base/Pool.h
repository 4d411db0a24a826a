#pragma once

#include <functional>
#include <utility>
#include <vector>

namespace base {

/// A value that goes back to where it came from when the handle is dropped.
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

/// Recycles objects, so that none is allocated for each event: the last one released is the next
/// one handed out. One thread at a time; outlives its handles.
template <class T>
class Pool {
public:
    /// Makes `capacity` objects at once. `onReset` sees each object that comes back.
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

    /// An object that is released with its handle.
    DisposablePooledObject<T> GetDisposable() {
        return {Get(), [this](T value) { Release(std::move(value)); }};
    }

private:
    const std::function<T()> _onCreate;
    const std::function<void(T&)> _onReset;
    std::vector<T> _free;
};

}  // namespace base
