# The compiler options of all targets.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_AUTOMOC ON)
set(CMAKE_AUTOMOC_COMPILER_PREDEFINES OFF)
set(CMAKE_AUTOGEN_ORIGIN_DEPENDS OFF) # a folder compiles without waiting for those below it
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

if(NOT CMAKE_BUILD_TYPE)
    set(CMAKE_BUILD_TYPE RelWithDebInfo)
endif()

find_program(CCACHE ccache)
if(CCACHE)
    # Relative paths let several checkouts share their objects. By dependency files ccache needn't preprocess the sources, but it
    # doesn't find a folder there whose name they escape: another checkout would then watch that folder's headers, not its own.
    if(NOT CMAKE_SOURCE_DIR MATCHES "[ #$]")
        set(CCACHE_SHARING CCACHE_BASEDIR=${CMAKE_SOURCE_DIR})
    endif()
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
        CCACHE_SLOPPINESS=pch_defines,time_macros
        ${CCACHE_SHARING} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1 CCACHE_PCH_EXTSUM=1 ${CCACHE})
endif()

if(MSVC)
    add_compile_options(/W4 /WX /utf-8 /permissive-)
else()
    add_compile_options(-Wall -Wextra -Werror -Wno-unused-parameter)
    set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g1")
    set(CMAKE_CXX_FLAGS_QUICK "-O0 -g1")
    find_program(MOLD mold)
    if(MOLD)
        add_link_options(-fuse-ld=mold)
    endif()
endif()

# The presets choose Clang, which takes half of GCC's time. Each of the two has a warning that is wrong here, and needs an option
# by which ccache can reuse objects that were built with precompiled headers.
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    add_compile_options(-Wno-subobject-linkage) # GCC takes the private types in a batch of sources for those of a header
    add_compile_options(-fpch-preprocess -fpch-deps)
elseif(CMAKE_CXX_COMPILER_ID STREQUAL Clang AND NOT MSVC)
    add_compile_options(-Wno-deprecated-declarations) # Clang warns of what std::stable_sort itself calls
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
    set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)
endif()

option(TAVORIN_SANITIZE "Address and undefined behaviour sanitizers" OFF)
if(TAVORIN_SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-omit-frame-pointer)
    add_compile_definitions(_GLIBCXX_ASSERTIONS) # finds what is read beyond the end of a list, too
    add_link_options(-fsanitize=address,undefined)
endif()

add_compile_definitions(QT_NO_CAST_TO_ASCII QT_NO_FOREACH)

# Sets QUICK_MOC to the faster moc of cmake/moc.in. To be called after Qt is found.
function(tavorin_quick_moc)
    if(CMAKE_HOST_UNIX)
        get_target_property(QT_MOC Qt6::moc LOCATION)
        configure_file(${CMAKE_SOURCE_DIR}/cmake/moc.in moc @ONLY)
        set(QUICK_MOC ${CMAKE_BINARY_DIR}/moc PARENT_SCOPE)
    endif()
endfunction()
