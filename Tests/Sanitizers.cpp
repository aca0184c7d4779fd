// Options of the sanitizers for every program that runs as a test.

// The database library allocates some memory once and keeps it until the process ends.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libfbclient";
}

// Otherwise the search for leaks fails on the thread storage of libraries that were loaded late.
extern "C" const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0";
}

// Otherwise undefined behaviour is only printed, and the test passes.
extern "C" const char* __ubsan_default_options()
{
    return "halt_on_error=1:print_stacktrace=1";
}
