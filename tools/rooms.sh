#!/usr/bin/env bash
# Lists the includes that lead upwards, from a room to a higher one or from a component of the layer to another that
# includes it. README.md has both orders, under "Rooms" and "The layer". A source file may include upwards when it says
# why at the end of the line.
set -euo pipefail
cd "$(dirname "$0")/.."

declare -A levels
count=0
while read -r name; do
    levels[$name]=$((++count))
done < <(sed -nE '/^## The layer/,/^## /s/^\| `(\w+)` \|.*/platform\/\1/p; /^## Rooms/,/^## /s/^\| `(\w+(\/\w+)?)` \|.*/\1/p' README.md)

# Sets `level`: that of the nearest folder which has one.
find_level() {
    local folder=${1%/*}
    while [ -z "${levels[$folder]:-}" ]; do
        [[ $folder == */* ]] || { echo "README.md has no room for $1"; exit 1; }
        folder=${folder%/*}
    done
    level=${levels[$folder]}
}

failed=0
# check FOLDER PREFIX FILES PATTERN: `PREFIX` stands before the included path in the order.
check() {
    while IFS=: read -r file included; do
        [ -f "platform/$included" ] && [ -z "$2" ] && continue
        find_level "$2$included" && upper=$level
        find_level "${file#"$1"}"
        [ "$upper" -le "$level" ] || { echo "$file: $included" && failed=1; }
    done < <(grep -rP --include="$3" --exclude='ExpressionGrammar*' "$4" $5 | sed -E 's/:#include "([^"]+)".*/:\1/')
}
headers='^#include "[^"]+/[^"]+"'
check include/ "" '*.h' "$headers" include
check Src/ "" '*.h' "$headers" Src
check Src/ "" '*.cpp' "$headers"'\s*$' Src
check "" platform/ '*.h' "$headers" platform

# Each module gets its own copy of a variable that a header defines, so no module sees what another one sets.
variable='^(?!.*(\bconst(expr)?\b|hidden|&|\\$))(.*\binline [^(]*( = |;|\{)|\s+static [^(]* = )'
if grep -rnP --include='*.h' "$variable" include platform; then
    echo "Define these variables in a source file: here, each module gets its own copy."
    failed=1
fi
exit $failed
