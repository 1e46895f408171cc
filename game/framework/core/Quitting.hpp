#pragma once

// The program is ending: what is destroyed from now on need not tidy up. Known to most as MainBase::quitting.
inline bool programIsQuitting = false;
