#pragma once

// Empties the database of all documents, for another pharmacy or a new beginning. Asks twice and saves the
// database first; with Shift, Ctrl and Alt held down it does without the backup. True when everything is
// gone.
bool ClearDatabase();
