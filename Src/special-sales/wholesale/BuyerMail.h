#pragma once

#include <QStringList>

class TSale;

// Sends the delivery file of a stored sale to its buyer, by the companion program for mail. The letter has
// the sums of the invoice. Raises unless that program confirms that it was sent. Answers the file's warnings.
QStringList MailDeliveryFile(const TSale& Sale);
