set(SANITIZE "" CACHE STRING "Sanitizers to build with, as the compiler's -fsanitize takes them")

add_library(our_code INTERFACE)
target_include_directories(our_code INTERFACE ${CMAKE_SOURCE_DIR})
target_compile_options(our_code INTERFACE
    -Wall -Wextra -Wpedantic -Wnon-virtual-dtor -Werror -fno-rtti -fno-strict-aliasing -ffp-contract=off
    # What g++ 12 believes to see in the standard library's own code once it is optimised
    $<$<CXX_COMPILER_ID:GNU>:-Wno-restrict -Wno-stringop-overflow -Wno-stringop-overread -Wno-array-bounds>)
if(SANITIZE)
    target_compile_options(our_code INTERFACE -fsanitize=${SANITIZE} -fno-omit-frame-pointer)
    target_link_options(our_code INTERFACE -fsanitize=${SANITIZE})
endif()
target_link_libraries(our_code INTERFACE Threads::Threads)

# An object library of all sources below a folder. Types, script functions and commands register themselves in static
# initialisers, which a static archive would drop. PRECOMPILES names headers that nearly every file of the room needs.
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
    # A compiler cache shares what is compiled between folders, which precompiled headers are not made for.
    if(ROOM_PRECOMPILES AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
        list(TRANSFORM ROOM_PRECOMPILES REPLACE "(.+)" "<\\1>")
        target_precompile_headers(${room} PRIVATE ${ROOM_PRECOMPILES})
    endif()
    set_property(GLOBAL APPEND PROPERTY ROOMS ${room})
endfunction()

# A program of the given sources and all rooms.
function(add_program name)
    add_executable(${name} ${ARGN})
    get_property(rooms GLOBAL PROPERTY ROOMS)
    target_link_libraries(${name} PRIVATE our_code ${rooms})
    if(SANITIZE)
        target_sources(${name} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Sanitizers.cpp)
    endif()
endfunction()
