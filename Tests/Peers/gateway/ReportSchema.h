#pragma once

class TXMLNode;

// Checks a monthly report against the fund's schema: the elements and attributes, their order, and the form
// of the values. Raises at the first fault.
void CheckReportSchema(const TXMLNode& Reporting);
