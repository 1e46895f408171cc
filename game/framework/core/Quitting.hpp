#pragma once

// True when the program is ending. Objects that are destroyed from then on need not clean up. Most code reads it as
// MainBase::quitting.
inline bool programIsQuitting = false;
