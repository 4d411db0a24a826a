#pragma once

namespace fight {

/// Registers this module's components, data assets and timeline clips so that content can use them.
void RegisterComponents();

}  // namespace fight
