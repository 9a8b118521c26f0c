#!/usr/bin/env bash
# Formats the C++ files that differ from main. With --all, every file; with --check, changes nothing and fails on a difference.
set -euo pipefail
cd "$(dirname "$0")/.."

sources() { git ls-files -co --exclude-standard '*.h' '*.cpp'; }
changed() { { git diff --name-only --diff-filter=d --merge-base main; git ls-files -o --exclude-standard; } | grep -E '\.(h|cpp)$' || true; }
format() { xargs -r -P "$(nproc)" -n 16 clang-format-14 "$@"; }

case "${1:-}" in
--check) sources | format --dry-run -Werror ;;
--all) sources | format -i ;;
*) changed | format -i ;;
esac
