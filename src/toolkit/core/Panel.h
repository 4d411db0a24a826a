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
    /// Unit = pixel / s, with s = 2^((1 - match) log2(width / reference) + match log2(height /
    /// reference)).
    Vector2 Reference{825, 375};
    float Match = 0;
    /// Instead of the reference, where it isn't 0.
    float FixedScale = 0;
    /// Panels with a higher one lie on top.
    float SortOrder = 0;
    std::string Name;
    FIELDS(PanelSettings, Reference, Match, FixedScale, SortOrder, Name)
};

struct PointerInput {
    enum Kind : uint8_t { Down, Move, Up, Cancel, Leave };  // the last: another panel has it now
    Kind What = Move;
    int Id = 0;
    PointerType Type = PointerType::Mouse;
    Vector2 Position;  // in the panel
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

/// A tree of elements on show: its input, time, styles, layout and picture. It needs neither a
/// window nor a frame loop. An exception out of a handler that a frame calls is reported, and the
/// frame goes on. Main thread.
class Panel {
public:
    /// `pixels` is the size of the picture.
    explicit Panel(Vector2 pixels, PanelSettings settings = {});
    Panel(const Panel&) = delete;
    Panel& operator=(const Panel&) = delete;
    ~Panel();

    /// Fills the panel; documents, tooltips and the like are its children.
    Element& Root() { return *_root; }
    /// Adds the root of a document, by sort order among the others.
    void AddDocument(ElementPtr root, float sortOrder);

    const PanelSettings& Settings() const { return _settings; }
    void SetSettings(PanelSettings settings);
    void SetPixels(Vector2 pixels);
    Vector2 Pixels() const { return _pixels; }
    float Scale() const { return _scale; }
    /// Pixels from the top left corner. Neither flips y.
    Vector2 ScreenToPanel(Vector2 pixels) const { return pixels * (1 / _scale); }
    Vector2 PanelToScreen(Vector2 point) const { return point * _scale; }
    /// A camera's viewport point: 0 to 1, y up.
    Vector2 ViewportToPanel(Vector2 viewport) const {
        return ScreenToPanel({viewport.x * _pixels.x, (1 - viewport.y) * _pixels.y});
    }

    /// One frame: input, due items, then bindings, styles and layout until nothing changes any more
    /// (ten times at most), and what has to be painted.
    void Tick(double seconds) {
        Begin(seconds);
        Finish();
    }
    /// The first half of `Tick`; tweens are stepped between both.
    void Begin(double seconds);
    void Finish();

    /// What is to be painted, as of the last frame, and the picture of it. `PictureChanged` tells
    /// whether it differs from the one painted last.
    const DrawList& Drawn() const;
    bool PictureChanged() const { return _pictureChanged; }
    const Picture& Paint();

    /// Gives the panel an input for the next frame.
    void Push(Input input) { _input.push_back(std::move(input)); }

    /// The topmost element that takes pointers at the point.
    Element* Pick(Vector2 point);
    /// Where a pointer is; none for one that isn't there.
    const Vector2* PointerPosition(int pointerId) const;

    /// The element that holds the pointer's capture, or none.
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
    void Forget(Element& element);  // its items and bindings, at its detach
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
    uint64_t _passes = 0;  // of styles and layout

    std::vector<Input> _input;
    std::unique_ptr<Pointers> _pointers;
    std::unique_ptr<Cascade> _cascade;
    std::unique_ptr<Renderer> _renderer;
    std::vector<ItemPtr> _items;
    std::vector<Element*> _bound;  // with bindings; none where one left during an update
    uint64_t _dataChanges = 1;     // counts data sources that were set or moved
    int _sending = 0;              // events under way
    /// What keeps its size whatever is in it, and has to be laid out inside.
    std::vector<std::weak_ptr<Element>> _unsettled;
    bool _pictureDirty = true;  // the draw list is out of date
    bool _pictureChanged = true;

    std::vector<std::pair<float, std::weak_ptr<Element>>> _documents;
    ElementPtr _focused;
    ElementPtr _root;
};

}  // namespace toolkit
