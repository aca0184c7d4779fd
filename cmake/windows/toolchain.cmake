# Builds for Windows on Linux, with the presets' Clang and the runtime of MinGW-w64. LIBRARIES_FOR_WINDOWS is the folder that
# tools/windows fills with Qt and the others.
set(CMAKE_SYSTEM_NAME Windows)
set(CMAKE_SYSTEM_PROCESSOR x86_64)
set(TRIPLE x86_64-w64-mingw32)
set(CMAKE_C_COMPILER clang-19)
set(CMAKE_CXX_COMPILER clang++-19)
set(CMAKE_RC_COMPILER ${TRIPLE}-windres)
set(CMAKE_AR ${TRIPLE}-ar CACHE FILEPATH "")
set(CMAKE_RANLIB ${TRIPLE}-ranlib CACHE FILEPATH "")
set(MOLD OFF) # mold can't link for Windows
foreach(LANGUAGE C CXX)
    set(CMAKE_${LANGUAGE}_COMPILER_TARGET ${TRIPLE})
    set(CMAKE_${LANGUAGE}_FLAGS_INIT -femulated-tls) # the C++ library was built by GCC, which does so
endforeach()

# Qt names libmingw32 before the C++ library. Both have this function, and the program needs that of the C++ library.
set(CMAKE_EXE_LINKER_FLAGS_INIT "-Wl,-u,__cxa_thread_atexit -lstdc++")

# The libraries of Windows, also those that OpenSSL and libzip need, and the threads of the C++ library.
foreach(LANGUAGE C CXX)
    set(CMAKE_${LANGUAGE}_STANDARD_LIBRARIES "-ladvapi32 -lbcrypt -lcomdlg32 -lcrypt32 -lgdi32 -lole32 -loleaut32 -lshell32\
 -luser32 -luuid -lwinspool -lws2_32 -lwtsapi32 -lpthread -lkernel32" CACHE STRING "" FORCE)
endforeach()

list(APPEND CMAKE_TRY_COMPILE_PLATFORM_VARIABLES LIBRARIES_FOR_WINDOWS)
set(CMAKE_FIND_ROOT_PATH ${LIBRARIES_FOR_WINDOWS} /usr/${TRIPLE})
set(CMAKE_FIND_ROOT_PATH_MODE_PROGRAM NEVER)
set(CMAKE_FIND_ROOT_PATH_MODE_LIBRARY ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_INCLUDE ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_PACKAGE BOTH)
set(QT_HOST_PATH /usr) # the moc of the same Qt version
set(QT_HOST_PATH_CMAKE_DIR /usr/lib/x86_64-linux-gnu/cmake)
