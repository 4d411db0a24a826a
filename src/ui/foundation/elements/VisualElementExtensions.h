#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/Exception.h"
#include "toolkit/core/Element.h"

/// What code does with elements of all kinds. `Element::Q`, `All` and `Walk` find and visit them.
namespace ui {
inline namespace VisualElementExtensions {

// None is ignored.
void Show(toolkit::Element* element);
void Hide(toolkit::Element* element);
void SetVisible(toolkit::Element* element, bool visible);
/// Writes into the label of that name, if there is one.
void WriteText(toolkit::Element& parent, const std::string& label, const std::string& text);
/// The same for a label that takes room only while there is a text.
void ShowText(toolkit::Element& parent, const std::string& label, const std::string& text);
/// The element and each one below it.
void SetVisibleRecursive(toolkit::Element* element, bool visible);

/// The part of that type, name and class. Throws when there is none: the document lacks it.
template <class T = toolkit::Element>
T& MustQ(toolkit::Element& element, const std::string& name = {},
         const std::string& className = {}) {
    if (T* found = element.Q<T>(name, className)) return *found;
    throw base::Exception("Could not find element of type " + std::string(toolkit::TypeName<T>()) +
                          " with name '" + name + "' and class '" + className + "'");
}
/// The same below the part named `instance`.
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
/// A new instance of that layout document, as the last one in the container. Throws when there is
/// no such document.
toolkit::Element& AddInstance(toolkit::Element& container, const std::string& document);
/// The part of that type in it. By itself the document has the type's name.
template <class T>
T& AddInstance(toolkit::Element& container,
               const std::string& document = std::string(toolkit::TypeName<T>())) {
    return MustQ<T>(AddInstance(container, document));
}

/// Follows a path of names with single blanks between them, each anywhere below the one before it.
std::vector<toolkit::Element*> GetElementsByName(toolkit::Element& parent,
                                                 const std::string& names);

/// The one element that a document's instance holds, or the element itself where it is no instance.
/// Throws when the instance holds none or several.
toolkit::Element* VisualElementFromTemplate(toolkit::Element* element);

/// Leaves the element with that one of the classes, or with none where `to` isn't among them.
void SwapInClassList(toolkit::Element& element, const std::string& to,
                     const std::vector<std::string>& all);
template <class Key>
void SwapInClassList(toolkit::Element& element, const Key& key,
                     const std::map<Key, std::string>& classes) {
    for (const auto& [other, name] : classes) element.RemoveClass(name);
    if (const auto at = classes.find(key); at != classes.end()) element.AddClass(at->second);
}
/// Puts the class `next` in the place of `current`, which becomes it. Either may be empty, and
/// there may be no element.
void ReplaceClass(toolkit::Element* element, std::string& current, std::string next);
/// Takes the class off and puts it on again in the next frame, which starts its transitions anew.
/// The reset class is there meanwhile.
void PulseClass(toolkit::Element& element, const std::string& pulse, const std::string& reset = {});

/// Out of the layout's flow, at the place in pixels. They return the element.
toolkit::Element& AbsoluteFill(toolkit::Element& element);
toolkit::Element& AbsoluteAt(toolkit::Element& element, float left = 0, float top = 0);
toolkit::Element& AbsoluteCenteredAt(toolkit::Element& element, float left = 0, float top = 0);

void SetBackgroundImage(toolkit::Element& element, const toolkit::ImagePtr& image);
/// Also where a style sheet gives one.
void ClearBackgroundImage(toolkit::Element& element);

inline constexpr float NoBlur = 0, SubtleBlur = 1, LightBlur = 3, MediumBlur = 6, HeavyBlur = 12,
                       ExtremeBlur = 20;
inline constexpr float NoGrayscale = 0, SubtleGrayscale = 0.15f, LightGrayscale = 0.3f,
                       MediumGrayscale = 0.5f, HeavyGrayscale = 0.75f, FullGrayscale = 1;
/// A radius below 1 is none.
void Blur(toolkit::Element& element, float radius);
void Grayscale(toolkit::Element& element, float fraction);

}  // namespace VisualElementExtensions
}  // namespace ui
