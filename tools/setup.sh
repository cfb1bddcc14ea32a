# Sourced by ./play and ./test: installs missing packages, then configures and builds.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

# install_packages [MORE...]: those of packages.txt, and more
install_packages()
{
    local missing=() package
    for package in $(< tools/packages.txt) "$@"; do
        [ "$(dpkg-query -Wf '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0

    echo "Installing packages that are missing: ${missing[*]}"
    local as_root=()
    if [ "$(id -u)" != 0 ]; then
        command -v sudo > /dev/null || { echo "This needs root: apt-get install ${missing[*]}" >&2; exit 1; }
        as_root=(sudo)
    fi
    "${as_root[@]}" apt-get update -qq
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" > /dev/null
}

# build PRESET TARGET...
build()
{
    local preset=$1
    shift
    [ -f "build/$preset/build.ninja" ] || echo "Building ($preset); the first time this takes some minutes"
    cmake --preset "$preset" > build-configure.log || { cat build-configure.log; exit 1; }
    rm -f build-configure.log
    cmake --build --preset "$preset" --target "$@"
}

# compile_content PRESET: makes the bundle that the game loads, in build/PRESET/bundle
compile_content()
{
    "build/$1/tools/content_compiler" content "build/$1/bundle"
}
