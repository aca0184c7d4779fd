# tavorin_folder(Src/sale LINK Src/core ...) makes a static library of all sources below a folder, named after it
# (Src_sale). The variable FLOORS collects the folders in the order of their declaration.
function(tavorin_folder FOLDER)
    cmake_parse_arguments(ARG "" "" "LINK" ${ARGN})
    tavorin_target_names(NAME ${FOLDER})
    tavorin_target_names(LINK ${ARG_LINK})
    add_library(${NAME} STATIC)
    set_target_properties(${NAME} PROPERTIES AUTORCC ON)
    target_include_directories(${NAME} PUBLIC ${CMAKE_SOURCE_DIR})
    target_link_libraries(${NAME} PUBLIC ${LINK})
    tavorin_sources(${NAME} 16 ${FOLDER})
    tavorin_precompile(${NAME})
    set(FLOORS ${FLOORS} ${FOLDER} PARENT_SCOPE)
endfunction()

# Turns names of folders into those of their targets. Names of other libraries stay as they are.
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

# tavorin_sources(TARGET SIZE FOLDER ...) adds all files below the folders to a target. Much of a compiler's time goes into
# the headers that neighbours share, so the sources are compiled in batches of up to SIZE. Names that are private to a source
# must therefore differ within its target.
function(tavorin_sources TARGET SIZE)
    list(TRANSFORM ARGN APPEND /* OUTPUT_VARIABLE PATTERNS)
    list(TRANSFORM PATTERNS PREPEND ${CMAKE_SOURCE_DIR}/)
    file(GLOB_RECURSE FILES CONFIGURE_DEPENDS ${PATTERNS})
    list(FILTER FILES INCLUDE REGEX "\\.(cpp|h|qrc)$")
    target_sources(${TARGET} PRIVATE ${FILES})
    list(FILTER FILES INCLUDE REGEX "\\.cpp$")
    set_source_files_properties(${FILES} PROPERTIES HEADER_FILE_ONLY ON)
    string(REPLACE ${CMAKE_SOURCE_DIR}/ "" SOURCES "${FILES}")
    tavorin_batches(${TARGET} ${SIZE} ${SOURCES})
endfunction()

# Makes batches of equal size. CMake could do that by itself, but would name the sources by full paths: no other checkout
# could reuse the objects.
function(tavorin_batches TARGET SIZE)
    list(LENGTH ARGN COUNT)
    math(EXPR SIZE "(${COUNT} - 1) / ((${COUNT} - 1) / ${SIZE} + 1) + 1")
    math(EXPR LAST "${COUNT} - 1")
    foreach(FIRST RANGE 0 ${LAST} ${SIZE})
        list(SUBLIST ARGN ${FIRST} ${SIZE} BATCH)
        list(TRANSFORM BATCH REPLACE "(.+)" "#include \"\\1\"")
        list(JOIN BATCH "\n" TEXT)
        math(EXPR NUMBER "${FIRST} / ${SIZE} + 1")
        set(FILE ${CMAKE_BINARY_DIR}/batches/${TARGET}_${NUMBER}.cpp)
        file(CONFIGURE OUTPUT ${FILE} CONTENT "${TEXT}\n")
        set_source_files_properties(${FILE} PROPERTIES SKIP_AUTOGEN ON)
        target_sources(${TARGET} PRIVATE ${FILE})
    endforeach()
endfunction()

# Makes the moc step run again when a target has got new sources, by deleting its time stamp. Changes in sources it
# notices by itself.
function(tavorin_moc NAME)
    set_target_properties(${NAME} PROPERTIES AUTOMOC_EXECUTABLE "${QUICK_MOC}")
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

# Gives a target the moc step and its precompiled headers. Every target with sources needs this.
function(tavorin_precompile NAME)
    tavorin_moc(${NAME})
    target_precompile_headers(${NAME} REUSE_FROM ${PRECOMPILED})
endfunction()
