#pragma once

// May a sale be closed with F5, which prints its texts in place of a fiscal receipt? Never in N-18 mode.
bool CanPrintTicketTexts();

// The last sale editor was closed with F5, not F3. The editors set it, the older Eltrade printer heeds it.
inline bool TicketTextsRequested = false;
