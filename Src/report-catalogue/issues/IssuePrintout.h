#pragma once

// A write-off, a sample, a shortage, or a protocol with its invoice.
void RegisterIssuePrintout();
