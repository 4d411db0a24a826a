#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "toolkit/controls/Button.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace devtools {

class DebugPanel;

struct AddToOptions {
    /// Elements with a negative priority are inserted at the top.
    int Priority = 0;
};

struct AddLabelledValueOptions : AddToOptions {
    /// Places the value right beside its label instead of at the end of the line.
    bool Compact = false;
};

/// An entry of a list, with a button for each operation.
struct DebugListEntry {
    base::Observable<std::string> Text;
    std::vector<std::pair<std::string, std::function<void()>>> Operations;
};

/// Adds elements to the developers' menu or to one of its panels. An element that shows an
/// observable stays subscribed while it is in the menu. Main thread; the observables may change on
/// any thread.
class IDebugMenuPanel {
public:
    virtual ~IDebugMenuPanel() = default;

    /// Replaces an existing panel with the same title.
    DebugPanel& AddPanel(const std::string& title, const AddToOptions& options = {});
    /// Adds an image by its resource key.
    toolkit::Element& AddResourceImage(const std::string& key, float width, float height,
                                       const AddToOptions& options = {});
    toolkit::Button& AddButton(const std::string& name, std::function<void()> action);
    toolkit::Element& AddLabel(const std::string& text, const AddToOptions& options = {});
    toolkit::Element& AddLabelledValue(const std::string& label,
                                       const base::Observable<std::string>& value,
                                       const AddLabelledValueOptions& options = {});
    toolkit::Element& AddSlider(const std::string& label, float min, float max, float current,
                                std::function<void(float)> onChanged,
                                const AddToOptions& options = {});
    toolkit::Element& AddToggle(const std::string& label, bool current,
                                std::function<void(bool)> onChanged,
                                const AddToOptions& options = {});
    /// Selects the first choice if `selected` isn't among the choices.
    toolkit::Element& AddDropDown(const std::string& label, std::vector<std::string> choices,
                                  std::function<void(const std::string&)> onChanged,
                                  const std::string& selected = {});
    toolkit::Element& AddRadioButtonGroup(const std::string& label,
                                          const std::vector<std::string>& choices,
                                          int selectedIndex,
                                          std::function<void(const std::string&)> onChanged);
    toolkit::Element& AddTextBox(const std::string& label, const std::string& value,
                                 std::function<void(const std::string&)> onChanged,
                                 const AddLabelledValueOptions& options = {});
    toolkit::Element& AddLabelledList(const std::string& label,
                                      const base::Observable<std::vector<DebugListEntry>>& entries);
    /// `textOf` returns an entry's text as an observable. Each entry gets a button for each
    /// operation.
    template <class T, class F>
    toolkit::Element& AddLabelledList(
        const std::string& label, const base::Observable<std::vector<T>>& source, F textOf,
        std::vector<std::pair<std::string, std::function<void(const T&)>>> operations = {}) {
        return AddLabelledList(
            label, source.Select([textOf, operations](const std::vector<T>& things) {
                std::vector<DebugListEntry> entries;
                for (const T& thing : things) {
                    entries.push_back({textOf(thing), {}});
                    for (const auto& [text, run] : operations) {
                        entries.back().Operations.push_back({text, [run, thing] { run(thing); }});
                    }
                }
                return entries;
            }));
    }

protected:
    /// The element to which all others are added.
    virtual toolkit::Element& Container() = 0;

private:
    void Place(toolkit::ElementPtr element, const AddToOptions& options);

    std::map<std::string, std::weak_ptr<DebugPanel>> _panels;
};

/// A section of the menu. By default it is a foldout with a heading.
class DebugPanel : public ui::VisualElementWithSubscriptions, public IDebugMenuPanel {
public:
    enum class Heading { Foldout, None };

    explicit DebugPanel(std::string title, Heading heading = Heading::Foldout);

    const std::string Title;
    toolkit::Element& Container() override;
    void Open();
    /// Panels without a heading are always open.
    bool IsOpen() const { return !_foldout || _foldout->Value(); }

private:
    std::shared_ptr<toolkit::Foldout> _foldout;  // null without a heading
};

}  // namespace devtools
