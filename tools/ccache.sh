#!/bin/sh
# Compiles through ccache, so that every copy of this repository shares its objects.
# The sloppiness lets it reuse a file that was compiled with a precompiled header.
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
export CCACHE_BASEDIR="${0%/tools/*}" CCACHE_NOHASHDIR=1 CCACHE_COMMENTS=1
# The sum beside a precompiled header stands for its 80 MB, which ccache would read again for each source.
export CCACHE_PCH_EXTSUM=1
# On a miss, take the list of headers from the compiler instead of running the preprocessor a second time.
export CCACHE_DEPEND=1

# Asked what a precompiled header will hold, the preprocessor answers from the old one, and ccache then takes one
# that was made of other files.
for word; do
    case $word in *.gch) header=$word ;; esac
done
[ -n "$header" ] || exec ccache "$@"
rm -f "$header" "$header.sum"
ccache "$@" && b2sum <"$header" >"$header.sum"
