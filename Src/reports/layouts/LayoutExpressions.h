#pragma once

// From now on layouts can compute: {QUANTITY / Factor}, when IsTaxed = 'T'.
void InstallLayoutExpressions();
