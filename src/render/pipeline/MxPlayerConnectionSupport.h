#pragma once

#include "base/Observable.h"

namespace render {

/// What a developer's editor may change in the running game. Main thread.
namespace MxPlayerConnectionSupport {
/// Another detail of particles than before.
extern const base::Subject<float> ParticleLodEvent;

/// Takes messages for as long as the subscription lasts.
base::Subscription Register();
/// Carries out one message. Throws `NotFoundError` for an unknown kind, and `FormatError` for what
/// can't be read, which then changes nothing.
void Receive(std::string_view guid, std::string_view data);
}  // namespace MxPlayerConnectionSupport

/// How the link names and writes records.
namespace MxConnectionHelper {
/// An id for the type, the same in every process.
std::string GetTypeGuid(std::string_view typeName);
}  // namespace MxConnectionHelper

}  // namespace render
