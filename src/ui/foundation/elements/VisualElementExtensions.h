#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/Exception.h"
#include "toolkit/core/Element.h"

/// Helper functions for elements. To find and visit elements, see also `Element::Q`, `All` and
/// `Walk`.
namespace ui {
inline namespace VisualElementExtensions {

// Null is ignored.
void Show(toolkit::Element* element);
void Hide(toolkit::Element* element);
void SetVisible(toolkit::Element* element, bool visible);
/// Sets the text of the label with that name, if there is one.
void WriteText(toolkit::Element& parent, const std::string& label, const std::string& text);
/// The same, but hides the label while the text is empty.
void ShowText(toolkit::Element& parent, const std::string& label, const std::string& text);
/// Shows or hides the element and all its descendants.
void SetVisibleRecursive(toolkit::Element* element, bool visible);

/// Finds the element with that type, name and class. Throws if there is none, which means that the
/// layout document lacks it.
template <class T = toolkit::Element>
T& MustQ(toolkit::Element& element, const std::string& name = {},
         const std::string& className = {}) {
    if (T* found = element.Q<T>(name, className)) return *found;
    throw base::Exception("Could not find element of type " + std::string(toolkit::TypeName<T>()) +
                          " with name '" + name + "' and class '" + className + "'");
}
/// Searches only within the element named `instance`. Returns null if either isn't found.
template <class T = toolkit::Element>
T* TryQFromInstance(toolkit::Element& element, const std::string& instance,
                    const std::string& name = {}, const std::string& className = {}) {
    toolkit::Element* within = element.Q(instance);
    return within ? within->Q<T>(name, className) : nullptr;
}
template <class T = toolkit::Element>
T& MustQFromInstance(toolkit::Element& element, const std::string& instance,
                     const std::string& name = {}, const std::string& className = {}) {
    if (T* found = TryQFromInstance<T>(element, instance, name, className)) return *found;
    throw base::Exception("Could not find element of type " + std::string(toolkit::TypeName<T>()) +
                          " with name '" + name + "' and class '" + className + "' in instance '" +
                          instance + "'");
}
/// Creates an instance of a layout document and adds it to the end of the container. Throws if
/// there is no such document.
toolkit::Element& AddInstance(toolkit::Element& container, const std::string& document);
/// The same, but returns the element of type `T` in the instance. By default the document has the
/// name of the type.
template <class T>
T& AddInstance(toolkit::Element& container,
               const std::string& document = std::string(toolkit::TypeName<T>())) {
    return MustQ<T>(AddInstance(container, document));
}

/// Finds elements by a path of names, separated by single spaces. Each name may match any
/// descendant of the element before it.
std::vector<toolkit::Element*> GetElementsByName(toolkit::Element& parent,
                                                 const std::string& names);

/// Returns the root element of an instance of a layout document, or the element itself if it isn't
/// an instance. Throws if the instance doesn't have exactly one root element.
toolkit::Element* VisualElementFromTemplate(toolkit::Element* element);

/// Adds the class `to` and removes the others in `all`. If `to` isn't one of them, all are removed.
void SwapInClassList(toolkit::Element& element, const std::string& to,
                     const std::vector<std::string>& all);
template <class Key>
void SwapInClassList(toolkit::Element& element, const Key& key,
                     const std::map<Key, std::string>& classes) {
    for (const auto& [other, name] : classes) element.RemoveClass(name);
    if (const auto at = classes.find(key); at != classes.end()) element.AddClass(at->second);
}
/// Replaces the class `current` by `next`, and assigns `next` to `current`. Either may be empty,
/// and the element may be null.
void ReplaceClass(toolkit::Element* element, std::string& current, std::string next);
/// Removes a class and adds it again in the next frame, which restarts its transitions. In between
/// the element has the class `reset`.
void PulseClass(toolkit::Element& element, const std::string& pulse, const std::string& reset = {});

/// Take the element out of the layout's flow and place it, in pixels. They return the element.
toolkit::Element& AbsoluteFill(toolkit::Element& element);
toolkit::Element& AbsoluteAt(toolkit::Element& element, float left = 0, float top = 0);
toolkit::Element& AbsoluteCenteredAt(toolkit::Element& element, float left = 0, float top = 0);

void SetBackgroundImage(toolkit::Element& element, const toolkit::ImagePtr& image);
/// Also removes an image that comes from a style sheet.
void ClearBackgroundImage(toolkit::Element& element);

inline constexpr float NoBlur = 0, SubtleBlur = 1, LightBlur = 3, MediumBlur = 6, HeavyBlur = 12,
                       ExtremeBlur = 20;
inline constexpr float NoGrayscale = 0, SubtleGrayscale = 0.15f, LightGrayscale = 0.3f,
                       MediumGrayscale = 0.5f, HeavyGrayscale = 0.75f, FullGrayscale = 1;
/// A radius below 1 means no blur.
void Blur(toolkit::Element& element, float radius);
void Grayscale(toolkit::Element& element, float fraction);

}  // namespace VisualElementExtensions
}  // namespace ui
