#pragma once

/// The variants of `ui::TrovDebugMessage`, which developers' tools send. Each has its own rate
/// limit.
namespace game {

struct Variant1 {};
struct Variant2 {};
struct Variant3 {};
struct Variant4 {};

}  // namespace game
