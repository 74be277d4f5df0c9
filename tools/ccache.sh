#!/bin/sh
# Compiles through ccache, so that every copy of this repository shares its objects.
# The sloppiness lets it reuse a file that was compiled with a precompiled header. Do not add include_file_mtime
# or include_file_ctime: a file that is saved during a build would leave its old object cached under its new content.
export CCACHE_SLOPPINESS=pch_defines,time_macros
export CCACHE_BASEDIR="${0%/tools/*}" CCACHE_NOHASHDIR=1 CCACHE_COMMENTS=1
# Hash the checksum file next to a precompiled header instead of reading its 80 MB again for each source.
export CCACHE_PCH_EXTSUM=1

for word; do
    case $word in *.gch) header=$word ;; esac
done
# On a miss, depend mode takes the list of headers from the compiler instead of running the preprocessor a second time.
[ -n "$header" ] || CCACHE_DEPEND=1 exec ccache "$@"

# A precompiled header is built without depend mode. CMake includes it by its absolute path, so only its preprocessed
# text is the same in every copy of the repository, and sources share objects only if they share the header.
# Delete the old header first. Otherwise the preprocessor would read it, and ccache could return a header that was
# built from different files.
rm -f "$header" "$header.sum"
ccache "$@" && b2sum <"$header" >"$header.sum"
