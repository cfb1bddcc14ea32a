#!/usr/bin/env bash
# Fails if a file includes a header from a room above its own.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

rooms=(platform engine/core engine/render engine/platform engine/audio engine/entity engine/ui engine/assets engine/models
       game/defs game/profile game/services game/gameplay game/screens game/app)
status=0
for i in "${!rooms[@]}"; do
    above=$(IFS='|'; echo "${rooms[*]:i+1}")
    if [ -n "$above" ] && grep -rnE "#include \"($above)/" "${rooms[i]}"; then
        echo "${rooms[i]} includes what is built on it" >&2
        status=1
    fi
done
exit $status
