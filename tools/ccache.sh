#!/bin/sh
# Compiles through ccache, so that a clean build or a return to an earlier commit reuses its objects.
# The sloppiness lets it reuse a file that was compiled with a precompiled header. Do not add include_file_mtime
# or include_file_ctime: a file that is saved during a build would leave its old object cached under its new content.
export CCACHE_SLOPPINESS=pch_defines,time_macros
export CCACHE_BASEDIR="${0%/tools/*}" CCACHE_NOHASHDIR=1 CCACHE_COMMENTS=1
# Hash the checksum file next to a precompiled header instead of reading its 80 MB again for each source.
export CCACHE_PCH_EXTSUM=1
# On a miss, take the list of headers from the compiler instead of running the preprocessor a second time. Objects that
# are cached this way cannot be shared with another tree, because CMake's unity files and precompiled headers include
# absolute paths. So linked work trees, in which .git is a file, keep the preprocessor and share their objects.
[ -f "$CCACHE_BASEDIR/.git" ] || export CCACHE_DEPEND=1

# Delete an old precompiled header before rebuilding it. Otherwise the preprocessor would read the old one, and ccache
# could return a header that was built from different files.
for word; do
    case $word in *.gch) header=$word ;; esac
done
[ -n "$header" ] || exec ccache "$@"
rm -f "$header" "$header.sum"
ccache "$@" && b2sum <"$header" >"$header.sum"
