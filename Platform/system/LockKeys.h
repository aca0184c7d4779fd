#pragma once

// The keys that stay on until they are pressed again.
enum class TLockKey { Caps, Num };
bool IsLockKeyOn(TLockKey Key); // false where the keyboard doesn't tell
