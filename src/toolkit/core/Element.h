#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "base/Fields.h"
#include "base/Subscription.h"
#include "toolkit/core/Data.h"
#include "toolkit/core/Event.h"
#include "toolkit/core/LayoutState.h"
#include "toolkit/core/Scheduler.h"
#include "toolkit/core/TypeName.h"
#include "toolkit/look/Atom.h"
#include "toolkit/look/Geometry.h"
#include "toolkit/look/Style.h"

namespace toolkit {

class Attributes;
class DrawContext;
class Drawing;
class Element;
class EventHandlers;
class Panel;
class StyleSheet;
using ElementPtr = std::shared_ptr<Element>;
using StyleSheetPtr = std::shared_ptr<const StyleSheet>;

enum class Picking : uint8_t { Position, Ignore };
ENUM_NAMES(Picking, Position, Ignore)

/// The custom properties that style sheets set on an element ("--glow-color: red").
using CustomStyles = std::vector<std::pair<Atom, std::string>>;

/// A node of the user interface's retained tree. Parents own their children. A child knows its
/// parent only while it is part of it. Elements must be created with `std::make_shared`. Main
/// thread only.
///
/// An element's constructor may add children, classes, styles and event handlers, but can't use
/// anything that needs a `shared_ptr` to the element. Events sent in the constructor are ignored. A
/// handler stored on an element must not own one of its ancestors, because neither would ever be
/// freed.
class Element : public std::enable_shared_from_this<Element> {
public:
    Element();
    Element(const Element&) = delete;
    Element& operator=(const Element&) = delete;
    virtual ~Element();

    const std::string& Name() const { return _name.Text(); }
    void SetName(Atom name);
    const std::vector<Atom>& Classes() const { return _classes; }
    bool HasClass(Atom name) const;
    void AddClass(Atom name);
    void RemoveClass(Atom name);
    void EnableClass(Atom name, bool enabled) { enabled ? AddClass(name) : RemoveClass(name); }
    void ClearClasses();
    void ToggleClass(Atom name) { EnableClass(name, !HasClass(name)); }
    std::any& UserData();
    /// Flags that group moving elements. They are stored, but have no effect.
    uint32_t UsageHints() const;
    void SetUsageHints(uint32_t hints);
    toolkit::Picking Picking() const { return _picking; }
    void SetPicking(toolkit::Picking picking) { _picking = picking; }
    /// Returns whether the element and all its ancestors are enabled.
    bool IsEnabled() const;
    bool EnabledSelf() const { return !_disabled; }
    void SetEnabled(bool enabled);
    /// Sets whether the element matches ":checked" in style sheets.
    void SetChecked(bool checked) { SetState(State::Checked, checked); }

    // Children are those of the content container. This is the element itself, unless it is
    // composed of parts, like a scroll view.
    virtual Element& ContentContainer() { return *this; }
    void Add(ElementPtr child) { ContentContainer().AddPart(std::move(child)); }
    void Insert(int index, ElementPtr child) {
        ContentContainer().InsertPart(index, std::move(child));
    }
    void Remove(Element& child);
    void Clear();
    const std::vector<ElementPtr>& Children() const {
        return const_cast<Element*>(this)->ContentContainer()._parts;
    }
    int ChildCount() const { return static_cast<int>(Children().size()); }
    int IndexOf(const Element& child) const;

    /// The actual children, including parts, in painting order.
    const std::vector<ElementPtr>& Parts() const { return _parts; }
    void AddPart(ElementPtr part) { InsertPart(static_cast<int>(_parts.size()), std::move(part)); }
    void InsertPart(int index, ElementPtr part);

    /// The actual parent, which may be a part of a composed element.
    Element* Parent() const { return _parent; }
    Panel* GetPanel() const { return _panel; }
    void RemoveFromHierarchy();
    void BringToFront();
    void SendToBack();
    void PlaceBehind(Element& sibling);
    /// Returns whether `other` is this element or one of its descendants.
    bool Contains(const Element& other) const;

    /// Returns the first match in depth-first order, starting with the element itself. Includes
    /// parts.
    template <class T = Element>
    T* Q(Atom name = {}, Atom className = {}) {
        T* found = nullptr;
        Walk([&](Element& e) { return !e.Matches(name, className) || !(found = As<T>(e)); });
        return found;
    }
    template <class T = Element>
    std::vector<T*> All(Atom name = {}, Atom className = {}) {
        std::vector<T*> found;
        Walk([&](Element& e) {
            if (T* match = e.Matches(name, className) ? As<T>(e) : nullptr) found.push_back(match);
            return true;
        });
        return found;
    }
    /// Visits parents before their children. Stops as soon as `visit` returns false.
    template <class Visit>
    bool Walk(Visit&& visit) {
        if (!visit(*this)) return false;
        for (size_t i = 0; i < _parts.size(); ++i) {
            if (!_parts[i]->Walk(visit)) return false;
        }
        return true;
    }

    Style& InlineStyle() { return _inline; }
    const Resolved& ResolvedStyle() const { return _style; }
    /// Returns a "--name" property from the matching rules as a float, string or color. Returns no
    /// value if it isn't set or can't be converted.
    template <class T>
    std::optional<T> CustomStyle(Atom name) const;
    /// The style sheets that apply to the element and its descendants.
    const std::vector<StyleSheetPtr>& StyleSheets() const;
    void AddStyleSheet(StyleSheetPtr sheet);

    // The transform, which is part of the inline style. Rotations are in degrees. The z position is
    // stored, but has no effect.
    Vector3 TransformPosition() const;
    void SetTransformPosition(Vector3 position);
    Vector3 TransformRotation() const { return _style.Rotate; }
    void SetTransformRotation(Vector3 degrees) { _inline.SetRotate(degrees); }
    Vector3 TransformScale() const { return _style.Scale; }
    void SetTransformScale(Vector3 scale) { _inline.SetScale(scale); }

    // Positions and sizes are NaN until the element has been laid out.
    /// The position in its parent and the size, before the transform.
    const Rect& Layout() const { return _layout; }
    /// Returns the actual length in panel units of a style property, such as a width, a margin, or
    /// the distance to a side of the parent. `ResolvedStyle` contains the length as specified.
    float ResolvedLength(StyleProperty property) const;
    /// The area inside border and padding, in the element's own coordinates.
    Rect ContentRect() const;
    /// The axis-aligned bounding box in panel coordinates.
    Rect WorldBound() const { return ToPanel().Apply(LocalBound()); }
    Rect LocalBound() const { return {0, 0, _layout.width, _layout.height}; }
    Affine ToParent() const;
    Affine ToPanel() const;
    Vector2 LocalToPanel(Vector2 point) const { return ToPanel().Apply(point); }
    Vector2 PanelToLocal(Vector2 point) const { return ToPanel().Inverse().Apply(point); }
    Vector2 LocalTo(const Element& other, Vector2 point) const {
        return other.PanelToLocal(LocalToPanel(point));
    }
    virtual bool ContainsPoint(Vector2 local) const { return LocalBound().Contains(local); }
    /// Requests a new layout, because the size of the content has changed.
    void MarkForLayout();

    template <class E>
    base::Subscription On(std::function<void(E&)> handler, Phase phase = Phase::Bubble) {
        return AddHandler(typeid(E), phase, [handler = std::move(handler)](Event& event) {
            handler(static_cast<E&>(event));
        });
    }
    /// Runs all handlers before it returns. Their exceptions propagate to the caller.
    void Send(Event& event);
    void Send(Event&& event) { Send(event); }

    /// While captured, a pointer sends its move and up events to this element, wherever it is.
    void Capture(int pointerId);
    void Release(int pointerId);
    bool HasCapture(int pointerId) const;

    bool IsFocusable() const { return _focusable; }
    void SetFocusable(bool focusable) { _focusable = focusable; }
    void Focus();
    void Blur();

    /// Descendants without a data source of their own inherit this one.
    void SetDataSource(DataPtr source);
    const DataPtr& OwnDataSource() const { return _dataSource; }
    const DataPtr& ResolvedDataSource() const;
    /// Replaces the binding with the same id. Null removes it.
    void SetBinding(std::string_view id, BindingPtr binding);
    /// Sets an attribute of the class or an inline style ("text", "display", "width" …). Returns
    /// false if there is no such property or if the value is invalid.
    bool SetProperty(std::string_view name, const Value& value);
    /// Declares the attributes that markup and bindings can set. Overrides call the base class
    /// first, then add their own attributes, which are applied in this order. Called once per
    /// class.
    virtual void DeclareAttributes(Attributes& attributes) const;

    ItemPtr Schedule(std::function<void(TimerState)> action);
    /// Registers a callback that runs whenever the element is repainted: after `Repaint`, or when
    /// its size or appearance has changed.
    base::Subscription OnDraw(std::function<void(DrawContext&)> draw);
    void Repaint();

protected:
    /// Paints the element's content, between its background and its children. `OnDraw` callbacks
    /// run afterwards.
    virtual void Draw(DrawContext& context) {}
    /// Returns the size of the content, without border and padding. `available` may be infinite.
    /// Only called if `MeasuresItself` was called and the element has no children.
    virtual Vector2 Measure(Vector2 available) { return {}; }
    /// Returns the smallest width at which nothing is cut off. For a text, this is the width of its
    /// longest word.
    virtual float LeastWidth() { return 0; }
    void MeasuresItself() { _measures = true; }

private:
    friend class Panel;
    friend class Pointers;
    friend class ScheduledItem;
    friend class Style;
    friend class Cascade;
    friend class FlexLayout;
    friend class Renderer;
    friend class Transitions;

    enum State : uint8_t { Hover = 1, Active = 2, Focused = 4, Checked = 8, Disabled = 16 };
    enum Dirty : uint8_t { Self = 1, Subtree = 2, Below = 4 };
    struct Rare;

    template <class T>
    static T* As(Element& e) {
        if constexpr (std::is_same_v<T, Element>) {
            return &e;
        } else {
            return dynamic_cast<T*>(&e);
        }
    }
    bool Matches(Atom name, Atom className) const {
        return (name.Empty() || name == _name) && (className.Empty() || HasClass(className));
    }
    Rare& GetRare();
    base::Subscription AddHandler(const std::type_info& type, Phase phase,
                                  std::function<void(Event&)> handler);
    void Run(Event& event, Phase phase);
    void Dispatch(Event& event, Travel travel);
    void ActivateBindings();
    int PartIndex(const Element& part) const;
    void Link(Panel* panel, std::vector<ElementPtr>& attached);
    void Unlink();
    void Reorder(int index);
    void SetState(State state, bool on);
    void ClassChanged(Atom name);
    void MarkStyle(Dirty what);
    void MarkPlaced();  // moved or faded; doesn't need repainting
    void StyleChanged(StyleProperty property);
    bool IsDisplayed() const { return _style.Display == Display::Flex; }

    Atom _name, _type;
    std::vector<Atom> _classes;
    Element* _parent = nullptr;
    Panel* _panel = nullptr;
    std::vector<ElementPtr> _parts;
    DataPtr _dataSource;
    std::shared_ptr<EventHandlers> _handlers;
    std::unique_ptr<Rare> _rare;

    Style _inline {*this};
    Resolved _style;
    CustomStyles _custom;

    Rect _layout = NotPlaced;
    Rect _reported = NotPlaced;  // as of the last geometry event
    LayoutState _state;
    std::shared_ptr<Drawing> _drawing;

    uint8_t _dirtyStyle = Subtree;
    uint8_t _states = 0;
    toolkit::Picking _picking = toolkit::Picking::Position;
    bool _disabled : 1 = false;
    bool _focusable : 1 = false;
    bool _measures : 1 = false;
    bool _attachPending : 1 = false;
    bool _detaching : 1 = false;
    bool _detachSent : 1 = false;
    bool _customSent : 1 = false;  // since the element was last attached
    bool _inTransition : 1 = false;
    bool _dirtyLayout : 1 = true;
    bool _dirtyDrawing : 1 = true;
};

template <>
std::optional<std::string> Element::CustomStyle(Atom name) const;
template <>
std::optional<float> Element::CustomStyle(Atom name) const;
template <>
std::optional<Color> Element::CustomStyle(Atom name) const;

}  // namespace toolkit
