// Belongs to programs that are built with sanitizers, and to no others.

// Libraries that were opened stay loaded. Otherwise the graphics driver is gone when leaks are looked for, and what its
// own variables hold counts as lost, without a name that could be told below.
extern "C" int dlclose(void*) { return 0; }

// What other people's libraries never free.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:_dri.so\n"
           "leak:libdbus-1.so\n";
}
