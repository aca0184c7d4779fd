# What the database engine needs of its surroundings: . tools/engine.sh FOLDER
# It keeps its locks in /tmp/firebird. Where that is another user's, or a server's that is installed, they go into the folder.
# That is only for a pharmacy that no other user opens: engines that don't see each other's locks destroy its data.
[ ! -e /tmp/firebird ] || [ -w /tmp/firebird ] || export FIREBIRD_LOCK=$1
# It reads the names of folders by the locale, which a container lacks.
[ "$(locale charmap 2>/dev/null)" = UTF-8 ] || export LC_ALL=C.UTF-8
