# Every library comes from Debian's packages; tools/packages.txt lists them.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)

# The name for USES, then the pkg-config module
foreach(pair "SDL2:sdl2" "CURL:libcurl" "JANSSON:jansson" "ZIP:libzip" "ZLIB:zlib" "CRYPTO:libcrypto"
             "JSONCPP:jsoncpp" "DBUS:dbus-1" "FREETYPE:freetype2" "OPENAL:openal" "ALSA:alsa" "VORBIS:vorbisfile"
             "TINYGLTF:tinygltf" "DEFLATE:libdeflate" "FRIBIDI:fribidi" "X11:x11"
             "XSS:xscrnsaver")
    string(REPLACE ":" ";" pair ${pair})
    list(GET pair 0 name)
    list(GET pair 1 module)
    pkg_check_modules(${name} REQUIRED IMPORTED_TARGET ${module})
    add_library(dependency_${name} INTERFACE)
    target_link_libraries(dependency_${name} INTERFACE PkgConfig::${name})
endforeach()

add_library(dependency_GLES INTERFACE)
target_link_libraries(dependency_GLES INTERFACE EGL GLESv2)

add_library(dependency_TINYXML INTERFACE)
target_compile_definitions(dependency_TINYXML INTERFACE TIXML_USE_STL)
target_link_libraries(dependency_TINYXML INTERFACE tinyxml)

add_library(dependency_AGG INTERFACE)
target_include_directories(dependency_AGG SYSTEM INTERFACE /usr/include/agg2)
target_link_libraries(dependency_AGG INTERFACE agg)

add_library(dependency_STB INTERFACE)
target_include_directories(dependency_STB SYSTEM INTERFACE /usr/include/stb)
