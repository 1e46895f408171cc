// Linked into address-sanitized programs only. Once a graphics driver is unloaded, what its globals still hold looks
// like a leak, from nowhere that could be named; so libraries stay loaded.
extern "C" int dlclose(void*) { return 0; }
