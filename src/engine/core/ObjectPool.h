#pragma once

#include <functional>
#include <vector>

namespace engine {

/// Keeps returned objects for reuse.
template <class T>
class ObjectPool {
public:
    struct Actions {
        std::function<T()> Create;
        std::function<void(T&)> Take, Return, Destroy;  ///< may be empty
    };
    explicit ObjectPool(Actions actions, int capacity = 4, int maximum = 10000)
        : _actions(std::move(actions)), _maximum(static_cast<size_t>(maximum)) {
        _idle.reserve(static_cast<size_t>(capacity));
    }
    ObjectPool(const ObjectPool&) = delete;
    ~ObjectPool() { Clear(); }

    T Take() {
        if (_idle.empty()) {
            ++_made;
            T created = _actions.Create();
            if (_actions.Take) _actions.Take(created);
            return created;
        }
        T object = std::move(_idle.back());
        _idle.pop_back();
        if (_actions.Take) _actions.Take(object);
        return object;
    }

    /// Takes an object back, or destroys it if `maximum` objects are idle already.
    void Return(T object) {
        if (_actions.Return) _actions.Return(object);
        if (_idle.size() < _maximum) {
            _idle.push_back(std::move(object));
        } else {
            Discard(object);
        }
    }

    /// Destroys the idle objects.
    void Clear() {
        for (T& object : _idle) Discard(object);
        _idle.clear();
    }

    /// Returns the number of existing objects, both in use and idle.
    int CountMade() const { return _made; }

private:
    void Discard(T& object) {
        --_made;
        if (_actions.Destroy) _actions.Destroy(object);
    }

    Actions _actions;
    size_t _maximum;
    std::vector<T> _idle;
    int _made = 0;
};

}  // namespace engine
