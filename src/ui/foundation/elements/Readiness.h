#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Whether an element whose content comes late has it.
enum class ReadinessState { Uninitialized, NotReady, Ready };
ENUM_NAMES(ReadinessState, Uninitialized, NotReady, Ready)

struct ReadinessChangedEvent : toolkit::Event {
    explicit ReadinessChangedEvent(ReadinessState status) : Status(status) {}
    const ReadinessState Status;
};

/// An element's member that tells those above it when its state changes.
class ReadinessStatusEventEmitter {
public:
    explicit ReadinessStatusEventEmitter(toolkit::Element& element) : _element(element) {}

    ReadinessState Status() const { return _status; }
    void SetStatus(ReadinessState status);

private:
    toolkit::Element& _element;
    ReadinessState _status = ReadinessState::Uninitialized;
};

/// Follows all below an element that tell of their readiness. The element shows itself only while
/// all of them are ready, or a callback is told instead. Those above hear nothing of them. It is
/// made when its owner binds, and dropped when that is disposed. What isn't ready a second after
/// the last change is logged.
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

/// Shows itself when all below it is ready.
class BasicReadinessStatusHandler : public VisualElementWithSubscriptions {
protected:
    void Bind() override;
    void Dispose() override;

private:
    std::optional<ReadinessStatusHandler> _handler;
};

}  // namespace ui
