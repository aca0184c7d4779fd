# Part of every build of the tests: notes the day in a file, and touches that only when a new one has begun.
string(TIMESTAMP TODAY "%Y-%m-%d")
file(CONFIGURE OUTPUT "${NOTE}" CONTENT "${TODAY}\n")
