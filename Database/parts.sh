# What create and upgrade share. Both set "here" to their own folder before they read this file.

# isql and gbak are to use the settings of our embedded engine, as the program does.
use_embedded_engine() {
    [[ -n ${FIREBIRD_LOCK:-} || ! -e /tmp/firebird || -w /tmp/firebird ]] || {
        echo "/tmp/firebird belongs to another user, such as root, who has opened a pharmacy since this computer started: restart it." \
            "Where a Firebird server is installed, join its group instead (sudo adduser $(id -un) firebird) and log in again."
        exit 1
    } >&2
    export FIREBIRD=${FIREBIRD:-$here/firebird}
    [[ $FIREBIRD -ef $here/firebird ]] || return 0
    local charsets
    charsets=$(ls /usr/lib/*/firebird/3.0/intl/libfbintl.so)
    if [[ $charsets -nt $FIREBIRD/intl/libfbintl.so ]]; then
        mkdir -p "$FIREBIRD/intl"
        cp -p "$charsets" "$FIREBIRD/intl/$$"
        mv "$FIREBIRD/intl/$$" "$FIREBIRD/intl/libfbintl.so"
    fi
}

# Runs a script of SQL. isql also calls it a success when a signal has stopped it between two statements, so the end of the
# script has to answer.
run_to_end() {
    echo "SELECT 'at the end' FROM RDB\$DATABASE;" >> "$1"
    [[ $(isql-fb -q -bail -ch UTF8 -i "$1" "$2") == *'at the end'* ]]
}

is_on_server() { [[ $1 =~ ^[^/:]{2,}(/[0-9]+)?: ]]; }

# The procedures and functions, each after those that it calls.
procedures() (
    LC_ALL=C  # the same order for everybody
    cd "$here/procedures"
    awk '{
        sub(/--.*/, "")
        while (match($0, /(SP|FN)_[A-Z0-9_]+/)) {
            print substr($0, RSTART, RLENGTH) ".sql", FILENAME
            $0 = substr($0, RSTART + RLENGTH)
        }
    }' *.sql | tsort | while read -r file; do
        [[ ! -e $file ]] || echo "$PWD/$file"
    done
)

# Prints the SQL that stores each layout in the reports that its first line names. Reports that a pharmacy has changed stay.
layouts() {
    local file names bytes
    for file in "$here"/reports/*.layout; do
        names=$(sed -n "1{s/'/''/g; s/^report *//; s/\" *\"/','/g; s/\"/'/g; p}" "$file")
        bytes=$(od -An -v -tx1 "$file" | tr -d ' \n')
        printf "UPDATE REPORT SET TEMPLATE = x'%s' WHERE IS_MODIFIED = 'F' AND REPORT_NAME IN (%s);\n" "$bytes" "$names"
    done
}

release() { sed -n 's/^project(Tavorin VERSION \([0-9.]*\).*/\1/p' "$here/../CMakeLists.txt"; }

# Prints the SQL that notes in the database to which release it belongs.
release_note() {
    local major minor build
    IFS=. read -r major minor build < <(release)
    echo "UPDATE COMPANY_DATA SET VER_MAJOR = $major, VER_MINOR = $minor, VER_RELEASE = $build, VER_BUILD = 0;"
}
