#pragma once

// Hints repeat names that come from outside: suppliers' files, services, other pharmacies. From now on none of them is
// read as HTML, which could load files. One that begins with <p> was written as HTML by the program itself.
void ShowHintsAsPlainText();
