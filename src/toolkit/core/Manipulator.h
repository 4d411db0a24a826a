#pragma once

#include <memory>

#include "base/DisposableCollection.h"

namespace toolkit {

class Element;

/// Behavior that can be added to an element and removed again, such as dragging. It belongs to its
/// creator, and ends when either the manipulator or the element is destroyed.
class Manipulator {
public:
    Manipulator() = default;
    Manipulator(const Manipulator&) = delete;
    Manipulator& operator=(const Manipulator&) = delete;
    virtual ~Manipulator() = default;

    Element* Target() const { return _target.lock().get(); }
    /// Null removes the manipulator from its element.
    void SetTarget(Element* target);

protected:
    /// Subscribes to the target's events. Add the subscriptions to `Subs`.
    virtual void RegisterCallbacksOnTarget() = 0;
    virtual void UnregisterCallbacksFromTarget() { Subs.Clear(); }

    base::DisposableCollection Subs;

private:
    std::weak_ptr<Element> _target;
};

}  // namespace toolkit
