#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Whether an element has finished loading its content.
enum class ReadinessState { Uninitialized, NotReady, Ready };
ENUM_NAMES(ReadinessState, Uninitialized, NotReady, Ready)

struct ReadinessChangedEvent : toolkit::Event {
    explicit ReadinessChangedEvent(ReadinessState status) : Status(status) {}
    const ReadinessState Status;
};

/// Holds an element's readiness and sends a `ReadinessChangedEvent` when it changes. Make it a
/// member of the element.
class ReadinessStatusEventEmitter {
public:
    explicit ReadinessStatusEventEmitter(toolkit::Element& element) : _element(element) {}

    ReadinessState Status() const { return _status; }
    void SetStatus(ReadinessState status);

private:
    toolkit::Element& _element;
    ReadinessState _status = ReadinessState::Uninitialized;
};

/// Tracks the readiness of an element's descendants. The element is visible only while all of them
/// are ready; if `OnReadinessStateChanged` is set, that is called instead. The descendants' events
/// don't propagate further up. Create the handler in `Bind` and destroy it in `Dispose`.
/// Descendants that still aren't ready one second after the last change are logged.
class ReadinessStatusHandler {
public:
    ReadinessStatusHandler(toolkit::Element& target, VisualElementEnvironment environment);
    ~ReadinessStatusHandler();
    ReadinessStatusHandler(const ReadinessStatusHandler&) = delete;

    std::function<void(ReadinessState)> OnReadinessStateChanged;

private:
    struct Tracked {
        std::weak_ptr<toolkit::Element> Element;
        ReadinessState State;
    };

    void Take(ReadinessChangedEvent& event);
    void ForgetDetached();
    void Update();
    void LogSlowOnes() const;
    ReadinessState Overall() const;

    toolkit::Element& _target;
    ReadinessState _last = ReadinessState::Uninitialized;
    std::vector<Tracked> _tracked;
    toolkit::ItemPtr _detachChecker, _timeout;
    base::Subscription _changes;
};

/// An element that is visible only while all its descendants are ready.
class BasicReadinessStatusHandler : public VisualElementWithSubscriptions {
protected:
    void Bind() override;
    void Dispose() override;

private:
    std::optional<ReadinessStatusHandler> _handler;
};

}  // namespace ui
