#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "base/Unhandled.h"
#include "engine/core/FieldTypes.h"
#include "toolkit/core/Element.h"

namespace toolkit {

class Cascade;
class Pointers;
class Renderer;
struct DrawList;
struct Picture;

/// How a panel's units relate to pixels.
struct PanelSettings {
    /// The screen size at which a unit is a pixel. On other screens, a unit is s pixels, where
    ///  s = 2^((1 - Match) log2(width / Reference.x) + Match log2(height / Reference.y)).
    /// On screens that are wider than any phone, the width is that of the widest phone.
    Vector2 Reference{825, 375};
    float Match = 0;
    /// The number of pixels per unit. If it isn't 0, it replaces the calculation above.
    float FixedScale = 0;
    /// Panels with a higher order are drawn on top.
    float SortOrder = 0;
    std::string Name;
    FIELDS(PanelSettings, Reference, Match, FixedScale, SortOrder, Name)
};

struct PointerInput {
    // `Leave`: the pointer has moved to another panel
    enum Kind : uint8_t { Down, Move, Up, Cancel, Leave };
    Kind What = Move;
    int Id = 0;
    PointerType Type = PointerType::Mouse;
    Vector2 Position;  // in panel coordinates
    int Button = 0;
    bool IsPrimary = true;
};
struct WheelInput {
    Vector2 Position;
    Vector2 Delta;
};
struct KeyInput {
    int KeyCode = 0;
    bool Shift = false, Control = false;
};
struct TextInput {
    std::string Text;
};
using Input = std::variant<PointerInput, WheelInput, KeyInput, TextInput>;

/// Displays a tree of elements. Handles its input, time, styles, layout and picture. Needs neither
/// a window nor a frame loop. If a handler that runs during a frame throws, the exception is
/// reported and the frame continues. Main thread only.
class Panel {
public:
    /// `pixels` is the size of the picture.
    explicit Panel(Vector2 pixels, PanelSettings settings = {});
    Panel(const Panel&) = delete;
    Panel& operator=(const Panel&) = delete;
    ~Panel();

    /// Fills the panel. Documents, tooltips and similar elements are its children.
    Element& Root() { return *_root; }
    /// Adds the root element of a document. Documents are ordered by `sortOrder`.
    void AddDocument(ElementPtr root, float sortOrder);

    const PanelSettings& Settings() const { return _settings; }
    void SetSettings(PanelSettings settings);
    void SetPixels(Vector2 pixels);
    Vector2 Pixels() const { return _pixels; }
    float Scale() const { return _scale; }
    /// Pixels are counted from the top left corner. Neither function flips y.
    Vector2 ScreenToPanel(Vector2 pixels) const { return pixels * (1 / _scale); }
    Vector2 PanelToScreen(Vector2 point) const { return point * _scale; }
    /// Converts a point in a camera's viewport, from 0 to 1 with y pointing up.
    Vector2 ViewportToPanel(Vector2 viewport) const {
        return ScreenToPanel({viewport.x * _pixels.x, (1 - viewport.y) * _pixels.y});
    }

    /// Runs a frame: handles input, runs due items, repeats bindings, styles and layout until
    /// nothing changes any more (at most ten times), and determines what must be painted.
    void Tick(double seconds) {
        Begin(seconds);
        Finish();
    }
    /// The first half of `Tick`. Tweens are updated between the two halves.
    void Begin(double seconds);
    void Finish();

    /// The draw list as of the last frame, and the picture painted from it. `PictureChanged`
    /// returns whether the picture would differ from the one painted last.
    const DrawList& Drawn() const;
    bool PictureChanged() const { return _pictureChanged; }
    const Picture& Paint();

    /// Queues an input for the next frame.
    void Push(Input input) { _input.push_back(std::move(input)); }

    /// Returns the topmost element at the point that accepts pointers, or null.
    Element* Pick(Vector2 point);
    /// Returns the position of a pointer, or null if there is no such pointer.
    const Vector2* PointerPosition(int pointerId) const;

    /// Returns the element that has captured the pointer, or null.
    Element* Captor(int pointerId) const;

    Element* FocusedElement() const { return _focused.get(); }

    double Now() const { return _now; }  // milliseconds
    uint64_t FrameNumber() const { return _frame; }

private:
    friend class Element;
    friend class ScheduledItem;
    friend class Pointers;
    friend class Cascade;
    friend class FlexLayout;
    friend class Renderer;

    void Handle(const PointerInput& input);
    void Handle(const WheelInput& input);
    void Handle(const KeyInput& input);
    void Handle(const TextInput& input);
    void RunItems();
    bool UpdateBindings();
    void AddBound(Element& element);
    // Removes the items and bindings of a detached element.
    void Forget(Element& element);
    void SetFocus(Element* element);
    void Leaving(Element& subtree);
    void Resize();
    template <class Action>
    static void Guard(std::string_view where, Action&& action) {
        try {
            action();
        } catch (...) {
            base::ReportUnhandled(std::current_exception(), where);
        }
    }

    PanelSettings _settings;
    Vector2 _pixels;
    float _scale = 1;
    double _now = 0;
    uint64_t _frame = 0;
    uint64_t _passes = 0;  // number of style and layout passes

    std::vector<Input> _input;
    std::unique_ptr<Pointers> _pointers;
    std::unique_ptr<Cascade> _cascade;
    std::unique_ptr<Renderer> _renderer;
    std::vector<ItemPtr> _items;
    std::vector<Element*> _bound;  // with bindings; null if removed during an update
    uint64_t _dataChanges = 1;     // counts data sources that were set or moved
    int _sending = 0;              // number of events being sent
    /// Elements whose size doesn't depend on their content, and whose content must be laid out.
    std::vector<std::weak_ptr<Element>> _unsettled;
    bool _pictureDirty = true;  // the draw list is out of date
    bool _pictureChanged = true;

    std::vector<std::pair<float, std::weak_ptr<Element>>> _documents;
    ElementPtr _focused;
    ElementPtr _root;
};

}  // namespace toolkit
