#!/bin/sh
# Compiles through ccache, so that every copy of this repository shares its objects.
# The sloppiness lets it reuse a file that was compiled with a precompiled header.
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
export CCACHE_BASEDIR="${0%/tools/*}" CCACHE_NOHASHDIR=1 CCACHE_COMMENTS=1

# Asked what a precompiled header will hold, the preprocessor answers from the old one, and ccache then takes one
# that was made of other files.
for word; do
    case $word in *.gch) rm -f "$word" ;; esac
done
exec ccache "$@"
