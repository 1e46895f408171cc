// Linked into address-sanitized programs only. Once a graphics driver is unloaded, what its globals still hold looks
// like a leak, from nowhere that could be named; so libraries stay loaded.
extern "C" int dlclose(void*) { return 0; }

// The software driver holds on to the screen's last picture (16 bytes a pixel) by an unaligned pointer, which the leak
// check does not follow, and loses empty allocations. The desktop's message bus, which a window opens, keeps a buffer.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\nleak:libdbus-1.so\n"; }
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
