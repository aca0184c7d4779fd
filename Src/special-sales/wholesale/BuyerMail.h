#pragma once

#include <QStringList>

class TSale;

// Sends the delivery file of a stored sale to its buyer, by the companion mail program, with the sums of the
// invoice as the letter. Raises unless that program says that it went. Answers the file's warnings.
QStringList MailDeliveryFile(const TSale& Sale);
