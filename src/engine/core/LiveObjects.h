#pragma once

namespace engine {

/// Returns the number of existing `Object`s, including those to be freed at the end of the frame.
/// Use it to detect leaks. Main thread only.
int CountLiveObjects();

}  // namespace engine
