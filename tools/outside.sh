#!/usr/bin/env bash
# Checks that other projects can build modules: builds the sample module outside this folder, with different compiler
# options, then runs the host with it and looks for one of its signs.
source "$(dirname "$0")/build.sh"
build dev quarnhost

folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
ln -s "$root" "$folder/vyrebase"
cp -r samples/RoadSigns "$folder/signs"
cat >"$folder/signs/CMakeLists.txt" <<'END'
cmake_minimum_required(VERSION 3.25)
project(TrafficSigns VERSION 2.1.0.0 LANGUAGES CXX)
set(CMAKE_CXX_STANDARD 17)
add_subdirectory(../vyrebase vyrebase)
file(GLOB sources *.cpp)
add_module(RoadSigns ${sources})
target_link_libraries(RoadSigns PUBLIC VyrevBase)
END

# Give ccache the temporary folder as its base, so that cached results also work in the next temporary folder.
launcher=$(sed -n 's/^CMAKE_CXX_COMPILER_LAUNCHER:[A-Z]*=//p' build/dev/CMakeCache.txt)
cmake -S "$folder/signs" -B "$folder/build" -G Ninja -DCMAKE_CXX_COMPILER_LAUNCHER="${launcher/"$root"/"$folder"}" "$@" \
    >"$folder/configured" || { cat "$folder/configured"; exit 1; }
cmake --build "$folder/build"

cp build/dev/{quarnhost,ObjectProperties.mox} "$folder/build"
HOME=$folder XDG_DATA_HOME= "$folder/build/quarnhost" >"$folder/shown" || { cat "$folder/shown"; exit 1; }
grep 'Caution: school' "$folder/shown"
