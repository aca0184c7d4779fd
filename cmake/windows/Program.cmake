# What Windows reads in the program's file: the icon, which looks as the program draws it (Src/main-window/menu/ToolIcons.cpp),
# the version, and the manifest.
set(ICON ${CMAKE_BINARY_DIR}/program.ico)
add_custom_command(OUTPUT ${ICON} VERBATIM
    COMMAND convert -size 256x256 xc:none -fill "rgb(0,164,138)" -draw "roundrectangle 0,0 255,255 48,48"
            -fill white -draw "rectangle 96,48 159,207" -draw "rectangle 48,96 207,159"
            -define icon:auto-resize=256,48,32,24,16 ${ICON})
set(MANIFEST ${CMAKE_CURRENT_LIST_DIR}/program.manifest)
configure_file(${CMAKE_CURRENT_LIST_DIR}/program.rc.in program.rc @ONLY)
set_source_files_properties(${CMAKE_BINARY_DIR}/program.rc PROPERTIES OBJECT_DEPENDS "${ICON};${MANIFEST}")
target_sources(Tavorin PRIVATE ${CMAKE_BINARY_DIR}/program.rc ${ICON})

# For Tests/Wine the database's client is a library of Linux, whose functions are called as on Linux.
option(TAVORIN_WINE "Build for Tests/Wine" OFF)
if(TAVORIN_WINE)
    set(OWN_HEADERS ${CMAKE_BINARY_DIR}/client)
    file(COPY ${LIBRARIES_FOR_WINDOWS}/include/firebird DESTINATION ${OWN_HEADERS})
    file(READ ${OWN_HEADERS}/firebird/Interface.h TEXT)
    string(REPLACE "CLOOP_CARG __cdecl" "CLOOP_CARG __attribute__((sysv_abi))" TEXT "${TEXT}")
    file(WRITE ${OWN_HEADERS}/firebird/Interface.h "${TEXT}")
    target_include_directories(Platform BEFORE PRIVATE ${OWN_HEADERS})
endif()
