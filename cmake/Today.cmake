# Runs with every build of the tests. Writes the date into a file, which changes only when a new day has begun.
string(TIMESTAMP TODAY "%Y-%m-%d")
file(CONFIGURE OUTPUT "${NOTE}" CONTENT "${TODAY}\n")
