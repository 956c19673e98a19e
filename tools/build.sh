#!/usr/bin/env bash
# Defines the function that ./run, ./test, ./bench and CI use to build:
#
#   build PRESET [TARGET...]
#
# It installs missing packages, configures the build folder if there is none yet, and builds the targets, or everything.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
cd "$root"

packages=(g++ cmake ninja-build ccache bison libicu-dev libboost-dev libgtest-dev nlohmann-json3-dev libpugixml-dev)
benchmark_packages=(libmuparser-dev) # benchmarks compare expressions with it

install_missing() {
    local missing=() package
    for package in "${packages[@]}"; do
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing: ${missing[*]}"
    local sudo=()
    [ "$(id -u)" -eq 0 ] || sudo=(sudo)
    "${sudo[@]}" apt-get update -qq
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

build() {
    local preset=$1
    shift
    install_missing
    if [ ! -f "build/$preset/build.ninja" ]; then
        cmake --preset "$preset" >"/tmp/configure-$$" || { cat "/tmp/configure-$$"; return 1; }
        rm -f "/tmp/configure-$$"
    fi
    cmake --build --preset "$preset" ${1:+--target "$@"}
}
