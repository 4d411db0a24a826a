#pragma once

namespace fight {

/// Makes the room's components known to content.
void RegisterComponents();

}  // namespace fight
