#pragma once

// The windows' clipboard and that of the desktop.

// What a window has copied since the last time becomes the desktop's.
void GiveClipboard();
// Before a window pastes: the desktop's text, or none when it has something else, which stays there.
void TakeClipboard();
