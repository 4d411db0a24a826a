#pragma once

#include <memory>

#include "base/DisposableCollection.h"

namespace toolkit {

class Element;

/// Behaviour that is added to an element and taken off again, such as a drag. Its owner keeps it;
/// it ends with its owner or its element, whichever goes first.
class Manipulator {
public:
    Manipulator() = default;
    Manipulator(const Manipulator&) = delete;
    Manipulator& operator=(const Manipulator&) = delete;
    virtual ~Manipulator() = default;

    Element* Target() const { return _target.lock().get(); }
    /// None takes it off.
    void SetTarget(Element* target);

protected:
    /// Subscribes to the target's events, into `Subs`.
    virtual void RegisterCallbacksOnTarget() = 0;
    virtual void UnregisterCallbacksFromTarget() { Subs.Clear(); }

    base::DisposableCollection Subs;

private:
    std::weak_ptr<Element> _target;
};

}  // namespace toolkit
