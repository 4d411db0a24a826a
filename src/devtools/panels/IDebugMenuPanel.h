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
    /// A negative one puts the new element before all that are there.
    int Priority = 0;
};

struct AddLabelledValueOptions : AddToOptions {
    /// The value stands beside its label, not at the other end of the line.
    bool Compact = false;
};

/// One of the things that a list shows.
struct DebugListEntry {
    base::Observable<std::string> Text;
    std::vector<std::pair<std::string, std::function<void()>>> Operations;
};

/// Whatever the developers' menu can be filled with: the menu itself, and each panel in it. What
/// follows a stream does so for as long as it stands in the menu. Main thread, but for the streams.
class IDebugMenuPanel {
public:
    virtual ~IDebugMenuPanel() = default;

    /// In the place of an earlier one of that title.
    DebugPanel& AddPanel(const std::string& title, const AddToOptions& options = {});
    /// A picture by its key.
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
    /// Shows the first choice if `selected` is none of them.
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
    /// `textOf` tells how an entry reads, as an observable. Each operation is a button beside every
    /// entry.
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
    /// What holds all that is added.
    virtual toolkit::Element& Container() = 0;

private:
    void Place(toolkit::ElementPtr element, const AddToOptions& options);

    std::map<std::string, std::weak_ptr<DebugPanel>> _panels;
};

/// A part of the menu, as a rule under a heading, which opens and closes it.
class DebugPanel : public ui::VisualElementWithSubscriptions, public IDebugMenuPanel {
public:
    enum class Heading { Foldout, None };

    explicit DebugPanel(std::string title, Heading heading = Heading::Foldout);

    const std::string Title;
    toolkit::Element& Container() override;
    void Open();
    /// One without a heading always is.
    bool IsOpen() const { return !_foldout || _foldout->Value(); }

private:
    std::shared_ptr<toolkit::Foldout> _foldout;  // none without a heading
};

}  // namespace devtools
