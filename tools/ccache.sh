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

for word; do
    case $word in *.o | *.gch) output=$word ;; esac
done
[ -n "$output" ] || exec ccache "$@"

# Delete an old precompiled header before rebuilding it. Otherwise the preprocessor would read the old one, and ccache
# could return a header that was built from different files.
case $output in *.gch) rm -f "$output" "$output.sum" ;; esac

# Keep the warnings beside the object. .ci/run fails on them and compiles these objects again; see build.sh. With -Werror
# for that, everything would have to be compiled again.
ccache "$@" 2>"$output.warnings"
code=$?
cat "$output.warnings" >&2
if ! grep -qF '[-W' "$output.warnings"; then
    rm "$output.warnings"
elif [ -n "$ZEPHRUN_WARNINGS_AS_ERRORS" ]; then
    echo "Warnings are errors here, because ZEPHRUN_WARNINGS_AS_ERRORS is set." >&2
    exit 1
fi
case $output in *.gch) [ $code != 0 ] || b2sum <"$output" >"$output.sum" ;; esac
exit $code
