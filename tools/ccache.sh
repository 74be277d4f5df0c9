#!/bin/sh
# Compiles through ccache, so that every copy of this repository shares its objects.
# The sloppiness lets it reuse a file that was compiled with a precompiled header.
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
export CCACHE_BASEDIR="${0%/tools/*}" CCACHE_NOHASHDIR=1 CCACHE_COMMENTS=1
# Hash the checksum file next to a precompiled header instead of reading its 80 MB again for each source.
export CCACHE_PCH_EXTSUM=1
# On a miss, take the list of headers from the compiler instead of running the preprocessor a second time.
export CCACHE_DEPEND=1

# Delete an old precompiled header before rebuilding it. Otherwise the preprocessor would read the old one, and ccache
# could return a header that was built from different files.
for word; do
    case $word in *.gch) header=$word ;; esac
done
[ -n "$header" ] || exec ccache "$@"
rm -f "$header" "$header.sum"
ccache "$@" && b2sum <"$header" >"$header.sum"
