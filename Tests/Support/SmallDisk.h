#pragma once

#include <QtGlobal>

#ifdef Q_OS_UNIX

#include <csignal>
#include <sys/resource.h>

// While this object lives, files that the program writes can't grow beyond the size.
class TSmallDisk {
public:
    explicit TSmallDisk(rlim_t Bytes)
    {
        getrlimit(RLIMIT_FSIZE, &FBefore);
        const rlimit Small{Bytes, FBefore.rlim_max};
        std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &Small);
    }
    ~TSmallDisk() { setrlimit(RLIMIT_FSIZE, &FBefore); }

private:
    rlimit FBefore;
};

#endif
