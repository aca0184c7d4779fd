#pragma once

#include "Platform/xml/XMLDocument.h"

// The fund's notices and the invoices to it as pages to read, and their XML as a text to correct.

QString MonthNotificationToHTML(const TXMLDocument& Notice);
QString EInvoiceToHTML(const TXMLDocument& Invoice, const QString& Title);

// True when the user has confirmed a valid XML text.
bool EditXMLText(const QString& Caption, QString& Text);
