# tavorin_folder(Src/sale LINK Src/core ...): one static library of all sources below a folder, named after it
# (Src_sale). Folders inside it that are declared on their own are left out: WITHOUT name ...
function(tavorin_folder FOLDER)
    cmake_parse_arguments(ARG "" "" "LINK;WITHOUT" ${ARGN})
    file(GLOB_RECURSE SOURCES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${FOLDER}/*.cpp ${CMAKE_SOURCE_DIR}/${FOLDER}/*.h
         ${CMAKE_SOURCE_DIR}/${FOLDER}/*.qrc)
    foreach(INNER ${ARG_WITHOUT})
        list(FILTER SOURCES EXCLUDE REGEX "/${FOLDER}/${INNER}/")
    endforeach()
    tavorin_target_names(NAME ${FOLDER})
    tavorin_target_names(LINK ${ARG_LINK})
    add_library(${NAME} STATIC ${SOURCES})
    set_target_properties(${NAME} PROPERTIES AUTORCC ON)
    target_include_directories(${NAME} PUBLIC ${CMAKE_SOURCE_DIR})
    target_link_libraries(${NAME} PUBLIC ${LINK})
    tavorin_precompile(${NAME})
endfunction()

# The folders among the names become their targets; other libraries stay as they are.
function(tavorin_target_names RESULT)
    set(NAMES)
    foreach(NAME ${ARGN})
        if(IS_DIRECTORY ${CMAKE_SOURCE_DIR}/${NAME})
            string(REPLACE "/" "_" NAME ${NAME})
        endif()
        list(APPEND NAMES ${NAME})
    endforeach()
    set(${RESULT} ${NAMES} PARENT_SCOPE)
endfunction()

# The moc step notices changed sources by itself, but not new ones: it runs again when its time stamp is gone.
function(tavorin_notice_new_sources NAME)
    get_target_property(SOURCES ${NAME} SOURCES)
    set(LIST ${CMAKE_CURRENT_BINARY_DIR}/${NAME}.sources)
    set(KNOWN "")
    if(EXISTS ${LIST})
        file(READ ${LIST} KNOWN)
    endif()
    if(NOT KNOWN STREQUAL "${SOURCES}")
        file(WRITE ${LIST} "${SOURCES}")
        file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${NAME}_autogen/timestamp)
    endif()
endfunction()

# Every target shares one precompiled header; it saves some seven seconds a source file. It holds what nearly every
# source includes anyway, and no path of this checkout: so ccache serves one checkout with the objects of another.
function(tavorin_precompile NAME)
    tavorin_notice_new_sources(${NAME})
    if(${NAME} STREQUAL Platform)
        target_precompile_headers(Platform PRIVATE <QtCore> <QtWidgets> <functional> <memory> <optional> <span> <vector>)
    else()
        target_precompile_headers(${NAME} REUSE_FROM Platform)
    endif()
endfunction()
