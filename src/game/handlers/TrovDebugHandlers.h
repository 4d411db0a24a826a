#pragma once

/// The kinds of notices that developers' tools send with `ui::TrovDebugMessage`. Each has a rate
/// limit of its own.
namespace game {

struct Variant1 {};
struct Variant2 {};
struct Variant3 {};
struct Variant4 {};

}  // namespace game
