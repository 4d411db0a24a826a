/*
 * Creates web views through a replaceable factory, and counts the device as able to show pages
 * exactly while that factory is set.
 */
#include "engine/services/NativeWebView.h"

#include "base/Exception.h"

namespace engine {
namespace {

NativeWebView::Factory& Other() {
    static NativeWebView::Factory factory;
    return factory;
}

}  // namespace

bool NativeWebView::IsAvailable() { return static_cast<bool>(Other()); }

std::unique_ptr<NativeWebView> NativeWebView::Create(Events events) {
    // Calling an empty `std::function` would throw `std::bad_function_call` instead.
    if (!IsAvailable()) throw base::InvalidOperationError("This device can't show web pages");
    return Other()(std::move(events));
}

void NativeWebView::SetFactory(Factory factory) { Other() = std::move(factory); }

}  // namespace engine
