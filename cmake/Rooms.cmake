set(SANITIZE "" CACHE STRING "Sanitizers to build with, as the compiler's -fsanitize takes them")

add_library(our_code INTERFACE)
target_include_directories(our_code INTERFACE ${CMAKE_SOURCE_DIR})
target_compile_options(our_code INTERFACE
    -Wall -Wextra -Wpedantic -Wnon-virtual-dtor -Werror -fno-rtti -fno-strict-aliasing -ffp-contract=off
    # False alarms of g++ 12 in optimised code of the standard library
    $<$<CXX_COMPILER_ID:GNU>:-Wno-restrict -Wno-stringop-overflow -Wno-stringop-overread -Wno-array-bounds>)
if(SANITIZE)
    target_compile_options(our_code INTERFACE -fsanitize=${SANITIZE} -fno-omit-frame-pointer)
    target_link_options(our_code INTERFACE -fsanitize=${SANITIZE})
endif()
target_link_libraries(our_code INTERFACE Threads::Threads)

# An object library with all sources below a folder. It can't be a static archive, because the linker would drop files
# that only register types, script functions or commands. PRECOMPILES names headers that most files of the room include.
function(add_room folder)
    cmake_parse_arguments(ROOM "" "" "USES;PRECOMPILES" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    if(NOT sources)
        return()
    endif()
    string(REPLACE "/" "_" room ${folder})
    add_library(${room} OBJECT ${sources})
    target_link_libraries(${room} PUBLIC our_code)
    foreach(dependency ${ROOM_USES})
        target_link_libraries(${room} PUBLIC dependency_${dependency})
    endforeach()
    # A compiler cache can't share objects between folders when they use precompiled headers.
    if(ROOM_PRECOMPILES AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
        list(TRANSFORM ROOM_PRECOMPILES REPLACE "(.+)" "<\\1>")
        target_precompile_headers(${room} PRIVATE ${ROOM_PRECOMPILES})
    endif()
    set_property(GLOBAL APPEND PROPERTY ROOMS ${room})
endfunction()

# A program from the given sources and all rooms
function(add_program name)
    add_executable(${name} ${ARGN})
    get_property(rooms GLOBAL PROPERTY ROOMS)
    target_link_libraries(${name} PRIVATE our_code ${rooms})
    if(SANITIZE)
        target_sources(${name} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Sanitizers.cpp)
    endif()
endfunction()
