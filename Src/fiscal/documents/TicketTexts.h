#pragma once

// May a sale be closed with F5, which prints its texts in place of a fiscal receipt? Never in N-18 mode.
bool CanPrintTicketTexts();
