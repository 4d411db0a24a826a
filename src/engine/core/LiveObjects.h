#pragma once

namespace engine {

/// How many `Object`s there are now, with those that go at the end of the frame. It tells whether
/// something is left of what has ended. Main thread only.
int CountLiveObjects();

}  // namespace engine
