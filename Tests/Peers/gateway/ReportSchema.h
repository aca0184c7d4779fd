#pragma once

class TXMLNode;

// What the fund's schema allows in a monthly report: the elements with their order, and the attributes with
// theirs and the form of their values. Raises at the first thing that it doesn't.
void CheckReportSchema(const TXMLNode& Reporting);
