# Most of a compiler's time goes into the headers that nearly every source includes, so these are compiled once, as a set. The
# variable PRECOMPILED names the set for the targets that are declared after it. No header may lie above a floor that uses its set.
set(CMAKE_PCH_PROLOGUE "") # otherwise our own headers would count as the system's, without warnings
set(GROUND_HEADERS <QtCore> <QtWidgets> <functional> <memory> <optional> <span> <vector>
    <Platform/forms/Form.h> <Platform/values/Currency.h> <Platform/values/Errors.h>)
set(SESSION_HEADERS ${GROUND_HEADERS}
    <Library/Controls/DVEdit.h> <Library/Controls/DVObjectControls.h> <Library/values/Rounding.h> <Platform/data/MemTable.h>
    <Src/core/Messages.h> <Src/core/database/DatabaseRoutines.h> <Src/core/database/RecordTable.h> <Src/core/users/Session.h>
    <Src/settings/AppGeneralOptions.h> <Src/core/workstation/AppOptions.h> <Src/shared-ui/lists/GridForm.h>)

# tavorin_headers(NAME HEADER ...) declares a set. The set is a target, which needs the same options as the targets that use it.
function(tavorin_headers NAME)
    file(CONFIGURE OUTPUT ${NAME}.cpp CONTENT "")
    add_library(${NAME} OBJECT ${CMAKE_CURRENT_BINARY_DIR}/${NAME}.cpp)
    set_target_properties(${NAME} PROPERTIES AUTOMOC OFF)
    target_include_directories(${NAME} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(${NAME} PRIVATE Qt6::Widgets Qt6::Network Qt6::PrintSupport)
    target_precompile_headers(${NAME} PRIVATE ${ARGN})

    # The compiled set names its files by full paths, so a random seed keeps ccache from giving it to another checkout. Objects
    # that were compiled with it can be shared: ccache tells the set by the .sum file, which has the same text everywhere.
    if(CCACHE AND NOT MSVC)
        set(SET ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${NAME}.dir/cmake_pch.hxx)
        string(MD5 CHECKOUT ${CMAKE_BINARY_DIR})
        set_source_files_properties(${SET}.cxx PROPERTIES COMPILE_FLAGS -frandom-seed=${CHECKOUT})
        file(CONFIGURE OUTPUT ${SET}${CMAKE_PCH_EXTENSION}.sum CONTENT "${Qt6_VERSION} ${ARGN}\n")
    endif()
endfunction()
