#!/bin/sh
# Compiles through ccache: the launcher of every compiler call.
# A precompiled header is made with its own source as an include, and ccache takes an old one beside that for an ingredient.
# So it goes first: else a touched header would make ccache miss every file that uses it, even where nothing has changed.
for word; do
	case $word in *.gch) rm -f "$word" ;; esac
done

# The precompiled headers measure hundreds of MB. Unless it remembers their digests (INODECACHE) and takes the list of
# headers from the compiler instead of a preprocessor (DEPEND), ccache takes longer than the compiler.
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
export CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1 CCACHE_DEPEND=1
exec ccache "$@"
