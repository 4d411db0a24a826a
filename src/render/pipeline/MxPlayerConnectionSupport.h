#pragma once

#include "base/Observable.h"

namespace render {

/// Lets a developer's editor change settings of the running game. Main thread only.
namespace MxPlayerConnectionSupport {
/// Emits the new particle detail when it changes.
extern const base::Subject<float> ParticleLodEvent;

/// Receives messages as long as the subscription exists.
base::Subscription Register();
/// Applies one message. Throws `NotFoundError` for an unknown kind, and `FormatError` for malformed
/// data; neither changes anything.
void Receive(std::string_view guid, std::string_view data);
}  // namespace MxPlayerConnectionSupport

/// Identifies the types of records on the connection.
namespace MxConnectionHelper {
/// Returns an id for the type that is the same in every process.
std::string GetTypeGuid(std::string_view typeName);
}  // namespace MxConnectionHelper

}  // namespace render
