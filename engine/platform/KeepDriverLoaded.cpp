// The graphics driver never frees a few bytes that only its own variables point to. While it stays loaded, the leak checker sees
// those variables and knows that nothing is lost.
#if __has_feature(address_sanitizer)
extern "C" int dlclose(void* /*library*/)
{
    return 0;
}

/// What it keeps for a thread isn't always seen.
extern "C" const char* __lsan_default_suppressions() // NOLINT(bugprone-reserved-identifier)
{
    return "leak:swrast_dri.so\n";
}
#endif
