// Only for programs built with sanitizers

// Keeps opened libraries loaded. If the graphics driver were unloaded before the leak check, everything that its
// variables point to would be reported, and without function names the list below couldn't suppress it.
extern "C" int dlclose(void*) { return 0; }

// Leaks in libraries that aren't ours
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:_dri.so\n"
           "leak:libdbus-1.so\n";
}
