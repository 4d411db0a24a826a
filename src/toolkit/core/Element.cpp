/*
 * Maintains the element tree, connects subtrees to a panel and sends events through them.
 * Inserting links the whole subtree before any attach handler runs; removing notifies detach
 * handlers while everything is still linked, and only then unlinks. Both rely on `_panel`,
 * `_attachPending` and `_detachSent` to tell who still has to be notified. Handlers may change the
 * tree at any of these points, so the code holds shared pointers to the elements it works on and
 * checks their state again after each call.
 */
#include "toolkit/core/Element.h"

#include <algorithm>
#include <cassert>

#include "base/ClassName.h"
#include "base/Exception.h"
#include "base/MainThread.h"
#include "toolkit/core/ElementRare.h"
#include "toolkit/core/EventHandlers.h"
#include "toolkit/core/Manipulator.h"
#include "toolkit/core/Panel.h"
#include "toolkit/core/Pointers.h"
#include "toolkit/look/Drawing.h"

namespace toolkit {

// The name is computed once per class and then read from the map. An empty atom marks a class that
// is seen for the first time.
Atom TypeOf(const Element& element) {
    static std::unordered_map<const std::type_info*, Atom> known;
    Atom& type = known[&typeid(element)];
    if (type.Empty()) {
        const std::string qualified = base::ClassName(typeid(element));
        const bool own = qualified.starts_with("toolkit::");
        type = (own ? "ui:" : "") + std::string(detail::ClassName(qualified));
    }
    return type;
}

Element::Element() { assert(base::MainThread::IsCurrent()); }

Element::~Element() {
    assert(base::MainThread::IsCurrent());
    // Children and scheduled items can outlive the element if others hold them. Their plain
    // pointers back to it must be cleared.
    for (const ElementPtr& part : _parts) part->_parent = nullptr;
    if (_rare) {
        for (const ItemPtr& item : _rare->Items) item->_element = nullptr;
    }
}

// Allocates the seldom needed data on first use. Having it also makes the element take part in
// attach and detach notifications, see `Link`.
Element::Rare& Element::GetRare() {
    if (!_rare) _rare = std::make_unique<Rare>();
    return *_rare;
}

std::any& Element::UserData() { return GetRare().UserData; }

// Reads without allocating, unlike the setter.
uint32_t Element::UsageHints() const { return _rare ? _rare->UsageHints : 0; }
void Element::SetUsageHints(uint32_t hints) { GetRare().UsageHints = hints; }

void Element::SetName(Atom name) {
    if (name == _name) return;
    _name = name;
    MarkStyle(Subtree);
}

bool Element::HasClass(Atom name) const {
    return std::find(_classes.begin(), _classes.end(), name) != _classes.end();
}

void Element::AddClass(Atom name) {
    // A class is listed at most once, so `RemoveClass` needs to erase just one entry.
    if (name.Empty() || HasClass(name)) return;
    _classes.push_back(name);
    ClassChanged(name);
}

void Element::RemoveClass(Atom name) {
    const auto it = std::find(_classes.begin(), _classes.end(), name);
    if (it == _classes.end()) return;
    _classes.erase(it);
    ClassChanged(name);
}

// Goes through `RemoveClass`, so that `ClassChanged` runs for each class.
void Element::ClearClasses() {
    while (!_classes.empty()) RemoveClass(Atom(_classes.back()));
}

// `_disabled` holds only the element's own setting. Ancestors are consulted on each call, so
// disabling a parent needs no update of its descendants' flags.
bool Element::IsEnabled() const {
    for (const Element* e = this; e; e = e->_parent) {
        if (e->_disabled) return false;
    }
    return true;
}

void Element::SetEnabled(bool enabled) {
    if (_disabled == !enabled) return;
    _disabled = !enabled;
    MarkStyle(Subtree);
}

void Element::InsertPart(int index, ElementPtr part) {
    assert(base::MainThread::IsCurrent());
    if (!part) throw base::ArgumentError("The element to add is null");
    // `Contains` is also true for the element itself, so this rules out every cycle.
    if (part->Contains(*this)) {
        throw base::InvalidOperationError("An element can't be added to itself or its descendants");
    }
    // The index refers to the list before the move. In [A, B, C], inserting A at 2 means "before
    // C"; once A is gone, that is index 1, and the result is [B, A, C].
    if (part->_parent == this &&
        std::find(_parts.begin(), _parts.end(), part) - _parts.begin() < index) {
        --index;  // removing it shifts the parts behind it
    }
    part->RemoveFromHierarchy();
    // Clamped only now, because detach handlers run by the removal may have changed the number of
    // parts.
    index = std::clamp(index, 0, static_cast<int>(_parts.size()));
    _parts.insert(_parts.begin() + index, part);
    part->_parent = this;
    // Outside of a panel, nobody is notified yet. That happens when an ancestor is inserted into a
    // panel, because `Link` covers the whole subtree.
    if (!_panel) return;

    Panel& panel = *_panel;
    std::vector<ElementPtr> attached;
    // Collects the elements to notify before the first handler runs, so handlers find the subtree
    // completely linked.
    part->Link(&panel, attached);
    part->MarkStyle(Subtree);
    part->MarkForLayout();
    ++panel._dataChanges;
    for (const ElementPtr& element : attached) {
        // An earlier handler may have removed this element or moved it to another panel. `Unlink`
        // clears the pending flag, so it is skipped here.
        if (element->_panel != &panel || !element->_attachPending) continue;
        element->_attachPending = false;
        if (element->_rare) {
            for (size_t i = 0; i < element->_rare->Items.size(); ++i) {
                element->_rare->Items[i]->Arm();
            }
            element->ActivateBindings();
        }
        element->Send(AttachEvent());
    }
}

void Element::Link(Panel* panel, std::vector<ElementPtr>& attached) {
    _panel = panel;
    _dirtyStyle = 0;  // the caller marks the whole subtree
    _dirtyLayout = _dirtyDrawing = true;
    _detachSent = false;
    // Not possible in the constructor, where `typeid` would yield `Element` instead of the derived
    // class.
    if (_type.Empty()) _type = TypeOf(*this);
    // Elements without handlers and rare data have nothing to run on attaching, so they aren't
    // collected.
    if (_handlers || _rare) {
        _attachPending = true;
        attached.push_back(shared_from_this());
    }
    for (const ElementPtr& part : _parts) part->Link(panel, attached);
}

void Element::RemoveFromHierarchy() {
    // `_detaching` stops a handler from removing the same element again while its removal is in
    // progress.
    if (!_parent || _detaching) return;
    // The parent may hold the last reference, which is erased below.
    const ElementPtr self = shared_from_this();
    if (Panel* panel = _panel) {
        _detaching = true;
        // Resets the flag on every way out, including exceptions.
        struct Done {
            Element& element;
            ~Done() { element._detaching = false; }
        } done{*this};
        panel->Leaving(*this);
        // Repeated, because handlers may add elements, which must be notified, too.
        for (std::vector<ElementPtr> detached;; detached.clear()) {
            Walk([&](Element& e) {
                // Elements still waiting for their attach event get no detach event. `_detachSent`
                // excludes those already notified, so the loop ends once no new ones appear.
                if ((e._handlers || e._rare) && !e._attachPending && !e._detachSent) {
                    detached.push_back(e.shared_from_this());
                }
                return true;
            });
            if (detached.empty()) break;
            for (const ElementPtr& element : detached) {
                // A handler that ran before may have taken this element out of the panel.
                if (element->_panel != panel || element->_detachSent) continue;
                element->_detachSent = true;
                Panel::Guard("a detach handler", [&] { element->Send(DetachEvent()); });
            }
        }
    }
    auto& siblings = _parent->_parts;
    // Searched only after the handlers have run, because they may have reordered the siblings.
    siblings.erase(std::find(siblings.begin(), siblings.end(), self));
    _parent->MarkForLayout();
    _parent->MarkPlaced();
    _parent = nullptr;
    // A handler may have removed an ancestor, which has already unlinked this element, too.
    if (_panel) Unlink();
}

void Element::Unlink() {
    // Must come before `_panel` is cleared, since it is called on the panel.
    if (_rare) _panel->Forget(*this);
    _panel = nullptr;
    _attachPending = _detachSent = _customSent = false;
    _layout = _reported = NotPlaced;
    // Only the checked state survives. The other states are dropped with the panel.
    _states &= Checked;
    _drawing.reset();
    for (const ElementPtr& part : _parts) part->Unlink();
}

// Does nothing if `child` isn't a direct child of the content container.
void Element::Remove(Element& child) {
    if (child._parent == &ContentContainer()) child.RemoveFromHierarchy();
}

// Looks at the list anew in each round, so children added by detach handlers are removed as well.
void Element::Clear() {
    Element& content = ContentContainer();
    while (!content._parts.empty()) {
        const ElementPtr last = content._parts.back();
        last->RemoveFromHierarchy();
        if (last->_parent == &content) break;  // already being removed
    }
}

int Element::IndexOf(const Element& child) const {
    const auto& children = Children();
    const auto it = std::find_if(children.begin(), children.end(),
                                 [&](const ElementPtr& e) { return e.get() == &child; });
    return it == children.end() ? -1 : static_cast<int>(it - children.begin());
}

// Climbs from `other` to the root, so the cost depends on the depth and not on the size of the
// subtree.
bool Element::Contains(const Element& other) const {
    for (const Element* e = &other; e; e = e->_parent) {
        if (e == this) return true;
    }
    return false;
}

// Moves the element to its final position `index` while the others keep their order: in [A, B, C,
// D], moving A to 2 gives [B, C, A, D]. It stays attached, so no events are sent. Requires a
// parent and an index within its parts.
void Element::Reorder(int index) {
    auto& siblings = _parent->_parts;
    const auto from = std::find(siblings.begin(), siblings.end(), shared_from_this());
    const auto to = siblings.begin() + index;
    if (from == to) return;
    from < to ? std::rotate(from, from + 1, to + 1) : std::rotate(to, from, from + 1);
    _parent->MarkForLayout();
    _parent->MarkPlaced();
}

void Element::BringToFront() {
    if (_parent) Reorder(static_cast<int>(_parent->_parts.size()) - 1);
}

void Element::SendToBack() {
    if (_parent) Reorder(0);
}

void Element::PlaceBehind(Element& sibling) {
    if (!_parent || sibling._parent != _parent || &sibling == this) return;
    const int own = _parent->PartIndex(*this), other = _parent->PartIndex(sibling);
    // Moving forward shifts the sibling down by one. In [A, B, C], placing A behind C goes to 1
    // and gives [B, A, C]; placing C behind A goes to 0.
    Reorder(own < other ? other - 1 : other);
}

// Returns the number of parts if `part` isn't among them, so callers check the parent first.
int Element::PartIndex(const Element& part) const {
    return static_cast<int>(std::find_if(_parts.begin(), _parts.end(),
                                         [&](const ElementPtr& e) { return e.get() == &part; }) -
                            _parts.begin());
}

base::Subscription Element::AddHandler(const std::type_info& type, Phase phase,
                                       std::function<void(Event&)> handler) {
    if (!_handlers) _handlers = std::make_shared<EventHandlers>();
    const uint32_t id = _handlers->Add(type, phase, std::move(handler));
    // The subscription holds the handlers weakly, so it may outlive the element and doesn't keep
    // them alive.
    return base::Subscription([weak = std::weak_ptr(_handlers), id] {
        if (const auto handlers = weak.lock()) handlers->Remove(id);
    });
}

void Element::Run(Event& event, Phase phase) {
    if (!_handlers) return;
    event._currentTarget = this;
    // A handler may release the last reference to the element. The copy keeps the list alive until
    // the run is over.
    const auto keep = _handlers;
    keep->Run(event, phase, [&] { return !event._stoppedAtOnce; });
}

void Element::Send(Event& event) {
    event._target = this;
    // Cleared so that an event object can be sent more than once.
    event._stopped = event._stoppedAtOnce = false;
    const Travel travel = event.GetTravel();
    // No `shared_ptr` owns the element during its constructor or destructor, and `Dispatch` needs
    // one.
    if (weak_from_this().expired()) return;
    if (travel == Travel::TargetOnly && !_handlers) return;

    // Remembered because a handler may detach the element.
    Panel* const panel = _panel;
    Dispatch(event, travel);
    // Waits for the outermost event of the panel, so nested ones don't trigger this in between.
    if (panel && panel->_sending == 0) panel->_pointers->TellLostCaptures();
}

void Element::Dispatch(Event& event, Travel travel) {
    // Counts running events per panel. The destructor keeps the count right if a handler throws.
    struct Sending {
        explicit Sending(Panel* on) : panel(on) {
            if (panel) ++panel->_sending;
        }
        ~Sending() {
            if (panel) --panel->_sending;
        }
        Panel* panel;
    } sending(_panel);

    // The route is fixed before the first handler runs, and its shared pointers keep the elements
    // alive. Changes to the tree don't affect an event on its way.
    std::vector<ElementPtr> path;  // from the target to the root
    if (travel == Travel::TargetOnly) {
        path.push_back(shared_from_this());
    } else {
        path.reserve(16);
        for (Element* e = this; e; e = e->_parent) path.push_back(e->shared_from_this());
    }
    // Descendants of a disabled element count as disabled. They precede it in the path.
    size_t first = 0;
    if (event.NeedsEnabled()) {
        for (size_t i = 0; i < path.size(); ++i) {
            // The last hit is the topmost disabled element. For the path button, box, root with a
            // disabled box, `first` becomes 2 and only the root's handlers run.
            if (path[i]->_disabled) first = i + 1;
        }
    }
    // Runs from the root down to the parent of the target. The target itself is handled separately
    // below.
    for (size_t i = path.size(); i-- > std::max<size_t>(first, 1) && !event._stopped;) {
        path[i]->Run(event, Phase::Trickle);
    }
    if (first == 0 && !event._stopped) {
        path[0]->Run(event, Phase::Trickle);
        // On the target, stopping the event in the first phase still lets the second one run,
        // unless it was stopped at once.
        if (!event._stoppedAtOnce) path[0]->Run(event, Phase::Bubble);
    }
    if (travel == Travel::TrickleAndBubble) {
        for (size_t i = std::max<size_t>(first, 1); i < path.size() && !event._stopped; ++i) {
            path[i]->Run(event, Phase::Bubble);
        }
    }
}

// Relative to the element whose handler is running, so the value changes along the event's route.
Vector2 PointerEvent::LocalPosition() const { return CurrentTarget()->PanelToLocal(Position); }

void Element::Capture(int pointerId) {
    if (_panel) _panel->_pointers->Capture(pointerId, this);
}

void Element::Release(int pointerId) {
    // Checked first, so an element can't end the capture of another one.
    if (HasCapture(pointerId)) _panel->_pointers->Capture(pointerId, nullptr);
}

bool Element::HasCapture(int pointerId) const {
    return _panel && _panel->_pointers->Captor(pointerId) == this;
}

void Element::Focus() {
    // Silently ignored outside of a panel and if the element or an ancestor is disabled.
    if (_panel && _focusable && IsEnabled()) _panel->SetFocus(this);
}

void Element::Blur() {
    if (_panel && _panel->FocusedElement() == this) _panel->SetFocus(nullptr);
}

base::Subscription Element::OnDraw(std::function<void(DrawContext&)> draw) {
    auto& drawers = GetRare().Drawers;
    if (!drawers) drawers = std::make_shared<Rare::DrawCallbacks>();
    // New callbacks are appended with an id above the last one, so the list stays sorted by id and
    // in order of registration.
    const uint32_t id = drawers->empty() ? 1 : drawers->back().first + 1;
    drawers->emplace_back(id, std::move(draw));
    Repaint();
    return base::Subscription([weak = std::weak_ptr(drawers), id] {
        if (const auto all = weak.lock()) {
            std::erase_if(*all, [&](const auto& drawer) { return drawer.first == id; });
        }
    });
}

// The old target is still set while its callbacks are unregistered, and the new one is already set
// when they are registered, so both methods can use `Target()`. The reference is weak and doesn't
// keep the element alive.
void Manipulator::SetTarget(Element* target) {
    if (target == Target()) return;
    if (Target()) UnregisterCallbacksFromTarget();
    _target = target ? target->weak_from_this() : std::weak_ptr<Element>();
    if (target) RegisterCallbacksOnTarget();
}

ItemPtr Element::Schedule(std::function<void(TimerState)> action) {
    auto item = std::make_shared<ScheduledItem>(*this, std::move(action));
    GetRare().Items.push_back(item);
    // `InsertPart` arms the item again when the element enters a panel, so actions can be
    // scheduled before that.
    item->Arm();
    return item;
}

}  // namespace toolkit
