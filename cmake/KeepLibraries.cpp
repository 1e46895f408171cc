// Linked only into programs with the address sanitizer. After a graphics driver is unloaded, the memory that its
// globals hold looks like a leak, and the report cannot name where it comes from. So libraries stay loaded.
extern "C" int dlclose(void*) { return 0; }

// Leaks that are not ours. The software driver keeps the screen's last picture (16 bytes per pixel) behind an unaligned
// pointer, which the leak check does not follow, and loses empty allocations. The desktop's message bus, which a window
// opens, keeps a buffer.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\nleak:libdbus-1.so\n"; }
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
