# Most of a compiler's time goes into the headers that nearly every source includes, so those are compiled once. A target
# takes the set that the variable PRECOMPILED names where it is declared. A set holds nothing from above its users' floor.
set(CMAKE_PCH_PROLOGUE "") # not all are the system's: warnings count
set(GROUND_HEADERS <QtCore> <QtWidgets> <functional> <memory> <optional> <span> <vector>
    <Platform/forms/Form.h> <Platform/values/Currency.h> <Platform/values/Errors.h>)
set(SESSION_HEADERS ${GROUND_HEADERS}
    <Library/Controls/DVEdit.h> <Library/Controls/DVObjectControls.h> <Library/values/Rounding.h> <Platform/data/MemTable.h>
    <Src/core/Messages.h> <Src/core/database/DatabaseRoutines.h> <Src/core/database/RecordTable.h> <Src/core/users/Session.h>
    <Src/settings/AppGeneralOptions.h> <Src/core/workstation/AppOptions.h> <Src/shared-ui/lists/GridForm.h>)

# tavorin_headers(NAME HEADER ...) declares a set. It is a target, to be given the options of those who use it.
function(tavorin_headers NAME)
    file(CONFIGURE OUTPUT ${NAME}.cpp CONTENT "")
    add_library(${NAME} OBJECT ${CMAKE_CURRENT_BINARY_DIR}/${NAME}.cpp)
    set_target_properties(${NAME} PROPERTIES AUTOMOC OFF)
    target_include_directories(${NAME} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(${NAME} PRIVATE Qt6::Widgets Qt6::Network Qt6::PrintSupport)
    target_precompile_headers(${NAME} PRIVATE ${ARGN})

    # The compiled set names its files by full paths, so ccache must not hand it to another checkout. The objects made with
    # it serve all: ccache knows them by the headers' texts, and takes the list below for the set.
    if(CCACHE AND NOT MSVC)
        set(SET ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${NAME}.dir/cmake_pch.hxx)
        string(MD5 CHECKOUT ${CMAKE_BINARY_DIR})
        set_source_files_properties(${SET}.cxx PROPERTIES COMPILE_FLAGS -frandom-seed=${CHECKOUT})
        file(CONFIGURE OUTPUT ${SET}${CMAKE_PCH_EXTENSION}.sum CONTENT "${Qt6_VERSION} ${ARGN}\n")
    endif()
endfunction()
